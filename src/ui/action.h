// What happens when the player uses a control. The program's behaviour is written as subclasses.
#pragma once

#include "core/base/object.h"
#include "ui/codes.h"

class ozu_Control;

class ozu_Action : public ozu_Base
{
public:
    // control is null when program code runs the action itself. The control's class
    // names its events and says what data holds, a number or a pointer.
    virtual void Execute(ozu_Control* control, i32 event, std::intptr_t data);
};
