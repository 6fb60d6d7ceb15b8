/*
 * Holds the keyword tables and walks a text with them. NextKeyword cuts one word after another off
 * the front of the caller's cursor, looks each up, and returns the token of the first one the
 * table knows. The cursor is the only state, so a caller may switch tables or read a plain value
 * between two calls. NextInBlock builds on it and turns the closing brace into an end, which lets
 * a loop over a block stop by itself.
 */
#include "gamedata/keywords.h"

#include "core/base/text.h"

namespace {

// clang-format off
constexpr KeywordEntry k_GearFileRows[] = {
    { "}", 1 }, { "{", 2 }, { "Geometry_Files", 156 }, { "Alternate_Geometry", 157 }, { "Alg", 158 },
    { "MAX_RADIUS", 159 }, { "Animations_Script", 160 }, { "Targeting_ID:", 346 }, { "Script_File", 161 },
    { "Hard_Point", 162 }, { "Damage_Hierarchy", 133 }, { "Part", 134 }, { "DamageMap", 135 }, { "Sound_File", 163 },
    { "HP1", 164 }, { "HP2", 165 }, { "HP3", 166 }, { "HP4", 167 }, { "HP5", 168 }, { "HP6", 169 }, { "HP7", 170 },
    { "HP8", 171 }, { "GRE", 172 }, { "Damages", 173 }, { "Destruction", 174 }, { "Motor", 175 }, { "Steps", 176 },
    { "Wheels", 177 }, { "LightAutoCanon", 179 }, { "MissileLauncher", 180 }, { "LightMachineGun", 181 },
    { "HeavyMachineGun", 182 }, { "LaserCanon", 183 }, { "SniperLaserCanon", 184 },
    { "ArtilleryStrikeLaserCanon", 331 }, { "HeavyLaserCanon", 185 }, { "SwarmMissileLauncher", 186 },
    { "GuidedMissileLauncher", 187 }, { "MortarLauncher", 188 }, { "GuidedMortarLauncher", 189 }, { "RailGun", 191 },
    { "Particle_Accelerator", 330 }, { "GatlingLaserCanon", 190 }, { "Grenade", 192 }, { "HandHand", 193 },
    { "Sword", 194 }, { "BattleAxe", 195 }, { "Detection", 136 }, { "IR/UV", 137 }, { "Radar", 138 }, { "Heat", 139 },
    { "Ultrasonic", 140 }, { "Motion", 141 }, { "Magnetic", 142 }, { "Stats", 143 }, { "Sensors", 144 },
    { "FireControl", 145 }, { "Armor", 146 }, { "Size", 147 }, { "Maneuverabilty", 148 }, { "Movement1", 149 },
    { "Movement2", 150 }, { "MaxWalkSpeed", 151 }, { "MaxRunSpeed", 152 }, { "LeftFootSound", 153 },
    { "RightFootSound", 154 }, { "PerksFlaws", 155 }, { "Detailled_Map", 178 },
};

// The weapons run without a gap from 6 to 95, which makes ids 0 to 89: AAM is 6 - 6 = 0, VS is 95
// - 6 = 89. A gap or a swap would shift the ids.
constexpr KeywordEntry k_WeaponRows[] = {
    { "}", 1 }, { "{", 2 }, { "*", 3 }, { ";", 4 }, { "entry_count", 5 }, { "AAM", 6 }, { "ABM", 7 }, { "AGM", 8 },
    { "AGM2", 9 }, { "APGL", 10 }, { "APM", 11 }, { "ATM", 12 }, { "CS", 13 }, { "DPG", 14 }, { "FGC", 15 },
    { "HAAC", 16 }, { "HAC", 17 }, { "HAG", 18 }, { "HATM", 19 }, { "HBZK", 20 }, { "HFG", 21 }, { "HFL", 22 },
    { "HFM", 23 }, { "HG", 24 }, { "HGL", 25 }, { "HGLC", 26 }, { "HGM", 27 }, { "HHG", 28 }, { "HIRP24", 29 },
    { "HIRP48", 30 }, { "HLC", 31 }, { "HMG", 32 }, { "HPA", 33 }, { "HPLC", 34 }, { "HPZ", 35 }, { "HRF", 36 },
    { "HRG", 37 }, { "HRP24", 38 }, { "HRP48", 39 }, { "HWG", 40 }, { "HWP", 41 }, { "IRP10", 42 }, { "IRP20", 43 },
    { "IRP30", 44 }, { "LAAC", 45 }, { "LAC", 46 }, { "LAG", 47 }, { "LBZK", 48 }, { "LFG", 49 }, { "LFL", 50 },
    { "LFM", 51 }, { "LGL", 52 }, { "LGM", 53 }, { "LLC", 54 }, { "LMG", 55 }, { "LPA", 56 }, { "LPLC", 57 },
    { "LPZ", 58 }, { "LRF", 59 }, { "LRG", 60 }, { "LRP16", 61 }, { "LRP24", 62 }, { "LRP32", 63 }, { "LRP8", 64 },
    { "MAAC", 65 }, { "MAC", 66 }, { "MAG", 67 }, { "MBZK", 68 }, { "MFL", 69 }, { "MFM", 70 }, { "MPA", 71 },
    { "MPZ", 72 }, { "MRF", 73 }, { "MRG", 74 }, { "MRP18", 75 }, { "MRP36", 76 }, { "MRP9", 77 }, { "RFB", 78 },
    { "SC", 79 }, { "SDG", 80 }, { "SLC", 81 }, { "VA", 82 }, { "VB", 83 }, { "VHAC", 84 }, { "VHAG", 85 },
    { "VHFG", 86 }, { "VLAC", 87 }, { "VLFG", 88 }, { "VLMG", 89 }, { "VLRF", 90 }, { "VLRP128", 91 },
    { "VLRP32", 92 }, { "VLRP8", 93 }, { "VR", 94 }, { "VS", 95 },
};

// The rows are not in the order of their tokens, so the id has to come from the token and not from
// the position: Amphibious is the second row, but its id is 30 - 3 = 27. HEAT is 15 here, while
// the same word means 139 in the gear file table, so the table has to fit the block being read.
constexpr KeywordEntry k_PerkFlawRows[] = {
    { "AmmoFuel", 3 }, { "Amphibious", 30 }, { "BackupComm", 4 }, { "BackupFireCtrl", 5 }, { "BackupLife", 6 },
    { "BackupSensors", 7 }, { "BattleArm", 8 }, { "EasyModification", 9 }, { "EjectionSystem", 10 }, { "ECM", 11 },
    { "ECCM", 12 }, { "EmergencyMed", 13 }, { "HaywireRes", 14 }, { "HEAT", 15 }, { "HostileProtec", 16 },
    { "JumpJets", 17 }, { "LifeSupport", 18 }, { "ManipulatorArm", 19 }, { "ArmorFront", 20 }, { "ArmorRear", 21 },
    { "ArmorRight", 22 }, { "ArmorLeft", 23 }, { "ReinforcedChas", 24 }, { "ReinforcedCrew", 25 },
    { "RuggedMovement", 26 }, { "ShieldedWeapon", 27 }, { "SniperSystem", 28 }, { "Stealth", 29 },
    { "TargetDesign", 31 }, { "ZeroG", 32 }, { "DefActiveSens", 33 }, { "DefFireControl", 34 }, { "ExposedAUX", 35 },
    { "ExposeFireCont", 36 }, { "ExposeCrew", 37 }, { "ExposeMovement", 38 }, { "FragileChassis", 39 },
    { "HazardAmmo", 40 }, { "LargeSensor", 41 }, { "SensorDependent", 42 }, { "Haywire", 43 }, { "WeakFront", 44 },
    { "WeakRear", 45 }, { "WeakRight", 46 }, { "WeakLeft", 47 }, { "}", 1 }, { "{", 2 },
};
// clang-format on

} // namespace

// Set up at compile time, so that static objects in other files can use the tables while they are
// being built themselves.
constinit const KeywordTable k_GearFileKeywords = k_GearFileRows;
constinit const KeywordTable k_WeaponTokens = k_WeaponRows;
constinit const KeywordTable k_PerkFlawKeywords = k_PerkFlawRows;

const KeywordEntry* LookupKeyword(KeywordTable table, std::string_view word)
{
    for (const KeywordEntry& entry : table) {
        // The whole word has to match: "HaywireRes" does not find "Haywire".
        if (EqualsNoCase(entry.name, word))
            return &entry;
    }
    return nullptr;
}

// With the gear file table, "{ HP1 foo }" gives 2, 164 and 1, then 0. As 0 means the end, no table
// may use it as a token.
i32 NextKeyword(KeywordTable table, std::string_view& cursor)
{
    for (;;) {
        cursor = SkipBlanks(cursor);
        // A zero byte ends the text even when more follows. The cursor stays on it, so further
        // calls give 0 again.
        if (cursor.empty() || cursor.front() == '\0')
            return keyword::k_End;

        // The first character belongs to the word in any case, so each round moves the cursor on.
        std::size_t length = 1;
        // A brace at the front is cut off alone: "}HP2" gives 1 and then 165. Inside a word it
        // does not split: "HP2}" is one unknown word, and the block stays open.
        if (cursor.front() != '{' && cursor.front() != '}') {
            while (length < cursor.size() && cursor[length] != '\0' && !IsBlank(cursor[length]))
                ++length;
        }
        const std::string_view word = cursor.substr(0, length);
        // Done before the lookup, so that unknown words are consumed too.
        cursor.remove_prefix(length);
        if (const KeywordEntry* entry = LookupKeyword(table, word))
            return entry->token;
    }
}

// The table needs "}" as token 1. In a table that gives 1 to another word, that word would end the
// block.
i32 NextInBlock(KeywordTable table, std::string_view& cursor)
{
    const i32 token = NextKeyword(table, cursor);
    // Depth is not counted. An inner "{" comes back as 2, and its "}" ends the loop unless the
    // caller reads that inner block itself. The caller cannot tell a closed block from a text that
    // ran out.
    return token != keyword::k_Close ? token : keyword::k_End;
}
