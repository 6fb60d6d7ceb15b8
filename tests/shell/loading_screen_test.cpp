/*
 * Reads pixels back from the display to see what the loading screen draws, and checks that the
 * mouse is suspended from Begin to End. The fixture lays out the bar and the text at fixed places,
 * and its two helpers turn pixels into numbers. Begin comes first, then Step, then End. The last
 * test runs on a real clock, because there a ticker draws beside the load.
 */
#include "shell/loading_screen.h"

#include "media/input/mouse.h"
#include "media/pixels/surface.h"
#include "support/ui_test.h"

// A bar from (100, 200) to (200, 210) in red, and white text from (100, 250) to (300, 270).
class LoadingScreenTest : public UiTest
{
protected:
    explicit LoadingScreenTest(plat::HeadlessMachine::Options options = {})
        : UiTest(std::move(options))
    {
        AddLayout(
            "loadscrn {\nint\txpix\t90\nint\typix\t190\nint\twidthpix\t200\nint\theightpix\t40\n"
            "int\tbaroffsetx\t10\nint\tbaroffsety\t10\nint\tbarwidth\t100\nint\tbarheight\t10\n"
            "int\tbarcolorred\t255\nint\tabstextx\t100\nint\tabstexty\t250\nint\ttextareawidth\t200\n"
            "int\ttextareaheight\t20\nint\tfontcolorred\t255\nint\tfontcolorgreen\t255\nint\tfontcolorblue\t255\n}\n");
        m_screen = &New<LoadingScreen>(ozu_UniqueId(), "loadscrn");
    }

    i32 GetBarLength()
    {
        // Counts red pixels from the left end along the middle of the bar. The limit is twice the
        // bar's width, so a bar that is too long is noticed.
        i32 length = 0;
        while (length < 200 && MachineTest::ColorAt(100 + length, 205) == 0xFF0000)
            ++length;
        return length;
    }

    i32 CountLit(const RECT& rect)
    {
        // Every pixel that is not black counts. The right and bottom edges do not belong to the
        // rectangle.
        i32 lit = 0;
        for (i32 y = rect.top; y < rect.bottom; ++y) {
            for (i32 x = rect.left; x < rect.right; ++x)
                lit += MachineTest::ColorAt(x, y) != 0;
        }
        return lit;
    }

    LoadingScreen* m_screen = nullptr;
};

TEST_F(LoadingScreenTest, EachStepIsSeenAtOnce)
{
    constexpr RECT k_All { 0, 0, 640, 480 }, k_Text { 100, 250, 300, 270 };
    m_ui.SetBackgroundColor(0x00FF00);
    RunFrame();
    EXPECT_EQ(CountLit(k_All), 640 * 480);

    m_screen->SetText("Loading");
    // Four steps on a bar of 100 pixels make 25 pixels a step.
    m_screen->Begin(4, false);
    const i32 text = CountLit(k_Text);
    EXPECT_GT(text, 20);
    EXPECT_EQ(CountLit(k_All), text); // the page is gone, the bar is empty
    EXPECT_EQ(m_mouse->GetSuspendDepth(), 1);

    // Step returns the step before it: 0 here, then 1, then 5, although 5 was not drawn.
    EXPECT_EQ(m_screen->Step(1), 0);
    EXPECT_EQ(GetBarLength(), 25);
    EXPECT_EQ(m_screen->Step(5), 1); // beyond the end: remembered, not shown
    EXPECT_EQ(GetBarLength(), 25);
    EXPECT_EQ(m_screen->Step(4), 5);
    EXPECT_EQ(GetBarLength(), 100);
    EXPECT_EQ(CountLit(k_Text), text); // not drawn over itself

    m_screen->End();
    // End leaves the screen black. The page comes back with the next frame, and a late Step draws
    // nothing.
    EXPECT_EQ(CountLit(k_All), 0);
    EXPECT_EQ(m_mouse->GetSuspendDepth(), 0);
    m_screen->Step(3);
    EXPECT_EQ(CountLit(k_All), 0);
    RunFrame();
    EXPECT_EQ(CountLit(k_All), 640 * 480); // the page is back
}

TEST_F(LoadingScreenTest, EveryBeginningHasOneEnd)
{
    m_screen->End(); // of nothing
    EXPECT_EQ(m_mouse->GetSuspendDepth(), 0);
    // A negative number of steps is refused with 0, and the mouse stays as it was.
    EXPECT_EQ(m_screen->Begin(-1, false), 0);
    EXPECT_EQ(m_mouse->GetSuspendDepth(), 0);
    EXPECT_EQ(m_screen->Begin(0, false), 1);
    m_screen->Step(0);
    EXPECT_EQ(GetBarLength(), 0);
    // A second Begin without an End in between must not suspend the mouse twice, since one End has
    // to release it.
    m_screen->Begin(2, false);
    EXPECT_EQ(m_mouse->GetSuspendDepth(), 1);
    m_screen->End();
    EXPECT_EQ(m_mouse->GetSuspendDepth(), 0);
}

class LoadingScreenThreads : public LoadingScreenTest
{
protected:
    LoadingScreenThreads()
        : LoadingScreenTest({ .realTime = true })
    { }
};

TEST_F(LoadingScreenThreads, TheBarIsDrawnBesideTheLoad)
{
    // One hundred steps on 100 pixels, so step 50 must end as a bar of 50.
    m_screen->Begin(100, true);
    for (i32 step = 1; step <= 50; ++step) {
        m_screen->Step(step);
        m_screen->SetText(std::to_string(step).c_str());
        m_machine.GetClock().Wait(1);
    }
    // Nothing but the ticker draws now.
    for (i32 i = 0; i < 500 && GetBarLength() != 50; ++i)
        m_machine.GetClock().Wait(10);
    // The loop above gives up after 500 waits of 10 ms, and then this line reports the failure.
    EXPECT_EQ(GetBarLength(), 50);
    m_screen->End();
    EXPECT_EQ(GetBarLength(), 0);
}
