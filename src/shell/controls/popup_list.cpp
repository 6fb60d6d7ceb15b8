/*
 * Shows a column of rows in a clipping pane, with optional arrows that appear when the rows need
 * more height than allowed. Each change to the rows ends in Arrange, which works out the sizes,
 * then places arrows and rows; scrolling moves m_nFirstVisible and places the rows again. A press
 * marks a row in m_nSelected, and the release passes it to ReportSelection, which updates the
 * rows' marks and notifies the owner. Row numbers are positions among the pane's children.
 */
#include "shell/controls/popup_list.h"

#include "controls/button.h"
#include "controls/static.h"
#include "core/layout/layout.h"
#include "shell/controls/list_items.h"
#include "ui/ui.h"
#include "ui/window.h"

#include <algorithm>
#include <utility>

PopupList::PopupList(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_Control(result, id, block, std::move(callback), action)
{
    if (*result == result::k_Ok)
        *result = Init(block);
}

PopupList::~PopupList() = default;

i32 PopupList::Init(const char* name)
{
    i32 result = result::k_Ok;
    // The pane holds nothing but rows: GetItemAt casts its children to ListItemBase, and
    // GetItemCount counts them all.
    m_pPane.reset(Make<ozu_Static>(&result, ozu_UniqueId(), 0, 0, GetWidth(), GetHeight(), nullptr, 0));
    if (m_pPane == nullptr)
        return result::k_NoMemory;
    m_pPane->ClipTexts();
    AddChild(m_pPane.get());
    m_nTotalHeight = GetHeight();

    const ldl_DataBlock* block = FindBlock(name);
    if (block == nullptr)
        return result::k_NoBlock;
    ReadHeight(*block);

    result = MakeArrow(&m_pUpArrow, std::string(name) + ".uparrow", -1);
    if (result == result::k_Ok)
        result = MakeArrow(&m_pDownArrow, std::string(name) + ".downarrow", 1);
    if (result == result::k_Ok)
        Arrange();
    return result;
}

void PopupList::ReadHeight(const ldl_DataBlock& block)
{
    m_nInflateX = block.GetInt("inflatex");
    m_nInflateY = block.GetInt("inflatey");
    m_nDispMaxHeight = block.GetInt("dispmaxheight", -1);

    // The room on the screen may be given by its edges instead.
    const i32 top = block.GetInt("dispminy", -1);
    const i32 bottom = block.GetInt("dispmaxy", -1);
    // Edges of 100 and 400 give 300 and override "dispmaxheight". If one is missing or they are
    // the wrong way round, that value stays; when it is negative, UpdateSize uses the height of
    // the whole UI.
    if (top >= 0 && top < bottom)
        m_nDispMaxHeight = bottom - top;
}

i32 PopupList::MakeArrow(std::unique_ptr<ozu_Button>* arrow, const std::string& block, i32 step)
{
    // Arrows are optional: without a block the pointer stays null, which counts as height 0 later
    // on.
    if (!LdlBlockExists(block.c_str()))
        return result::k_Ok;
    const auto scroll = [this, step](ozu_Control*, i32 event, std::intptr_t) {
        if (event == ozu_Button::k_Clicked)
            Scroll(step);
    };
    i32 result = result::k_Ok;
    arrow->reset(Make<ozu_Button>(&result, ozu_UniqueId(), block.c_str(), scroll, nullptr));
    if (*arrow == nullptr)
        return result::k_NoMemory;
    return AddChild(arrow->get());
}

// ---- rows -------------------------------------------------------------------------------------------------------

i32 PopupList::GetItemCount() const
{
    return m_pPane != nullptr ? static_cast<i32>(m_pPane->GetChildCount()) : 0;
}

ListItemBase* PopupList::GetItemAt(i32 index) const
{
    if (index < 0 || index >= GetItemCount())
        return nullptr;
    return static_cast<ListItemBase*>(m_pPane->GetChildAt(index));
}

i32 PopupList::AddItem(ListItemBase* row)
{
    return InsertItem(row, GetItemCount());
}

i32 PopupList::InsertItem(ListItemBase* row, i32 index)
{
    if (m_pPane == nullptr)
        return result::k_Missing;
    const bool first = GetItemCount() == 0;
    // The row must be in the pane before FitItem, which may resize all the pane's children, and
    // before Arrange, which counts them.
    const i32 result = index == GetItemCount() ? m_pPane->AddChild(row) : m_pPane->InsertChild(row, index);
    if (result != result::k_Ok)
        return result;

    // A list that is filled anew begins at its top.
    if (first) {
        m_nFirstVisible = 0;
        m_nSelected = m_nPrevSelected = -1;
    }
    FitItem(row);
    Arrange();
    return result::k_Ok;
}

void PopupList::RemoveItem(i32 id)
{
    if (m_pPane == nullptr)
        return;
    for (i32 i = 0; i < GetItemCount(); ++i) {
        if (GetItemAt(i)->GetId() != id)
            continue;
        m_pPane->RemoveChild(id);
        if (m_nSelected == i)
            m_nSelected = -1;
        // Kept equal to m_nSelected, so that the next report does not unmark a row by the number
        // of the removed one.
        m_nPrevSelected = m_nSelected;
        break;
    }
    Arrange();
}

// All rows are as wide as the widest and as tall as the tallest.
void PopupList::FitItem(ListItemBase* row)
{
    const bool grows = row->GetWidth() > m_nItemWidth || row->GetHeight() > m_nItemHeight;
    // The common size only grows here, and RemoveItem does not lower it: the list keeps its width
    // when its widest row goes.
    m_nItemWidth = std::max(m_nItemWidth, row->GetWidth());
    m_nItemHeight = std::max(m_nItemHeight, row->GetHeight());
    if (!grows) {
        row->Resize(m_nItemWidth, m_nItemHeight);
        return;
    }
    // A new largest size concerns the older rows as well; otherwise fitting the new row is enough.
    for (ozu_Region* each : m_pPane->GetChildren())
        each->Resize(m_nItemWidth, m_nItemHeight);
}

// ---- places -----------------------------------------------------------------------------------------------------

i32 PopupList::GetArrowHeight(const std::unique_ptr<ozu_Button>& arrow) const
{
    return arrow != nullptr ? arrow->GetHeight() : 0;
}

// UpdateSize must come first: the other two read the heights and m_bScrolling that it sets.
void PopupList::Arrange()
{
    UpdateSize();
    PlaceArrows();
    PlaceItems();
}

void PopupList::UpdateSize()
{
    const i32 most = m_nDispMaxHeight >= 0 ? m_nDispMaxHeight : g_pUI->GetHeight();
    const i32 arrows = GetArrowHeight(m_pUpArrow) + GetArrowHeight(m_pDownArrow);
    m_nListHeight = GetItemCount() * m_nItemHeight;
    m_bScrolling = m_nListHeight > most;
    if (m_bScrolling) {
        // Ten rows of 20 need 200. With 150 allowed and two arrows of 10, (150 - 20) / 20 gives 6
        // whole rows, a list height of 120 and a total of 140. At least one row is shown, even
        // where the room is too small for it.
        m_nVisibleItems = std::max((most - arrows) / m_nItemHeight, 1);
        m_nListHeight = m_nVisibleItems * m_nItemHeight;
    }
    m_nTotalHeight = m_nListHeight + (m_bScrolling ? arrows : 0);

    const i32 width = m_nItemWidth + 2 * m_nInflateX;
    const i32 height = m_nTotalHeight + 2 * m_nInflateY;
    // The base's Resize is called directly, as PopupList::Resize would place arrows and rows that
    // Arrange places next anyway.
    ozu_Control::Resize(width, height);
    if (m_ownerWindow != nullptr)
        m_ownerWindow->Resize(width, height);
}

i32 PopupList::PlaceArrows()
{
    const auto place = [&](ozu_Button* arrow, i32 y) {
        if (arrow == nullptr)
            return;
        arrow->Resize(m_nItemWidth, arrow->GetHeight());
        arrow->Move(m_nInflateX, y);
        if (m_bScrolling)
            arrow->ShowTree();
        else
            arrow->HideTree();
    };
    place(m_pUpArrow.get(), m_nInflateY);
    // The down arrow ends where the lower margin begins: a total of 140, an arrow of 10 and a
    // margin of 2 put it at 132.
    place(m_pDownArrow.get(), m_nTotalHeight - GetArrowHeight(m_pDownArrow) + m_nInflateY);
    SetDirty(dirty::k_Redraw);
    return result::k_Ok;
}

i32 PopupList::PlaceItems()
{
    if (m_pPane == nullptr)
        return result::k_Missing;
    m_pPane->Resize(m_nItemWidth, m_nListHeight);
    // While scrolling, the pane begins below the up arrow; otherwise only the margin lies above
    // it.
    m_pPane->Move(m_nInflateX, m_nInflateY + (m_bScrolling ? GetArrowHeight(m_pUpArrow) : 0));

    // With row 3 as the first visible one and rows of 20, row 0 starts at -60 and row 3 at 0. In a
    // list height of 120, rows 3 to 8 are shown and all others hidden.
    i32 y = -m_nFirstVisible * m_nItemHeight;
    for (ozu_Region* row : m_pPane->GetChildren()) {
        if (y < 0 || y >= m_nListHeight) {
            row->HideTree();
        } else {
            row->ShowTree();
            row->Move(0, y);
        }
        y += m_nItemHeight;
    }
    SetDirty(dirty::k_Redraw);
    return result::k_Ok;
}

void PopupList::Scroll(i32 step)
{
    // Ten rows with 6 visible allow 0 to 4 as the first one. The inner maximum keeps the upper
    // bound from falling below 0, which std::clamp does not permit.
    m_nFirstVisible = std::clamp(m_nFirstVisible + step, 0, std::max(GetItemCount() - m_nVisibleItems, 0));
    PlaceItems();
}

void PopupList::Resize(i32 width, i32 height)
{
    // Row size and scrolling state stay as UpdateSize left them; only the parts are placed again.
    ozu_Control::Resize(width, height);
    PlaceArrows();
    PlaceItems();
}

void PopupList::ShowTree()
{
    // It shows all rows. Those out of view go again.
    ozu_Control::ShowTree();
    // The arrows go again too, if the list does not scroll.
    PlaceArrows();
    PlaceItems();
}

// ---- the pick ---------------------------------------------------------------------------------------------------

void PopupList::DeselectIndex(i32 index)
{
    // The check for a negative index is needed because m_nSelected is -1 when nothing is selected,
    // which -1 would match.
    if (index < 0 || index != m_nSelected)
        return;
    m_nPrevSelected = index;
    m_nSelected = -1;
    SetDirty(dirty::k_Redraw);
    // With nothing selected the index becomes -1, so this only takes the mark off the row and
    // notifies nobody.
    ReportSelection(k_Picked, 0);
}

void PopupList::ReportSelection(i32 event, i32 index)
{
    // For k_Picked, 0 stands for the current selection and not for the first row.
    if (event == k_Picked && index == 0)
        index = m_nSelected;
    // The old row is unmarked before the new one is marked, so a row that is both ends up
    // selected.
    if (ListItemBase* row = GetItemAt(m_nPrevSelected))
        row->SetSelected(false);
    if (ListItemBase* row = GetItemAt(m_nSelected))
        row->SetSelected(true);
    m_nPrevSelected = m_nSelected;
    if (index >= 0)
        Notify(event, index); // last: it closes the window
}

// ---- the mouse: a row holds the capture while the pointer is over it, the list takes the clicks ---------------------

bool PopupList::HasPointer() const
{
    // A row that holds the capture counts as the list's own.
    return IsCaptureFreeOrOwn() || (m_pPane != nullptr && m_pPane->GetChildren().Find(g_pMouseCapture) != nullptr);
}

void PopupList::OnInput(const ozu_MouseEvent& event)
{
    constexpr i32 k_RowsPerNotch = 3;
    const bool isOver = HitTest(event.x, event.y) && (IsCaptureFreeOrOwn() || ContainsRegion(g_pMouseCapture));
    // One notch of +1 scrolls three rows towards the top, one of -1 three rows down.
    if (event.turned != 0 && m_bScrolling && !IsHidden() && isOver)
        Scroll(-k_RowsPerNotch * event.turned);
}

void PopupList::OnLeftDownInside(const ozu_MouseEvent& event)
{
    BeginPress();

    // The edges of the row area belong to no row.
    const i32 y = event.y - GetY() - m_pPane->GetY();
    if (y > 0 && y < m_nListHeight) {
        // With rows of 20 and row 3 as the first visible one, y = 45 gives 2 + 3 = row 5. A press
        // on the row already selected takes the selection back.
        const i32 row = y / m_nItemHeight + m_nFirstVisible;
        if (row < GetItemCount())
            m_nSelected = row == m_nSelected ? -1 : row;
    }
}

void PopupList::OnLeftUpInside(const ozu_MouseEvent&)
{
    if (m_nSelected < 0)
        return;
    if (EndPress())
        ReportSelection(k_Picked, 0);
}

void PopupList::OnLeftUpOutside(const ozu_MouseEvent&)
{
    RaiseInputResult(input::k_Handled);
    const bool engaged = Disengage() == result::k_Ok;
    // If this list was not engaged but another control is, the release belongs to that one and the
    // state here stays as it is.
    if (!engaged && g_pEngagedControl != nullptr)
        return;
    m_active = false;
    SetDirty(dirty::k_ReleasedOutside);
    // A press that began on the list still reports its row when the button is let go outside.
    if (engaged)
        ReportSelection(k_Picked, 0);
}
