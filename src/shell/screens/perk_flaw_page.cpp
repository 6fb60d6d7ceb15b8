// Perks and flaws: eleven slots, a list of each kind, and how strong a chosen one is.
#include "controls/ranger.h"
#include "controls/switch.h"
#include "gamedata/gear_database.h"
#include "gamedata/threat_value.h"
#include "shell/controls/shell_list_box.h"
#include "shell/navigation.h"
#include "shell/screens/gear_editor.h"
#include "shell/screens/gear_pages.h"
#include "shell/screens/page_controls.h"
#include "shell/shell_app.h"

#include <algorithm>
#include <optional>
#include <utility>

using namespace control_id;

// The one id with rules of its own: the lists leave it out, and the slot that holds it can be
// neither refilled nor emptied.
static constexpr i32 k_Arms = PerkFlawInventory::k_NeverListed;

// The four ids match those of IsWeakSide in order, 24 apart: 17 excludes 41, and 20 excludes 44
// (see Exclude).
static bool IsSideArmor(i32 id)
{
    return id >= 17 && id <= 20;
}

static bool IsWeakSide(i32 id)
{
    return id >= 41 && id <= 44;
}

// Each slot has two controls in one place, one for a perk and one for a flaw, and only the fitting
// one is shown. The number of that one comes back, for callers that write on it or turn it on. An
// empty slot, -1, lies below k_FirstFlaw and so shows the perk's.
i32 ShowPerkFlawSlotKind(ShellApp& app, i32 slot, i32 id)
{
    const i32 perk = k_GearPerkflaws_P1 + slot;
    const i32 flaw = k_GearPerkflaws_F1 + slot;
    const bool isFlaw = id >= k_FirstFlaw;
    SetShown(app, perk, !isFlaw);
    SetShown(app, flaw, isFlaw);
    return isFlaw ? flaw : perk;
}

// While the page is open its slots show the working copy, otherwise what the current variant
// holds.
static const PerkFlawBlock& GetShownBlock()
{
    return g_PerkFlawPageOpen ? g_EditPerkFlaws : g_CurrentVariant.perkFlaws;
}

void ShowPerkFlawKinds(ShellApp& app, i32)
{
    for (i32 slot = 0; slot < static_cast<i32>(k_PerkFlawEntries); ++slot)
        ShowPerkFlawSlotKind(app, slot, GetShownBlock().ids[static_cast<std::size_t>(slot)]);
}

// The number the player reads, not the one that is stored. For k_Arms it starts from the machine's
// size: size 5 with rating 3 gives 5 - 2 + 6 = 9. Side armor and the two weak systems count
// double, so rating 3 reads 6; the rest show the rating as it is.
i32 PerkFlawRatingValue(i32 id, i32 rating, const GearVariant& variant)
{
    constexpr i32 k_WeakSensors = 30, k_WeakFireControl = 31;
    if (id == k_Arms)
        return variant.GetStat(Stat::Size) - 2 + 2 * rating;
    return IsSideArmor(id) || id == k_WeakSensors || id == k_WeakFireControl ? 2 * rating : rating;
}

static const PerkFlawEntry* FindEntry(ShellApp& app, i32 id)
{
    return app.GetData().GetGearDatabase()->perkFlawInventory.Find(id);
}

// Points into g_EditPerkFlaws, so writing through it changes the edit. Null while no slot is
// selected; an empty slot gives a pointer to -1.
static i32* GetEditedId()
{
    return g_SelectedPerkFlawSlot >= 0 ? &g_EditPerkFlaws.ids[static_cast<std::size_t>(g_SelectedPerkFlawSlot)]
                                       : nullptr;
}

// Takes the perks and flaws from the edit and everything else from the current variant, so the
// threat is right before the edit is accepted.
static void ShowEditedThreat(ShellApp& app)
{
    ShowVariantThreat(
        app, g_CurrentVariant.chassisName, g_CurrentVariant.stats, g_CurrentVariant.hardpoints, g_EditPerkFlaws);
}

// ---- how strong it is -----------------------------------------------------------------------------------------------

// The slider's value becomes the rating.
static void SetRating(ShellApp& app, const PerkFlawEntry& entry, i32 rating)
{
    // One bit leaves only the rating 1, so there is nothing to slide and the window goes.
    if (entry.ratingBits < 2) {
        UnrecordWindow(app, window_id::k_GearPfRating);
        return;
    }
    RecordWindow(app, window_id::k_GearPfRating);
    // The highest number that fits into the bits: 3 bits give 7. The slider runs from 1, as 0 is
    // what a perk or flaw gets when it is taken out.
    const i32 upper = (1 << entry.ratingBits) - 1;
    SetRange(app, k_GearPfRating_Ranger, 1, upper, 1, rating);
    ShowNumber(app, k_GearPfRating_Lower, PerkFlawRatingValue(entry.id, 1, g_CurrentVariant));
    ShowNumber(app, k_GearPfRating_Upper, PerkFlawRatingValue(entry.id, upper, g_CurrentVariant));
}

void Action_gear_pf_rating(ShellApp& app, const Use& use)
{
    if (use.event != ozu_Ranger::k_Changed)
        return;
    // The slider holds the stored rating; PerkFlawRatingValue turns it into the shown one only for
    // the label.
    const i32 rating = static_cast<const ozu_Ranger&>(*use.region).GetValue().x;
    const i32* id = GetEditedId();
    if (id != nullptr)
        SetPerkRating(g_EditPerkFlaws.ratings, *id, rating);
    ShowNumber(app, k_GearPfRating_Value, id != nullptr ? PerkFlawRatingValue(*id, rating, g_CurrentVariant) : rating);
    ShowEditedThreat(app);
}

// ---- the lists ------------------------------------------------------------------------------------------------------

static ShellListBox* GetList(ShellApp& app, bool ofFlaws)
{
    return app.GetWindows().GetControl<ShellListBox>(ofFlaws ? k_GearFlawLb_Lb : k_GearPerkLb_Lb);
}

void FillPerkFlawList(ShellApp& app, i32 window)
{
    const bool ofFlaws = window == window_id::k_GearFlawLb;
    const PerkFlawInventory& inventory = app.GetData().GetGearDatabase()->perkFlawInventory;
    // Ids below k_FirstFlaw are perks, the others flaws. Rows are added in the order of ids, and
    // the rest of the page relies on it: CountListed turns an id into its row and GetListedId
    // turns the row back. An id skipped here must be skipped there as well.
    for (i32 id = ofFlaws ? k_FirstFlaw : 0; id < (ofFlaws ? k_PerkFlawCount : k_FirstFlaw); ++id) {
        const PerkFlawEntry* entry = id != k_Arms ? inventory.Find(id) : nullptr;
        if (entry != nullptr)
            app.GetWindows().AddListItem(
                ofFlaws ? k_GearFlawLb_Lb : k_GearPerkLb_Lb, list_item_id::k_GearPfLbItem, entry->listText);
    }
}

void Action_gear_pf_switch(ShellApp& app, const Use& use)
{
    // The switches' slots count from the window of the perks, so the numbers of the two list
    // windows must follow in the same order.
    const i32 window = window_id::k_GearPerkLb + use.serves.slot;
    if (use.event == ozu_Switch::k_SwitchedOn)
        RecordWindow(app, window);
    else if (use.event == ozu_Switch::k_SwitchedOff)
        UnrecordWindow(app, window);
}

static void TurnToList(ShellApp& app, bool ofFlaws)
{
    // TurnSwitch is heard even when nothing changes, so a list that is open already is left alone.
    if (IsOpen(ofFlaws ? window_id::k_GearFlawLb : window_id::k_GearPerkLb))
        return;
    // Both calls reach Action_gear_pf_switch: the first takes the old list away before the second
    // brings the new one.
    TurnSwitch(app, ofFlaws ? k_GearPfSwitch_SwPerk : k_GearPfSwitch_SwFlaw, false);
    TurnSwitch(app, ofFlaws ? k_GearPfSwitch_SwFlaw : k_GearPfSwitch_SwPerk, true);
}

// ---- a slot is selected ---------------------------------------------------------------------------------------------

static void ShowInLists(ShellApp& app, i32 id)
{
    EnableWindow(app, window_id::k_LowRemovePerkflaw, id >= 0);
    ForgetChoice(app, k_GearPerkLb_Lb);
    ForgetChoice(app, k_GearFlawLb_Lb);
    const auto* flaws = app.GetWindows().GetControl<ozu_Switch>(k_GearPfSwitch_SwFlaw);
    // An empty slot has no kind, so the list whose switch is on stays; perks if there is no such
    // switch.
    const bool isFlaw = id >= 0 ? id >= k_FirstFlaw : flaws != nullptr && flaws->GetState() != 0;
    TurnToList(app, isFlaw);
    const PerkFlawEntry* entry = FindEntry(app, id);
    if (entry == nullptr) {
        UnrecordWindow(app, window_id::k_GearPfRating);
        return;
    }
    // Read before the list is touched. Selecting the row comes back through
    // Action_GearPerkFlawList, which sets the rating to 1; SetRating below then puts the slider,
    // and with it the edit, back to this one.
    const i32 rating = GetPerkRating(g_EditPerkFlaws.ratings, id);
    if (ShellListBox* list = id != k_Arms ? GetList(app, isFlaw) : nullptr) {
        const PerkFlawInventory& inventory = app.GetData().GetGearDatabase()->perkFlawInventory;
        // As many listed entries as come before the id, that is its row. k_Arms has no row, and
        // only its rating is shown.
        list->SelectItem(inventory.CountListed(isFlaw ? k_FirstFlaw : 0, id)); // which gives it a rating of 1
        ShowSelectedRow(*list);
    }
    SetRating(app, *entry, rating);
}

void Action_gear_perkflaws_slot(ShellApp& app, const Use& use)
{
    if (use.event == ozu_Switch::k_SwitchedOff) {
        g_SelectedPerkFlawSlot = -1;
        SetGearNotesText(app, "");
    }
    // Comes before the slot is noted: when the group turns off the slot selected before, that
    // event arrives here as well and sets g_SelectedPerkFlawSlot to -1.
    TabGroupAction(app, use);
    if (use.event != ozu_Switch::k_SwitchedOn)
        return;
    const i32 slot = g_SelectedPerkFlawSlot = use.serves.slot; // the one before has let go of it
    const i32 id = GetShownBlock().ids[static_cast<std::size_t>(slot)];
    const i32 key = ShowPerkFlawSlotKind(app, slot, id);
    // Happens when the control that was turned on is of the wrong kind for what the slot holds.
    // Turning on the right one runs this function again, and that run does the rest.
    if (key != use.control) { // the other one of the pair shows now, and is on in its place
        TurnSwitch(app, key, true);
        return;
    }
    const PerkFlawEntry* entry = FindEntry(app, id);
    SetGearNotesText(app, entry != nullptr ? entry->description : "");
    if (g_PerkFlawPageOpen)
        ShowInLists(app, id);
}

// ---- a perk or a flaw is chosen -------------------------------------------------------------------------------------

namespace {

// Why something cannot have the slot.
struct Refusal
{
    i32 dialog;
    i32 text = -1; // of text_id; -1: the dialog's own
};

} // namespace

// The order of the two does not matter: the pairs have the smaller id first, and the arguments are
// sorted the same way, so 41 and 17 are looked up as 17 and 41.
static bool Exclude(i32 a, i32 b)
{
    static constexpr std::pair<i32, i32> k_Pairs[] = { { 0, 37 }, { 26, 38 }, { 11, 40 }, { 17, 41 }, { 18, 42 },
        { 19, 43 }, { 20, 44 }, { 23, 35 }, { 21, 36 }, { 22, 34 } };
    return std::ranges::find(k_Pairs, std::pair(std::min(a, b), std::max(a, b))) != std::end(k_Pairs);
}

// Asks whether id may take the place of old in the selected slot, and gives the first reason
// against it. Needs a selected slot and an id other than old, which the caller sees to: an id that
// is already in the slot would be refused as a duplicate.
static std::optional<Refusal> FindRefusal(i32 old, i32 id)
{
    constexpr i32 k_Stealth = 26, k_LargeSensor = 38;
    constexpr std::ptrdiff_t k_MostArmor = 3, k_MostWeakSides = 2;
    if (old == k_Arms)
        return Refusal { window_id::k_DlgPfalwaysarms };
    const auto& ids = g_EditPerkFlaws.ids;
    if (std::ranges::find(ids, id) != ids.end())
        return Refusal { window_id::k_DlgPfAlreadySelected };

    // What is in the selected slot is about to go and must not count: 41 may replace 17, though
    // the two exclude each other.
    std::vector<i32> others(ids.begin(), ids.end());
    others.erase(others.begin() + g_SelectedPerkFlawSlot);
    if (std::ranges::any_of(others, [&](i32 other) { return Exclude(id, other); }))
        return Refusal { window_id::k_DlgPfconflict,
            id == k_Stealth || id == k_LargeSensor ? text_id::k_SeenAnyway : text_id::k_Opposites };
    // The limit is what the other slots may hold before the new one comes: with 17, 18 and 19
    // there, 20 is refused, but it can replace any of the three.
    if (IsSideArmor(id) && std::ranges::count_if(others, IsSideArmor) >= k_MostArmor)
        return Refusal { window_id::k_DlgPfconflict, text_id::k_TooMuchArmor };
    if (IsWeakSide(id) && std::ranges::count_if(others, IsWeakSide) >= k_MostWeakSides)
        return Refusal { window_id::k_DlgPfconflict, text_id::k_TooManyWeakSides };
    return std::nullopt;
}

// The dialog is opened first, then its message is written over.
static void Explain(ShellApp& app, const Refusal& refusal)
{
    OpenShellWindow(app, refusal.dialog);
    if (refusal.text >= 0)
        ShowOwnText(app, k_DlgPfconflict_PaneMsg, refusal.text);
}

// Where the flaws outweigh the perks already, another one makes the machine no cheaper.
static bool EarnsNothing(ShellApp& app, i32 id)
{
    // A copy with the edit put in, as the current variant does not have the changes yet. To be
    // asked before TakePerkFlaw, since it judges what is there without the new flaw.
    GearVariant variant = g_CurrentVariant;
    variant.perkFlaws = g_EditPerkFlaws;
    return id >= k_FirstFlaw && GetPerkFlawThreat(*app.GetData().GetGearDatabase(), variant) == 0.0;
}

// Here slot is the entry in g_EditPerkFlaws itself, so assigning to it fills the slot.
static void TakePerkFlaw(ShellApp& app, i32& slot, const PerkFlawEntry& entry)
{
    // Before the slot is overwritten, while the old id is still known; otherwise its rating would
    // stay behind in the edit.
    SetPerkRating(g_EditPerkFlaws.ratings, slot, 0);
    slot = entry.id;
    SetPerkRating(g_EditPerkFlaws.ratings, entry.id, 1);
    const i32 key = ShowPerkFlawSlotKind(app, g_SelectedPerkFlawSlot, entry.id);
    ShowText(app, key, entry.name);
    SetGearNotesText(app, entry.description);
    ShowEditedThreat(app);
    EnableWindow(app, window_id::k_LowRemovePerkflaw, true);
    SetRating(app, entry, 1);
    // A perk has taken the place of a flaw, or the other way round, and the selected tab is the
    // control now hidden. The switch leads back into Action_gear_perkflaws_slot, which reads the
    // new id from the edit, so the edit must be complete by now.
    if (key != g_SelectedGearTab)
        TurnSwitch(app, key, true);
}

// Also runs when ShowInLists selects a row by code. The id is then the one in the slot, and it is
// taken again without any check.
void Action_GearPerkFlawList(ShellApp& app, const Use& use)
{
    i32* slot = GetEditedId();
    if (use.event != ShellListBox::k_Chosen || slot == nullptr)
        return;
    auto& list = static_cast<ShellListBox&>(*use.region);
    const i32 row = list.GetSelectedIndex();
    const bool ofFlaws = use.serves.slot != 0;
    const PerkFlawInventory& inventory = app.GetData().GetGearDatabase()->perkFlawInventory;
    const PerkFlawEntry* entry
        = row >= 0 ? inventory.Find(inventory.GetListedId(ofFlaws ? k_FirstFlaw : 0, row)) : nullptr;
    if (entry == nullptr)
        return;

    const bool isNew = entry->id != *slot;
    if (const auto refusal = isNew ? FindRefusal(*slot, entry->id) : std::nullopt) {
        // The refused row is selected by now. If the slot holds something of this list's kind, its
        // row is selected again; if it is empty or holds the other kind, this list has nothing to
        // show as chosen.
        if (*slot >= 0 && (*slot >= k_FirstFlaw) == ofFlaws)
            ShowInLists(app, *slot); // what is there stays chosen
        else
            ForgetChoice(app, use.control);
        Explain(app, *refusal);
        return;
    }
    // Worked out before the flaw is taken but told only afterwards: it is a hint, not a refusal.
    const bool isInVain = isNew && EarnsNothing(app, entry->id);
    TakePerkFlaw(app, *slot, *entry);
    list.SetSelectionRequired(true);
    if (isInVain) // last: what is recorded above belongs to the page, not to the dialog
        Explain(app, { window_id::k_DlgPfconflict, text_id::k_EarnsNothing });
}

void Action_low_remove_perkflaw(ShellApp& app)
{
    i32* slot = GetEditedId();
    if (slot == nullptr)
        return;
    if (*slot == k_Arms) {
        Explain(app, { window_id::k_DlgPfalwaysarms });
        return;
    }
    // The rating goes first, as it is found by the id that the next line wipes out.
    SetPerkRating(g_EditPerkFlaws.ratings, *slot, 0);
    *slot = -1;
    // With -1 the perk's control shows, also where a flaw has been.
    const i32 key = ShowPerkFlawSlotKind(app, g_SelectedPerkFlawSlot, -1);
    ShowOwnText(app, key, text_id::k_EmptyPlace);
    ShowEditedThreat(app);
    // Runs the slot's action even if the control is on already. That clears the notes and the
    // choice in both lists, closes the rating window and disables the button for removing.
    TurnSwitch(app, key, true); // selected as before, and empty
}
