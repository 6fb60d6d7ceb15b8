// A label: shows its pictures and its text and leaves the mouse to what lies around it.
#pragma once

#include "ui/control.h"

class ozu_Static : public ozu_Control
{
public:
    ozu_Static(i32* result, i32 id, const char* block);
    ozu_Static(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height, const char* text, u32 maxLength);

private:
    void Init();
};
