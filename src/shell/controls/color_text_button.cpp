/*
 * Chooses the colour of a button's text at each drawing from four that were read when it was made.
 */
#include "shell/controls/color_text_button.h"

#include "shell/controls/colour_block.h"

#include <utility>

ColorTextButton::ColorTextButton(
    i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_Button(result, id, block, std::move(callback), action)
{
    // Skipped if the base failed, so that its error code reaches the caller.
    if (*result == result::k_Ok)
        *result = InitFromLdl(block);
}

i32 ColorTextButton::InitFromLdl(const std::string& block)
{
    const auto normal = ReadColourBlock(block + ".color0");
    if (!normal)
        return result::k_Failed;
    m_crColor0 = *normal;
    m_crActiveColor0 = ReadColourBlock(block + ".activecolor0").value_or(m_crColor0);
    m_crColor1 = ReadColourBlock(block + ".color1").value_or(m_crColor0);
    m_crDisabledColor0 = ReadColourBlock(block + ".disabledcolor0").value_or(m_crColor0);
    return result::k_Ok;
}

// Disabled goes before pressed, and pressed before active: a button that is both pressed and
// active gets m_crColor1.
u32 ColorTextButton::GetStateColour() const
{
    if (IsDisabled())
        return m_crDisabledColor0;
    if (IsPressed())
        return m_crColor1;
    return IsActive() ? m_crActiveColor0 : m_crColor0;
}

void ColorTextButton::Draw(const PaintRequest& paint)
{
    SetTextColour(GetStateColour());
    ozu_Button::Draw(paint);
}
