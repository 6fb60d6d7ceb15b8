/*
 * Moves the instant-action battle between its file, the two tables of entries and the controls of
 * the page. One record is shared by loading and saving, so whatever the tables or the page cannot
 * supply on saving keeps its earlier value. Loading first brings back vehicles that the database
 * lacks, then fills the rows and sets the controls.
 */
#include "gamedata/instant_action.h"

#include "core/base/result.h"
#include "core/base/run_reset.h"
#include "core/base/text.h"
#include "gamedata/config_entry.h"
#include "gamedata/gear_database.h"
#include "gamedata/scrambled_file.h"

static constexpr std::string_view k_FileName = "INSTANTA.SGM";

// What the page does not tell stays as it was loaded or saved last.
static InstantActionRecord g_InstantActionRecord {};
static const RunReset k_Reset { [] { g_InstantActionRecord = {}; } };

i32 LoadInstantAction(const InstantAction& battle)
{
    InstantActionRecord& record = g_InstantActionRecord;
    if (!ReadRecordFile(k_FileName, &record))
        return result::k_Failed;
    for (const auto& side : record.sides) {
        for (const SavedCharacterEntry& saved : side) {
            // The player may have changed it since. The copy serves when he has scrapped it.
            const std::string chassis = GetField(saved.gear.chassisName), variant = GetField(saved.gear.variantName);
            if (battle.gears.variants.FindVariant(chassis, variant) == nullptr)
                RestoreGear(battle.gears, saved.gear);
        }
    }

    // The order matches the record: side 0 is the player's, side 1 the enemy's.
    ConfigEntryArray* const tables[] = { &battle.player, &battle.enemy };
    for (i32 side = 0; side < 2; ++side) {
        for (i32 row = 0; row < k_InstantActionRows; ++row) {
            const SavedCharacterEntry& saved = record.sides[side][row];
            if (ConfigEntry* entry = tables[side]->At(row))
                SetGear(*entry, saved.gear, battle.gears);
            // Set even when the table has no such row. Any state other than InUse switches the row
            // off.
            battle.view.SetRowSwitch(side, row, saved.status == static_cast<i32>(EntryState::InUse));
        }
    }
    battle.view.SetFireTeams(record.fireTeams);
    battle.view.SelectTerrain(record.terrain);
    return result::k_Ok;
}

i32 SaveInstantAction(const InstantAction& battle)
{
    InstantActionRecord& record = g_InstantActionRecord;
    ConfigEntryArray* const tables[] = { &battle.player, &battle.enemy };
    for (i32 side = 0; side < 2; ++side) {
        for (i32 row = 0; row < k_InstantActionRows; ++row) {
            SavedCharacterEntry& saved = record.sides[side][row];
            // A row that the table lacks keeps what the record held for it.
            const ConfigEntry* entry = tables[side]->At(row);
            if (entry == nullptr)
                continue;
            saved.status = static_cast<i32>(entry->state);
            // Without a recorded vehicle the earlier one stays, while the status above is already
            // the new one.
            if (const auto gear = RecordGear(battle.gears, entry->chassisName, entry->variantName))
                saved.gear = *gear;
        }
    }
    // A page without the control gives no value, and the record's own is written back.
    record.fireTeams = battle.view.GetFireTeams().value_or(record.fireTeams);
    record.terrain = battle.view.GetTerrain().value_or(record.terrain);
    // The shared record keeps the new values even if writing fails.
    return WriteRecordFile(k_FileName, record) ? result::k_Ok : result::k_Failed;
}
