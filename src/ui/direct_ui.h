// The UI root on the machine's visible screen.
#pragma once

#include "media/display/display_devices.h"
#include "ui/ui.h"

class ozu_DirectUI : public ozu_UI
{
public:
    static constexpr i32 k_ModeRefused = 49;
    static constexpr i32 k_NoDisplay = 60;
    static constexpr i32 k_DisplayTooOld = 61;
    static constexpr i32 k_NoAdapter = 64;

    // Exclusive: nobody else draws there, and the screen goes with the foreground.
    ozu_DirectUI(
        i32* result, plat::WindowId window, u32 width, u32 height, u32 depth, const char* layoutFile, bool exclusive);

    static DisplayDeviceTable& GetDeviceTable() { return g_DisplayDeviceTable; }

private:
    i32 ListDevices();
    i32 CreateBackBuffer() override;

    const bool m_exclusive;
};
