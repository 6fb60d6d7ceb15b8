// The rectangles that must be drawn or shown again, in the order in which they were added.
#pragma once

#include "core/base/list.h"
#include "core/base/object.h"

class ozu_DirtyList : public ozu_Base
{
public:
    ozu_DirtyList() = default;

    void AddCoords(i32 left, i32 top, i32 right, i32 bottom); // an empty rectangle is not added
    i32 AddRect(const RECT* rect);
    i32 Subtract(const RECT* rect); // input::k_Handled when the list changed, else k_Unhandled
    i32 SubtractCoords(i32 left, i32 top, i32 right, i32 bottom);
    void Merge(); // joins what can be joined
    void Clear();

    bool IsEmpty() const { return m_rects.IsEmpty(); }
    u32 GetCount() const { return m_rects.GetCount(); }
    ozu_List<RECT>::Iterator<const RECT> begin() const { return m_rects.begin(); }
    ozu_List<RECT>::Iterator<const RECT> end() const { return m_rects.end(); }

private:
    ozu_List<RECT> m_rects;
};
