// What the shell knows of one mission: its texts and films, who may fly it and with what (.MSN files).
#pragma once

#include "core/base/types.h"
#include "gamedata/keywords.h"

#include <array>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class ByteReader;

enum class MissionOutcome : i32 { Failure, PartialSuccess, Success };

extern const KeywordTable k_MissionKeywords;

struct MissionVideo
{
    std::string name;
    i32 width = 0;
    i32 height = 0;
};

struct MissionCharacter
{
    std::string name;
    bool mustFly = false;
};

struct MissionRecord
{
    i32 Read(std::span<const u8> image); // 0; 1 when something is left over, 2 without an image or for another format

    // By the number of the outcome; null for any other.
    const char* GetDebriefText(i32 outcome) const;
    const char* GetResultText(i32 outcome) const; // the mission that follows

    // mustFly, which may be null, is told whether the mission needs him.
    bool IsCharacterAllowed(std::string_view name, bool* mustFly = nullptr) const;
    bool IsWeaponAllowed(i32 weapon) const;

    std::string title;
    std::string fileName; // what the game is started with
    std::string brief;
    std::string briefVideo;
    std::string briefImage;
    std::array<std::string, 3> debriefs; // by MissionOutcome
    std::array<std::string, 3> results;  // the missions that follow, by MissionOutcome
    MissionVideo intro;
    MissionVideo outro;

    i32 squadLimit = 1; // slots, the player's among them
    i32 squadMinimum = 1;
    bool everyCharacterAllowed = true;
    std::vector<MissionCharacter> allowedCharacters;
    i32 suspensionPeriod = 1; // how many missions the wounded sit out

    std::array<std::string, 2> requiredGear; // the player's chassis and variant
    std::string squad;
    std::string gears;
    std::string weapons;
    i32 squadThreatLimit = 0;
    i32 gearThreatLimit = 0;
    std::array<bool, k_WeaponCount> weaponFilter {}; // which may be fitted
    bool space = false;

private:
    void ParseText(std::string_view text);
    void ParseBinary(ByteReader& reader);
    void ReadResult(std::string_view& text);
    void ReadAllowedCharacters(std::string_view& text);
    void ReadWeaponFilter(std::string_view& text);
};
