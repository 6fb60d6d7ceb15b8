// The application window: opens the program's window or takes the host's, creates the UI root and every device in their
// order, hands the window's messages on, and lets go of input while another program has the foreground.
#pragma once

#include "core/base/heap_string.h"
#include "media/forward.h"

#include <memory>

class ozu_App;
class ozu_AppRunner;
class ozu_UI;

extern ozu_App* g_pApp;       // set while it runs
extern u32 g_ConfigProbeTick; // when the last message came, or the configuration file was last touched

class ozu_App
{
public:
    static constexpr i32 k_NoUI = 35;
    static constexpr i32 k_NoMouse = 37;
    static constexpr u32 k_FrameWait = 10; // milliseconds; input ends the wait

    ozu_App(i32* result, plat::WindowId window, ozu_AppRunner* owner, const char* name, u32 width, u32 height,
        u32 depth, bool exclusive);
    ozu_App(const ozu_App&) = delete;
    ozu_App& operator=(const ozu_App&) = delete;
    virtual ~ozu_App();

    ozu_UI* GetUI() const { return m_ui.get(); }
    plat::WindowId GetWindow() const { return m_window; }
    bool IsActive() const { return m_active; } // between Activate and Deactivate
    bool IsQuitting() const { return m_quitting; }
    void RequestQuit() { m_quitting = true; } // ends the run after the current pass

    // Startup stops at the first step that fails and returns its code; Shutdown releases what there is.
    virtual i32 Startup();
    virtual void Shutdown();
    virtual void ProcessMessages(); // all that wait
    virtual void RunFrame();        // one frame and its wait
    virtual void Deactivate();      // the program loses the foreground
    virtual i32 Activate();

    // Every message of the window comes here, from the queue or from the host.
    static void WindowProc(const plat::Message& message);

protected:
    // The steps of Startup in their order. Shutdown undoes them.
    virtual i32 CreateMainWindow(); // nothing to do in a host's window
    virtual i32 CreateUI();
    virtual i32 CreateFileFormats();
    virtual i32 CreateBlitter();
    virtual i32 CreateSoundManager();
    virtual i32 CreateMovieManager();
    virtual i32 CreateKeyboard();
    virtual i32 CreateJoystick(); // a machine without one starts, too
    virtual i32 CreateMouse();
    virtual i32 CaptureMouse(); // from here on the program draws the pointer
    virtual i32 ReleaseMouse();

    // input::k_Handled ends the message there. The second one gets what the base leaves alone.
    virtual i32 OnMessage(const plat::Message& message);
    virtual i32 OnUnhandledMessage(const plat::Message& message);
    virtual void OnIdle(bool gotMessage);

    bool CoversScreen() const; // exclusively or by its size

    plat::WindowId m_window = 0;
    bool m_ownsWindow = false;
    ozu_AppRunner* m_owner = nullptr;
    HeapString m_name;
    u32 m_width = 0, m_height = 0;
    u32 m_depth = 0;
    bool m_exclusive = false;

    std::unique_ptr<ozu_UI> m_ui;
    std::unique_ptr<ozu_FileFormats> m_fileFormats;
    std::unique_ptr<ozu_Blitter> m_blitter;
    std::unique_ptr<ozu_SoundManager> m_soundManager;
    std::unique_ptr<ozu_DirectMovieResource> m_movieManager;
    std::unique_ptr<ozu_Keyboard> m_keyboard;
    std::unique_ptr<ozu_Joystick> m_joystick;
    std::unique_ptr<ozu_Mouse> m_mouse;

private:
    void Quit();
    void ReturnCursorToSystem();
    i32 RestartInput();
    void PlaceCursorAtSystemPointer();

    bool m_quitting = false;
    bool m_active = true; // the program has the foreground
};
