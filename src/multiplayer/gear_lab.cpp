/*
 * Connects the player's network profile with the shell's gear editor. RebuildNetCatalogs fills the
 * catalog from the gear database, FindNetVehicle copies the profile's machine into g_NetVehicle,
 * EditNetVehicle opens the editor on that copy, and TakeNetVehicle puts the result back into the
 * profile. The find has to succeed before the edit.
 */
#include "multiplayer/gear_lab.h"

#include "core/base/debug_log.h"
#include "core/base/run_reset.h"
#include "gamedata/gear_database.h"
#include "net/gear_catalog.h"
#include "net/player_profile.h"
#include "shell/navigation.h"
#include "shell/screens/actions.h"
#include "shell/screens/gear_editor.h"
#include "shell/shell_app.h"

static GearVariant g_NetVehicle;

static const RunReset k_Reset { [] { g_NetVehicle = {}; } };

void RebuildNetCatalogs(ShellApp& app)
{
    // Emptied first, so without a database the catalog stays empty.
    g_GearCatalog.DeleteEntries();
    const GearDatabase* gears = app.GetData().GetGearDatabase();
    if (gears == nullptr)
        return;
    for (const ChassisEntry& chassis : gears->gearInventory.GetChassis()) {
        if (chassis.availability != Availability::Multi)
            continue;
        g_GearCatalog.AddEntry(chassis.name);
        for (const VariantRecord& variant : chassis.variants) {
            if (!variant.hidden)
                g_GearCatalog.AddVariant(variant.name, variant.fixed);
        }
    }
}

// The one that he has chosen, or the first one of its chassis.
static const GearCatalogVariant* FindChosenVariant(i32 gear)
{
    const GearCatalogEntry* entry = g_GearCatalog.GetEntry(gear);
    if (entry == nullptr)
        return nullptr;
    // A variant name that is no longer in the catalog leads to the first variant instead of a
    // failure.
    const GearCatalogVariant* chosen
        = entry->GetVariant(g_GearCatalog.FindVariant(gear, g_NetLocalProfile.GetVariantName()));
    return chosen != nullptr ? chosen : entry->GetVariant(0);
}

bool FindNetVehicle(ShellApp& app)
{
    const i32 gear = g_NetLocalProfile.GetGearIndex();
    const GearCatalogVariant* variant = FindChosenVariant(gear);
    GearDatabase* gears = app.GetData().GetGearDatabase();
    const GearVariant* vehicle = variant != nullptr && gears != nullptr
        ? gears->variants.SelectVariant(g_GearCatalog.GetEntry(gear)->name, variant->name)
        : nullptr;
    if (vehicle == nullptr) {
        DebugLog("There is no machine \"%s\"", g_NetLocalProfile.GetGearName().c_str());
        return false;
    }
    g_NetLocalProfile.SetGearIndex(gear);
    // May differ from the old name when the first variant has stepped in.
    g_NetLocalProfile.SetVariantName(variant->name);
    g_NetVehicle = *vehicle;
    return true;
}

void EditNetVehicle(ShellApp& app)
{
    // The editor gets the address, so the copy has to outlive this call.
    OpenGearEditor(app, &g_NetVehicle);
}

void TakeNetVehicle(ShellApp& app)
{
    // Comes first, so that the name is looked up in a catalog that knows what the editor has
    // changed.
    RebuildNetCatalogs(app);
    g_NetLocalProfile.SetGearIndex(g_GearCatalog.FindByName(g_NetVehicle.chassisName));
    g_NetLocalProfile.SetVariantName(g_NetVehicle.variantName);
}

void LeaveGearLab(ShellApp& app)
{
    if (IsEscapeOpen())
        ToggleEscapeWindow(app);
    // Stops as well when no page is left, even if the flag is still set.
    while (app.GetFlag(app_flag::k_GearEditor) && !g_Pages.empty())
        Action_back(app); // the last step enters the front end again
}
