/*
 * Brings up the UI root on a real display. After the base constructor, which gets WithoutScreen,
 * the devices are listed, then the screen is opened in the UI's own size and depth and handed to
 * the base as its surface. One result code runs through these steps: the first failure skips those
 * after it and is what the caller sees.
 */
#include "ui/direct_ui.h"

#include "core/base/debug_log.h"
#include "media/pixels/surface.h"

static constexpr u32 k_UsableLevel = 0x600;

ozu_DirectUI::ozu_DirectUI(
    i32* result, plat::WindowId window, u32 width, u32 height, u32 depth, const char* layoutFile, bool exclusive)
    : ozu_UI(result, window, width, height, depth, layoutFile, WithoutScreen {})
    , m_exclusive(exclusive)
{
    SetFullScreen(exclusive);
    if (*result == result::k_Ok)
        *result = ListDevices();
    if (*result == result::k_Ok)
        *result = CreateBackBuffer();
}

i32 ozu_DirectUI::ListDevices()
{
    plat::Display& display = plat::Current().GetDisplay();
    const u32 level = display.Level();
    // Level 0 and the levels from 1 to 0x5FF give different codes, so that the caller can tell a
    // missing display from an old one.
    if (level < k_UsableLevel)
        return level == 0 ? k_NoDisplay : k_DisplayTooOld;

    const std::vector<plat::Adapter> adapters = display.Adapters();
    g_DisplayDeviceTable = display::ListDevices(adapters);
    return adapters.empty() ? k_NoAdapter : result::k_Ok;
}

i32 ozu_DirectUI::CreateBackBuffer()
{
    const plat::Mode mode { static_cast<u32>(GetWidth()), static_cast<u32>(GetHeight()), GetDepth() };
    std::unique_ptr<plat::Screen> screen = plat::Current().GetDisplay().Open(GetWindow(), mode, m_exclusive);
    DebugLog("Display %ux%ux%u: %s", mode.width, mode.height, mode.depth, screen != nullptr ? "open" : "refused");
    if (screen == nullptr)
        return k_ModeRefused;

    i32 result = result::k_Ok;
    std::unique_ptr<ozu_Surface> surface(Make<ozu_DirectSurface>(&result, std::move(screen)));
    if (surface == nullptr)
        return result::k_NoMemory;
    SetScreenSurface(std::move(surface));
    return result::k_Ok;
}
