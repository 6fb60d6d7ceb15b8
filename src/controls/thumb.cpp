/*
 * Lets a knob be dragged within its parent. The press stores the point where the pointer took
 * hold, the four drag events all go through Drag, which moves the thumb so that this point stays
 * under the pointer, and the release ends the press. The owner hears of each stage through Notify,
 * after the thumb's own state has changed.
 */
#include "controls/thumb.h"

#include "ui/window.h"

#include <algorithm>

i32 ozu_Thumb::MoveWithin(i32 x, i32 y)
{
    // A larger thumb is turned away first, as clamp needs an upper bound of at least 0. In a
    // parent 100 wide, a thumb 20 wide gets no further than 80.
    if (m_parent == nullptr || m_width > m_parent->GetWidth() || m_height > m_parent->GetHeight())
        return result::k_OutOfRange;
    Move(std::clamp(x, 0, m_parent->GetWidth() - m_width), std::clamp(y, 0, m_parent->GetHeight() - m_height));
    return result::k_Ok;
}

void ozu_Thumb::OnLeftDownInside(const ozu_MouseEvent& event)
{
    BeginPress();
    // Pressed at 57 on a thumb at 50, the grab is 7; a pointer at 80 then asks for 73.
    m_grab = { event.x - m_x, event.y - m_y };
    Notify(k_Grabbed, 0);
}

// ---- dragging: wherever the pointer is ----------------------------------------------------------------------------

void ozu_Thumb::Drag(const ozu_MouseEvent& event)
{
    if (g_pEngagedControl != this)
        return;
    MoveWithin(event.x - m_grab.x, event.y - m_grab.y);
    RaiseInputResult(input::k_Taken);
    SetDirty(dirty::k_DragLeft);
    Notify(k_Moved, 0);
}

void ozu_Thumb::OnLeftDragEnter(const ozu_MouseEvent& event)
{
    Drag(event);
}

void ozu_Thumb::OnLeftDragLeave(const ozu_MouseEvent& event)
{
    Drag(event);
}

void ozu_Thumb::OnLeftDragInside(const ozu_MouseEvent& event)
{
    Drag(event);
}

void ozu_Thumb::OnLeftDragOutside(const ozu_MouseEvent& event)
{
    Drag(event);
}

// ---- the release --------------------------------------------------------------------------------------------------

void ozu_Thumb::OnLeftUpInside(const ozu_MouseEvent&)
{
    EndPress();
    Notify(k_Released, 0);
}

void ozu_Thumb::OnLeftUpOutside(const ozu_MouseEvent&)
{
    if (!EndPressOutside())
        return;
    m_active = false;
    // The ranger sees the same release next, and ends the press with its own sound when the pointer is over the track.
    if (m_parent != m_ownerWindow)
        static_cast<ozu_Control*>(m_parent)->Engage();
    Notify(k_Released, 0);
}

void ozu_Thumb::OnRightDownInside(const ozu_MouseEvent&) { }
