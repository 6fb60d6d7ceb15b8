// A switch that no click turns off: it steps through the states that are on. In a group it is a radio button.
#pragma once

#include "controls/switch.h"

class ozu_StepSwitch : public ozu_Switch
{
public:
    using ozu_Switch::ozu_Switch;

    void OnLeftUpInside(const ozu_MouseEvent& event) override;

protected:
    i32 GetNextStep() const;
};
