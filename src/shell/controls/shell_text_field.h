// One line of typing, drawn by the program itself: names of pilots, vehicles and files. Typing adds and removes at the
// end.
#pragma once

#include "ui/control.h"

#include <string>

class ldl_DataBlock;

class ShellTextField : public ozu_Control
{
public:
    static constexpr i32 k_Entered = 1; // Enter

    ShellTextField(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);

    // What was typed. GetText gives asterisks for a password.
    const std::string& GetValue() const { return m_buffer; }
    i32 SetText(const char* text, u32 count = 0xFFFFFFFF) override;
    virtual i32 SetNumber(i32 number);
    void Wipe(); // a password leaves no trace in memory

    void Draw(const PaintRequest& paint) override;
    ozu_Control* TakeFocus() override;
    i32 DropFocus() override;
    i32 OnWindowMessage(const plat::Message& message) override;
    void OnKeyboard(const ozu_KeyEvent&) override { } // keys come as characters
    void OnInput(const ozu_MouseEvent& event) override;
    void OnLeftDownInside(const ozu_MouseEvent& event) override;

protected:
    RECT GetTextRect(i32 dx, i32 dy) const override;
    std::optional<RECT> GetTextClip(i32 dx, i32 dy) const override;

private:
    void ReadBlock(const ldl_DataBlock& block);
    i32 OnCharacter(u8 character);
    void ShowValue();
    void DrawCaret(const PaintRequest& paint);
    RECT GetCaretRect(ozu_Surface* surface, RECT text);

    std::string m_buffer;
    u32 m_nMaxLength = 1024;
    bool m_bEditable = true; // takes the focus when it is clicked, and shows the caret
    bool m_bPassword = false;
    bool m_bCaretOn = false;
    u32 m_lastBlink = 0;
};
