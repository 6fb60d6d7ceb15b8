// A switch whose text changes colour with its state: child block "color0" in the states 0 and 1, "color1" in state 2.
#pragma once

#include "controls/switch.h"

class ColorSwitch : public ozu_Switch
{
public:
    ColorSwitch(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);

    void Draw(const PaintRequest& paint) override;

private:
    void UpdateColour();

    u32 m_crColor0 = 0;
    u32 m_crColor1 = 0;
};
