// Rows of the shell's lists, built from the row templates of the layout. The list tells a row whether it is selected;
// picture group 1 shows it.
#pragma once

#include "ui/control.h"
#include "ui/registry.h"
#include "ui/ui.h"

#include <utility>

class ListItemBase : public ozu_Control
{
public:
    ListItemBase(i32* result, i32 id, const char* block);

    bool IsSelected() const { return m_bSelected; }
    bool SetSelected(bool selected) { return std::exchange(m_bSelected, selected); } // the list redraws

private:
    bool m_bSelected = false;
};

class TextListItem : public ListItemBase
{
public:
    using ListItemBase::ListItemBase;

    // A click belongs to the list.
    void OnLeftDownInside(const ozu_MouseEvent&) override { }
    void OnLeftUpInside(const ozu_MouseEvent&) override { }
    void OnRightDownInside(const ozu_MouseEvent&) override { }
    void OnRightUpInside(const ozu_MouseEvent&) override { }

protected:
    i32 GetImageGroup() const override { return IsSelected() ? 1 : 0; }
};

// Without a text it has that of its template. All rows of a list have the template's name: none can be found by it.
template <class Row> Row* MakeRow(i32* result, const char* block, const char* text)
{
    Row* row = Make<Row>(result, ozu_UniqueId(), block);
    if (row == nullptr)
        return nullptr;
    row->SetText(text);
    ozu_Ldl::Unregister(row);
    return row;
}
