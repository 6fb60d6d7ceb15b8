// The shell's scrolling lists. Their rows are list items, which show themselves that they are selected. The action also
// hears of the right button on a row, and of a button that is held still.
#pragma once

#include "controls/list_box.h"

class ShellListBox : public ozu_ListBox
{
public:
    static constexpr i32 k_HeldLong = 6;     // and again as long as the mouse rests
    static constexpr i32 k_RightPressed = 7; // data is the row's index, as with the next one
    static constexpr i32 k_RightClicked = 9;

    ShellListBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);

    void OnRightDownInside(const ozu_MouseEvent& event) override;
    void OnRightUpInside(const ozu_MouseEvent& event) override;
    void OnRightUpOutside(const ozu_MouseEvent& event) override;
    void OnMouseIdle(const ozu_MouseEvent& event) override;

protected:
    void OnItemEvent(i32 event, std::intptr_t data) override;

private:
    void MarkRows();
    void ReportRow(i32 event, const ozu_MouseEvent& mouse);
};

// A list that catches input: after a double click on it, the next key, change of a stick or mouse movement goes to the
// action as its record. The same key is not caught again within half a second. A press on another control ends the
// waiting; the list sees that when it comes behind the others in its window.
class DoubleClickListBox : public ShellListBox
{
public:
    // Data points at the record of the input.
    static constexpr i32 k_KeyCaught = 103;
    static constexpr i32 k_JoystickCaught = 104;
    static constexpr i32 k_MouseCaught = 105;
    static constexpr i32 k_CatchBegins = 106; // by a double click
    static constexpr i32 k_CatchEnds = 107;   // without an input

    using ShellListBox::ShellListBox;

    void StartCapturing(); // as after a double click
    void StopCapturing() { m_bCapturing = false; }
    bool IsCapturing() const { return m_bCapturing; }

    void OnMouseEnter(const ozu_MouseEvent& event) override { CatchMouse(event); }
    void OnMouseMoveInside(const ozu_MouseEvent& event) override { CatchMouse(event); }
    void OnMouseMoveOutside(const ozu_MouseEvent& event) override { CatchMouse(event); }
    void OnLeftDownInside(const ozu_MouseEvent& event) override;
    void OnLeftDownOutside(const ozu_MouseEvent& event) override { CatchMouse(event); }
    void OnRightDownInside(const ozu_MouseEvent& event) override;
    void OnRightDownOutside(const ozu_MouseEvent& event) override { CatchMouse(event); }
    void OnLeftDoubleInside(const ozu_MouseEvent& event) override;
    void OnLeftDoubleOutside(const ozu_MouseEvent&) override { } // the second press on what has armed the list
    void OnKeyboard(const ozu_KeyEvent& event) override;
    void OnJoystick(const ozu_JoystickEvent& event) override;

private:
    void CatchMouse(const ozu_MouseEvent& event);
    void CatchCode(u8 code, bool pressed, u32 time, i32 reported, const void* record);

    u8 m_cLastKey = 0; // or object of a stick
    u32 m_dwLastCapture = 0;
    u32 m_lastOwnPress = 0; // that chose a row
    bool m_bCapturing = false;
};
