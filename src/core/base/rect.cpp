/*
 * Clips, splits, joins and moves rectangles in plain integer arithmetic, with no state between
 * calls. Clip works on each axis apart through ClipSpan. Merge builds on Union and then weighs
 * areas, and ScrollExposure describes the uncovered region as two rectangles that do not overlap.
 */
#include "core/base/rect.h"

#include <algorithm>

namespace ozu_Rect {

namespace {

// One axis of Clip.
bool ClipSpan(i32& low, i32& high, i32 boundsLow, i32 boundsHigh)
{
    // A span that misses collapses onto the nearer bound, so the result still lies within the
    // bounds. One that only touches gets past both tests and ends with zero length, but counts as
    // inside.
    if (high < boundsLow) {
        low = high = boundsLow;
        return false;
    }
    if (low > boundsHigh) {
        low = high = boundsHigh;
        return false;
    }
    low = std::max(low, boundsLow);
    high = std::min(high, boundsHigh);
    return true;
}

// A whole edge must be common, so that the two together are exactly a rectangle.
bool ShareAnEdge(const RECT& a, const RECT& b)
{
    const bool stacked = a.left == b.left && a.right == b.right && (a.bottom == b.top || a.top == b.bottom);
    const bool abreast = a.top == b.top && a.bottom == b.bottom && (a.right == b.left || a.left == b.right);
    return stacked || abreast;
}

i64 GetArea(const RECT& rect)
{
    // Widened before subtracting: 100000 x 100000 does not fit into 32 bits.
    return (i64 { rect.right } - rect.left) * (i64 { rect.bottom } - rect.top);
}

} // namespace

i32 Clip(RECT* rect, const RECT* bounds)
{
    // Both axes are clipped before the answers are joined, so a miss on one still leaves the other
    // clipped.
    const bool horizontal = ClipSpan(rect->left, rect->right, bounds->left, bounds->right);
    const bool vertical = ClipSpan(rect->top, rect->bottom, bounds->top, bounds->bottom);
    return horizontal && vertical;
}

i32 Subtract(const RECT* a, const RECT* b, RECT pieces[4])
{
    if (a == nullptr)
        return -1;
    // Comes before the test of the other arguments: an empty a gives 0 even when b is null.
    if (IsEmpty(*a))
        return 0;
    if (b == nullptr || pieces == nullptr)
        return -1;
    if (IsEmpty(*b) || !ozu_Rect::Overlap(*a, *b)) {
        pieces[0] = *a;
        return 1;
    }

    // Bands above and below in a's full width, pieces beside b in between.
    const i32 top = std::max(a->top, b->top);
    const i32 bottom = std::min(a->bottom, b->bottom);
    i32 count = 0;
    // With a = {0,0,10,10} and b = {3,3,6,6} the pieces are {0,0,10,3}, {0,3,3,6}, {6,3,10,6} and
    // {0,6,10,10}.
    if (a->top < b->top)
        pieces[count++] = { a->left, a->top, a->right, b->top };
    if (a->left < b->left)
        pieces[count++] = { a->left, top, b->left, bottom };
    if (a->right > b->right)
        pieces[count++] = { b->right, top, a->right, bottom };
    if (a->bottom > b->bottom)
        pieces[count++] = { a->left, b->bottom, a->right, a->bottom };
    return count;
}

i32 Union(RECT* out, const RECT* a, const RECT* b)
{
    if (a->left == a->right || a->top == a->bottom) {
        *out = *b;
        return 0;
    }
    if (b->left == b->right || b->top == b->bottom) {
        *out = *a;
        return 0;
    }
    *out = { std::min(a->left, b->left), std::min(a->top, b->top), std::max(a->right, b->right),
        std::max(a->bottom, b->bottom) };
    return 1;
}

i32 Merge(RECT* out, const RECT* a, const RECT* b)
{
    if (!ozu_Rect::Overlap(*a, *b) && !ShareAnEdge(*a, *b))
        return 0;
    // Taken before Union writes, since out may be a or b. An overlap counts twice here:
    // {0,0,10,10} and {5,0,15,10} give 200 against a union of 150, so they merge.
    const i64 area = GetArea(*a) + GetArea(*b);
    return Union(out, a, b) != 0 && GetArea(*out) <= area;
}

i32 ScrollExposure(RECT* a, RECT* b, i32 x, i32 y, i32 dx, i32 dy, i32 width, i32 height)
{
    const RECT now = { x, y, x + width, y + height };
    const RECT before = Offset(now, -dx, -dy);
    // A move by the full width or height or more leaves no overlap, so all of the old place is
    // uncovered.
    if (!(-width < dx && dx < width && -height < dy && dy < height)) {
        *a = before;
        *b = {};
        return 1;
    }

    // a: the strip beside the new place, in the old full height. b: the one above or below, without a's columns.
    const i32 top = dy <= 0 ? now.bottom : before.top;
    const i32 bottom = dy <= 0 ? before.bottom : now.top;
    if (dx <= 0) {
        *a = { now.right, before.top, before.right, before.bottom };
        *b = { before.left, top, now.right, bottom };
    } else {
        *a = { before.left, before.top, now.left, before.bottom };
        *b = { now.left, top, before.right, bottom };
    }
    return 1;
}

} // namespace ozu_Rect
