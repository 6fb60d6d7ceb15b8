// What becomes of the edited variant: it is saved under the name in the field and flies from now on, or it is scrapped.
#include "core/base/debug_log.h"
#include "core/base/text.h"
#include "gamedata/gear_database.h"
#include "gamedata/gear_record.h"
#include "gamedata/gear_result.h"
#include "shell/navigation.h"
#include "shell/screens/campaign.h"
#include "shell/screens/gear_editor.h"
#include "shell/screens/instant_action.h"
#include "shell/screens/launch.h"
#include "shell/screens/page_controls.h"
#include "shell/screens/popups.h"
#include "shell/shell_app.h"
#include "ui/control.h"

// ---- who flies it ---------------------------------------------------------------------------------------------------

// Others may fly the same machine: it is as dangerous with them.
static void UpdateIaSlots(ShellApp& app, const ChassisEntry& chassis, const VariantRecord& variant)
{
    for (ConfigEntryArray& side : g_IaTables) {
        for (ConfigEntry& entry : side) {
            const bool isSame = entry.chassisName == chassis.name && entry.variantName == variant.name;
            if (isSame || &entry == g_pSelectedIaEntry)
                SetVehicle(entry, chassis, &variant, *app.GetData().GetGearDatabase());
        }
    }
    ShowInstantAction(app);
}

// ---- saved ----------------------------------------------------------------------------------------------------------

// Another program may just be saving one of that name, or may have scrapped it: until the lock ends it waits.
static std::shared_ptr<void> UpdateVariants(ShellApp& app)
{
    auto lock = plat::Current().GetFiles().Lock();
    app.GetData().GetGearDatabase()->LoadChassisEntries(g_EditChassisName);
    return lock;
}

// The current variant of the catalogue becomes the edited one, on the disk and then in memory.
static bool WriteEditedVariant(GearDatabase& gears, const ChassisEntry& chassis)
{
    VariantCatalogue& variants = gears.variants;
    const bool isNew = variants.GetCurrentVariant() == nullptr;
    GearVariant& target = isNew ? *variants.NewVariant() : *variants.GetCurrentVariant();
    const GearVariant before = target;
    target = g_CurrentVariant;

    const std::string& name = g_CurrentVariant.variantName;
    const bool wasListed = chassis.FindVariant(name) != nullptr;
    const i32 result = variants.SaveVariantFile(chassis.name, name, !isNew);
    bool isSaved = result == gear_result::k_Ok || result == gear_result::k_Fixed;
    if (isSaved && !wasListed && gears.SaveChassisEntries(chassis.name) != gear_result::k_Ok) {
        gears.gearInventory.RemoveVariantRecord(chassis.name, name); // nobody would find it after a restart
        isSaved = false;
    }
    gears.gearInventory.SaveVariantCounter();
    if (!isSaved) {
        DebugLog("The variant \"%s\" cannot be saved: result %d", name.c_str(), result);
        target = before;
    }
    return isSaved;
}

static void SaveGear(ShellApp& app)
{
    const ChassisEntry* chassis = GetChassis(app, g_EditChassisName);
    if (chassis == nullptr)
        return;
    g_CurrentVariant.variantName = ReadText(app, control_id::k_GearTitleVariant_Input);
    if (!WriteEditedVariant(*app.GetData().GetGearDatabase(), *chassis))
        return;
    g_EditVariantName = g_CurrentVariant.variantName;
    g_VariantModified = false;

    const VariantRecord* variant = chassis->FindVariant(g_EditVariantName);
    if (app.GetFlag(app_flag::k_Multiplayer)) {
        if (g_SourceVariant != nullptr)
            *g_SourceVariant = g_CurrentVariant; // the player's machine in the network game
    } else if (variant != nullptr) {
        const auto update = app.GetFlag(app_flag::k_InstantAction) ? UpdateIaSlots : SetSlotVehicle;
        update(app, *chassis, *variant);
    }
    Action_back(app);
}

static void AskForName(ShellApp& app)
{
    ShowOwnText(app, control_id::k_GearTitleVariant_Input, text_id::k_NewVariant);
    TakeFocus(app, control_id::k_GearTitleVariant_Input);
}

void Action_low_accept_gear(ShellApp& app)
{
    const std::string name = ReadText(app, control_id::k_GearTitleVariant_Input);
    if (TrimBlanks(name).empty()) {
        AskForName(app);
        return;
    }
    const auto lock = UpdateVariants(app);
    const ChassisEntry* chassis = GetChassis(app, g_EditChassisName);
    const VariantRecord* variant = chassis != nullptr ? chassis->FindVariant(name) : nullptr;
    const bool isAsLoaded = !g_VariantModified && name == g_EditVariantName;
    if (variant != nullptr && !variant->fixed)
        OpenShellWindow(app, window_id::k_DlgOverwriteVariant);
    else if (variant != nullptr && !isAsLoaded)
        OpenShellWindow(app, window_id::k_DlgReservedName);
    else
        SaveGear(app);
}

void Action_dlg_overwrite_variant_yes(ShellApp& app)
{
    Action_back(app);
    const auto lock = UpdateVariants(app);
    SaveGear(app);
}

// ---- scrapped -------------------------------------------------------------------------------------------------------

// The first one of a chassis came with the game, so there always is one.
static void LoadFirstVariant(ShellApp& app, const ChassisEntry& chassis)
{
    GearVariant* first = chassis.variants.empty()
        ? nullptr
        : app.GetData().GetGearDatabase()->variants.SelectVariant(chassis.name, chassis.variants.front().name);
    if (first == nullptr)
        return;
    g_EditVariantName = first->variantName;
    SetEditedVariant(first, app.GetFlag(app_flag::k_Multiplayer));
    ShowEditedVariant(app);
}

// The one that was opened. The name in the field may already be that of another.
static void DeleteVariant(ShellApp& app)
{
    VariantCatalogue& variants = app.GetData().GetGearDatabase()->variants;
    const ChassisEntry* chassis = GetChassis(app, g_EditChassisName);
    if (chassis == nullptr || variants.GetCurrentVariant() == nullptr)
        return;
    const std::string name = variants.GetCurrentVariant()->variantName;
    variants.DeleteCurrentVariant();
    if (chassis->FindVariant(name) != nullptr) // it came with the game, or the list cannot be written
        return;

    LoadFirstVariant(app, *chassis);
    ReplaceLostVariants(app);
    if (app.GetFlag(app_flag::k_InstantAction))
        ShowInstantAction(app);
    else if (const MissionRecord* mission = GetCurrentMission(app))
        FillSquadSlots(app, *mission);
}

void Action_low_delete_gear(ShellApp& app)
{
    OpenShellWindow(app, window_id::k_DlgDeleteGear);
}

void Action_dlg_delete_gear_yes(ShellApp& app)
{
    Action_back(app);
    DeleteVariant(app);
}
