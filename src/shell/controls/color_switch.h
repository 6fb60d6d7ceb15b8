// A switch whose text changes colour with its state: child block "color0" in the states 0 and 1, "color1" in state 2.
#pragma once

#include "controls/switch.h"

class ColorSwitch : public ozu_Switch
{
public:
    ColorSwitch(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);

    i32 Draw(ozu_Surface* surface, i32 dx, i32 dy, const RECT* clip) override;
    i32 DrawText(ozu_Surface* surface, i32 dx, i32 dy) override;

private:
    void UpdateColour();

    u32 m_crColor0 = 0;
    u32 m_crColor1 = 0;
};
