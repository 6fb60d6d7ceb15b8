// The editor's inner pages: whatever is changed there, the machine tells at once how dangerous it would be.
#include "shell/screens/gear_pages.h"

#include "controls/ranger.h"
#include "gamedata/gear_database.h"
#include "gamedata/mission_database.h"
#include "gamedata/mission_record.h"
#include "gamedata/threat_value.h"
#include "shell/controls/shell_list_box.h"
#include "shell/navigation.h"
#include "shell/screens/gear_editor.h"
#include "shell/screens/page_controls.h"
#include "shell/screens/page_loading.h"
#include "shell/shell_app.h"
#include "support/page_test.h"

using namespace control_id;

// Compares two figures for the machine in the gear editor: the total that the page shows, and what
// ComputeThreatValue gives for the same state, computed afresh from the editor's globals. A
// control that alters the edited copy but leaves the total as it was makes the two differ.
// OpenEditor has to come first, and OpenPageOf before a page's sliders or lists are touched.
class GearPagesTest : public PageTest
{
protected:
    GearPagesTest() { GetApp().SetFlag(app_flag::k_InstantAction, true); }

    GearDatabase& GetGears() { return *GetApp().GetData().GetGearDatabase(); }

    void OpenEditor(const char* chassis, const char* variant)
    {
        OpenGearEditor(GetApp(), GetGears().variants.SelectVariant(chassis, variant));
    }

    // The first click picks a tab or an entry, the second opens the page for it. The entry stays
    // picked there: after gear_hardpoints.entry5, a weapon chosen from a list goes to slots[4].
    void OpenPageOf(const std::string& tab) { Play("click " + tab + "\nclick low_modify_item.btn"); }

    // Of the machine as it is edited.
    std::string GetThreat()
    {
        // Begins with the accepted machine and lays over it the part whose page is open, since
        // such a page works on a copy of its own. With the structure page open, stats come from
        // g_EditStats, while hardpoints and perks are still those of g_CurrentVariant.
        GearVariant variant = g_CurrentVariant;
        if (g_StructurePageOpen)
            variant.stats = g_EditStats;
        if (g_WeaponPageOpen)
            variant.hardpoints = g_EditHardpoints;
        if (g_PerkFlawPageOpen)
            variant.perkFlaws = g_EditPerkFlaws;
        return std::to_string(ComputeThreatValue(GetGears(), &variant, 0));
    }

    std::string GetShownThreat() { return ReadText(GetApp(), k_GearThreat_TotalVal); }
    ozu_Ranger& GetSlider(i32 control) { return *GetApp().GetWindows().GetControl<ozu_Ranger>(control); }
    ShellListBox& GetList(i32 control) { return *GetApp().GetWindows().GetControl<ShellListBox>(control); }

    // Takes the first row whose text is exactly the given one. If there is none, the failure is
    // recorded, the selection is left alone and the test goes on.
    void Choose(i32 list, const char* text)
    {
        for (i32 row = 0; row < GetList(list).GetRowCount(); ++row) {
            if (std::string_view(GetList(list).GetItem(row)->GetText()) == text) {
                GetList(list).SelectItem(row);
                return;
            }
        }
        ADD_FAILURE() << "no row " << text;
    }
};

TEST_F(GearPagesTest, EveryMachineOpensWithItsThreat)
{
    for (const ChassisEntry& chassis : GetGears().gearInventory.GetChassis()) {
        for (const VariantRecord& variant : chassis.variants) {
            OpenEditor(chassis.name.c_str(), variant.name.c_str());
            EXPECT_EQ(GetShownThreat(), GetThreat()) << chassis.name << ' ' << variant.name;
            Open(Action_back);
        }
    }
}

// The total must agree at both ends of a slider, and at the maximum it must differ from what it
// was before. So the machine may not start with one of these ratings at its maximum: going down
// and up again would end at the same total.
TEST_F(GearPagesTest, EverySliderChangesTheThreat)
{
    OpenEditor("Lantern", "Line");
    OpenPageOf("gear_notes_stats.sw");
    for (const i32 control :
        { k_GearStructureManeuverability_Ranger, k_GearStructureArmor_Ranger, k_GearStructureMovement1_WalkRanger,
            k_GearStructureMovement2_WheelRanger, k_GearStructureSensors_Ranger, k_GearStructureFirecontrol_Ranger }) {
        // Read again for each slider, because the earlier ones stay at their maximum and are
        // already in the total.
        const std::string before = GetShownThreat();
        for (const i32 value : { GetSlider(control).GetMinValue().x, GetSlider(control).GetMaxValue().x }) {
            GetSlider(control).SetValue(value, 0);
            EXPECT_EQ(GetShownThreat(), GetThreat()) << control << " at " << value;
        }
        EXPECT_NE(GetShownThreat(), before) << control;
    }
    // The walk rating is shown times six: a slider at 5 must read 30.
    EXPECT_EQ(ReadText(GetApp(), k_GearStructureMovement1_WalkValue),
        std::to_string(6 * GetSlider(k_GearStructureMovement1_WalkRanger).GetValue().x));

    // As many rows as the rating is above the lowest, and each tells more.
    ShellListBox& sensors = GetList(k_GearStructureSensorsLb_Lb);
    // The loop has left the sensors at their maximum, so there must be more than the one row.
    EXPECT_GT(sensors.GetRowCount(), 1);
    sensors.SelectItem(0);
    EXPECT_EQ(ReadText(GetApp(), k_GearNotesGeneral_Textbox),
        GetGears().sensorDescs.Find(GetSlider(k_GearStructureSensors_Ranger).GetValue().x)->notes);

    // Still the maximum from the loop, taken from the edited copy; accepting the page must carry
    // the same number into g_CurrentVariant.
    const i32 armor = g_EditStats[static_cast<std::size_t>(Stat::Armor)];
    Play("click low_accept_structure.btn");
    EXPECT_EQ(g_CurrentVariant.GetStat(Stat::Armor), armor);
    EXPECT_EQ(GetShownThreat(), GetThreat());
}

// Tries the rows of four weapon lists on the fifth entry. A weapon may be mounted or refused with
// a note; the total has to be right in both cases.
TEST_F(GearPagesTest, EveryWeaponFindsItsPlace)
{
    OpenEditor("Lantern", "Line");
    OpenPageOf("gear_hardpoints.entry5");
    i32 mounted = 0;
    for (i32 kind = 0; kind < 4; ++kind) {
        // Emptied before each list, so that its first weapon does not meet the last one of the
        // list before.
        Play("click gear_hardpoints.entry5\nclick low_remove_weapon.btn");
        // The ids of the switches, like those of the lists, follow one another, so kind 0 is the
        // projectiles and 1 to 3 are the next ones.
        TurnSwitch(GetApp(), k_GearWpnSwitch_SwProjectile + kind, true);
        for (i32 row = 0; row < GetList(k_GearWpnProjectileLb_Lb + kind).GetRowCount(); ++row) {
            GetList(k_GearWpnProjectileLb_Lb + kind).SelectItem(row);
            const HardpointSlot& slot = g_EditHardpoints.slots[4];
            EXPECT_EQ(GetShownThreat(), GetThreat());
            // The note has to be closed before another row can be tried. It is asked for ahead of
            // slot.used because a refused weapon leaves the former one in the slot, which would
            // otherwise be counted again.
            if (IsOpen(window_id::k_DlgInvalidWpn))
                Open(Action_back);
            else if (slot.used)
                ++mounted;
        }
    }
    // Without this the test would also pass with empty lists, or if nearly everything were
    // refused.
    EXPECT_GT(mounted, 20);
}

TEST_F(GearPagesTest, AmmunitionStaysWithItsWeapon)
{
    OpenEditor("Lantern", "Line");
    OpenPageOf("gear_hardpoints.entry5");
    Choose(k_GearWpnProjectileLb_Lb, "Rifle 40");
    GetSlider(k_GearWpnAmmo_Ranger).SetValue(33, 0);
    const f32 load = g_EditHardpoints.slots[4].load;
    EXPECT_GT(load, 0);
    // Going to another entry and back makes the page fill its slider from the slot again; it must
    // show 33, not what belongs to entry 1.
    Play("click gear_hardpoints.entry1\nclick gear_hardpoints.entry5");
    EXPECT_EQ(GetSlider(k_GearWpnAmmo_Ranger).GetValue().x, 33);
    EXPECT_EQ(g_EditHardpoints.slots[4].load, load);
    EXPECT_EQ(g_EditHardpoints.Amount, 5u);

    Play("click gear_wpn_switch.sw.missile");
    Choose(k_GearWpnMissileLb_Lb, "Light rockets 8");
    EXPECT_EQ(GetList(k_GearWpnProjectileLb_Lb).GetSelectedIndex(), -1) << "the rifle has gone";

    // Who is refused one of these stays among them, with what he has.
    Play("click gear_hardpoints.entry6\nclick gear_wpn_switch.sw.projectile");
    // The sixth entry gets a rifle first, so that the refusal of the larger rockets has something
    // it could destroy.
    Choose(k_GearWpnProjectileLb_Lb, "Rifle 40");
    Play("click gear_wpn_switch.sw.missile");
    Choose(k_GearWpnMissileLb_Lb, "Light rockets 16");
    Play(R"(
        click dlg_invalid_wpn.pane.ok
        expect shown gear_wpn_missile_lb
        expect text gear_hardpoints.entry6 "Rifle 40"
    )");

    // The first weapon that is left is the main one.
    Play("click gear_hardpoints.entry1\nclick low_remove_weapon.btn");
    // Main_Weapon counts from 1, as the entries do: slots[0] is empty now, slots[1] is the next,
    // and that makes 2.
    EXPECT_EQ(g_EditHardpoints.Main_Weapon, 2u);
    Play("expect hidden gear_wpn_ammo\nclick back.back");
    EXPECT_TRUE(g_CurrentVariant.hardpoints.slots[0].used) << "nothing was accepted";
}

// The mission that is selected decides what the weapon list offers. A weapon that is mounted
// already stays on the machine with its load, even where the mission does not offer it.
TEST_F(GearPagesTest, EachMissionAllowsWeaponsOfItsOwn)
{
    LoadCharacterPages(GetApp());
    MissionDatabase& missions = *GetApp().GetData().GetCampaignMissions();
    const MissionRecord* first = missions.SelectMission(missions.GetEntries()[0].key);
    OpenEditor("Lantern", "Line");
    OpenPageOf("gear_hardpoints.entry1");
    const i32 rows = GetList(k_GearWpnProjectileLb_Lb).GetRowCount();
    // A copy, because the page is left and opened again before the slot is compared.
    const HardpointSlot before = g_EditHardpoints.slots[0];
    Play("expect shown gear_wpn_ammo\nclick back.back");

    // SelectMission makes the second mission the current one and also returns its record. The
    // const is cast away to change the filter in the loaded record itself.
    auto* next = const_cast<MissionRecord*>(missions.SelectMission(missions.GetEntries()[1].key));
    // Both missions get the same filter but for one weapon, so the number of rows must fall by
    // exactly one, say from 12 to 11.
    next->weaponFilter = first->weaponFilter;
    next->weaponFilter[static_cast<std::size_t>(before.weapon)] = false;
    Play("click low_modify_item.btn\nexpect hidden gear_wpn_ammo");
    EXPECT_EQ(GetList(k_GearWpnProjectileLb_Lb).GetRowCount(), rows - 1);
    EXPECT_EQ(g_EditHardpoints.slots[0].weapon, before.weapon);
    EXPECT_EQ(g_EditHardpoints.slots[0].load, before.load);
}

TEST_F(GearPagesTest, TwoWeaponsShareOnlyTheFirstPlace)
{
    OpenEditor("Lantern", "Line");
    OpenPageOf("gear_hardpoints.entry2");
    HardpointSlot& other = g_EditHardpoints.slots[4];
    // Written straight into the edited copy: the fifth entry now has the weapon of the second and
    // also its place on the machine.
    other = g_EditHardpoints.slots[1];
    const i32 place = other.hardpoint;
    // The first place may be shared, so the test means something only with a later one.
    ASSERT_GT(place, k_FirstHardpoint);

    Play("click gear_hardpoints.entry5");
    // Looking at an entry must not move its weapon.
    EXPECT_EQ(other.hardpoint, place);
    Open(Action_low_remove_weapon);
    Choose(k_GearWpnMissileLb_Lb, "Light rockets 8");
    // Refused or put elsewhere, both will do, as long as it does not land on the place that
    // slots[1] still holds.
    EXPECT_TRUE(!other.used || other.hardpoint != place);
}

TEST_F(GearPagesTest, PerksAndFlawsMustAgree)
{
    constexpr i32 k_Free = -1;
    const struct
    {
        const char* what;
        std::array<i32, 4> there; // before the slot that is filled
        i32 id;
        i32 text; // -1: it is taken
    } k_Cases[] = {
        { "one more", { 16, 0, k_Free, k_Free }, 8, -1 },
        { "a weak front behind plates", { 17, k_Free, k_Free, k_Free }, 41, text_id::k_Opposites },
        { "plates on a weak front", { 41, k_Free, k_Free, k_Free }, 17, text_id::k_Opposites },
        { "a quiet skin under a mast", { 38, k_Free, k_Free, k_Free }, 26, text_id::k_SeenAnyway },
        { "a third plate", { 17, 18, k_Free, k_Free }, 19, -1 },
        { "a fourth plate", { 17, 18, 19, k_Free }, 20, text_id::k_TooMuchArmor },
        { "a third weak side", { 41, 42, k_Free, k_Free }, 43, text_id::k_TooManyWeakSides },
    };
    for (const auto& c : k_Cases) {
        SCOPED_TRACE(c.what);
        OpenEditor("Lantern", "Line");
        OpenPageOf("gear_perkflaws.p5");
        // The machine's own perks are cleared, so that a case depends on nothing but its four ids;
        // the fifth slot, opened as p5, is the one to be filled.
        g_EditPerkFlaws = {};
        for (std::size_t i = 0; i < c.there.size(); ++i) {
            g_EditPerkFlaws.ids[i] = c.there[i];
            SetPerkRating(g_EditPerkFlaws.ratings, c.there[i], 1);
        }
        // Flaws begin at id 30: 41 is looked for in the flaw list, 17 in the perk list.
        const bool isFlaw = c.id >= 30;
        TurnSwitch(GetApp(), isFlaw ? k_GearPfSwitch_SwFlaw : k_GearPfSwitch_SwPerk, true);
        // The row is the number of listed ids between the first of the kind and the one wanted,
        // since a list need not have a row for each id.
        GetList(isFlaw ? k_GearFlawLb_Lb : k_GearPerkLb_Lb)
            .SelectItem(GetGears().perkFlawInventory.CountListed(isFlaw ? 30 : 0, c.id));
        EXPECT_EQ(g_EditPerkFlaws.ids[4], c.text < 0 ? c.id : k_Free);
        if (c.text < 0) {
            EXPECT_EQ(GetShownThreat(), GetThreat());
        } else {
            EXPECT_EQ(ReadText(GetApp(), k_DlgPfconflict_PaneMsg), GetApp().GetData().GetString(c.text));
            Open(Action_back);
        }
        // First the page, then the editor; a note, if there was one, has been closed above them.
        // The next case starts with a new editor.
        Open(Action_back);
        Open(Action_back);
    }
}

// Ratings are looked up by the id of the perk and not by its slot, so choosing or removing a
// neighbour must leave them alone.
TEST_F(GearPagesTest, ARatingStaysWithItsPerk)
{
    OpenEditor("Lantern", "Line");
    OpenPageOf("gear_perkflaws.p2");
    constexpr i32 k_Ecm = 8, k_WeakSensors = 30;
    GetList(k_GearPerkLb_Lb).SelectItem(GetGears().perkFlawInventory.CountListed(0, k_Ecm));
    GetSlider(k_GearPfRating_Ranger).SetValue(5, 0);
    Play("click gear_perkflaws.p3\nexpect hidden gear_pf_rating\nclick gear_pf_switch.sw.flaw");
    GetList(k_GearFlawLb_Lb).SelectItem(0);
    // The new flaw takes over the third slot, whose control changes from p3 to f3, and starts with
    // a rating of 2. Rows count from 1 here: row 1 is the flaw that SelectItem(0) has chosen,
    // hence the note that it is taken. The perk in p1 cannot be removed, the flaw in f3 can, and
    // its slot becomes p3 again.
    Play(R"(
        expect shown gear_perkflaws.f3
        expect hidden gear_perkflaws.p3
        expect text gear_pf_rating.value "2"
        click gear_perkflaws.p2
        expect text gear_pf_rating.value "5"
        shot perks.png
        click gear_pf_switch.sw.flaw
        click gear_flaw_lb.lb row 1
        click dlg_pf_already_selected.pane.ok
        expect shown gear_flaw_lb                  # there are others
        expect text gear_pf_rating.value "5"
        click gear_perkflaws.p1
        click low_remove_perkflaw.btn
        expect shown dlg_pfalwaysarms
        click dlg_pfalwaysarms.pane.ok
        click gear_perkflaws.f3
        click low_remove_perkflaw.btn
        expect shown gear_perkflaws.p3
    )");
    EXPECT_EQ(GetPerkRating(g_EditPerkFlaws.ratings, k_Ecm), 5);
    // Removing the flaw has to clear its rating as well, or it would still be there without its
    // flaw.
    EXPECT_EQ(GetPerkRating(g_EditPerkFlaws.ratings, k_WeakSensors), 0);
    EXPECT_EQ(GetShownThreat(), GetThreat());
    Play("click gear_perkflaws.p2\nclick low_accept_perkflaws.btn");
    EXPECT_EQ(GetPerkRating(g_CurrentVariant.perkFlaws.ratings, k_Ecm), 5);
}
