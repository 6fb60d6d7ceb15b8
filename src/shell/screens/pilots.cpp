/*
 * Keeps the visible list of pilots, the roster on disk and the keys in the bar in step. Entering
 * single player loads the pages, updates the list and opens either the list or, while the roster
 * is empty, the sheet for a new pilot. Choosing a row loads that pilot, the sheet adds one through
 * SignOn, and deleting takes the current one away. They share the roster's current pilot, which
 * changes to the list's rows can replace; UpdatePilotList therefore remembers him by name and
 * loads him again at the end.
 */
#include "shell/screens/pilots.h"

#include "controls/static.h"
#include "core/base/debug_log.h"
#include "core/base/text.h"
#include "gamedata/gear_database.h"
#include "gamedata/pilot_roster.h"
#include "kx3shell.h"
#include "shell/controls/list_items.h"
#include "shell/controls/popup_list.h"
#include "shell/controls/shell_list_box.h"
#include "shell/navigation.h"
#include "shell/screens/campaign.h"
#include "shell/screens/page_controls.h"
#include "shell/screens/page_loading.h"
#include "shell/shell_app.h"

#include <algorithm>

using namespace control_id;
namespace win = window_id;

// Gives null while the control does not exist. ChoosePilot runs from the list's own event and
// relies on it being there.
static ShellListBox* GetPilotList(ShellApp& app)
{
    return app.GetWindows().GetControl<ShellListBox>(k_CharacterListbox_LbName);
}

// Copies the names in row order, so an index into the result is also a row of the list. The copy
// lets UpdatePilotList remove rows while it walks through the names.
static std::vector<std::string> GetListedPilots(const ShellListBox& list)
{
    std::vector<std::string> names;
    for (const ozu_Region* row : list.GetItemContainer().GetChildren())
        names.emplace_back(static_cast<const ozu_Control*>(row)->GetText());
    return names;
}

// Returned by value, so the name outlives the record when the roster loads, adds or deletes a
// pilot. An empty string means that nobody is current.
static std::string GetCurrentPilot(const PilotRoster& roster)
{
    const PilotRecord* pilot = roster.GetCurrent();
    return pilot != nullptr ? pilot->name : std::string();
}

// Before anybody plays, the first pilot is proposed.
static void MarkCurrentPilot(ShellApp& app)
{
    ShellListBox* list = GetPilotList(app);
    if (list == nullptr)
        return;
    const std::string current = GetCurrentPilot(*app.GetData().GetRoster());
    const auto names = GetListedPilots(*list);
    // With the rows A, B, C and the current pilot C, row 2 is selected; with nobody current, row
    // 0. A current pilot who has no row leaves the selection as it is.
    const auto row = std::ranges::find(names, current);
    if (row != names.end() || current.empty())
        list->SelectItem(current.empty() ? 0 : static_cast<i32>(row - names.begin()));
}

// As they are now: other programs may have added and dismissed some, too.
static void UpdatePilotList(ShellApp& app)
{
    PilotRoster& roster = *app.GetData().GetRoster();
    const ShellListBox* list = GetPilotList(app);
    // Without the list the roster is not read anew either, so callers that depend on fresh names
    // need the pages loaded first.
    if (list == nullptr)
        return;
    // Remembered before Update and before the rows change, since both can replace the current
    // pilot.
    const std::string current = GetCurrentPilot(roster);
    roster.Update();
    const TxtTable pilots = roster.GetIndex(); // rows that come and go choose a pilot, which may change the roster's
    for (const std::string& name : GetListedPilots(*list)) {
        if (pilots.FindTxtEntry(name) == nullptr)
            app.GetWindows().RemoveListItem(k_CharacterListbox_LbName, name.c_str());
    }
    // Read again, because the loop above may have taken rows out. Names that are already listed
    // are skipped, so no pilot gets a second row.
    const auto listed = GetListedPilots(*list);
    for (const TxtEntry& pilot : pilots) {
        if (std::ranges::find(listed, pilot.key) == listed.end())
            app.GetWindows().AddListItem(k_CharacterListbox_LbName, list_item_id::k_CharacterListboxText, pilot.key);
    }
    // Puts back the pilot who was current on entry. The mark must follow, since MarkCurrentPilot
    // takes the name from the roster.
    roster.LoadPilot(nullptr, current);
    MarkCurrentPilot(app);
}

// ---- the sheet for a new pilot --------------------------------------------------------------------------------------

static void ShowFirstMachine(ShellApp& app, const ChassisEntry& machine)
{
    // The button's text is where the choice is kept: Action_low_register_pilot reads it back and
    // looks the machine up by that name.
    ShowText(app, k_CharacterInitchassisBtn_Btn, machine.name);
    ShowPicture(app, k_CharacterInitchassisImage_Static, machine.picture);
    ShowFromTop(app, k_CharacterInitchassisNotes_Tb, machine.notes);
}

static void ClearSheet(ShellApp& app)
{
    constexpr std::size_t k_Proposed = 2;
    const auto& machines = app.GetData().GetGearDatabase()->gearInventory.GetChassis();
    // The third machine of the inventory is proposed. With two or fewer, the button, picture and
    // notes keep what they showed before.
    if (machines.size() > k_Proposed)
        ShowFirstMachine(app, machines[k_Proposed]);
    ShowText(app, k_CharacterRegister_NameInput, "");
    TakeFocus(app, k_CharacterRegister_NameInput);
}

void Action_low_new_pilot(ShellApp& app)
{
    OpenPage(app, background::k_NewPilot,
        { win::k_BackCharacterScrn, win::k_CharacterRegister, win::k_CharacterInitchassisImage,
            win::k_CharacterInitchassisNotes, win::k_CharacterInitchassisBtn, win::k_LowRegisterPilot });
    ClearSheet(app);
}

void FillInitChassisList(ShellApp& app, i32)
{
    for (const ChassisEntry& machine : app.GetData().GetGearDatabase()->gearInventory.GetChassis()) {
        // The row's text is the machine's name, by which the pick finds the entry again.
        if (machine.availability == Availability::Single)
            app.GetWindows().AddPopupItem(
                k_CharacterInitchassisPopuplist_PlChassis, list_item_id::k_GearListboxText, machine.name);
    }
}

void Action_character_initchassis_btn(ShellApp& app)
{
    OpenPopup(app, win::k_CharacterInitchassisPopuplist);
    TakeFocus(app, k_CharacterRegister_NameInput); // whether a machine is picked or not
}

void Action_character_initchassis_popuplist(ShellApp& app, const Use& use)
{
    if (use.event != PopupList::k_Picked)
        return;
    ClosePopup(app);
    auto& list = static_cast<PopupList&>(*use.region);
    const ListItemBase* row = list.GetSelectedItem();
    const ChassisEntry* machine
        = row != nullptr ? app.GetData().GetGearDatabase()->gearInventory.FindChassis(row->GetText()) : nullptr;
    if (machine != nullptr)
        ShowFirstMachine(app, *machine);
    // The choice is dropped after the row has been used, so that the same machine can be picked
    // again next time.
    list.DeselectIndex(list.GetSelectedIndex());
    TakeFocus(app, k_CharacterRegister_NameInput);
}

// He becomes the current pilot. False: he could not be saved, and the one before him plays on.
static bool SignOn(PilotRoster& roster, const std::string& name, const std::string& machine)
{
    // Taken before AddNewPilot, because the new pilot replaces the current one and a failed save
    // has to lead back to the one before.
    const std::string before = GetCurrentPilot(roster);
    roster.AddNewPilot()->defaultChassis = machine;
    if (const i32 result = roster.SavePilot(name, false); result != PilotRoster::k_Ok) {
        DebugLog("The new pilot \"%s\" is not saved: result %d", name.c_str(), result);
        roster.LoadPilot(nullptr, before);
        return false;
    }
    roster.Save("CHINVTRY"); // when that fails, the end of the run tries again
    return true;
}

void Action_low_register_pilot(ShellApp& app)
{
    // One element is left for the terminating zero: an array of 32 characters would hold a name of
    // 31. Longer input is cut, not refused.
    constexpr std::size_t k_LongestName = sizeof(ShellBlock::pilotName) - 1; // the game tells his name afterwards
    PilotRoster& roster = *app.GetData().GetRoster();
    const std::string name = ReadText(app, k_CharacterRegister_NameInput).substr(0, k_LongestName);
    const ChassisEntry* machine
        = app.GetData().GetGearDatabase()->gearInventory.FindChassis(ReadText(app, k_CharacterInitchassisBtn_Btn));
    // Blanks are trimmed for this test alone; the name is stored as it was typed, up to the cut. A
    // button text that names no known machine is refused in the same way.
    if (TrimBlanks(name).empty() || machine == nullptr) {
        TakeFocus(app, k_CharacterRegister_NameInput);
        return;
    }
    // Held until the function returns, so updating the roster, looking for the name and saving
    // count as one step for other programs.
    const auto lock = plat::Current().GetFiles().Lock(); // nobody signs on in another program meanwhile
    // Must come before the search for the name, so that a pilot signed on by another program is
    // found.
    UpdatePilotList(app);
    if (roster.GetIndex().FindTxtEntry(name) != nullptr) {
        OpenShellWindow(app, win::k_DlgCharacterExists);
        return;
    }
    if (!SignOn(roster, name, machine->name)) {
        TakeFocus(app, k_CharacterRegister_NameInput);
        return;
    }

    // The second update gives the new pilot his row and marks him, as he is the current one now.
    UpdatePilotList(app);
    // Leaves the sheet. When the sheet was opened directly because the roster was empty, there is
    // no list behind it, and the single player entry opens it.
    Action_back(app);
    if (!IsOpen(win::k_CharacterListbox)) // he is the first one
        Action_splash_single_player(app);
}

void Action_dlg_character_exists_ok(ShellApp& app)
{
    Action_back(app);
    TakeFocus(app, k_CharacterRegister_NameInput);
}

// ---- the list -------------------------------------------------------------------------------------------------------

void ShowPilotKeys(ShellApp& app)
{
    const PilotRoster& roster = *app.GetData().GetRoster();
    const PilotRecord* pilot = roster.GetCurrent();
    const bool hasSaved = pilot != nullptr && !pilot->lastsave.empty();
    // Without a pilot, at most the new and delete keys are there. A pilot without a save gets the
    // new game key, and the load key just with missionCheat. One with a save gets load and
    // continue instead of new game.
    const std::pair<i32, bool> keys[] = {
        { win::k_LowNewPilot, true },
        { win::k_LowDeletePilot, roster.GetIndex().GetCount() > 0 },
        { win::k_LowLoadGame, hasSaved || (pilot != nullptr && app.GetConfig().missionCheat) },
        { win::k_LowNewGame, pilot != nullptr && !hasSaved },
        { win::k_LowContinue, hasSaved },
    };
    for (const auto& [window, isThere] : keys)
        (isThere ? RecordWindow : UnrecordWindow)(app, window);
    // hasSaved is tested first and implies a pilot, so the record is not touched when there is
    // none.
    EnableWindow(app, win::k_LowContinue, hasSaved && LeadsOn(app, pilot->lastsave));
}

void Action_splash_single_player(ShellApp& app)
{
    app.SetLoadingText(app.GetData().GetString(text_id::k_LoadingPilots));
    // The pages must be loaded before the list is updated: UpdatePilotList returns at once when
    // its control is missing.
    LoadCharacterPages(app);
    UpdatePilotList(app);
    RequireSelection(app, k_CharacterListbox_LbName, true);

    // Counted after the update, so pilots that another program added or dismissed are taken into
    // account.
    if (app.GetData().GetRoster()->GetIndex().GetCount() == 0) {
        Action_low_new_pilot(app);
        return;
    }
    OpenPage(
        app, background::k_Pilots, { win::k_BackCharacterScrn, win::k_CharacterListboxTitle, win::k_CharacterListbox });
    ShowPilotKeys(app);
}

// A pilot who cannot be read does not play: the mark goes back to the one who does.
static void ChoosePilot(ShellApp& app)
{
    PilotRoster& roster = *app.GetData().GetRoster();
    const ozu_Control* row = GetPilotList(app)->GetSelectedItem();
    if (row == nullptr)
        return;
    // Stays 0 unless LoadPilot reports something. A dismissed pilot makes the whole list new,
    // while other failures just move the mark back, provided somebody is current.
    i32 error = 0;
    roster.LoadPilot(&error, row->GetText());
    if (error == PilotRoster::k_NotListed) // another program has dismissed him
        UpdatePilotList(app);
    else if (error != PilotRoster::k_Ok && roster.GetCurrent() != nullptr)
        MarkCurrentPilot(app);
    // A row can also be chosen while another page is open, for example when UpdatePilotList runs
    // under the sheet. The keys of that page are then left alone.
    if (IsOpen(win::k_CharacterListbox))
        ShowPilotKeys(app);
}

// On a card that hangs before the lockers.
static void ShowPilotStats(ShellApp& app, const PilotStats& stats)
{
    // g_OpenPopupWindowId holds a single window, so an open popup is closed before the card takes
    // its place. Recording the card there lets the next ClosePopup find it.
    ClosePopup(app);
    app.GetWindows().ShowWindowById(win::k_CharacterStats);
    g_OpenPopupWindowId = win::k_CharacterStats;
    ShowNumber(app, k_CharacterStats_BgDiffVal, stats.difficulty);
    ShowNumber(app, k_CharacterStats_BgKillsVal, stats.kills);
    ShowNumber(app, k_CharacterStats_BgKilledVal, stats.killed);
    // The accuracy is a fraction: 0.256 is shown as "25.60 %".
    ShowText(app, k_CharacterStats_BgAccVal, FormatText("%3.2f %%", stats.accuracy * 100));
    ShowNumber(app, k_CharacterStats_BgSortiesVal, stats.sorties);
}

void Action_character_listbox(ShellApp& app, const Use& use)
{
    // Used in the right-click branch alone. ChoosePilot may replace the current pilot, so this
    // pointer must not be used after it.
    const PilotRecord* pilot = app.GetData().GetRoster()->GetCurrent();
    if (use.event == ShellListBox::k_Chosen)
        ChoosePilot(app);
    else if (use.event == ShellListBox::k_RightClicked && pilot != nullptr)
        ShowPilotStats(app, pilot->stats);
}

// ---- a pilot goes ---------------------------------------------------------------------------------------------------

void Action_low_delete_pilot(ShellApp& app)
{
    OpenShellWindow(app, win::k_DlgDeletePilot);
}

void Action_dlg_delete_pilot_yes(ShellApp& app)
{
    PilotRoster& roster = *app.GetData().GetRoster();
    // Copied first, because the record may be gone after DeletePilot and the message still needs
    // the name.
    const std::string name = GetCurrentPilot(roster);
    const i32 result = roster.DeletePilot();
    if (result == PilotRoster::k_Ok || result == PilotRoster::k_NotDeleted)
        UpdatePilotList(app); // the last of the others is next
    else
        DebugLog("The pilot \"%s\" is not deleted: result %d", name.c_str(), result);

    // The first step back closes the question. When nobody is left, a second one leaves the list,
    // and the single player entry then finds an empty roster and opens the sheet.
    Action_back(app);
    if (roster.GetIndex().GetCount() == 0) {
        Action_back(app);
        Action_splash_single_player(app);
    }
}
