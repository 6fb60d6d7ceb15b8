/*
 * Paints a strip of colour or picture whose two ends depend on how far the value is between 0 and
 * the maximum. Tick moves the value by the time that has passed and asks for a redraw; Draw then
 * calls DrawBar, which gets the ends from GetBarExtent. The ends run along two splines, the head
 * before the tail, which makes the strip grow, travel and shrink.
 */
#include "controls/progress_bar.h"

#include "core/base/rect.h"
#include "core/base/text.h"
#include "core/layout/layout.h"
#include "media/pixels/blitter.h"
#include "media/resources/image.h"
#include "media/resources/named_cache.h"
#include "ui/ui.h"
#include "ui/window.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <utility>

ozu_ProgressBar::ozu_ProgressBar(i32* result, i32 id, const char* block)
    : ozu_Control(result, id, block, nullptr, nullptr)
{
    if (*result == result::k_Ok)
        *result = InitFromLdl(block);
}

ozu_ProgressBar::ozu_ProgressBar(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height)
    : ozu_Control(result, id, x, y, width, height, nullptr, nullptr)
{ }

ozu_ProgressBar::~ozu_ProgressBar()
{
    SetBarImage(nullptr);
}

i32 ozu_ProgressBar::InitFromLdl(const char* name)
{
    const ldl_DataBlock* block = FindBlock(name);
    if (block == nullptr)
        return result::k_Failed;

    if (block->IsWord("orientation", "vertical"))
        m_orientation = Orientation::Vertical;
    // A type word other than backandforth means looping; with no type at all the bar stays still.
    if (block->GetString("type") != nullptr)
        m_type = block->IsWord("type", "backandforth") ? Type::BackAndForth : Type::Looping;
    m_valuesPerSecond = block->GetInt("valuespersecond", m_valuesPerSecond);

    m_value = std::max(block->GetInt("curvalue"), 0);
    // The value is read first because a maximum counts only above it: curvalue 20 with maxvalue 10
    // keeps the default maximum.
    if (const i32 maximum = block->GetInt("maxvalue"); maximum > m_value)
        m_maximum = maximum;
    m_colour = ReadColour(*block, "barcolor", m_colour);
    SetBarImage(block->GetString("barimage"));
    return result::k_Ok;
}

// ---- what it shows ------------------------------------------------------------------------------------------------

i32 ozu_ProgressBar::SetValue(i32 value)
{
    if (value < 0 || value > m_maximum)
        return result::k_Missing;
    SetDirty(dirty::k_Redraw);
    return std::exchange(m_value, value);
}

i32 ozu_ProgressBar::SetMaxValue(i32 value)
{
    // The maximum can't fall below the current value, so to lower both, SetValue has to come
    // first.
    if (value < m_value)
        return result::k_Missing;
    SetDirty(dirty::k_Redraw);
    return std::exchange(m_maximum, value);
}

ozu_ProgressBar::Orientation ozu_ProgressBar::SetOrientation(Orientation orientation)
{
    SetDirty(dirty::k_Redraw);
    return std::exchange(m_orientation, orientation);
}

ozu_ProgressBar::Type ozu_ProgressBar::SetType(Type type)
{
    return std::exchange(m_type, type);
}

i32 ozu_ProgressBar::SetValuesPerSecond(i32 speed)
{
    return std::exchange(m_valuesPerSecond, speed);
}

u32 ozu_ProgressBar::SetBarColor(u32 colour)
{
    return std::exchange(m_colour, colour);
}

const void* ozu_ProgressBar::SetBarImage(const char* name)
{
    ozu_ImageCache* cache = g_pUI->GetImageCache();
    // Loading comes before the exchange, so a name that can't be loaded returns null and leaves
    // the present picture in use.
    ozu_Image* image = name != nullptr ? cache->Load(name) : nullptr;
    if (name != nullptr && image == nullptr)
        return nullptr;
    ozu_Image* previous = std::exchange(m_image, image);
    if (previous != nullptr)
        cache->Release(previous);
    return previous;
}

// ---- the bar ------------------------------------------------------------------------------------------------------

f64 ozu_ProgressBar::GetFraction() const
{
    return m_maximum < 1 ? 0.0 : std::clamp(static_cast<f64>(m_value) / m_maximum, 0.0, 1.0);
}

// The way of the two ends of the bar, in parts of k_BarLength, at each quarter of the range.
static constexpr i32 k_BarLength = 400;
// Halfway through the range the tail is at 90 and the head at 310, so the bar covers 0.225 to
// 0.775 of its length. At 0 and at the maximum both ends meet and the bar is empty.
static constexpr i32 k_BarTailSpline[] = { 0, 25, 90, 315, 400 };
static constexpr i32 k_BarHeadSpline[] = { 0, 85, 310, 375, 400 };

// A smooth curve through the points, which lie one apart.
static i32 SampleSpline(std::span<const i32> points, f64 position)
{
    const auto i = static_cast<std::size_t>(position);
    const std::size_t last = points.size() - 1;
    // The last point has no successor to blend with, so it is returned as it is.
    if (i >= last)
        return points[last];

    // The slope at an inner point comes from its two neighbours, at an outer one from its single
    // neighbour. For the tail that is (90 - 0) / 2 = 45 at point 1 and 25 / 1 = 25 at point 0.
    const auto getSlope = [&](std::size_t at) {
        const std::size_t from = at > 0 ? at - 1 : 0;
        const std::size_t to = std::min(at + 1, last);
        return static_cast<f64>(points[to] - points[from]) / static_cast<f64>(to - from);
    };
    const f64 t = position - static_cast<f64>(i);
    const f64 t2 = t * t;
    const f64 t3 = t2 * t;
    // A cubic Hermite blend, which meets points[i] at t = 0 and points[i + 1] at t = 1. The tail
    // at position 0.5 gives 0 + 25 * 0.125 - 45 * 0.125 + 25 * 0.5 = 10.
    const f64 value = points[i] * (2 * t3 - 3 * t2 + 1) + getSlope(i) * (t3 - 2 * t2 + t) + getSlope(i + 1) * (t3 - t2)
        + points[i + 1] * (3 * t2 - 2 * t3);
    return static_cast<i32>(value + 0.5);
}

void ozu_ProgressBar::GetBarExtent(f64* start, f64* end) const
{
    // Five points have four steps between them, so a fraction of 0.5 becomes position 2.
    const f64 position = GetFraction() * (std::size(k_BarTailSpline) - 1);
    *start = static_cast<f64>(SampleSpline(k_BarTailSpline, position)) / k_BarLength;
    *end = static_cast<f64>(SampleSpline(k_BarHeadSpline, position)) / k_BarLength;
}

i32 ozu_ProgressBar::DrawBar(ozu_Surface* surface, const RECT& rect)
{
    f64 start = 0, end = 0;
    GetBarExtent(&start, &end);
    // A subclass may supply other ends. The end is limited first, because it then bounds the start
    // and the strip can't get a negative length.
    end = std::clamp(end, 0.0, 1.0);
    start = std::clamp(start, 0.0, end);

    // The part of a rectangle of this size that the bar covers, from its upper left corner.
    const auto getPart = [&](i32 width, i32 height) -> RECT {
        const auto scale = [](i32 length, f64 part) { return static_cast<i32>(length * part + 0.5); };
        if (m_orientation == Orientation::Horizontal)
            return { scale(width, start), 0, scale(width, end), height };
        // Vertical parts are measured up from the lower edge: with a height of 200, 0.25 to 0.75
        // becomes top 50 and bottom 150.
        return { 0, height - scale(height, end), width, height - scale(height, start) };
    };
    const RECT bar = ozu_Rect::Offset(getPart(rect.right - rect.left, rect.bottom - rect.top), rect.left, rect.top);
    ozu_Blitter* blitter = g_pUI->GetBlitter();
    if (m_image == nullptr)
        return blitter->Fill(surface, &bar, m_colour, 0);
    // The picture is cut at the same fractions of its own size, not of the control's.
    const RECT source = getPart(static_cast<i32>(m_image->GetWidth()), static_cast<i32>(m_image->GetHeight()));
    return blitter->Blt(surface, bar.left, bar.top, m_image->GetSurface(), &source, blt::k_Copy);
}

void ozu_ProgressBar::Draw(const PaintRequest& paint)
{
    // Pictures, bar and texts are painted in this order so that the text stays readable on top of
    // the bar.
    ozu_Control::Draw(paint.Only(PaintRequest::k_Pictures));
    if (paint.HasPictures())
        DrawBar(paint.surface, GetSurfaceRect(paint.dx, paint.dy));
    ozu_Control::Draw(paint.Only(PaintRequest::k_Texts));
}

// ---- the animation ------------------------------------------------------------------------------------------------

void ozu_ProgressBar::Tick()
{
    if (m_type == Type::Still || m_maximum < 1)
        return;

    const u32 now = plat::NowMs();
    // The first tick only starts the clock; otherwise the time since 0 would count as one huge
    // step.
    if (!std::exchange(m_ticked, true))
        m_lastUpdate = now;
    const i64 step = i64 { now - m_lastUpdate } * m_valuesPerSecond / 1000;
    // The clock stays until a whole step is due, so short ticks add up: at 50 per second, 10 ms
    // give 0 and 20 ms give 1.
    if (step == 0)
        return;
    m_lastUpdate = now;

    i64 value = m_value + step;
    if (value < 0 || value > m_maximum) {
        const i64 range = i64 { m_maximum } + 1;
        // The second remainder lifts negative values into the range. With a maximum of 100, 103
        // becomes 2 and -3 becomes 98; going back and forth, these are mirrored to 98 and 2 and
        // the direction turns.
        value = (value % range + range) % range;
        if (m_type == Type::BackAndForth) {
            value = m_maximum - value;
            m_valuesPerSecond = static_cast<i32>(-i64 { m_valuesPerSecond });
        }
    }
    m_value = static_cast<i32>(value);
    SetDirty(dirty::k_Redraw);
}
