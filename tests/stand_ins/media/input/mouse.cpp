// What the UI root asks of a mouse. Nobody can make one yet.
#include "media/input/mouse.h"

ozu_Mouse::~ozu_Mouse() = default;

// Nothing is drawn, yet the caller is told that it worked.
i32 ozu_Mouse::Draw()
{
    return result::k_Ok;
}

i32 ozu_Mouse::EraseCursor()
{
    return result::k_Ok;
}

// The rectangle is not kept, so it changes nothing in later calls.
void ozu_Mouse::SetClipRect(const RECT*) { }

// The point is not read, so null passes too.
i32 ozu_Mouse::SetPosition(const POINT*)
{
    return result::k_Ok;
}

i32 ozu_Mouse::Suspend(bool)
{
    return result::k_Ok;
}

i32 ozu_Mouse::Resume()
{
    return result::k_Ok;
}

// Zero events: the span stays unwritten, and a caller must not read from it.
i32 ozu_Mouse::TakeEvents(std::span<ozu_MouseEvent, k_QueueSize>)
{
    return 0;
}

i32 ozu_Mouse::PresentWindowRects(ozu_Window*)
{
    return result::k_Ok;
}

i32 ozu_Mouse::PresentListRects()
{
    return result::k_Ok;
}

i32 ozu_Mouse::PresentColorRects(u32, const ozu_DirtyList*)
{
    return result::k_Ok;
}

i32 ozu_Mouse::PresentImageRects(ozu_Image*, POINT, const ozu_DirtyList*)
{
    return result::k_Ok;
}
