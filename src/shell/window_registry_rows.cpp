// Rows of the lists in the registry's windows.
#include "controls/drop_down.h"
#include "controls/static.h"
#include "shell/controls/list_items.h"
#include "shell/controls/popup_list.h"
#include "shell/controls/shell_list_box.h"
#include "shell/window_registry.h"

#include <string_view>
#include <vector>

// item is an index into g_ListItemNames and is not checked here, so it must be valid. Null comes
// back after the failure is logged; the callers turn that into k_Failed.
TextListItem* WindowRegistry::MakeListItem(i32 item, const char* text, const char* image)
{
    i32 result = result::k_Ok;
    auto* row = MakeRow<TextListItem>(&result, g_ListItemNames[item], text);
    if (row == nullptr)
        LogMissing(g_ListItemNames[item], result);
    else if (image != nullptr)
        row->SetImage(image, 0, ImageState::Normal);
    return row;
}

// The row must be out of its list before this runs. The loop asks for child 0 again each time and
// relies on a deleted cell leaving its parent.
static void DeleteRow(ozu_Region* row)
{
    while (ozu_Region* cell = row->GetChildAt(0))
        delete cell;
    delete row;
}

static void DeleteRows(ozu_ListBox& list)
{
    // The pointers are copied first, because after Clear the container no longer leads to the rows
    // that still have to be deleted.
    std::vector<ozu_Region*> rows;
    for (ozu_Region* row : list.GetItemContainer().GetChildren())
        rows.push_back(row);
    list.Clear(false);
    for (ozu_Region* row : rows)
        DeleteRow(row);
}

static void DeleteRows(PopupList& list)
{
    // Taking item 0 until none is left needs no index that shifts. The row leaves the list before
    // it is deleted, as its id is read from the living row.
    while (ListItemBase* row = list.GetItemAt(0)) {
        list.RemoveItem(row->GetId());
        DeleteRow(row);
    }
}

// A drop-down's rows belong to its inner list box, so that one is emptied. Null or a control of
// another kind matches no cast and is left alone.
void WindowRegistry::DeleteRowsOf(ozu_Control* control)
{
    if (auto* box = dynamic_cast<ShellListBox*>(control))
        DeleteRows(*box);
    else if (auto* popup = dynamic_cast<PopupList*>(control))
        DeleteRows(*popup);
    else if (auto* dropDown = dynamic_cast<ozu_DropDown*>(control))
        DeleteRows(dropDown->GetListBox());
}

// ---- lists ----------------------------------------------------------------------------------------------------------

i32 WindowRegistry::AddListItem(i32* row, i32 list, i32 item, const char* text, const char* image, bool asCell)
{
    auto* box = GetControl<ozu_ListBox>(list);
    if (box == nullptr || !IsReady())
        return result::k_Failed;
    TextListItem* made = MakeListItem(item, text, image);
    if (made == nullptr)
        return result::k_Failed;

    // With asCell, *row comes in as the id of the line to extend and goes out as the id of the new
    // cell. If no such line is found, the item becomes a row of its own.
    ozu_Region* line = asCell && row != nullptr ? box->GetItemContainer().FindChild(*row) : nullptr;
    if (line != nullptr)
        line->AddChild(made);
    else
        box->AddItem(made);
    if (row != nullptr)
        *row = made->GetId();
    return result::k_Ok;
}

void WindowRegistry::AddListItem(i32 list, i32 item, const std::string& text)
{
    AddListItem(nullptr, list, item, text.c_str(), nullptr, false);
}

void WindowRegistry::RemoveListItem(i32 list, const char* text)
{
    auto* box = GetControl<ozu_ListBox>(list);
    if (box == nullptr || text == nullptr)
        return;
    // The search runs from the bottom, so of several rows with this text the last one goes. With
    // rows A, B, A, removing A deletes index 2 and then selects index 1, B.
    for (i32 i = box->GetRowCount() - 1; i >= 0; --i) {
        ozu_Control* row = box->GetItem(i);
        if (std::string_view(row->GetText()) != text)
            continue;
        box->RemoveItem(row->GetId());
        DeleteRow(row);
        if (box->GetRowCount() > 0)
            box->SelectItem(box->GetRowCount() - 1);
        return;
    }
}

void WindowRegistry::ClearListItems(i32 list)
{
    if (auto* box = GetControl<ozu_ListBox>(list))
        DeleteRows(*box);
}

// ---- pop-up lists ---------------------------------------------------------------------------------------------------

i32 WindowRegistry::AddPopupItem(i32* row, i32 list, i32 item, const char* text, const char* image)
{
    // Unlike in AddListItem, row is purely an output here and is written only on success.
    auto* popup = GetControl<PopupList>(list);
    if (popup == nullptr || !IsReady())
        return result::k_Failed;
    TextListItem* made = MakeListItem(item, text, image);
    if (made == nullptr)
        return result::k_Failed;
    popup->AddItem(made);
    if (row != nullptr)
        *row = made->GetId();
    return result::k_Ok;
}

void WindowRegistry::AddPopupItem(i32 list, i32 item, const std::string& text)
{
    AddPopupItem(nullptr, list, item, text.c_str(), nullptr);
}

void WindowRegistry::ClearPopupItems(i32 list)
{
    if (auto* popup = GetControl<PopupList>(list))
        DeleteRows(*popup);
}
