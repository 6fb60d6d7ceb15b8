// Pages as a player uses them, in a copy of the sample game. A test opens a page by its function or walks there, plays
// lines of a script (play/script_player.h) and looks at what came of them: on the screen, in the shell's data, in the
// files, in the launch record.
//
//     TEST_F(PageTest, CreditsRunAgainOnASecondVisit)
//     {
//         Open(Action_splash_credit);
//         Play(R"(
//             click credit_back.btn
//             click splash_credit.btn
//             shot credits.png
//         )");
//         EXPECT_TRUE(GetApp().GetWindows().GetControl<CreditBox>(control_id::k_CreditBox_Cb)->IsRunning());
//     }
//
// Pictures stay in the build folder, in pages/.
#pragma once

#include "kx3shell.h"
#include "play/script_player.h"
#include "support/machine_test.h"

class ShellApp;

class PageTest : public MachineTest
{
protected:
    PageTest();
    ~PageTest() override;

    // The shell starts when it is first needed, on the main menu, and stays open after the last line. Once it has ended
    // or launched a game, the next call starts it again; then it is as after that game.
    void Open(void (*page)(ShellApp& app));
    void Play(std::string_view script);
    void Run(plat::u32 ms) override;
    ShellApp& GetApp();

    LaunchRecord m_record {};
    std::string m_commandLine; // of the next start

private:
    void StartShell();
    void EndShell();
    void RunFrame();

    std::unique_ptr<ShellApp> m_app;
    ScriptPlayer m_script;
};
