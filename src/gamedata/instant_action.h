// The battle that the player put together last, kept in INSTANTA.SGM.
#pragma once

#include "gamedata/saved_game_record.h"

class ConfigEntryArray;
class GearDatabase;

inline constexpr i32 k_InstantActionRows = 5;

struct InstantActionRecord
{
    i32 terrain; // row of the terrain list, -1: none
    u32 fireTeams;
    SavedCharacterEntry sides[2][k_InstantActionRows]; // the player's, the enemy's
};
static_assert(sizeof(InstantActionRecord) == 8248);

// The controls of the instant-action page. A page without a control answers with nothing.
class InstantActionView
{
public:
    virtual ~InstantActionView() = default;
    virtual void SetRowSwitch(i32 side, i32 row, bool on) = 0;
    virtual void SetFireTeams(u32 count) = 0;
    virtual void SelectTerrain(i32 row) = 0; // and from now on one row stays selected
    virtual std::optional<u32> GetFireTeams() const = 0;
    virtual std::optional<i32> GetTerrain() const = 0; // -1: none is selected
};

struct InstantAction
{
    GearDatabase& gears;
    ConfigEntryArray& player;
    ConfigEntryArray& enemy;
    InstantActionView& view;
};

i32 LoadInstantAction(const InstantAction& battle); // 0; -1 when there is no such file: nothing has changed then
i32 SaveInstantAction(const InstantAction& battle); // 0; -1 when it could not be written
