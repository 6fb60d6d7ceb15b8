// What the mouse does in a list: a press chooses a row, a drag goes on over others and scrolls once it has left the
// list, the release makes it the selection. Where popups are enabled the pressed row hangs on the pointer instead.
#include "controls/list_box.h"
#include "controls/popup_window.h"
#include "controls/ranger.h"
#include "controls/static.h"
#include "core/base/run_reset.h"
#include "ui/ui.h"

#include <algorithm>
#include <utility>

// Shared by all lists, so at most one row hangs on the pointer at a time. GetDragSource tells
// which list it came from.
ozu_PopupWindow* g_pDragPopup = nullptr;
static const RunReset k_Reset { [] { g_pDragPopup = nullptr; } };

// ---- rows under the pointer -------------------------------------------------------------------------------------

i32 ozu_ListBox::GetRowAt(i32 y) const
{
    // Only whole rows count. With rows 20 high, 5 visible and row 3 topmost, y 45 gives 3 + 45 /
    // 20 = 5. While nothing has been measured the product is 0 and the test fails, which also
    // keeps the division from a height of 0.
    return y >= 0 && y < std::min(m_visibleRows, m_rowCount) * m_rowHeight ? GetFirstRow() + y / m_rowHeight : -1;
}

i32 ozu_ListBox::GetNearestRow(i32 y) const
{
    if (const i32 row = GetRowAt(y); row >= 0)
        return row;
    // Limited to the last row, so the empty space below a short list counts as that row: with 3
    // rows and room for 5, min(4, 2) gives 2. Without rows the limit itself is -1.
    return std::min(y < 0 ? GetFirstRow() : GetFirstRow() + m_visibleRows - 1, m_rowCount - 1);
}

// ---- each event -------------------------------------------------------------------------------------------------

// A row that changed is drawn with the whole list, for the mark of the selection lies over or under it.
void ozu_ListBox::BeginInput(const ozu_MouseEvent&)
{
    for (const ozu_Region* row : m_rowsOnView) {
        // m_rowsOnView may still hold rows that their owner has deleted, so this test comes before
        // the first access.
        if (!IsLive(row))
            continue;
        u32 dirty = row->GetDirty();
        for (const ozu_Region* cell : row->GetChildren())
            dirty |= cell->GetDirty();
        if (dirty != 0)
            SetDirty(dirty::k_Redraw);
    }
}

void ozu_ListBox::OnInput(const ozu_MouseEvent& event)
{
    // Comes before the test for the press, because the wheel scrolls without one.
    m_rangerY->FollowWheel(*this, event);
    if (g_pEngagedControl != this) {
        DropPress();
        return;
    }
    // OnLeftDragLeave sets m_pressTime, so the delay counts from the moment the pointer left the
    // list, not from the press. After the delay, the interval alone sets the pace.
    if (!m_autoScroll || event.time - m_pressTime <= m_repeatDelay || event.time - m_lastRepeat <= m_repeatInterval)
        return;
    m_lastRepeat = event.time;
    ScrollStep();
    // The pointer may be at rest, but after the scroll another row is nearest to it, and that one
    // has to be taken in.
    DragSelectTo(event.y - m_y);
}

// The release went elsewhere, or the list was off the screen when it came.
void ozu_ListBox::DropPress()
{
    m_autoScroll = false;
    // Whoever finishes a press sets the mode to None first. Any other mode here means that
    // m_pending holds edits nobody confirmed, and they are undone from m_selection.
    if (m_dragMode == DragMode::None)
        return;
    m_dragMode = DragMode::None;
    m_pending.RemoveAll();
    m_pending.AddTailList(m_selection);
    SetDirty(dirty::k_Redraw);
}

// ---- the press --------------------------------------------------------------------------------------------------

void ozu_ListBox::OnLeftDownInside(const ozu_MouseEvent& event)
{
    BeginPress();

    const i32 row = GetNearestRow(event.y - m_y);
    Choose(row);
    m_anchorRow = row;
    if (m_popupsEnabled) {
        StartRowDrag(row, event);
        // With popups the selection is reported at the press already, after the row has been hung
        // on the pointer.
        OnItemEvent(k_Chosen, 0);
    }
}

void ozu_ListBox::Choose(i32 row)
{
    const bool selected = m_selection.Find(row) != nullptr;
    // Where a selection is required, the only selected row cannot be let go. A press on it then
    // counts as selecting, so that a drag from there can still choose another row.
    const bool mayLeave = !m_selectionRequired || m_selection.GetCount() != 1;
    m_dragMode = selected && mayLeave ? DragMode::Deselecting : DragMode::Selecting;
    if (row < 0 || (selected && !mayLeave))
        return;

    if (selected) {
        if (const auto position = m_pending.Find(row))
            m_pending.RemoveAt(position);
        return;
    }
    // With single selection the new row replaces the old one: selected 4, pressed 7, m_pending
    // goes from {4} to {7}, while m_selection stays {4} until the event. With multiple selection
    // it becomes {4, 7}.
    if (!m_multiSelect && !m_selection.IsEmpty() && !m_pending.IsEmpty())
        m_pending.RemoveHead();
    m_pending.AddTail(row);
}

void ozu_ListBox::OnLeftDoubleInside(const ozu_MouseEvent& event)
{
    SetMouseCapture(this, false);
    Play(ControlSound::Execute);
    RaiseInputResult(input::k_Handled);
    // Keeps DropPress from undoing m_pending afterwards.
    m_dragMode = DragMode::None;
    // A double click below the last row counts for the last row; in an empty list the data is -1.
    OnItemEvent(k_DoubleClicked, GetNearestRow(event.y - m_y));
}

// ---- the drag ---------------------------------------------------------------------------------------------------

void ozu_ListBox::DragSelectTo(i32 y)
{
    const i32 row = GetNearestRow(y);
    if (g_pDragPopup != nullptr || row < 0)
        return;

    // Rows may have left since the press.
    const i32 anchor = std::clamp(m_anchorRow, 0, m_rowCount - 1);
    // The pointer can skip rows between two events, so with multiple selection everything from the
    // anchor on is treated: anchor 2 and row 5 give 2 to 5.
    const i32 first = m_multiSelect ? std::min(anchor, row) : row;
    const i32 last = m_multiSelect ? std::max(anchor, row) : row;
    // Taken before any change, for the state of the row under the pointer decides about the whole
    // range. Selecting does nothing when that row is marked already, deselecting nothing when it
    // is not.
    const bool chosen = m_pending.Find(row) != nullptr;
    if (!chosen && !m_multiSelect && !m_pending.IsEmpty())
        m_pending.RemoveHead();
    for (i32 index = first; index <= last; ++index) {
        const auto position = m_pending.Find(index);
        if (!chosen && m_dragMode == DragMode::Selecting && position == nullptr)
            m_pending.AddTail(index);
        else if (chosen && m_dragMode == DragMode::Deselecting && position != nullptr
            && (!m_selectionRequired || m_pending.GetCount() != 1))
            m_pending.RemoveAt(position);
    }
    // The next step begins here and covers only the new stretch.
    m_anchorRow = row;
    RaiseInputResult(input::k_Handled);
    SetDirty(dirty::k_Redraw);
}

void ozu_ListBox::SetScrollDirection(const ozu_MouseEvent& event)
{
    const auto compare = [](i32 value, i32 begin, i32 size) {
        // The end does not belong to the list: for begin 100 and size 50, 99 gives -1, 149 gives 0
        // and 150 gives 1.
        return value < begin ? -1 : value < begin + size ? 0 : 1;
    };
    m_scrollX = compare(event.x, m_x, m_width);
    m_scrollY = compare(event.y, m_y, m_height);
}

void ozu_ListBox::ScrollStep()
{
    if (g_pDragPopup != nullptr)
        return;
    if (m_scrollX != 0)
        m_scrollX > 0 ? m_rangerX->IncrementX() : m_rangerX->DecrementX();
    if (m_scrollY != 0)
        m_scrollY > 0 ? m_rangerY->IncrementY() : m_rangerY->DecrementY();
}

void ozu_ListBox::OnLeftDragEnter(const ozu_MouseEvent& event)
{
    m_autoScroll = false;
    OnLeftDragInside(event);
}

void ozu_ListBox::OnLeftDragInside(const ozu_MouseEvent& event)
{
    if (g_pEngagedControl == this)
        DragSelectTo(event.y - m_y);
}

void ozu_ListBox::OnLeftDragLeave(const ozu_MouseEvent& event)
{
    if (g_pEngagedControl != this)
        return;
    // A row on the pointer leaves its list only when the drag does. Its owner may have deleted it
    // meanwhile.
    if (g_pDragPopup != nullptr && IsLive(g_pDragPopup->GetDragged()))
        RemoveItem(g_pDragPopup->GetDragged()->GetId());
    SetScrollDirection(event);
    ScrollStep();
    DragSelectTo(event.y - m_y);
    m_autoScroll = true;
    // The first step has just been made; the repeat delay in OnInput starts anew from here.
    m_pressTime = event.time;
    RaiseInputResult(input::k_Handled);
}

void ozu_ListBox::OnLeftDragOutside(const ozu_MouseEvent& event)
{
    if (g_pEngagedControl != this)
        return;
    // Only the direction is renewed with each move; the scrolling itself goes on in OnInput, even
    // when the pointer rests.
    SetScrollDirection(event);
    DragSelectTo(event.y - m_y);
}

// ---- the release ------------------------------------------------------------------------------------------------

void ozu_ListBox::OnLeftUpInside(const ozu_MouseEvent&)
{
    Release(k_Chosen);
}

void ozu_ListBox::OnLeftUpOutside(const ozu_MouseEvent&)
{
    ReleaseOutside(k_Chosen);
}

void ozu_ListBox::Release(i32 reported)
{
    m_autoScroll = false;
    // The order matters: when TakeDraggedRow returns false the list is gone, and not even EndPress
    // may be called. A row from another list is taken in before EndPress is asked.
    if ((g_pDragPopup != nullptr && !TakeDraggedRow()) || !EndPress())
        return;
    m_dragMode = DragMode::None;
    OnItemEvent(reported, 0);
}

void ozu_ListBox::ReleaseOutside(i32 reported)
{
    RaiseInputResult(input::k_Handled);
    m_autoScroll = false;
    m_dragMode = DragMode::None;
    // Without a press of its own the list leaves everything to another engaged control. If there
    // is none, it still clears m_active but reports nothing.
    const bool pressed = Disengage() == result::k_Ok;
    if (!pressed && g_pEngagedControl != nullptr)
        return;
    m_active = false;
    SetDirty(dirty::k_ReleasedOutside);
    if (pressed)
        OnItemEvent(reported, 0);
}

// ---- a row on the pointer ---------------------------------------------------------------------------------------

static ozu_ListBox* GetDragSource()
{
    // The cast holds because CreatePopupWindow passes the list itself as the source.
    return g_pDragPopup != nullptr ? static_cast<ozu_ListBox*>(g_pDragPopup->GetSource()) : nullptr;
}

// Only the list's own: another one may be in the middle of a drag.
void ozu_ListBox::EndRowDrag()
{
    if (GetDragSource() != this)
        return;
    // The global is cleared first, so that whatever runs during the removal finds no drag. The UI
    // lets go of the window before it is deleted.
    ozu_PopupWindow* popup = std::exchange(g_pDragPopup, nullptr);
    if (g_pUI != nullptr)
        g_pUI->RemoveWindow(popup->GetId());
    delete popup;
}

ozu_PopupWindow* ozu_ListBox::CreatePopupWindow(ozu_Control* row)
{
    POINT place { row->GetX(), row->GetY() };
    row->ToScreenPoint(&place);
    i32 result = result::k_Ok;
    auto* popup = Make<ozu_PopupWindow>(&result, row, this, place.x, place.y, row->GetWidth(), row->GetHeight());
    if (popup != nullptr)
        g_pUI->AddWindow(popup);
    return popup;
}

void ozu_ListBox::StartRowDrag(i32 index, const ozu_MouseEvent& event)
{
    // A drag still under way is ended first and its row given back to its list; otherwise its
    // popup would be lost when the pointer is overwritten.
    if (ozu_ListBox* source = GetDragSource())
        source->TakeDraggedRow();
    ozu_Control* row = GetItem(index);
    g_pDragPopup = row != nullptr ? CreatePopupWindow(row) : nullptr;
    // Where the row was gripped, measured from its own corner: list at x 100, row at 0, pointer at
    // 130 gives 30.
    if (g_pDragPopup != nullptr)
        g_pDragPopup->StartDrag(event.x - m_x - row->GetX(), event.y - m_y - row->GetY());
}

// The row becomes the last one of this list, wherever it comes from. False: whoever heard of it has deleted the list.
bool ozu_ListBox::TakeDraggedRow()
{
    ozu_ListBox* source = GetDragSource();
    // Read before EndRowDrag deletes the popup. Callers make sure that there is one.
    ozu_Control* row = g_pDragPopup->GetDragged();
    source->EndRowDrag();
    if (!IsLive(row))
        return true;
    if (source != this)
        source->RemoveItem(row->GetId());
    AddItem(row);
    return IsLive(this);
}

// No list took the row: it was let go over something else, or its list has left the screen.

void ozu_ListBox::Tick()
{
    if (GetDragSource() == this && g_pEngagedControl != this)
        TakeDraggedRow();
}

void ozu_ListBox::ResetMouseState()
{
    if (GetDragSource() == this)
        TakeDraggedRow();
    ozu_Control::ResetMouseState();
}
