// Games that a player can host: the list of them, and the form in which he sets their rules.
#include "core/base/text.h"
#include "multiplayer/flow.h"
#include "multiplayer/game_kinds.h"
#include "multiplayer/game_select_window.h"
#include "multiplayer/lists/net_lists.h"
#include "multiplayer/net_shell.h"
#include "multiplayer/net_shell_test.h"
#include "net/missions.h"
#include "net/net_func.h"
#include "play/on_screen.h"
#include "shell/multiplayer.h"
#include "shell/shell_app.h"
#include "ui/registry.h"

// Drives the pages on which a player keeps, edits and opens his games: scripts click and type,
// then the tests compare the list, the edited setup or what another player heard with what is
// expected. OpenGames brings a test to the list, and GetGame reads a setup back from it. Tests of
// the form alone call ShowRules with a setup of their own, or with g_GameSetup for the game that
// is open, and find the result in that same object. Whatever depends on the server or on a Peer
// takes time, so it is awaited and not checked at once.
class NetGamesTest : public NetShellTest
{
protected:
    // The page of the games, from the lobby. Those with these names are kept on this machine.
    void OpenGames(std::initializer_list<const char*> names = {})
    {
        // The lobby comes first, because GetGames reaches the list through g_pNetShell.
        EnterLobby("Ana");
        for (const char* name : names) {
            nf_GameSetup game = MakeSetup(name);
            GetGames().AddOrUpdate(game);
        }
        // The page is pushed only when the list is filled: over an empty list the form for a new
        // game comes up at once, as the first test expects.
        PushLayer(NetLayer::GameSelect);
        Run(100);
    }
    static GameListBox& GetGames() { return g_pNetShell->GetGameSelectWindow().GetList(); }
    // Places count from zero. The pointer is followed unchecked, so a test must first have put
    // that many games in the list.
    static const nf_GameSetup& GetGame(std::size_t place = 0) { return *GetGames().GetAt(place); }
};

// Takes the name of a control without its window, so "scoretextfield" is looked up as
// "gameeditwindow.scoretextfield".
static bool IsShown(const std::string& control)
{
    return IsOnScreen(ozu_Ldl::GetRegion(("gameeditwindow." + control).c_str()));
}

TEST_F(NetGamesTest, TheFirstVisitLeadsToTheRulesOfANewGameWhichIsThenOpen)
{
    Peer& ben = Invite("Ben");
    ben.EnterLobby();
    OpenGames();
    // Nothing is clicked before the typing, so this also needs the name field to have the focus
    // when the form opens, and Enter to accept the form.
    Play(R"(
        expect shown gameeditwindow
        shot net_rules_new.png
        type "Dawn"
        key Enter
        until hidden gameselectwindow 2000
    )");
    ben.JoinGame("Dawn");
    EXPECT_TRUE(Await([&] { return ben.IsInGame() && ben.FindPlayer("Ana") != nullptr; }));
    EXPECT_EQ(GetGame().GetName(), "Dawn");
}

TEST_F(NetGamesTest, EachKindOfGameHasItsOwnRules)
{
    // The order matters: the character at place i of a kind's shown string stands for the control
    // at place i here. For beacons, "-++-++--" expects the players, kill, stock and score
    // controls, and the other four hidden.
    const char* const k_Rules[] = { "conditionsdropdown", "playersrangerbutton", "killstatictext", "capturestatictext",
        "stockrangerbutton", "scoretextfield", "livesrangerbutton", "friendlyfirerangerbutton" };
    // The rows stand in the order of the game types, since the loop uses the index as the type.
    // The numbers are those the setup must hold after OK.
    const struct
    {
        const char* name;
        const char* shown; // of those above
        i32 players, teams, lives, condition;
    } k_Kinds[] = {
        { "duel", "+-------", 2, 2, 0, k_OneIsDown },
        { "alone", "-++-+---", 6, 0, 0, 0 },
        { "beacons", "-++-++--", 6, 0, 0, 0 },
        { "teams", "-++-+-++", 6, 2, 3, 0 },
        { "flags", "-+-+++-+", 6, 2, 0, 0 },
    };
    OpenGames({ "Dusk" });
    nf_GameSetup game = MakeSetup("Dawn");
    // Numbers that a kind without a use for them must replace: a duel turns 6 players into 2, and
    // each kind but teams turns 3 lives into 0.
    game.SetMaxPlayers(6);
    game.SetLives(3);

    for (std::size_t type = 0; type < std::size(k_Kinds); ++type) {
        const auto& kind = k_Kinds[type];
        SCOPED_TRACE(kind.name);
        // A fresh copy for each kind, because the form writes into the setup it is given.
        // Otherwise the 2 players left by the duel would be carried into the next kind.
        nf_GameSetup edited = game;
        ShowRules(&edited);
        // Rows in a script count from 1 and types from 0, so flags, type 4, is row 5.
        Play(FormatText("click gameeditwindow.typedropdown row %zu\nshot net_rules_%s.png", type + 1, kind.name));
        for (std::size_t i = 0; i < std::size(k_Rules); ++i)
            EXPECT_EQ(IsShown(k_Rules[i]), kind.shown[i] == '+') << k_Rules[i];
        // The controls had to be looked at while the form was open; the setup is read only after
        // OK has closed it.
        Play("click gameeditwindow.okbutton\nexpect hidden gameeditwindow");
        EXPECT_EQ(edited.GetGameType(), type);
        EXPECT_EQ(edited.GetMaxPlayers(), kind.players);
        EXPECT_EQ(edited.GetTeamCount(), kind.teams);
        EXPECT_EQ(edited.GetLives(), kind.lives);
        EXPECT_EQ(edited.GetVictoryCondition(), kind.condition);
    }
}

TEST_F(NetGamesTest, WhatThePlayerSetsIsWritten)
{
    OpenGames({ "Dusk" });
    // The first typing goes behind the name that is there, which makes "Dusk again". The limits
    // grow by a step with each click: one click on the time gives 5, two on the kills give 2.
    Play(R"(
        click gameselectwindow.editbutton
        type " again"
        click gameeditwindow.typedropdown "Flags"
        click gameeditwindow.mapdropdown row 2
        click gameeditwindow.passwordtextfield
        type "moss"
        click gameeditwindow.timerangerbutton
        click gameeditwindow.killrangerbutton
        click gameeditwindow.killrangerbutton
        click gameeditwindow.stockrangerbutton
        click gameeditwindow.scoretextfield
        key Backspace
        type "25"
        click gameeditwindow.friendlyfirerangerbutton
        click gameeditwindow.weaponslistbox "Power"
        click gameeditwindow.weaponslistbox "Missiles"
        shot net_rules.png
        click gameeditwindow.okbutton
        expect shown gameselectwindow.gamenamelistbox "Dusk again"
        expect shown gameselectwindow.gamenamelistbox "Flags"
    )");
    const nf_GameSetup& game = GetGame();
    EXPECT_EQ(game.GetGameType(), 4);
    // GetNetMission counts from 0, so row 2 of the list is its mission 1. The 4 is the game type
    // chosen just before.
    EXPECT_EQ(game.GetMissionCRC(), GetNetMission(1, 4)->crc);
    EXPECT_EQ(game.GetPassword(), "moss");
    EXPECT_EQ(game.GetTimeLimit(), 5);
    EXPECT_EQ(game.GetKillLimit(), 2);
    EXPECT_TRUE(game.GetStockVehiclesOnly());
    EXPECT_EQ(game.GetScoreLimit(), 25);
    EXPECT_TRUE(game.GetFriendlyFire());
    // One string for all six kinds shows the whole pattern when the test fails. The two rows
    // clicked in the script are the two that turn to '-', at places 2 and 5.
    std::string valid;
    for (i32 kind = 0; kind < 6; ++kind)
        valid += game.GetValidWeapon(kind) ? '+' : '-';
    EXPECT_EQ(valid, "++-++-");
}

TEST_F(NetGamesTest, RulesThatCannotBePlayedAreRefusedWithAWord)
{
    OpenGames({ "Dusk" });
    nf_GameSetup nameless = MakeSetup(""), harmless = MakeSetup("Dawn"), placeless = MakeSetup("Dawn");
    harmless.SetMaxPlayerThreat(0);
    // A refusal leaves the form open with the reason in its chat box, so the script cancels it
    // before the next setup is shown. The word is put between quotes in the script and must not
    // contain any itself.
    const auto expectRefusal = [this](nf_GameSetup& game, const std::string& word) {
        ShowRules(&game);
        Play("click gameeditwindow.okbutton\nuntil shown gameeditwindow.chatbox \"" + word
            + "\" 1000\nexpect shown gameeditwindow\nclick gameeditwindow.cancelbutton");
    };
    expectRefusal(nameless, "! The game needs a name.");
    expectRefusal(harmless, "! How strong may a machine be? Write a number.");
    // The missions are emptied only now, so that the first two refusals have one cause each. Until
    // this line nothing is wrong with placeless.
    FreeNetMissions();
    expectRefusal(placeless, "! This computer does not have that ground.");
}

TEST_F(NetGamesTest, GamesAreChangedAndDeletedAndStayForTheNextTime)
{
    OpenGames({ "Dawn", "Noon", "Dusk" });
    // Cancel drops the typed name but not the chosen kind: the row still says "Noon", and now
    // "Flags" too.
    Play(R"(
        shot net_games.png
        click gameselectwindow.gamenamelistbox "Noon"
        click gameselectwindow.editbutton
        type " sharp"
        click gameeditwindow.typedropdown row 5
        click gameeditwindow.cancelbutton
        expect shown gameselectwindow.gamenamelistbox "Noon"
        expect shown gameselectwindow.gamenamelistbox "Flags"
    )");
    EXPECT_EQ(GetGame(1).GetTeamCount(), 2) << "its kind is kept, with what belongs to it";
    // In the question about deleting, button1 leaves all three games and button0 removes the
    // selected one.
    Play(R"(
        click gameselectwindow.deletebutton
        shot net_games_delete.png
        click delgamemsgdialogboxwindow.button1
        expect rows gameselectwindow.gamenamelistbox 3
        click gameselectwindow.deletebutton
        click delgamemsgdialogboxwindow.button0
        expect rows gameselectwindow.gamenamelistbox 2
        expect enabled gameselectwindow.okbutton
        close
        again
    )");
    // No names this time: the two games must have been kept since the last run, or the form for a
    // new game would be shown.
    OpenGames();
    // With the last game deleted there is nothing to open, edit or delete, so those three buttons
    // are disabled while cancel still leads back to the lobby.
    Play(R"(
        expect hidden gameeditwindow
        expect rows gameselectwindow.gamenamelistbox 2
        click gameselectwindow.deletebutton
        click delgamemsgdialogboxwindow.button0
        click gameselectwindow.deletebutton
        click delgamemsgdialogboxwindow.button0
        expect disabled gameselectwindow.okbutton
        expect disabled gameselectwindow.editbutton
        expect disabled gameselectwindow.deletebutton
        click gameselectwindow.cancelbutton
        expect shown lobbywindow
    )");
}

TEST_F(NetGamesTest, ADoubleClickOpensThatGame)
{
    // The second of two games is clicked, so that a page which just opened the first would be
    // noticed.
    OpenGames({ "Dawn", "Dusk" });
    Play("doubleclick gameselectwindow.gamenamelistbox \"Dusk\"");
    // A lobby is a session as well, so k_InSession could hold before the click; g_InGameSession
    // tells the game from the lobby.
    EXPECT_TRUE(Await([] { return g_InGameSession && g_NetState == net_state::k_InSession; }));
    EXPECT_EQ(g_pNETFunc->GetCurrentSession().GetName(), "Dusk");
    EXPECT_EQ(g_NetLocalProfile.GetMaxThreat(), 1000);
}

TEST_F(NetGamesTest, TheHostChangesWhatTheOthersPlay)
{
    Peer& ben = Invite("Ben");
    ben.EnterLobby();
    OpenGames({ "Dusk" });
    Play("click gameselectwindow.okbutton");
    ben.JoinGame("Dusk");
    // Ben must have heard the rules once before they change, so that what he hears later is the
    // change and not the first set he gets on joining.
    ASSERT_TRUE(Await([&] { return ben.FindPlayer("Ana") != nullptr && !ben.GetRules().empty(); }));

    // This is the setup of the open game, not one picked from the list. Others have joined it, so
    // its name, kind, players and vehicles are fixed, but the kill limit can still move, by one
    // click from 0 to 1.
    ShowRules(&g_GameSetup);
    Play(R"(
        expect disabled gameeditwindow.gamenametextfield
        expect disabled gameeditwindow.typedropdown
        expect disabled gameeditwindow.playersrangerbutton
        expect disabled gameeditwindow.stockrangerbutton
        click gameeditwindow.killrangerbutton
        click gameeditwindow.okbutton
        expect hidden gameeditwindow
    )");
    // Ben holds the rules as packed bytes. Loading them into a fresh setup shows what really
    // travelled, and not what Ana's own object says.
    const auto getKillLimit = [](std::span<const u8> rules) {
        nf_GameSetup heard;
        heard.Load(rules);
        return heard.GetKillLimit();
    };
    EXPECT_TRUE(Await([&] { return getKillLimit(ben.GetRules()) == 1; }));
    EXPECT_EQ(GetGame().GetKillLimit(), 1) << "the next time he hosts it";
}

TEST_F(NetGamesTest, TheHostOfALobbyCanChangeHisGamesThere)
{
    OpenGames({ "Dusk" });
    g_NetIsHost = true; // the one before has left
    // The host is in a lobby here, and the edited game is just one on his list. OK must change the
    // list without making those rules the rules of the session.
    Play(R"(
        click gameselectwindow.editbutton
        click gameeditwindow.killrangerbutton
        click gameeditwindow.okbutton
    )");
    EXPECT_EQ(GetGame().GetKillLimit(), 1);
    EXPECT_FALSE(g_InGameSession) << "the lobby has become a game for everybody";
}

TEST_F(NetGamesTest, AGuestLooksAtTheRules)
{
    constexpr u8 k_Unheard = 9; // of a kind, and on ground, that only his machine knows
    Peer& ben = Invite("Ben");
    ben.CreateGame("Dusk", "", k_Unheard);
    EnterLobby("Ana");
    JoinGame("Dusk");
    ShowRules(&g_GameSetup);
    // There is no ground here for type 9, so that list is empty, yet the form must open. The click
    // on the disabled time button must do nothing: had it worked, the limit would be 5 and not 0.
    Play(R"(
        shot net_rules_guest.png
        expect disabled gameeditwindow.gamenametextfield
        expect disabled gameeditwindow.timerangerbutton
        expect disabled gameeditwindow.weaponslistbox
        expect rows gameeditwindow.mapdropdown 0
        click gameeditwindow.timerangerbutton
        click gameeditwindow.okbutton
        expect hidden gameeditwindow
    )");
    EXPECT_EQ(g_GameSetup.GetTimeLimit(), 0);
}

TEST_F(NetGamesTest, WhoeverHostsTheGameOfALaunchFileSetsItsRulesFirst)
{
    // The file gives a server, a session and a player but no rules, so the form has to ask for
    // them before the game can be made.
    WriteGameFile("duel.veln517", "server 127.0.0.1\nsession Duel\nplayer Ana\n");
    m_commandLine = "duel.veln517";
    Play("until shown gameeditwindow 1000");
    EXPECT_EQ(g_GameSetup.GetGameType(), 1u) << "a duel would be refused";
    Play("click gameeditwindow.cancelbutton");
    EXPECT_EQ(g_pNetShell, nullptr) << "without rules there is no game: the program ends";

    // A second start of the program: the record of the first is emptied and the command line given
    // again.
    m_record = {};
    m_commandLine = "duel.veln517";
    // Elsewhere the choice of a duel sets the players to 2. Here their number is fixed, as the
    // disabled button shows, so the duel is refused and the form stays open for another choice.
    // Row 2 is type 1, which is accepted.
    Play(R"(
        expect shown gameeditwindow
        click gameeditwindow.typedropdown row 1
        click gameeditwindow.okbutton
        until shown gameeditwindow.chatbox "! A duel is for two, and this game has other numbers. Choose " 1000
        click gameeditwindow.typedropdown row 2
        expect disabled gameeditwindow.playersrangerbutton
        click gameeditwindow.okbutton
        expect hidden gameeditwindow
        expect shown launchcreatewindow
    )");
    EXPECT_TRUE(g_InGameSession);
    EXPECT_FALSE(g_GameSetup.IsLobby());
}

TEST_F(NetGamesTest, TheSecondOfTwoQuickClicksDoesNotReachTheNextPage)
{
    OpenGames({ "Dawn" });
    // The first click brings up another page under the pointer, and the second must not press what
    // happens to lie there. The one game left at the end shows that no stray click confirmed the
    // deletion.
    Play(R"(
        doubleclick gameselectwindow.newbutton
        doubleclick gameeditwindow.cancelbutton
        expect shown gameselectwindow
        doubleclick gameselectwindow.deletebutton
        doubleclick delgamemsgdialogboxwindow.button1
        expect rows gameselectwindow.gamenamelistbox 1
    )");
}

// The server stops while this is open.
class NetGamesCutTest : public NetGamesTest, public testing::WithParamInterface<const char*>
{ };

// Each value is the button that opens what lies on top when the server stops: the form, or the
// question about deleting.
INSTANTIATE_TEST_SUITE_P(
    Open, NetGamesCutTest, testing::Values("gameselectwindow.newbutton", "gameselectwindow.deletebutton"));

TEST_P(NetGamesCutTest, ThePlayerCanConnectAgain)
{
    OpenGames({ "Dusk" });
    // Whichever window was opened must go away together with the page below it, so one script
    // checks that both are hidden. The long wait leaves time for the loss to be noticed.
    Play(std::string("click ") + GetParam() + R"(
        server stop
        until shown connectionselectwindow 20000
        expect hidden gameeditwindow
        expect hidden delgamemsgdialogboxwindow
    )");
}

TEST_F(NetGamesTest, ALonePlayerIsMovedToOthersWhileHeChoosesAGame)
{
    // Ben stays in the first lobby throughout, and his seeing Ana tells the test that she is there
    // too.
    Peer& ben = Invite("Ben");
    Peer& cara = Invite("Cara");
    ben.EnterLobby();
    OpenGames({ "Dusk" });
    cara.CreateLobby("Harbour");
    // Ana has Ben for company, so a new lobby elsewhere must not draw her away.
    ASSERT_TRUE(Await([&] { return cara.IsInLobby() && ben.FindPlayer("Ana") != nullptr; }));
    Play(R"(
        click gameselectwindow.cancelbutton
        click lobbywindow.changebutton
        until rows lobbychangewindow.lobbieslistbox 2 3000
        click lobbychangewindow.lobbieslistbox "Harbour"
        click lobbychangewindow.okbutton
        until text lobbywindow.currentlobbytextfield "Harbour" 9000
    )");
    PushLayer(NetLayer::GameSelect);
    // By opening a game Cara leaves Ana alone in Harbour. Ana must then be moved to Ben's lobby
    // although the page of the games lies over the lobby.
    cara.CreateGame("Dawn");
    ASSERT_TRUE(Await([&] { return cara.IsInGame() && ben.FindPlayer("Ana") != nullptr; }));
    Play(R"(
        click gameselectwindow.cancelbutton
        expect text lobbywindow.currentlobbytextfield "Lobby"
    )");
}
