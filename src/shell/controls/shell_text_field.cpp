/*
 * Keeps a line of typing in two forms: m_buffer holds what was entered, and m_text, which
 * ShowValue derives from it, is what gets drawn. Whatever changes m_buffer therefore has to call
 * ShowValue afterwards. Characters arrive through OnWindowMessage and go on to OnCharacter, which
 * edits at the end. Typing, taking the focus and OnInput share m_bCaretOn and m_lastBlink, which
 * time the blinking caret. Draw lets the base class draw the text first and then inverts the
 * pixels where the font stopped.
 */
#include "shell/controls/shell_text_field.h"

#include "core/base/rect.h"
#include "core/layout/layout.h"
#include "kx3shell.h"
#include "media/pixels/surface.h"
#include "media/text/font.h"
#include "ui/window.h"

#include <algorithm>
#include <cstring>
#include <limits>
#include <utility>

namespace {

constexpr u32 k_Backspace = 8;
constexpr u32 k_Enter = 13;
constexpr i32 k_Handled = 0;
constexpr i32 k_NotHandled = 1;
constexpr i32 k_CaretWidth = 2;

} // namespace

ShellTextField::ShellTextField(i32* result, i32 id, const char* name, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_Control(result, id, name, std::move(callback), action)
{
    if (*result != result::k_Ok)
        return;
    const ldl_DataBlock* block = FindBlock(name);
    if (block == nullptr) {
        *result = result::k_Failed;
        return;
    }
    ReadBlock(*block);
    m_maxLength = std::max(m_maxLength, m_nMaxLength); // all of it can be shown
    // Comes after ReadBlock because m_bPassword decides the form. m_buffer is still empty here, so
    // any text the base class has set gives way.
    ShowValue();
    if (GetFont() == nullptr)
        *result = result::k_NoMemory;
}

void ShellTextField::ReadBlock(const ldl_DataBlock& block)
{
    constexpr i32 k_Longest = 65536;
    const i32 length = block.GetInt("textfieldlength", static_cast<i32>(m_nMaxLength));
    // Clamped while still signed: -5 becomes 0, where a bare cast would give a huge length.
    m_nMaxLength = static_cast<u32>(std::clamp(length, 0, k_Longest));
    m_bEditable = block.GetBool("editabletext", m_bEditable);
    m_bPassword = block.GetBool("password");
}

// ---- the text ---------------------------------------------------------------------------------------------------

i32 ShellTextField::SetText(const char* text, u32 count)
{
    // Null keeps the old value and only shows it again. strnlen stops at the smaller limit, so
    // text needs no closing zero within count.
    if (text != nullptr)
        m_buffer = std::string(text, strnlen(text, std::min(count, m_nMaxLength))); // text may be this very one
    ShowValue();
    return result::k_Ok;
}

void ShellTextField::Wipe()
{
    // Has to come before SetText, which replaces the contents. Unlike a plain memset,
    // explicit_bzero is not optimised away.
    explicit_bzero(m_buffer.data(), m_buffer.size());
    SetText("");
}

i32 ShellTextField::SetNumber(i32 number)
{
    return SetText(std::to_string(number).c_str());
}

void ShellTextField::ShowValue()
{
    m_text = m_bPassword ? std::string(m_buffer.size(), '*') : m_buffer;
    SetDirty(dirty::k_Redraw);
}

// While the player writes, a text that is too long begins before the field: its end shows, where he is.
RECT ShellTextField::GetTextRect(i32 dx, i32 dy) const
{
    RECT rect = ozu_Control::GetTextRect(dx, dy);
    // With the field from 10 to 110 and a text 150 wide, left becomes 110 - 2 - 150 = -42: the
    // text ends at 108 and the caret still fits. A text 40 wide gives 68, so left stays 10.
    if (g_pFocusControl == this && m_font != nullptr)
        rect.left = std::min(rect.left, rect.right - k_CaretWidth - m_font->GetStringWidth(GetText()));
    return rect;
}

std::optional<RECT> ShellTextField::GetTextClip(i32 dx, i32 dy) const
{
    // Asks the base class, not the shifted rectangle, so that letters moved out to the left are
    // cut off at the field's edge.
    const RECT text = ozu_Control::GetTextRect(dx, dy);
    return RECT { text.left, 0, text.right, std::numeric_limits<i32>::max() }; // letters may be higher than the field
}

i32 ShellTextField::OnWindowMessage(const plat::Message& message)
{
    if (message.code != k_MsgChar)
        return k_NotHandled;
    if (message.a == k_Enter) {
        Notify(k_Entered, 0);
        return k_Handled;
    }
    return OnCharacter(static_cast<u8>(message.a));
}

i32 ShellTextField::OnCharacter(u8 character)
{
    if (character == k_Backspace) {
        if (m_buffer.empty())
            return k_NotHandled;
        m_buffer.pop_back();
    } else {
        // Typing stops one short of what a program may put in.
        if (character < ' ' || character > '~' || m_buffer.size() + 1 >= m_nMaxLength)
            return k_NotHandled;
        // With m_nMaxLength 10 the ninth character is still accepted and the tenth refused, while
        // SetText takes ten.
        m_buffer += static_cast<char>(character);
    }
    // Restarts the blink, so the caret stays visible while somebody types.
    m_bCaretOn = true;
    m_lastBlink = plat::NowMs();
    ShowValue();
    return k_Handled;
}

// ---- the focus and its caret ------------------------------------------------------------------------------------

void ShellTextField::OnLeftDownInside(const ozu_MouseEvent&)
{
    if (!m_bEditable)
        return;
    SetMouseCapture(this, false);
    HideTipWindow();
    TakeFocus();
    RaiseInputResult(input::k_Taken);
}

ozu_Control* ShellTextField::TakeFocus()
{
    if (!IsDisabled()) {
        m_bCaretOn = true;
        m_lastBlink = plat::NowMs();
    }
    return ozu_Control::TakeFocus();
}

i32 ShellTextField::DropFocus()
{
    m_bCaretOn = false;
    return ozu_Control::DropFocus();
}

void ShellTextField::OnInput(const ozu_MouseEvent& event)
{
    // Signed: the focus may have come after the event that is only now handled.
    if (g_pFocusControl != this || !m_bEditable || event.remaining != 0
        || static_cast<i32>(event.time - m_lastBlink) <= static_cast<i32>(m_repeatDelay))
        return;
    // If the focus came at 1010 and the event is from 1000, the signed difference is -10 and
    // nothing blinks; unsigned it would look like a very long wait.
    m_lastBlink = event.time;
    m_bCaretOn = !m_bCaretOn;
    SetDirty(dirty::k_Redraw);
}

void ShellTextField::Draw(const PaintRequest& paint)
{
    ozu_Control::Draw(paint);
    if (paint.HasTexts())
        DrawCaret(paint);
}

// Turns the pixels there into their opposites, so that it shows on every ground.
static void Invert(ozu_Surface& surface, RECT rect)
{
    // Clipping to the surface comes before the lock, since the loop below writes without any
    // further test.
    const RECT all { 0, 0, static_cast<i32>(surface.GetWidth()), static_cast<i32>(surface.GetHeight()) };
    u8* pixels = nullptr;
    if (!ozu_Rect::Clip(&rect, &all) || ozu_Rect::IsEmpty(rect) || surface.Lock(&rect, &pixels) != result::k_Ok)
        return;
    const std::size_t length = static_cast<std::size_t>(rect.right - rect.left) * surface.GetBytesPerPixel();
    for (i32 y = 0; y < rect.bottom - rect.top; ++y) {
        u8* row = pixels + y * surface.GetPitch();
        std::transform(row, row + length, row, [](u8 byte) { return static_cast<u8>(~byte); });
    }
    surface.Unlock(pixels, &rect);
}

void ShellTextField::DrawCaret(const PaintRequest& paint)
{
    if (m_bCaretOn && m_bEditable && g_pFocusControl == this && GetFont() != nullptr)
        Invert(*paint.surface, GetCaretRect(paint.surface, GetTextRect(paint.dx, paint.dy)));
}

RECT ShellTextField::GetCaretRect(ozu_Surface* surface, RECT text)
{
    // The caret stands where the font stopped drawing. Where there is no text, a blank gives the place.
    ozu_Font& font = *GetFont();
    i32 x = 0;
    if (m_text.empty()) {
        font.DrawString(surface, &text, nullptr, " ", GetTextStyle().format, 0, 0);
        // Takes the blank's width back: drawn from 10 to 16, it gives -6 + 16 = 10, the place of
        // the first letter.
        x = -font.GetStringWidth(" ");
    }
    POINT end;
    font.GetEndPosition(&end);
    x += end.x;
    // With end.y 60, line spacing 16 and point size 12, the caret begins at 32.
    const i32 top = end.y - font.GetLineSpacing() - font.GetPointSize();
    return { x, top, x + k_CaretWidth, top + static_cast<i32>(GetTextStyle().fontSize) };
}
