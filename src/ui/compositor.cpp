// Turns what changed in a frame into pixels on the screen. Each window has drawn into its own surface; here it is
// decided which parts of which surface show, blended windows are put together over what lies behind them, and only the
// changed rectangles are copied.
#include "core/base/rect.h"
#include "media/input/mouse.h"
#include "media/pixels/blitter.h"
#include "media/pixels/surface.h"
#include "media/resources/image.h"
#include "ui/layout_editor.h"
#include "ui/ui.h"
#include "ui/window.h"

static constexpr u32 k_WaitWithoutScreen = 1000; // milliseconds; a message ends the wait

using WindowPosition = ozu_List<ozu_Region*>::Position;

// The cast is unchecked and rests on every child of the UI root being a window.
static ozu_Window* At(WindowPosition position)
{
    return static_cast<ozu_Window*>(position->value);
}

// From the coordinates that two windows share into those of one of them.
static RECT Into(const ozu_Window& window, const RECT& rect)
{
    return ozu_Rect::Offset(rect, -window.GetX(), -window.GetY());
}

// False means that nothing of the rectangle is left. The rectangle itself is changed, so callers
// pass a copy.
static bool ClipTo(RECT* rect, const RECT& bounds)
{
    return ozu_Rect::Clip(rect, &bounds) && !ozu_Rect::IsEmpty(*rect);
}

// ---- deciding -----------------------------------------------------------------------------------------------------

void ozu_UI::Compose()
{
    // A window that asks for a redraw gets it now: no input may have come since it was shown.
    for (ozu_Region* window : m_children) {
        if (window->GetDirty() != 0 && !window->IsHidden())
            window->DrawTree({});
    }

    m_dirtyList->Merge();
    ComposeBackground();
    // The tail is the rearmost window. Going from back to front, a blended window finds the
    // surfaces behind it finished when it copies from them.
    for (WindowPosition position = m_children.GetTailPosition(); position != nullptr; m_children.GetPrev(position)) {
        if (!position->value->IsHidden())
            ComposeWindow(position);
    }
}

void ozu_UI::ComposeBackground()
{
    // With a changed area (0,0)-(200,100) and a picture over (0,0)-(100,100), and no window there,
    // the image list gets the left half and the colour list the right half.
    for (ozu_DirtyList* list : { m_colourList.get(), m_imageList.get() }) {
        if (list == nullptr)
            continue;
        const bool isColour = list == m_colourList.get();
        list->Clear();
        for (RECT rect : *m_dirtyList) {
            if (isColour || ClipTo(&rect, m_backgroundRect))
                list->AddRect(&rect);
        }
        // Blended windows are cut out as well, since Blend puts the background into their own
        // surface.
        for (const ozu_Region* window : m_children) {
            const RECT rect = window->GetRect();
            if (!window->IsHidden())
                list->Subtract(&rect);
        }
        if (isColour)
            list->Subtract(&m_backgroundRect);
        list->Merge();
    }
}

void ozu_UI::ComposeWindow(WindowPosition position)
{
    ozu_Window& window = *At(position);
    ozu_DirtyList& dirty = window.GetDirtyList();
    // Areas exposed on the screen become dirty in each window, in that window's own coordinates.
    for (const RECT& rect : *m_dirtyList) {
        const RECT mine = Into(window, rect);
        window.Invalidate(&mine);
    }
    if (dirty.IsEmpty() || window.GetColourSurface() == nullptr)
        return;

    if (window.IsBlended())
        Blend(position);
    else
        dirty.Merge();

    // What lies in front hides it. A blended window in front shows it: that one is put together anew.
    for (WindowPosition front = position->prev; front != nullptr; m_children.GetPrev(front)) {
        ozu_Window& cover = *At(front);
        if (cover.IsHidden())
            continue;
        const RECT rect = Into(window, cover.GetRect());
        // The covered part is dropped even under a blended window, because that window's surface
        // will contain it. Its turn is still to come in this pass, so marking it whole here is
        // enough to have it blended again.
        if (dirty.Subtract(&rect) == input::k_Handled && cover.IsBlended()) {
            cover.GetDirtyList().Clear();
            cover.Invalidate(nullptr);
        }
    }
    for (const RECT& rect : dirty)
        QueuePresentRecord(&rect, &window);
}

void ozu_UI::Blend(WindowPosition position)
{
    ozu_Window& window = *At(position);
    ozu_DirtyList& dirty = window.GetDirtyList();
    ozu_Surface* colour = window.GetColourSurface();
    ozu_Surface* composition = window.GetCompositionSurface();
    const RECT all { 0, 0, window.GetWidth(), window.GetHeight() };

    // The pictures are drawn anew each time, because the last blend left its result in the colour
    // surface. Texts drawn now are blended with them; otherwise they follow at the end and stay
    // solid.
    window.DrawTree({ .parts = PaintRequest::k_Pictures });
    if (window.IsWindowBlend())
        window.DrawTree({ .parts = PaintRequest::k_Texts });
    dirty.Clear();
    dirty.AddRect(&all);
    // Without a second surface or a blitter the window shows as drawn, unblended.
    if (composition == nullptr || GetBlitter() == nullptr)
        return;

    // What lies behind, from the back.
    for (WindowPosition behind = m_children.GetTailPosition(); behind != position; m_children.GetPrev(behind)) {
        ozu_Window& other = *At(behind);
        RECT shared = Into(window, other.GetRect());
        if (other.IsHidden() || other.GetColourSurface() == nullptr || !ClipTo(&shared, all))
            continue;
        // For a 50 by 50 window at (100,50) over one at (80,40) that is 200 by 100, shared is
        // (0,0)-(50,50). On the screen that is (100,50)-(150,100), and in the other window
        // (20,10)-(70,60).
        const RECT source = Into(other, ozu_Rect::Offset(shared, window.GetX(), window.GetY()));
        GetBlitter()->Blt(composition, shared.left, shared.top, other.GetColourSurface(), &source, blt::k_Copy);
        // The dirty list serves as scratch space here: what is left after all windows behind are
        // subtracted is bare background.
        dirty.Subtract(&shared);
    }
    for (const RECT& bare : dirty) {
        // The colour goes down first and the picture over it, so the colour remains where the
        // picture does not reach.
        if (m_colourList != nullptr)
            GetBlitter()->Fill(composition, &bare, m_backgroundColour, 0);
        RECT screen = ozu_Rect::Offset(bare, window.GetX(), window.GetY());
        if (m_imageList != nullptr && ClipTo(&screen, m_backgroundRect)) {
            const RECT source = ozu_Rect::Offset(screen, -m_backgroundRect.left, -m_backgroundRect.top);
            GetBlitter()->Blt(composition, screen.left - window.GetX(), screen.top - window.GetY(),
                m_backgroundImage->GetSurface(), &source, blt::k_Copy);
        }
    }

    const u32 flags = (window.IsTranslucent() ? blt::k_HalfBlend : 0) | (window.IsTransparent() ? blt::k_ColourKey : 0)
        | (window.IsAlphaChannel() ? blt::k_Alpha : 0);
    GetBlitter()->Blt(composition, 0, 0, colour, &all, flags);
    // The result goes back into the colour surface, since that is the one copied to the screen.
    GetBlitter()->Blt(colour, 0, 0, composition, &all, blt::k_Copy);
    // These controls are drawn again on top of the blend, so that nothing behind shows through
    // them.
    if (window.HasOpaqueControls())
        window.DrawChildren({});
    else if (!window.IsWindowBlend())
        window.DrawTree({ .parts = PaintRequest::k_Texts });
    // The list was used up as scratch space. The whole window counts as changed, and ComposeWindow
    // then takes away what lies in front.
    dirty.Clear();
    dirty.AddRect(&all);
}

// Top to bottom, then left to right; among equals the newest comes first.
void ozu_UI::QueuePresentRecord(const RECT* rect, ozu_Window* window)
{
    if (rect->left == rect->right || rect->top == rect->bottom)
        return;

    // Sorting uses screen positions, but the record keeps the rectangle in window coordinates, as
    // the later copy reads from the window's surface.
    const i32 top = rect->top + window->GetY();
    const i32 left = rect->left + window->GetX();
    auto position = m_presentList.GetHeadPosition();
    for (; position != nullptr; m_presentList.GetNext(position)) {
        const PresentRecord& next = position->value;
        const i32 nextTop = next.rect.top + next.window->GetY();
        if (nextTop > top || (nextTop == top && next.rect.left + next.window->GetX() >= left))
            break;
    }
    if (position != nullptr)
        m_presentList.InsertBefore(position, { *rect, window });
    else
        m_presentList.AddTail({ *rect, window });
}

void ozu_UI::ClearPresentList()
{
    m_presentList.RemoveAll();
}

// ---- showing ------------------------------------------------------------------------------------------------------

// The pointer rests meanwhile, and one lock spans the whole act: nobody sees half a frame. False: nothing was drawn.
template <class Draw> static bool DrawOnScreen(ozu_Surface& screen, ozu_Mouse* mouse, Draw draw)
{
    if (mouse != nullptr)
        mouse->Suspend(false);
    u8* pixels = nullptr;
    const bool locked = screen.Lock(nullptr, &pixels) == result::k_Ok;
    if (locked) {
        draw();
        screen.Unlock(pixels, nullptr);
    }
    // The mouse resumes even when the lock failed, so each Suspend here has its Resume.
    if (mouse != nullptr)
        mouse->Resume();
    return locked;
}

void ozu_UI::Present()
{
    if (m_screenSurface == nullptr) {
        plat::Current().GetClock().Wait(k_WaitWithoutScreen);
        return;
    }

    Compose();
    const bool background
        = (m_colourList != nullptr && !m_colourList->IsEmpty()) || (m_imageList != nullptr && !m_imageList->IsEmpty());
    // While a layout editor exists, each frame is drawn, even if nothing else changed.
    const bool changed = background || !m_presentList.IsEmpty() || m_layoutEditor != nullptr;
    // If the screen could not be locked, the dirty lists stay as they are and the next frame tries
    // again. The present list is emptied either way, because Compose builds it anew.
    if (!changed || DrawOnScreen(*m_screenSurface, m_mouse, [this] { PresentChanges(); }))
        ResetDirtyLists();
    ClearPresentList();
}

void ozu_UI::PresentChanges()
{
    if (m_colourList != nullptr) {
        for (const RECT& rect : *m_colourList)
            FillScreen(rect, m_backgroundColour);
    }
    if (m_imageList != nullptr) {
        for (const RECT& rect : *m_imageList) {
            // From screen into picture coordinates: with the picture at (40,30), the screen area
            // (50,30)-(60,40) is read from (10,0)-(20,10).
            const RECT source = ozu_Rect::Offset(rect, -m_backgroundRect.left, -m_backgroundRect.top);
            CopyToScreen(m_backgroundImage->GetSurface(), source, rect.left, rect.top);
        }
    }
    for (const auto& [rect, window] : m_presentList)
        CopyToScreen(window->GetColourSurface(), rect, window->GetX() + rect.left, window->GetY() + rect.top);
    // Drawn last, so that the windows copied before do not cover it.
    if (m_layoutEditor != nullptr)
        m_layoutEditor->DrawEditFrame();
}

void ozu_UI::CopyToScreen(ozu_Surface* picture, const RECT& rect, i32 x, i32 y)
{
    if (GetBlitter() == nullptr)
        return;
    GetBlitter()->Blt(GetScreenSurface(), x, y, picture, &rect, blt::k_Copy);
    // DrawOver gets the screen area just written: (5,5)-(15,15) copied to (105,25) becomes
    // (105,25)-(115,35). The pointer has to be drawn again where the copy covered it.
    if (m_mouse != nullptr)
        m_mouse->DrawOver(ozu_Rect::Offset(rect, x - rect.left, y - rect.top));
}

void ozu_UI::FillScreen(const RECT& rect, u32 colour)
{
    if (GetBlitter() == nullptr)
        return;
    GetBlitter()->Fill(GetScreenSurface(), &rect, colour, 0);
    if (m_mouse != nullptr)
        m_mouse->DrawOver(rect);
}

i32 ozu_UI::Redraw(ozu_Window* window)
{
    if (m_screenSurface == nullptr || GetBlitter() == nullptr)
        return result::k_Ok;

    // All windows are composed, not just this one, because its blend and its visible parts depend
    // on the others.
    Compose();
    const bool shown = DrawOnScreen(*m_screenSurface, m_mouse, [&] {
        for (const RECT& rect : window->GetDirtyList())
            CopyToScreen(window->GetColourSurface(), rect, window->GetX() + rect.left, window->GetY() + rect.top);
    });
    // After a failed lock the window keeps its dirty rectangles, so a later frame can still show
    // them.
    if (shown)
        window->GetDirtyList().Clear();
    ClearPresentList(); // the other windows keep what is dirty in them for the next frame
    return result::k_Ok;
}
