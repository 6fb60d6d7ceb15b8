/*
 * Tests the way from a game's lobby into the game itself: the sums of threat that are left, the
 * launch page, the launch, and the ways out of it. Ana sits at the page under test, which Play
 * drives by scripts, while peers such as Ben take the other places. HostTeamGame and JoinBensGame
 * bring her there as host or as guest. What the page does is read from the globals g_GameSetup and
 * g_NetLocalProfile, from the chat, or from a peer's records, which follow with a delay and are
 * therefore awaited. Receive puts messages of other players into the queue directly, so that their
 * bytes can be anything.
 */
#include "core/base/text.h"
#include "core/layout/layout.h"
#include "multiplayer/flow.h"
#include "multiplayer/launch_threat.h"
#include "multiplayer/net_shell.h"
#include "multiplayer/net_shell_test.h"
#include "net/chat_listener.h"
#include "net/game_setup.h"
#include "net/missions.h"
#include "net/net_func.h"
#include "net/player_profile.h"
#include "shell/shell_app.h"

#include <gmock/gmock.h>

#include <limits>

using namespace net_message;

// ---- threat ---------------------------------------------------------------------------------------------------------

TEST(LaunchThreat, IsSharedByATeam)
{
    // The two cases without measure expect exactly these ends, so the result has to stop at the
    // range of i32 instead of wrapping round.
    constexpr i32 k_Least = std::numeric_limits<i32>::min(), k_Most = std::numeric_limits<i32>::max();
    struct Brings
    {
        u8 team;
        u32 threat;
        bool isLocal = false;
    };
    // A team may bring the threat of one player times its share of the places: 8 places for 2
    // teams are 4, times 1000 makes 4000. From this goes what its own players bring, 4000 - 300 =
    // 3700. A player with threat 0 has not chosen and counts in full, 4000 - 1000 = 3000. With 2
    // places there is one for each team, and 1000 - 700 - 600 = -300. Without teams one place
    // counts, 1000 - 300 = 700.
    const struct
    {
        const char* what;
        u32 teams;
        u16 mostPlayers;
        i32 mostThreat;
        std::vector<Brings> players;
        u8 team;
        i32 left;
    } k_Cases[] = {
        { "nobody is there", 2, 8, 1000, {}, 1, 4000 },
        { "the own team alone", 2, 8, 1000, { { 1, 300 }, { 2, 900 } }, 1, 3700 },
        { "who has chosen nothing may bring the most", 2, 8, 1000, { { 1, 0 } }, 1, 3000 },
        { "too much", 2, 2, 1000, { { 1, 700 }, { 1, 600 } }, 1, -300 },
        { "without teams everybody for himself", 0, 8, 1000, { { 0, 300, true }, { 0, 900 } }, 0, 700 },
        { "a team that the game does not have", 2, 8, 1000, { { 31, 300 } }, 31, 3700 },
        { "a host without measure", 1, 65535, k_Most, {}, 1, k_Most },
        { "a guest without measure", 2, 8, 1000, { { 1, 0xFFFFFFFF } }, 1, k_Least },
    };
    for (const auto& c : k_Cases) {
        nf_GameSetup setup;
        setup.SetTeamCount(c.teams);
        setup.SetMaxPlayers(c.mostPlayers);
        setup.SetMaxPlayerThreat(c.mostThreat);
        NetRecordList<NetPlayer> players;
        for (const Brings& brings : c.players) {
            NetPlayerProfile player;
            // Keys run from 1 in the order of the table. Two players with one key would be one
            // record to the list, and the second would replace the first.
            player.SetKeyData(NetKeyData::OfPlayer(static_cast<u16>(players.GetCount() + 1)));
            player.SetTeam(brings.team);
            player.SetGearThreat(brings.threat);
            // In the game without teams both players have team 0, and this mark alone tells that
            // the 300 count and the 900 do not.
            if (brings.isLocal)
                player.SetDeltaFlags(veln::k_IsOwnPlayer);
            players.ReplaceOrAdd(player);
        }
        EXPECT_EQ(GetTeamThreatLeft(setup, players, c.team), c.left) << c.what;
    }
}

TEST(LaunchThreat, OfOnePlayerIsWhatHisCaptainGrantsOrTheGame)
{
    nf_GameSetup setup;
    setup.SetMaxPlayerThreat(1000);
    NetPlayerProfile player;
    player.SetGearThreat(300);
    EXPECT_EQ(GetOwnThreatLeft(setup, player), 700);
    // Until now the profile held no grant and the 1000 of the game applied. A grant takes its
    // place, even a smaller one: 200 - 300 = -100.
    player.SetMaxThreat(200);
    EXPECT_EQ(GetOwnThreatLeft(setup, player), -100);
}

// ---- the page -------------------------------------------------------------------------------------------------------

class LaunchTest : public NetShellTest
{
protected:
    // Ana's game with two teams, which waits until all are ready. Ben is in the other team.
    Peer& HostTeamGame()
    {
        // The order makes Ana the host: her game has to be there before Ben can join it by its
        // name.
        EnterLobby("Ana");
        CreateGame(MakeSetup("Dawn", 3));
        Peer& ben = Invite("Ben");
        ben.JoinGame("Dawn");
        // Waits until Ben's records show both teams. Tests may rely on team 1 for Ana and team 2
        // for Ben as soon as this returns.
        EXPECT_TRUE(Await([&] { return GetTeamOf(ben, "Ana") == 1 && GetTeamOf(ben, "Ben") == 2; }));
        return ben;
    }

    // Ben's game, where everybody plays alone. Ana is his guest.
    Peer& JoinBensGame()
    {
        // Here Ben comes first, because whoever creates the game hosts it.
        Peer& ben = Invite("Ben");
        ben.CreateGame("Dusk");
        EnterLobby("Ana");
        JoinGame("Dusk");
        // Two players have to be known on Ana's side, since Receive looks for its sender among
        // them. The run that follows gives the page time to show them.
        EXPECT_TRUE(Await([&] { return g_pNETFunc->IsNewGame() && g_pNETFunc->GetTeams().GetCount() == 2; }));
        Run(100);
        return ben;
    }

    // The team as the observer has it, cut out of the player's flags, or -1 while he does not know
    // the name. No team has that number, so the method can be polled before the player has
    // arrived.
    static i32 GetTeamOf(const Peer& observer, const char* name)
    {
        const veln::PlayerFields* player = observer.FindPlayer(name);
        return player != nullptr ? player->GetFlags() & veln::k_TeamBits : -1;
    }
    // False for an unknown name as well as for a missing flag. Before a test awaits that a flag
    // goes, it should have seen the player there.
    static bool Has(const Peer& observer, const char* name, u8 flag)
    {
        const veln::PlayerFields* player = observer.FindPlayer(name);
        return player != nullptr && (player->GetFlags() & flag) != 0;
    }

    // As if another player had sent it.
    void Receive(const char* from, u16 type, std::string_view payload)
    {
        // 0 stands for nobody. The loop keeps the id it has found while it passes the remaining
        // players.
        u16 sender = 0;
        for (const auto& player : g_pNETFunc->GetTeams())
            sender = player->GetName() == from ? player->GetId() : sender;
        // A failed ASSERT leaves this method alone: the test goes on, without the message having
        // been posted.
        ASSERT_NE(sender, 0) << from;
        // The message goes into the local queue under the other's id, and the run after it lets
        // the page deal with it before the caller looks.
        PostNetMessage(NetMessage(type, AsBytes(payload), sender));
        Run(100);
    }
};

// The payload of k_Description is the session block byte for byte. The string takes its length
// from sizeof, so zeros within the block stay in, and it holds a copy that outlives the local
// block.
static std::string GetDescription(const nf_GameSetup& setup)
{
    const veln::SessionBlock block = setup.GetBlock();
    return { reinterpret_cast<const char*>(&block), sizeof block };
}

// Collects the system's lines and leaves out what players say. Errors get "! " in front, so that
// one comparison covers both the text and its kind. Create it before the act whose lines are
// wanted.
struct SystemLines : NetChatListener
{
    void AddLine(const NetPlayer*, Kind kind, std::string_view text, bool isError) override
    {
        if (kind == k_System)
            lines.push_back((isError ? "! " : "") + std::string(text));
    }
    std::vector<std::string> lines;
};

// Takes the wording from the game's own texts, so a test names the line by its key and holds when
// the words change.
static std::string GetLine(const char* name)
{
    return ReadLdlText((std::string("strings.system.") + name).c_str());
}

TEST_F(LaunchTest, EverybodyHasATeamAndItsCaptainPaintsIt)
{
    Peer& ben = HostTeamGame();
    EXPECT_TRUE(Await([&] { return Has(ben, "Ana", veln::k_IsCaptain); }));
    // Row 1 is the team in which Ana is already. Choosing it again must leave her the captaincy,
    // or the paint chosen next would not reach the setup.
    Play(R"(
        expect text launchcreatewindow.teamdropdown "First team"
        expect rows launchcreatewindow.teamplayerslistbox 2
        expect hidden launchcreatewindow.playerslistbox
        shot launch_teams.png
        click launchcreatewindow.teamdropdown row 1
        click launchcreatewindow.cammodropdown "Moss"
    )");
    EXPECT_EQ(g_GameSetup.GetCammoFile(0), "moss.pnt") << "he is the captain still";

    // An array and not a pointer, so that sizeof counts the closing zero too: "salt.pnt" goes out
    // as 9 bytes.
    const char k_BensPaint[] = "salt.pnt";
    Receive("Ben", k_SecondCamouflage, { k_BensPaint, sizeof k_BensPaint });
    // The paint of the second team must not show while Ana looks at the first. Once she changes
    // over, the dropdown turns to Salt and is locked, since Ben is the captain there.
    Play(R"(
        expect text launchcreatewindow.cammodropdown "Moss"
        click launchcreatewindow.teamdropdown "Second team"
        expect text launchcreatewindow.cammodropdown "Salt"
        expect disabled launchcreatewindow.cammodropdown
    )");
    // Both halves are needed: Ben has to see her in team 2, and without the captaincy she had in
    // team 1.
    EXPECT_TRUE(Await([&] { return GetTeamOf(ben, "Ana") == 2 && !Has(ben, "Ana", veln::k_IsCaptain); }));
}

TEST_F(LaunchTest, WithoutTeamsEverybodyPaintsHimself)
{
    Peer& ben = JoinBensGame();
    Play(R"(
        expect hidden entergamedialogboxwindow
        expect text launchcreatewindow.gamenametextfield "Dusk"
        expect rows launchcreatewindow.playerslistbox 2
        expect hidden launchcreatewindow.teamdropdown
        expect disabled launchcreatewindow.chattypedropdown
        type "Ready"
        key Enter
        click launchcreatewindow.cammodropdown "Ash"
        shot launch_alone.png
    )");
    // Without teams the paint belongs to the player's own profile, not to a team's place in the
    // game setup.
    EXPECT_EQ(g_NetLocalProfile.GetInfo(), "ash.pnt");
    // The dropdown for the kind of chat is disabled here, yet what was typed has to reach Ben.
    EXPECT_TRUE(Await([&] { return !ben.GetLines().empty(); }));
}

TEST_F(LaunchTest, AWishToLaunchIsRefusedWithItsReason)
{
    HostTeamGame();
    // The good state, from which each case departs in one point and to which it returns.
    const nf_GameSetup game = g_GameSetup;
    const NetPlayerProfile player = g_NetLocalProfile;
    // Each case breaks one condition and names the line expected for it. The limit of threat has
    // two ways to fail: a grant of 10 is too small for the player himself, and with 0 places
    // nothing is left for his team.
    const struct
    {
        const char* line;
        std::function<void()> spoil;
    } k_Cases[] = {
        { "nomission", [] { g_GameSetup.SetMissionCRC(1); } },
        { "maxthreat", [] { g_NetLocalProfile.SetMaxThreat(10); } },
        { "maxthreat", [] { g_GameSetup.SetMaxPlayers(0); } },
        { "invalidteams", [] { g_CurrentGame.SetTeamCount(3); } },
        { "noteam", [] { g_NetLocalProfile.SetTeam(0); } },
        { "nozerog",
            [] {
                // Looks for the first mission of game type 3 that plays in space. The loop ends at
                // such a mission and nowhere else, so the missions must contain one.
                i32 i = 0;
                while (!GetNetMission(i, 3)->isSpace)
                    ++i;
                g_GameSetup.SetMissionCRC(GetNetMission(i, 3)->crc);
            } },
    };
    SystemLines chat;
    for (const auto& c : k_Cases) {
        c.spoil();
        chat.lines.clear();
        Play("click launchcreatewindow.okbutton");
        // ElementsAre wants this one line and no second, so a wish is refused for a single reason,
        // and as an error.
        EXPECT_THAT(chat.lines, testing::ElementsAre("! " + GetLine(c.line)));
        // Puts back everything a case may have touched. Publish tells the others too, and the run
        // lets that settle before the next click on the button.
        g_GameSetup = game;
        g_CurrentGame = game;
        g_NetLocalProfile = player;
        g_NetLocalProfile.Publish();
        Run(100);
    }
    Play("shot launch_refused.png");
}

TEST_F(LaunchTest, ABarredWeaponIsAskedAbout)
{
    EnterLobby("Ana");
    nf_GameSetup setup = MakeSetup("Dawn", 3);
    // The kinds are barred before the game is created, so the rules hold from its first moment and
    // the machine Ana has breaks them.
    for (i32 kind = 0; kind < 6; ++kind)
        setup.SetValidWeapon(kind, false);
    CreateGame(setup);
    Peer& ben = Invite("Ben");
    ben.JoinGame("Dawn");
    EXPECT_TRUE(Await([&] { return GetTeamOf(ben, "Ben") == 2; }));
    // The question is answered both ways. With button1 Ana goes back and can still change her
    // machine; with button0 she goes on, and her choices are locked.
    Play(R"(
        click launchcreatewindow.okbutton
        expect shown invalidweaponsmsgdialogboxwindow
        shot launch_weapon.png
        click invalidweaponsmsgdialogboxwindow.button1
        expect hidden invalidweaponsmsgdialogboxwindow
        expect enabled launchcreatewindow.chassisdropdown
        click launchcreatewindow.okbutton
        click invalidweaponsmsgdialogboxwindow.button0
        expect hidden invalidweaponsmsgdialogboxwindow
        expect disabled launchcreatewindow.chassisdropdown
    )");
    EXPECT_TRUE(Await([&] { return Has(ben, "Ana", veln::k_IsReady); }));
}

TEST_F(LaunchTest, WhoIsReadyHasChosenUntilSomethingChanges)
{
    Peer& ben = HostTeamGame();
    Play(R"(
        click launchcreatewindow.okbutton
        expect disabled launchcreatewindow.okbutton
        expect disabled launchcreatewindow.variantdropdown
        expect disabled launchcreatewindow.cammodropdown
        expect disabled launchcreatewindow.teamdropdown
        expect hidden launchcreatewindow.gearlabbutton
        shot launch_ready.png
    )");
    EXPECT_TRUE(Await([&] { return Has(ben, "Ana", veln::k_IsReady); }));
    // Confirming the settings without a change must not take back that she is ready.
    Play(R"(
        click launchcreatewindow.setupbutton
        click gameeditwindow.okbutton             # they stay as they were
        wait 100
        expect disabled launchcreatewindow.okbutton
    )");

    // The paint of the other team does not concern Ana's machine, so she stays ready.
    const char k_Paint[] = "salt.pnt";
    Receive("Ben", k_SecondCamouflage, { k_Paint, sizeof k_Paint });
    Play("expect disabled launchcreatewindow.variantdropdown");
    EXPECT_TRUE(Has(ben, "Ana", veln::k_IsReady));

    // Four bytes with the lowest first: 0x0320 is 800. The length is given because a view made
    // from the text alone would end at its first zero. A new limit of threat concerns her choice,
    // so she is no longer ready.
    Receive("Ben", k_ThreatAllowance, { "\x20\x03\0\0", 4 });
    EXPECT_TRUE(Await([&] { return !Has(ben, "Ana", veln::k_IsReady); }));
    EXPECT_EQ(g_NetLocalProfile.GetMaxThreat(), 800u);
    Play(R"(
        expect enabled launchcreatewindow.okbutton
        expect enabled launchcreatewindow.variantdropdown
        expect enabled launchcreatewindow.cammodropdown
        expect shown launchcreatewindow.gearlabbutton
        click launchcreatewindow.cancelbutton
    )");
    // She has left the game but is still in a session. Creating the next game before that would
    // mix the two.
    EXPECT_TRUE(Await([] { return !g_InGameSession && g_NetState == net_state::k_InSession; }));
    // A new game starts with the choices open, whatever was locked in the one before.
    CreateGame(MakeSetup("Noon", 3));
    Play("expect enabled launchcreatewindow.teamdropdown");
}

TEST_F(LaunchTest, TheGearLabLeavesTheChoicesAsTheyWere)
{
    Peer& ben = JoinBensGame();
    Play(R"(
        click launchcreatewindow.chassisdropdown "Bell"
        click launchcreatewindow.variantdropdown "Storm"
        click launchcreatewindow.cammodropdown "Moss"
        click launchcreatewindow.gearlabbutton
    )");
    // The description arrives while the gear lab covers the page. The page has to take it in
    // without setting its dropdowns back.
    Receive("Ben", k_Description, GetDescription(g_GameSetup));
    Play(R"(
        shot launch_gear.png
        click back.back
        shot launch_back.png
        expect text launchcreatewindow.chassisdropdown "Bell"
        expect text launchcreatewindow.variantdropdown "Storm"
        expect text launchcreatewindow.cammodropdown "Moss"
        expect hidden launchcreatewindow.teamdropdown
        expect rows launchcreatewindow.playerslistbox 2
    )");
    EXPECT_TRUE(ben.IsInGame());
}

TEST_F(LaunchTest, NewRulesHoldForMachinesThatAreChosenAlready)
{
    JoinBensGame();
    Play(R"(
        click launchcreatewindow.variantdropdown row 4
        expect rows launchcreatewindow.variantdropdown 4
    )");
    // A copy of the present rules with one point changed, so that whatever differs on the page
    // comes from that point. The list of variants shrinks from 4 rows to 3 although one has been
    // chosen.
    nf_GameSetup stricter = g_GameSetup;
    stricter.SetStockVehiclesOnly(true);
    Receive("Ben", k_Description, GetDescription(stricter));
    Play(R"(
        shot launch_stock.png
        expect disabled launchcreatewindow.gearlabbutton
        expect rows launchcreatewindow.variantdropdown 3
    )");
}

TEST_F(LaunchTest, WhenTheRulesBringTeamsEverybodyGetsOne)
{
    EnterLobby("Ana");
    CreateGame(MakeSetup("Dawn"));
    Play("expect hidden launchcreatewindow.teamdropdown");
    // Changes the running game as its host would: the rules are packed by Write first and then
    // announced. Ana had no team before, so she has to get one now and, as the first in it, the
    // captaincy.
    nf_GameSetup changed = g_GameSetup;
    changed.SetGameType(3);
    changed.SetTeamCount(2);
    changed.Write();
    g_pNETFunc->UpdateGameRecord(changed);
    Run(100);
    Play("expect text launchcreatewindow.teamdropdown \"First team\"");
    EXPECT_EQ(g_NetLocalProfile.GetTeam(), 1);
    EXPECT_TRUE(g_NetLocalProfile.IsCaptain());
}

TEST_F(LaunchTest, APlayersMenuFitsWhatHeMayDo)
{
    Peer& ben = HostTeamGame();
    Play(R"(
        rightclick launchcreatewindow.teamplayerslistbox "Ben"
        expect shown playerhostcmddialogboxwindow
        click launchcreatewindow.chatbox
        expect hidden playerhostcmddialogboxwindow
        rightclick launchcreatewindow.teamplayerslistbox "Host Captain Ana"
        expect disabled playerhostcmddialogboxwindow.button2
        expect enabled playerhostcmddialogboxwindow.button3
        key Escape
        expect hidden playerhostcmddialogboxwindow
        expect hidden escape
    )");
    Invite("Cleo").JoinGame("Dawn");
    // Cleo has to be in Ana's team, because the script now hands the captaincy of that team to
    // her.
    EXPECT_TRUE(Await([&] { return GetTeamOf(ben, "Cleo") == 1; }));
    Play(R"(
        rightclick launchcreatewindow.teamplayerslistbox "Cleo"
        point playerhostcmddialogboxwindow.button0
        expect shown playerhostcmddialogboxwindow
        click playerhostcmddialogboxwindow.button3
        expect hidden playerhostcmddialogboxwindow
    )");
    // The captaincy moves and is not doubled: Ben has to see it at Cleo and no longer at Ana.
    EXPECT_TRUE(Await([&] { return Has(ben, "Cleo", veln::k_IsCaptain) && !Has(ben, "Ana", veln::k_IsCaptain); }));
    Play("rightclick launchcreatewindow.teamplayerslistbox \"Captain Ben\"");
    // Ben leaves while the menu for him is open. It has to close, since its commands would have
    // nobody left to act on.
    ben.EnterLobby();
    EXPECT_TRUE(Await([&] { return ben.IsInLobby(); }));
    Run(100);
    Play("expect hidden playerhostcmddialogboxwindow");
}

TEST_F(LaunchTest, TheNextGameOffersTheSameMachine)
{
    EnterLobby("Ana");
    // Starts from the profile kept for this player, as the page writes the choice of a machine
    // back to it.
    g_NetLocalProfile = FindOrAddProfile(g_pNETFunc->GetLocalPlayer());
    CreateGame(MakeSetup("Dawn"));
    g_NetLocalProfile.SetMaxThreat(5000); // as a captain grants it
    Play("click launchcreatewindow.chassisdropdown row 2");
    const std::string machine = g_NetLocalProfile.GetGearName();
    // The machine has been kept, but not the grant of 5000, although both stood in the same local
    // profile.
    const NetPlayerProfile& kept = FindOrAddProfile(g_pNETFunc->GetLocalPlayer());
    EXPECT_EQ(kept.GetGearName(), machine);
    EXPECT_EQ(kept.GetMaxThreat(), 0) << "that was for this game";
}

TEST_F(LaunchTest, WhoStaysBehindHostsTheGame)
{
    Peer& ben = JoinBensGame();
    Play(R"(
        rightclick launchcreatewindow.playerslistbox "Host Ben"
        expect shown gplayercmddialogboxwindow
        shot launch_player_menu.png
    )");
    // Created after both have joined and before Ben goes, so that it hears the change of the host.
    SystemLines chat;
    ben.EnterLobby();
    EXPECT_TRUE(Await([] { return g_pNETFunc->IsHost(); }));
    Run(100);
    // Contains and not ElementsAre: other system lines may come when a player leaves.
    EXPECT_THAT(chat.lines, testing::Contains(GetLine("gamehost")));
    Play(R"(
        expect hidden gplayercmddialogboxwindow
        rightclick launchcreatewindow.playerslistbox "Host Ana"
        expect shown playercaptaincmddialogboxwindow
        shot launch_alone_menu.png
    )");
}

TEST_F(LaunchTest, WhatOthersSendDoesNoHarm)
{
    HostTeamGame();
    const std::string before = g_GameSetup.GetCammoFile(0);
    // Names that lead out of the folder, that start at a root or a drive, or that are very long.
    // None of them may replace the paint that was there.
    const std::string k_Files[]
        = { "..\\..\\secret", "/etc/passwd", "C:x", std::string(101, 'x'), std::string(240, 'x'), "" };
    for (const std::string& file : k_Files) {
        Receive("Ben", k_FirstCamouflage, { file.c_str(), file.size() + 1 });
        EXPECT_EQ(g_GameSetup.GetCammoFile(0), before) << file;
    }
    // Read with the lowest byte first, these are 0x80000000, 0x7FFFFFFF and 0xFFFFFFFF: as signed
    // numbers the least, the greatest and -1. The length of 4 keeps the leading zeros from ending
    // the text.
    for (const char* threat : { "\0\0\0\x80", "\xff\xff\xff\x7f", "\xff\xff\xff\xff" })
        Receive("Ben", k_ThreatAllowance, { threat, 4 });
    // 0x1f is team 31, which this game does not have, and the message comes under Ana's own id.
    // The button must stay enabled after the click: she has not become ready.
    Receive("Ana", k_NewTeam, "\x1f");
    Play(R"(
        click launchcreatewindow.okbutton
        expect enabled launchcreatewindow.okbutton
        shot launch_harmed.png
    )");
}

TEST_F(LaunchTest, AHostCannotCutTheConnection)
{
    JoinBensGame();
    // Such a message ends the connection when the network layer itself reports it. From another
    // player it must change nothing.
    Receive("Ben", k_ConnectionLost, "");
    EXPECT_TRUE(g_pNetShell->IsOn(NetLayer::Launch));
}

// ---- into the game --------------------------------------------------------------------------------------------------

TEST_F(LaunchTest, TheGameBeginsWhenAllAreReady)
{
    Peer& ben = HostTeamGame();
    Play(R"(
        click launchcreatewindow.cammodropdown "Moss"
        click launchcreatewindow.okbutton
    )");
    // A second with Ana ready and Ben not. Were the shell gone by now, the wait further down would
    // prove nothing about Ben.
    Run(1000);
    EXPECT_NE(g_pShellApp, nullptr);
    ben.SetReady(true);
    EXPECT_TRUE(Await([] { return g_pShellApp == nullptr; }));
    // What was chosen on the page has to arrive in the record that the game is started with.
    EXPECT_STREQ(m_record.launch.net.netVehicle.playerInfo, "moss.pnt");
    EXPECT_EQ(m_record.launch.net.netTeam, 1);
}

TEST_F(LaunchTest, AGuestFollowsHisHost)
{
    JoinBensGame();
    nf_GameSetup setup = MakeSetup("Dusk");
    // Takes over the block of the game that is running, so that the messages describe the same
    // game, and puts the new type on top.
    setup.SetBlock(veln::ToFields(g_GameSetup.GetBlock()));
    setup.SetGameType(1);
    Receive("Ben", k_Description, GetDescription(setup));
    // Write has to come before GetPacked, which hands out the bytes that Write has packed.
    setup.Write();
    Receive("Ben", k_Rules, { reinterpret_cast<const char*>(setup.GetPacked().data()), setup.GetPacked().size() });
    Play("click launchcreatewindow.okbutton");
    Run(1000);
    EXPECT_NE(g_pShellApp, nullptr);
    // The guest was ready a second long and nothing happened. The mark in the host's description
    // is what starts him.
    setup.SetLaunched(true);
    Receive("Ben", k_Description, GetDescription(setup));
    EXPECT_TRUE(Await([] { return g_pShellApp == nullptr; }));
    // Ana has chosen no paint in this test, so this is the one she gets without choosing.
    EXPECT_STREQ(m_record.launch.net.netVehicle.playerInfo, "steel.pnt");
}

// ---- out of it ------------------------------------------------------------------------------------------------------

// Whatever the player is doing at that moment.
class LaunchMomentTest : public LaunchTest, public testing::WithParamInterface<const char*>
{ };

// Four moments: a dropdown is open, a player's menu is open, the gear lab covers the page, or
// something has been clicked within the lab and Escape pressed. Both tests below run once for
// each.
INSTANTIATE_TEST_SUITE_P(All, LaunchMomentTest,
    testing::Values("click launchcreatewindow.chassisdropdown",
        "rightclick launchcreatewindow.playerslistbox \"Host Ben\"", "click launchcreatewindow.gearlabbutton",
        "click launchcreatewindow.gearlabbutton\n click low_modify_item.btn\n key Escape"));

TEST_P(LaunchMomentTest, WhoIsSentAwayIsInTheLobbyAgain)
{
    Peer& ben = JoinBensGame();
    Play(GetParam());
    ben.Kick("Ana");
    // The layer can change before everything above it is gone, so the script also looks for what
    // the gear lab and the launch page might leave behind.
    EXPECT_TRUE(Await([] { return g_pNetShell->IsOn(NetLayer::Lobby); }));
    Play(R"(
        expect hidden gear_threat
        expect hidden launchcreatewindow
        shot launch_kicked.png
    )");
}

TEST_P(LaunchMomentTest, WithoutConnectionOneCanConnectAgain)
{
    JoinBensGame();
    Play(GetParam());
    // The server stops after the moment has been set up, so the loss of the connection meets
    // whatever is open then.
    Play("server stop");
    EXPECT_TRUE(Await([] { return g_pNetShell->IsOn(NetLayer::Connection); }));
    Play(R"(
        expect hidden gear_threat
        expect hidden launchcreatewindow
        expect shown connectionselectwindow
    )");
}
