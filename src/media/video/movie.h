// A film in a window or, modally, over the whole program.
#pragma once

#include "core/base/object.h"

#include <memory>
#include <string>
#include <string_view>

class ozu_DirectMovie;
class ozu_Surface;
template <class T> class ozu_NamedCache;
using ozu_DirectMovieCache = ozu_NamedCache<ozu_DirectMovie>;

class ozu_DirectMovie : public ozu_Base
{
public:
    static constexpr u32 k_Loop = 1;
    static constexpr u32 k_Modal = 2; // onto the screen, for PlayModalMovie

    ozu_DirectMovie(i32* result, const char* name);
    ~ozu_DirectMovie() override;

    const char* GetPath() const { return m_name.c_str(); }
    i32 LoadResource();

    i32 Open(u32 flags, ozu_Surface* target, const RECT* rect);
    void Close();
    i32 Play();
    void Stop();
    void Pause();
    i32 Resume();
    bool NextFrame(); // whether a frame was drawn
    i32 GetVolume(i32* volume);
    i32 SetVolume(i32 volume); // -10000 to 0

    ozu_Surface* SetSurface(ozu_Surface* target); // returns the previous one
    void SetRect(const RECT* rect);
    const RECT& GetRect() const { return m_rect; }
    bool IsOpen() const { return m_film != nullptr; }
    bool IsPlaying() const { return m_playing; }
    bool IsFinished() const { return m_finished; } // the last frame was shown and it does not loop

private:
    void Draw(const plat::Pixels& picture);

    std::string m_name;
    std::unique_ptr<plat::Film> m_film;
    ozu_Surface* m_target = nullptr;
    RECT m_rect;
    u32 m_flags = 0;
    bool m_playing = false;
    bool m_finished = false;
    bool m_paused = false;
};

// Hands out shared films by name.
class ozu_DirectMovieResource : public ozu_Base
{
public:
    ozu_DirectMovieResource();
    ~ozu_DirectMovieResource() override;

    ozu_DirectMovie* Load(const char* name);
    void ReleaseByName(const char* name);
    void Release(ozu_DirectMovie* movie);
    i32 AddSearchPath(std::string_view folder);
    void RemoveSearchPath(std::string_view folder);

private:
    std::unique_ptr<ozu_DirectMovieCache> m_cache;
};
