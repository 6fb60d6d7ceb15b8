#include "platform/sdl/sdl_picture.h"

#include <algorithm>
#include <utility>

#include <SDL.h>

namespace plat {

namespace {

constexpr u32 k_ShowPeriod = 16; // ms
constexpr u32 k_Forever = UINT32_MAX;
constexpr std::size_t k_MostChanges = 32; // beyond that one rectangle around them all is cheaper

SDL_Rect Around(const std::vector<SDL_Rect>& rects)
{
    SDL_Rect all = rects.front();
    for (const SDL_Rect& rect : rects)
        SDL_UnionRect(&all, &rect, &all);
    return all;
}

// From 5-6-5 to 8-8-8, full brightness to full brightness.
u32 Widen(u16 pixel)
{
    const u32 red = pixel >> 11, green = pixel >> 5 & 0x3f, blue = pixel & 0x1f;
    return (red << 3 | red >> 2) << 16 | (green << 2 | green >> 4) << 8 | (blue << 3 | blue >> 2);
}

} // namespace

SdlPicture::SdlPicture(SDL_Window* window, const Mode& mode)
    : m_window(window)
    , m_width(static_cast<i32>(mode.width))
    , m_height(static_cast<i32>(mode.height))
    , m_pixels(std::size_t { mode.width } * mode.height)
{
    m_shown = SDL_CreateRGBSurfaceWithFormat(0, m_width, m_height, 32, SDL_PIXELFORMAT_RGB888);
    ShowAll();
}

SdlPicture::~SdlPicture()
{
    SDL_FreeSurface(m_shown);
}

Pixels SdlPicture::Lock()
{
    m_mutex.lock();
    return { reinterpret_cast<u8*>(m_pixels.data()), m_width * 2, static_cast<u32>(m_width), static_cast<u32>(m_height),
        true };
}

void SdlPicture::Unlock(std::span<const Rect> changed)
{
    const SDL_Rect whole { 0, 0, m_width, m_height };
    for (const Rect& rect : changed) {
        SDL_Rect part { rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top };
        if (SDL_IntersectRect(&part, &whole, &part))
            m_changed.push_back(part);
    }
    if (m_changed.size() > k_MostChanges)
        m_changed = { Around(m_changed) };
    m_mutex.unlock();
}

void SdlPicture::ShowAll()
{
    i32 width = 0, height = 0;
    SDL_GetWindowSize(m_window, &width, &height);
    Fit(width, height);
    m_showAll = true;
}

u32 SdlPicture::Show()
{
    const u32 now = SDL_GetTicks(), since = now - m_lastShow;
    if (since < k_ShowPeriod)
        return k_ShowPeriod - since;

    std::vector<SDL_Rect> changed = TakeChanges();
    if (changed.empty() && !m_showAll)
        return k_Forever;
    SDL_Surface* surface = SDL_GetWindowSurface(m_window);
    if (!surface)
        return k_Forever;
    m_lastShow = now;

    if (m_showAll) {
        Fit(surface->w, surface->h);
        SDL_FillRect(surface, nullptr, 0);
    }
    if (m_showAll || m_frame.w < m_width) // a picture made smaller has no whole pixels to replace
        changed = { { 0, 0, m_width, m_height } };
    for (SDL_Rect& rect : changed) {
        SDL_Rect target = ToWindow(rect);
        SDL_BlitScaled(m_shown, &rect, surface, &target);
        rect = target; // as far as it lies in the window
    }
    if (m_showAll)
        SDL_UpdateWindowSurface(m_window);
    else
        SDL_UpdateWindowSurfaceRects(m_window, changed.data(), static_cast<int>(changed.size()));
    m_showAll = false;
    return k_Forever;
}

std::vector<SDL_Rect> SdlPicture::TakeChanges()
{
    std::lock_guard lock(m_mutex);
    for (const SDL_Rect& rect : m_changed) {
        for (i32 y = rect.y; y < rect.y + rect.h; ++y) {
            const u16* from = m_pixels.data() + m_width * y + rect.x;
            auto* to = reinterpret_cast<u32*>(static_cast<u8*>(m_shown->pixels) + m_shown->pitch * y) + rect.x;
            std::transform(from, from + rect.w, to, Widen);
        }
    }
    return std::exchange(m_changed, {});
}

// Whole multiples keep the pixels sharp; only a window smaller than the picture shrinks it.
void SdlPicture::Fit(i32 width, i32 height)
{
    const i32 factor = std::min(width / m_width, height / m_height);
    m_frame.w = factor * m_width;
    m_frame.h = factor * m_height;
    if (factor == 0) {
        m_frame.w = std::max(std::min(width, height * m_width / m_height), 1);
        m_frame.h = std::max(std::min(height, width * m_height / m_width), 1);
    }
    m_frame.x = (width - m_frame.w) / 2;
    m_frame.y = (height - m_frame.h) / 2;
}

SDL_Rect SdlPicture::ToWindow(const SDL_Rect& rect) const
{
    return { m_frame.x + rect.x * m_frame.w / m_width, m_frame.y + rect.y * m_frame.h / m_height,
        rect.w * m_frame.w / m_width, rect.h * m_frame.h / m_height };
}

Point SdlPicture::ToWindow(Point point) const
{
    return { m_frame.x + (2 * point.x + 1) * m_frame.w / (2 * m_width),
        m_frame.y + (2 * point.y + 1) * m_frame.h / (2 * m_height) };
}

Point SdlPicture::FromWindow(Point point) const
{
    return { std::clamp((point.x - m_frame.x) * m_width / m_frame.w, 0, m_width - 1),
        std::clamp((point.y - m_frame.y) * m_height / m_frame.h, 0, m_height - 1) };
}

} // namespace plat
