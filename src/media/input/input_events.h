// The records that the devices fill and that the UI root hands on. Plain memory: they are copied whole.
#pragma once

#include "core/base/types.h"

struct ozu_MouseEvent
{
    i32 x = 0, y = 0;                    // in the coordinates of the parent of the region that gets the event
    u32 leftButton = 0, rightButton = 0; // 0x80 down, 0 up
    u32 time = 0;                        // milliseconds
    u32 runLength = 0;                   // how many records of the batch follow with the same buttons
    u32 remaining = 0;                   // how many records of the batch follow
    char name[260] = {};                 // of the object that changed last
    i32 wheel = 0;                       // sum of all movement, never reset
    i32 lastInput = 0;                   // 0 X, 1 Y, 2 wheel, 3 to 6 buttons
    i32 turned = 0;                      // notches of the wheel since the record before, up is positive
    u32 duringPress = 0;                 // somebody has taken the press that is under way: nothing else can be pressed
};

struct ozu_KeyEvent
{
    u32 scanCode = 0;
    u32 down = 0; // 0x80 pressed, 0 released
    u32 time = 0;
    char name[260] = {};
};

struct ozu_JoystickEvent
{
    static constexpr u32 k_FirstHatObject = 8, k_FirstButtonObject = 12;

    i32 axes[8] = {};    // X, Y, Z, their rotations, two sliders
    u32 pov[4] = {};     // hundredths of a degree clockwise from forward; 0xFFFFFFFF centred
    u8 buttons[32] = {}; // 0x80 pressed
    u32 object = 0;      // what changed: 0 to 7 an axis, 8 to 11 the hat forward, back, left, right, 12 + n button n
    u32 changed = 0;     // 1 when the last poll found a change
    u32 time = 0;
    char name[260] = {};
    u32 joystick = 0; // counted from 1
};
