#include "controls/step_switch.h"

void ozu_StepSwitch::OnLeftUpInside(const ozu_MouseEvent&)
{
    Release(GetNextStep(), 0);
}

i32 ozu_StepSwitch::GetNextStep() const
{
    return GetState() > 0 && GetState() < GetNumStates() - 1 ? GetState() + 1 : 1;
}
