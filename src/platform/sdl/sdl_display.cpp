/*
 * Lists what the first monitor offers and ties each window to the picture that is drawn for it.
 * Open makes the picture, files it under its window and hands out a screen that shares it; the
 * screen's Unlock leaves the changes in the picture and wakes the thread, whose next Show brings
 * them to the window. Since the map is an owner too, a window can still be repainted after its
 * screen has gone.
 */
#include "platform/sdl/sdl_display.h"

#include <algorithm>

#include <SDL.h>

namespace plat {

namespace {

constexpr u32 k_UsableLevel = 0x600;
constexpr u32 k_RenderDepths = 0x400 | 0x100; // 16 and 32 bits
constexpr u32 k_LargestSide = 4096;
constexpr std::size_t k_MostSizes = 15;   // the display table has room for 31 modes, and each size comes in two depths
constexpr u64 k_VideoMemory = 256u << 20; // no library tells it; more than any listed mode needs

class SdlScreen final : public Screen
{
public:
    SdlScreen(SdlThread& thread, std::shared_ptr<SdlPicture> picture)
        : m_thread(thread)
        , m_picture(std::move(picture))
    { }

    Pixels Lock() override { return m_picture->Lock(); }
    void Unlock(std::span<const Rect> changed) override
    {
        // First the changes and the release of the lock, then the wake: the thread finds them
        // there and need not wait.
        m_picture->Unlock(changed);
        if (!changed.empty())
            m_thread.Wake();
    }

private:
    SdlThread& m_thread;
    const std::shared_ptr<SdlPicture> m_picture;
};

// The sizes that the first monitor offers, small ones first, and always 640 x 480.
std::vector<Mode> Sizes()
{
    std::vector<Mode> sizes { { 640, 480 } };
    // SDL sorts modes from large to small, so going backwards gives the small ones first. On an
    // error the count is negative, the loop does not run, and 640 x 480 remains.
    for (int i = SDL_GetNumDisplayModes(0) - 1; i >= 0; --i) {
        SDL_DisplayMode mode;
        if (SDL_GetDisplayMode(0, i, &mode) < 0)
            continue;
        const auto width = static_cast<u32>(mode.w), height = static_cast<u32>(mode.h);
        // SDL lists a size once for each refresh rate, but here it counts once. When the list is
        // full, it is the largest sizes that are left out.
        const bool known = std::ranges::any_of(
            sizes, [&](const Mode& size) { return size.width == width && size.height == height; });
        if (!known && height >= 480 && sizes.size() < k_MostSizes)
            sizes.push_back({ width, height });
    }
    return sizes;
}

// Without a window manager nobody else moves the window there.
void CoverMonitor(SDL_Window* window)
{
    SDL_Rect monitor;
    if (SDL_GetDisplayBounds(SDL_GetWindowDisplayIndex(window), &monitor) == 0) {
        SDL_SetWindowSize(window, monitor.w, monitor.h);
        SDL_SetWindowPosition(window, monitor.x, monitor.y);
    }
    SDL_SetWindowFullscreen(window, SDL_WINDOW_FULLSCREEN_DESKTOP);
}

} // namespace

u32 SdlDisplay::Level() const
{
    bool hasVideo = false;
    m_thread.Do([&] { hasVideo = SDL_WasInit(SDL_INIT_VIDEO); });
    return hasVideo ? k_UsableLevel : 0;
}

std::vector<Adapter> SdlDisplay::Adapters() const
{
    Adapter adapter { "display", "Main Display", true, k_RenderDepths, k_VideoMemory, {} };
    m_thread.Do([&] {
        if (const char* name = SDL_GetDisplayName(0))
            adapter.description = name;
        for (const u32 depth : { 16, 32 }) {
            for (const Mode& size : Sizes())
                adapter.modes.push_back({ size.width, size.height, depth });
        }
    });
    return { adapter };
}

std::unique_ptr<Screen> SdlDisplay::Open(WindowId id, const Mode& mode, bool exclusive)
{
    // SdlPicture keeps 16-bit pixels, so no other depth can be opened. A side of 0 would become a
    // divisor in its Fit.
    if (mode.depth != 16 || mode.width < 1 || mode.height < 1 || mode.width > k_LargestSide
        || mode.height > k_LargestSide)
        return nullptr;

    std::shared_ptr<SdlPicture> picture;
    m_thread.Do([&] {
        SDL_Window* window = SDL_GetWindowFromID(id);
        if (!window)
            return;
        // Before the picture is made, because its constructor fits it to the size that the window
        // has then.
        if (exclusive && SDL_GetWindowData(window, k_OwnWindow))
            CoverMonitor(window);
        picture = std::make_shared<SdlPicture>(window, mode);
        // Takes the place of the window's earlier picture. A screen still open on that one can go
        // on drawing, but Show no longer reaches it.
        m_pictures[id] = picture;
        m_mainWindow = id;
    });
    return picture ? std::make_unique<SdlScreen>(m_thread, std::move(picture)) : nullptr;
}

u32 SdlDisplay::Show()
{
    u32 patience = UINT32_MAX;
    // Every picture gets its turn, and the most impatient one decides: 6 ms and UINT32_MAX give 6.
    for (const auto& [id, picture] : m_pictures)
        patience = std::min(patience, picture->Show());
    return patience;
}

void SdlDisplay::OnWindowEvent(const SDL_WindowEvent& event)
{
    SdlPicture* picture = PictureOf(event.windowID);
    if (picture && (event.event == SDL_WINDOWEVENT_EXPOSED || event.event == SDL_WINDOWEVENT_SIZE_CHANGED))
        picture->ShowAll();
}

Rect SdlDisplay::VisibleRect(SDL_Window* window) const
{
    Rect rect;
    if (const SdlPicture* picture = PictureOf(SDL_GetWindowID(window)))
        return picture->Bounds();
    SDL_GetWindowSize(window, &rect.right, &rect.bottom);
    return rect;
}

void SdlDisplay::Forget(WindowId id)
{
    m_pictures.erase(id);
    // No other window moves up, even if it has a picture; the next Open sets a new one.
    if (m_mainWindow == id)
        m_mainWindow = 0;
}

SdlPicture* SdlDisplay::PictureOf(WindowId id) const
{
    const auto found = m_pictures.find(id);
    return found == m_pictures.end() ? nullptr : found->second.get();
}

} // namespace plat
