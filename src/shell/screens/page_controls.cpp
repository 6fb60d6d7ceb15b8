/*
 * Reads and writes the controls of pages by their numbers. A helper asks the window registry for
 * the control, some of them for a certain type of it, and goes on only when the answer is not
 * null, so pages can call without looking first. No writer reports whether it found its control.
 * FindRow and ShowSelectedRow take a list that the caller has already looked up.
 */
#include "shell/screens/page_controls.h"

#include "controls/list_box.h"
#include "controls/ranger.h"
#include "controls/switch.h"
#include "controls/text_box.h"
#include "core/base/text.h"
#include "shell/shell_app.h"
#include "ui/window.h"

void ShowText(ShellApp& app, i32 control, const std::string& text)
{
    if (ozu_Control* label = app.GetWindows().GetControl(control))
        label->SetText(text.c_str());
}

void ShowOwnText(ShellApp& app, i32 control, i32 text)
{
    ShowText(app, control, app.GetData().GetString(text));
}

void ShowNumber(ShellApp& app, i32 control, i32 number)
{
    ShowText(app, control, std::to_string(number));
}

void ShowNumber(ShellApp& app, i32 control, i32 text, i32 number)
{
    // Nothing is put between the two, so a space before the number has to be part of the stored
    // text.
    ShowText(app, control, app.GetData().GetString(text) + std::to_string(number));
}

void ShowFromTop(ShellApp& app, i32 textBox, const std::string& text)
{
    auto* box = dynamic_cast<ozu_TextBox*>(app.GetWindows().GetControl(textBox));
    if (box == nullptr)
        return;
    box->SetText(text.c_str());
    ozu_Ranger& ranger = box->GetVerticalRanger();
    // Only the height goes back to its minimum, a shift to the side is kept. It follows SetText,
    // so that the new text is the one shown from its top.
    ranger.SetValue(ranger.GetValue().x, ranger.GetMinValue().y);
}

void ShowPicture(ShellApp& app, i32 control, const std::string& picture)
{
    ozu_Control* frame = app.GetWindows().GetControl(control);
    if (frame == nullptr || picture.empty())
        return;
    frame->SetImage(picture.c_str(), 0, ImageState::Normal); // the old one stays where there is none
    frame->SetDirty(dirty::k_Redraw);
}

// A missing control and an empty one give the same answer.
std::string ReadText(ShellApp& app, i32 control)
{
    const ozu_Control* label = app.GetWindows().GetControl(control);
    return label != nullptr ? label->GetText() : "";
}

i32 FindRow(const ozu_ListBox& list, std::string_view text)
{
    for (i32 row = 0; row < list.GetRowCount(); ++row) {
        if (EqualsNoCase(list.GetItem(row)->GetText(), text))
            return row;
    }
    return -1;
}

std::string ReadSelectedRow(ShellApp& app, i32 list)
{
    const auto* box = app.GetWindows().GetControl<ozu_ListBox>(list);
    const ozu_Control* row = box != nullptr ? box->GetSelectedItem() : nullptr;
    return row != nullptr ? row->GetText() : "";
}

void ShowSelectedRow(const ozu_ListBox& list)
{
    const i32 row = list.GetSelectedIndex();
    // The row behind the last visible one is already out: with first row 4 and 10 visible rows, 4
    // to 13 are on view.
    const bool isOnView = row >= list.GetFirstRow() && row < list.GetFirstRow() + list.GetVisibleRows();
    ozu_Ranger& ranger = list.GetVerticalRanger();
    // The row's share of the way down, multiplied before the division so that whole numbers do not
    // lose it: row 9 of 20 with a maximum of 100 gives 10 * 100 / 20 = 50, and the last row gives
    // the maximum. Without a selection the row is -1 and the result 0, the top. An empty list is
    // kept out because its row count is the divisor.
    if (!isOnView && list.GetRowCount() > 0) // else it stays under the pointer that has chosen it
        ranger.SetValue(0, (row + 1) * ranger.GetMaxValue().y / list.GetRowCount());
}

void RequireSelection(ShellApp& app, i32 list, bool required)
{
    if (auto* box = app.GetWindows().GetControl<ozu_ListBox>(list))
        box->SetSelectionRequired(required);
}

void TakeFocus(ShellApp& app, i32 control)
{
    if (ozu_Control* region = app.GetWindows().GetControl(control))
        region->TakeFocus();
}

void TurnSwitch(ShellApp& app, i32 control, bool on)
{
    // A control of another type is passed over like a missing one.
    if (auto* lamp = dynamic_cast<ozu_Switch*>(app.GetWindows().GetControl(control)))
        lamp->SetState(on ? 1 : 0);
}

void EnableControl(ShellApp& app, i32 control, bool on)
{
    if (ozu_Control* region = app.GetWindows().GetControl(control))
        region->Enable(on, true);
}

void EnableWindow(ShellApp& app, i32 window, bool on)
{
    if (ozu_Window* region = app.GetWindows().GetWindow(window))
        region->Enable(on, true);
}

void SetShown(ShellApp& app, i32 control, bool shown)
{
    if (ozu_Control* region = app.GetWindows().GetControl(control))
        region->SetTreeShown(shown);
}
