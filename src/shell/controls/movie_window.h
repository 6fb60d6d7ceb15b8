// The window of the films that take the whole program: the title film. It plays what was queued in the next frame and
// hides itself.
#pragma once

#include "core/base/heap_string.h"
#include "ui/window.h"

#include <utility>

class ShellApp;

class MovieWindow : public ozu_Window
{
public:
    MovieWindow(i32* result, i32 id, const char* block, u32 depth);

    void SetApp(ShellApp* app) { m_pApp = app; }
    void QueueMovie(const char* name, i32 left, i32 top, i32 right, i32 bottom);
    // The music stops for the film and begins again after it. Stays on for all later ones.
    bool SetStopMusic(bool stop) { return std::exchange(m_bStopMusic, stop); }

    void Tick() override;

private:
    void PlayQueued();
    void ResumeMusic();
    void Play(u32 volumeLevel);

    ShellApp* m_pApp = nullptr;
    HeapString m_movieName;
    RECT m_movieRect;
    bool m_bMovieQueued = false;
    bool m_bStopMusic = false;
    i32 m_musicAfterwards = -1; // the track to go on with; -1: none
};
