// The pointer on the screen. What it covers is kept aside, so that it can move on without a redraw of the windows
// below.
#include "core/base/rect.h"
#include "media/devices.h"
#include "media/input/mouse.h"
#include "media/pixels/blitter.h"
#include "media/resources/image.h"

#include <utility>

namespace {

// One lock spans the whole movement: nobody sees the screen without the pointer.
class ScreenLock
{
public:
    explicit ScreenLock(ozu_Surface* screen)
        : m_screen(screen)
    {
        // If the screen is locked already, as when Draw calls EraseCursor, m_pixels stays null and
        // the destructor leaves the unlocking to the outer owner.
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
    return g_Devices.blitter->Blt(to, x, y, from, &source, flags) == result::k_Ok;
}

} // namespace

// ---- the pointer's own movement -------------------------------------------------------------------------------

void ozu_Mouse::Draw()
{
    ozu_Surface* screen = g_Devices.screen;
    // A negative visibility is treated like an empty slot: the pointer is taken off the screen.
    ozu_CursorImage* image = m_visibility >= 0 ? m_cursors[static_cast<std::size_t>(m_current)] : nullptr;
    if (image == nullptr || screen == nullptr || m_background == nullptr || g_Devices.blitter == nullptr) {
        EraseCursor();
        return;
    }

    const ozu_MouseEvent state = GetState();
    POINT at;
    image->GetHotSpot(&at.x, &at.y);
    // From here on this is the picture's corner: a pointer at 100, 50 with its hot spot at 4, 4
    // puts it at 96, 46.
    at = { state.x - at.x, state.y - at.y };
    if (image == m_drawn && at == m_drawnAt)
        return;

    const ScreenLock lock(screen);
    // The old pointer must go first, or DrawOver would save its pixels as part of the new
    // background.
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
    ozu_Surface* screen = g_Devices.screen;
    // Forgetting the picture first makes a second call do nothing.
    if (std::exchange(m_drawn, nullptr) == nullptr || screen == nullptr)
        return;

    const ScreenLock lock(screen);
    // The background is laid out from the picture's corner, not from the visible part. With the
    // corner at x = -5 the visible part starts at screen column 0 and at background column 5.
    Copy(screen, m_drawnRect.left, m_drawnRect.top, m_background.get(),
        ozu_Rect::Offset(m_drawnRect, -m_drawnAt.x, -m_drawnAt.y), blt::k_Copy);
}

void ozu_Mouse::DrawOver(const RECT& fresh)
{
    RECT shared = m_drawnRect;
    if (m_drawn == nullptr || ozu_Rect::Clip(&shared, &fresh) == 0 || ozu_Rect::IsEmpty(shared))
        return;

    ozu_Surface* screen = g_Devices.screen;
    const RECT inside = ozu_Rect::Offset(shared, -m_drawnAt.x, -m_drawnAt.y);
    // The order matters: the fresh pixels are saved before the picture covers them. If saving
    // fails the picture is not painted there, since EraseCursor could not restore what it hides.
    if (Copy(m_background.get(), inside.left, inside.top, screen, shared, blt::k_Copy))
        Copy(screen, shared.left, shared.top, m_drawn->GetSurface(), inside, blt::k_ColourKey);
}
