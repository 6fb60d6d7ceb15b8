// Bindings that the player keeps under names of his own, and sticks that he has unplugged.
#include "bindings/bindings_manager.h"
#include "controls/list_box.h"
#include "core/base/result.h"
#include "gamedata/game_files.h"
#include "shell/controls/shell_text_field.h"
#include "shell/navigation.h"
#include "shell/screens/bindings_page.h"
#include "shell/screens/page_controls.h"
#include "shell/shell_app.h"

using namespace control_id;

// In place of the page of the controls.
static void OpenSets(ShellApp& app, i32 window, i32 list)
{
    ChangePage(app, GetBackground(), { window_id::k_BindingsConfigWindow }, { window });
    app.GetWindows().RaiseWindowById(window);
    // The window may have been open before. Without clearing, the names would be added below those
    // of last time.
    app.GetWindows().ClearListItems(list);
    for (const std::string& name : GetBindings(app).ListSets())
        app.GetWindows().AddListItem(list, list_item_id::k_BindingsLoad, name);
}

// ---- load -----------------------------------------------------------------------------------------------------------

void Action_bindings_config_load(ShellApp& app)
{
    OpenSets(app, window_id::k_LoadWindow, k_LoadWindow_BkgndListbox);
    // Asked after the filling. With no sets there is no selected row, the name is empty and the
    // button is off.
    EnableControl(app, k_LoadWindow_BkgndLoad, !ReadSelectedRow(app, k_LoadWindow_BkgndListbox).empty());
}

void Action_load_window_listbox(ShellApp& app, const Use& use)
{
    if (use.event == ozu_ListBox::k_DoubleClicked)
        Action_load_window_load(app);
}

void Action_load_window_load(ShellApp& app)
{
    // Read while the window is still up. An empty name loads nothing and just leads back to the
    // page.
    const std::string name = ReadSelectedRow(app, k_LoadWindow_BkgndListbox);
    if (!name.empty())
        GetBindings(app).LoadBindings(name, BindingsFile::Set);
    Action_back(app);
    // The model may hold other bindings now, so the rows are made anew. The sticks are checked
    // last, because a set can name some that are not plugged in.
    RefillBindingsList(app);
    CheckBindingsJoysticks(app);
}

// ---- save -----------------------------------------------------------------------------------------------------------

static std::string GetSetName(ShellApp& app)
{
    // Without the field the name is empty, as if nothing had been typed.
    const auto* field = app.GetWindows().GetControl<ShellTextField>(k_SaveBindings_BkgndNameInput);
    return field != nullptr ? field->GetValue() : "";
}

void Action_bindings_config_save(ShellApp& app)
{
    // No set is chosen at first. Once one is, a click on it chooses it again.
    RequireSelection(app, k_SaveBindings_BkgndListbox, false);
    OpenSets(app, window_id::k_SaveBindings, k_SaveBindings_BkgndListbox);
    RequireSelection(app, k_SaveBindings_BkgndListbox, true);
    // Empties what was typed at an earlier opening, so a set is not written under that name by
    // mistake.
    ShowText(app, k_SaveBindings_BkgndNameInput, "");
    TakeFocus(app, k_SaveBindings_BkgndNameInput);
}

void Action_save_bindings_listbox(ShellApp& app, const Use& use)
{
    const std::string name = ReadSelectedRow(app, k_SaveBindings_BkgndListbox);
    if (name.empty())
        return;
    if (use.event == ozu_ListBox::k_Chosen) {
        ShowText(app, k_SaveBindings_BkgndNameInput, name);
        TakeFocus(app, k_SaveBindings_BkgndNameInput);
    } else if (use.event == ozu_ListBox::k_DoubleClicked) {
        // Saving takes the name from the text field, not from this row. A double click therefore
        // relies on the k_Chosen before it having copied the row's name there.
        Action_save_bindings_save(app);
    }
}

// A name that no file may have, or a disk that is full, leaves the window open.
static void SaveSet(ShellApp& app)
{
    if (GetBindings(app).SaveBindings(GetSetName(app), BindingsFile::Set) == result::k_Ok)
        Action_back(app);
    else
        TakeFocus(app, k_SaveBindings_BkgndNameInput);
}

void Action_save_bindings_save(ShellApp& app)
{
    const std::string path = GetBindings(app).GetPath(GetSetName(app), BindingsFile::Set);
    // The question is put for a plain file name that already exists. Any other name goes straight
    // to SaveSet, where the result of SaveBindings decides whether the window closes.
    if (IsPlainFileName(GetSetName(app)) && plat::Current().GetFiles().Exists(path))
        OpenShellWindow(app, window_id::k_DlgOverwriteBindings);
    else
        SaveSet(app);
}

void Action_dlg_overwrite_bindings_yes(ShellApp& app)
{
    // Closes the question first. SaveSet goes back once more on success, and that step must close
    // the save window, not the question.
    Action_back(app);
    SaveSet(app);
}

void Action_dlg_overwrite_bindings_no(ShellApp& app)
{
    // Returns to the save window with the typed name still in its field, ready to be changed.
    Action_back(app);
    TakeFocus(app, k_SaveBindings_BkgndNameInput);
}

// ---- sticks that are away -------------------------------------------------------------------------------------------

void CheckBindingsJoysticks(ShellApp& app)
{
    if (!GetBindings(app).FindMissingSticks().empty())
        OpenShellWindow(app, window_id::k_DlgBindingsReset);
}

void Action_dlg_bindings_reset_ok(ShellApp& app)
{
    // The missing sticks are looked up again here instead of being remembered from the check that
    // opened the window. The refill follows because rows may still show controls just taken away.
    GetBindings(app).UnbindSticks(GetBindings(app).FindMissingSticks());
    Action_back(app);
    RefillBindingsList(app);
}
