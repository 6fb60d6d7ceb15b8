/*
 * Exercises switches singly, in groups and as the columns of a list header. A click or SetState
 * changes a switch's state, the switch reports it, and a group or header then turns off the
 * others. A plain switch passes through off when clicked, while a step switch goes round the
 * states that are on, which makes it suitable as a radio button. The expected reports are triples
 * of sender, event and value, so stray ones have to be taken away before a comparison.
 */
#include "controls/header.h"
#include "controls/step_switch.h"
#include "controls/switch_group.h"
#include "support/ui_test.h"

namespace {

class SwitchTest : public ControlTest
{
protected:
    SwitchTest() { m_player.MoveTo({ 300, 300 }); }

    // Switches that report, one under the other, 20 pixels high.
    template <class T> T& AddTo(ozu_SwitchGroup& group, i32 state, i32 states = 2)
    {
        // Counted before the child is added, so the first switch gets row 0. In a group at (10,
        // 10) the third one covers y from 50 to 69.
        const i32 index = static_cast<i32>(group.GetChildCount());
        auto& child = New<T>(ozu_UniqueId(), 0, 20 * index, 100, 20, nullptr, &m_recorder, state, states);
        group.AddChild(&child);
        return child;
    }
};

using States = std::vector<i32>;

} // namespace

TEST_F(SwitchTest, AStateOutOfRangeWrapsAround)
{
    WritePicture("off.tga", 100, 20, 0xFF800000);
    WritePicture("on.tga", 100, 20, 0xFF008000);
    const struct
    {
        // With two states, any number but 0 means on, so 2 gives 1 and not 0. A layout that asks
        // for 0 states behaves the same way. Only with more states is the number wrapped: of
        // three, -1 gives 2, 3 gives 0 and 7 gives 1.
        i32 states, requested, state;
    } k_Cases[] = { { 2, 5, 1 }, { 2, -1, 1 }, { 2, 0, 0 }, { 0, 2, 1 }, { 3, -1, 2 }, { 3, 3, 0 }, { 3, 7, 1 } };
    for (const auto& c : k_Cases) {
        auto& control = Make<ozu_Switch>("int\tnumstates\t" + std::to_string(c.states)
            + "\nstring\timage0\t\"off.tga\"\nstring\timage1\t\"on.tga\"\nstring\timage2\t\"on.tga\"\n");
        // Making a switch already reports its state once; taking that report here keeps it out of
        // the next comparison.
        EXPECT_EQ(TakeReports(), (Reports { { &control, ozu_Switch::k_SwitchedOff, 0 } }));
        EXPECT_EQ(control.SetState(c.requested), 0);
        EXPECT_EQ(control.GetState(), c.state) << c.states << ' ' << c.requested;
        const i32 event = c.state != 0 ? ozu_Switch::k_SwitchedOn : ozu_Switch::k_SwitchedOff;
        EXPECT_EQ(TakeReports(), (Reports { { &control, event, c.state } })) << c.states << ' ' << c.requested;
        Run(20);
        EXPECT_EQ(ColorAt(50, 20), c.state != 0 ? 0x008000u : 0x800000u) << c.states << ' ' << c.requested;
        // The next switch takes the same place and must not share it with this one.
        delete &control;
    }
}

TEST_F(SwitchTest, ClicksStepThroughTheStates)
{
    auto& all = Make<ozu_Switch>("int\tnumstates\t3\n");
    auto& on = Make<ozu_StepSwitch>("int\typix\t40\nint\tnumstates\t3\n");
    auto& radio = Make<ozu_StepSwitch>("int\typix\t70\n");
    States states[3];
    for (i32 i = 0; i < 4; ++i) {
        Click(50, 20);
        Click(50, 50);
        Click(50, 80);
        states[0].push_back(all.GetState());
        // The step switch leaves out 0 after its first click. With two states that leaves it only
        // state 1, so further clicks change nothing.
        states[1].push_back(on.GetState());
        states[2].push_back(radio.GetState());
    }
    EXPECT_EQ(states[0], (States { 1, 2, 0, 1 }));
    EXPECT_EQ(states[1], (States { 1, 2, 1, 2 }));
    EXPECT_EQ(states[2], (States { 1, 1, 1, 1 }));

    all.SetState(2);
    // Fewer than two states are not possible, so the count becomes 2. The current state is not
    // adjusted and stays at 2 until something sets it.
    all.SetNumStates(1);
    EXPECT_EQ(all.GetNumStates(), 2);
    EXPECT_EQ(all.GetState(), 2);
}

TEST_F(SwitchTest, APressShowsWhatAClickWouldDo)
{
    WritePicture("off.tga", 100, 20, 0xFF800000);
    WritePicture("on.tga", 100, 20, 0xFF008000);
    auto& control = Make<ozu_Switch>("string\timage0\t\"off.tga\"\nstring\timage1\t\"on.tga\"\n");
    m_player.MoveTo({ 50, 20 });
    Run(20);
    // Drops the reports of creation and of the arriving pointer, so that the checks start from an
    // empty list.
    TakeReports();

    const auto check = [&](bool on, const Reports& reports) {
        Run(20);
        EXPECT_EQ(ColorAt(50, 20), on ? 0x008000u : 0x800000u);
        EXPECT_EQ(TakeReports(), reports);
    };
    m_player.Press();
    // The picture is that of the next state while the report still carries state 0: the press only
    // previews the change.
    check(true, { { &control, 1, 0 } });
    m_player.MoveTo({ 300, 300 });
    check(false, { { &control, 2, 0 } });
    m_player.MoveTo({ 50, 20 });
    check(true, { { &control, 1, 0 } });
    m_player.MoveTo({ 300, 300 });
    check(false, { { &control, 2, 0 } });
    m_player.Release();
    // Let go outside, the switch reports no click and keeps its state.
    check(false, { { &control, 0, 0 } });

    // A press that began elsewhere means nothing.
    m_player.Press();
    m_player.MoveTo({ 50, 20 });
    check(false, {});
    m_player.Release();
    // The pointer already lies over the switch, but it is noticed only now that the foreign press
    // has ended.
    check(false, { { &control, 0, 0 } });
}

// ---- groups -----------------------------------------------------------------------------------------------------

TEST_F(SwitchTest, AGroupKeepsTheFirstThatIsOn)
{
    auto& group = Make<ozu_SwitchGroup>("int\theightpix\t100\n");
    auto& a = AddTo<ozu_StepSwitch>(group, 0);
    // An id of 0 means that no switch is on.
    EXPECT_EQ(group.GetCurrentId(), 0);
    auto& b = AddTo<ozu_StepSwitch>(group, 1);
    auto& c = AddTo<ozu_StepSwitch>(group, 1);
    // The third came in switched on as well, but the group already had one and turned it off.
    EXPECT_EQ((States { a.GetState(), b.GetState(), c.GetState() }), (States { 0, 1, 0 }));
    EXPECT_EQ(group.GetCurrentId(), b.GetId());
    EXPECT_EQ(group.AddChild(nullptr), result::k_Missing);

    group.RemoveChild(b.GetId());
    EXPECT_EQ(group.GetCurrentId(), 0);
    // Removal only detaches the switch: it still exists, keeps its state, and no other is turned
    // on in its place.
    EXPECT_EQ((States { a.GetState(), b.GetState(), c.GetState() }), (States { 0, 1, 0 }));
}

TEST_F(SwitchTest, SwitchingOneOnSwitchesTheOtherOff)
{
    auto& group = Make<ozu_SwitchGroup>("int\theightpix\t100\n");
    auto& a = AddTo<ozu_Switch>(group, 1);
    auto& b = AddTo<ozu_Switch>(group, 0);
    auto& c = AddTo<ozu_Switch>(group, 0);
    Run(20);
    // The pointer is brought over the second switch beforehand, so that its arrival is not among
    // the reports compared below.
    m_player.MoveTo({ 50, 40 });
    Run(20);
    TakeReports();

    Click(50, 40);
    // The order matters: the clicked switch reports its new state first, and the group then turns
    // off the one that was on.
    EXPECT_EQ(TakeReports(), (Reports { { &b, 1, 0 }, { &b, 3, 1 }, { &a, 4, 0 } }));
    EXPECT_EQ(group.GetCurrentId(), b.GetId());

    Click(50, 40); // the one that is on turns itself off
    // A group of plain switches may end up with none on, as nothing replaces the one turned off.
    EXPECT_EQ((States { a.GetState(), b.GetState(), c.GetState() }), (States { 0, 0, 0 }));
    Click(50, 60);
    EXPECT_EQ(group.GetCurrentId(), c.GetId());

    // Program code switches, too; the group notices with the next event.
    a.SetState(1);
    Run(20);
    EXPECT_EQ((States { a.GetState(), b.GetState(), c.GetState() }), (States { 1, 0, 0 }));
}

// ---- list headers -----------------------------------------------------------------------------------------------

TEST_F(SwitchTest, AHeaderLinesUpItsColumnsAndReportsTheirClicks)
{
    // Stands in for a list: the header finds its owner in the control it is added to and calls it
    // for each click on a column.
    class List : public ozu_Control, public ozu_HeaderOwner
    {
    public:
        using ozu_Control::ozu_Control;
        void OnHeaderClick(i32 column, i32 direction) override { m_clicks.push_back({ column, direction }); }
        std::vector<std::pair<i32, i32>> m_clicks;
    };
    const auto column = [](i32 number, i32 width, i32 height) {
        return "switch" + std::to_string(number) + " {\nint\tnumstates\t3\nint\twidthpix\t" + std::to_string(width)
            + "\nint\theightpix\t" + std::to_string(height) + "\n}\n";
    };
    // Column 3 is left out on purpose. Reading stops at that gap, so the fourth block, 50 pixels
    // high, adds neither a column nor height.
    AddLayout("header {\n" + column(0, 80, 20) + column(1, 60, 24) + column(2, 100, 20) + column(4, 50, 50) + "}\n");
    auto& list = Make<List>("int\theightpix\t100\n");
    // Counted before the header exists, so that its columns and their helpers are part of the
    // comparison at the end.
    const i32 before = g_nLiveObjects;
    auto* header = &New<ozu_Header>(ozu_UniqueId(), "header");
    const auto places = [&] {
        std::vector<POINT> places;
        for (const ozu_Region* child : header->GetChildren())
            places.push_back({ child->GetX(), child->GetY() });
        return places;
    };
    // Columns follow each other by width, 0, 80 and 80 + 60, and share a bottom edge. In a header
    // of 24 pixels one of 20 therefore starts at y 4.
    EXPECT_EQ(places(), (std::vector<POINT> { { 0, 4 }, { 80, 0 }, { 140, 4 } }));
    EXPECT_EQ(header->GetHeight(), 24);

    auto* first = static_cast<ozu_Switch*>(header->GetChildAt(0));
    first->SetState(1); // nobody to tell yet
    list.AddChild(header);
    Run(20);
    Click(100, 20);
    Click(100, 20);
    // The column clicked twice reports direction 1 and then 0. The state set before the header had
    // an owner is not in the list.
    EXPECT_EQ(list.m_clicks, (std::vector<std::pair<i32, i32>> { { 1, 1 }, { 1, 0 } }));
    // A click on one column has turned off the other that was on.
    EXPECT_EQ(first->GetState(), 0);

    auto* second = header->GetChildAt(1);
    header->RemoveChild(second->GetId());
    // Without the tallest column the header is 20 pixels high, so the rest move up to y 0 and the
    // last one closes the gap at 80.
    EXPECT_EQ(places(), (std::vector<POINT> { { 0, 0 }, { 80, 0 } }));
    // Given back so that it is deleted with the header; left out, it would stay alive and spoil
    // the count.
    header->AddChild(second);
    delete header;
    EXPECT_EQ(g_nLiveObjects, before) << "the columns and their actions go with the header";
}
