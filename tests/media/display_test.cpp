/*
 * Checks which adapters and modes are offered as devices, how opening the screen can fail, and
 * what becomes of the picture and the pointer when the program loses the foreground and regains
 * it. The first two tests build their own adapters and machines. DisplayTest instead puts a red
 * window under a green pointer, so that ColorAt at one point tells which of the two is on top.
 */
#include "core/base/run_reset.h"
#include "media/pixels/surface.h"
#include "support/rects.h"
#include "support/ui_test.h"
#include "ui/direct_ui.h"

using plat::Adapter;
using plat::HeadlessMachine;

TEST(DisplayDevices, OnlyWhatTheGameCanRenderInIsListed)
{
    const std::vector<plat::Mode> modes { { 640, 480, 16 }, { 640, 480, 8 }, { 640, 480, 32 }, { 640, 480, 16 } };
    const DisplayDeviceTable table = display::ListDevices({
        { "flat", "No 3D", false, 0, 1, modes },
        { std::string(40, 'd'), std::string(80, 'D'), true, 0x400, 8 << 20, modes },
        { "both", "Both", false, 0x500, 4 << 20, modes },
    });
    ASSERT_EQ(table.size(), 2u);
    EXPECT_EQ(table[0].driver.size(), 31u);
    EXPECT_EQ(table[0].description.size(), 63u);
    // Counts the listed devices, so the adapter without 3D before it takes no number.
    EXPECT_EQ(table[0].index, 0u);
    EXPECT_TRUE(table[0].trilinear);
    EXPECT_EQ(table[0].memory, 8u << 20);
    EXPECT_EQ(table[0].modes.size(), 1u);
    EXPECT_EQ(table[1].index, 1u);
    EXPECT_EQ(table[1].modes.size(), 2u);

    Adapter adapter { "many", "Many", false, 0x400, 1, {} };
    // Makes forty modes, of which 31 are kept, and nine adapters, of which 8 are kept.
    for (u32 width = 320; width < 360; ++width)
        adapter.modes.push_back({ width, 240, 16 });
    const DisplayDeviceTable full = display::ListDevices(std::vector<Adapter>(9, adapter));
    EXPECT_EQ(full.size(), 8u);
    EXPECT_EQ(full[0].modes.size(), 31u);
}

TEST(DirectUi, SaysWhyThereIsNoScreen)
{
    const struct
    {
        plat::HeadlessDisplay::Options display;
        i32 result;
    } k_Cases[] = {
        { {}, result::k_Ok },
        { { .level = 0 }, ozu_DirectUI::k_NoDisplay },
        { { .level = 0x500 }, ozu_DirectUI::k_DisplayTooOld },
        { { .adapters = {} }, ozu_DirectUI::k_NoAdapter },
        { { .refuses = true }, ozu_DirectUI::k_ModeRefused },
    };
    for (const auto& c : k_Cases) {
        // Each case begins with a new machine and a new heap. At the end the object goes first,
        // then the heap, then the machine.
        plat::Install(std::make_unique<HeadlessMachine>(HeadlessMachine::Options { .display = c.display }));
        RunReset::RunAll();
        CreateShellHeap();
        const plat::WindowId window = plat::Current().GetWindows().Open("test", 640, 480);
        i32 result;
        // delete accepts null, so the line holds whether or not a refused screen leaves an object
        // behind.
        delete Make<ozu_DirectUI>(&result, window, 640u, 480u, 16u, nullptr, true);
        EXPECT_EQ(result, c.result);
        DestroyShellHeap();
        plat::Install(nullptr);
    }
}

namespace {

// A window of one colour below a pointer of another.
class DisplayTest : public UiTest
{
protected:
    DisplayTest()
        : m_window(OpenWindow({ 0, 0, 640, 480 }))
    {
        const RECT all { 0, 0, 640, 480 };
        m_ui.GetBlitter()->Fill(m_window.GetColourSurface(), &all, 0x0000FF, 0);
        WritePicture("arrow.tga", 8, 8, 0xFF00FF00);
        m_mouse->SetCursorImage(0, "arrow.tga");
        m_player.MoveTo({ 100, 100 });
        Run(20);
    }

    ozu_Window& m_window;
};

// Fill takes red in the lowest byte, while ColorAt gives it in the highest. A 16-bit pixel keeps
// five bits of it, so 255 becomes 31 and is read back as 31 * 8 = 0xF8.
constexpr u32 k_Red = 0xF80000;

} // namespace

TEST_F(DisplayTest, FullScreenGoesWithTheForegroundAndComesBack)
{
    m_ui.SetFullScreen(true);
    ASSERT_EQ(ColorAt(50, 50), k_Red);
    const u32 pointer = ColorAt(102, 102);
    EXPECT_NE(pointer, k_Red);

    // The second round shows that coming back leaves a state that can be lost again; for that the
    // pointer returns to 100, 100 at the end.
    for (int round = 0; round < 2; ++round) {
        m_player.SwitchAway();
        m_ui.Deactivate();
        EXPECT_EQ(m_ui.GetScreenSurface(), nullptr);
        EXPECT_EQ(m_ui.GetDepth(), 16u) << "pictures are loaded meanwhile";
        EXPECT_TRUE(m_machine.GetWindows().IsPointerShown());
        EXPECT_TRUE(m_machine.GetWindows().IsMinimised(GetWindow()));
        RunFrame(); // ends with the message of the switch
        const u32 before = plat::NowMs();
        RunFrame();
        EXPECT_EQ(plat::NowMs() - before, 1000u) << "nothing to do";

        m_player.SwitchBack();
        m_ui.Activate();
        EXPECT_FALSE(m_machine.GetWindows().IsPointerShown());
        Run(20);
        EXPECT_EQ(ColorAt(50, 50), k_Red);
        EXPECT_EQ(ColorAt(102, 102), pointer);
        m_player.MoveTo({ 300, 300 });
        Run(20);
        EXPECT_EQ(ColorAt(102, 102), k_Red);
        EXPECT_EQ(ColorAt(302, 302), pointer);
        m_player.MoveTo({ 100, 100 });
        Run(20);
    }
}

TEST_F(DisplayTest, AWindowKeepsItsPictureAndHidesOnlyThePointer)
{
    m_player.SwitchAway();
    m_ui.Deactivate();
    Run(20);
    EXPECT_EQ(ColorAt(102, 102), k_Red) << "the system shows its own";
    EXPECT_FALSE(m_machine.GetWindows().IsMinimised(GetWindow()));
    m_player.SwitchBack();
    m_ui.Activate();
    Run(20);
    EXPECT_NE(ColorAt(102, 102), k_Red);
}
