// The shell's application window: reads the layout and all other files through one cache, tests the sound, knows where
// the films are, and opens the escape window.
#pragma once

#include "ui/app.h"

class ShellApp;

class ShellAppWindow : public ozu_App
{
public:
    static constexpr i32 k_NoSound = 62; // a sound of the shell's own cannot be played

    ShellAppWindow(i32* result, plat::WindowId window, ShellApp& owner, const char* name, u32 width, u32 height,
        u32 depth, bool exclusive);

    void RunFrame() override;

protected:
    i32 CreateUI() override;
    i32 CreateFileFormats() override;
    i32 CreateSoundManager() override;
    i32 CreateMovieManager() override;
    i32 OnMessage(const plat::Message& message) override;
    i32 OnUnhandledMessage(const plat::Message& message) override;

private:
    ShellApp& m_shell;
};
