/*
 * Keeps a pair of numbers within limits and a thumb on the track in step with them. Setters and
 * buttons change the value first, and UpdateThumb then sizes and places the thumb and notifies the
 * owner. A drag runs the other way: the thumb's callback leads to OnThumbMoved, which turns the
 * place back into a value. Both ways scale between the range and the room that the thumb leaves
 * free. A spinner has no thumb, so whatever measures that room must check for one before.
 */
#include "controls/ranger.h"

#include "controls/button.h"
#include "controls/parts.h"
#include "controls/thumb.h"
#include "core/base/text.h"

#include <algorithm>
#include <utility>

ozu_Ranger::ozu_Ranger(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_Control(result, id, block, std::move(callback), action)
{
    // The block is read before the children are made, because type and orientation decide which of
    // them exist.
    if (*result == result::k_Ok)
        *result = InitFromLdl(block);
    if (*result == result::k_Ok)
        *result = CreateChildren(block);
}

// No block gives the thumb a size here, so its length is taken from the page and the range.
ozu_Ranger::ozu_Ranger(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height, Type type, Orientation orientation,
    ozu_ControlCallback callback, ozu_Action* action)
    : ozu_Control(result, id, x, y, width, height, std::move(callback), action)
    , m_type(type)
    , m_orientation(orientation)
    , m_resizableThumb(true)
{
    if (*result == result::k_Ok)
        *result = CreateChildren(nullptr);
}

// Defined here because the unique_ptr members need the complete button and thumb types to delete
// them.
ozu_Ranger::~ozu_Ranger() = default;

static POINT Clamp(POINT value, POINT min, POINT max)
{
    return { std::clamp(value.x, min.x, max.x), std::clamp(value.y, min.y, max.y) };
}

i32 ozu_Ranger::InitFromLdl(const char* name)
{
    const ldl_DataBlock* block = FindBlock(name);
    if (block == nullptr)
        return result::k_Failed;

    if (block->IsWord("type", "slider"))
        m_type = Type::Slider;
    else if (block->IsWord("type", "spinner"))
        m_type = Type::Spinner;
    if (block->IsWord("orientation", "vertical"))
        m_orientation = Orientation::Vertical;
    else if (block->IsWord("orientation", "horizontal"))
        m_orientation = Orientation::Horizontal;

    // The present value is the fallback, so a key that is absent keeps the default.
    const auto read = [&](const char* x, const char* y, POINT* point) {
        *point = { block->GetInt(x, point->x), block->GetInt(y, point->y) };
    };
    read("minxval", "minyval", &m_min);
    read("maxxval", "maxyval", &m_max);
    read("incxval", "incyval", &m_increment);
    read("pagexval", "pageyval", &m_page);
    read("xval", "yval", &m_value);
    // A maximum below the minimum is raised to it, so 50 and 20 become 50 and 50. This must
    // precede Clamp, since std::clamp requires limits in order.
    m_max = { std::max(m_min.x, m_max.x), std::max(m_min.y, m_max.y) };
    m_value = Clamp(m_value, m_min, m_max);

    m_resizableThumb = block->GetBool("resizablethumb");
    m_quantizeDrag = block->GetBool("quantizedrag");
    m_rigidThumb = block->GetBool("rigidthumb");
    return result::k_Ok;
}

// ---- thumb and buttons --------------------------------------------------------------------------------------------

i32 ozu_Ranger::CreateChildren(const char* block)
{
    i32 result = result::k_Ok;
    if (m_type != Type::Spinner) {
        m_thumb = MakePart<ozu_Thumb>(&result, block, "thumb", [this](ozu_Control*, i32 event, std::intptr_t) {
            if (event == ozu_Thumb::k_Moved || event == ozu_Thumb::k_Released)
                OnThumbMoved(event == ozu_Thumb::k_Released);
        });
        if (m_thumb == nullptr)
            return result::k_NoMemory;
        AddChild(m_thumb.get());
        // No notice goes out here, because the ranger is still under construction.
        UpdateThumb(false);
    }
    return m_type != Type::Slider ? CreateButtons(block) : result::k_Ok;
}

i32 ozu_Ranger::CreateButtons(const char* block)
{
    // Each button names the one orientation that rules it out. Both matches none of them and so
    // gets all four buttons.
    const struct
    {
        const char* name;
        std::unique_ptr<ozu_Button> ozu_Ranger::*button;
        void (ozu_Ranger::*step)();
        Orientation absentWhen;
    } k_Buttons[] = {
        { "incx", &ozu_Ranger::m_incX, &ozu_Ranger::IncrementX, Orientation::Vertical },
        { "decx", &ozu_Ranger::m_decX, &ozu_Ranger::DecrementX, Orientation::Vertical },
        { "incy", &ozu_Ranger::m_incY, &ozu_Ranger::IncrementY, Orientation::Horizontal },
        { "decy", &ozu_Ranger::m_decY, &ozu_Ranger::DecrementY, Orientation::Horizontal },
    };
    i32 thickness = 0;
    for (const auto& row : k_Buttons) {
        if (m_orientation == row.absentWhen)
            continue;
        i32 result = result::k_Ok;
        std::unique_ptr<ozu_Button>& button = this->*row.button;
        // The step is copied into the callback, because the table is gone once this method
        // returns.
        button = MakePart<ozu_Button>(
            &result, block, row.name, [this, step = row.step](ozu_Control*, i32 event, std::intptr_t) {
                if (event == ozu_Button::k_Pressed)
                    (this->*step)();
            });
        if (button == nullptr)
            return result::k_NoMemory;
        AddChild(button.get());
        const bool horizontal = row.absentWhen == Orientation::Vertical;
        thickness = std::max(thickness, horizontal ? button->GetWidth() : button->GetHeight());
    }
    // The thickest button sets the size for all; if none has a size, the default remains.
    if (thickness != 0)
        m_buttonSize = thickness;
    ArrangeButtons();
    return result::k_Ok;
}

void ozu_Ranger::ArrangeButtons()
{
    const auto place = [](ozu_Button* button, i32 x, i32 y, i32 width, i32 height) {
        if (button != nullptr) {
            button->Resize(width, height);
            button->Move(x, y);
        }
    };
    // With a track 100 wide and buttons of 10, the increment button covers 100 to 110 and the
    // decrement button -10 to 0.
    place(m_incX.get(), m_width, 0, m_buttonSize, m_height);
    place(m_incY.get(), 0, m_height, m_width, m_buttonSize);
    place(m_decX.get(), -m_buttonSize, 0, m_buttonSize, m_height);
    place(m_decY.get(), 0, -m_buttonSize, m_width, m_buttonSize);
}

void ozu_Ranger::Resize(i32 width, i32 height)
{
    // The base class goes first, since the buttons and the thumb are arranged by the new width and
    // height.
    ozu_Control::Resize(width, height);
    ArrangeButtons();
    UpdateThumb(true);
}

// ---- the numbers --------------------------------------------------------------------------------------------------

static bool IsWithin(POINT point, POINT min, POINT max)
{
    return point.x >= min.x && point.x <= max.x && point.y >= min.y && point.y <= max.y;
}

i32 ozu_Ranger::SetValue(i32 x, i32 y)
{
    // Both numbers must fit, or neither is taken.
    if (!IsWithin({ x, y }, m_min, m_max))
        return result::k_OutOfRange;
    m_value = { x, y };
    UpdateThumb(true);
    return result::k_Ok;
}

i32 ozu_Ranger::SetMinValue(i32 x, i32 y)
{
    // The limits may not cross even for a moment: to go from 0..100 to 200..300, set the maximum
    // first, and on the way back the minimum.
    if (x > m_max.x || y > m_max.y)
        return result::k_OutOfRange;
    m_min = { x, y };
    m_value = Clamp(m_value, m_min, m_max);
    UpdateThumb(true);
    return result::k_Ok;
}

i32 ozu_Ranger::SetMaxValue(i32 x, i32 y)
{
    if (x < m_min.x || y < m_min.y)
        return result::k_OutOfRange;
    m_max = { x, y };
    m_value = Clamp(m_value, m_min, m_max);
    UpdateThumb(true);
    return result::k_Ok;
}

i32 ozu_Ranger::SetIncValue(i32 x, i32 y)
{
    // With a page of 10, an increment of 20 is refused until SetPageValue has raised the page.
    if (!IsWithin({ x, y }, {}, m_page))
        return result::k_OutOfRange;
    m_increment = { x, y };
    UpdateThumb(true);
    return result::k_Ok;
}

i32 ozu_Ranger::SetPageValue(i32 x, i32 y)
{
    if (x < m_increment.x || y < m_increment.y)
        return result::k_OutOfRange;
    m_page = { x, y };
    UpdateThumb(true);
    return result::k_Ok;
}

void ozu_Ranger::MoveBy(i64 dx, i64 dy)
{
    // The sum is made in 64 bits so that it can't overflow before it is limited. At 95 with a
    // maximum of 100, a step of 10 ends at 100.
    m_value.x = static_cast<i32>(std::clamp<i64>(m_value.x + dx, m_min.x, m_max.x));
    m_value.y = static_cast<i32>(std::clamp<i64>(m_value.y + dy, m_min.y, m_max.y));
    UpdateThumb(true);
}

void ozu_Ranger::IncrementX()
{
    MoveBy(m_increment.x, 0);
}

void ozu_Ranger::IncrementY()
{
    MoveBy(0, m_increment.y);
}

void ozu_Ranger::DecrementX()
{
    MoveBy(-i64 { m_increment.x }, 0);
}

void ozu_Ranger::DecrementY()
{
    MoveBy(0, -i64 { m_increment.y });
}

// ---- values and places on the track -------------------------------------------------------------------------------

// The same part of target as part is of whole, rounded.
static i32 Scale(i64 part, i64 whole, i64 target)
{
    // An empty range yields 0 instead of a division by zero. The added half rounds parts that
    // aren't negative: 25 of 100 on a target of 90 is 22.5 and gives 23.
    return whole > 0 ? static_cast<i32>(static_cast<f64>(part * target) / static_cast<f64>(whole) + 0.5) : 0;
}

POINT ozu_Ranger::GetThumbRoom() const
{
    // The thumb's corner can travel only the track less the thumb itself: 100 less 10 leaves 90. A
    // thumb longer than the track has no room, not a negative one.
    return { std::max(m_width - m_thumb->GetWidth(), 0), std::max(m_height - m_thumb->GetHeight(), 0) };
}

i32 ozu_Ranger::ValueToPosition(POINT* point) const
{
    if (m_thumb == nullptr)
        return k_NotHeld;
    if (!IsWithin(*point, m_min, m_max))
        return result::k_OutOfRange;
    const POINT room = GetThumbRoom();
    point->x = Scale(i64 { point->x } - m_min.x, i64 { m_max.x } - m_min.x, room.x);
    point->y = Scale(i64 { point->y } - m_min.y, i64 { m_max.y } - m_min.y, room.y);
    return result::k_Ok;
}

i32 ozu_Ranger::PositionToValue(POINT* point) const
{
    if (m_thumb == nullptr)
        return k_NotHeld;
    const POINT room = GetThumbRoom();
    if (!IsWithin(*point, {}, room))
        return result::k_OutOfRange;
    const auto toValue = [](i32 position, i32 room, i32 min, i32 max) {
        // The range is scaled from 0 and the minimum added afterwards: place 45 of 90 in 100..300
        // gives 100 + 100 = 200.
        return static_cast<i32>(min + i64 { Scale(position, room, i64 { max } - min) });
    };
    point->x = toValue(point->x, room.x, m_min.x, m_max.x);
    point->y = toValue(point->y, room.y, m_min.y, m_max.y);
    return result::k_Ok;
}

i32 ozu_Ranger::PointToValue(POINT* point) const
{
    if (m_thumb == nullptr)
        return k_NotHeld;
    if (!IsWithin(*point, {}, { m_width - 1, m_height - 1 }))
        return result::k_OutOfRange;
    // The thumb's corner lies half its size before the point, and the limit keeps it on the track.
    // For a track of 100 and a thumb of 10, point 3 gives -2 and then 0, and point 97 gives 92 and
    // then 90.
    point->x -= m_thumb->GetWidth() / 2;
    point->y -= m_thumb->GetHeight() / 2;
    *point = Clamp(*point, {}, GetThumbRoom());
    return PositionToValue(point);
}

i32 ozu_Ranger::GetThumbLength(i32 track, i32 page, i64 range, bool scrolls) const
{
    // The thumb's share of the track is one page of the whole: page 24 and range 75 show 25 of 100
    // values, which makes 50 on a track of 200.
    const i64 shown = i64 { page } + 1;
    const i32 length = Scale(shown, shown + range, track);
    // The least length holds only along a direction that scrolls. With a range of 0 even a rigid
    // thumb fills the track.
    if ((m_rigidThumb && range != 0) || (scrolls && length < k_ThumbLength))
        return std::min(track, k_ThumbLength);
    return length;
}

void ozu_Ranger::UpdateThumb(bool notify)
{
    // A spinner skips the thumb but still redraws and notifies.
    if (m_thumb != nullptr) {
        if (m_resizableThumb) {
            const i64 rangeX = i64 { m_max.x } - m_min.x;
            const i64 rangeY = i64 { m_max.y } - m_min.y;
            m_thumb->Resize(GetThumbLength(m_width, m_page.x, rangeX, m_orientation != Orientation::Vertical),
                GetThumbLength(m_height, m_page.y, rangeY, m_orientation != Orientation::Horizontal));
        }
        // The place is worked out after the resize, because the room depends on the thumb's new
        // size.
        POINT place = m_value;
        ValueToPosition(&place);
        m_thumb->Move(place.x, place.y);
    }
    SetDirty(dirty::k_Redraw);
    if (notify)
        Notify(k_Changed, 0);
}

// Pulled against an end of the track, the thumb means that end, however many values share the place.
void ozu_Ranger::TakeEnds()
{
    const POINT room = GetThumbRoom();
    const auto take = [](i32 position, i32 room, i32 min, i32 max, i32* value) {
        // Without room both ends are the same place and say nothing about the value, so it stays.
        if (room > 0 && (position == 0 || position == room))
            *value = position == 0 ? min : max;
    };
    take(m_thumb->GetX(), room.x, m_min.x, m_max.x, &m_value.x);
    take(m_thumb->GetY(), room.y, m_min.y, m_max.y, &m_value.y);
}

void ozu_Ranger::OnThumbMoved(bool final)
{
    // A track has fewer places than a long list has rows: the value changes only in a direction in which the thumb has
    // left its place.
    POINT place = m_value;
    POINT value = { m_thumb->GetX(), m_thumb->GetY() };
    if (ValueToPosition(&place) == result::k_Ok && PositionToValue(&value) == result::k_Ok) {
        // With 0..1000 on a room of 90, value 505 has place 45, which reads back as 500. Comparing
        // the places first keeps the 505 when the thumb hasn't moved.
        if (m_thumb->GetX() != place.x)
            m_value.x = value.x;
        if (m_thumb->GetY() != place.y)
            m_value.y = value.y;
    }
    // Only a move may take an end. A mere release would otherwise turn a value of 3 that shares
    // place 0 into the minimum.
    if (!final)
        TakeEnds();
    SetDirty(dirty::k_Redraw);
    // During a free drag the thumb stays where the pointer has it; it settles on the value's own
    // place at the release.
    if (m_quantizeDrag || final)
        UpdateThumb(true);
    else
        Notify(k_Changed, 0);
}
