// What a window itself does with the mouse: it comes to the front, holds the mouse while it is modal, closes on a click
// outside and follows the pointer.
#include "ui/control.h"
#include "ui/ui.h"
#include "ui/window.h"

// A window that leaves the screen does not see the button go up.
void ozu_Window::ResetMouseState()
{
    m_dragging = false;
    ozu_Region::ResetMouseState();
}

void ozu_Window::OnInput(const ozu_MouseEvent&)
{
    if (m_modal)
        TakeCaptureIfFree();
}

void ozu_Window::OnLeftDownInside(const ozu_MouseEvent& event)
{
    const bool mine = IsCaptureFreeOrOwn();
    if (mine)
        SetMouseCapture(this, false);
    if (m_layer > 0 && (mine || ContainsRegion(g_pMouseCapture)))
        g_pUI->BringToFront(this);
    if (!mine)
        return;

    const POINT point { event.x - m_x, event.y - m_y };
    const bool engaged = g_pEngagedControl != nullptr && g_pEngagedControl->GetOwnerWindow() == this;
    if (m_draggable && !engaged && point.x >= 0 && point.x < m_dragArea.right && point.y >= 0
        && point.y < m_dragArea.bottom) {
        m_dragging = true;
        m_grab = point;
    }
    if (g_pFocusControl != nullptr && g_pFocusControl->GetParent() != this)
        g_pFocusControl->DropFocus();
    RaiseInputResult(input::k_Taken);
}

void ozu_Window::OnLeftDownOutside(const ozu_MouseEvent&)
{
    if (!m_closeOnOutsideClick)
        return;
    g_pUI->RemoveWindow(m_id);
    RaiseInputResult(input::k_Handled);
}

// However the pointer moves with the button held, the window follows.

void ozu_Window::OnLeftDragEnter(const ozu_MouseEvent& event)
{
    TakeCaptureIfFree();
    OnLeftDragLeave(event);
}

void ozu_Window::OnLeftDragInside(const ozu_MouseEvent& event)
{
    TakeCaptureIfFree();
    OnLeftDragLeave(event);
}

void ozu_Window::OnLeftDragOutside(const ozu_MouseEvent& event)
{
    OnLeftDragLeave(event);
}

void ozu_Window::OnLeftDragLeave(const ozu_MouseEvent& event)
{
    if (!m_dragging)
        return;
    Offset(event.x - m_grab.x - m_x, event.y - m_grab.y - m_y);
    RaiseInputResult(input::k_Taken);
}

void ozu_Window::OnLeftUpInside(const ozu_MouseEvent& event)
{
    TakeCaptureIfFree();
    OnLeftUpOutside(event);
}

void ozu_Window::OnLeftUpOutside(const ozu_MouseEvent&)
{
    if (!m_dragging)
        return;
    m_dragging = false;
    RaiseInputResult(input::k_Handled);
}
