/*
 * Runs the UI root as a whole: the order of windows, batches of mouse events, posted actions, the
 * focus and engagement of controls, and the system window. Input comes either from the player
 * while the clock runs or as events made by At and handed to ProcessMouse. CuriousWindow and Task
 * carry lambdas that call back into m_ui while it is at work, which shows what it does when its
 * windows or its queue change under it.
 */
#include "support/ui_test.h"

#include "core/base/text.h"
#include "kx3shell.h"
#include "support/allocations.h"
#include "support/rects.h"
#include "ui/action.h"

#include <functional>

namespace {

// Remembers which buttons it was shown, and may do something of its own.
class CuriousWindow : public ozu_Window
{
public:
    CuriousWindow(i32* result, u32 layer)
        : ozu_Window(result, ozu_UniqueId(), 0, 0, 100, 100, 0, layer)
    { }

    void OnInput(const ozu_MouseEvent& event) override
    {
        m_seen += event.leftButton != 0 ? 'v' : '^';
        if (m_act)
            m_act();
    }

    std::string m_seen;
    std::function<void()> m_act;
};

class Task : public ozu_Action
{
public:
    explicit Task(std::function<void()> act)
        : m_act(std::move(act))
    { }
    void Execute(ozu_Control*, i32, std::intptr_t) override { m_act(); }

private:
    std::function<void()> m_act;
};

ozu_MouseEvent At(i32 x, i32 y, bool left = false)
{
    ozu_MouseEvent event;
    event.x = x;
    event.y = y;
    event.leftButton = left ? 0x80 : 0;
    event.time = plat::NowMs();
    return event;
}

} // namespace

TEST(Names, HaveHashesThatFilesRelyOn)
{
    // The hash is signed: the single byte 0xE9 gives -116. A null name is allowed and gives 0.
    const struct
    {
        const char* name;
        i32 hash;
    } k_Cases[] = { { nullptr, 0 }, { "", 0 }, { "abc", 32 }, { "\xE9", -116 } };
    for (const auto& c : k_Cases)
        EXPECT_EQ(HashResourceName(c.name), c.hash);
}

// ---- windows ------------------------------------------------------------------------------------------------------

TEST_F(UiTest, WindowsStandInTheOrderOfTheirLayersTheNewestInFront)
{
    ozu_Window& page = OpenWindow({ 0, 0, 10, 10 }, 2);
    ozu_Window& dialog = OpenWindow({ 0, 0, 10, 10 }, 4);
    ozu_Window& nextPage = OpenWindow({ 0, 0, 10, 10 }, 2);
    ozu_Window& ground = OpenWindow({ 0, 0, 10, 10 }, 0);
    const auto order = [&] {
        std::vector<ozu_Region*> windows;
        for (ozu_Region* window : m_ui.GetChildren())
            windows.push_back(window);
        return windows;
    };
    // The layers go down from 4 to 0, and of the two windows on layer 2 the later one is in front.
    EXPECT_EQ(order(), (std::vector<ozu_Region*> { &dialog, &nextPage, &page, &ground }));

    // Returns the window that was in front on that layer, so the second call gets the page itself.
    // The dialog on layer 4 stays above it.
    EXPECT_EQ(m_ui.BringToFront(&page), &nextPage);
    EXPECT_EQ(m_ui.BringToFront(&page), &page);
    EXPECT_EQ(order(), (std::vector<ozu_Region*> { &dialog, &page, &nextPage, &ground }));

    m_ui.AddWindow(&page);
    EXPECT_EQ(m_ui.GetChildCount(), 4u) << "a window has one place";
    EXPECT_EQ(m_ui.AddWindow(nullptr), result::k_Missing);
    m_ui.RemoveWindow(4711); // is not there
}

TEST_F(UiTest, AHandlerThatChangesTheWindowsEndsTheBatch)
{
    auto& front = New<CuriousWindow>(3u);
    auto& back = New<CuriousWindow>(1u);
    auto& tip = New<CuriousWindow>(ozu_Window::k_TipLayer);
    for (ozu_Window* window : { &front, &back, &tip })
        m_ui.AddWindow(window);
    RunFrame();
    // Drops whatever the frame has already shown them, so that only the batches below count.
    front.m_seen = back.m_seen = {};

    // The pointer at 200 is outside the windows, which are 100 wide, and front and back get the
    // events all the same.
    std::vector<ozu_MouseEvent> batch { At(200, 200), At(200, 200, true), At(200, 200) };
    m_ui.ProcessMouse(batch);
    EXPECT_EQ(front.m_seen, "^v^");
    EXPECT_EQ(back.m_seen, "^v^") << "every window sees every event";
    EXPECT_EQ(tip.m_seen, "");

    // Front removes itself during the first event. Back no longer sees that one, and the other two
    // of the batch reach neither.
    front.m_act = [&] { m_ui.RemoveWindow(front.GetId()); };
    m_ui.ProcessMouse(batch);
    EXPECT_EQ(front.m_seen, "^v^^");
    EXPECT_EQ(back.m_seen, "^v^");
}

TEST_F(UiTest, EventsOfABatchKnowHowManyFollow)
{
    std::vector<ozu_MouseEvent> batch { At(0, 0), At(1, 0), At(1, 0, true), At(2, 0, true), At(3, 0, true), At(3, 0) };
    // runLength counts the events that follow directly with the same buttons, remaining those that
    // follow at all. The third event has 2 more with the button down and 3 in total.
    ozu_UI::MarkRepeatedEvents(batch);
    std::vector<std::pair<u32, u32>> marks;
    for (const ozu_MouseEvent& event : batch)
        marks.emplace_back(event.runLength, event.remaining);
    EXPECT_EQ(marks, (std::vector<std::pair<u32, u32>> { { 1, 5 }, { 0, 4 }, { 2, 3 }, { 1, 2 }, { 0, 1 }, { 0, 0 } }));
}

TEST_F(UiTest, AWindowThatIsDeletedLeavesTheScreen)
{
    ozu_Window* window = &OpenWindow({ 0, 0, 10, 10 });
    delete window;
    EXPECT_EQ(m_ui.GetChildCount(), 0u);
    RunFrame();
}

// ---- frames -------------------------------------------------------------------------------------------------------

TEST_F(UiTest, PostedActionsRunInTheirOrderAndTheirsInTheNextFrame)
{
    std::string order;
    // The queue takes over the actions, so the test deletes none of them.
    m_ui.PostAction(new Task([&] { order += 'a'; }));
    m_ui.PostAction(new Task([&] {
        order += 'b';
        m_ui.PostAction(new Task([&] { order += 'd'; }));
    }));
    m_ui.PostAction(new Task([&] { order += 'c'; }));
    m_ui.PostAction(nullptr);
    RunFrame();
    EXPECT_EQ(order, "abc");
    RunFrame();
    EXPECT_EQ(order, "abcd");

    // An action that runs a frame of its own empties the queue under the one that waits.
    m_ui.PostAction(new Task([&] { RunFrame(); }));
    // Two frames, one inside the other, come past this action, and it may run only once.
    m_ui.PostAction(new Task([&] { order += 'e'; }));
    RunFrame();
    EXPECT_EQ(order, "abcde");

    // Has to be destroyed without being run: order is a local and is gone before m_ui.
    m_ui.PostAction(new Task([&] { order += 'x'; })); // goes with the UI root
}

TEST_F(ControlTest, AnIdleFrameAllocatesNothing)
{
    for (int i = 0; i < 20; ++i)
        Make<ozu_Control>();
    m_ui.SetBackgroundColor(0x102030);
    Run(200);

    // Made once and used again, since a new vector would itself allocate.
    std::vector<ozu_MouseEvent> idle { At(300, 300) };
    // What the first batch may still allocate falls before the count.
    m_ui.ProcessMouse(idle);
    const u64 before = CountAllocations();
    for (int i = 0; i < 10; ++i) {
        m_ui.ProcessMouse(idle);
        m_ui.RunFrame();
    }
    // Shows that the counter works; if it stayed at 0, the next check would prove nothing.
    EXPECT_GT(before, 0u);
    EXPECT_EQ(CountAllocations(), before);
}

TEST_F(ControlTest, TabGoesRoundTheFrontWindowOncePerPress)
{
    auto& first = Make<ozu_Control>();
    auto& second = Make<ozu_Control>();
    TapKey("Tab");
    EXPECT_EQ(g_pFocusControl, &first);

    m_player.PressKey("Tab");
    Run(500);
    EXPECT_EQ(g_pFocusControl, &second) << "held, it moves once";
    m_player.ReleaseKey("Tab");
    Run(10);
    TapKey("Tab");
    EXPECT_EQ(g_pFocusControl, &first);

    m_window.RemoveChild(first.GetId());
    EXPECT_EQ(g_pFocusControl, nullptr);
    TapKey("Tab");
    EXPECT_EQ(g_pFocusControl, &second) << "a control without a parent has no next one";
}

TEST_F(ControlTest, AControlIsEngagedUntilEverybodyHasSeenTheRelease)
{
    auto& control = Make<ozu_Control>();
    control.Engage();
    // Tells whether the control is still engaged after one event. It is after both presses and
    // after the first event without the button, and only the second such event lets it go.
    const auto send = [&](bool left) {
        ozu_MouseEvent event = At(300, 300, left);
        m_ui.ProcessMouse({ &event, 1 });
        return g_pEngagedControl == &control;
    };
    send(true);
    EXPECT_TRUE(send(true));
    EXPECT_TRUE(send(false)) << "a walk that was cut short brings the release with the next event";
    EXPECT_FALSE(send(false));
}

TEST_F(ControlTest, NothingOfARemovedWindowStaysBehind)
{
    auto& group = Make<ozu_Control>();
    auto& control = New<ozu_Control>(ozu_UniqueId(), 0, 0, 10, 10, nullptr, nullptr);
    // Two levels below the window, so the clean-up has to reach further than the window's direct
    // children.
    group.AddChild(&control);
    ozu_Window& tip = New<ozu_Window>(ozu_UniqueId(), 0, 0, 40, 10, 0u, ozu_Window::k_TipLayer);
    control.SetTipWindow(&tip);
    control.ShowTipWindow(At(5, 5));
    control.TakeFocus();
    control.Engage();
    // The tip hangs on the root and not on the window, so it has to be taken down separately.
    ASSERT_EQ(tip.GetParent(), &m_ui);

    m_ui.RemoveWindow(m_window.GetId());
    EXPECT_EQ(tip.GetParent(), nullptr);
    EXPECT_EQ(g_pFocusControl, nullptr);
    EXPECT_EQ(g_pEngagedControl, nullptr);
    EXPECT_EQ(m_ui.GetChildCount(), 0u);
}

// ---- the window of the system -------------------------------------------------------------------------------------

TEST_F(UiTest, TheScreenGoesAndComesBackWithTheForeground)
{
    OpenWindow({ 0, 0, 640, 480 });
    RunFrame();
    m_ui.SetFullScreen(true);
    m_ui.Deactivate();
    EXPECT_EQ(m_ui.GetScreenSurface(), nullptr);
    EXPECT_EQ(m_ui.GetDepth(), 16u) << "pictures are loaded meanwhile";
    EXPECT_TRUE(m_machine.GetWindows().IsMinimised(GetWindow()));

    ozu_Window& window = OpenWindow({ 10, 10, 20, 20 });
    MachineTest::Run(1); // the next wait would end at once: a message came
    const u32 start = plat::NowMs();
    m_ui.Present();
    // In the background Present waits a second and draws nothing, so the marks of the new window
    // remain.
    EXPECT_EQ(plat::NowMs() - start, 1000u);
    EXPECT_FALSE(window.GetDirtyList().IsEmpty());

    m_ui.Activate();
    EXPECT_FALSE(m_machine.GetWindows().IsMinimised(GetWindow()));
    ASSERT_NE(m_ui.GetScreenSurface(), nullptr);
    m_ui.Compose();
    // The window at 10, 10 divides the screen, and the first piece is the strip above it, down to
    // y 10.
    EXPECT_EQ(m_ui.GetPresentList().GetHead().rect, (RECT { 0, 0, 640, 10 })) << "all of it is shown again";
}

TEST_F(UiTest, AnUncoveredPartIsShownAgain)
{
    OpenWindow({ 0, 0, 640, 480 });
    RunFrame();
    // Packs left, top, right and bottom into 16 bits each, from the lowest up. The last two are
    // widened first, because shifting a 32-bit int by 32 or more is undefined.
    const std::intptr_t place = 10 | 20 << 16 | std::intptr_t { 110 } << 32 | std::intptr_t { 220 } << 48;
    // The handle belongs to another window, so the message is not handled and nothing is marked to
    // be shown.
    EXPECT_EQ(m_ui.OnWindowMessage({ GetWindow() + 1, k_MsgPaint, 0, place }), input::k_Unhandled);
    m_ui.Compose();
    EXPECT_TRUE(m_ui.GetPresentList().IsEmpty());

    EXPECT_EQ(m_ui.OnWindowMessage({ GetWindow(), k_MsgPaint, 0, place }), input::k_Handled);
    m_ui.Compose();
    EXPECT_EQ(m_ui.GetPresentList().GetHead().rect, (RECT { 10, 20, 110, 220 }));
}
