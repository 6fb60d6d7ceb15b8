/*
 * Checks the catalogue that keeps vehicles in memory, on top of the inventory, which knows their
 * names and files. The fixture writes two vehicle files and a small inventory with entries that
 * are locked, lost or point outside the folder. Get selects a vehicle, and saving and deleting
 * then work on the selected one, so the order of these calls matters. The tests compare pointers,
 * the inventory and the files on disk, since a change has to reach all three or none.
 */
#include "gamedata/variant_catalogue.h"

#include "core/base/envelope.h"
#include "gamedata/gear_inventory.h"
#include "gamedata/gear_result.h"
#include "gamedata/perk_flaw_inventory.h"
#include "gamedata/variant_file.h"
#include "saving_test.h"
#include "support/bytes.h"

class VariantCatalogueTest : public SavingTest
{
protected:
    VariantCatalogueTest()
    {
        WriteGameFile("cars\\00000001.VAR", MakeText("HazardAmmo"));
        WriteGameFile("cars\\00000002.VAR", MakeText("ECM"));
        // Little-endian 0x1A, so the next new file is 0000001A. The length is given because of the
        // zero bytes.
        WriteGameFile("texts\\COUNTER", std::string("\x1A\0\0\0", 4));
        // Both Standards share one file. Scout has sms_none and Tank sms_skate, which decides
        // whether the file's Movement2 is kept. The file of Lost doesn't exist.
        m_inventory.Read(WrapPlainText("COUNTER\n"
                                       "* Scout SCT gear sms_none r_single grp_light p 0\n"
                                       "{ + Standard \"~00000001\" + Lost \"~00000003\" }\n"
                                       "* Tank TNK gear sms_skate r_single grp_light p 0\n"
                                       "{ + Standard \"~00000001\" }\n"));
        WriteGameFile("x.VAR", "not in its folder");
        // These belong to chassis number 1, Scout. The file that Bad points to does exist, so it
        // is refused for its place and not because it is missing.
        m_inventory.ReadChassisEntries(1, WrapPlainText("{ + Mine 00000002 + Bad \"..\\x\" }"));
        // ECM is the only perk known here, so HazardAmmo in the first file can't be matched.
        m_perkFlaws.Read(WrapPlainText("ECM a b 3 c\n"));
    }

    static std::string MakeText(const char* perk)
    {
        // The names inside the file are wrong on purpose: a vehicle has to take the names it was
        // asked for by.
        return std::string("cccca\nchassis other variant other\nStats {\nMovement2 = 5\n}\nPerksFlaws 0 0 1 ") + perk
            + "\n\n";
    }

    GearVariant* Get(std::string_view chassis, std::string_view variant, i32 expected = 0)
    {
        // Starts at -1, so a success has to write its 0. A vehicle is returned exactly when there
        // is no error.
        i32 error = -1;
        GearVariant* found = m_catalogue.SelectVariant(chassis, variant, &error);
        EXPECT_EQ(error, expected) << chassis << ' ' << variant;
        EXPECT_EQ(found != nullptr, expected == 0);
        return found;
    }

    // As the next start of the shell finds it.
    GearVariant ReadFile(std::string_view name)
    {
        GearVariant variant;
        ReadVariant(&variant, Bytes(ReadGameFile("cars\\" + std::string(name) + ".VAR")));
        return variant;
    }

    // The catalogue is built on the two above it, so it comes last. The base's constructor has
    // filled m_files by then.
    GearInventory m_inventory { *m_files };
    PerkFlawInventory m_perkFlaws;
    VariantCatalogue m_catalogue { m_inventory, m_perkFlaws, *m_files };
};

TEST_F(VariantCatalogueTest, VariantsAreReadOnceAndTakeTheirNames)
{
    GearVariant* scout = Get("Scout", "Standard");
    EXPECT_EQ(scout->chassisName, "Scout");
    EXPECT_EQ(scout->variantName, "Standard");
    EXPECT_EQ(scout->GetStat(Stat::Movement2), 0); // the chassis has no second way to move
    EXPECT_EQ(scout->perkFlaws.ids[0], -1);        // the game does not know the flaw
    // The same file as Scout's Standard, but here the 5 is kept.
    EXPECT_EQ(Get("Tank", "Standard")->GetStat(Stat::Movement2), 5);
    EXPECT_EQ(Get("Scout", "Mine")->perkFlaws.ids[0], 8);
    // The second request gives the same object, so edits in memory aren't lost by asking again.
    EXPECT_EQ(Get("Scout", "Standard"), scout);
    EXPECT_NE(m_catalogue.FindVariant("Tank", "Standard"), scout);
    EXPECT_EQ(m_catalogue.GetCurrentVariant(), scout); // asking chose nothing
    // The inventory finds the name in another case, but the catalogue keeps a separate object for
    // each spelling.
    EXPECT_NE(Get("Scout", "STANDARD"), scout);

    Get("", "Standard", gear_result::k_NoChassisName);
    Get("Scout", "", gear_result::k_NoVariantName);
    Get("Scout", "nothing", gear_result::k_NotFound);
    Get("Scout", "Lost", gear_result::k_NotRead);
    Get("Scout", "Bad", gear_result::k_NotRead);
}

TEST_F(VariantCatalogueTest, ANewVariantTakesTheNextFreeFile)
{
    WriteGameFile("cars\\0000001B.VAR", "the counter was lost, this was not");
    GearVariant* variant = m_catalogue.NewVariant();
    variant->SetStat(Stat::Armor, 3);
    EXPECT_EQ(m_catalogue.SaveVariantFile("Scout", {}, false), gear_result::k_NoVariantName);
    // Names are compared without case here. Standard is locked and can't be replaced even when
    // overwriting is allowed, while "mine" fails only because it isn't.
    EXPECT_EQ(m_catalogue.SaveVariantFile("Scout", "STANDARD", true), gear_result::k_Fixed);
    EXPECT_EQ(m_catalogue.SaveVariantFile("Scout", "mine", false), gear_result::k_Exists);
    EXPECT_EQ(m_catalogue.SaveVariantFile("nobody", "New", false), gear_result::k_NotWritten);
    // None of the refused saves has named the vehicle or used up a file number, so the next one
    // still gets 0000001A.
    EXPECT_EQ(variant->variantName, "");

    EXPECT_EQ(m_catalogue.SaveVariantFile("Scout", "New", false), 0);
    EXPECT_EQ(Get("Scout", "New"), variant);
    EXPECT_EQ(ReadFile("0000001A").GetStat(Stat::Armor), 3);
    m_catalogue.NewVariant();
    // "New" is free here, since names are taken for each chassis on its own.
    EXPECT_EQ(m_catalogue.SaveVariantFile("Tank", "New", false), 0);
    // 0000001B is already on disk, so the counter skips it.
    EXPECT_EQ(m_inventory.FindChassis("Tank")->FindVariant("New")->fileName, "0000001C");
    EXPECT_EQ(m_inventory.TakeFileName(), "0000001D");
}

TEST_F(VariantCatalogueTest, SavingOverAVariantReachesAllWhoHaveIt)
{
    GearVariant* old = Get("Scout", "Mine");
    // Another spelling gives a second object for the same record, and the save below has to update
    // both.
    GearVariant* otherCase = Get("SCOUT", "mine");
    GearVariant* edited = Get("Scout", "Standard");
    edited->SetStat(Stat::Armor, 9);
    EXPECT_EQ(m_catalogue.SaveVariantFile("Scout", "Mine", true), 0);
    EXPECT_EQ(old->GetStat(Stat::Armor), 9);
    EXPECT_EQ(otherCase->GetStat(Stat::Armor), 9);
    EXPECT_EQ(otherCase->variantName, "mine");
    EXPECT_EQ(ReadFile("00000002").GetStat(Stat::Armor), 9);
    // Standard, Lost, Mine and Bad: saving over Mine added no record.
    EXPECT_EQ(m_inventory.FindChassis("Scout")->variants.size(), 4u);

    // After the save the edited vehicle is Mine, so Mine is deleted and not Standard, and the
    // other spelling goes with it.
    EXPECT_EQ(m_catalogue.DeleteCurrentVariant(), 0);
    Get("Scout", "Mine", gear_result::k_NotFound);
    Get("SCOUT", "mine", gear_result::k_NotFound);
}

TEST_F(VariantCatalogueTest, AVehicleSavedUnderAnotherChassisLeavesItsOwn)
{
    GearVariant* moved = Get("Scout", "Mine");
    EXPECT_EQ(m_catalogue.SaveVariantFile("Tank", "Mine", false), 0);
    EXPECT_EQ(Get("Tank", "Mine"), moved);
    // The object itself moved to Tank, so Scout's vehicle has to be read anew from its own file.
    GearVariant* left = Get("Scout", "Mine");
    EXPECT_NE(left, moved);
    EXPECT_EQ(left->chassisName, "Scout");
}

TEST_F(VariantCatalogueTest, AFailedSaveChangesNothing)
{
    GearVariant* variant = Get("Scout", "Mine");
    const std::string before = ReadGameFile("cars\\00000002.VAR");
    // A name of this length can't be written to the file, which makes the saves below fail.
    variant->hardpoints.slots[0].fileName.assign(2000, 'x');
    variant->hardpoints.slots[0].used = true;
    variant->hardpoints.Amount = 1;
    // Empty braces mean the vehicle's own names, so this tries to save over Mine. An empty text
    // further down is a name that was given and is refused.
    EXPECT_EQ(m_catalogue.SaveVariantFile({}, {}, true), gear_result::k_NotWritten);
    EXPECT_EQ(m_catalogue.SaveVariantFile({}, "Other", true), gear_result::k_NotWritten);
    EXPECT_EQ(m_catalogue.SaveVariantFile({}, "Bad", true), gear_result::k_NotFound); // its file lies elsewhere
    EXPECT_EQ(m_catalogue.SaveVariantFile("Scout", "", true), gear_result::k_NoVariantName);
    EXPECT_EQ(m_catalogue.SaveVariantFile("", "Mine", true), gear_result::k_NoChassisName);
    EXPECT_EQ(ReadGameFile("cars\\00000002.VAR"), before);
    EXPECT_EQ(variant->variantName, "Mine");
    // The failed save under a new name leaves no record behind.
    EXPECT_EQ(m_inventory.FindChassis("Scout")->FindVariant("Other"), nullptr);

    Get("Scout", "Mine");
    RemoveFolder(k_Texts); // the list of variants cannot be written, so the file must stay
    EXPECT_EQ(m_catalogue.DeleteCurrentVariant(), -1);
    EXPECT_EQ(ReadGameFile("cars\\00000002.VAR"), before);
    // The object is still the same, so the failed deletion hasn't dropped it from memory either.
    EXPECT_EQ(Get("Scout", "Mine"), variant);
}

TEST_F(VariantCatalogueTest, DeletingTakesTheFileAndItsRecord)
{
    EXPECT_EQ(m_catalogue.DeleteCurrentVariant(), gear_result::k_NoCurrentVariant);
    Get("Scout", "Standard");
    // Standard is locked and can't be deleted.
    EXPECT_EQ(m_catalogue.DeleteCurrentVariant(), -1);
    Get("Scout", "Mine");
    EXPECT_EQ(m_catalogue.DeleteCurrentVariant(), 0);
    EXPECT_EQ(m_catalogue.GetCurrentVariant(), nullptr);
    EXPECT_EQ(ReadGameFile("cars\\00000002.VAR"), "");
    Get("Scout", "Mine", gear_result::k_NotFound);

    // A second inventory reads the list from disk as the next start would. Bad has to be in it
    // still: rewriting the list for one deletion must not drop entries whose files can't be read.
    GearInventory next(*m_files);
    next.Read(WrapPlainText("x * Scout SCT gear sms_none r_single grp_light p 0\n{ }\n"));
    next.ReadChassisEntries(1, Bytes(ReadGameFile("texts\\00000001.TXT")));
    EXPECT_EQ(next.GetChassis()[0].FindVariant("Mine"), nullptr);
    EXPECT_NE(next.GetChassis()[0].FindVariant("Bad"), nullptr);
}
