/*
 * Shows rows inside an inner control, with a header and two scroll bars, and keeps the selection
 * as row indices. Three lists work together: m_selection is what counts now, m_pending is what the
 * next event puts in its place, and m_reported is what listeners were last told. Inserting,
 * removing or swapping rows has to adjust all three, or they would point at other rows. A listener
 * may delete the list during an event, so after one the code asks IsLive or touches no member.
 */
#include "controls/list_box.h"

#include "controls/ranger.h"
#include "controls/static.h"
#include "core/layout/layout.h"
#include "media/resources/image.h"
#include "media/resources/named_cache.h"
#include "ui/ui.h"

#include <algorithm>
#include <utility>

static ozu_Header* MakeHeader(i32* result, const char* block)
{
    // Without a block the header starts with no columns and no size.
    return block != nullptr ? Make<ozu_Header>(result, ozu_UniqueId(), block)
                            : Make<ozu_Header>(result, ozu_UniqueId(), 0, 0, 0, 0);
}

ozu_ListBox::ozu_ListBox(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_ListBox(result, id, block, std::move(callback), action, MakeHeader)
{ }

ozu_ListBox::ozu_ListBox(
    i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action, HeaderMaker makeHeader)
    : ozu_Control(result, id, block, std::move(callback), action)
{
    if (*result == result::k_Ok)
        *result = InitFromLdl(block);
    // Runs only when the layout has been read.
    if (*result == result::k_Ok)
        *result = CreateChildren(block, makeHeader);
}

ozu_ListBox::ozu_ListBox(
    i32* result, i32 id, i32 x, i32 y, i32 width, i32 height, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_Control(result, id, x, y, width, height, std::move(callback), action)
{
    if (*result == result::k_Ok)
        *result = CreateChildren(nullptr, MakeHeader);
}

ozu_ListBox::~ozu_ListBox()
{
    EndRowDrag();
    // Gives back what InitFromLdl loaded from the cache; the interface with its cache may already
    // be gone.
    if (m_selectImage != nullptr && g_pUI != nullptr)
        g_pUI->GetImageCache()->Release(m_selectImage);
}

i32 ozu_ListBox::InitFromLdl(const char* name)
{
    const ldl_DataBlock* block = FindBlock(name);
    if (block == nullptr)
        return result::k_NoBlock;

    const auto readPoint = [&](const char* x, const char* y) { return POINT { block->GetInt(x), block->GetInt(y) }; };
    m_headerOffset = readPoint("headeroffsetx", "headeroffsety");
    m_rangerYOffset = readPoint("rangeryoffsetx", "rangeryoffsety");
    m_rangerXOffset = readPoint("rangerxoffsetx", "rangerxoffsety");
    m_itemOffset = readPoint("itemoffsetx", "itemoffsety");
    m_itemWidth = block->GetInt("itemwidth");
    m_itemHeight = block->GetInt("itemheight");
    m_alwaysRanger = block->GetBool("alwaysranger");
    m_selectImage = g_pUI->GetImageCache()->Load(block->GetString("selectimage"));
    return result::k_Ok;
}

i32 ozu_ListBox::CreateChildren(const char* block, HeaderMaker makeHeader)
{
    i32 result = result::k_Ok;
    // Make can yield null, so each child is tested before it is used or added.
    m_items.reset(Make<ozu_Static>(&result, ozu_UniqueId(), 0, 0, m_width, m_height, "", 0));
    if (m_items == nullptr)
        return result::k_NoMemory;
    // The list takes every press itself: its rows and cells never see the pointer.
    m_items->SetFrozen(true);
    m_items->ClipTexts();
    AddChild(m_items.get());

    const std::string header = block != nullptr ? std::string(block) + ".header" : std::string();
    m_header.reset(makeHeader(&result, LdlBlockExists(header.c_str()) ? header.c_str() : nullptr));
    if (m_header == nullptr)
        return result::k_NoMemory;
    AddChild(m_header.get());
    // The widths are copied once, from the switches the header made out of its layout.
    for (const ozu_Region* column : m_header->GetChildren())
        m_columnWidths.push_back(column->GetWidth());

    m_rangerY = CreateRanger(block, "rangery", true);
    m_rangerX = CreateRanger(block, "rangerx", false);
    if (m_rangerY == nullptr || m_rangerX == nullptr)
        return result::k_NoMemory;
    AddChild(m_rangerY.get());
    AddChild(m_rangerX.get());
    // One thickness serves both bars: 12 for a vertical bar 12 wide and a horizontal one 10 high.
    // When both are 0, m_rangerThickness keeps its value.
    if (const i32 thickness = std::max(m_rangerY->GetWidth(), m_rangerX->GetHeight()); thickness != 0)
        m_rangerThickness = thickness;

    RecalcMetrics();
    Arrange();
    return result::k_Ok;
}

std::unique_ptr<ozu_Ranger> ozu_ListBox::CreateRanger(const char* block, const char* name, bool vertical)
{
    using enum ozu_Ranger::Orientation;
    const auto onEvent = [this](ozu_Control*, i32 event, std::intptr_t) {
        // While m_updatingRangers is set, a changed value does not start another arrangement of
        // header and rows.
        if (event == ozu_Ranger::k_Changed && !m_updatingRangers) {
            ArrangeHeader();
            ArrangeRows();
        }
    };
    i32 result = result::k_Ok;
    const std::string child = block != nullptr ? std::string(block) + '.' + name : std::string();
    auto* ranger = LdlBlockExists(child.c_str())
        ? Make<ozu_Ranger>(&result, ozu_UniqueId(), child.c_str(), onEvent, nullptr)
        : Make<ozu_Ranger>(&result, ozu_UniqueId(), 0, 0, 0, 0, ozu_Ranger::Type::ScrollBar,
            vertical ? Vertical : Horizontal, onEvent, nullptr);
    return std::unique_ptr<ozu_Ranger>(ranger);
}

// ---- rows -------------------------------------------------------------------------------------------------------

ozu_List<ozu_Region*>::Position ozu_ListBox::GetRowPosition(i32 index) const
{
    const auto& rows = m_items->GetChildren();
    const i32 count = static_cast<i32>(rows.GetCount());
    if (index < 0 || index >= count)
        return nullptr;
    // From the nearer end: long lists are mostly looked at there.
    const bool fromHead = index < count / 2;
    auto position = fromHead ? rows.GetHeadPosition() : rows.GetTailPosition();
    // With 10 rows, index 4 is four steps from the head and index 7 is 10 - 1 - 7 = 2 steps from
    // the tail. GetNext and GetPrev move position itself.
    for (i32 steps = fromHead ? index : count - 1 - index; steps > 0; --steps)
        fromHead ? rows.GetNext(position) : rows.GetPrev(position);
    return position;
}

i32 ozu_ListBox::FindRow(const ozu_Control* wanted) const
{
    i32 index = 0;
    for (const ozu_Region* row : m_items->GetChildren()) {
        if (row == wanted)
            return index;
        ++index;
    }
    // SelectItem turns this -1 into k_Missing, so a control that is no row selects nothing.
    return -1;
}

ozu_Control* ozu_ListBox::GetItem(i32 index) const
{
    const auto position = GetRowPosition(index);
    return position != nullptr ? static_cast<ozu_Control*>(position->value) : nullptr;
}

bool ozu_ListBox::ContainsItem(const ozu_Region* control) const
{
    const ozu_Region* parent = control != nullptr ? control->GetParent() : nullptr;
    // True for a row and for a cell directly in a row; what lies deeper inside a cell is not
    // found.
    return parent != nullptr && (parent == m_items.get() || parent->GetParent() == m_items.get());
}

i32 ozu_ListBox::AddItem(ozu_Control* row)
{
    const i32 result = m_items->AddChild(row);
    // When Admit says false the list is gone, so no member may be touched; result is a local and
    // can still be returned.
    if (result == result::k_Ok && Admit(row))
        OnRowsChanged(true);
    return result;
}

i32 ozu_ListBox::InsertItem(ozu_Control* row, i32 index)
{
    const u32 count = m_items->GetChildCount();
    const i32 result = m_items->InsertChild(row, index);
    if (result != result::k_Ok)
        return result;

    // Indices move only if the child count has really grown. This comes before Admit, which may
    // select and report. Inserting at 2 turns a selection of 1 and 3 into 1 and 4, since the
    // comparison adds one or nothing.
    if (m_items->GetChildCount() > count) {
        for (Indices* indices : { &m_selection, &m_reported, &m_pending }) {
            for (i32& chosen : *indices)
                chosen += chosen >= index;
        }
    }
    if (Admit(row))
        OnRowsChanged(false);
    return result::k_Ok;
}

// False: whoever heard that the first row is selected has deleted the list.
bool ozu_ListBox::Admit(ozu_Control* row)
{
    // A width or height of 0 or less in the layout leaves that measure of rows and cells as it is.
    if (m_itemWidth > 0 || m_itemHeight > 0) {
        const auto fit = [this](ozu_Region* region) {
            region->Resize(m_itemWidth > 0 ? m_itemWidth : region->GetWidth(),
                m_itemHeight > 0 ? m_itemHeight : region->GetHeight());
        };
        fit(row);
        for (ozu_Region* cell : row->GetChildren())
            fit(cell);
    }
    // ArrangeRows shows what is on view.
    row->HideTree();

    // Selects the first row of the list, which need not be the one just admitted.
    if (m_selectionRequired && m_selection.IsEmpty())
        SelectItem(0);
    return IsLive(this);
}

static void Remove(ozu_ListBox::Indices* indices, i32 index)
{
    if (const auto position = indices->Find(index))
        indices->RemoveAt(position);
}

static void Copy(ozu_ListBox::Indices* to, const ozu_ListBox::Indices& from)
{
    to->RemoveAll();
    to->AddTailList(from);
}

void ozu_ListBox::RemoveItem(i32 id)
{
    i32 index = 0;
    for (const ozu_Region* row : m_items->GetChildren()) {
        if (row->GetId() == id) {
            // The row leaves the list but is not deleted; Clear relies on that. The loop must stop
            // here, because the children it runs over have changed.
            m_items->RemoveChild(id);
            ForgetRow(index);
            break;
        }
        ++index;
    }
    OnRowsChanged(false);
}

void ozu_ListBox::ForgetRow(i32 index)
{
    Remove(&m_selection, index);
    // Rows behind the removed one move up: removing 3 from a selection of 1, 3 and 5 leaves 1 and
    // 4.
    for (i32& chosen : m_selection)
        chosen -= chosen > index;
    // The child is already out, so the count is the new one. The row before takes over: 2 after
    // removing 3, and 0 after removing 0, which is then the row that moved up. No event goes out.
    if (m_selectionRequired && m_selection.IsEmpty() && m_items->GetChildCount() != 0)
        m_selection.AddTail(std::max(index - 1, 0));
    // A press that is under way chooses nothing any more: the rows are not where the player saw them.
    Copy(&m_reported, m_selection);
    Copy(&m_pending, m_selection);
}

void ozu_ListBox::Clear(bool deleteRows)
{
    if (m_items->GetChildCount() == 0)
        return;
    m_clearing = true;
    // The head is the first row with its id, so RemoveItem takes exactly that one. left limits the
    // rounds to the number of rows at the start.
    for (u32 left = m_items->GetChildCount(); left != 0 && m_items->GetChildCount() != 0; --left) {
        ozu_Region* row = m_items->GetChildren().GetHead();
        RemoveItem(row->GetId());
        // Only after RemoveItem, which still reads the ids of the rows in the list.
        if (deleteRows)
            delete row;
    }
    m_clearing = false;
    OnRowsChanged(false);
}

i32 ozu_ListBox::MoveItem(i32 a, i32 b)
{
    const auto rowA = GetRowPosition(a);
    const auto rowB = GetRowPosition(b);
    if (rowA == nullptr || rowB == nullptr)
        return result::k_Missing;
    if (a == b)
        return result::k_Ok;

    // The two rows trade places and those between stay, so the selection follows the rows by
    // trading a and b.
    std::swap(rowA->value, rowB->value);
    for (Indices* indices : { &m_selection, &m_reported, &m_pending }) {
        // Both are looked up before either is written. Otherwise, with 1 and 4 selected, the 1
        // turned into 4 could be found again as b and turned back.
        const auto chosenA = indices->Find(a);
        const auto chosenB = indices->Find(b);
        if (chosenA != nullptr)
            chosenA->value = b;
        if (chosenB != nullptr)
            chosenB->value = a;
    }
    return result::k_Ok;
}

// A click on a column changes nothing here; a list that sorts overrides this.
void ozu_ListBox::OnHeaderClick(i32, i32) { }

// ---- selection --------------------------------------------------------------------------------------------------

i32 ozu_ListBox::SelectItem(i32 index)
{
    if (index < 0 || index >= static_cast<i32>(m_items->GetChildCount()))
        return result::k_Missing;
    // With single selection the present entry is overwritten; otherwise the index is added unless
    // it is there already. The event goes out even when nothing has changed.
    if (!m_multiSelect && !m_selection.IsEmpty())
        m_selection.GetHeadPosition()->value = index;
    else if (m_selection.Find(index) == nullptr)
        m_selection.AddTail(index);
    ReportSelection();
    return result::k_Ok;
}

i32 ozu_ListBox::SelectItemControl(const ozu_Control* row)
{
    return SelectItem(FindRow(row));
}

void ozu_ListBox::DeselectItem(i32 index)
{
    if (m_selection.Find(index) == nullptr)
        return;
    Remove(&m_selection, index);
    // A required selection falls back to the row before. Deselecting row 0 as the last one
    // therefore selects row 0 again.
    if (m_selectionRequired && m_selection.IsEmpty() && m_items->GetChildCount() != 0)
        m_selection.AddTail(std::max(index - 1, 0));
    ReportSelection();
}

i32 ozu_ListBox::DeselectItemControl(const ozu_Control* row)
{
    const i32 index = FindRow(row);
    if (index < 0)
        return result::k_Missing;
    DeselectItem(index);
    return result::k_Ok;
}

void ozu_ListBox::ReportSelection()
{
    // OnItemEvent overwrites m_selection with m_pending, so without this copy the change just made
    // would be lost.
    Copy(&m_pending, m_selection);
    SetDirty(dirty::k_Redraw);
    OnItemEvent(k_Chosen, 0);
}

void ozu_ListBox::OnItemEvent(i32 event, std::intptr_t data)
{
    // For k_Chosen, 0 stands for the selection: the listener gets a pointer to the list's own
    // indices, not a copy.
    if (event == k_Chosen && data == 0)
        data = reinterpret_cast<std::intptr_t>(&m_selection);
    Copy(&m_selection, m_pending);
    // m_reported still holds the old state during the call, so a listener can ask
    // GetSelectionChanges. Going from row 1 to row 2, it sees 2 added and 1 removed; afterwards
    // both are empty.
    Notify(event, data);
    if (IsLive(this))
        Copy(&m_reported, m_selection);
}

i32 ozu_ListBox::GetSelectedIndex() const
{
    return m_selection.IsEmpty() ? -1 : m_selection.GetHead();
}

ozu_Control* ozu_ListBox::GetSelectedItem() const
{
    // With nothing selected the index is -1, for which GetItem returns null.
    return GetItem(GetSelectedIndex());
}

void ozu_ListBox::GetSelectionChanges(Indices* added, Indices* removed) const
{
    const auto subtract = [](Indices* difference, const Indices& from, const Indices& what) {
        // Whatever the caller's list held before is thrown away.
        difference->RemoveAll();
        for (const i32 index : from) {
            if (what.Find(index) == nullptr)
                difference->AddTail(index);
        }
    };
    subtract(added, m_selection, m_reported);
    subtract(removed, m_reported, m_selection);
}

bool ozu_ListBox::SetMultiSelect(bool on)
{
    // Returns the former setting, so that a caller can put it back. The present selection stays as
    // it is.
    return std::exchange(m_multiSelect, on);
}

bool ozu_ListBox::SetSelectionRequired(bool on)
{
    // Turning this on selects nothing by itself; it takes effect when a row is next added, removed
    // or deselected.
    return std::exchange(m_selectionRequired, on);
}
