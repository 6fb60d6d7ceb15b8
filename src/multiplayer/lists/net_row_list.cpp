/*
 * Keeps the rows of a network list on the screen: it finds them by key, adds, updates and removes
 * them, and orders them by the cells of one column. The rows are the children of the item
 * container, and sorting moves them there. The last column and direction are remembered, so that
 * an updated row can be sorted in again. The mouse handlers add choosing by the right button and
 * reports of releases.
 */
#include "multiplayer/lists/net_row_list.h"

#include "controls/static.h"
#include "core/base/text.h"
#include "multiplayer/lists/icon_header.h"
#include "ui/ui.h"

#include <algorithm>
#include <vector>

static ozu_Header* MakeHeader(i32* result, const char* block)
{
    // Without a block the list still gets a header, one of no size.
    return block != nullptr ? Make<ozu_IconHeader>(result, ozu_UniqueId(), block)
                            : Make<ozu_IconHeader>(result, ozu_UniqueId(), 0, 0, 0, 0);
}

NetRowList::NetRowList(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_ListBox(result, id, block, std::move(callback), action, MakeHeader)
    , m_itemBlock(std::string(block) + ".item")
{ }

NetRowList::~NetRowList()
{
    if (GetRowCount() != 0) // without its layout it has no place for any
        Clear(true);
}

// ---- rows -----------------------------------------------------------------------------------------------------------

NetListItem* NetRowList::MakeItem() const
{
    i32 result = result::k_Ok;
    return Make<NetListItem>(&result, ozu_UniqueId(), m_itemBlock.c_str());
}

void NetRowList::AddListRow(NetListRow row)
{
    NetListItem* item = MakeItem();
    if (item == nullptr)
        return;
    // The row item is itself the first cell, so six values need five children. They must be there
    // before SetRow, which fills only the cells it finds.
    for (std::size_t column = 1; column < row.cells.size(); ++column)
        item->AddChild(MakeItem());
    item->SetRow(std::move(row));
    AddItem(item);
}

NetListItem* NetRowList::FindListRow(const NetKeyData& key) const
{
    for (ozu_Region* region : GetItemContainer().GetChildren()) {
        // The cast relies on each item in the container being a NetListItem.
        auto* row = static_cast<NetListItem*>(region);
        if (row->GetRow().key == key)
            return row;
    }
    return nullptr;
}

const NetKeyData* NetRowList::GetKeyOfRow(i32 row) const
{
    const auto* item = static_cast<const NetListItem*>(GetItem(row));
    // The pointer leads into the row item and is good only as long as that item lives.
    return item != nullptr ? &item->GetRow().key : nullptr;
}

void NetRowList::UpdateListRow(NetListRow row)
{
    NetListItem* item = FindListRow(row.key);
    if (item == nullptr)
        return;
    item->SetRow(std::move(row));
    SetDirty(dirty::k_Redraw);
    // The new values may belong in another place, so the last sort is repeated. A remembered
    // column that is out of range leaves the order alone.
    OnHeaderClick(m_sortColumn, m_sortDirection);
}

// Whoever hears that a row is let go can still look at its record. A press that is under way ends: the player saw other
// rows under the pointer.

void NetRowList::RemoveListRow(const NetKeyData& key)
{
    NetListItem* row = FindListRow(key);
    if (row == nullptr)
        return;
    Disengage();
    DeselectItemControl(row);
    // Letting the row go can call the owner, who may have deleted it meanwhile. Only a row that
    // still lives is removed and deleted.
    if (!IsLive(row))
        return;
    RemoveItem(row->GetId());
    delete row;
}

void NetRowList::RemoveListRows()
{
    Disengage();
    DeselectItem(GetSelectedIndex());
    // Here the list itself may have been destroyed by whoever heard of the deselection.
    if (IsLive(this))
        Clear(true);
}

// ---- their order ----------------------------------------------------------------------------------------------------

static bool IsLess(const NetCell& a, const NetCell& b)
{
    // Texts are compared without regard to case. If a is a text then b must be one too, or
    // std::get throws. Numbers and marks use the order of the variant, where an unset mark comes
    // before a set one.
    if (const auto* text = std::get_if<std::string>(&a))
        return ToLower(*text) < ToLower(std::get<std::string>(b));
    return a < b;
}

void NetRowList::OnHeaderClick(i32 column, i32 direction)
{
    if (column < 0 || column >= GetColumnCount())
        return;
    m_sortColumn = column;
    m_sortDirection = direction;

    std::vector<const NetListItem*> rows;
    for (const ozu_Region* row : GetItemContainer().GetChildren())
        rows.push_back(static_cast<const NetListItem*>(row));
    const auto place = static_cast<std::size_t>(column);
    // The first row stands for all of them, as the rows of a list are made from one table and have
    // equally many cells.
    if (rows.empty() || place >= rows.front()->GetRow().cells.size())
        return;
    std::vector<const NetListItem*> sorted = rows;
    std::ranges::stable_sort(sorted, [&](const NetListItem* a, const NetListItem* b) {
        // Swapping the two sides turns the order round: 3, 1, 2 becomes 3, 2, 1 for direction 0
        // and 1, 2, 3 otherwise. Rows with equal cells keep their order either way, which
        // reversing the sorted result would not do.
        if (direction == 0)
            std::swap(a, b);
        return IsLess(a->GetRow().cells[place], b->GetRow().cells[place]);
    });
    // rows is changed along with the list, because the next from is looked up in it. To bring A,
    // B, C into the order C, A, B, the first step swaps places 0 and 2 and leaves C, B, A; the
    // second swaps 1 and 2.
    for (std::size_t to = 0; to < rows.size(); ++to) {
        const auto from = std::ranges::find(rows, sorted[to]) - rows.begin();
        MoveItem(static_cast<i32>(to), static_cast<i32>(from));
        std::swap(rows[to], rows[from]);
    }
    ArrangeRows();
}

// ---- the mouse ------------------------------------------------------------------------------------------------------

void NetRowList::OnRightDownInside(const ozu_MouseEvent& event)
{
    BeginPress();
    const i32 row = GetRowAt(event.y - GetY());
    if (row >= 0 && m_selection.Find(row) == nullptr) // this button lets none go
        Choose(row);
}

void NetRowList::OnRightUpInside(const ozu_MouseEvent&)
{
    Release(k_RightClicked);
}

void NetRowList::OnLeftUpOutside(const ozu_MouseEvent&)
{
    ReleaseOutsideWith(k_Chosen);
}

void NetRowList::OnRightUpOutside(const ozu_MouseEvent&)
{
    ReleaseOutsideWith(k_RightClicked);
}

void NetRowList::ReleaseOutsideWith(i32 reported)
{
    // This is asked before ReleaseOutside, which can end the press. Asked afterwards, the end of
    // the list's own press could pass for a click elsewhere.
    const bool isNobodyPressed = g_pEngagedControl == nullptr;
    ReleaseOutside(reported);
    if (isNobodyPressed)
        OnItemEvent(k_ClickedElsewhere, 0);
}
