/*
 * Checks that perk and flaw records are read correctly from text and binary images, and that
 * ratings pack into the two 32-bit words of a gear variant. The two sides meet in the last test,
 * where the ids listed in a variant decide which ratings it keeps and an inventory decides which
 * ids stay. Read returns 0 on success.
 */
#include "core/base/byte_writer.h"
#include "core/base/envelope.h"
#include "gamedata/gear_variant.h"
#include "gamedata/perk_flaw_inventory.h"
#include "support/mutation.h"

#include <gtest/gtest.h>

namespace {

std::vector<u8> Text(std::string_view body)
{
    return WrapPlainText(body);
}

PerkFlawInventory MakeFullInventory()
{
    std::string text;
    for (const KeywordEntry& entry : k_PerkFlawKeywords) {
        if (entry.token >= k_FirstPerkFlawToken)
            text += std::string(entry.name) + " \"a name\" row 2 \"what it does\"\n";
    }
    PerkFlawInventory inventory;
    EXPECT_EQ(inventory.Read(Text(text)), 0);
    return inventory;
}

} // namespace

TEST(PerkFlawInventory, ListsLeaveOutTheManipulatorArm)
{
    // One id below 17 is skipped, so place 16 counted from 0 holds 17. Nothing is skipped from 30
    // on, so place 14 there is 44, the last id. CountListed takes an exclusive end: 0 to 20 spans
    // 20 ids, less one.
    const PerkFlawInventory inventory = MakeFullInventory();
    EXPECT_EQ(inventory.GetListedId(0, 16), 17);
    EXPECT_EQ(inventory.GetListedId(30, 14), 44);
    EXPECT_EQ(inventory.GetListedId(30, 15), -1);
    EXPECT_EQ(inventory.CountListed(0, 20), 19);
    EXPECT_EQ(inventory.CountListed(30, 30), 0);
    EXPECT_EQ(inventory.Find(45), nullptr);
    EXPECT_EQ(inventory.Find(-1), nullptr);
}

TEST(PerkFlawInventory, TextEndsAtABrace)
{
    PerkFlawInventory inventory;
    // Keywords match in either case, and a later record replaces an earlier one of the same id.
    // The brace ends the text even inside quotes, so Stealth, id 26, is not reached.
    EXPECT_EQ(inventory.Read(Text("ECM a b 3 \"first\" ecm \"x y\" z 2 \"last}\" Stealth a b 1 c\n")), 0);
    ASSERT_TRUE(inventory.Has(8));
    EXPECT_EQ(inventory.Find(8)->name, "x y");
    EXPECT_EQ(inventory.Find(8)->description, "last");
    EXPECT_FALSE(inventory.Has(26));
    EXPECT_EQ(inventory.Read({}), 1);
    EXPECT_EQ(inventory.Read(WrapBody(BodyFormat { 'x' }, {})), 2);
}

TEST(PerkFlawInventory, BinaryRecordsOfOtherGamesAreSkipped)
{
    ByteWriter body;
    // Id 60 is out of range, but its fields must still be consumed, or the record of id 4 would be
    // read from the wrong offset.
    for (const i32 id : { 60, 4 }) {
        body.WriteI32(id);
        body.WriteString("name");
        body.WriteString("row");
        body.WriteI32(1);
        body.WriteString("text");
    }
    const std::vector<u8> image = WrapBody(BodyFormat::Binary, body.GetBytes());
    PerkFlawInventory inventory;
    EXPECT_EQ(inventory.Read(image), 0);
    EXPECT_TRUE(inventory.Has(4));
    EXPECT_EQ(inventory.CountListed(0, 4), 0);
    ReadDamaged(image, [](auto bytes) { PerkFlawInventory().Read(bytes); });
}

TEST(GearVariant, RatingsKeepToTheirPlaces)
{
    // Id 12 has four bits starting at bit 18, so 15 becomes 15 << 18 = 0x3C0000. For id 8 a 9 is
    // too large and comes back as 1. Ids 45 and -1 change neither word and read as -1.
    const struct
    {
        i32 id;
        i32 value;
        u32 word0;
        u32 word1;
        i32 read;
    } k_Cases[] = {
        { 12, 15, 0x3C0000, 0, 15 },
        { 27, 1, 0x2, 0, 1 },
        { 8, 9, 0x400, 0, 1 },
        { 44, 1, 0, 0x80000000, 1 },
        { 45, 1, 0, 0, -1 },
        { -1, 1, 0, 0, -1 },
    };
    for (const auto& c : k_Cases) {
        PerkRatings ratings {};
        SetPerkRating(ratings, c.id, c.value);
        EXPECT_EQ(ratings[0], c.word0) << c.id;
        EXPECT_EQ(ratings[1], c.word1) << c.id;
        EXPECT_EQ(GetPerkRating(ratings, c.id), c.read) << c.id;
    }

    // No two places overlap, and together they fill both words.
    PerkRatings all {};
    for (i32 id = 0; id < k_PerkFlawCount; ++id) {
        const PerkRatings before = all;
        SetPerkRating(all, id, (1 << GetPerkRatingBits(id)) - 1);
        EXPECT_TRUE(before != all) << id;
    }
    EXPECT_EQ(all, (PerkRatings { 0xFFFFFFFF, 0xFFFFFFFF }));
}

TEST(GearVariant, RatingsFollowTheListAndTheInventory)
{
    GearVariant variant;
    variant.perkFlaws.ids[0] = 8;
    variant.perkFlaws.ids[1] = 40;
    SetPerkRating(variant.perkFlaws.ratings, 26, 3);
    // Ids 8 and 40 are listed but unrated, and 26 is rated but unlisted: two ratings set and one
    // cleared make 3.
    EXPECT_EQ(SyncPerkRatings(variant), 3u);
    EXPECT_EQ(GetPerkRating(variant.perkFlaws.ratings, 8), 1);
    EXPECT_EQ(GetPerkRating(variant.perkFlaws.ratings, 26), 0);

    PerkFlawInventory inventory;
    inventory.Read(Text("ECM a b 3 c\n"));
    EXPECT_EQ(PrunePerkFlaws(variant, inventory), 1u);
    EXPECT_EQ(variant.perkFlaws.ids[1], -1);
    EXPECT_EQ(variant.perkFlaws.ratings[1], 0u);
}
