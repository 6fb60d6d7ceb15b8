#include "controls/win.h"

#include "core/ui/window.h"

// ---- drawing ------------------------------------------------------------------------------------------------------

i32 ozu_Win::Draw(ozu_Surface* surface, i32 dx, i32 dy, const RECT*)
{
    ozu_Surface* own = GetWindowSurface();
    if (surface == nullptr)
        surface = own;
    if (m_hidden || surface == nullptr)
        return result::k_Ok;

    const RECT rect = GetSurfaceRect(dx, dy);
    DrawBox(*surface, rect);
    if (surface == own)
        m_ownerWindow->Invalidate(&rect);
    return result::k_Ok;
}

// The box knows no pictures apart from its text.

i32 ozu_Win::DrawImages(ozu_Surface* surface, i32 dx, i32 dy, const RECT* clip)
{
    return Draw(surface, dx, dy, clip);
}

i32 ozu_Win::DrawText(ozu_Surface* surface, i32 dx, i32 dy)
{
    return Draw(surface, dx, dy, nullptr);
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
