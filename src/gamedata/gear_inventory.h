// Every chassis of the game with the names of its variants: those that came with the game (GRINVTRY), and those that
// the player saved (a file for each chassis).
#pragma once

#include "core/base/types.h"

#include <deque>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class ByteReader;
class GameFiles;

struct VariantRecord
{
    bool hidden = false; // lists leave it out
    bool fixed = false;  // came with the game: can be neither overwritten nor removed
    std::string name;
    std::string fileName; // of its .VAR file, without folder and extension

    bool operator==(const VariantRecord&) const = default;
};

enum class SecondaryMovement : i32 { None, Skate, Hover };
enum class Availability : i32 { None, Single, Multi };
enum class WeightGroup : i32 { None, Light, Medium, Heavy, Assault };

// How far the editor lets the player go. They follow from the weight group.
struct ChassisLimits
{
    i32 movement1 = 0;
    i32 movement2 = 0;
    i32 armor = 0;
    i32 sensors = 0;
    i32 maneuverability = 0;
    i32 fireControl = 0;
};

struct ChassisEntry
{
    u32 number = 0; // names its file: counted from 1 in the order of GRINVTRY
    std::string name;
    std::string launchName; // what the game calls it
    SecondaryMovement secondaryMovement = SecondaryMovement::None;
    Availability availability = Availability::None;
    WeightGroup weightGroup = WeightGroup::None;
    ChassisLimits limits;
    i32 type = 0; // kind of vehicle, 0 to 8: gear, small gear, large gear, strider, frame, mount, wheel, hover, vtol
    u16 hardpoints = 0; // bit 0 is HP1
    std::string picture;
    std::string notes;
    std::vector<VariantRecord> variants;

    // Any letter case; null when there is none. The record stays where it is until a variant comes or goes.
    const VariantRecord* FindVariant(std::string_view variantName) const;
    const VariantRecord* FindVariantByFileName(std::string_view fileName) const;
};

class GearInventory
{
public:
    explicit GearInventory(GameFiles& files) // which outlive it
        : m_files(files)
    { }

    // Both: 0, 1 without an image or with one that does not add up, 2 for a format nobody knows. What was read stays.
    i32 Read(std::span<const u8> image);
    i32 ReadChassisEntries(u32 number, std::span<const u8> image); // the player's variants of one chassis

    // The file of these variants, also with what other programs have done to it: as ReadChassisEntries; -1 without one.
    i32 ReadInventoryEntry(const ChassisEntry& chassis);
    i32 WriteInventoryEntry(const ChassisEntry& chassis) const; // 2 on failure

    const std::deque<ChassisEntry>& GetChassis() const { return m_chassis; } // they keep their addresses
    const ChassisEntry* FindChassis(std::string_view name) const;            // any letter case; null when there is none
    const ChassisEntry* FindChassisByLaunchName(std::string_view name) const;

    // 0; 2 a name is missing, 3 no such chassis, 4 it has such a variant.
    i32 AddVariantRecord(std::string_view chassisName, const VariantRecord& record);
    // 0; -1 no such variant, 2 a name is missing, 5 it came with the game.
    i32 RemoveVariantRecord(std::string_view chassisName, std::string_view variantName);

    // The next new .VAR file is named by a counter, which has a file of its own.
    std::string TakeFileName();
    void ReadVariantCounter(); // without a file the number stays
    bool SaveVariantCounter() const;

private:
    ChassisEntry* FindOwnChassis(std::string_view name);
    ChassisEntry& AddChassis();
    void ParseText(std::string_view text);
    void ParseChassis(std::string_view& text);
    void ParseBinary(ByteReader& reader);

    GameFiles& m_files;
    u32 m_nextFileNumber = 0;
    std::deque<ChassisEntry> m_chassis;
    std::string m_counterFile;
};
