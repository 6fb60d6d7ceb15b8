// Rectangles and points in test messages.
#pragma once

#include "platform/platform.h"

#include <ostream>

namespace plat {

inline void PrintTo(const Rect& rect, std::ostream* out)
{
    *out << "(" << rect.left << ", " << rect.top << ", " << rect.right << ", " << rect.bottom << ")";
}

inline void PrintTo(const Point& point, std::ostream* out)
{
    *out << "(" << point.x << ", " << point.y << ")";
}

} // namespace plat
