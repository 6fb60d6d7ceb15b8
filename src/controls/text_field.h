// A text that the player edits: one line that scrolls sideways, or several that wrap. Reads "fieldtext", "multiline"
// and "password" from its layout block and cuts its height to whole lines.
#pragma once

#include "controls/win.h"

#include <string_view>

class ozu_TextField : public ozu_Win
{
public:
    static constexpr i32 k_Entered = 1; // Enter in a single line

    static constexpr u32 k_MostText = 32766;

    ozu_TextField(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);
    ozu_TextField(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height, const char* text,
        ozu_ControlCallback callback, ozu_Action* action);

    bool SetMultiline(bool on); // returns the old value, like the next one
    bool SetPassword(bool on);  // shows asterisks

    i32 SetText(const char* text, u32 count = 0xFFFFFFFF) override;
    i32 AppendText(const char* text) override;
    i32 SetMaskedText(u32 count) override;

    ozu_Control* TakeFocus() override;
    i32 DropFocus() override;
    i32 OnWindowMessage(const plat::Message& message) override;
    void OnInput(const ozu_MouseEvent& event) override; // the caret blinks

protected:
    void DrawBox(ozu_Surface& surface, const RECT& rect) override;
    void PressBox(POINT point) override;
    void DoublePressBox(POINT point) override;
    void DragBox(POINT point) override;

    void MoveCaret(std::size_t to, bool select); // select: the other end of the selection stays
    void ReplaceSelection(std::string_view text);

    // Both count characters. Where they are the same, nothing is selected.
    std::size_t m_caret = 0;
    std::size_t m_anchor = 0;
    bool m_caretShown = false;
    bool m_multiline = false;
    bool m_password = false;

private:
    class Layout;

    void Init(const char* text);
    bool OnKey(u32 key);
    bool OnCharacter(char character);
    void Erase(std::size_t to);
    std::size_t FindWordBegin(std::size_t place) const;
    std::size_t FindWordEnd(std::size_t place) const; // behind the blanks that follow it
    void ShowCaret();

    // ---- where the characters are (text_field_layout.cpp)
    i32 GetLineHeight();
    i32 GetRoomWidth() const;
    std::size_t FindPlace(POINT point); // the caret's place that is nearest
    POINT GetCaretPoint();
    void ScrollToCaret();

    // What stands in the top left corner.
    std::size_t m_firstCharacter = 0; // of a single line
    std::size_t m_firstLine = 0;

    bool m_shift = false; // held since the field has the focus
    bool m_ctrl = false;
};
