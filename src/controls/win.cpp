/*
 * Turns a control's mouse events into calls on the box it holds, with points counted from the
 * control's corner. A press engages the control and captures the mouse; from then on the drag
 * events, inside or outside, end in DragBox until the release disengages the control.
 */
#include "controls/win.h"

#include "ui/window.h"

// ---- drawing ------------------------------------------------------------------------------------------------------

// The box knows no pictures apart from its text.
void ozu_Win::Draw(const PaintRequest& paint)
{
    const RECT rect = GetSurfaceRect(paint.dx, paint.dy);
    DrawBox(*paint.surface, rect);
    MarkDrawn(paint, rect);
}

// ---- the mouse ----------------------------------------------------------------------------------------------------

void ozu_Win::Press()
{
    SetMouseCapture(this, false);
    Play(ControlSound::Engage);
    HideTipWindow();
    Engage();
    SetDirty(dirty::k_PressedByMouse);
    RaiseInputResult(input::k_Taken);
}

void ozu_Win::OnLeftDownInside(const ozu_MouseEvent& event)
{
    Press();
    // Before PressBox, so the box handles the press after the focus has been asked for.
    TakeFocus();
    PressBox(ToBoxPoint(event));
}

void ozu_Win::OnLeftDownOutside(const ozu_MouseEvent&)
{
    if (g_pFocusControl == this)
        DropFocus();
}

void ozu_Win::OnLeftDoubleInside(const ozu_MouseEvent& event)
{
    Press();
    DoublePressBox(ToBoxPoint(event));
}

void ozu_Win::OnLeftUpInside(const ozu_MouseEvent&)
{
    // Without k_Ok from Disengage, the release gets no sound and is not reported as handled.
    if (Disengage() != result::k_Ok)
        return;
    Play(ControlSound::Execute);
    SetDirty(dirty::k_Released);
    RaiseInputResult(input::k_Handled);
}

void ozu_Win::OnLeftUpOutside(const ozu_MouseEvent& event)
{
    OnLeftUpInside(event);
}

void ozu_Win::OnLeftDragInside(const ozu_MouseEvent& event)
{
    // A drag that belongs to another control may cross the box and must not change it.
    if (g_pEngagedControl != this)
        return;
    SetDirty(dirty::k_DragEntered);
    RaiseInputResult(input::k_Handled);
    DragBox(ToBoxPoint(event));
}

void ozu_Win::OnLeftDragEnter(const ozu_MouseEvent& event)
{
    OnLeftDragInside(event);
}

void ozu_Win::OnLeftDragLeave(const ozu_MouseEvent& event)
{
    OnLeftDragInside(event);
}

void ozu_Win::OnLeftDragOutside(const ozu_MouseEvent& event)
{
    OnLeftDragInside(event);
}
