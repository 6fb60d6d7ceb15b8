/*
 * Moves the hand, buttons and wheel of the player and checks which events the mouse queues, where
 * the pointer ends up, how suspensions count and how cursor pictures are read from a layout. The
 * mouse fills its queue as time passes, so a test acts, calls Run and then looks. Taking events
 * empties the queue, which is why many tests do it once beforehand, to drop what earlier steps
 * left there.
 */
#include "media/input/direct_mouse.h"
#include "media/resources/file_formats.h"
#include "media/resources/image.h"
#include "media/resources/named_cache.h"
#include "support/rects.h"
#include "support/ui_test.h"

namespace {

// The mouse without frames, so that its queue keeps what happened.
class MouseTest : public UiTest
{
protected:
    void Run(u32 ms) override { MachineTest::Run(ms); }

    std::vector<ozu_MouseEvent> TakeEvents()
    {
        std::array<ozu_MouseEvent, ozu_Mouse::k_QueueSize> events;
        // The count says how many entries were filled; the rest of the array is left out of the
        // result.
        const i32 count = m_mouse->TakeEvents(events);
        return { events.begin(), events.begin() + count };
    }
};

} // namespace

TEST_F(MouseTest, EveryChangeOfAButtonIsAnEventOfItsOwn)
{
    m_player.MoveTo({ 100, 50 });
    Run(10);
    TakeEvents();
    m_player.MoveTo({ 110, 40 });
    m_player.Press();
    m_player.Release();
    m_player.Press(plat::Player::Right);
    m_player.MoveTo({ 120, 40 });
    m_player.Press(plat::Player::Middle);
    m_player.Release(plat::Player::Right);
    m_player.Press(plat::Player::Side);
    m_player.TurnWheel(2);
    Run(70);

    // Moves have no row of their own; their position shows in the next button event, as 120 does
    // with Button 2. lastInput is 3 plus the button number, or 2 for the wheel. The middle and
    // side buttons count as left, so leftButton is 0x80 from the fourth row on, while rightButton
    // falls back to 0 when Button 1 is let go.
    const struct
    {
        i32 x;
        u32 left, right;
        i32 wheel, lastInput;
        const char* name;
    } k_Events[] = {
        { 110, 0x80, 0, 0, 3, "Button 0" },
        { 110, 0, 0, 0, 3, "Button 0" },
        { 110, 0, 0x80, 0, 4, "Button 1" },
        { 120, 0x80, 0x80, 0, 5, "Button 2" },
        { 120, 0x80, 0, 0, 4, "Button 1" },
        { 120, 0x80, 0x80, 0, 6, "Button 3" },
        { 120, 0x80, 0x80, 2, 2, "Wheel" },
    };
    const std::vector<ozu_MouseEvent> events = TakeEvents();
    ASSERT_EQ(events.size(), std::size(k_Events));
    for (std::size_t i = 0; i < events.size(); ++i) {
        EXPECT_EQ(events[i].x, k_Events[i].x) << i;
        EXPECT_EQ(events[i].y, 40) << i;
        EXPECT_EQ(events[i].leftButton, k_Events[i].left) << i;
        EXPECT_EQ(events[i].rightButton, k_Events[i].right) << i;
        EXPECT_EQ(events[i].wheel, k_Events[i].wheel) << i;
        EXPECT_EQ(events[i].lastInput, k_Events[i].lastInput) << i;
        EXPECT_STREQ(events[i].name, k_Events[i].name) << i;
    }
}

TEST_F(MouseTest, RestingMouseTellsTheTime)
{
    m_player.MoveTo({ 100, 50 });
    // A second of rest leaves two events however long it lasts, the later one being kept up to
    // date, so resting does not use up the queue.
    Run(1000);
    const std::vector<ozu_MouseEvent> events = TakeEvents();
    ASSERT_EQ(events.size(), 2u) << "since when it rests, and now";
    EXPECT_LE(plat::NowMs() - events.back().time, ozu_Mouse::k_Period);
    EXPECT_GE(events.back().time - events.front().time, 900u);

    Run(10);
    EXPECT_EQ(TakeEvents().size(), 1u);
    // No time has passed since the line above emptied the queue, so nothing can have been added.
    EXPECT_TRUE(TakeEvents().empty());
}

TEST_F(MouseTest, FullQueueKeepsTheOldest)
{
    // Keeps the mouse from adding events of its own while the queue is filled by hand.
    m_mouse->Suspend(false);
    TakeEvents();
    ozu_MouseEvent event;
    for (event.x = 0; event.x < ozu_Mouse::k_QueueSize; ++event.x)
        EXPECT_EQ(m_mouse->PostEvent(event), 1);
    // x is 48 when the loop ends. This event is turned away with 0, so the newest one in the queue
    // remains 47.
    EXPECT_EQ(m_mouse->PostEvent(event), 0);
    const std::vector<ozu_MouseEvent> events = TakeEvents();
    ASSERT_EQ(events.size(), 48u);
    EXPECT_EQ(events.back().x, 47);
}

TEST_F(MouseTest, PointerStaysOnTheScreenAndGoesWhereItIsPut)
{
    // Both values are cut to the screen, -5 to 0 and 10000 to 479, and the system pointer is moved
    // along with the state.
    EXPECT_EQ(m_mouse->SetPositionXY(-5, 10000), result::k_Ok);
    EXPECT_EQ((POINT { m_mouse->GetState().x, m_mouse->GetState().y }), (POINT { 0, 479 }));
    EXPECT_EQ(m_machine.GetWindows().PointerPosition(), (POINT { 0, 479 }));
    EXPECT_EQ(m_mouse->SetPosition(nullptr), result::k_Missing);

    m_player.MoveTo({ 300, 200 });
    Run(10);
    EXPECT_EQ((POINT { m_mouse->GetState().x, m_mouse->GetState().y }), (POINT { 300, 200 }))
        << "in step with the hand";
}

TEST_F(MouseTest, SuspensionsNest)
{
    // Two suspensions and one Resume leave a depth of 1, and the mouse stays silent until the
    // second Resume.
    m_mouse->Suspend(false);
    m_mouse->Suspend(true);
    m_mouse->Resume();
    TakeEvents();
    Run(100);
    EXPECT_TRUE(TakeEvents().empty());
    EXPECT_EQ(m_mouse->GetSuspendDepth(), 1);

    EXPECT_EQ(m_mouse->Resume(), result::k_Ok);
    EXPECT_EQ(m_mouse->Resume(), result::k_Ok) << "one too many";
    Run(100);
    EXPECT_FALSE(TakeEvents().empty());
}

TEST_F(MouseTest, StoppedMouseHandsThePointerBackEvenWhenSuspended)
{
    m_player.MoveTo({ 77, 88 });
    Run(10);
    m_mouse->Suspend(true);
    // The clock of the machine must stand still across StopThread, which shows that stopping does
    // not wait for a Resume that would not come.
    const u32 before = plat::NowMs();
    m_mouse->StopThread();
    EXPECT_EQ(plat::NowMs(), before);
    EXPECT_EQ(m_machine.GetWindows().PointerPosition(), (POINT { 77, 88 }));
    EXPECT_EQ(m_mouse->Suspend(false), ozu_Mouse::k_NoThread);
    EXPECT_EQ(m_mouse->Resume(), ozu_Mouse::k_NoThread);

    m_mouse->StartThread();
    TakeEvents();
    Run(10);
    EXPECT_FALSE(TakeEvents().empty()) << "it starts anew, not suspended";
}

TEST_F(MouseTest, ButtonLetGoElsewhereIsUpOnReturn)
{
    m_player.Press();
    Run(10);
    EXPECT_EQ(m_mouse->GetState().leftButton, 0x80u);
    m_player.SwitchAway();
    m_player.Release();
    Run(50);
    m_player.SwitchBack();
    // The release was made in the other program and brings no event, so the mouse has to drop the
    // pressed state by itself.
    Run(50);
    EXPECT_EQ(m_mouse->GetState().leftButton, 0u);

    m_player.Press();
    Run(10);
    EXPECT_EQ(m_mouse->GetState().leftButton, 0x80u) << "the device is taken back";
}

TEST_F(MouseTest, ASecondMouseLeavesTheFirstAlone)
{
    m_player.MoveTo({ 100, 50 });
    Run(10);
    TakeEvents();
    {
        i32 result;
        const std::unique_ptr<ozu_DirectMouse> second(::Make<ozu_DirectMouse>(&result, nullptr, true));
        ASSERT_NE(second, nullptr);
        // Object numbers differ from lastInput: Button 1 is object 13 here but 4 in an event.
        EXPECT_STREQ(second->GetObjectName(13), "Button 1");
        EXPECT_EQ(second->GetObjectName(99), nullptr);
        EXPECT_EQ(second->GetObjectNames().size(), 7u);
        // Moved while both mice exist. The second is destroyed at the end of the block, and the
        // first must still have its one event and the pointer its place.
        m_player.MoveTo({ 200, 60 });
        Run(10);
    }
    EXPECT_EQ(m_machine.GetWindows().PointerPosition(), (POINT { 200, 60 }));
    const std::vector<ozu_MouseEvent> events = TakeEvents();
    ASSERT_EQ(events.size(), 1u);
    EXPECT_EQ(events[0].x, 200);
}

TEST_F(MouseTest, ReadsItsPicturesFromTheLayout)
{
    WritePicture("arrow.tga", 20, 20, 0xFFFFFF);
    // One pixel wider than the 64 that largest.tga shows to be allowed.
    WritePicture("wide.tga", 65, 10, 0xFFFFFF);
    WritePicture("largest.tga", 64, 64, 0xFFFFFF);
    // Gives each slot from first to last a picture and a hot spot of 7, the mark by which the loop
    // below recognises a slot that was read.
    const auto pictures = [](i32 first, i32 last) {
        std::string text;
        for (i32 slot = first; slot <= last; ++slot)
            text += "string\tcursor" + std::to_string(slot) + "\t\"arrow.tga\"\nint\thotspotx" + std::to_string(slot)
                + "\t7\n";
        return text;
    };

    // Without numcursors reading stops at the first gap, so slots 0, 1 and 3 give 1; with
    // numcursors 4 the gap is passed and slot 3 is read. 70 is cut to 64 slots, and -3 reads none
    // but succeeds. largest.tga loads without a hot spot of 7 and so counts as -1. The last two
    // rows fail at slot 1, after slot 0 was read.
    const struct
    {
        std::string attributes;
        i32 result;
        i32 lastSlot; // that has a picture
    } k_Cases[] = {
        { pictures(0, 1) + pictures(3, 3), result::k_Ok, 1 },
        { "int\tnumcursors\t4\n" + pictures(0, 1) + pictures(3, 3), result::k_Ok, 3 },
        { "int\tnumcursors\t70\n" + pictures(0, 69), result::k_Ok, 63 },
        { "int\tnumcursors\t-3\n" + pictures(0, 1), result::k_Ok, -1 },
        { "string\tcursor0\t\"largest.tga\"\n", result::k_Ok, -1 },
        { pictures(0, 0) + "int\tfirstindex\t60\nint\tlastindex\t99\n", result::k_Ok, 0 },
        { pictures(0, 0) + "string\tcursor1\t\"wide.tga\"\n", result::k_OutOfRange, -1 },
        { pictures(0, 0) + "string\tcursor1\t\"missing.tga\"\n", ozu_ImageFormat::k_Undecodable, -1 },
    };
    for (std::size_t i = 0; i < std::size(k_Cases); ++i) {
        const std::string name = "mouse" + std::to_string(i);
        AddLayout(name + " {\n" + k_Cases[i].attributes + "}\n");
        i32 result;
        std::unique_ptr<ozu_DirectMouse> mouse(::Make<ozu_DirectMouse>(&result, name.c_str(), true));
        EXPECT_EQ(result, k_Cases[i].result) << i;
        i32 last = -1;
        // x goes back to 0 for each slot, or the 7 of one slot would be counted again for the next
        // if GetHotSpot left x alone.
        for (i32 slot = 0, x = 0; mouse != nullptr && slot < ozu_Mouse::k_CursorSlots; ++slot, x = 0) {
            mouse->GetHotSpot(&x, nullptr, slot);
            last = x == 7 ? slot : last;
        }
        EXPECT_EQ(last, k_Cases[i].lastSlot) << i;
        if (mouse != nullptr) {
            mouse->StartThread();
            // Gives a mouse with an index range up to 99, far beyond its slots, time to run with
            // it.
            Run(300);
        }
        // The mouse must go before the count is taken, since it holds its pictures. After a failed
        // load the count shows that the picture of slot 0 was given back too.
        mouse.reset();
        EXPECT_EQ(m_ui.GetCursorImageCache()->GetCount(), 0u) << i;
    }

    i32 result;
    EXPECT_EQ(::Make<ozu_DirectMouse>(&result, "nobody", true), nullptr);
    EXPECT_EQ(result, result::k_Failed);
}
