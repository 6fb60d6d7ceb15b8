// The root of all regions. Its children are the windows. It holds the devices and resource managers that the library
// reaches through g_pUI, runs a frame on demand and composes what changed onto the screen.
#pragma once

#include "media/devices.h"
#include "ui/dirty_list.h"
#include "ui/region.h"

#include <memory>
#include <span>
#include <vector>

class ozu_Action;
class ozu_Control;
class ozu_LayoutEditor;
class ozu_Ldl;
class ozu_UI;
class ozu_Window;

// Set while the UI root lives. It must be made before any other library object.
extern ozu_UI* g_pUI;

i32 ozu_UniqueId(); // -1, -2, ...: ids of regions made in code

// A part of a window's colour surface that goes to the screen in this frame.
struct PresentRecord
{
    RECT rect; // in window coordinates
    ozu_Window* window = nullptr;
};

class ozu_UI : public ozu_Region
{
public:
    static constexpr u32 k_NoColour = 0xFF000000;

    ozu_UI(i32* result, plat::WindowId window, u32 width, u32 height, u32 depth, const char* layoutFile);
    ~ozu_UI() override;

    // ---- what the library shares
    plat::WindowId GetWindow() const { return g_Devices.window; }
    u32 GetDepth() const { return g_Devices.depth; }
    ozu_Surface* GetScreenSurface() const { return g_Devices.screen; } // null while the display is lost
    ozu_Blitter* GetBlitter() const { return g_Devices.blitter; }
    ozu_FileFormats* GetFileFormats() const { return g_Devices.fileFormats; }
    ozu_SoundManager* GetSoundManager() const { return g_Devices.soundManager; } // null: no sound at all
    ozu_DirectMovieResource* GetMovieManager() const { return g_Devices.movieManager; }
    ozu_ImageCache* GetImageCache() const { return g_Devices.images; }
    ozu_CursorImageCache* GetCursorImageCache() const { return g_Devices.cursorImages; }
    ozu_FontCache* GetFontCache() const { return g_Devices.fonts; }
    ozu_Mouse* GetMouse() const { return m_mouse; }
    ozu_Keyboard* GetKeyboard() const { return m_keyboard; }
    ozu_Joystick* GetJoystick() const { return m_joystick; } // may be null
    ozu_Ldl* GetRegistry() const { return m_registry.get(); }

    // The application window owns what it hands in here. Null takes the pointer away before the object is deleted.
    void SetBlitter(ozu_Blitter* blitter) { g_Devices.blitter = blitter; }
    void SetFileFormats(ozu_FileFormats* formats) { g_Devices.fileFormats = formats; }
    void SetMouse(ozu_Mouse* mouse); // confines it to the screen
    void SetKeyboard(ozu_Keyboard* keyboard) { m_keyboard = keyboard; }
    void SetJoystick(ozu_Joystick* joystick) { m_joystick = joystick; }
    void SetSoundManager(ozu_SoundManager* manager) { g_Devices.soundManager = manager; }
    void SetMovieManager(ozu_DirectMovieResource* manager) { g_Devices.movieManager = manager; }

    // The window covers the display and gives it up with the foreground. Returns the old value.
    bool SetFullScreen(bool on);
    bool IsFullScreen() const { return m_fullScreen; }
    u32 SetBackgroundColor(u32 colour); // k_NoColour: none; returns the previous one
    ozu_Image* SetBackgroundImage(ozu_Image* image, i32 x, i32 y);

    // ---- windows; the list runs from the front to the back, higher layers first
    i32 AddWindow(ozu_Window* window);
    void RemoveWindow(i32 id); // the window is not deleted
    i32 AddChild(ozu_Region* window) override;
    void RemoveChild(i32 id) override;
    ozu_Window* BringToFront(ozu_Window* window);
    void BringToFrontById(i32 id);
    void ShowWindowById(i32 id);
    void HideWindowById(i32 id);

    // Windows of the system that controls host inside the main window.
    void RegisterHostedWindow(plat::WindowId window);
    void UnregisterHostedWindow(plat::WindowId window);
    bool IsHostedWindow(plat::WindowId window) const;

    // ---- what must be shown again, in screen coordinates
    void InvalidateRect(i32 left, i32 top, i32 right, i32 bottom);
    void InvalidateScreenRect(const RECT* rect);
    void InvalidateAll(const RECT* rect);
    void ResetDirtyLists();

    // ---- the frame
    virtual void RunFrame();
    virtual void TickAll(ozu_Region* region);
    i32 ProcessMouse(std::span<ozu_MouseEvent> events); // empty: what the mouse has queued
    static void MarkRepeatedEvents(std::span<ozu_MouseEvent> events);
    const ozu_MouseEvent& GetLastMouseEvent() const { return m_lastMouseEvent; } // that the windows have seen
    void MarkPressTaken() { m_pressTaken = true; }
    i32 ProcessKeyboard();
    i32 ProcessJoystick();
    bool CanReach(const ozu_Window& window) const; // no modal window is in front of it
    // What mouse and keys have done until now was for somebody else, a film or another program. Presses end there
    // without executing.
    void ForgetInput();
    void PostAction(ozu_Action* action); // runs in the next frame; the UI root owns it
    void RunPostedActions();

    virtual i32 OnWindowMessage(const plat::Message& message); // input::k_Handled or k_Unhandled
    virtual void Deactivate();                                 // the program loses the foreground
    virtual void Activate();

    // ---- the compositor
    virtual void Compose();
    virtual i32 Redraw(ozu_Window* window); // presents one window at once
    void Present();
    void QueuePresentRecord(const RECT* rect, ozu_Window* window);
    void ClearPresentList();
    const ozu_List<PresentRecord>& GetPresentList() const { return m_presentList; }

    // ---- adjusting layouts on the running screens (ui/layout_editor.h)
    void SetLayoutEditMode(bool on);
    ozu_LayoutEditor* GetLayoutEditor() const { return m_layoutEditor.get(); } // null while the mode is off

    // Destructors of regions and controls: nothing here points at them any more.
    void ForgetRegion(const ozu_Region* region);

protected:
    // For a subclass that brings its own screen: makes everything but the screen surface.
    struct WithoutScreen
    { };
    ozu_UI(i32* result, plat::WindowId window, u32 width, u32 height, u32 depth, const char* layoutFile, WithoutScreen);

    i32 InitCommon(const char* layoutFile);
    virtual i32 CreateBackBuffer();                              // the screen surface
    void SetScreenSurface(std::unique_ptr<ozu_Surface> surface); // null: the display is gone

private:
    void DropWindow(const ozu_Region* window);
    void MarkChanged(const ozu_Window& window);
    i32 DispatchMouse(ozu_MouseEvent& event);
    void SkipMouseEvents(std::span<const ozu_MouseEvent> events);
    void ForgetMouse();
    static ozu_Control* GetFocus(); // null: nobody gets keys
    ozu_Control* GetNextTabPosition() const;
    bool TakeChildrenChanged() { return std::exchange(m_childrenChanged, false); }

    void ComposeBackground();
    void ComposeWindow(ozu_List<ozu_Region*>::Position position);
    void Blend(ozu_List<ozu_Region*>::Position position);
    void PresentChanges();
    // Both keep the pointer in front.
    void CopyToScreen(ozu_Surface* picture, const RECT& rect, i32 x, i32 y); // its corner comes to (x, y)
    void FillScreen(const RECT& rect, u32 colour);

    bool m_fullScreen = false;

    std::unique_ptr<ozu_Surface> m_screenSurface;
    ozu_Mouse* m_mouse = nullptr;
    ozu_Keyboard* m_keyboard = nullptr;
    ozu_Joystick* m_joystick = nullptr;
    std::unique_ptr<ozu_ImageCache> m_imageCache;
    std::unique_ptr<ozu_CursorImageCache> m_cursorImageCache;
    std::unique_ptr<ozu_FontCache> m_fontCache;
    std::unique_ptr<ozu_Ldl> m_registry;

    std::unique_ptr<ozu_DirtyList> m_dirtyList; // in screen coordinates
    u32 m_backgroundColour = k_NoColour;
    ozu_Image* m_backgroundImage = nullptr;
    RECT m_backgroundRect;
    std::unique_ptr<ozu_DirtyList> m_colourList; // only while there is a colour, an image
    std::unique_ptr<ozu_DirtyList> m_imageList;
    ozu_List<PresentRecord> m_presentList; // top to bottom, left to right

    ozu_Control* m_tabPosition = nullptr;
    ozu_MouseEvent m_lastMouseEvent;
    bool m_pressTaken = false; // somebody has claimed the press that is under way
    ozu_List<ozu_Action*> m_postedActions;
    std::vector<plat::WindowId> m_hostedWindows;
    std::unique_ptr<ozu_LayoutEditor> m_layoutEditor;
};
