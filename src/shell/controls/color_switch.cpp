/*
 * Sets the text colour by the switch's state right before each drawing, so a change of state needs
 * no further call.
 */
#include "shell/controls/color_switch.h"

#include "shell/controls/colour_block.h"

#include <utility>

ColorSwitch::ColorSwitch(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_Switch(result, id, block, std::move(callback), action)
{
    if (*result != result::k_Ok)
        return;
    const std::string name = block;
    const auto normal = ReadColourBlock(name + ".color0");
    // Without "color0" the control is not made; a missing "color1" is replaced by it.
    if (!normal) {
        *result = result::k_Failed;
        return;
    }
    m_crColor0 = *normal;
    m_crColor1 = ReadColourBlock(name + ".color1").value_or(m_crColor0);
}

void ColorSwitch::UpdateColour()
{
    // Other states keep the colour set last.
    if (GetState() <= 1)
        SetTextColour(m_crColor0);
    else if (GetState() == 2)
        SetTextColour(m_crColor1);
}

void ColorSwitch::Draw(const PaintRequest& paint)
{
    UpdateColour();
    ozu_Switch::Draw(paint);
}
