/*
 * Writes the rows that describe the shell's windows and finds a row by its window number. The
 * Build functions fill in the controls, parents, layer and treatment for one kind of window and
 * return the row by value; Treated, FilledBy and WhenShown each change a copy, so calls can be
 * chained. The catalogues' rows are gathered once into a table of pointers, from which
 * FindWindowRow answers.
 */
#include "shell/screens/window_catalogue.h"

#include "controls/ranger.h"
#include "controls/static.h"
#include "controls/step_switch.h"
#include "controls/switch_group.h"
#include "shell/controls/color_text_button.h"
#include "shell/controls/drag_button.h"
#include "shell/controls/page_window.h"
#include "shell/controls/pick_ranger.h"
#include "shell/controls/popup_list.h"
#include "shell/controls/shell_list_box.h"
#include "shell/controls/text_bg_static.h"

#include <array>

// The table is filled on the first call and keeps pointers, so the rows behind the spans must stay
// in place for the rest of the run.
const WindowRow* FindWindowRow(i32 window)
{
    static const auto k_Rows = [] {
        std::array<const WindowRow*, window_id::k_Count> rows {};
        for (const auto get : k_Catalogues) {
            // The window number is an unchecked index here and must lie between 0 and k_Count - 1.
            // If two rows share a number, the one from the later catalogue wins.
            for (const WindowRow& row : get())
                rows[row.window] = &row;
        }
        return rows;
    }();
    return window >= 0 && window < window_id::k_Count ? k_Rows[window] : nullptr;
}

ozu_Window* NewPageWindow(i32* result, const char* block, u32 depth, u32 layer, ShellApp&)
{
    return Make<ShellPageWindow>(result, ozu_UniqueId(), block, depth, layer);
}

ozu_Window* NewPopupWindow(i32* result, const char* block, u32 depth, u32 layer, ShellApp&)
{
    return Make<ShellPopupWindow>(result, ozu_UniqueId(), block, depth, layer);
}

WindowRow WindowRow::Treated(u32 flags) const
{
    WindowRow row = *this;
    // Flags are added to those already set: a row from BuildDialogOk has k_Modal (1), and k_Title
    // (4) makes it 5.
    row.treatment |= flags;
    return row;
}

WindowRow WindowRow::FilledBy(WindowHook hook) const
{
    WindowRow row = *this;
    row.fill = hook;
    return row;
}

WindowRow WindowRow::WhenShown(WindowHook hook) const
{
    WindowRow row = *this;
    row.shown = hook;
    return row;
}

// ---- kinds of windows -----------------------------------------------------------------------------------------------

WindowRow BuildWindowControl(i32 window, i32 button, ActionRow action)
{
    return { window, { { button, New<ColorTextButton>, ControlRow::k_InWindow, action } } };
}

WindowRow BuildWindowDragButton(i32 window, i32 button, ActionRow action)
{
    return { window, { { button, New<DragButton>, ControlRow::k_InWindow, action } } };
}

WindowRow BuildWindowStatic(i32 window, i32 picture, u32 layer)
{
    return { window, { { picture, New<ozu_Static> } }, layer };
}

WindowRow BuildWindowListBox(i32 window, i32 list, ActionRow action)
{
    return { window, { { list, New<ShellListBox>, ControlRow::k_InWindow, action } } };
}

WindowRow BuildWindowPopupList(i32 window, i32 list, ActionRow action)
{
    return { window, { { list, New<PopupList>, ControlRow::k_InWindow, action } }, layer::k_Dialog,
        treatment::k_CloseOnOutsideClick, NewPopupWindow };
}

static void AddLabels(WindowRow* row, i32 first, i32 last, i32 parent)
{
    // Both ends count: 11 to 13 gives three labels, and a last below first gives none.
    for (i32 label = first; label <= last; ++label)
        row->controls.push_back({ label, New<TextBgStatic>, parent });
}

WindowRow BuildWindowRanger(i32 window, i32 ranger, i32 firstLabel, i32 lastLabel, ActionRow action)
{
    WindowRow row { window, { { ranger, New<PickRanger>, ControlRow::k_InWindow, action } } };
    AddLabels(&row, firstLabel, lastLabel, ControlRow::k_InWindow);
    return row;
}

WindowRow BuildWindowTexts(i32 window, i32 firstLabel, i32 lastLabel, i32 background)
{
    WindowRow row { window, {} };
    // The background goes in before the labels, since a parent has to stand before its children in
    // the row.
    if (background != ControlRow::k_InWindow)
        row.controls.push_back({ background, New<ozu_Static> });
    AddLabels(&row, firstLabel, lastLabel, background);
    return row;
}

WindowRow BuildWindowSwitchGroup(i32 window, i32 group, i32 firstSwitch, i32 lastSwitch, ActionRow action)
{
    WindowRow row { window, { { group, New<ozu_SwitchGroup> } } };
    // The action hangs on each switch, while the group itself gets none.
    for (i32 each = firstSwitch; each <= lastSwitch; ++each)
        row.controls.push_back({ each, New<ozu_StepSwitch>, group, action });
    return row;
}

WindowRow BuildDialogYesNo(i32 window, i32 pane, i32 message, i32 yes, ActionRow onYes, i32 no, ActionRow onNo)
{
    // Pane, message, layer and k_Modal come from the one-button dialog, so a change there reaches
    // this one too.
    WindowRow row = BuildDialogOk(window, pane, message, yes, onYes);
    row.controls.push_back({ no, New<ColorTextButton>, pane, onNo });
    return row;
}

WindowRow BuildDialogOk(i32 window, i32 pane, i32 message, i32 ok, ActionRow action)
{
    return { window,
        { { pane, New<ozu_Static> }, { message, New<ozu_Static>, pane }, { ok, New<ColorTextButton>, pane, action } },
        layer::k_Dialog, treatment::k_Modal };
}
