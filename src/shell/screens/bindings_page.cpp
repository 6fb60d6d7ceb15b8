/*
 * Fills the list with the actions of one section and sets the controls beside it from the
 * BindingsManager and the selected row. A refill writes g_ShownBindings along with the rows, and
 * through it a selected row leads back to its action, so the two must change together. Changing
 * the section puts the selected row and scroll position away in g_Views and takes up those of the
 * new one. Filling and refreshing run under ArrangingBindings, so handlers that check it do not
 * mistake their effects for clicks. Opening loads the bindings before the first fill; accepting
 * leaves the page only when they could be written.
 */
#include "shell/screens/bindings_page.h"

#include "bindings/bindings_manager.h"
#include "controls/ranger.h"
#include "controls/switch.h"
#include "core/base/result.h"
#include "core/base/run_reset.h"
#include "shell/controls/shell_list_box.h"
#include "shell/navigation.h"
#include "shell/screens/page_controls.h"
#include "shell/shell_app.h"

#include <algorithm>
#include <cmath>

using namespace control_id;

namespace {

// The place in one section's list. The default is its top, with the first row selected.
struct SectionView
{
    i32 row = 0;
    i32 firstRow = 0; // on view
};

// In the order of the section numbers from k_Movement to k_Miscellaneous, because the section
// minus k_Movement is the index. The length also sets the size of g_Views, so a new section needs
// its switch here.
constexpr i32 k_SectionSwitches[] = { k_BindingsConfigWindow_BkgndMovement, k_BindingsConfigWindow_BkgndTargetingHud,
    k_BindingsConfigWindow_BkgndSquadNetwork, k_BindingsConfigWindow_BkgndMisc };
constexpr std::size_t k_nSections = std::size(k_SectionSwitches);

std::array<SectionView, k_nSections> g_Views; // as the player left each section
i32 g_nShownSection = section::k_Movement;
std::vector<i32> g_ShownBindings; // the action of each row

const RunReset k_Reset { [] {
    g_Views = {};
    g_nShownSection = section::k_Movement;
    g_ShownBindings.clear();
} };

// Takes sections from k_Movement on. A smaller number would turn into a huge index in the cast.
SectionView& GetView(i32 section)
{
    return g_Views[static_cast<std::size_t>(section - section::k_Movement)];
}

} // namespace

BindingsManager& GetBindings(ShellApp& app)
{
    return *app.GetData().GetBindings();
}

DoubleClickListBox* GetBindingsList(ShellApp& app)
{
    return app.GetWindows().GetControl<DoubleClickListBox>(k_BindingsConfigWindow_BkgndBindingslb);
}

i32 GetSelectedBinding(ShellApp& app)
{
    const DoubleClickListBox* list = GetBindingsList(app);
    const i32 row = list != nullptr ? list->GetSelectedIndex() : -1;
    // The rows and g_ShownBindings are briefly out of step during a refill. A row without an
    // entry, such as row 4 when there are three, counts as no selection.
    return row >= 0 && row < static_cast<i32>(g_ShownBindings.size()) ? g_ShownBindings[row] : -1;
}

// ---- the list -------------------------------------------------------------------------------------------------------

static void AddBinding(ShellApp& app, const BindingRecord& binding)
{
    const std::string control = binding.link.empty() ? binding.control : binding.link + " + " + binding.control;
    // The first pass adds the row with the action's name, the second its cell with the control.
    // Both use this variable for the row, so it has to live outside the loop.
    i32 row = 0;
    for (const bool isCell : { false, true }) {
        const std::string& text = isCell ? control : binding.displayName;
        app.GetWindows().AddListItem(&row, k_BindingsConfigWindow_BkgndBindingslb,
            list_item_id::k_BindingsConfigListboxText, text.c_str(), nullptr, isCell);
    }
}

static void FillBindingsList(ShellApp& app, const SectionView& view)
{
    DoubleClickListBox* list = GetBindingsList(app);
    if (list == nullptr)
        return;

    // Clearing the list and selecting a row may be reported like the player's own choice;
    // Action_bindings_config_bindingslb ignores that while this lives.
    const ArrangingBindings arranging;
    app.GetWindows().ClearListItems(k_BindingsConfigWindow_BkgndBindingslb);
    g_ShownBindings.clear();
    const BindingRecords& records = GetBindings(app).GetRecords();
    for (i32 number = 0; number < action::k_Count; ++number) {
        const BindingRecord& record = records[static_cast<std::size_t>(number)];
        if (record.section != g_nShownSection)
            continue;
        AddBinding(app, record);
        // Pushed once for each row added, so the index equals the row. If the section holds
        // actions 3, 7 and 8, selecting row 1 gives action 7.
        g_ShownBindings.push_back(number);
    }
    list->SelectItem(view.row);
    // Set after the selection, so that the kept scroll position has the last word.
    list->GetVerticalRanger().SetValue(0, view.firstRow);
}

static SectionView GetPresentView(ShellApp& app)
{
    const DoubleClickListBox* list = GetBindingsList(app);
    // No selection, -1, becomes row 0, so a refill selects the first row.
    return list != nullptr ? SectionView { std::max(list->GetSelectedIndex(), 0), list->GetFirstRow() } : SectionView();
}

void RefillBindingsList(ShellApp& app)
{
    // The present view is taken before the fill clears the list, or the player would lose his
    // place. The refresh comes after it, as it depends on the new selection.
    FillBindingsList(app, GetPresentView(app));
    RefreshBindingsControls(app);
}

void ShowBindingsSection(ShellApp& app, i32 section)
{
    if (section != g_nShownSection) {
        // Kept before g_nShownSection changes, because that number says whose view it is. For the
        // section already shown nothing is refilled, but the refresh below still turns its switch
        // on again after a click.
        GetView(g_nShownSection) = GetPresentView(app);
        g_nShownSection = section;
        FillBindingsList(app, GetView(section));
    }
    RefreshBindingsControls(app);
}

// ---- beside the list ------------------------------------------------------------------------------------------------

// One section is on; another one has the mark when the chosen action is in conflict with one over there.
static void ShowSections(ShellApp& app, i32 marked)
{
    for (i32 section = section::k_Movement; section <= section::k_Miscellaneous; ++section) {
        const i32 control = k_SectionSwitches[section - section::k_Movement];
        auto* lamp = app.GetWindows().GetControl<ozu_Switch>(control);
        if (lamp == nullptr)
            continue;
        // The third state exists just while it is set. The shown section wins over the mark, so a
        // conflict within it leaves its switch simply on.
        lamp->SetNumStates(3);
        lamp->SetState(section == g_nShownSection ? 1 : section == marked ? 2 : 0);
        lamp->SetNumStates(2); // a click leads from the mark to on, too
    }
}

// Works on two levels. Any conflict in the model hides Save and Accept and shows the alert; the
// text and the clearing button depend on the chosen action. If actions 2 and 7 clash while 5 is
// chosen, the alert is up but neither of those two is.
static void ShowConflict(ShellApp& app, const BindingRecord* chosen)
{
    const BindingsManager& bindings = GetBindings(app);
    const bool any = bindings.HasConflict();
    SetShown(app, k_BindingsConfigWindow_BkgndSave, !any);
    SetShown(app, k_BindingsConfigWindow_BkgndAccept, !any);
    SetShown(app, k_BindingsConfigWindow_BkgndConflictAlert, any);

    const bool own = chosen != nullptr && chosen->conflict >= 0;
    SetShown(app, k_BindingsConfigWindow_BkgndClearConflict, own);
    SetShown(app, k_BindingsConfigWindow_BkgndConflictText, own);
    if (own)
        ShowText(app, k_BindingsConfigWindow_BkgndConflictText, bindings.GetRecord(chosen->conflict).displayName);
    ShowSections(app, own ? bindings.GetRecord(chosen->conflict).section : section::k_None);
}

static void ShowSensitivity(ShellApp& app, const BindingRecord* chosen)
{
    const bool has = chosen != nullptr && chosen->sensitivity > BindingRecord::k_NoSensitivity;
    // Relies on the ids from the command text to the "high" label being consecutive.
    for (i32 control = k_BindingsConfigWindow_BkgndSensitivityCommandText;
         control <= k_BindingsConfigWindow_BkgndSensitivityHigh; ++control)
        SetShown(app, control, has);
    if (!has)
        return;

    const BindingsManager& bindings = GetBindings(app);
    std::string name = chosen->displayName;
    // An axis binding is named after both its actions, this one and its partner.
    if (bindings.IsAxisBinding(*chosen))
        name += " / " + bindings.GetRecord(chosen->partner).displayName;
    ShowText(app, k_BindingsConfigWindow_BkgndSensitivityCommandText, name);

    // Limits the value before it becomes an integer, since a huge sensitivity would not fit an
    // i32. 1.5 gives 150; 50000 would give 5000000 and is cut to 1000000.
    constexpr f32 k_Most = 1e6f;
    const auto percent = static_cast<i32>(std::lround(std::clamp(chosen->sensitivity * 100, -k_Most, k_Most)));
    ShowNumber(app, k_BindingsConfigWindow_BkgndSensitivityValue, percent);
    if (auto* ranger = app.GetWindows().GetControl<ozu_Ranger>(k_BindingsConfigWindow_BkgndSensitivityRanger))
        ranger->SetValue(percent, 0);
}

static void ShowInversion(ShellApp& app, i32 control, bool inverted, i32 offText, i32 onText)
{
    TurnSwitch(app, control, inverted);
    ShowOwnText(app, control, inverted ? onText : offText);
}

void RefreshBindingsControls(ShellApp& app)
{
    // Without this the switches set below could come back as clicks, and a reported click on an
    // inversion switch turns the record's value over.
    const ArrangingBindings arranging;
    const BindingsManager& bindings = GetBindings(app);
    const i32 selected = GetSelectedBinding(app);
    // Points into the model's records and is null without a selection; the functions below then
    // hide or disable what belongs to a chosen row.
    const BindingRecord* chosen = selected >= 0 ? &bindings.GetRecord(selected) : nullptr;

    EnableControl(app, k_BindingsConfigWindow_BkgndClearSelected, chosen != nullptr);
    ShowConflict(app, chosen);
    ShowSensitivity(app, chosen);
    SetShown(app, k_BindingsConfigWindow_BkgndInvertSwitchInvert, chosen != nullptr && chosen->invertible);
    ShowInversion(app, k_BindingsConfigWindow_BkgndInvertSwitchInvert, chosen != nullptr && chosen->inverted,
        text_id::k_NotInverted, text_id::k_Inverted);
    ShowInversion(app, k_BindingsConfigWindow_BkgndInvertMouseY, bindings.GetRecord(action::k_TargetReticleY).inverted,
        text_id::k_MouseNotInverted, text_id::k_MouseInverted);
}

void ShowUndoButton(ShellApp& app)
{
    SetShown(app, k_BindingsConfigWindow_BkgndUndo, GetBindings(app).CanUndo());
}

// ---- opening and leaving --------------------------------------------------------------------------------------------

void Action_escape_control_config(ShellApp& app)
{
    // Comes first, since the list and the controls beside it are read from these records.
    GetBindings(app).LoadCurrentBindings();
    OpenShellWindow(app, window_id::k_BindingsConfigWindow);
    StopCapture(app);
    // Starts at the top of the first section. ShowBindingsSection would not do, as it leaves the
    // list unfilled when that section is already the shown one. Views kept for the others stay.
    g_nShownSection = section::k_Movement;
    FillBindingsList(app, {});
    RefreshBindingsControls(app);
    CheckBindingsJoysticks(app);
}

void Action_bindings_config_section(ShellApp& app, const Use& use)
{
    // A click on the switch of the shown section turns it off, so both events count; the refresh
    // puts it right.
    const bool clicked = use.event == ozu_Switch::k_SwitchedOn || use.event == ozu_Switch::k_SwitchedOff;
    if (clicked && !ArrangingBindings::IsGoingOn())
        ShowBindingsSection(app, use.serves.slot);
}

void Action_bindings_config_accept(ShellApp& app)
{
    // What could not be written stays on the screen, and so does a clash with what another program has written.
    if (GetBindings(app).SaveCurrentBindings() == result::k_Ok)
        Action_bindings_config_main_menu(app);
    else
        RefillBindingsList(app);
}

// Also the way out after a successful accept. Changes that were not saved are dropped, as the next
// opening loads the bindings again.
void Action_bindings_config_main_menu(ShellApp& app)
{
    GetBindings(app).ClearBindingList();
    Action_back(app);
}
