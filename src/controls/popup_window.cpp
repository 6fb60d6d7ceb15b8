/*
 * Shows a control of another window as a picture that hangs on the pointer. StartDrag takes the
 * mouse capture and begins the drag, Draw paints the dragged control's tree into this window, and
 * a release outside gives the capture back. The dragged control is drawn only while IsLive still
 * finds it, because the window doesn't own it.
 */
#include "controls/popup_window.h"

#include "media/pixels/blitter.h"
#include "ui/control.h"
#include "ui/ui.h"

ozu_PopupWindow::ozu_PopupWindow(
    i32* result, ozu_Control* dragged, ozu_Region* source, i32 x, i32 y, i32 width, i32 height)
    : ozu_Window(result, ozu_UniqueId(), x, y, width, height, 0, k_Layer)
    , m_dragged(dragged)
    , m_source(source)
{
    if (*result != result::k_Ok)
        return;
    SetReleaseWhenHidden(true);
    SetTransparent(true, false);
    SetDraggable(true);
}

void ozu_PopupWindow::StartDrag(i32 x, i32 y)
{
    SetMouseCapture(this, false);
    BeginDrag({ x, y });
    if (g_pFocusControl != nullptr)
        g_pFocusControl->DropFocus();
}

void ozu_PopupWindow::Draw(const PaintRequest& paint)
{
    if (IsHidden() || !paint.HasPictures())
        return;

    // Black is the window's colour key.
    const RECT whole = { 0, 0, GetWidth(), GetHeight() };
    g_pUI->GetBlitter()->Fill(paint.surface, &whole, 0, 0);
    if (IsLive(m_dragged)) {
        POINT origin = { m_dragged->GetX(), m_dragged->GetY() };
        m_dragged->ToWindowPoint(&origin);
        // A row that scrolled out of its list is hidden there and still hangs on the pointer.
        const bool wasHidden = m_dragged->IsHidden();
        m_dragged->ShowTree();
        // The offset brings the control's corner to the window's: a control at (30, 50) is drawn
        // shifted by (-30, -50) and so starts at (0, 0).
        m_dragged->DrawTree({ paint.surface, -origin.x, -origin.y });
        if (wasHidden)
            m_dragged->HideTree();
    }
    if (paint.surface == GetColourSurface())
        Invalidate(&whole);
}

void ozu_PopupWindow::OnLeftUpOutside(const ozu_MouseEvent& event)
{
    ozu_Window::OnLeftUpOutside(event);
    SetMouseCapture(nullptr, false);
}
