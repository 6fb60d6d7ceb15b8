/*
 * Checks that a pilot record loads from text, survives a round trip through its binary image, and
 * answers whether a wingman is still suspended. The text sample feeds both formats: it is read
 * once as it stands and then saved as binary for the later tests. LoadPilotImage returns 0 on
 * success, 1 for a body of the wrong length and 2 when the envelope is not accepted.
 */
#include "gamedata/pilot_record.h"

#include "core/base/envelope.h"
#include "support/mutation.h"

#include <gtest/gtest.h>

namespace {

// A raw string, so the backslashes in lastsave are literal. The sample mixes hexadecimal numbers,
// unknown words, quoted and bare names, and a line break inside quotes. The unmatched brace near
// the end closes the text, so the last name must not replace Ana Lee.
constexpr std::string_view k_Text = R"(
name "Ana Lee" difficulty 0x2 kills 12 killed 1 nfired 300 nhit 150 accuracy 0.5 sorties 9
sayname ANA picture ana_p lastsave "SAVE\0000000A\00000001\00000007.SGM"
savecount 8 branchcount 2 branch 1 unknown words
biography { "Born in the
dust." }
dfltgear "Hunter" "Hunter Mk II"
history {
  suspension 5 5
  npilots 3
  mission "First Light"
  msnsituation return
  pilots "Ana Lee" Bo Cy
  chassis HUNT HUNT JAGR
  variant H1 H2 J1
  suspension 0 1 -1
}
history { msnsituation sim npilots 2 }
}
name "after the end"
)";

PilotRecord ReadPilot(std::string_view text)
{
    PilotRecord pilot;
    EXPECT_EQ(pilot.LoadPilotImage(WrapPlainText(text)), 0);
    return pilot;
}

// Sets npilots from the number of slots given and leaves the rest of the slots at their defaults.
// The copy has no bounds check, so the list must not be longer than the slots array.
PilotHistoryEntry MakeEntry(MissionSituation situation, std::initializer_list<PilotHistoryEntry::Slot> slots)
{
    PilotHistoryEntry entry { "mission", situation, static_cast<i32>(slots.size()), {} };
    std::ranges::copy(slots, entry.slots.begin());
    return entry;
}

} // namespace

TEST(PilotRecord, ATextIsRead)
{
    const PilotRecord pilot = ReadPilot(k_Text);
    EXPECT_EQ(pilot.name, "Ana Lee");
    EXPECT_EQ(pilot.stats, (PilotStats { 2, 12, 1, 300, 150, 0.5f, 9 }));
    EXPECT_EQ(pilot.sayname, "ANA");
    EXPECT_EQ(pilot.picture, "ana_p");
    EXPECT_EQ(pilot.lastsave, "SAVE\\0000000A\\00000001\\00000007.SGM");
    EXPECT_EQ(pilot.savecount, 8u);
    EXPECT_EQ(pilot.branchcount, 2u);
    EXPECT_EQ(pilot.branch, 1u);
    EXPECT_EQ(pilot.biography, "Born in the\ndust.");
    EXPECT_EQ(pilot.defaultChassis, "Hunter");
    EXPECT_EQ(pilot.defaultVariant, "Hunter Mk II");

    ASSERT_EQ(pilot.history.size(), 2u);
    // The pilots, chassis, variant and suspension lists run in parallel: the third value of each
    // makes up Cy's slot, with JAGR, J1 and -1.
    const PilotHistoryEntry first = MakeEntry(MissionSituation::Return,
        { { "Ana Lee", "HUNT", "H1", 0 }, { "Bo", "HUNT", "H2", 1 }, { "Cy", "JAGR", "J1", -1 } });
    EXPECT_EQ(pilot.history[0].slots, first.slots);
    EXPECT_EQ(pilot.history[0].mission, "First Light");
    // The second one says only what is different; who was suspended has to be said each time.
    EXPECT_EQ(pilot.history[1].mission, "First Light");
    EXPECT_EQ(pilot.history[1].situation, MissionSituation::Simulation);
    EXPECT_EQ(pilot.history[1].npilots, 2);
    EXPECT_EQ(pilot.history[1].slots[1].pilot, "Bo");
    EXPECT_EQ(pilot.history[1].slots[1].suspension, 0);
}

TEST(PilotRecord, ABinaryImageComesBackAsItWasAndNothingElsePasses)
{
    PilotRecord pilot = ReadPilot(k_Text);
    // Empty slots stand between filled ones here, so saving has to keep positions and not close
    // the gaps.
    pilot.history[1]
        = MakeEntry(MissionSituation::Launch, { { "a", "b", "c", 1 }, { "d", "", "", 2 }, {}, {}, { "e" } });
    pilot.history[0].slots[4] = {};
    std::vector<u8> image = pilot.SavePilotImage();
    PilotRecord read;
    EXPECT_EQ(read.LoadPilotImage(image), 0);
    EXPECT_EQ(read, pilot);

    image.push_back(0);
    EXPECT_EQ(PilotRecord().LoadPilotImage(image), 1);
    // The image was one byte too long, so taking off two leaves it one byte short of the original.
    image.resize(image.size() - 2);
    EXPECT_EQ(PilotRecord().LoadPilotImage(image), 1);
    // The body is still short at this point, yet the result is 2 and not 1: the envelope is judged
    // before the body.
    image[4] = 'x';
    EXPECT_EQ(PilotRecord().LoadPilotImage(image), 2);
    EXPECT_EQ(PilotRecord().LoadPilotImage({}), 2);
}

TEST(PilotRecord, AWingmanSitsOutAsManyMissionsAsHeWasSuspendedFor)
{
    const auto returned
        = MakeEntry(MissionSituation::Return, { { "Ana" }, {}, { "Bo", "HUNT", "H2", 1 }, { "Cy", "", "", -1 } });
    PilotRecord pilot;
    pilot.history = { returned };
    bool out = false;
    // Bo returned with a suspension of 1 and no mission has followed, so he is still out. The slot
    // is read before history grows below, since growing may move the entries.
    const PilotHistoryEntry::Slot* slot = pilot.FindReturnEntry("Bo", &out);
    ASSERT_NE(slot, nullptr);
    EXPECT_TRUE(out);
    EXPECT_EQ(slot->variant, "H2");

    pilot.history.push_back(MakeEntry(MissionSituation::Simulation, { { "Ana" }, { "Di" } }));
    // One later mission without Bo uses up his suspension of 1, so he is still found but no longer
    // out. A simulation counts as that mission, but it is not a return, so Di, who appears only
    // there, is not found.
    EXPECT_NE(pilot.FindReturnEntry("Bo", &out), nullptr);
    EXPECT_FALSE(out);
    EXPECT_EQ(pilot.FindReturnEntry("Cy", &out)->suspension, -1);
    EXPECT_EQ(pilot.FindReturnEntry("Ana", &out), nullptr);
    EXPECT_EQ(pilot.FindReturnEntry("Di", &out), nullptr);
}

TEST(PilotRecord, Damaged)
{
    const auto read = [](std::span<const u8> image) { PilotRecord().LoadPilotImage(image); };
    ReadDamaged(WrapPlainText(k_Text), read);
    ReadDamaged(ReadPilot(k_Text).SavePilotImage(), read);
}
