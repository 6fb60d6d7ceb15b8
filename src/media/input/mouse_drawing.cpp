// The pointer on the screen. What it covers is kept aside, so that it can move on without a redraw of the windows
// below.
#include "core/ui/ui.h"
#include "core/ui/window.h"
#include "media/input/mouse.h"
#include "media/pixels/blitter.h"
#include "media/resources/image.h"

namespace {

// One lock spans the whole movement: nobody sees the screen without the pointer.
class ScreenLock
{
public:
    explicit ScreenLock(ozu_Surface* screen)
        : m_screen(screen)
    {
        if (m_screen->GetLockedBits() == nullptr)
            m_screen->Lock(nullptr, &m_pixels);
    }
    ScreenLock(const ScreenLock&) = delete;
    ScreenLock& operator=(const ScreenLock&) = delete;
    ~ScreenLock()
    {
        if (m_pixels != nullptr)
            m_screen->Unlock(m_pixels, nullptr);
    }

private:
    ozu_Surface* const m_screen;
    u8* m_pixels = nullptr;
};

bool Copy(ozu_Surface* to, i32 x, i32 y, ozu_Surface* from, const RECT& source, u32 flags)
{
    return g_pUI->GetBlitter()->Blt(to, x, y, from, &source, flags) == result::k_Ok;
}

} // namespace

// ---- the pointer's own movement -------------------------------------------------------------------------------

void ozu_Mouse::Draw()
{
    ozu_Surface* screen = g_pUI->GetScreenSurface();
    ozu_CursorImage* image = m_visibility >= 0 ? m_cursors[static_cast<std::size_t>(m_current)] : nullptr;
    if (image == nullptr || screen == nullptr || m_background == nullptr || g_pUI->GetBlitter() == nullptr) {
        EraseCursor();
        return;
    }

    const ozu_MouseEvent state = GetState();
    POINT at;
    image->GetHotSpot(&at.x, &at.y);
    at = { state.x - at.x, state.y - at.y };
    if (image == m_drawn && at == m_drawnAt)
        return;

    const ScreenLock lock(screen);
    EraseCursor();
    m_drawn = image;
    m_drawnAt = at;
    m_drawnRect
        = { at.x, at.y, at.x + static_cast<i32>(image->GetWidth()), at.y + static_cast<i32>(image->GetHeight()) };
    ozu_Rect::Clip(&m_drawnRect, &m_clip);
    DrawOver(m_drawnRect);
}

void ozu_Mouse::EraseCursor()
{
    ozu_Surface* screen = g_pUI->GetScreenSurface();
    if (std::exchange(m_drawn, nullptr) == nullptr || screen == nullptr)
        return;

    const ScreenLock lock(screen);
    Copy(screen, m_drawnRect.left, m_drawnRect.top, m_background.get(),
        ozu_Rect::Offset(m_drawnRect, -m_drawnAt.x, -m_drawnAt.y), blt::k_Copy);
}

// The screen has new pixels in this rectangle. Where it lies below the pointer they are what the pointer covers now.
bool ozu_Mouse::DrawOver(const RECT& fresh)
{
    RECT shared = m_drawnRect;
    if (m_drawn == nullptr || ozu_Rect::Clip(&shared, &fresh) == 0 || ozu_Rect::IsEmpty(shared))
        return true;

    ozu_Surface* screen = g_pUI->GetScreenSurface();
    const RECT inside = ozu_Rect::Offset(shared, -m_drawnAt.x, -m_drawnAt.y);
    return Copy(m_background.get(), inside.left, inside.top, screen, shared, blt::k_Copy)
        && Copy(screen, shared.left, shared.top, m_drawn->GetSurface(), inside, blt::k_ColourKey);
}

// ---- what the program shows -----------------------------------------------------------------------------------

bool ozu_Mouse::PresentWindowRect(ozu_Window* window, const RECT& rect)
{
    const RECT target = ozu_Rect::Offset(rect, window->GetX(), window->GetY());
    return Copy(g_pUI->GetScreenSurface(), target.left, target.top, window->GetColourSurface(), rect, blt::k_Copy)
        && DrawOver(target);
}

i32 ozu_Mouse::PresentWindowRects(ozu_Window* window)
{
    for (const RECT& rect : window->GetDirtyList()) {
        if (!PresentWindowRect(window, rect))
            return k_PresentFailed;
    }
    return result::k_Ok;
}

i32 ozu_Mouse::PresentListRects()
{
    for (const PresentRecord& record : g_pUI->GetPresentList()) {
        if (!PresentWindowRect(record.window, record.rect))
            return k_PresentFailed;
    }
    return result::k_Ok;
}

i32 ozu_Mouse::PresentColorRects(u32 colour, const ozu_DirtyList* rects)
{
    if (rects == nullptr)
        return result::k_Missing;
    for (const RECT& rect : *rects) {
        if (g_pUI->GetBlitter()->Fill(g_pUI->GetScreenSurface(), &rect, colour, 0) != result::k_Ok || !DrawOver(rect))
            return k_PresentFailed;
    }
    return result::k_Ok;
}

i32 ozu_Mouse::PresentImageRects(ozu_Image* image, POINT origin, const ozu_DirtyList* rects)
{
    if (image == nullptr || rects == nullptr)
        return result::k_Missing;
    for (const RECT& rect : *rects) {
        const RECT source = ozu_Rect::Offset(rect, -origin.x, -origin.y);
        if (!Copy(g_pUI->GetScreenSurface(), rect.left, rect.top, image->GetSurface(), source, blt::k_Copy)
            || !DrawOver(rect))
            return k_PresentFailed;
    }
    return result::k_Ok;
}
