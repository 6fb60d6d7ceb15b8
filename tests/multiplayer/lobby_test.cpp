/*
 * Plays scripts on the lobby page and checks them against other players, who are peers on the same
 * server. Most tests start from MeetBen, which puts Ana on the page and Ben in the same lobby.
 * From there Play acts and looks on the page, while Await lets frames pass and steps the peers
 * until something has reached them or the session. What a peer says or does therefore needs an
 * Await before it can be relied on. The later tests break the connection, or cancel, at chosen
 * moments, and look at where the player ends up.
 */
#include "multiplayer/lobby_window.h"

#include "controls/button.h"
#include "multiplayer/net_shell.h"
#include "multiplayer/net_shell_test.h"
#include "net/game_setup.h"
#include "net/net_func.h"
#include "net/player_profile.h"
#include "play/on_screen.h"
#include "shell/navigation.h"
#include "shell/shell_app.h"

namespace {

using Lines = std::vector<std::string>;

class LobbyTest : public NetShellTest
{
protected:
    // Ben goes in first, so Ana's list is complete once it has two rows. Without that wait a
    // script could look for Ben's row before it is there.
    void MeetBen()
    {
        m_ben = &Invite("Ben");
        m_ben->EnterLobby();
        EnterLobby("Ana");
        ASSERT_TRUE(Await([&] { return CountRows(FindTarget(Name("lobbywindow.playerslistbox"))) == 2; }));
    }

    bool AwaitPage(NetLayer layer)
    {
        return Await([&] { return g_pNetShell->IsOn(layer); });
    }
    bool AwaitLine(const std::string& line) // in the chat
    {
        // The first entry names the list, the second the row in it. A single entry, as Name gives,
        // means the control itself.
        const std::string target[] = { "lobbywindow.chatbox", line };
        return Await([&] { return FindTarget(target) != nullptr; });
    }

    // At once: no frame passes meanwhile.
    void Press(const char* button)
    {
        // Calls the control's Notify directly instead of playing a click, so the session state
        // found by the caller is the state in which the button acts. The name has to belong to an
        // existing control, since the result is used unchecked.
        static_cast<ozu_Control*>(FindTarget(Name(button)))->Notify(ozu_Button::k_Clicked, 0);
    }

    static std::span<const std::string> Name(std::string name)
    {
        // The span points at this one string, so it holds only until the next call of Name. Use it
        // at once and never keep two.
        static std::string last;
        last = std::move(name);
        return { &last, 1 };
    }

    Peer* m_ben = nullptr;
};

} // namespace

TEST_F(LobbyTest, PlayersMeetAndTalk)
{
    MeetBen();
    Play(R"(
        expect text lobbywindow.currentlobbytextfield "Lobby"
        expect hidden lobbywindow.passwordtextfield
        type "hello"
        key Enter
    )");
    EXPECT_TRUE(Await([&] { return !m_ben->GetLines().empty(); }));
    // A peer notes a line as "Ana: hello", while the page's chat shows a speaker as "[Ben:]". The
    // two forms are not interchangeable in these checks.
    EXPECT_EQ(m_ben->GetLines(), Lines { "Ana: hello" });
    m_ben->Say("good evening");
    EXPECT_TRUE(AwaitLine("[Ben:] good evening"));
    Play("shot lobby.png");
}

TEST_F(LobbyTest, WhoeverLooksAtManyGamesStillKnowsWhoSpeaks)
{
    constexpr int k_Games = 8;
    for (int i = 1; i <= k_Games; ++i)
        Invite(FormatText("Host%d", i)).CreateGame(FormatText("Game%d", i));
    MeetBen();
    Play("until rows lobbywindow.gameslistbox 8 5000");
    // Selecting a game puts its players into the list where the lobby's players stood. Waiting for
    // each host makes sure that all eight games were really looked at before the next click.
    for (int i = 1; i <= k_Games; ++i) {
        Play(FormatText(R"(
            click lobbywindow.gameslistbox "Game%d"
            until shown lobbywindow.playerslistbox "Host%d" 3000
        )",
            i, i));
    }
    // Cara comes only now, after the page has handled the players of eight games, so her name has
    // to be learnt on top of all those.
    Peer& cara = Invite("Cara");
    cara.EnterLobby();
    ASSERT_TRUE(Await([&] { return m_ben->FindPlayer("Cara") != nullptr; }));
    // Ben knowing her does not prove that Ana's page does, so it gets some frames of its own
    // before she speaks.
    Run(300);
    cara.Say("good evening");
    EXPECT_TRUE(AwaitLine("[Cara:] good evening"));
}

TEST_F(LobbyTest, AWhisperIsForOneAlone)
{
    MeetBen();
    Peer& cara = Invite("Cara");
    cara.EnterLobby();
    ASSERT_TRUE(Await([&] { return cara.FindPlayer("Ben") && m_ben->FindPlayer("Cara"); }));
    // The first right click only shows that a click elsewhere closes the menu. The second picks
    // button1, after which "psst" goes to Ben alone. The last line is typed without Enter and
    // stays in the field as a draft meant for him.
    Play(R"(
        until rows lobbywindow.playerslistbox 3 3000
        rightclick lobbywindow.playerslistbox "Ben"
        expect shown playercmddialogboxwindow
        shot lobby_player.png
        click lobbywindow.joinbutton
        expect hidden playercmddialogboxwindow
        rightclick lobbywindow.playerslistbox "Ben"
        click playercmddialogboxwindow.button1
        expect hidden playercmddialogboxwindow
        type "psst"
        key Enter
        type "the password is kettle"
    )");
    EXPECT_TRUE(Await([&] { return m_ben->GetLines() == Lines { "Ana: psst" }; }));

    m_ben->CreateGame("Elsewhere");
    ASSERT_TRUE(Await([&] { return m_ben->IsInGame(); }));
    // Ben's row has gone, yet the draft still stands in the field when Enter comes. It must not go
    // to everybody instead; the next line is an ordinary one again.
    Play(R"(
        until rows lobbywindow.playerslistbox 2 3000
        key Enter
        type "where is Ben?"
        key Enter
    )");
    EXPECT_TRUE(Await([&] { return !cara.GetLines().empty(); }));
    // One line exactly: neither "psst" nor the draft with the password may have come to Cara.
    EXPECT_EQ(cara.GetLines(), Lines { "Ana: where is Ben?" });

    // Again a draft is left unsent, this time for Cara, who stays in the lobby while Ana leaves
    // and returns.
    Play(R"(
        rightclick lobbywindow.playerslistbox "Cara"
        click playercmddialogboxwindow.button1
        type "do not tell"
    )");
    g_pNETFunc->LeaveGame(); // and into a lobby anew, where nobody is whispered to yet
    ShowLobby();
    ASSERT_TRUE(Await([] { return g_NetState == net_state::k_InSession; }));
    Play(R"(
        until hidden joinlobbydialogboxwindow 3000
        key Enter
        type "back again"
        key Enter
    )");
    EXPECT_TRUE(Await([&] { return cara.GetLines().size() > 1; }));
    // Both checks are needed. If the draft had come alone before "back again", there would be two
    // lines but the wrong one last; if both had come, the last would be right but the count three.
    EXPECT_EQ(cara.GetLines().back(), "Ana: back again");
    EXPECT_EQ(cara.GetLines().size(), 2u);
}

TEST_F(LobbyTest, WhoIsMutedIsHeardAgainWhenThePlayerWants)
{
    MeetBen();
    Play(R"(
        rightclick lobbywindow.playerslistbox "Ben"
        click playercmddialogboxwindow.button2
    )");
    m_ben->Say("unheard");
    // Always ends by itself after half a second, so the result is not looked at. Await is used
    // because Run would not step Ben.
    Await([&, start = plat::NowMs()] { return plat::NowMs() - start > 500; });
    // For a muted player the right click brings up another menu, whose button2 lifts the muting.
    Play(R"(
        rightclick lobbywindow.playerslistbox "Ben"
        shot lobby_muted.png
        click muteplayercmddialogboxwindow.button2
    )");
    m_ben->Say("heard");
    EXPECT_TRUE(AwaitLine("[Ben:] heard"));
    // Looked for only after "heard" has arrived, so the earlier line has had its time. It must not
    // turn up later either, once Ben is heard again.
    const std::string unheard[] = { "lobbywindow.chatbox", "[Ben:] unheard" };
    EXPECT_EQ(FindTarget(unheard), nullptr);
}

TEST_F(LobbyTest, TheOwnRowLeadsToTheOwnProfileAndBackIntoTheTalk)
{
    MeetBen();
    // Typing adds to the name in the field: "Ana" and "bel" give "Anabel". Afterwards the keys
    // must go to the chat without a click there, and still do so after a click on Ben's row.
    Play(R"(
        rightclick lobbywindow.playerslistbox "Ana"
        expect disabled playercmddialogboxwindow.button1
        click playercmddialogboxwindow.button0
        expect shown playereditwindow
        type "bel"
        key Enter
        expect hidden playereditwindow
        type "new name"
        key Enter
        click lobbywindow.playerslistbox "Ben"
        type "do you like it?"
        key Enter
    )");
    EXPECT_TRUE(Await([&] { return m_ben->GetLines().size() == 2; }));
    EXPECT_EQ(m_ben->GetLines(), (Lines { "Anabel: new name", "Anabel: do you like it?" }));
}

TEST_F(LobbyTest, AGameIsLookedAtAndJoinedWithItsPassword)
{
    MeetBen();
    Peer& cara = Invite("Cara");
    cara.CreateGame("Dusk");
    m_ben->CreateGame("Dawn", "kettle");
    ASSERT_TRUE(Await([&] { return m_ben->IsInGame() && cara.IsInGame(); }));
    // Dusk is launched before Ana tries to join, which is what makes it refuse her.
    cara.SetGame(MakeSetup("Dusk", 3).GetBlock(), {});
    cara.Launch();
    Run(500);
    // A click on the selected game deselects it, so Dawn is clicked twice after the wrong
    // password: first the lobby's own players return and the password field goes, then the game is
    // chosen anew with an empty field. "Kettle" opens a game made with "kettle", so case does not
    // count, and Enter joins as the button does.
    Play(R"(
        until rows lobbywindow.gameslistbox 2 3000
        expect disabled lobbywindow.joinbutton
        click lobbywindow.gameslistbox "Dusk"
        until shown lobbywindow.playerslistbox "Cara" 3000
        expect hidden lobbywindow.passwordtextfield
        click lobbywindow.joinbutton
        until shown lobbywindow.chatbox "! This game takes nobody in." 1000

        rightclick lobbywindow.gameslistbox "Dawn"       # selects as well
        until shown lobbywindow.playerslistbox "Ben" 3000
        expect text lobbywindow.gamenametextfield "Dawn"
        expect hidden lobbywindow.playersstatictext
        type "teapot"                                    # not into the chat
        shot lobby_game.png
        click lobbywindow.joinbutton
        until shown lobbywindow.chatbox "! The password does not match." 1000
        expect text lobbywindow.passwordtextfield ""
        type "cup"                                       # at once, in the same field
        expect text lobbywindow.passwordtextfield "cup"

        click lobbywindow.gameslistbox "Dawn"
        until shown lobbywindow.playerslistbox "Ana" 3000
        expect shown lobbywindow.playersstatictext
        expect hidden lobbywindow.passwordtextfield

        click lobbywindow.gameslistbox "Dawn"
        expect text lobbywindow.passwordtextfield ""
        type "Kettle"
        key Enter
    )");
    EXPECT_TRUE(g_pNetShell->IsOn(NetLayer::Launch));
    // The page alone shows only Ana's side; Ben finding her proves that she arrived in his game.
    EXPECT_TRUE(Await([&] { return m_ben->FindPlayer("Ana") != nullptr; }));
}

TEST_F(LobbyTest, ADoubleClickJoinsAGame)
{
    MeetBen();
    m_ben->CreateGame("Dawn");
    ASSERT_TRUE(Await([&] { return m_ben->IsInGame(); }));
    Play(R"(
        until rows lobbywindow.gameslistbox 1 3000
        doubleclick lobbywindow.gameslistbox "Dawn"
    )");
    EXPECT_TRUE(g_pNetShell->IsOn(NetLayer::Launch));
    EXPECT_TRUE(Await([&] { return m_ben->FindPlayer("Ana") != nullptr; }));
}

// ---- from one lobby to another --------------------------------------------------------------------------------------

TEST_F(LobbyTest, ThePlayerChangesTheLobbyAndIsMovedToCompanyWhenHeIsAlone)
{
    MeetBen();
    Peer& cara = Invite("Cara");
    cara.CreateLobby("Harbour");
    ASSERT_TRUE(Await([&] { return cara.IsInLobby(); }));
    // What is typed while the joining dialog stands must be lost, not kept for the new lobby. OK
    // stays disabled for the lobby that the player is in.
    Play(R"(
        click lobbywindow.changebutton
        expect text lobbychangewindow.currentlobbytextfield "Lobby"
        until rows lobbychangewindow.lobbieslistbox 2 3000
        click lobbychangewindow.lobbieslistbox "Lobby"
        expect disabled lobbychangewindow.okbutton       # he is there already
        click lobbychangewindow.lobbieslistbox "Harbour"
        shot lobbies.png
        click lobbychangewindow.okbutton
        until shown joinlobbydialogboxwindow 1000
        type "is anybody here?"                          # no
        key Enter
        shot lobby_join.png
        until text lobbywindow.currentlobbytextfield "Harbour" 9000
        expect hidden joinlobbydialogboxwindow
        until shown lobbywindow.playerslistbox "Cara" 1000
        type "hello"
        key Enter
    )");
    // Compares the whole list, so "is anybody here?" reaching Cara would fail here too.
    EXPECT_TRUE(Await([&] { return cara.GetLines() == Lines { "Ana: hello" }; }));

    // The session layer moves him, also while he looks at the lobbies.
    Play("click lobbywindow.changebutton");
    // Cara's leaving makes Ana the only one in Harbour, and she is moved to the lobby where Ben
    // is.
    cara.CreateGame("Dawn");
    ASSERT_TRUE(Await([&] { return cara.IsInGame() && m_ben->FindPlayer("Ana") != nullptr; }));
    Play(R"(
        expect text lobbychangewindow.currentlobbytextfield "Lobby"
        click lobbychangewindow.cancelbutton
        until text lobbywindow.currentlobbytextfield "Lobby" 1000
        until shown lobbywindow.playerslistbox "Ben" 1000
    )");
    m_ben->Say("welcome back");
    EXPECT_TRUE(AwaitLine("[Ben:] welcome back"));
}

// ---- out of the lobby -----------------------------------------------------------------------------------------------

TEST_F(LobbyTest, WhoLeavesStandsBeforeThePlayers)
{
    MeetBen();
    Play(R"(
        click lobbywindow.backbutton
        shot lobby_leave.png
    )");
    EXPECT_TRUE(AwaitPage(NetLayer::PlayerSelect));
}

TEST_F(LobbyTest, WhoCancelsOnTheWayIntoALobbyStaysOutside)
{
    Connect();
    g_NetLocalProfile.SetName("Ana");
    g_pNETFunc->SetLocalPlayer(g_NetLocalProfile);
    // Rounds wait 1990, 2000, 2010 ms and so on, each cancelling 10 ms later in the joining than
    // the one before. The loop ends when a wait is long enough for the session to stand before the
    // cancel.
    for (u32 ms = 1990;; ms += 10) { // the search begins after 2 s; each later step is met once
        ASSERT_EQ(g_pNETFunc->EnterLobby(), 0);
        ShowLobby();
        Run(ms);
        if (g_NetState == net_state::k_InSession)
            break;
        Press("joinlobbydialogboxwindow.button0");
        EXPECT_TRUE(IsOnScreen(FindTarget(Name("leavelobbydialogboxwindow")))) << "it takes a moment";
        ASSERT_TRUE(AwaitPage(NetLayer::PlayerSelect)) << "after " << ms << " ms";
        // A join that was merely hidden, not ended, would show itself in this second by leaving
        // the ready state.
        Run(1000);
        ASSERT_EQ(g_NetState, net_state::k_Ready) << "after " << ms << " ms";
    }
}

// The session layer cannot leave while a session closes.
TEST_F(LobbyTest, WhoLeavesWhileTheLobbyClosesDoesNotComeIntoTheNextOne)
{
    MeetBen();
    for (const char* button : { "lobbywindow.backbutton", "joinlobbydialogboxwindow.button0" }) {
        g_pNETFunc->LeaveGame();
        // Only the session layer is driven here, without Run, so the button is pressed just as the
        // closing begins.
        while (g_NetState != net_state::k_Closing)
            g_pNETFunc->Idle();
        Press(button);
        ASSERT_TRUE(AwaitPage(NetLayer::PlayerSelect)) << button;
        EXPECT_EQ(g_NetState, net_state::k_Ready) << button;
        // Back into a lobby, so that the second button starts from the same state as the first.
        g_pNETFunc->EnterLobby();
        ShowLobby();
        ASSERT_TRUE(Await([] { return g_NetState == net_state::k_InSession; }));
    }
}

// ---- the end of the connection --------------------------------------------------------------------------------------

TEST_F(LobbyTest, WithoutAConnectionThePlayerStandsBeforeTheConnectionsWhereverHeWas)
{
    // Each entry is a script played from the lobby; the empty one stays there. With and without
    // the dialog this makes sixteen rounds.
    const char* const k_Places[] = {
        "",
        "click lobbywindow.backbutton",
        "click lobbywindow.changebutton",
        "rightclick lobbywindow.playerslistbox \"Ana\"",
        "click lobbywindow.gearlabbutton",
        "click lobbywindow.gearlabbutton\n key Escape",
        "click lobbywindow.gearlabbutton\n click low_modify_item.btn",
        "click lobbywindow.gearlabbutton\n click low_modify_item.btn\n key Escape",
    };
    // The fixture's server makes room for one that each round starts and ends itself.
    Play("server stop");
    for (const bool hasDialog : { false, true }) {
        for (const char* place : k_Places) {
            SCOPED_TRACE(place);
            std::optional<LocalServer> server(m_machine);
            EnterLobby("Ana");
            Play(place);
            // Only places inside the gear editor get the extra dialog, so that the loss also meets
            // a window on top of it.
            if (hasDialog && GetApp().GetFlag(app_flag::k_GearEditor))
                OpenShellWindow(GetApp(), window_id::k_DlgDeleteGear);
            server.reset();
            EXPECT_TRUE(AwaitPage(NetLayer::Connection));
            Play("expect shown connectionselectwindow");
            EXPECT_FALSE(GetApp().GetFlag(app_flag::k_GearEditor));
            EXPECT_TRUE(g_OpenWindows.empty());
        }
    }
}
