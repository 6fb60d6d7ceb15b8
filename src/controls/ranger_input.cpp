// The mouse on the track of a ranger. The thumb and the buttons see every event first.
#include "controls/ranger.h"
#include "controls/thumb.h"

// ---- the pointer --------------------------------------------------------------------------------------------------

bool ozu_Ranger::HasPointer() const
{
    // A capture held by the thumb counts as the ranger's own.
    return IsCaptureFreeOrOwn() || g_pMouseCapture == m_thumb.get();
}

void ozu_Ranger::FollowWheel(const ozu_Control& scrolled, const ozu_MouseEvent& event)
{
    static constexpr i64 k_StepsPerNotch = 3;
    if (event.turned == 0 || m_min.y == m_max.y || scrolled.IsHidden() || scrolled.IsDisabled())
        return;
    // The ranger's own coordinates are relative to the scrolled control, so that control's
    // position is taken off before the second test.
    const bool over
        = scrolled.HitTest(event.x, event.y) || HitTest(event.x - scrolled.GetX(), event.y - scrolled.GetY());
    const bool covered
        = g_pMouseCapture != nullptr && g_pMouseCapture != &scrolled && !scrolled.ContainsRegion(g_pMouseCapture);
    // Turning by 1 with an increment of 2 changes y by -6; MoveBy stops at the limits.
    if (over && !covered)
        MoveBy(0, -k_StepsPerNotch * event.turned * m_increment.y);
}

// ---- paging: the track is held ------------------------------------------------------------------------------------

static i32 GetDirection(i32 point, i32 start, i32 length)
{
    // A thumb at 20 with length 10 covers 20 to 29: 19 gives -1, 25 gives 0 and 30 gives 1.
    return point < start ? -1 : point >= start + length;
}

void ozu_Ranger::OnLeftDownInside(const ozu_MouseEvent& event)
{
    if (m_thumb == nullptr)
        return;
    // The thumb or a button has already taken this press.
    if (m_inputResult == input::k_Taken)
        return;

    BeginPress();
    // The direction is settled once, at the press, and the repeats keep to it.
    m_direction = { GetDirection(event.x - m_x, m_thumb->GetX(), m_thumb->GetWidth()),
        GetDirection(event.y - m_y, m_thumb->GetY(), m_thumb->GetHeight()) };
    m_paging = true;
    m_pressTime = event.time;
    // The first page moves at once; OnInput adds the others while the track is held.
    Step();
}

void ozu_Ranger::Step()
{
    MoveBy(i64 { m_direction.x } * m_page.x, i64 { m_direction.y } * m_page.y);
}

void ozu_Ranger::OnInput(const ozu_MouseEvent& event)
{
    // The first repeat waits for the delay after the press, later ones for the interval between
    // repeats.
    if (!m_paging || event.time - m_pressTime <= m_repeatDelay || event.time - m_lastRepeat <= m_repeatInterval)
        return;
    m_lastRepeat = event.time;
    RaiseInputResult(input::k_Handled);
    Step();
}

void ozu_Ranger::OnLeftDragLeave(const ozu_MouseEvent&)
{
    if (m_thumb == nullptr || g_pEngagedControl != this)
        return;
    // Leaving only pauses the paging. The direction and the press time remain, so OnLeftDragEnter
    // can resume it.
    m_paging = false;
    RaiseInputResult(input::k_Handled);
}

void ozu_Ranger::OnLeftDragEnter(const ozu_MouseEvent& event)
{
    if (!IsCaptureFreeOrOwn()) {
        OnLeftDragOutside(event);
        return;
    }
    SetMouseCapture(this, false);
    if (m_thumb == nullptr || g_pEngagedControl != this)
        return;
    m_paging = true;
    RaiseInputResult(input::k_Handled);
}

// However the press ends, also when a message opens under the finger and the release goes there.
i32 ozu_Ranger::Disengage()
{
    const i32 result = ozu_Control::Disengage();
    // Paging stops only if the base class really let go.
    if (result == result::k_Ok)
        m_paging = false;
    return result;
}

void ozu_Ranger::OnLeftUpInside(const ozu_MouseEvent&)
{
    if (m_thumb == nullptr)
        return;
    // Paging usually ends with the thumb under the pointer.
    if (g_pMouseCapture == m_thumb.get()) {
        // The capture has passed to the thumb, so the press ends through Disengage, which also
        // stops the paging.
        Disengage();
        return;
    }
    EndPress();
}

void ozu_Ranger::OnLeftUpOutside(const ozu_MouseEvent&)
{
    if (m_thumb != nullptr && EndPressOutside())
        m_active = false;
}

// ---- the jump -----------------------------------------------------------------------------------------------------

void ozu_Ranger::OnRightDownInside(const ozu_MouseEvent& event)
{
    if (m_thumb == nullptr)
        return;
    SetMouseCapture(this, false);
    Play(ControlSound::Engage);
    RaiseInputResult(input::k_Taken);
    // The event is made relative to the track. A point beside it leaves the value alone, but the
    // owner is notified all the same.
    POINT point = { event.x - m_x, event.y - m_y };
    if (PointToValue(&point) == result::k_Ok)
        m_value = point;
    UpdateThumb(true);
}
