// Hands out shared sounds by name and sets how loud they are.
#pragma once

#include "media/audio/audio_volume.h"

#include <memory>
#include <string_view>

class ozu_Sound;
template <class T> class ozu_NamedCache;
using ozu_SoundCache = ozu_NamedCache<ozu_Sound>;

class ozu_SoundManager : public ozu_AudioVolume
{
public:
    explicit ozu_SoundManager(u32 maxSounds);
    ~ozu_SoundManager() override;

    // Each call that gives a sound is a use to be given back. Neither starts it.
    ozu_Sound* Play(const char* name, bool looping);
    ozu_Sound* Load(const char* name) { return Play(name, false); }
    void Release(const char* name);
    void Unload(const char* name) { Release(name); }
    void ReleaseSound(ozu_Sound* sound);
    void PlayNamed(const char* name); // loads it, starts it, gives it back: heard while somebody else holds it

    i32 AddSearchPath(std::string_view folder);
    void RemoveSearchPath(std::string_view folder);

    void SetVolumeLevel(u32 level); // 0 to 5, for all sounds, now and later
    u32 GetVolumeLevel() const { return m_volumeLevel; }
    u32 GetSecondLevel() const { return 0; }

private:
    std::unique_ptr<ozu_SoundCache> m_cache;
    u32 m_volumeLevel = 0;
};
