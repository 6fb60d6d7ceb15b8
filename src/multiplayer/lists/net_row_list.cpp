#include "multiplayer/lists/net_row_list.h"

#include "controls/static.h"
#include "core/base/text.h"
#include "core/ui/ui.h"
#include "multiplayer/lists/icon_header.h"

#include <algorithm>
#include <vector>

static ozu_Header* MakeHeader(i32* result, const char* block)
{
    return block != nullptr ? Make<ozu_IconHeader>(result, ozu_UniqueId(), block)
                            : Make<ozu_IconHeader>(result, ozu_UniqueId(), 0, 0, 0, 0);
}

NetRowList::NetRowList(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_ListBox(result, id, block, std::move(callback), action, MakeHeader)
    , m_itemBlock(std::string(block) + ".item")
{ }

NetRowList::~NetRowList()
{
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
    for (std::size_t column = 1; column < row.cells.size(); ++column)
        item->AddChild(MakeItem());
    item->SetRow(std::move(row));
    AddItem(item);
}

NetListItem* NetRowList::FindListRow(const NetKeyData& key) const
{
    for (ozu_Region* region : GetItemContainer().GetChildren()) {
        auto* row = static_cast<NetListItem*>(region);
        if (row->GetRow().key == key)
            return row;
    }
    return nullptr;
}

const NetKeyData* NetRowList::GetKeyOfRow(i32 row) const
{
    const auto* item = static_cast<const NetListItem*>(GetItem(row));
    return item != nullptr ? &item->GetRow().key : nullptr;
}

void NetRowList::UpdateListRow(NetListRow row)
{
    NetListItem* item = FindListRow(row.key);
    if (item == nullptr)
        return;
    item->SetRow(std::move(row));
    SetDirty(dirty::k_Redraw);
    OnHeaderClick(m_sortColumn, m_sortDirection);
}

void NetRowList::Remove(NetListItem* row)
{
    DeselectItemControl(row); // whoever hears of it can still look at the record
    if (!IsLive(this) || !ContainsItem(row))
        return;
    RemoveItem(row->GetId());
    delete row;
}

void NetRowList::RemoveListRow(const NetKeyData& key)
{
    if (NetListItem* row = FindListRow(key))
        Remove(row);
}

void NetRowList::RemoveListRows()
{
    for (i32 left = GetRowCount(); left > 0 && GetRowCount() > 0; --left)
        Remove(static_cast<NetListItem*>(GetItem(0)));
}

// ---- their order ----------------------------------------------------------------------------------------------------

static bool IsLess(const NetCell& a, const NetCell& b)
{
    if (const auto* number = std::get_if<i32>(&a))
        return *number < std::get<i32>(b);
    if (const auto* mark = std::get_if<NetMark>(&a))
        return mark->isSet < std::get<NetMark>(b).isSet;
    return ToLower(std::get<std::string>(a)) < ToLower(std::get<std::string>(b));
}

void NetRowList::OnHeaderClick(i32 column, i32 direction)
{
    if (column < 0 || column >= GetColumnCount())
        return;
    m_sortColumn = column;
    m_sortDirection = direction;

    std::vector<NetListItem*> rows;
    for (ozu_Region* region : GetItemContainer().GetChildren())
        rows.push_back(static_cast<NetListItem*>(region));
    const auto place = static_cast<std::size_t>(column);
    if (rows.size() < 2 || place >= rows.front()->GetRow().cells.size())
        return;
    std::ranges::stable_sort(rows, [&](const NetListItem* a, const NetListItem* b) {
        const NetCell& first = a->GetRow().cells[place];
        const NetCell& second = b->GetRow().cells[place];
        return direction != 0 ? IsLess(first, second) : IsLess(second, first);
    });
    for (i32 to = 0; to < static_cast<i32>(rows.size()); ++to) {
        i32 from = to;
        while (GetItem(from) != rows[static_cast<std::size_t>(to)])
            ++from;
        MoveItem(to, from);
    }
    ArrangeRows();
}

// ---- the mouse ------------------------------------------------------------------------------------------------------

void NetRowList::OnRightDownInside(const ozu_MouseEvent& event)
{
    BeginPress();
    const i32 row = GetRowAt(event.y - GetY());
    if (row < 0)
        return;
    if (m_selection.Find(row) == nullptr) {
        m_dragMode = DragMode::Selecting;
        if (!m_multiSelect && !m_selection.IsEmpty() && !m_pending.IsEmpty())
            m_pending.RemoveHead();
        m_pending.AddTail(row);
    }
    m_anchorRow = row;
    SetDirty(dirty::k_PressedByMouse);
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
    const bool isNobodyPressed = g_pEngagedControl == nullptr;
    ReleaseOutside(reported);
    if (isNobodyPressed)
        OnItemEvent(k_ClickedElsewhere, 0);
}
