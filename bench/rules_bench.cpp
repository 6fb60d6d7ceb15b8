// How long the shell takes to read the rules of the sample game, and to rate a vehicle by them.
#include "gamedata/game_characters.h"
#include "gamedata/game_files.h"
#include "gamedata/gear_database.h"
#include "gamedata/mission_database.h"
#include "gamedata/threat_value.h"
#include "media/resources/shell_resource_cache.h"
#include "sample_game.h"

#include <benchmark/benchmark.h>

namespace {

// What every start reads.
struct Tables
{
    // Runs when all members stand, so the files and the database are ready for it.
    Tables() { database.Load(); }

    ShellResourceCache cache { "KX3SHELL.PRJ", "CACHE.INI" };
    GameFiles files;
    // Is built from the files, which must stay declared above it.
    GearDatabase database { files };
};

void LoadTables(benchmark::State& state)
{
    UseSampleGame();
    // A temporary, built and torn down within the pass, so the time includes freeing the tables.
    for (auto _ : state)
        Tables();
}
BENCHMARK(LoadTables)->Name("rules/tables")->Unit(benchmark::kMillisecond);

// Beside that every version of every machine, every character and every mission.
void LoadAll(benchmark::State& state)
{
    UseSampleGame();
    for (auto _ : state) {
        // New tables for each pass, so what the lookups leave in them does not carry over to the
        // next.
        Tables tables;
        GearDatabase& database = tables.database;
        for (const ChassisEntry& chassis : database.gearInventory.GetChassis()) {
            // Looks each version up by the names of chassis and record. DoNotOptimize keeps the
            // compiler from dropping a result that nobody uses.
            for (const VariantRecord& record : chassis.variants)
                benchmark::DoNotOptimize(database.variants.FindVariant(chassis.name, record.name));
        }
        GameCharacters characters(tables.files);
        characters.LoadGameCharacters();
        for (const TxtEntry& entry : characters.GetTable())
            benchmark::DoNotOptimize(characters.FindByName(nullptr, entry.key));
        for (const char* list : { "SPRMSNDB", "SPTMSNDB" }) {
            // A database of its own for each of the two lists, so the second does not add to the
            // first.
            MissionDatabase missions(tables.files);
            missions.LoadMissionDatabase(list);
            for (const MissionListEntry& entry : missions.GetEntries())
                benchmark::DoNotOptimize(missions.FindMission(entry.key));
        }
    }
}
BENCHMARK(LoadAll)->Name("rules/all")->Unit(benchmark::kMillisecond);

// One vehicle after the other.
void RateVehicle(benchmark::State& state)
{
    UseSampleGame();
    Tables tables;
    GearDatabase& database = tables.database;
    // Gathered before the loop, so that the lookups are not timed. The tables must stay alive as
    // long as these pointers are used.
    std::vector<const GearVariant*> vehicles;
    for (const ChassisEntry& chassis : database.gearInventory.GetChassis()) {
        for (const VariantRecord& record : chassis.variants)
            vehicles.push_back(database.variants.FindVariant(chassis.name, record.name));
    }
    std::size_t next = 0;
    // Goes round the list: with three vehicles 0, 1, 2, then 0 again. The time is thus a mean over
    // different vehicles, and the list must hold at least one.
    for (auto _ : state)
        benchmark::DoNotOptimize(ComputeThreatValue(database, vehicles[next++ % vehicles.size()], 0));
}
BENCHMARK(RateVehicle)->Name("rules/threat")->Unit(benchmark::kMicrosecond);

} // namespace
