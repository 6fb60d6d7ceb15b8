/*
 * Starts an application object on the simulated machine, drives it with messages, frames and clock
 * time, and checks what it leaves in the globals and the window system. The order is Startup, then
 * ProcessMessages or RunFrame, then Shutdown. Startup sets g_pApp and g_pUI and Shutdown clears
 * them, so the tests keep one running application at a time. TestApp can make the keyboard fail
 * and keeps the codes that reached the last handler. The closing test has the runner take an
 * application through the same steps.
 */
#include "ui/app.h"

#include "core/base/run_reset.h"
#include "kx3shell.h"
#include "media/input/mouse.h"
#include "support/machine_test.h"
#include "ui/app_runner.h"
#include "ui/ui.h"
#include "ui/window.h"

namespace {

// Its keyboard may be broken, and it remembers the messages that nobody took.
class TestApp : public ozu_App
{
public:
    // Window 0 makes the application open its own window; given an existing one it runs in that,
    // and Shutdown leaves it standing.
    TestApp(plat::WindowId window, bool exclusive)
        : ozu_App(nullptr, window, nullptr, "test", 640, 480, 16, exclusive)
    { }

    ozu_Mouse* GetMouse() { return m_mouse.get(); }

    bool m_keyboardWorks = true;
    std::vector<u32> m_left;

protected:
    // The 63 has to come back unchanged from Startup and from the runner's Start, which tells this
    // failure from others.
    i32 CreateKeyboard() override { return m_keyboardWorks ? ozu_App::CreateKeyboard() : 63; }
    i32 OnMessage(const plat::Message& message) override
    {
        return message.code == k_MsgSystemKeyUp ? input::k_Handled : input::k_Unhandled;
    }
    i32 OnUnhandledMessage(const plat::Message& message) override
    {
        m_left.push_back(message.code);
        return input::k_Unhandled;
    }
};

class AppTest : public MachineTest
{
protected:
    plat::HeadlessWindows& GetWindows() { return m_machine.GetWindows(); }
};

} // namespace

TEST_F(AppTest, StartsInItsOwnWindowAndLeavesNothingBehind)
{
    TestApp app(0, false);
    ASSERT_EQ(app.Startup(), result::k_Ok) << "without a picture for the pointer, and without a stick";
    EXPECT_EQ(g_pApp, &app);
    EXPECT_EQ(g_pUI, app.GetUI());
    EXPECT_TRUE(GetWindows().IsForeground(app.GetWindow()));
    EXPECT_FALSE(GetWindows().IsPointerShown());

    i32 result = result::k_Ok;
    std::unique_ptr<ozu_Window> window(Make<ozu_Window>(&result, 1, 0, 0, 100, 100, 0u, 2u));
    // SetBackgroundColor and ColorAt order the colour bytes oppositely: 0xFF0000 set here reads
    // back as 0x0000FF below.
    app.GetUI()->SetBackgroundColor(0xFF0000);
    app.GetUI()->AddWindow(window.get());
    app.ProcessMessages();
    app.RunFrame();
    EXPECT_EQ(ColorAt(50, 50), 0x000000u);
    EXPECT_EQ(ColorAt(300, 300), 0x0000FFu);
    app.GetUI()->RemoveWindow(1);
    window.reset();

    const plat::WindowId own = app.GetWindow();
    app.Shutdown();
    EXPECT_EQ(g_pUI, nullptr);
    EXPECT_EQ(g_pApp, nullptr);
    EXPECT_FALSE(GetWindows().IsForeground(own));
    EXPECT_TRUE(GetWindows().IsPointerShown());
    EXPECT_EQ(g_nLiveObjects, 0);
}

TEST_F(AppTest, ADeviceThatCannotBeHadEndsTheStart)
{
    TestApp app(0, false);
    app.m_keyboardWorks = false;
    EXPECT_EQ(app.Startup(), 63);
    EXPECT_EQ(app.GetMouse(), nullptr);
    EXPECT_EQ(g_pApp, nullptr);
    // The failed start has already cleared g_pApp; Shutdown must still be possible after it.
    app.Shutdown();
    EXPECT_EQ(g_nLiveObjects, 0);
}

TEST_F(AppTest, ClosingTheHostsWindowEndsTheRunAndLeavesTheWindow)
{
    TestApp app(GetWindow(), false);
    ASSERT_EQ(app.Startup(), result::k_Ok);
    m_player.CloseWindow();
    // The key follows the close, so one ProcessMessages meets both, and m_left shows that the key
    // was dropped.
    m_player.TapKey("Escape");
    app.ProcessMessages();
    EXPECT_TRUE(app.IsQuitting());
    EXPECT_GT(app.GetMouse()->GetSuspendDepth(), 0) << "nobody draws the pointer over the last picture";
    ozu_App::WindowProc({ GetWindow(), k_MsgKeyDown, 27, 0 });
    EXPECT_EQ(app.m_left, std::vector<u32> { k_MsgActivated }) << "what comes later is not for the program";
    app.Shutdown();
    EXPECT_TRUE(GetWindows().IsForeground(GetWindow()));
}

TEST_F(AppTest, MessagesGoToThoseWhoWantThem)
{
    TestApp app(GetWindow(), false);
    ASSERT_EQ(app.Startup(), result::k_Ok);
    // WindowProc is called without an object. The queue is not pumped here, so k_MsgActivated,
    // seen in the test above, stays out of m_left.
    for (const u32 code : { k_MsgSystemKeyUp, k_MsgPaint, k_MsgKeyDown, k_MsgPointerQuery })
        ozu_App::WindowProc({ GetWindow(), code, 0, 0 });
    EXPECT_EQ(app.m_left, std::vector<u32> { k_MsgKeyDown });
    EXPECT_FALSE(GetWindows().IsPointerShown());
}

TEST_F(AppTest, TheConfigurationFileIsTouchedAfterTwoQuietMinutes)
{
    TestApp app(GetWindow(), false);
    ASSERT_EQ(app.Startup(), result::k_Ok);
    app.ProcessMessages();
    const u32 last = g_ConfigProbeTick;
    EXPECT_EQ(last, plat::NowMs());

    Run(120000);
    // The limit is exclusive: at exactly 120000 ms nothing happens, one millisecond later the tick
    // moves.
    app.ProcessMessages();
    EXPECT_EQ(g_ConfigProbeTick, last);
    Run(1);
    app.ProcessMessages();
    EXPECT_EQ(g_ConfigProbeTick, last + 120001);

    Run(100);
    GetWindows().Post({ GetWindow(), k_MsgKeyUp, 0, 0 });
    app.ProcessMessages();
    EXPECT_EQ(g_ConfigProbeTick, last + 120101) << "a message begins the time anew";
}

TEST_F(AppTest, TheForegroundGoesAndComesBack)
{
    for (const bool exclusive : { true, false }) {
        TestApp app(0, exclusive);
        ASSERT_EQ(app.Startup(), result::k_Ok);
        app.ProcessMessages();
        for (int i = 0; i < 2; ++i)
            app.Deactivate(); // the second one changes nothing
        EXPECT_FALSE(app.IsActive());
        // Only an exclusive application is minimised and loses its screen surface; a windowed one
        // keeps both, and RunFrame below must cope with either.
        EXPECT_EQ(GetWindows().IsMinimised(app.GetWindow()), exclusive);
        EXPECT_EQ(app.GetUI()->GetScreenSurface() == nullptr, exclusive);
        EXPECT_TRUE(GetWindows().IsPointerShown());
        app.RunFrame();

        EXPECT_EQ(app.Activate(), result::k_Ok);
        EXPECT_FALSE(GetWindows().IsMinimised(app.GetWindow()));
        EXPECT_NE(app.GetUI()->GetScreenSurface(), nullptr);
        // Two Deactivate calls and one Activate end at depth 0, so suspensions must not pile up.
        EXPECT_EQ(app.GetMouse()->GetSuspendDepth(), 0);
        EXPECT_FALSE(GetWindows().IsPointerShown());
    }
}

// ---- the runner ---------------------------------------------------------------------------------------------------

TEST_F(AppTest, TheRunnerStartsOneApplicationAndRunsItUntilItQuits)
{
    i32 result = result::k_Failed;
    ozu_AppRunner runner(&result, 0, "test", 640, 480, 16, 2, 0, 1);
    ASSERT_EQ(result, result::k_Ok);
    EXPECT_EQ(runner.Run(), result::k_Missing);
    EXPECT_EQ(runner.DestroyApp(), result::k_Missing);
    EXPECT_EQ(runner.Stop(), result::k_Ok);

    EXPECT_EQ(runner.Start(), result::k_Ok);
    const ozu_App* app = runner.GetApp();
    EXPECT_EQ(runner.Start(), result::k_Ok);
    EXPECT_EQ(runner.GetApp(), app);

    const u32 start = plat::NowMs();
    // Run blocks until the application quits, so the close has to be scheduled on the clock
    // beforehand.
    m_machine.GetClock().After(500, [&] { m_player.CloseWindow(); });
    EXPECT_EQ(runner.Run(), result::k_Ok);
    EXPECT_GE(plat::NowMs() - start, 500u);
    runner.Stop();
    EXPECT_EQ(runner.GetApp(), nullptr);

    // What keeps the application from starting is told.
    class BrokenRunner : public ozu_AppRunner
    {
        i32 CreateApp(plat::WindowId, const char*, u32, u32, u32, bool) override
        {
            // CreateApp itself succeeds; the error arises later, when Start starts the application
            // it finds in m_app.
            auto app = std::make_unique<TestApp>(0, false);
            app->m_keyboardWorks = false;
            m_app = std::move(app);
            return result::k_Ok;
        }
    };
    EXPECT_EQ(BrokenRunner().Start(), 63);

    // The runner was stopped above, so its options must work without an application.
    EXPECT_FALSE(runner.HasStringOption(0));
    runner.SetStringOption(0, "play");
    EXPECT_EQ(runner.GetStringOption(0).View(), "play");
}
