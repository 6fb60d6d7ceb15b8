#pragma once

#include "gamedata/gear_variant.h"
#include "packer/recipes.h"

#include <utility>

class GearDatabase;
struct ChassisEntry;

enum class Strictness { Fit, Refuse }; // what does not fit the machine: made to fit, or a mistake

// Fits a machine with what the rules let it have. The recipe of each change is named where it cannot be made.
class MachineFitter
{
public:
    MachineFitter(const GearDatabase& rules, const ChassisEntry& chassis)
        : m_rules(rules)
        , m_chassis(chassis)
    { }

    // NAME=VALUE, as kits.txt explains it.
    void Change(const Recipe& recipe, const std::string& change, Strictness strictness);
    void SetStat(const Recipe& recipe, Stat stat, i32 value, Strictness strictness);

    GearVariant variant;

private:
    std::pair<i32, i32> GetBounds(Stat stat) const; // how far the workshop lets the player go
    void Mount(const Recipe& recipe, const std::string& place, const std::string& weapon, Strictness strictness);
    i32 GetLoads(const Recipe& recipe, i32 weapon, i32 wanted, Strictness strictness) const;
    void AddPerk(const Recipe& recipe, const std::string& name, i32 rating, Strictness strictness);

    const GearDatabase& m_rules;
    const ChassisEntry& m_chassis;
};
