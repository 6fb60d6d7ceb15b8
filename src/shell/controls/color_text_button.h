// The shell's button: the colour of its text follows its state. Reads the colours from its child blocks "color0",
// "activecolor0", "color1" (pressed) and "disabledcolor0"; the first must be there and stands in for the others.
#pragma once

#include "controls/button.h"

class ColorTextButton : public ozu_Button
{
public:
    ColorTextButton(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);

    void Draw(const PaintRequest& paint) override;

private:
    i32 InitFromLdl(const std::string& block);
    u32 GetStateColour() const;

    u32 m_crColor0 = 0;
    u32 m_crActiveColor0 = 0;
    u32 m_crColor1 = 0;
    u32 m_crDisabledColor0 = 0;
};
