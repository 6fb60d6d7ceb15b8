#include "shell/controls/shell_list_box.h"

#include "controls/static.h"
#include "shell/controls/list_items.h"

#include <algorithm>
#include <utility>

ShellListBox::ShellListBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_ListBox(result, id, block, std::move(callback), action)
{
    m_marksSelection = false;
}

// ---- rows -----------------------------------------------------------------------------------------------------------

// All rows: an action that refuses a row has chosen another one before it returns.
void ShellListBox::MarkRows()
{
    i32 index = 0;
    for (ozu_Region* row : GetItemContainer().GetChildren())
        static_cast<ListItemBase*>(row)->SetSelected(m_pending.Find(index++) != nullptr);
}

void ShellListBox::OnItemEvent(i32 event, std::intptr_t data)
{
    MarkRows();
    SetDirty(dirty::k_Redraw);
    ozu_ListBox::OnItemEvent(event, data);
}

void ShellListBox::ReportRow(i32 event, const ozu_MouseEvent& mouse)
{
    const i32 row = GetRowAt(mouse.y - GetY());
    if (row >= 0)
        Notify(event, row);
}

// ---- the right button -----------------------------------------------------------------------------------------------

void ShellListBox::OnRightDownInside(const ozu_MouseEvent& event)
{
    BeginPress();
    m_pressed = true;
    m_active = true;
    ReportRow(k_RightPressed, event);
}

void ShellListBox::OnRightUpInside(const ozu_MouseEvent& event)
{
    if (!EndPress())
        return;
    RaiseInputResult(input::k_Taken);
    m_pressed = false;
    m_active = false;
    ReportRow(k_RightClicked, event);
}

void ShellListBox::OnRightUpOutside(const ozu_MouseEvent&)
{
    EndPressOutside();
}

void ShellListBox::OnMouseIdle(const ozu_MouseEvent& event)
{
    const bool held = event.leftButton != 0 || event.rightButton != 0;
    if (!IsInside() || !IsCaptureFreeOrOwn() || g_pEngagedControl != this || !held
        || event.time - m_hoverStart <= m_repeatDelay)
        return;
    RaiseInputResult(input::k_Handled);
    Notify(k_HeldLong, 0);
}

// ---- catching input -------------------------------------------------------------------------------------------------

void DoubleClickListBox::StartCapturing()
{
    TakeFocus();
    m_bCapturing = true;
}

void DoubleClickListBox::OnLeftDoubleInside(const ozu_MouseEvent& event)
{
    if (m_bCapturing)
        return; // a third quick press is no input yet
    if (event.time - m_lastOwnPress >= m_doubleClickTime) {
        OnLeftDownInside(event); // the first press was for something that lay over the list
        return;
    }
    ShellListBox::OnLeftDoubleInside(event);
    if (!IsLive(this))
        return;
    m_bCapturing = true;
    Notify(k_CatchBegins, reinterpret_cast<std::intptr_t>(&event));
}

void DoubleClickListBox::OnLeftDownInside(const ozu_MouseEvent& event)
{
    if (m_bCapturing) {
        CatchMouse(event);
        return;
    }
    m_lastOwnPress = event.time;
    ShellListBox::OnLeftDownInside(event);
}

void DoubleClickListBox::OnRightDownInside(const ozu_MouseEvent& event)
{
    if (m_bCapturing)
        CatchMouse(event);
    else
        ozu_Region::OnRightDownInside(event);
}

void DoubleClickListBox::CatchMouse(const ozu_MouseEvent& event)
{
    if (!m_bCapturing)
        return;
    HideTipWindow();
    if (g_pEngagedControl != nullptr) { // the press is for that one
        m_bCapturing = false;
        Notify(k_CatchEnds, 0);
        return;
    }
    if (event.time - m_dwLastCapture <= m_repeatDelay)
        return;
    m_dwLastCapture = event.time;
    m_bCapturing = false;
    Notify(k_MouseCaught, reinterpret_cast<std::intptr_t>(&event));
}

void DoubleClickListBox::OnKeyboard(const ozu_KeyEvent& event)
{
    const bool isHeld = event.scanCode == m_previousKeyEvent.scanCode && m_previousKeyEvent.down != 0;
    CatchCode(static_cast<u8>(event.scanCode), event.down != 0 && !isHeld, event.time, k_KeyCaught, &event);
}

// What is let go of, and a hat between two directions, comes with the object that was pressed before.
static bool IsHeld(const ozu_JoystickEvent& event)
{
    constexpr u32 k_HatAngles[] = { 0, 18000, 27000, 9000 };
    if (event.object >= event.k_FirstButtonObject)
        return event.buttons[event.object - event.k_FirstButtonObject] != 0;
    if (event.object >= event.k_FirstHatObject)
        return std::ranges::count(event.pov, k_HatAngles[event.object - event.k_FirstHatObject]) != 0;
    return event.name[0] != '\0'; // an axis, and not a stick of which nothing has been pressed yet
}

// The record comes with every frame. Only a change is new input: of an axis, a hat or a button.
void DoubleClickListBox::OnJoystick(const ozu_JoystickEvent& event)
{
    const bool isNew = event.changed != 0 && IsHeld(event);
    CatchCode(static_cast<u8>(event.object), isNew, event.time, k_JoystickCaught, &event);
}

void DoubleClickListBox::CatchCode(u8 code, bool pressed, u32 time, i32 reported, const void* record)
{
    if (!m_bCapturing || g_pEngagedControl != nullptr)
        return;
    HideTipWindow();
    if (!pressed || (code == m_cLastKey && time - m_dwLastCapture <= m_repeatDelay))
        return;
    m_cLastKey = code;
    m_dwLastCapture = time;
    m_bCapturing = false;
    Notify(reported, reinterpret_cast<std::intptr_t>(record));
}
