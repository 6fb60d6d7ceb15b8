/*
 * Sets up a control without callback or action, from a layout block or from a rectangle and text,
 * that is blind and marked dirty only for redraws.
 */
#include "controls/static.h"

ozu_Static::ozu_Static(i32* result, i32 id, const char* block)
    : ozu_Control(result, id, block, nullptr, nullptr)
{
    Init();
}

ozu_Static::ozu_Static(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height, const char* text, u32 maxLength)
    : ozu_Control(result, id, x, y, width, height, nullptr, nullptr)
{
    ozu_TextBase::Init(text, maxLength, Style {});
    Init();
}

void ozu_Static::Init()
{
    SetBlind(true);
    SetDirtyMask(dirty::k_Redraw); // the pointer over it changes nothing
}
