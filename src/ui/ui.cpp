/*
 * Sets up and takes down the UI root and moves it between foreground and background. The
 * constructors and setters fill g_Devices with bare pointers, through which the library finds the
 * screen and the caches; the root's own members keep those two alive. In full screen Deactivate
 * gives the screen surface up and Activate makes it again, so code that runs in between must
 * expect a null screen.
 */
#include "ui/ui.h"

#include "core/layout/layout.h"
#include "media/input/mouse.h"
#include "media/pixels/surface.h"
#include "media/resources/image.h"
#include "media/resources/named_cache.h"
#include "media/text/font.h"
#include "ui/action.h"
#include "ui/layout_editor.h"
#include "ui/registry.h"
#include "ui/window.h"

// ---- life ---------------------------------------------------------------------------------------------------------

ozu_UI::ozu_UI(i32* result, plat::WindowId window, u32 width, u32 height, u32 depth, const char* layoutFile)
    : ozu_UI(result, window, width, height, depth, layoutFile, WithoutScreen {})
{
    // A virtual call from a constructor stays in this class, so a subclass with its own
    // CreateBackBuffer takes the WithoutScreen constructor and makes its screen itself.
    if (*result == result::k_Ok)
        *result = CreateBackBuffer();
}

ozu_UI::ozu_UI(
    i32* result, plat::WindowId window, u32 width, u32 height, u32 depth, const char* layoutFile, WithoutScreen)
    : ozu_Region(result, 0, 0, 0, static_cast<i32>(width), static_cast<i32>(height))
{
    if (*result != result::k_Ok)
        return;

    // Objects made before the UI root could not have reached it: only it and its own geometry may be alive.
    g_pUI = g_nLiveObjects == 2 ? this : nullptr;
    // Fields not named here fall back to their defaults: what was set in g_Devices before is lost.
    g_Devices = { .window = window, .width = m_width, .height = m_height, .depth = depth };
    *result = InitCommon(layoutFile);
}

i32 ozu_UI::InitCommon(const char* layoutFile)
{
    // Captures nothing and asks g_pUI when it runs, so it does nothing once the root is gone.
    g_BeforeEnd = [] {
        if (g_pUI != nullptr && g_pUI->GetMouse() != nullptr)
            g_pUI->GetMouse()->Suspend(false);
    };
    m_imageCache = std::make_unique<ozu_ImageCache>();
    m_cursorImageCache = std::make_unique<ozu_CursorImageCache>();
    m_fontCache = std::make_unique<ozu_FontCache>();
    g_Devices.images = m_imageCache.get();
    g_Devices.cursorImages = m_cursorImageCache.get();
    g_Devices.fonts = m_fontCache.get();

    m_dirtyList.reset(new ozu_DirtyList);
    if (m_dirtyList == nullptr)
        return result::k_NoMemory;
    // The first frame has to show the whole screen.
    m_dirtyList->AddCoords(0, 0, m_width, m_height);

    i32 result = result::k_Ok;
    m_registry.reset(Make<ozu_Ldl>(&result, layoutFile));
    if (m_registry == nullptr)
        return result::k_NoMemory;
    m_registry->Register(this, "");
    return result::k_Ok;
}

i32 ozu_UI::CreateBackBuffer()
{
    i32 result = result::k_Ok;
    std::unique_ptr<ozu_Surface> surface(Make<ozu_DirectSurface>(&result, m_width, m_height, GetDepth()));
    if (surface == nullptr)
        return result::k_NoMemory;
    SetScreenSurface(std::move(surface));
    return result::k_Ok;
}

void ozu_UI::SetScreenSurface(std::unique_ptr<ozu_Surface> surface)
{
    // With null, depth and format stay, and CreateBackBuffer can ask for the same again: a surface
    // that came out at 32 bits when 16 were wanted is remade with 32.
    if (surface != nullptr) {
        g_Devices.depth = surface->GetBitsPerPixel();
        g_Devices.format = surface->GetFormat();
    }
    // Set before the move, which empties the parameter and deletes the old surface; so
    // g_Devices.screen does not point at a deleted one.
    g_Devices.screen = surface.get();
    m_screenSurface = std::move(surface);
}

ozu_UI::~ozu_UI()
{
    SetLayoutEditMode(false);
    ClearEditUndo(); // no region tells of its end any more
    m_postedActions.DeleteAll();
    // Before the rest goes: nobody may reach for a root that is half gone.
    g_pUI = nullptr;
    // The members are deleted after this body, and their destructors find no devices any more.
    g_Devices = {};
}

// ---- settings -----------------------------------------------------------------------------------------------------

void ozu_UI::SetMouse(ozu_Mouse* mouse)
{
    m_mouse = mouse;
    if (mouse != nullptr) {
        // DispatchMouse takes the difference to this event: with the wheel at 240 here, an event
        // with 360 turns by 120, not by 360.
        m_lastMouseEvent = mouse->GetState();
        const RECT screen { 0, 0, m_width, m_height };
        mouse->SetClipRect(&screen);
    }
}

bool ozu_UI::SetFullScreen(bool on)
{
    return std::exchange(m_fullScreen, on);
}

u32 ozu_UI::SetBackgroundColor(u32 colour)
{
    // Going from one colour to another keeps the list and what it holds.
    if (colour == k_NoColour)
        m_colourList.reset();
    else if (m_colourList == nullptr)
        m_colourList.reset(new ozu_DirtyList);
    return std::exchange(m_backgroundColour, colour);
}

ozu_Image* ozu_UI::SetBackgroundImage(ozu_Image* image, i32 x, i32 y)
{
    // An image of 64 x 48 at (10, 20) gives 10, 20, 74, 68; null leaves an empty rectangle.
    m_backgroundRect = { x, y, x, y };
    if (image == nullptr) {
        m_imageList.reset();
    } else {
        m_backgroundRect.right += static_cast<i32>(image->GetWidth());
        m_backgroundRect.bottom += static_cast<i32>(image->GetHeight());
        if (m_imageList == nullptr)
            m_imageList.reset(new ozu_DirtyList);
    }
    return std::exchange(m_backgroundImage, image);
}

void ozu_UI::RegisterHostedWindow(plat::WindowId window)
{
    if (!IsHostedWindow(window))
        m_hostedWindows.push_back(window);
}

void ozu_UI::UnregisterHostedWindow(plat::WindowId window)
{
    std::erase(m_hostedWindows, window);
}

bool ozu_UI::IsHostedWindow(plat::WindowId window) const
{
    return std::find(m_hostedWindows.begin(), m_hostedWindows.end(), window) != m_hostedWindows.end();
}

void ozu_UI::SetLayoutEditMode(bool on)
{
    // The old editor goes first, so switching on twice starts afresh.
    m_layoutEditor.reset();
    if (on)
        m_layoutEditor = std::make_unique<ozu_LayoutEditor>();
}

// ---- foreground and background ------------------------------------------------------------------------------------

void ozu_UI::Deactivate()
{
    // Empties the input queues while the devices are still acquired.
    ForgetInput();
    if (m_keyboard != nullptr)
        m_keyboard->Unacquire();
    if (m_joystick != nullptr)
        m_joystick->Unacquire();
    if (m_mouse != nullptr) {
        m_mouse->Suspend(false);
        m_mouse->EraseCursor(); // the system shows its own
        m_mouse->Unacquire();
    }
    if (m_fullScreen)
        SetScreenSurface(nullptr);

    plat::Windows& windows = plat::Current().GetWindows();
    windows.ShowPointer(true);
    if (m_fullScreen) {
        // The system's pointer goes on where the drawn one was; Activate carries its place back.
        if (m_mouse != nullptr)
            windows.MovePointer({ m_mouse->GetState().x, m_mouse->GetState().y });
        windows.Minimise(GetWindow());
    }
}

void ozu_UI::Activate()
{
    plat::Windows& windows = plat::Current().GetWindows();
    if (m_fullScreen)
        windows.Restore(GetWindow());
    windows.ShowPointer(false);
    // A program in a window has kept its surface.
    if (m_screenSurface == nullptr)
        CreateBackBuffer();

    if (m_mouse != nullptr) {
        if (m_fullScreen) {
            const POINT pointer = windows.PointerPosition();
            m_mouse->SetPosition(&pointer);
        }
        m_mouse->Acquire();
        m_mouse->Resume();
    }
    if (m_joystick != nullptr)
        m_joystick->Acquire();
    if (m_keyboard != nullptr)
        m_keyboard->Acquire();
    // The screen may be a new, black one.
    InvalidateAll(nullptr);
}
