// What to do with two rectangles.
#pragma once

#include "core/base/types.h"

namespace ozu_Rect {

i32 Clip(RECT* rect, const RECT* bounds); // 0 when it lay wholly outside on some axis; touching counts as inside
i32 Subtract(const RECT* a, const RECT* b, RECT pieces[4]); // how many pieces of a are left; -1 for a missing argument
i32 Union(RECT* out, const RECT* a, const RECT* b);         // 0 when one was empty: out is the other
i32 Merge(RECT* out, const RECT* a, const RECT* b);         // 1 when out may stand for both
// What a width x height rectangle uncovered that moved by (dx, dy) to (x, y).
i32 ScrollExposure(RECT* a, RECT* b, i32 x, i32 y, i32 dx, i32 dy, i32 width, i32 height);

inline bool IsEmpty(const RECT& rect)
{
    return rect.left >= rect.right || rect.top >= rect.bottom;
}
inline bool Overlap(const RECT& a, const RECT& b)
{
    return a.left < b.right && a.right > b.left && a.top < b.bottom && a.bottom > b.top;
}
inline bool Contains(const RECT& outer, const RECT& inner)
{
    return inner.left >= outer.left && inner.top >= outer.top && inner.right <= outer.right
        && inner.bottom <= outer.bottom;
}
inline RECT Offset(RECT rect, i32 dx, i32 dy)
{
    return { rect.left + dx, rect.top + dy, rect.right + dx, rect.bottom + dy };
}

} // namespace ozu_Rect
