// One picture on its way to the player: the memory that the shell draws in, and its place in a window.
#pragma once

#include <mutex>
#include <vector>

#include <SDL_rect.h>

#include "platform/platform.h"
#include "platform/sdl/scaler.h"

struct SDL_Surface;
struct SDL_Window;

namespace plat {

class SdlPicture
{
public:
    SdlPicture(SDL_Window*, const Mode&);
    ~SdlPicture();

    // For the shell, on any thread.
    Pixels Lock();
    void Unlock(std::span<const Rect> changed);

    // For the platform thread. Shows what changed, at most once in 16 ms; returns in how many ms it wants to be asked
    // again at the latest.
    u32 Show();
    void ShowAll(); // the window lost what it showed, or has a new size
    Point FromWindow(Point) const;
    Point ToWindow(Point) const;
    Rect Bounds() const { return { 0, 0, m_width, m_height }; }

private:
    SdlPicture(const SdlPicture&) = delete;
    SdlPicture& operator=(const SdlPicture&) = delete;

    std::vector<SDL_Rect> TakeChanges();
    void Fit(i32 width, i32 height);
    SDL_Rect Draw(const SDL_Rect& part, SDL_Surface& window); // returns where

    SDL_Window* const m_window;
    const i32 m_width, m_height;

    std::recursive_mutex m_mutex; // of the pixels and their changes
    std::vector<u16> m_pixels;
    std::vector<SDL_Rect> m_changed;

    SDL_Surface* m_shown = nullptr;  // what of it the player sees, in 8-8-8
    SDL_Surface* m_scaled = nullptr; // only where the window has other pixels
    std::optional<Scaler> m_scaler;
    i32 m_windowWidth = 0, m_windowHeight = 0;
    SDL_Rect m_frame {}; // where the picture lies in the window
    bool m_showAll = true;
    u32 m_lastShow = 0;
};

} // namespace plat
