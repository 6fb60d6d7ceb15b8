/*
 * Checks the readers and lookups of the rule tables: movement, maneuvers, armor, weapons,
 * ammunition, ratings and hardpoints. Small text samples and hand-built binary bodies go through
 * the same Read method, and the lookups then show which rows were kept. Many samples hold one row
 * or value more than announced, to show that the declared count rules. Read returns 0 on success,
 * but the other codes differ in meaning between tables, and a failed read can leave new values
 * behind.
 */
#include "core/base/byte_writer.h"
#include "core/base/envelope.h"
#include "gamedata/hardpoint_tables.h"
#include "gamedata/rating_tables.h"
#include "gamedata/vehicle_tables.h"
#include "gamedata/weapon_tables.h"
#include "support/mutation.h"

#include <gtest/gtest.h>

namespace {

// Sizes 4 and 5 lie in both of the first two rows, so the order of rows matters. The fourth row
// exceeds entry_count, and Ground has no count at all.
constexpr std::string_view k_MaxMp = "Walker\n{\nentry_count 3\n"
                                     "{\nlower_size 1\nupper_size 5\nmaximum_mp 10\n}\n"
                                     "{\nlower_size 4\nupper_size 8\nmaximum_mp 12\n}\n"
                                     "{\nlower_size 20\nupper_size 20\nmaximum_mp 0x10\n}\n"
                                     "{\nlower_size 9\nupper_size 9\nmaximum_mp 99\n}\n}\n"
                                     "Ground\n{\n{\nlower_size 1\nupper_size 9\nmaximum_mp 9\n}\n}\n";
// Four rows of three columns. The second row lacks its last value, the third has one too many, and
// a fifth row follows that must be ignored.
constexpr std::string_view k_Ammo = "entry_count 4\nincrease_count 3\n{ : 1 : 2 : 3 ;\n* 4 * 5 ;\n : 7 : 8 : 9 : 10 ;\n"
                                    ": 10 : 11 : 12 ; : 13 ;\n}\n";
constexpr std::string_view k_Multipliers = "lower 0\nupper 3\n{ 1.0 , 1.5 , 2.0 , 2.5 , 3.0 }\n";
constexpr std::string_view k_RatingTexts
    = "2\n{ 5 \"five\" x \"All of it\" }\n{ 3 three y \"Less\" }\n{ 1 one z more }\n";
constexpr std::string_view k_HardpointTexts = "GEAR { hp1 \"Left arm\" HP2 \"Right arm\" HP3 \"Right arm\" }\n"
                                              "wheeled { HP1 nobody }\nvtol { GRE Rack }\n";

template <class Table> i32 ReadText(Table& table, std::string_view text)
{
    return table.Read(WrapPlainText(text));
}

// Wraps the numbers as consecutive 32-bit integers in a binary envelope. Tables made only of
// integers can be written this way; those with strings or floats need their own ByteWriter.
std::vector<u8> Binary(std::initializer_list<i32> numbers)
{
    ByteWriter body;
    for (const i32 number : numbers)
        body.WriteI32(number);
    return WrapBody(BodyFormat::Binary, body.GetBytes());
}

} // namespace

TEST(RulesTables, MovementFollowsTheFirstRowThatFits)
{
    MaxMpTable table;
    EXPECT_EQ(ReadText(table, k_MaxMp), 0);
    const struct
    {
        MovementType type;
        i32 size;
        i32 most;
    } k_Cases[] = {
        { MovementType::Walker, 4, 10 },
        { MovementType::Walker, 6, 12 },
        { MovementType::Walker, 20, 16 },
        { MovementType::Walker, 9, 0 }, // a row too many
        { MovementType::Ground, 4, 0 }, // no entry_count
        { MovementType::Submarine, 4, 0 },
    };
    for (const auto& c : k_Cases)
        EXPECT_EQ(table.GetMaxMp(c.type, c.size), c.most) << c.size;

    // An empty type keeps what it had.
    EXPECT_EQ(table.Read(Binary({ 0, 1, 2, 3, 7, 0, 0, 0 })), 0);
    EXPECT_EQ(table.GetMaxMp(MovementType::Walker, 4), 10);
    EXPECT_EQ(table.GetMaxMp(MovementType::Ground, 3), 7);
    EXPECT_EQ(table.Read(Binary({ 0, 0, 0, 0, 0, 0 })), 2);
    EXPECT_EQ(table.Read({}), 1);
}

TEST(RulesTables, BoundsOfManeuversAndArmor)
{
    ManeuverTable maneuvers;
    EXPECT_EQ(ReadText(maneuvers, "Walker\n{\nlower -3\nupper 4\n}\nGround { }\n"), 0);
    EXPECT_EQ(maneuvers.Get(MovementType::Walker).lower, -3);
    EXPECT_EQ(maneuvers.Get(MovementType::Walker).upper, 4);
    // Five pairs of lower and upper bounds. Hover is the third pair, 1 and 2.
    EXPECT_EQ(maneuvers.Read(Binary({ 0, 0, 0, 0, 1, 2, 0, 0, 0, 0 })), 0);
    EXPECT_EQ(maneuvers.Get(MovementType::Hover).upper, 2);

    ArmorTable armor;
    EXPECT_EQ(ReadText(armor, "max_rating\nGear 25\nWheeled 0x20\nwheel 7\n"), 0);
    EXPECT_EQ(armor.GetMaxRating(0), 25);
    EXPECT_EQ(armor.GetMaxRating(6), 32);
    EXPECT_EQ(armor.GetMaxRating(9), 0);
    // Ten numbers for nine types give an error, yet the first nine have already been stored: type
    // 8 now reads 9.
    EXPECT_EQ(armor.Read(Binary({ 1, 2, 3, 4, 5, 6, 7, 8, 9, 10 })), 2);
    EXPECT_EQ(armor.GetMaxRating(8), 9);
}

TEST(RulesTables, WeaponsAreFoundByTheirId)
{
    WeaponTable table;
    // Both spellings of vs lead to id 89, and the later line wins. Words where numbers belong do
    // not make the read fail.
    EXPECT_EQ(ReadText(table, "vs \"First\" 1 1.0 1\nVs \"Second one\" 012 0.5 3\nLAC \"\" none none none\n"), 0);
    EXPECT_EQ(table.At(89).name, "Second one");
    EXPECT_EQ(table.At(89).threat, 12); // decimal, whatever it begins with
    EXPECT_EQ(table.At(89).loadThreat, 0.5f);
    EXPECT_EQ(table.At(89).size, 3);
    // An id without a weapon yields an entry whose own id is -1, so callers can test for that
    // instead of a null pointer.
    for (const i32 id : { 0, 90, -1 })
        EXPECT_EQ(table.At(id).id, -1) << id;

    ByteWriter body;
    for (i32 id = 0; id < k_WeaponCount; ++id) {
        body.WriteI32(id);
        body.WriteString("name");
        body.WriteI32(id * 2);
        body.WriteF32(0.25f);
        body.WriteI32(1);
        body.WriteU32(0x1FFFF);
    }
    const std::vector<u8> image = WrapBody(BodyFormat::Binary, body.GetBytes());
    EXPECT_EQ(table.Read(image), 0);
    EXPECT_EQ(table.At(89).threat, 178);
    EXPECT_EQ(table.At(89).flags, 0x1FFFFu);
    ReadDamaged(image, [](auto bytes) { WeaponTable().Read(bytes); });
}

TEST(RulesTables, AmmunitionByWeaponAndRoom)
{
    AmmoLoadTable table;
    EXPECT_EQ(ReadText(table, k_Ammo), 0);
    // The row is size - 1 and the column is capacity - size, each held to the last one. Capacity 3
    // and size 2 give row 1, column 1, which is 5; capacity 20 and size 6 give row 5, held to 3,
    // and column 14, held to 2, which is 12. A size of 0 or one above the capacity gives 0.
    const struct
    {
        i32 capacity;
        i32 size;
        i32 load;
    } k_Cases[] = {
        { 10, 12, 0 }, { 5, 0, 0 }, { 1, 1, 1 }, { 3, 2, 5 }, { 4, 2, 0 }, // the file leaves it out
        { 20, 3, 9 },                                                      // the last column
        { 20, 6, 12 },                                                     // the last row and column
    };
    for (const auto& c : k_Cases)
        EXPECT_EQ(table.GetLoad(c.capacity, c.size), c.load) << c.capacity << ", " << c.size;

    EXPECT_EQ(table.Read(Binary({ 2, 2, 1, 2, 3, 4 })), 0);
    EXPECT_EQ(table.GetLoad(10, 9), 4);
    EXPECT_EQ(table.Read(Binary({ 1, 2, 1, 2 })), 0);
    EXPECT_EQ(table.GetLoad(9, 1), 0); // a single row counts as none
    // Both counts must come before the grid, because they decide how its values are placed.
    EXPECT_EQ(ReadText(table, "entry_count 4\n{ : 1 ; }\nincrease_count 3\n"), 2);
}

TEST(RulesTables, MultipliersOfRatings)
{
    RangeMultiplierTable table;
    EXPECT_EQ(ReadText(table, k_Multipliers), 0);
    // Starts at rating -1, hence the index of rating + 1. The bounds 0 to 3 take four values, so
    // the fifth one in the text, 3.0, is dropped and rating 4 reads 0.
    const f32 k_Values[] = { 0.0f, 1.0f, 1.5f, 2.0f, 2.5f, 0.0f };
    for (i32 rating = -1; rating <= 4; ++rating)
        EXPECT_EQ(table.At(rating), k_Values[rating + 1]) << rating;

    // Without spaces, "1.0,1.5" is one word that yields 1.0, so rating 2 gets nothing. Equal
    // bounds store no multiplier. Bounds after the list are an error. The widest bounds span more
    // than a 32-bit integer can hold, and no value is stored for them.
    const struct
    {
        std::string_view text;
        i32 result;
        f32 at1;
    } k_Cases[] = {
        { "lower 1\nupper 2\n{ 1.0,1.5 }\n", 0, 1.0f }, // marks stand apart
        { "lower 1\nupper 1\n{ 2.0 }\n", 0, 0.0f },
        { "lower 1\n{ 2.0 }\nupper 2\n", 2, 0.0f },
        { "lower -2147483648\nupper 2147483647\n{ 2.0 }\n", 0, 0.0f },
    };
    for (const auto& c : k_Cases) {
        RangeMultiplierTable fresh;
        EXPECT_EQ(ReadText(fresh, c.text), c.result) << c.text;
        EXPECT_EQ(fresh.At(1), c.at1) << c.text;
        EXPECT_EQ(fresh.At(2), 0.0f) << c.text;
    }
}

TEST(RulesTables, RangesOfRatings)
{
    RangeRatingTable table;
    EXPECT_EQ(ReadText(table, "upper 5 lower -2\n"), 0);
    EXPECT_EQ(table.lower, -2);
    // Bounds in the wrong order are reported with 2 but still stored, so the result code has to be
    // checked before they are used. A text with just one of them is refused as well.
    EXPECT_EQ(ReadText(table, "upper 5\nlower 7\n"), 2);
    EXPECT_EQ(table.lower, 7);
    EXPECT_EQ(table.upper, 5);
    EXPECT_EQ(ReadText(table, "upper 9\n"), 2);
    EXPECT_EQ(table.Read(Binary({ 1, 2, 3 })), 3);
}

TEST(RulesTables, TextsOfRatings)
{
    RatingDescTable table;
    EXPECT_EQ(ReadText(table, k_RatingTexts), 0);
    // Entries are looked up by the rating they begin with, not by their place: 5 comes first in
    // the text and 3 second.
    ASSERT_NE(table.Find(3), nullptr);
    EXPECT_EQ(table.Find(3)->notes, "Less");
    EXPECT_EQ(table.Find(5)->listText, "five");
    EXPECT_EQ(table.Find(1), nullptr); // one more than announced
    EXPECT_EQ(table.Find(0), nullptr);
}

TEST(RulesTables, MountsOfVehicles)
{
    HardpointDescTable table;
    EXPECT_EQ(ReadText(table, "FF\nVtol 3 FF T T\nGear 0\n"), 0);
    EXPECT_EQ(table.GetMounts(0).size(), 0u);
    EXPECT_EQ(std::vector(table.GetMounts(8).begin(), table.GetMounts(8).end()), (std::vector<u32> { 0, 1, 1 }));
    EXPECT_TRUE(table.GetMounts(9).empty());
    // Nine types, each with a count followed by its mounts: type 0 has one mount, of value 1, and
    // the other eight have none.
    EXPECT_EQ(table.Read(Binary({ 1, 1, 0, 0, 0, 0, 0, 0, 0, 0 })), 0);
    EXPECT_EQ(table.GetMounts(0)[0], HardpointDescTable::T);
}

TEST(RulesTables, TextsOfHardpoints)
{
    HardpointTextTable table;
    EXPECT_EQ(ReadText(table, k_HardpointTexts), 0);
    EXPECT_STREQ(table.GetHardpointText(0, 164), "Left arm");
    EXPECT_STREQ(table.GetHardpointText(8, 172), "Rack");
    // Hardpoints run from 164 to 172, so 163 and 173 fall just outside. Hardpoint 170 is in range,
    // but the gear block gives it no text.
    const std::pair<i32, i32> k_Missing[] = { { 9, 164 }, { -1, 164 }, { 0, 163 }, { 0, 173 }, { 0, 170 }, { 6, 164 } };
    for (const auto& [type, hardpoint] : k_Missing)
        EXPECT_EQ(table.GetHardpointText(type, hardpoint), nullptr) << type << ", " << hardpoint;

    // HP2 and HP3 share this text and the first match wins. The result is a hardpoint id, not an
    // index from 0, and the comparison respects case.
    EXPECT_EQ(table.FindHardpointColumn(0, "Right arm"), 165);
    EXPECT_EQ(table.FindHardpointColumn(0, "right arm"), -1);
    EXPECT_EQ(table.FindHardpointColumn(0, nullptr), -1);

    ByteWriter body;
    body.WriteU32(2);
    // Type 9 is out of range, but its strings must still be read past to reach type 6. Empty
    // strings count as no text, so lookups for them return null.
    for (const i32 type : { 9, 6 }) {
        body.WriteI32(type);
        for (i32 column = 0; column < k_HardpointCount; ++column)
            body.WriteString(column == 0 ? "Turret" : "");
    }
    const std::vector<u8> image = WrapBody(BodyFormat::Binary, body.GetBytes());
    EXPECT_EQ(table.Read(image), 0);
    EXPECT_STREQ(table.GetHardpointText(6, 164), "Turret");
    EXPECT_EQ(table.GetHardpointText(6, 165), nullptr);
    EXPECT_EQ(table.Read({}), 2);
    ReadDamaged(image, [](auto bytes) { HardpointTextTable().Read(bytes); });
}

TEST(RulesTables, DamagedFiles)
{
    // Each reader also gets the images meant for the other tables, so it meets well-formed
    // envelopes with contents of the wrong kind.
    const auto readAll = [](auto bytes) {
        MaxMpTable().Read(bytes);
        ManeuverTable().Read(bytes);
        ArmorTable().Read(bytes);
        WeaponTable().Read(bytes);
        AmmoLoadTable().Read(bytes);
        RangeMultiplierTable().Read(bytes);
        RangeRatingTable().Read(bytes);
        RatingDescTable().Read(bytes);
        HardpointDescTable().Read(bytes);
        HardpointTextTable().Read(bytes);
    };
    for (const std::string_view text : { k_MaxMp, k_Ammo, k_Multipliers, k_RatingTexts, k_HardpointTexts })
        ReadDamaged(WrapPlainText(text), readAll);
    ReadDamaged(Binary({ 2, 2, 1, 1, 1, 0, 0, 0, 1, 2, 0, 0 }), readAll);
}
