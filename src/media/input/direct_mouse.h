#pragma once

#include "media/input/direct_input.h"
#include "media/input/mouse.h"

// The mouse of the machine. The middle button counts as the left one, a fourth as the right one.
class ozu_DirectMouse : public ozu_Mouse, public ozu_DirectInput
{
public:
    // A mouse whose ticker is never started tells the names of its objects and leaves the pointer alone.
    ozu_DirectMouse(i32* result, const char* block, bool exclusive);
    ~ozu_DirectMouse() override;

    i32 Poll() override; // ends after each change of a button, so that no click is lost

private:
    bool Apply(const plat::Change& change);
    void TakeState() override;
};
