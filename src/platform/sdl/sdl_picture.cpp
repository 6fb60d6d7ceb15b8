/*
 * Keeps the picture that the program draws in 16 bits and brings its changes to the window, scaled
 * and centred. One mutex guards m_pixels and m_changed: the program holds it from Lock to Unlock,
 * and Show holds it only while TakeChanges widens the changed parts into m_shown. Scaling then
 * works from m_shown without the lock, so the program is not held up by it. Fit sets the frame
 * that both drawing and the conversion of points rely on.
 */
#include "platform/sdl/sdl_picture.h"

#include <algorithm>
#include <utility>

#include <SDL.h>

namespace plat {

namespace {

constexpr u32 k_ShowPeriod = 16; // ms
constexpr u32 k_Forever = UINT32_MAX;
constexpr u32 k_Format = SDL_PIXELFORMAT_RGB888;
constexpr std::size_t k_MostChanges = 32; // beyond that one rectangle around them all is cheaper

SDL_Rect Around(const std::vector<SDL_Rect>& rects)
{
    // There must be at least one rectangle.
    SDL_Rect all = rects.front();
    for (const SDL_Rect& rect : rects)
        SDL_UnionRect(&all, &rect, &all);
    return all;
}

// From 5-6-5 to 8-8-8, full brightness to full brightness.
u32 Widen(u16 pixel)
{
    const u32 red = pixel >> 11, green = pixel >> 5 & 0x3f, blue = pixel & 0x1f;
    // The highest bits are repeated at the bottom: a blue of 16 becomes 128 + 4 = 132, and 31
    // becomes 255.
    return (red << 3 | red >> 2) << 16 | (green << 2 | green >> 4) << 8 | (blue << 3 | blue >> 2);
}

} // namespace

SdlPicture::SdlPicture(SDL_Window* window, const Mode& mode)
    : m_window(window)
    , m_width(static_cast<i32>(mode.width))
    , m_height(static_cast<i32>(mode.height))
    , m_pixels(std::size_t { mode.width } * mode.height)
{
    m_shown = SDL_CreateRGBSurfaceWithFormat(0, m_width, m_height, 32, k_Format);
    // Gives the picture its frame and scaler from the start, as Draw and FromWindow cannot do
    // without them.
    ShowAll();
}

SdlPicture::~SdlPicture()
{
    SDL_FreeSurface(m_shown);
    SDL_FreeSurface(m_scaled);
}

Pixels SdlPicture::Lock()
{
    // Still held on return, so each Lock needs its Unlock, on the same thread.
    m_mutex.lock();
    return { reinterpret_cast<u8*>(m_pixels.data()), m_width * 2, static_cast<u32>(m_width), static_cast<u32>(m_height),
        true };
}

void SdlPicture::Unlock(std::span<const Rect> changed)
{
    const SDL_Rect whole { 0, 0, m_width, m_height };
    for (const Rect& rect : changed) {
        SDL_Rect part { rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top };
        // Cut to the picture, because TakeChanges copies without checking; what is empty or
        // outside is dropped.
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
    // If the last showing was 10 ms ago, it asks to be called again in 6. Until then the changes
    // stay where they are and gather.
    if (since < k_ShowPeriod)
        return k_ShowPeriod - since;

    // Taken even when everything is to be shown, for m_shown must be up to date first.
    std::vector<SDL_Rect> changed = TakeChanges();
    if (changed.empty() && !m_showAll)
        return k_Forever;
    SDL_Surface* surface = SDL_GetWindowSurface(m_window);
    if (!surface)
        return k_Forever;
    m_lastShow = now;

    // The surface may already have a new size before the event about it arrives.
    m_showAll |= surface->w != m_windowWidth || surface->h != m_windowHeight;
    if (m_showAll) {
        Fit(surface->w, surface->h);
        // Blackens the borders around the frame, which Draw does not touch.
        SDL_FillRect(surface, nullptr, 0);
    }
    if (m_showAll)
        changed = { { 0, 0, m_width, m_height } };
    for (SDL_Rect& rect : changed)
        rect = Draw(rect, *surface);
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

// As large as the window can hold it.
void SdlPicture::Fit(i32 width, i32 height)
{
    m_windowWidth = width;
    m_windowHeight = height;
    // 640 x 480 in a window of 1920 x 1080: the width is the smaller of 1920 and 1080 * 640 / 480
    // = 1440, the height stays 1080, and x is 240. At least 1, because FromWindow divides by it.
    m_frame.w = std::max(std::min(width, height * m_width / m_height), 1);
    m_frame.h = std::max(std::min(height, width * m_height / m_width), 1);
    m_frame.x = (width - m_frame.w) / 2;
    m_frame.y = (height - m_frame.h) / 2;
    m_scaler.emplace(m_width, m_height, m_frame.w, m_frame.h);
    // It had the size of the old frame; Draw makes a new one when it needs it.
    SDL_FreeSurface(std::exchange(m_scaled, nullptr));
}

SDL_Rect SdlPicture::Draw(const SDL_Rect& part, SDL_Surface& window)
{
    const Rect scaled = m_scaler->Scale({ part.x, part.y, part.x + part.w, part.y + part.h });
    const SDL_Rect target { m_frame.x + scaled.left, m_frame.y + scaled.top, scaled.right - scaled.left,
        scaled.bottom - scaled.top };
    const auto* picture = static_cast<const u8*>(m_shown->pixels);
    // With the same format the scaler writes straight into the window. Otherwise it draws into
    // m_scaled, and the blit converts.
    if (window.format->format == k_Format) {
        u8* corner = static_cast<u8*>(window.pixels) + std::ptrdiff_t { window.pitch } * m_frame.y + 4 * m_frame.x;
        m_scaler->Draw(scaled, picture, m_shown->pitch, corner, window.pitch);
        return target;
    }
    if (!m_scaled)
        m_scaled = SDL_CreateRGBSurfaceWithFormat(0, m_frame.w, m_frame.h, 32, k_Format);
    m_scaler->Draw(scaled, picture, m_shown->pitch, static_cast<u8*>(m_scaled->pixels), m_scaled->pitch);
    const SDL_Rect from { scaled.left, scaled.top, target.w, target.h };
    // A copy, since SDL_BlitSurface writes the clipped rectangle back into it.
    SDL_Rect to = target;
    SDL_BlitSurface(m_scaled, &from, &window, &to);
    return target;
}

// The middle of a pixel, and never the one before it, however small they are.
static i32 Enlarge(i32 pixel, i32 size, i32 scaledSize)
{
    // From 4 to 5, the middle of pixel 1 is 3 * 5 / 8 = 1, which FromWindow would turn into pixel
    // 0; the second term gives 2, which leads back to 1.
    return std::max((2 * pixel + 1) * scaledSize / (2 * size), (pixel * scaledSize + size - 1) / size);
}

Point SdlPicture::ToWindow(Point point) const
{
    return { m_frame.x + Enlarge(point.x, m_width, m_frame.w), m_frame.y + Enlarge(point.y, m_height, m_frame.h) };
}

Point SdlPicture::FromWindow(Point point) const
{
    // Points on the black borders count as the nearest pixel at the picture's edge.
    return { std::clamp((point.x - m_frame.x) * m_width / m_frame.w, 0, m_width - 1),
        std::clamp((point.y - m_frame.y) * m_height / m_frame.h, 0, m_height - 1) };
}

} // namespace plat
