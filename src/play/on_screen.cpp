/*
 * Finds controls in the tree of regions the way a script names them, and tells what they show and
 * where they are. FindTarget starts from a layout name and goes on to GetRow for a numbered row or
 * to FindText for a text. Drop-downs, list boxes and popup lists are told apart by dynamic_cast,
 * so that callers can treat the three alike.
 */
#include "play/on_screen.h"

#include "controls/drop_down.h"
#include "controls/list_box.h"
#include "controls/static.h"
#include "core/base/text.h"
#include "core/layout/layout.h"
#include "shell/controls/list_items.h"
#include "shell/controls/popup_list.h"
#include "ui/registry.h"
#include "ui/ui.h"

// The words "Games", "row", "3" become "Games row 3".
std::string Describe(Target target)
{
    std::string words;
    for (const std::string& word : target)
        words += (words.empty() ? "" : " ") + word;
    return words;
}

std::string GetName(const ozu_Region& region)
{
    const char* name = ozu_Ldl::GetName(&region);
    // The name is looked up again because another region may be the one found by it; a script that
    // used it would then reach the wrong control.
    return name != nullptr && ozu_Ldl::GetRegion(name) == &region ? name : "";
}

bool IsInLayout(const std::string& name)
{
    // The layout block counts even while no region has been made from it, so a name can be right
    // though its control is not there now.
    return LdlBlockExists(name.c_str()) || ozu_Ldl::GetRegion(name.c_str()) != nullptr;
}

bool IsOnScreen(const ozu_Region* region)
{
    // Climbs until it meets the root, a hidden region or the end. Only the root means yes: a
    // region that is shown itself is still off the screen if a parent is hidden or if it hangs in
    // no tree.
    while (region != nullptr && region != g_pUI && !region->IsHidden())
        region = region->GetParent();
    return region != nullptr && region == g_pUI;
}

plat::Point GetMiddle(const ozu_Region& region)
{
    plat::Point middle { region.GetWidth() / 2, region.GetHeight() / 2 };
    // Positions are relative to the parent, so they are added up to the top. A region of 100 by 21
    // at (20, 30), in a parent at (200, 100), has its middle at (270, 140).
    for (const ozu_Region* each = &region; each != nullptr; each = each->GetParent()) {
        middle.x += each->GetX();
        middle.y += each->GetY();
    }
    return middle;
}

// ---- lists ----------------------------------------------------------------------------------------------------------

ozu_ListBox* GetListBox(ozu_Region* region)
{
    if (const auto* dropDown = dynamic_cast<const ozu_DropDown*>(region))
        return &dropDown->GetListBox();
    return dynamic_cast<ozu_ListBox*>(region);
}

i32 CountRows(ozu_Region* region)
{
    if (const ozu_ListBox* list = GetListBox(region))
        return list->GetRowCount();
    const auto* popup = dynamic_cast<const PopupList*>(region);
    return popup != nullptr ? popup->GetItemCount() : -1;
}

i32 GetRowOf(const ozu_ListBox& list, const ozu_Region& region)
{
    for (i32 row = 0; row < list.GetRowCount(); ++row) {
        const ozu_Control* item = list.GetItem(row);
        // A row is often made of several controls; whatever lies inside it counts as the row.
        if (item == &region || item->ContainsRegion(&region))
            return row;
    }
    return -1;
}

static ozu_Region* GetRow(ozu_Region* region, i32 row)
{
    // Also turns away what is no list: its count is -1, so even row 0 is too high. The static_cast
    // below relies on that.
    if (row < 0 || row >= CountRows(region))
        return nullptr;
    if (const ozu_ListBox* list = GetListBox(region))
        return list->GetItem(row);
    return static_cast<const PopupList*>(region)->GetItemAt(row);
}

// ---- texts ----------------------------------------------------------------------------------------------------------

std::string GetShownText(ozu_Region* region)
{
    // A drop-down is replaced by the row it shows at present, and the text is read from that.
    if (const auto* dropDown = dynamic_cast<const ozu_DropDown*>(region))
        region = dropDown->GetListBox().GetItem(dropDown->GetShownIndex());
    const auto* control = dynamic_cast<const ozu_Control*>(region);
    const char* text = control != nullptr ? control->GetText() : nullptr;
    return text != nullptr ? text : "";
}

// Goes depth first and looks at a region before its children, so the outermost match wins. Hidden
// regions are passed over as results when onScreen is set, but not left out of the search.
static ozu_Region* FindText(ozu_Region& region, std::string_view text, bool onScreen)
{
    if (GetShownText(&region) == text && (!onScreen || IsOnScreen(&region)))
        return &region;
    for (ozu_Region* child : region.GetChildren()) {
        if (ozu_Region* found = FindText(*child, text, onScreen))
            return found;
    }
    return nullptr;
}

// Needs at least one word. Rows count from 1 in a script and from 0 in the lists: "row 1" asks for
// index 0, and "row 0" becomes -1 and finds nothing.
ozu_Region* FindTarget(Target target)
{
    ozu_Region* region = ozu_Ldl::GetRegion(target[0].c_str());
    if (region == nullptr || target.size() == 1)
        return region;
    if (target.size() == 3 && target[1] == "row")
        return GetRow(region, ParseInt(target[2]) - 1);
    if (target.size() != 2)
        return nullptr;
    // What can be seen goes first; otherwise a row that has scrolled away could win over a visible
    // one with the same text.
    if (ozu_Region* found = FindText(*region, target[1], true))
        return found;
    const ozu_ListBox* list = GetListBox(region);
    return list != nullptr ? FindText(list->GetItemContainer(), target[1], false) : nullptr;
}
