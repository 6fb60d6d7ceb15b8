/*
 * Keeps a region's place and size as stored numbers, in pixels or in per cent of the parent, and
 * turns them into pixels on request. Nothing is cached: each getter asks the parent for its
 * present size, so a region follows a parent that changes. The setters go the other way and store
 * what fits the axis. Without a parent the stored numbers are used as they are.
 */
#include "ui/dimension.h"

#include "ui/region.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace {

// The stored numbers come from layout files: results beyond 32 bits give the nearest one.
i32 ToInt(f64 value)
{
    using Limits = std::numeric_limits<i32>;
    // The clamp must come before the cast, because converting a number outside the range of i32 is
    // undefined. The cast itself cuts off the fraction.
    return static_cast<i32>(std::clamp<f64>(value, Limits::min(), Limits::max()));
}

// Halves go up, and what lies below zero moves towards it.
i32 Round(f64 value)
{
    return ToInt(value + 0.5);
}

// A pixel value in per cent of the parent; a parent without size leaves the old value.
void StorePercent(i32* value, f64 pixels, i32 extent)
{
    // Per cents are whole numbers, so pixels may not come back exactly: 100 of 640 is stored as
    // 16, which reads as 102.
    if (extent != 0)
        *value = Round(pixels * 100 / extent);
}

} // namespace

i32 ozu_Dimension::Axis::GetSize(std::optional<i32> extent) const
{
    if (!extent || !percentSize)
        return size;
    const f64 whole = *extent;
    return Round(whole * size / 100);
}

i32 ozu_Dimension::Axis::GetPosition(std::optional<i32> extent) const
{
    if (!extent)
        return position;

    // As f64 the products below cannot overflow. A centred axis ignores the stored position: 100
    // in 640 lies at 270. From the end, 10 pixels give 530.
    const f64 whole = *extent;
    switch (anchor) {
    case Anchor::Center: return ToInt((whole - GetSize(extent)) / 2);
    case Anchor::End: {
        // One per cent is a whole number of pixels here: 10 per cent of 640 are 60.
        const f64 step = percentPosition ? Round(whole / 100) : 1;
        return ToInt(whole - GetSize(extent) - step * position);
    }
    case Anchor::Start: break;
    }
    return percentPosition ? Round(whole * position / 100) : position;
}

void ozu_Dimension::Axis::SetSize(i32 pixels, std::optional<i32> extent)
{
    if (extent && percentSize)
        StorePercent(&size, pixels, *extent);
    else
        size = pixels;
}

void ozu_Dimension::Axis::SetPosition(i32 pixels, std::optional<i32> extent)
{
    // The number is kept, but a centred axis does not use it while there is a parent.
    if (!extent || anchor == Anchor::Center) {
        position = pixels;
        return;
    }

    const f64 whole = *extent;
    // The distance from the end depends on the size, so set the size first when both change.
    const f64 distance = anchor == Anchor::End ? whole - GetSize(extent) - pixels : pixels;
    if (percentPosition)
        StorePercent(&position, distance, *extent);
    else
        position = ToInt(distance);
}

ozu_Dimension::ozu_Dimension(ozu_Region* parent)
    : m_parent(parent)
{ }

ozu_Region* ozu_Dimension::SetParent(ozu_Region* parent)
{
    return std::exchange(m_parent, parent);
}

void ozu_Dimension::SetValues(i32 x, i32 y, i32 width, i32 height)
{
    // Stored without conversion: each number is taken as pixels or per cent, as its axis says.
    m_x.position = x;
    m_y.position = y;
    m_x.size = width;
    m_y.size = height;
}

std::optional<i32> ozu_Dimension::GetParentWidth() const
{
    // No parent is not the same as a parent of width 0, under which a size in per cent becomes 0.
    return m_parent != nullptr ? std::optional(m_parent->GetWidth()) : std::nullopt;
}

std::optional<i32> ozu_Dimension::GetParentHeight() const
{
    return m_parent != nullptr ? std::optional(m_parent->GetHeight()) : std::nullopt;
}

i32 ozu_Dimension::GetX() const
{
    return m_x.GetPosition(GetParentWidth());
}

i32 ozu_Dimension::GetY() const
{
    return m_y.GetPosition(GetParentHeight());
}

i32 ozu_Dimension::GetWidth() const
{
    return m_x.GetSize(GetParentWidth());
}

i32 ozu_Dimension::GetHeight() const
{
    return m_y.GetSize(GetParentHeight());
}

void ozu_Dimension::Compute(i32* x, i32* y, i32* width, i32* height) const
{
    *x = GetX();
    *y = GetY();
    *width = GetWidth();
    *height = GetHeight();
}

void ozu_Dimension::SetX(i32 pixels)
{
    m_x.SetPosition(pixels, GetParentWidth());
}

void ozu_Dimension::SetY(i32 pixels)
{
    m_y.SetPosition(pixels, GetParentHeight());
}

void ozu_Dimension::SetWidth(i32 pixels)
{
    m_x.SetSize(pixels, GetParentWidth());
}

void ozu_Dimension::SetHeight(i32 pixels)
{
    m_y.SetSize(pixels, GetParentHeight());
}
