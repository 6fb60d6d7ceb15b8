#pragma once

#include "media/input/direct_input.h"

// The keyboard of the machine. Each poll takes one press or release, so that a burst of them comes one a frame and in
// order. A held key does not repeat.
class ozu_DirectKeyboard : public ozu_Keyboard, public ozu_DirectInput
{
public:
    explicit ozu_DirectKeyboard(i32* result);

    i32 Poll() override;

private:
    void TakeState() override;
};
