/*
 * Checks the inventory of chassis and their variants: reading it from text and binary files,
 * adding and removing records, and giving out names for new vehicle files. Records read from the
 * game's inventory are fixed, while those added for the player are not, and this decides what may
 * be removed and what goes into the player's list of a chassis. Each such list is a file named by
 * the number of the chassis, which another inventory can read back and add to its own records.
 */
#include "gamedata/gear_inventory.h"

#include "core/base/byte_writer.h"
#include "core/base/envelope.h"
#include "saving_test.h"
#include "support/bytes.h"
#include "support/mutation.h"

class GearInventoryTest : public SavingTest
{
protected:
    // The first text names the counter file, then each star begins a chassis. The brace inside the
    // quoted notes must not open the variants, and the third block repeats the Scout in other
    // letters to show how blocks are joined. Before a file name, ~ stands for fixed and ^ for
    // hidden.
    static constexpr std::string_view k_Text
        = "\"COUNTER.DAT\"\n"
          "* \"Scout\" SCT gear sms_skate r_single grp_light \"sct pic\" 0X01FF\n\"Fast { but weak.\"\n{\n"
          "\t+ \"Standard\"\t\"~00000001\"\n\t+ \"Secret\" \"^00000002\"\n\t+ Plain 00000003\n}\n"
          "* Tank TNK wheel sms_none r_multi grp_assault tank 3\n{\n\t+ Standard \"~00000004\"\n}\n"
          "* SCOUT SC2 strider sms_hover r_none grp_heavy new 0x10\n{\n+ STANDARD 00000009\n+ Late 00000005\n}\n";

    // Puts each record into one string: the name, ^ if hidden, ~ if fixed, then the file name. A
    // hidden and fixed Secret becomes Secret^~00000002.
    static std::vector<std::string> GetNames(const ChassisEntry& chassis)
    {
        std::vector<std::string> names;
        for (const VariantRecord& record : chassis.variants)
            names.push_back(record.name + (record.hidden ? "^" : "") + (record.fixed ? "~" : "") + record.fileName);
        return names;
    }

    GearInventory m_inventory { *m_files };
};

TEST_F(GearInventoryTest, ATextListsEachChassisOnce)
{
    EXPECT_EQ(m_inventory.Read(WrapPlainText(k_Text)), 0);
    ASSERT_EQ(m_inventory.GetChassis().size(), 2u);

    // The second block of the scout has overwritten its fields and added what was new.
    const ChassisEntry* scout = m_inventory.FindChassis("scout");
    ASSERT_NE(scout, nullptr);
    // The launch name is SC2 now, since the later block has replaced SCT.
    EXPECT_EQ(scout, m_inventory.FindChassisByLaunchName("sc2"));
    // Numbers count from 1, and the repeated block does not give the Scout a new one.
    EXPECT_EQ(scout->number, 1u);
    EXPECT_EQ(scout->type, 3);
    EXPECT_EQ(scout->secondaryMovement, SecondaryMovement::Hover);
    EXPECT_EQ(scout->availability, Availability::None);
    EXPECT_EQ(scout->weightGroup, WeightGroup::Heavy);
    EXPECT_EQ(scout->limits.armor, 21);
    EXPECT_EQ(scout->hardpoints, 0x10);
    EXPECT_EQ(scout->picture, "new");
    // STANDARD is the same name as Standard, so the first record and its file 00000001 stay and
    // only Late is added. Plain is fixed although it has no mark.
    EXPECT_EQ(GetNames(*scout),
        (std::vector<std::string> { "Standard~00000001", "Secret^~00000002", "Plain~00000003", "Late~00000005" }));

    const ChassisEntry* tank = m_inventory.FindChassis("Tank");
    ASSERT_NE(tank, nullptr);
    EXPECT_EQ(tank->type, 6);
    EXPECT_EQ(tank->availability, Availability::Multi);
    EXPECT_EQ(tank->notes, "");
    EXPECT_EQ(tank->FindVariantByFileName("00000004"), tank->FindVariant("STANDARD"));
    EXPECT_EQ(m_inventory.FindChassis("Tan"), nullptr);
}

TEST_F(GearInventoryTest, ABinaryFileSaysTheSame)
{
    ByteWriter body;
    body.WriteString("COUNTER.DAT");
    body.WriteU32(1);
    for (const char* text : { "Scout", "SCT" })
        body.WriteString(text);
    for (const i32 choice : { 7, 1, 2, 900 }) // the last is no weight group
        body.WriteI32(choice);
    body.WriteU16(0x1FF);
    for (const char* text : { "picture", "notes" })
        body.WriteString(text);
    body.WriteU32(1);
    // Two bytes of flags stand before the name of each variant. This one comes out fixed and not
    // hidden.
    body.WriteU8(0);
    body.WriteU8(1);
    for (const char* text : { "Standard", "00000001" })
        body.WriteString(text);

    EXPECT_EQ(m_inventory.Read(WrapBody(BodyFormat::Binary, body.GetBytes())), 0);
    const ChassisEntry* scout = m_inventory.FindChassis("Scout");
    ASSERT_NE(scout, nullptr);
    EXPECT_EQ(scout->type, 7);
    EXPECT_EQ(scout->secondaryMovement, SecondaryMovement::Skate);
    EXPECT_EQ(scout->weightGroup, WeightGroup::None);
    // Without a weight group the armor limit is 0, whereas the heavy Scout above has 21.
    EXPECT_EQ(scout->limits.armor, 0);
    EXPECT_EQ(scout->notes, "notes");
    EXPECT_EQ(GetNames(*scout), std::vector<std::string> { "Standard~00000001" });

    // Each damaged image goes to an inventory of its own, so nothing read from one can affect the
    // next. No result is expected, only that reading comes to an end.
    ReadDamaged(
        WrapBody(BodyFormat::Binary, body.GetBytes()), [this](auto image) { GearInventory(*m_files).Read(image); });
    ReadDamaged(WrapPlainText(k_Text), [this](auto image) { GearInventory(*m_files).Read(image); });
    // One byte too many makes the body invalid, which gives 1 like an empty image. An unknown
    // format gives 2.
    body.WriteU8(0);
    EXPECT_EQ(GearInventory(*m_files).Read(WrapBody(BodyFormat::Binary, body.GetBytes())), 1);
    EXPECT_EQ(GearInventory(*m_files).Read({}), 1);
    EXPECT_EQ(GearInventory(*m_files).Read(WrapBody(BodyFormat { 'x' }, {})), 2);
}

TEST_F(GearInventoryTest, ThePlayersVariantsHaveAFileForEachChassis)
{
    m_inventory.Read(WrapPlainText(k_Text));
    const ChassisEntry& scout = *m_inventory.FindChassis("Scout");
    m_inventory.AddVariantRecord("Scout", { false, false, "Mine", "0000000A" });
    m_inventory.AddVariantRecord("Scout", { false, false, "Other", "0000000B" });
    // Every record that is written or read below names one of these vehicle files.
    for (const char* vehicle : { "0000000A", "0000000B", "1", "~2" })
        WriteGameFile(std::string("cars\\") + vehicle + ".VAR", "whatever it is");
    // Only the records that are not fixed are written. The other inventory therefore gets Mine and
    // Other, but not Standard, Secret, Plain or Late.
    EXPECT_EQ(m_inventory.WriteInventoryEntry(scout), 0);
    const std::string file = ReadGameFile("texts\\00000001.TXT");
    const auto image = Bytes(file);

    GearInventory other(*m_files);
    // Its only chassis has the number 1, so the list of the Scout fits it although the names
    // differ. Lists are matched by number.
    other.Read(WrapPlainText("x * A A gear sms_none r_none grp_none a 0\n{ }\n"));
    for (int times = 0; times < 2; ++times) // what is there already is passed over
        EXPECT_EQ(other.ReadChassisEntries(1, image), 0);
    EXPECT_EQ(GetNames(other.GetChassis()[0]), (std::vector<std::string> { "Mine0000000A", "Other0000000B" }));
    // The name mine is already there in other letters and is passed over, so the two entries raise
    // the count from 2 to 3.
    EXPECT_EQ(other.ReadChassisEntries(1, WrapPlainText("{\n+ mine 1\n+ \"Too late\" \"~2\"\n}")), 0);
    EXPECT_EQ(GetNames(other.GetChassis()[0]).back(), "Too late~2"); // no mark here, but a file name
    EXPECT_EQ(other.GetChassis()[0].variants.size(), 3u);
    EXPECT_EQ(other.ReadChassisEntries(2, image), 1);

    ReadDamaged(image, [&](auto damaged) { other.ReadChassisEntries(1, damaged); });
    // With the folder gone the list cannot be created, which has to be reported.
    RemoveFolder(k_Texts);
    EXPECT_EQ(m_inventory.WriteInventoryEntry(scout), 2);
}

TEST_F(GearInventoryTest, VariantsComeAndGoButThoseOfTheGameStay)
{
    m_inventory.Read(WrapPlainText(k_Text));
    const VariantRecord record { false, false, "Mine", "0000000A" };
    EXPECT_EQ(m_inventory.AddVariantRecord("", record), 2);
    EXPECT_EQ(m_inventory.AddVariantRecord("nobody", record), 3);
    EXPECT_EQ(m_inventory.AddVariantRecord("TANK", record), 0);
    // Chassis and variant names are compared without regard to case, so the record added to TANK
    // is in the way here.
    EXPECT_EQ(m_inventory.AddVariantRecord("Tank", record), 4);

    EXPECT_EQ(m_inventory.RemoveVariantRecord("Tank", ""), 2);
    EXPECT_EQ(m_inventory.RemoveVariantRecord("Tank", "nobody"), -1);
    // Standard came with the game and is fixed, hence the refusal with 5. Mine is not, and can go.
    EXPECT_EQ(m_inventory.RemoveVariantRecord("Tank", "standard"), 5);
    EXPECT_EQ(m_inventory.RemoveVariantRecord("tank", "MINE"), 0);
    EXPECT_EQ(GetNames(*m_inventory.FindChassis("Tank")), std::vector<std::string> { "Standard~00000004" });
}

TEST_F(GearInventoryTest, TheNextFileNumberHasAFileOfItsOwn)
{
    m_inventory.Read(WrapPlainText(k_Text));
    EXPECT_EQ(m_inventory.TakeFileName(), "00000000"); // there is no such file yet
    EXPECT_TRUE(m_inventory.SaveVariantCounter());
    // The name 00000000 has been given out, so the number saved is the next one, 1, as four bytes
    // with the lowest first. The length 4 is needed because a plain string would end at the first
    // zero.
    EXPECT_EQ(ReadGameFile("texts\\COUNTER.DAT"), std::string("\1\0\0\0", 4));

    WriteGameFile("texts\\COUNTER.DAT", std::string("\x1A\0\0\0", 4));
    m_inventory.ReadVariantCounter();
    EXPECT_EQ(m_inventory.TakeFileName(), "0000001A");

    // A name that leads out of the folder is none.
    WriteGameFile("other", std::string("\x1A\0\0\0", 4));
    GearInventory strange(*m_files);
    strange.Read(WrapPlainText("\"..\\other\" * A A gear sms_none r_none grp_none a 0\n{ }\n"));
    // Had the path been followed, the number in the file would have given 0000001A.
    EXPECT_EQ(strange.TakeFileName(), "00000000");
    EXPECT_FALSE(strange.SaveVariantCounter());
}
