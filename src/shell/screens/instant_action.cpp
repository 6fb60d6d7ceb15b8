/*
 * Runs a battle set up on a single page: two tables of machines, one for each side, a number of
 * fire teams and a terrain. Opening the page builds its windows, then takes the pilots' names from
 * the layout, restores the saved battle, gives a machine to rows that lack one and paints the
 * result. From then on the handlers of switches, ranger and list keep the globals in step with the
 * controls. The selection is a pointer into the tables, so whatever replaces the tables must drop
 * it too. Saving works only once the page has been set up and its flag is on.
 */
#include "shell/screens/instant_action.h"

#include "controls/list_box.h"
#include "controls/ranger.h"
#include "controls/switch.h"
#include "core/base/debug_log.h"
#include "core/base/run_reset.h"
#include "gamedata/game_characters.h"
#include "gamedata/game_files.h"
#include "gamedata/gear_database.h"
#include "shell/navigation.h"
#include "shell/screens/campaign.h"
#include "shell/screens/page_controls.h"
#include "shell/screens/page_loading.h"
#include "shell/shell_app.h"

#include <algorithm>
#include <utility>

static std::array<ConfigEntryArray, 2> MakeTables()
{
    std::array<ConfigEntryArray, 2> tables;
    for (ConfigEntryArray& table : tables)
        table.Resize(k_InstantActionRows);
    return tables;
}

std::array<ConfigEntryArray, 2> g_IaTables = MakeTables();
// Points into g_IaTables and is compared by address, so two rows with the same machine still count
// as different.
ConfigEntry* g_pSelectedIaEntry = nullptr;
// The control of the row switch that is on, kept beside the entry so that the next selection can
// turn it off; -1 until a row is selected.
static i32 g_SelectedIaSwitch = -1;
i32 g_IaFireTeams = 1;
std::string g_IaTerrainName;
std::string g_IaTerrainFile;

static const RunReset k_Reset { [] {
    // New tables may leave the selected pointer without its entry, so both are reset together.
    g_IaTables = MakeTables();
    g_pSelectedIaEntry = nullptr;
    g_SelectedIaSwitch = -1;
    g_IaFireTeams = 1;
    g_IaTerrainName.clear();
    g_IaTerrainFile.clear();
} };

// ---- both sides -----------------------------------------------------------------------------------------------------

IaRow GetIaRow(i32 side, i32 row)
{
    // The distance between the switches of two neighbouring rows, which serves for both sides. Row
    // 2 of the friends starts at k_IaPilot0_Sw + 2 * k_Controls, and row 0 of the enemies at
    // k_IaEnemy1_Sw.
    constexpr i32 k_Controls = control_id::k_IaPilot1_Sw - control_id::k_IaPilot0_Sw; // of each row
    const bool isFriend = side == k_Friends;
    const i32 sw = (isFriend ? control_id::k_IaPilot0_Sw : control_id::k_IaEnemy1_Sw) + row * k_Controls;
    // These switches have consecutive numbers, one for each row, so the row is added without the
    // factor.
    const i32 use = (isFriend ? control_id::k_IaPilotS0_Sw : control_id::k_IaEnemyS1_Sw) + row;
    // The five controls of a row are numbered in the order of IaRow: switch, name, threat,
    // chassis, variant. Reordering either one breaks the other.
    return { sw, sw + 1, sw + 2, sw + 3, sw + 4, use };
}

ConfigEntry* GetIaEntry(i32 side, i32 row)
{
    // The side is tested before it becomes an index, because std::array does not check it.
    return side == k_Friends || side == k_Enemies ? g_IaTables[side].At(row) : nullptr;
}

// Of those who take part.
static i32 IaTableThreat(i32 side)
{
    i32 threat = 0;
    for (const ConfigEntry& entry : g_IaTables[side])
        threat += entry.state == EntryState::InUse ? entry.threat : 0;
    return threat;
}

static void ShowIaRow(ShellApp& app, i32 side, i32 row)
{
    // The entry is used without a test for null, so side and row must lie inside the tables.
    const ConfigEntry& entry = *GetIaEntry(side, row);
    const IaRow controls = GetIaRow(side, row);
    ShowNumber(app, controls.threat, text_id::k_Threat, entry.threat);
    ShowText(app, controls.chassis, entry.chassisName);
    ShowText(app, controls.variant, entry.variantName);
}

static void ShowIaTotals(ShellApp& app)
{
    ShowNumber(app, control_id::k_IaPlayerSquadThreat_Line, text_id::k_Total, IaTableThreat(k_Friends));
    ShowNumber(app, control_id::k_IaEnemyFireteamsThreat_Line, text_id::k_Total, IaTableThreat(k_Enemies));
}

void ShowInstantAction(ShellApp& app)
{
    for (const i32 side : { k_Friends, k_Enemies }) {
        for (i32 row = 0; row < k_InstantActionRows; ++row)
            ShowIaRow(app, side, row);
    }
    ShowIaTotals(app);
}

// ---- who takes part -------------------------------------------------------------------------------------------------

void IaEntryAction(ShellApp& app, const Use& use)
{
    // The entries behave like one radio group across both sides. With row 0 selected, a click on
    // row 3 moves the pointer to row 3 and turns the switch of row 0 off.
    ConfigEntry* entry = GetIaEntry(use.serves.table, use.serves.slot);
    if (use.event == ozu_Switch::k_SwitchedOff && entry == g_pSelectedIaEntry) {
        TurnSwitch(app, use.control, true); // only another row replaces it
    } else if (use.event == ozu_Switch::k_SwitchedOn && entry != g_pSelectedIaEntry) {
        // The pointer moves before the old switch goes off. Should that switch report it, its
        // entry is no longer the selected one, and the branch above does not turn it on again.
        g_pSelectedIaEntry = entry;
        TurnSwitch(app, std::exchange(g_SelectedIaSwitch, use.control), false);
    }
}

void Action_ia_pilot_s(ShellApp& app, const Use& use)
{
    const bool alwaysComes = use.serves.slot == 0; // the player, and somebody to fight
    if (use.event == ozu_Switch::k_SwitchedOff && alwaysComes) {
        TurnSwitch(app, use.control, true);
    } else if (use.event == ozu_Switch::k_SwitchedOn || use.event == ozu_Switch::k_SwitchedOff) {
        // Other events of the switch must not touch the state, hence the test for both kinds
        // above.
        GetIaEntry(use.serves.table, use.serves.slot)->state
            = use.event == ozu_Switch::k_SwitchedOn ? EntryState::InUse : EntryState::Out;
        // A row shows its threat whether it takes part or not, so only the sums change.
        ShowIaTotals(app);
    }
}

void Action_ia_fire_teams(ShellApp& app, const Use& use)
{
    if (use.event != ozu_Ranger::k_Changed)
        return;
    g_IaFireTeams = static_cast<const ozu_Ranger&>(*use.region).GetValue().x;
    ShowNumber(app, control_id::k_IaFireTeams_Current, g_IaFireTeams);
}

// ---- the grounds. INSTACTN has a line for each, INSTCTNF the name of its file in 16 bytes ---------------------------

static std::string ReadTextFile(ShellApp& app, std::string_view name)
{
    const auto file = app.GetData().GetFiles()->Read(name, "TXT");
    return file ? std::string(file->begin(), file->end()) : "";
}

void FillTerrainList(ShellApp& app, i32)
{
    const std::string file = ReadTextFile(app, "INSTACTN");
    // Going through c_str ends the text at the first NUL. The view points into file, which has to
    // outlive the loop.
    std::string_view text = file.c_str();
    while (!text.empty()) {
        const std::string line(text.substr(0, text.find_first_of("\r\n")));
        // An empty line ends the list, even if more lines follow.
        if (line.empty())
            return;
        app.GetWindows().AddListItem(control_id::k_IaTerrain_Lb, list_item_id::k_IaStrctrLbItem, line);
        text.remove_prefix(line.size());
        // Drops one line end of either kind. From "A\r\nB" the first pass leaves "B"; the second
        // leaves nothing, and the minimum keeps it from removing a character that is not there.
        text.remove_prefix(text.starts_with("\r\n") ? 2 : std::min<std::size_t>(1, text.size()));
    }
}

void Action_ia_terrain(ShellApp& app, const Use& use)
{
    constexpr std::size_t k_NameSize = 16;
    const auto& list = static_cast<const ozu_ListBox&>(*use.region);
    if (use.event != ozu_ListBox::k_Chosen || list.GetSelectedItem() == nullptr)
        return;
    g_IaTerrainName = list.GetSelectedItem()->GetText();
    const std::string files = ReadTextFile(app, "INSTCTNF");
    // The row in the list is also the number of the record, so both files must keep the same
    // order: row 2 reads from byte 32.
    const std::size_t place = list.GetSelectedIndex() * k_NameSize;
    if (place < files.size())
        g_IaTerrainFile = files.substr(place, k_NameSize).c_str(); // ends with a NUL, or with its 16 bytes
}

// ---- kept from one battle to the next -------------------------------------------------------------------------------

namespace {
// Lets SaveInstantAction and LoadInstantAction read and set the page without knowing its controls.
// The controls are looked up once, in the constructor, so an object is made for one call while the
// windows exist. A control that was not found is null: setters then do nothing and getters return
// no value.
class InstantActionPage : public InstantActionView
{
public:
    explicit InstantActionPage(ShellApp& app)
        : m_app(app)
        , m_fireTeams(app.GetWindows().GetControl<ozu_Ranger>(control_id::k_IaFireTeams_Ranger))
        , m_terrains(app.GetWindows().GetControl<ozu_ListBox>(control_id::k_IaTerrain_Lb))
    { }

    void SetRowSwitch(i32 side, i32 row, bool on) override { TurnSwitch(m_app, GetIaRow(side, row).use, on); }

    void SetFireTeams(u32 count) override
    {
        if (m_fireTeams != nullptr)
            m_fireTeams->SetValue(static_cast<i32>(count), 0);
    }

    void SelectTerrain(i32 row) override
    {
        if (m_terrains == nullptr)
            return;
        if (m_terrains->SelectItem(row) != result::k_Ok)
            m_terrains->SelectItem(0); // none was chosen, or the game had more of them
        m_terrains->SetSelectionRequired(true);
    }

    std::optional<u32> GetFireTeams() const override
    {
        return m_fireTeams != nullptr ? std::optional<u32>(m_fireTeams->GetValue().x) : std::nullopt;
    }

    std::optional<i32> GetTerrain() const override
    {
        return m_terrains != nullptr ? std::optional(m_terrains->GetSelectedIndex()) : std::nullopt;
    }

private:
    ShellApp& m_app;
    ozu_Ranger* m_fireTeams;
    ozu_ListBox* m_terrains;
};
} // namespace

// The flag goes on at the end of Action_splash_instant_action, so a page half set up cannot
// overwrite the saved battle. A failure is only logged.
void SaveInstantActionPage(ShellApp& app)
{
    GearDatabase* gears = app.GetData().GetGearDatabase();
    if (gears == nullptr || !app.GetFlag(app_flag::k_InstantAction))
        return;
    InstantActionPage page(app);
    if (SaveInstantAction({ *gears, g_IaTables[k_Friends], g_IaTables[k_Enemies], page }) != result::k_Ok)
        DebugLog("The battle of instant action cannot be saved");
}

// Of the one who has the row's name. Anybody else brings the first that there is.
static void SetOwnVehicle(ConfigEntry& entry, GameCharacters& characters, GearDatabase& gears)
{
    // The inventory must have a chassis, since front() of an empty list is undefined;
    // FillEmptyRows tests that first.
    const ChassisEntry& first = gears.gearInventory.GetChassis().front();
    const PilotRecord* pilot = characters.FindByName(nullptr, entry.name);
    const ChassisEntry* chassis = pilot != nullptr ? gears.gearInventory.FindChassis(pilot->defaultChassis) : nullptr;
    // Each lookup passes a null on to the next, so a variant that was found proves that pilot and
    // chassis were found too.
    const VariantRecord* variant = chassis != nullptr ? chassis->FindVariant(pilot->defaultVariant) : nullptr;
    if (variant != nullptr)
        SetVehicle(entry, *chassis, variant, gears);
    else if (!first.variants.empty())
        SetVehicle(entry, first, &first.variants.front(), gears);
}

// Nobody stays without a machine, whatever was saved.
static void FillEmptyRows(ShellApp& app, GearDatabase& gears)
{
    GameCharacters characters(*app.GetData().GetFiles());
    characters.LoadGameCharacters();
    for (ConfigEntryArray& side : g_IaTables) {
        for (ConfigEntry& entry : side) {
            // Only the chassis decides: an entry whose chassis is in the inventory keeps its
            // machine.
            const bool hasMachine = gears.gearInventory.FindChassis(entry.chassisName) != nullptr;
            if (!hasMachine && !gears.gearInventory.GetChassis().empty())
                SetOwnVehicle(entry, characters, gears);
        }
    }
}

// The order matters. Names come first, because FillEmptyRows finds a pilot by them; loading
// precedes the filling, which mends what was restored; painting comes last and shows the outcome.
static void SetupInstantAction(ShellApp& app)
{
    GearDatabase* gears = app.GetData().GetGearDatabase();
    if (gears == nullptr)
        return;
    // On a later visit the selection is still there and stays.
    if (g_pSelectedIaEntry == nullptr)
        TurnSwitch(app, GetIaRow(k_Friends, 0).sw, true);
    for (const i32 side : { k_Friends, k_Enemies }) {
        TurnSwitch(app, GetIaRow(side, 0).use, true);
        for (i32 row = 0; row < k_InstantActionRows; ++row) // the layout names them
            GetIaEntry(side, row)->name = ReadText(app, GetIaRow(side, row).name);
    }
    ForgetRestoredMachines(app);
    InstantActionPage page(app);
    if (LoadInstantAction({ *gears, g_IaTables[k_Friends], g_IaTables[k_Enemies], page }) != result::k_Ok)
        page.SelectTerrain(page.GetTerrain().value_or(0)); // as it was, should the disk be full
    ReplaceLostVariants(app);
    FillEmptyRows(app, *gears);
    ShowInstantAction(app);
}

// ---- the page -------------------------------------------------------------------------------------------------------

static IdList GetInstantActionPage()
{
    IdList windows { window_id::k_Back, window_id::k_LowLaunchIa, window_id::k_IaFireTeams };
    // Takes every number between the two, so a window numbered in between appears on this page as
    // well.
    for (i32 window = window_id::k_IaPlayerSquadHeader; window <= window_id::k_IaEnemyS5; ++window)
        windows.push_back(window);
    windows.insert(windows.end(), { window_id::k_IaTerrain, window_id::k_LowIaGear });
    return windows;
}

void Action_splash_instant_action(ShellApp& app)
{
    // The same list is prebuilt and then opened. The setup has to follow, as it reads texts and
    // turns switches of these windows.
    const IdList page = GetInstantActionPage();
    app.SetLoadingText(app.GetData().GetString(text_id::k_LoadingInstantAction));
    PrebuildWindows(app, page);
    OpenPage(app, background::k_InstantAction, page);
    app.GetMusic().ChangeTrack(asset::k_MissionMusic);
    SetupInstantAction(app);
    app.SetFlag(app_flag::k_InstantAction, true); // last: from now on there is something to save
}
