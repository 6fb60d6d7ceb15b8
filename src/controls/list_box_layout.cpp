// Where header, rows, cells and scroll bars of a list lie, and how it marks what is selected. The list keeps no scroll
// position of its own: the rangers' values are the first row and the first column.
#include "controls/list_box.h"
#include "controls/ranger.h"
#include "controls/static.h"
#include "core/base/rect.h"
#include "media/pixels/blitter.h"
#include "media/resources/image.h"
#include "ui/ui.h"
#include "ui/window.h"

#include <algorithm>
#include <utility>

// ---- sizes ------------------------------------------------------------------------------------------------------

void ozu_ListBox::RecalcMetrics()
{
    // MeasureRow only ever raises these values, so they must start from zero to become smaller.
    m_cellWidth = 0;
    m_rowHeight = 0;
    m_columnCount = static_cast<i32>(m_header->GetChildCount());
    for (const ozu_Region* row : m_items->GetChildren())
        MeasureRow(*row);
    MeasureView();
}

void ozu_ListBox::MeasureRow(const ozu_Region& row)
{
    const auto measure = [this](const ozu_Region& cell) {
        m_cellWidth = std::max(m_cellWidth, cell.GetWidth());
        m_rowHeight = std::max(m_rowHeight, cell.GetHeight());
    };
    measure(row);
    for (const ozu_Region* cell : row.GetChildren())
        measure(*cell);
    // The row itself is the first column: one with 2 cells makes 3 columns. The header's count is
    // the least.
    m_columnCount = std::max(m_columnCount, static_cast<i32>(row.GetChildCount()) + 1);
}

void ozu_ListBox::MeasureView()
{
    m_rowCount = static_cast<i32>(m_items->GetChildCount());
    m_visibleColumns = m_cellWidth != 0 ? m_width / m_cellWidth : 0;
    // Rounded down, so a row that fits only in part is not on view: height 105 and rows of 20 give
    // 5. Before anything is measured the result is 0.
    m_visibleRows = m_rowHeight != 0 ? m_height / m_rowHeight : 0;
}

// Filling a list must not measure all its rows again with each new one. The one before may have got its cells only
// after it was added.
void ozu_ListBox::MeasureLastRows()
{
    auto position = m_items->GetChildren().GetTailPosition();
    for (i32 left = 2; left != 0 && position != nullptr; --left)
        MeasureRow(*m_items->GetChildren().GetPrev(position));
    MeasureView();
}

void ozu_ListBox::OnRowsChanged(bool appended)
{
    if (m_clearing)
        return;
    // Appending can only enlarge the measures, so the last rows suffice. Any other change may have
    // taken away the largest row, and everything is measured again.
    if (appended)
        MeasureLastRows();
    else
        RecalcMetrics();
    Arrange();
    OnHeaderClick(m_sortColumn, m_sortDirection);
}

// ---- columns ----------------------------------------------------------------------------------------------------

i32 ozu_ListBox::GetColumnWidth(i32 column) const
{
    const auto index = static_cast<std::size_t>(column);
    // A negative column turns into a huge index through the cast and gets the general width, as
    // does one beyond the switches.
    return index < m_columnWidths.size() ? m_columnWidths[index] : m_cellWidth;
}

// Counts whole columns from first on: widths 100, 60 and 80 in a list 170 wide give 2 from column
// 0, since 160 fits and 240 does not. When not even the first fits, the count by the general width
// is returned, which can be 0.
i32 ozu_ListBox::GetVisibleColumns(i32 first) const
{
    i32 count = 0;
    for (i32 width = 0; first + count < m_columnCount; ++count) {
        width += GetColumnWidth(first + count);
        if (width > m_width)
            break;
    }
    return count != 0 ? count : m_visibleColumns;
}

// Scrolled this far, the last column is on view.
i32 ozu_ListBox::GetMaxFirstColumn() const
{
    // Adds up from the last column backwards. With widths 100, 60 and 80 in 170, 80 + 60 fits and
    // another 100 does not, so the result is 1. The last column is kept even if it is too wide
    // alone; without columns the result is 0.
    i32 first = std::max(m_columnCount, 1) - 1;
    for (i32 width = GetColumnWidth(first); first > 0; --first) {
        width += GetColumnWidth(first - 1);
        if (width > m_width)
            break;
    }
    return first;
}

// ---- places -----------------------------------------------------------------------------------------------------

i32 ozu_ListBox::GetFirstRow() const
{
    return m_rangerY->GetValue().y;
}

void ozu_ListBox::Resize(i32 width, i32 height)
{
    ozu_Control::Resize(width, height);
    m_items->Resize(width, height);
    Arrange();
}

void ozu_ListBox::ShowTree()
{
    Show();
    // ShowTree on m_items would also show rows that are scrolled out, and ArrangeRows hides only
    // those that were on view before.
    for (ozu_Region* child : m_children)
        child == m_items.get() ? child->Show() : child->ShowTree();
    Arrange(); // shows the rows on view, and hides a scroll bar that is not needed
}

// The vertical ranger begins beside the header, so that comes first; and it comes again, because a list that has become
// smaller may have scrolled. The rangers report every call: one arrangement answers them all.
void ozu_ListBox::Arrange()
{
    ArrangeHeader();
    m_updatingRangers = true;
    UpdateRangers();
    m_updatingRangers = false;
    ArrangeHeader();
    ArrangeRows();
}

void ozu_ListBox::ArrangeHeader()
{
    // The header lies above the list: with no offset and a height of 20 it goes to y -20.
    m_header->Move(m_headerOffset.x, m_headerOffset.y - m_header->GetHeight());
    // A hidden list is arranged too; places and sizes are set, but nothing may be shown.
    if (!m_hidden)
        m_header->Show();

    const i32 first = m_rangerX->GetValue().x;
    const i32 end = first + GetVisibleColumns(first);
    i32 column = 0;
    i32 x = 0;
    for (ozu_Region* columnSwitch : m_header->GetChildren()) {
        const i32 width = GetColumnWidth(column);
        if (column < first || column >= end) {
            columnSwitch->HideTree();
        } else {
            if (!m_hidden)
                columnSwitch->ShowTree();
            // Switches of different heights share the lower edge: one of 20 in a header of 24 goes
            // to y 4. x advances only for columns on view, so the first of them begins at 0.
            columnSwitch->Move(x, m_header->GetHeight() - columnSwitch->GetHeight());
            columnSwitch->Resize(width, columnSwitch->GetHeight());
            x += width;
        }
        ++column;
    }
}

void ozu_ListBox::ArrangeRows()
{
    std::vector<ozu_Region*> onView;
    const i32 first = GetFirstRow();
    auto position = GetRowPosition(first);
    for (i32 left = m_visibleRows; left > 0 && position != nullptr; --left)
        onView.push_back(m_items->GetChildren().GetNext(position));

    if (onView != m_rowsOnView) {
        for (ozu_Region* row : m_rowsOnView) {
            // The row may have been deleted, or may have moved to another list since; there it
            // must not be hidden from here. IsLive comes first because GetParent needs a living
            // row.
            if (IsLive(row) && row->GetParent() == m_items.get() && std::ranges::find(onView, row) == onView.end())
                row->HideTree();
        }
        m_rowsOnView = std::move(onView);
    }
    i32 y = 0;
    for (ozu_Region* row : m_rowsOnView) {
        row->Move(0, y);
        ArrangeCells(*row);
        // The step is the height of the largest row or cell, whatever this row's own height is.
        // GetRowAt and MarkSelection count on the same step.
        y += m_rowHeight;
    }
    SetDirty(dirty::k_Redraw);
}

void ozu_ListBox::ArrangeCells(ozu_Region& row)
{
    const i32 first = m_rangerX->GetValue().x;
    const i32 end = first + GetVisibleColumns(first);
    if (!m_columnWidths.empty())
        row.Resize(GetColumnWidth(0), row.GetHeight());
    // Scrolled sideways, the row itself is hidden; its cells still show.
    if (first > 0)
        row.Hide();
    else if (!m_hidden)
        row.Show();

    // The row itself takes up the first column while that is on view. With widths 100, 60 and 80,
    // cell 1 lies at 100; scrolled to column 1 it lies at 0 and cell 2 at 60.
    i32 x = first > 0 ? 0 : GetColumnWidth(0);
    i32 column = 1;
    for (ozu_Region* cell : row.GetChildren()) {
        if (column < first || column >= end) {
            cell->HideTree();
        } else {
            if (!m_hidden)
                cell->ShowTree();
            cell->Move(x, 0);
            // Only columns with a switch impose their width; other cells keep their own.
            if (column < static_cast<i32>(m_columnWidths.size()))
                cell->Resize(GetColumnWidth(column), cell->GetHeight());
            x += GetColumnWidth(column);
        }
        ++column;
    }
}

// ---- scroll bars ------------------------------------------------------------------------------------------------

void ozu_ListBox::UpdateRangers()
{
    // At least 1, so that a page step moves on even when no column fits whole.
    const i32 columns = std::max(GetVisibleColumns(m_rangerX->GetValue().x), 1);
    const i32 lastColumn = GetMaxFirstColumn();
    i32 button = m_rangerX->GetButtonSize();
    // Leaves room for a button at each end: width 200 and buttons of 10 give a bar of 180 that
    // begins at 10, before the offset.
    m_rangerX->Resize(m_width - 2 * button, m_rangerThickness);
    m_rangerX->Move(button + m_rangerXOffset.x, m_height + m_rangerXOffset.y);
    m_rangerX->SetMaxValue(lastColumn, 0);
    m_rangerX->SetIncValue(1, 0);
    m_rangerX->SetPageValue(columns, 0);
    ShowRanger(*m_rangerX, lastColumn != 0 && !m_hidden);

    // The highest first row that still fills the view: 12 rows with 5 visible give 7. While no row
    // counts as visible there is nothing to scroll.
    const i32 lastRow = m_visibleRows != 0 ? std::max(m_rowCount - m_visibleRows, 0) : 0;
    const i32 header = m_header->IsHidden() ? 0 : m_header->GetHeight();
    button = m_rangerY->GetButtonSize();
    m_rangerY->Resize(m_rangerThickness, std::max(m_height - 2 * button + header, 0) - header);
    m_rangerY->Move(m_width + m_rangerYOffset.x, button + m_rangerYOffset.y);
    m_rangerY->SetMaxValue(0, lastRow);
    m_rangerY->SetIncValue(0, 1);
    m_rangerY->SetPageValue(0, std::max(m_visibleRows, 1));
    ShowRanger(*m_rangerY, m_alwaysRanger || (lastRow != 0 && !m_hidden));
}

void ozu_ListBox::ShowRanger(ozu_Ranger& ranger, bool on)
{
    // Equal to on means that the state has to change. Without this test, each arrangement would
    // make the parent redraw.
    if (ranger.IsHidden() != on)
        return;
    if (on) {
        ranger.ShowTree();
        return;
    }
    ranger.HideTree();
    // It lies outside the list.
    if (m_parent != nullptr)
        m_parent->SetDirty(dirty::k_Redraw);
}

// ---- drawing ----------------------------------------------------------------------------------------------------

RECT ozu_ListBox::GetPictureRect() const
{
    // The picture grows only to the left and up: a list at 100, 50 with an offset of 4, 2 has it
    // begin at 96, 48, while the right and lower edges stay.
    return { m_x - m_itemOffset.x, m_y - m_itemOffset.y, m_x + m_width, m_y + m_height };
}

// A selected row lies on the select image, or has a frame around it when there is none.

void ozu_ListBox::Draw(const PaintRequest& paint)
{
    ozu_Control::Draw(paint);
    // Exactly one of Draw and DrawOver marks the rows, depending on whether there is a select
    // image.
    if (m_selectImage != nullptr && paint.HasPictures())
        MarkSelection(paint);
}

void ozu_ListBox::DrawTree(const PaintRequest& paint)
{
    if (!m_hidden)
        ozu_Control::DrawTree(paint);
}

void ozu_ListBox::DrawOver(const PaintRequest& paint)
{
    if (m_selectImage == nullptr && paint.HasTexts())
        MarkSelection(paint);
}

void ozu_ListBox::MarkSelection(const PaintRequest& paint)
{
    ozu_Surface* surface = paint.surface != nullptr ? paint.surface : GetWindowSurface();
    if (m_hidden || !m_marksSelection || surface == nullptr)
        return;

    RECT list = ozu_Rect::Offset(GetRect(), paint.dx, paint.dy);
    ToWindowRect(&list);
    const i32 first = GetFirstRow();
    // A view that is not full ends at the last row. Entries of m_pending outside the view are
    // skipped, since their marks would lie beside the list.
    const i32 end = std::min(first + m_visibleRows, m_rowCount);
    for (const i32 row : m_pending) {
        if (row < first || row >= end)
            continue;
        // Row 5 with row 3 topmost, rows of 20 and the list at 50 gives 50 + 2 * 20 = 90.
        const i32 top = list.top + (row - first) * m_rowHeight;
        const RECT mark { list.left, top, list.right, top + m_rowHeight };
        ozu_Blitter& blitter = *g_pUI->GetBlitter();
        if (m_selectImage == nullptr) {
            blitter.Bevel(surface, &mark, &mark, 2, 0, 0, blt::k_Sunken);
            continue;
        }
        ozu_Surface* picture = m_selectImage->GetSurface();
        const RECT whole { 0, 0, static_cast<i32>(picture->GetWidth()), static_cast<i32>(picture->GetHeight()) };
        const u32 flags = m_selectImage->GetAlphaSurface() != nullptr ? blt::k_Alpha : blt::k_Copy;
        // The image is drawn whole and in its own size from the row's upper left corner; it is not
        // fitted to the row.
        blitter.Blt(surface, mark.left, mark.top, picture, &whole, flags);
    }
}
