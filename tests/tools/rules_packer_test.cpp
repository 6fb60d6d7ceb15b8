/*
 * Packs a copy of the sample game's rules with one mistake at a time and checks that the complaint
 * names the file, the line and the fault. Each case replaces a piece of text in one file, packs,
 * and puts the file back, so that the next one starts from rules without a fault. The line to
 * expect is worked out from where the piece was found, so the sample can grow without changes to
 * the table.
 */
#include "packer/rules.h"
#include "support/source_folder.h"
#include "support/temp_folder.h"
#include "tools/complaints.h"

#include <gmock/gmock.h>

#include <algorithm>

namespace fs = std::filesystem;

using testing::HasSubstr;

// What somebody learns who has changed the rules of the sample game and made a mistake.
class RulesPackerTest : public testing::Test
{
protected:
    // The tests write into this copy and leave the checkout as it is. The copy is recursive
    // because the missions lie in a folder below the rules.
    RulesPackerTest()
    {
        const fs::path sample = fs::path(GetSourceFolder()) / "sample";
        fs::copy(sample / "rules", m_folder.GetPath() / "rules", fs::copy_options::recursive);
        fs::copy(sample / "layout", m_folder.GetPath() / "layout", fs::copy_options::recursive);
    }

    // Packs into a new GameFolder and returns all that was said. A picture named here counts as
    // one that the game has.
    std::string Pack(const std::string& picture = {})
    {
        return ListenTo([&] {
            GameFolder game(m_folder.GetPath() / "game");
            if (!picture.empty())
                game.AddMediaName(picture);
            PackRules(m_folder.GetPath(), game);
        });
    }

    TempFolder m_folder;
};

TEST_F(RulesPackerTest, AMistakeIsNamedWithItsLine)
{
    // Only if the untouched sample passes in silence does a complaint further down come from the
    // change.
    EXPECT_EQ(Pack(), "");

    const struct
    {
        // from has to match the file to the blank, and its first place is the one that changes.
        // The complaint starts with the colon that follows the line number.
        const char *file, *from, *to, *complaint;
    } k_Cases[] = {
        // What stops the packer.
        { "machines.txt", "skate single   5  14   8", "skate single   5  44   8",
            ": armour 44: this machine can have 1 to 18" },
        { "machines.txt", " gear      medium  skate", " geer      medium  skate", ": \"geer\" is none of" },
        { "machines.txt", "fits line long", "fits lime long", ": kits.txt has no \"lime\"" },
        { "machines.txt", "fits line long", "version \"Big\" line 1=VHAC\nfits line long",
            ": Heron is too small for Cannon 80" },
        { "machines.txt", "fits line long", "version \"Big\" line 8=LRP8\nfits line long",
            ": this machine cannot carry LRP8 on place 8" },
        { "machines.txt", "\"Wren\" ", "\"heron\" ", ": another machine is called" },
        { "kits.txt", "ECM=1", "ECM=9", ": ECM has no rating of 9" },
        { "weapons.txt", "sub_rockets ", "sub_rocket ", ": \"sub_rocket\" is no sub-class" },
        { "weapons.txt", "\"Rifle 60\"      \"Rifle 60\"", "\"Rifle 60\"      \"Cannon 20\"",
            ": another weapon of this category is called" },
        { "PERKSTBL.TXT", "Airdroppable ", "Amphibious ", ": \"Amphibious\" stands in a wrong place" },
        { "missions/LIFT.MSN", "640X360", "640x360", ": \"640x360\" is no size of a film" },
        // What the shell would take without a word.
        { "PFINVTRY.PFI", "their missiles", "their } missiles", ": warning: a text cannot hold a brace" },
        { "PFINVTRY.PFI", "\"Noise maker\"            3", "\"Noise maker\"            1",
            ": warning: the rating of \"Noise maker\" takes 3 bits" },
        { "PFINVTRY.PFI", "Amphibious ", "Amphibius ", ": warning: \"Amphibius\" is no perk or flaw" },
        { "pilots.txt", "\"Heron\" \"Long watch\"", "\"Herring\" \"Long watch\"",
            ": warning: there is no machine \"Herring\"" },
        { "pilots.txt", "\"Ida Marsh\"", "\"Ida Marshwater\"", ": warning: \"Ida Marshwater\" is cut" },
        { "missions/DRYRUN.MSN", "\"Lantern\" \"Line\"", "\"Lantern\" \"Lime\"",
            ": warning: there is no version \"Lime\"" },
        { "missions/WATCH.MSN", "success \"SALT ROAD\"", "success \"SALTROAD\"",
            ": warning: no mission of the campaign is called \"SALTROAD\"" },
        { "missions/WATCH.MSN", "\"Nell\"", "\"Nelly\"", ": warning: pilots.txt has no \"Nelly\"" },
        { "missions/DRYRUN.MSN", "brief {", "breif {", ": warning: \"breif\" is no word that missions have" },
        { "missions/DRYRUN.MSN", "}\ndbrf_fail {", "dbrf_fail {", ": warning: a brace is missing here or above" },
        { "missions/WATCH.MSN", "squad_allowed 6", "squad_allowed 5",
            ": warning: needs the number of people in its list: 6" },
        { "terrains.txt", "\"Salt road\"", "\"The long salt road\"",
            ": warning: \"The long salt road\" has more than 15" },
    };
    for (const auto& c : k_Cases) {
        const std::string name = std::string("rules/") + c.file;
        const std::string before = m_folder.Read(name);
        const std::size_t found = before.find(c.from);
        // When the sample no longer has this text, the test stops here instead of packing rules
        // that nobody changed.
        ASSERT_NE(found, before.npos) << c.from;
        std::string after = before;
        m_folder.Write(name, after.replace(found, std::string_view(c.from).size(), c.to));
        const auto line = std::count(before.begin(), before.begin() + static_cast<std::ptrdiff_t>(found), '\n') + 1;
        EXPECT_THAT(Pack(), HasSubstr(c.file + (':' + std::to_string(line)) + c.complaint)) << c.to;
        // Without this the mistakes would pile up, and one that stops the packer would hide those
        // after it.
        m_folder.Write(name, before);
    }

    // The same rules were silent above, when no picture was known at all. One known name is enough
    // to have the others missed, while that one itself must not be complained about.
    EXPECT_THAT(Pack("ida.bmp"),
        testing::AllOf(
            HasSubstr("warning: there is no picture or sound \"tobb.bmp\""), testing::Not(HasSubstr("\"ida.bmp\""))));
    // The last check, so the sample's table is not put back. This complaint names the file without
    // a line.
    m_folder.Write("rules/TGTMLTBL.TXT", "lower 1\n{ 1.0 , 2.0 }\n");
    EXPECT_THAT(Pack(), HasSubstr("TGTMLTBL.TXT: cannot be read"));
}
