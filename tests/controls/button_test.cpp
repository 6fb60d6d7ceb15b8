/*
 * Plays mouse and keys against ozu_Button and compares the events it reports. Event 1 comes with
 * the press and again while the button is held, 2 when the pointer leaves a pressed button, and 3
 * when it is released over it. Time passes only through Run, so a test has to run a few frames
 * after each input before it looks at the result.
 */
#include "controls/button.h"

#include "support/ui_test.h"

#include <functional>

namespace {

class ButtonTest : public ControlTest
{
protected:
    ButtonTest() { m_player.MoveTo(k_Away); }

    static constexpr POINT k_Away = { 300, 300 };
    static constexpr POINT k_Over = { 50, 20 };
};

using Events = std::vector<i32>;

} // namespace

// A press belongs to the button it began on: leaving it gives 2, coming back makes it pressed
// again, and only a release there gives 3. A press begun elsewhere gives nothing.
TEST_F(ButtonTest, OnlyAReleaseOverTheButtonExecutes)
{
    auto& button = Make<ozu_Button>();
    const struct
    {
        const char* what;
        std::vector<POINT> path; // pressed at the first point, released at the last
        Events events;
    } k_Cases[] = {
        { "a click", { k_Over }, { 1, 3 } },
        { "released elsewhere", { k_Over, k_Away }, { 1, 2 } },
        { "out and back", { k_Over, k_Away, k_Over }, { 1, 2, 3 } },
        { "pressed elsewhere", { k_Away, k_Over }, {} },
    };
    for (const auto& c : k_Cases) {
        m_player.MoveTo(c.path.front());
        Run(20);
        m_player.Press();
        for (const POINT& point : c.path) {
            m_player.MoveTo(point);
            Run(20);
            // An empty list of events marks the case whose press began outside; there the button
            // must not look pressed even under the pointer.
            EXPECT_EQ(button.IsPressed(), !c.events.empty() && point == k_Over) << c.what;
        }
        m_player.Release();
        Run(20);
        EXPECT_EQ(TakeEvents(), c.events) << c.what;
        EXPECT_FALSE(button.IsPressed()) << c.what;
        EXPECT_EQ(g_pEngagedControl, nullptr) << c.what;
    }
}

TEST_F(ButtonTest, AHeldButtonRepeats)
{
    auto& button = Make<ozu_Button>();
    // Enter reaches the button only through the focus; the mouse pass does not depend on it.
    button.TakeFocus();
    for (const bool byKey : { false, true }) {
        m_player.MoveTo(byKey ? k_Away : k_Over);
        Run(20);
        TakeReports();
        if (byKey)
            m_player.PressKey("Enter");
        else
            m_player.Press();
        Run(500);
        // After 500 ms there is just the press, with count 0. The next 140 ms bring three repeats,
        // counted 1 to 3, and the release ends them with a single 3.
        EXPECT_EQ(TakeReports(), (Reports { { &button, 1, 0 } })) << byKey;
        Run(140);
        EXPECT_EQ(TakeReports(), (Reports { { &button, 1, 1 }, { &button, 1, 2 }, { &button, 1, 3 } })) << byKey;

        if (byKey)
            m_player.ReleaseKey("Enter");
        else
            m_player.Release();
        Run(1000);
        EXPECT_EQ(TakeReports(), (Reports { { &button, 3, 0 } })) << byKey;
    }
}

// The release of a held button may never reach it.
TEST_F(ButtonTest, NoButtonGoesOnRepeatingByItself)
{
    auto& button = Make<ozu_Button>();
    const struct
    {
        const char* what;
        std::function<void()> press, distract;
    } k_Cases[] = {
        { "Tab while Space is down",
            [&] {
                button.TakeFocus();
                m_player.PressKey("Space");
            },
            [&] {
                TapKey("Tab");
                m_player.ReleaseKey("Space");
            } },
        { "a message opens under the finger",
            [&] {
                m_player.MoveTo(k_Over);
                m_player.Press();
            },
            [&] {
                OpenWindow({ 200, 200, 300, 300 }, 4).SetModal(true);
                Run(20);
                m_player.Release();
            } },
    };
    // Gives Tab somewhere to go, so that the release of Space arrives at another button.
    auto& next = Make<ozu_Button>("int\typix\t100\n");
    for (const auto& c : k_Cases) {
        c.press();
        Run(600);
        EXPECT_TRUE(button.IsPressed()) << c.what;
        c.distract();
        Run(20);
        // Throws away the repeats made so far; the silent second after it is the proof.
        TakeReports();
        Run(1000);
        EXPECT_EQ(TakeReports(), Reports {}) << c.what;
        EXPECT_FALSE(button.IsPressed() || next.IsPressed()) << c.what;
    }
}

TEST_F(ButtonTest, KeysWaitWhileSomethingElseIsPressed)
{
    auto& button = Make<ozu_Button>();
    auto& other = Make<ozu_Control>("int\typix\t100\n");
    button.TakeFocus();
    m_player.Press();
    // While another control is engaged, Enter does nothing. After the release, Enter and Space
    // each click once and A does not, hence 1, 3 twice.
    other.Engage();
    TapKey("Enter");
    EXPECT_EQ(TakeEvents(), Events {});
    m_player.Release();
    Run(30);
    TapKey("Enter");
    TapKey("A");
    TapKey("Space");
    EXPECT_EQ(TakeEvents(), (Events { 1, 3, 1, 3 }));
}

TEST_F(ButtonTest, APressedButtonLooksPressed)
{
    // The screen drops the low three bits of a colour part. 0x80 has none of them set, so these
    // colours can be compared as they are.
    WritePicture("up.tga", 100, 20, 0xFF800000);
    WritePicture("down.tga", 100, 20, 0xFF008000);
    auto& button = Make<ozu_Button>("string\timage0\t\"up.tga\"\nstring\timage1\t\"down.tga\"\n");
    // Without an image1 a pressed button keeps showing its image0.
    auto& plain = Make<ozu_Button>("int\typix\t100\nstring\timage0\t\"up.tga\"\n");
    Run(20);
    EXPECT_EQ(ColorAt(50, 20), 0x800000u);
    for (ozu_Button* each : { &button, &plain }) {
        const i32 y = each->GetY() + 10;
        m_player.MoveTo({ 50, y });
        Run(20);
        m_player.Press();
        Run(20);
        EXPECT_EQ(ColorAt(50, y), each == &button ? 0x008000u : 0x800000u);
        m_player.Release();
        Run(20);
        EXPECT_EQ(ColorAt(50, y), 0x800000u);
    }
}
