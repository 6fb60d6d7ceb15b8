/*
 * Adds four events to a ColorTextButton: a double press, a long hold, a right press and a right
 * click. Both press kinds go through Press, while a long hold is counted on top of the base's
 * repeats.
 */
#include "shell/controls/drag_button.h"

#include "core/layout/layout.h"

#include <limits>
#include <utility>

DragButton::DragButton(i32* result, i32 id, const char* name, ozu_ControlCallback callback, ozu_Action* action)
    : ColorTextButton(result, id, name, std::move(callback), action)
{
    if (const ldl_DataBlock* block = FindBlock(name))
        m_textWidth = block->GetInt("textareawidth");
}

void DragButton::OnLeftDoubleInside(const ozu_MouseEvent& event)
{
    Press(event, k_DoublePressed, false);
}

void DragButton::OnRightDownInside(const ozu_MouseEvent& event)
{
    Press(event, k_RightPressed);
}

void DragButton::OnRightUpInside(const ozu_MouseEvent&)
{
    Release(k_RightClicked);
}

void DragButton::OnRightUpOutside(const ozu_MouseEvent& event)
{
    // A right button let go outside ends the press as the left one does, without k_RightClicked.
    OnLeftUpOutside(event);
}

void DragButton::Repeat()
{
    constexpr u32 k_LongHoldRepeats = 5;
    ColorTextButton::Repeat();
    // IsLive comes first: m_repeatCount may be read only if this button outlived the base's
    // Repeat.
    if (IsLive(this) && m_repeatCount > k_LongHoldRepeats)
        Notify(k_HeldLong, 0);
}

std::optional<RECT> DragButton::GetTextClip(i32 dx, i32 dy) const
{
    const RECT text = GetTextRect(dx, dy);
    // With the text at 10 and a width of 80, the clip ends at 90.
    const i32 right = m_textWidth > 0 ? text.left + m_textWidth : text.right;
    return RECT { text.left, 0, right, std::numeric_limits<i32>::max() };
}
