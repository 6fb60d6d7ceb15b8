// The ways into the multiplayer front end and out of it: from the main menu, from a launch file, by way of the gear
// editor, and through the Escape menu from everywhere.
#include "multiplayer/gear_lab.h"
#include "multiplayer/launch_create_window.h"
#include "multiplayer/lobby_window.h"
#include "multiplayer/net_shell.h"
#include "multiplayer/net_shell_test.h"
#include "net/game_setup.h"
#include "net/net_func.h"
#include "net/player_profile.h"
#include "shell/multiplayer.h"
#include "shell/navigation.h"
#include "shell/screens/actions.h"
#include "shell/screens/missions.h"
#include "shell/shell_app.h"
#include "support/server_test.h"
#include "ui/ui.h"

class NetEntryTest : public NetShellTest
{
protected:
    // The page that the player sees, as a layout name; empty: none of the network's.
    static const char* GetPage()
    {
        // Takes the first of these windows that is on screen. A page that is open but covered does
        // not count.
        for (const char* page : { "connectionselectwindow", "serverselectwindow", "playerselectwindow", "lobbywindow",
                 "lobbychangewindow", "gameselectwindow", "launchcreatewindow" }) {
            const std::string name[] = { page };
            if (IsOnScreen(FindTarget(name)))
                return page;
        }
        return "";
    }

    void GoToGearEditor()
    {
        // The editor opens only with a machine chosen. With an index of -1 the page would stay.
        g_NetLocalProfile.SetGearIndex(0);
        LeaveNetShell(NetExit::GearEditor);
        Run(100);
        EXPECT_STREQ(GetPage(), "");
        EXPECT_TRUE(IsOpen(window_id::k_GearHardpoints));
    }

    void WriteLaunchFile(const std::string& player)
    {
        WriteGameFile(player + ".veln517", "server 127.0.0.1\nsession Duel\nplayer " + player + "\n");
    }
    // Makes another player who joins by a launch file of his own, beside the program under test.
    // Destroying the result takes him out of the game, and the tests use that to pass on the role
    // of host.
    std::unique_ptr<Program> FollowLaunchFile(const std::string& player)
    {
        WriteLaunchFile(player);
        return Program::FromLaunchFile((player + ".veln517").c_str());
    }
};

// ---- from the main menu and back ------------------------------------------------------------------------------------

TEST_F(NetEntryTest, EveryPageLeadsToTheMainMenuAndIsThereAgain)
{
    constexpr NetLayer k_Pages[] = { NetLayer::Connection, NetLayer::Server, NetLayer::PlayerSelect, NetLayer::Lobby,
        NetLayer::LobbyChange, NetLayer::GameSelect, NetLayer::Launch };
    for (const NetLayer page : k_Pages) {
        SCOPED_TRACE(static_cast<u32>(page));
        // Each round ends in the main menu with the network idle, so the lobby has to be entered
        // anew before the next page is laid over it.
        EnterLobby("Ana");
        PushLayer(page);
        Run(100);
        const std::string name = GetPage();
        EXPECT_NE(name, "");
        Play(R"(
            key Escape
            expect shown escape
            click escape.bkgnd.sound
            click escape_sound_window.bkgnd.cancel
            click escape.bkgnd.graphics
            click escape_graphics_window.bkgnd.cancel
            click escape.bkgnd.control_config
            key Escape
            expect hidden escape
        )");
        EXPECT_EQ(GetPage(), name) << "as before";
        // Opening the Escape menu and its windows must not end the session. Only the way to the
        // main menu does, as the end of the round checks.
        EXPECT_EQ(g_NetState, net_state::k_InSession);
        Play(R"(
            key Escape
            click escape.bkgnd.splash
            expect shown splash_multi_player
            expect hidden escape
        )");
        EXPECT_STREQ(GetPage(), "");
        EXPECT_EQ(g_NetState, net_state::k_Idle);
    }
}

TEST_F(NetEntryTest, TheProgramEndsFromEveryPage)
{
    Peer& ben = Invite("Ben");
    ben.EnterLobby();
    for (const bool isInEditor : { false, true }) {
        EnterLobby("Ana");
        ASSERT_TRUE(Await([&] { return ben.CountPlayers() == 2; }));
        // In the second round the network's pages are out of sight, but the session goes on, so
        // closing the program from the editor has to leave the lobby as well.
        if (isInEditor)
            GoToGearEditor();
        Play("close");
        EXPECT_TRUE(Await([&] { return ben.CountPlayers() == 1; })) << "she has left the lobby";
    }
}

TEST_F(NetEntryTest, WithoutAPageThereIsNoMultiplayer)
{
    for (const char* file : { "NETDOOR.LDL", "NETLOBBY.LDL", "NETGAME.LDL" }) {
        SCOPED_TRACE(file);
        // The loose file is found before the archive, so the page has no layout. The click must
        // then leave the main menu usable and neither the network shell nor its functions behind.
        WriteGameFile(file, "$\n"); // in place of the one in the archive
        Play(R"(
            click splash_multi_player.enter
            expect shown splash_multi_player
            click splash_options.escape
            expect shown escape
            key Escape
        )");
        EXPECT_EQ(g_pNetShell, nullptr);
        EXPECT_EQ(g_pNETFunc, nullptr);
        // The program is ended and the file removed so that the next round lacks one file only.
        // After the loop nothing is missing and the network opens.
        Play("close");
        plat::Current().GetFiles().Remove(file);
    }
    OpenNetwork();
    EXPECT_STREQ(GetPage(), "connectionselectwindow");
}

// ---- the gear editor ------------------------------------------------------------------------------------------------

TEST_F(NetEntryTest, TheGearEditorChangesTheMachineInTheGame)
{
    EnterLobby("Ana");
    // The first round starts from the lobby. The game created at its end leads to the launch page,
    // from which the second round starts.
    for (const char* page : { "lobbywindow", "launchcreatewindow" }) {
        GoToGearEditor();
        Play("click back.back");
        EXPECT_STREQ(GetPage(), page);

        // The first visit was left by the back button and changed nothing. This one types a letter
        // and accepts, and the new variant name has to reach the network profile.
        GoToGearEditor();
        Play(R"(
            click gear_title_variant.input
            type "x"
            shot net_gear_editor.png
            click low_accept_gear.btn
            shot net_after_gear_editor.png
        )");
        EXPECT_STREQ(GetPage(), page);
        EXPECT_EQ(g_NetLocalProfile.GetVariantName().back(), 'x');
        CreateGame(MakeSetup("Dawn"));
    }
}

TEST_F(NetEntryTest, TheMainMenuIsReachedFromWithinTheEditor)
{
    EnterLobby("Ana");
    GoToGearEditor();
    // Goes one screen deeper than the editor's first, then to the main menu, which must hide the
    // editor's own controls and end the session.
    Play(R"(
        click gear_hardpoints.entry1
        click low_modify_item.btn
        key Escape
        click escape.bkgnd.splash
        expect shown splash_multi_player
        expect hidden back
        expect hidden gear_title_variant
    )");
    EXPECT_EQ(g_NetState, net_state::k_Idle);
    EnterLobby("Ana");
    EXPECT_STREQ(GetPage(), "lobbywindow");
}

TEST_F(NetEntryTest, APageThatCannotWaitEndsTheEditor)
{
    // The later entries stand one screen deeper in the editor, and in the Escape menu with its
    // sound window open. The page that arrives has to close whatever lies above it.
    const char* const k_Places[]
        = { "", "click gear_hardpoints.entry1\n click low_modify_item.btn", "key Escape\n click escape.bkgnd.sound" };
    for (const char* place : k_Places) {
        SCOPED_TRACE(place);
        EnterLobby("Ana");
        GoToGearEditor();
        Play(place);
        // Asks for a network page while the editor is open, which ends the editor instead of
        // waiting for the player to come back.
        PushLayer(NetLayer::Connection);
        Play(R"(
            expect hidden escape
            expect hidden gear_title_variant
            expect hidden back
        )");
        EXPECT_STREQ(GetPage(), "connectionselectwindow");
        Open(Action_MainMenu);
    }
}

TEST_F(NetEntryTest, WithoutAMachineThePageStays)
{
    EnterLobby("Ana");
    // No machine is chosen, so there is nothing to edit, and the request is dropped with the lobby
    // still on screen.
    g_NetLocalProfile.SetGearIndex(-1);
    LeaveNetShell(NetExit::GearEditor);
    Run(100);
    EXPECT_STREQ(GetPage(), "lobbywindow");
}

// ---- launch files ---------------------------------------------------------------------------------------------------

TEST_F(NetEntryTest, ALaunchFileLeadsIntoItsGameAndTheGameBackToTheLobby)
{
    WriteLaunchFile("Ana");
    // The file name stands in quotes with another argument behind it, and only the name may be
    // taken.
    m_commandLine = "\"Ana.veln517\" -x";
    GetApp();
    ASSERT_TRUE(Await([] { return g_NetState == net_state::k_InSession; }));
    EXPECT_STREQ(GetPage(), "launchcreatewindow");
    // Nobody else is in the session, so she is its host and comes straight to the launch page.
    EXPECT_TRUE(g_pNETFunc->IsHost());

    g_GameSetup = MakeSetup("Duel");
    LeaveNetShell(NetExit::Game);
    Run(100);
    EXPECT_NE(m_record.launch.netAPI, 0u);
    // Starts the shell again as after a game. For a game from a launch file there is no lobby to
    // return to, so the program ends.
    GetApp();
    Run(40);
    EXPECT_EQ(g_pShellApp, nullptr) << "the lobby is another program";
}

TEST_F(NetEntryTest, WhoStaysInTheGameOfALaunchFileSaysWhatIsPlayed)
{
    // He joins first and is therefore the host. She has to wait in the dialog, as he never says
    // what is played.
    auto ben = FollowLaunchFile("Ben"); // he settles nothing
    WriteLaunchFile("Ana");
    m_commandLine = "Ana.veln517";
    GetApp();
    ASSERT_TRUE(Await([] { return g_NetState == net_state::k_InSession; }));
    Play("expect shown entergamedialogboxwindow");
    // His leaving makes her the host. The waiting dialog must close and the window for choosing
    // the game take its place.
    ben.reset();
    ASSERT_TRUE(Await([] { return g_pNETFunc->IsHost(); }));
    Play(R"(
        expect hidden entergamedialogboxwindow
        click gameeditwindow.typedropdown row 2
        click gameeditwindow.okbutton
        expect hidden gameeditwindow
    )");
    EXPECT_TRUE(g_pNETFunc->IsNewGame());
}

TEST_F(NetEntryTest, WhoStaysInTheGameOfALaunchFileTellsNewcomersItsRules)
{
    auto ben = FollowLaunchFile("Ben");
    WriteLaunchFile("Ana");
    m_commandLine = "Ana.veln517";
    GetApp();
    ASSERT_TRUE(Await([] { return g_NetState == net_state::k_InSession; }));
    nf_GameSetup setup = MakeSetup("Duel");
    // The block and the packed rules are both taken from the setup below, so it is written before
    // they are posted.
    setup.Write();
    NETFunc::Post(NetMessage(net_message::k_Description, setup.GetBlock()));
    NETFunc::Post(NetMessage(net_message::k_Rules, setup.GetPacked()));
    // The rules came from the host who leaves here. She must have kept them to pass them on to the
    // player who joins next.
    ben.reset();
    ASSERT_TRUE(Await([] { return g_pNETFunc->IsHost(); }));

    const auto cleo = FollowLaunchFile("Cleo");
    // The newcomer's program takes over the session that is already running, in place of one it
    // would have to look for.
    cleo->session = veln::ToFields(g_pNETFunc->GetCurrentSession().GetBlock());
    cleo->WatchPlayers();
    const auto hears = [&](std::string_view news) {
        // Asks again until the news turns up, receiving first each time, because the answer may
        // take several rounds.
        return Await([&] {
            cleo->Receive();
            return cleo->TakeNews().find(news) != std::string::npos;
        });
    };
    ASSERT_TRUE(hears("+Cleo*"));
    // This refers into the list of players, so it is used up before the next Receive can change
    // the list.
    const veln::PlayerFields& player = cleo->players.back();
    cleo->id = player.id;
    // Two bytes of message kind, then the player's fields as they lie in memory. The length is
    // given because the fields may contain zeros.
    cleo->Send(0, "\x6E\x0D" + std::string(reinterpret_cast<const char*>(&player), sizeof player)); // an introduction
    EXPECT_TRUE(hears("066e"));
}

TEST_F(NetEntryTest, AGuestFromALaunchFilePlaysInTheTeamOfTheHostsChoice)
{
    const auto ben = FollowLaunchFile("Ben");
    WriteLaunchFile("Ana");
    m_commandLine = "Ana.veln517";
    GetApp();
    const u8 team = 1;
    // The choice arrives while she is still joining. It has to be kept until she is inside, and
    // the setup that follows must not put her back into another team.
    NETFunc::Post(NetMessage(net_message::k_NewTeam, { &team, 1 })); // before she is inside
    ASSERT_TRUE(Await([] { return g_NetState == net_state::k_InSession; }));
    Run(100);
    nf_GameSetup setup = MakeSetup("Duel", 3);
    setup.Write();
    NETFunc::Post(NetMessage(net_message::k_Description, setup.GetBlock()));
    NETFunc::Post(NetMessage(net_message::k_Rules, setup.GetPacked()));
    Run(100);
    EXPECT_EQ(g_NetLocalProfile.GetTeam(), 1);
}

TEST_F(NetEntryTest, WhoLeavesTheGameOfALaunchFilePlaysOnAsUsual)
{
    WriteLaunchFile("Ana");
    m_commandLine = "Ana.veln517";
    GetApp();
    EXPECT_STREQ(GetPage(), "launchcreatewindow");
    // Leaves the game from the launch file. The visits to other screens make sure that nothing
    // leads back to it later.
    Open(Action_MainMenu);
    Open(Action_splash_training);
    Open(Action_MainMenu);
    Play("expect shown splash_multi_player");
    EXPECT_STREQ(GetPage(), "");
    Connect();
    // With this still set, the session would count as one from a launch file. Here the usual pages
    // have to follow, down to making a new player.
    EXPECT_FALSE(g_ExternalSession);
    Play(R"(
        until shown playerselectwindow 5000
        click playerselectwindow.newbutton
        type "Cleo"
        click playereditwindow.okbutton
        expect hidden playereditwindow
    )");
    Open(Action_MainMenu);

    // The single player side must work as before too, from launching a training mission to the
    // screen after it.
    Open(Action_splash_training);
    Play(R"(
        click low_launch_training.btn
        expect launch training
        expect shown dbrf_title
    )");
}

TEST_F(NetEntryTest, ALaunchFileThatLeadsNowhereEndsTheProgram)
{
    // There is no such file, so the program has no game to join and ends by itself instead of
    // showing the main menu.
    m_commandLine = "missing.veln517";
    GetApp();
    Run(100);
    EXPECT_EQ(g_pShellApp, nullptr);
}
