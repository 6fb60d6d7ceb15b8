/*
 * Shows a row of a network list, or one further cell of it. The row item shows the first value
 * itself and its child items show the rest; SetRow deals the values out and Show turns each into a
 * picture or a text. The row item also keeps the NetListRow, whose key and cells serve for finding
 * and sorting.
 */
#include "multiplayer/lists/net_list_item.h"

#include "core/base/rect.h"
#include "ui/registry.h"

static constexpr i32 k_Margin = 2; // of what a cell shows

NetListItem::NetListItem(i32* result, i32 id, const char* block)
    : ListItemBase(result, id, block)
    , m_plainFont(GetTextStyle().fontName)
{
    constexpr i32 k_Width = 60, k_Height = 25;
    if (*result != result::k_Ok)
        return;
    ozu_Ldl::Unregister(this); // all rows have the same name
    Resize(k_Width, k_Height);
    SetTextRectInset(k_Margin, k_Margin);
    SetBltFlag(ImageBltFlag::ChromaKey);
}

NetListItem::~NetListItem()
{
    // Index 0 is asked for each time, as a deleted cell leaves the list of children.
    while (ozu_Region* cell = GetChildAt(0))
        delete cell;
}

void NetListItem::SetRow(NetListRow row)
{
    m_row = std::move(row);
    NetListItem* cell = this;
    for (std::size_t column = 0; column < m_row.cells.size() && cell != nullptr; ++column) {
        // The row shows column 0, then child 0 shows column 1, child 1 column 2 and so on. Values
        // without a child are not shown.
        cell->Show(m_row.cells[column], m_row.isBold);
        cell = static_cast<NetListItem*>(GetChildAt(static_cast<i32>(column)));
    }
}

void NetListItem::Show(const NetCell& value, bool isBold)
{
    if (const auto* mark = std::get_if<NetMark>(&value)) {
        // An unset mark passes null, because the cell may still have the picture of an earlier
        // value.
        SetImage(mark->isSet ? "true.bmp" : nullptr, 0, ImageState::Normal);
        SetDirty(dirty::k_Redraw);
        return;
    }
    const auto* number = std::get_if<i32>(&value);
    // The font is set every time, since an update can turn a bold row plain again.
    SetFontName(isBold ? "arialbd.ttf" : m_plainFont.c_str());
    SetText((number != nullptr ? std::to_string(*number) : std::get<std::string>(value)).c_str());
}

// A mark is not cut: it may be larger than its cell.
RECT NetListItem::GetPictureRect() const
{
    const i32 margin = GetImage(0, ImageState::Normal) != nullptr ? k_Margin : 0;
    return ozu_Rect::Offset(GetRect(), margin, margin);
}
