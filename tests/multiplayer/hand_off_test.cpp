// A network game takes the session over from the shell, plays, and gives it back.
#include "core/base/byte_writer.h"
#include "multiplayer/gear_lab.h"
#include "multiplayer/net_shell.h"
#include "multiplayer/net_shell_test.h"
#include "net/game_setup.h"
#include "net/net_func.h"
#include "net/player_profile.h"
#include "shell/multiplayer.h"
#include "shell/screens/actions.h"
#include "shell/shell_app.h"
#include "support/server_test.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

// Follows a session from the shell into a running game and back. Launch ends the shell and keeps
// the session's block, after which m_record holds what the game is told; Join uses that block to
// bring in a bare Program as a late player, whose packets show what the game says to him. GetApp
// brings the shell back, and it must then take the session over again or, where that fails, return
// to the page of connections. Launch therefore has to come before Join, and GetApp after both.
class HandOffTest : public NetShellTest
{
protected:
    // The shell has ended, and the game runs until the shell is used again.
    void Launch()
    {
        g_pNETFunc->MonitorPlayers(true, g_pNETFunc->GetCurrentSession().GetKeyData()); // as the page does
        g_pNETFunc->Launch();
        // Copied while the session is at hand, because Join opens it from this block after the
        // shell has gone.
        m_session = g_pNETFunc->GetCurrentSession().GetBlock();
        LeaveNetShell(NetExit::Game);
        Run(100);
        EXPECT_EQ(g_pShellApp, nullptr);
    }

    // Comes into the game while it runs, and says who he is.
    void Join(Program& newcomer, const char* name)
    {
        // The steps need this order. The introduction must carry the player's id, which is known
        // only when the answer to CreatePlayer has been received, hence the Listen between them.
        newcomer.Open(&m_session);
        Listen(newcomer);
        newcomer.CreatePlayer(name);
        newcomer.WatchPlayers();
        Listen(newcomer);
        veln::PlayerFields player {};
        player.id = newcomer.id;
        Say(newcomer, net_message::k_Introduction, std::as_bytes(std::span(&player, 1)));
        // Drops what came before the introduction. It stands before the last Listen, so that
        // packets then holds just what the newcomer was told in reply.
        newcomer.packets.clear();
        Listen(newcomer);
    }

    // The run comes first, to give the server and the game time to answer; only then is there
    // something to receive.
    void Listen(Program& program)
    {
        Run(100);
        program.Receive();
    }

    // A packet is the type in two bytes, the low one first, and then the payload: a type of 0x0123
    // goes out as 23 01.
    static void Say(Program& program, u16 type, std::span<const std::byte> payload)
    {
        std::string packet { static_cast<char>(type), static_cast<char>(type >> 8) };
        packet.append(reinterpret_cast<const char*>(payload.data()), payload.size());
        EXPECT_EQ(program.Send(0, packet), 0);
    }

    static void SayStatistics(Program& program, const char* name)
    {
        PlayerStatRecord stat;
        stat.SetName(name);
        stat.SetPlayerId(program.id);
        // Counter 5 is the one that GetScore reads: this 12 is the score expected when the player
        // is back in the lobby.
        stat.SetCounter(5, 12);
        // Packs the fields, so it must follow the setters and precede GetPacked.
        stat.Write();
        Say(program, net_message::k_Statistics, std::as_bytes(stat.GetPacked()));
    }

    // What a newcomer was told, as the types of the messages.
    static std::vector<u16> GetTypes(const Program& program)
    {
        // Changes of objects are left out because the tests compare the rest exactly, in number
        // and in order.
        std::vector<u16> types;
        for (const auto& packet : program.packets) {
            const u16 type = NetMessage::FromPacket(packet, 0).GetType();
            if (type != net_message::k_ObjectChanged)
                types.push_back(type);
        }
        return types;
    }

    // Filled by Launch and read by Join.
    veln::SessionBlock m_session {};
};

// ---- the launch record ----------------------------------------------------------------------------------------------

TEST_F(HandOffTest, TheRecordTellsTheGameByItsRules)
{
    // The type and condition go in, and the other three are expected in the record. Each setup has
    // a kill limit of 7, and only type 0 with condition 2 turns it into 1; type 1 with the same
    // condition keeps 7. The victory flag is set in the two rows with condition 1. Type 9 has no
    // mode of its own and gives -1.
    const struct
    {
        u32 type;
        i32 condition, netMode, killLimit;
        u8 victoryFlag;
    } k_Cases[] = {
        { 0, 0, 6, 7, 0 },
        { 0, 2, 6, 1, 0 }, // a duel ends with the first kill
        { 1, 2, 1, 7, 0 },
        { 2, 1, 2, 7, 1 },
        { 3, 0, 5, 7, 0 },
        { 4, 1, 3, 7, 1 },
        { 9, 0, -1, 7, 0 },
    };
    EnterLobby("Ana");
    for (const auto& c : k_Cases) {
        SCOPED_TRACE(testing::Message() << "type " << c.type << ", condition " << c.condition);
        nf_GameSetup setup = MakeSetup("Dawn", c.type);
        setup.SetVictoryCondition(c.condition);
        // The limits and the lives are all different numbers, so a value that lands in the wrong
        // field of the record is noticed below.
        setup.SetKillLimit(7);
        setup.SetScoreLimit(500);
        setup.SetTimeLimit(15);
        setup.SetLives(3);
        // On for one type and off for the others, so that both values are seen to pass.
        setup.SetFriendlyFire(c.type == 1);
        CreateGame(setup);
        Launch();

        EXPECT_EQ(m_record.launch.gameType, static_cast<u32>(GAME_MULTI_PLAYER));
        EXPECT_STREQ(m_record.launch.mission, setup.GetMissionName().c_str());
        EXPECT_STREQ(m_record.shell.pilotName, "Ana");
        const MultiplayerLaunch& game = m_record.launch.net;
        EXPECT_STREQ(game.players[0], "Ana");
        EXPECT_EQ(game.netMode, c.netMode);
        EXPECT_EQ(game.killLimit, c.killLimit);
        EXPECT_EQ(game.victoryFlag, c.victoryFlag);
        EXPECT_EQ(game.scoreLimit, 500);
        EXPECT_EQ(game.timeLimit, 15);
        EXPECT_THAT(game.lives, ElementsAre(3, 3, 3));
        EXPECT_EQ(game.friendlyFire, c.type == 1);
        EXPECT_EQ(game.netTeam, 1u);
        EXPECT_EQ(game.always1, 1u);

        // Brings the shell back, which ends this round's game. The next case creates its game from
        // the lobby, so the wait lasts until there is a session that is not a game.
        GetApp();
        ASSERT_TRUE(Await([] { return g_NetState == net_state::k_InSession && !g_InGameSession; }));
    }
}

TEST_F(HandOffTest, TheRecordHoldsThePlayersMachineWithoutForbiddenWeapons)
{
    EnterLobby("Ana");
    // The same machine is launched twice, first with every kind of weapon allowed and then with
    // none, so the difference in the count comes from the rules.
    for (const bool isAllowed : { true, false }) {
        nf_GameSetup setup = MakeSetup("Dawn");
        for (i32 kind = 0; kind < 6; ++kind)
            setup.SetValidWeapon(kind, isAllowed);
        CreateGame(setup);
        // Gear and picture are set before Launch, because the record is filled from the profile
        // when the shell is left.
        g_NetLocalProfile.SetGearIndex(0);
        g_NetLocalProfile.SetInfo("a picture with a long name");
        const std::string chassis = g_NetLocalProfile.GetGearName();
        Launch();

        const LaunchVehicle& vehicle = m_record.launch.net.netVehicle;
        EXPECT_STRCASEEQ(vehicle.chassis, chassis.c_str());
        // The record has room for 14 characters of this text, so it ends after "with".
        EXPECT_STREQ(vehicle.playerInfo, "a picture with");
        if (isAllowed)
            EXPECT_GT(vehicle.nWeapons, 1u);
        else
            EXPECT_EQ(vehicle.nWeapons, 1u) << "the bare hand";
        GetApp();
        ASSERT_TRUE(Await([] { return g_NetState == net_state::k_InSession && !g_InGameSession; }));
    }
}

TEST_F(HandOffTest, WithoutASessionNoGameStarts)
{
    Connect();
    // There is a connection but no session to hand over. The player must land on a page of the
    // shell, and the record must not say that a game was played, or the next visit would start as
    // a return.
    LeaveNetShell(NetExit::Game);
    Play("expect shown splash_multi_player");
    EXPECT_EQ(m_record.launch.netAPI, 0u);
    EXPECT_EQ(m_record.shell.returnedFromGame, 0u);
    EXPECT_EQ(g_NetState, net_state::k_Idle);
    const auto boxes = m_machine.GetWindows().GetBoxes();
    ASSERT_EQ(boxes.size(), 1u);
    EXPECT_EQ(boxes[0].title, "Ironvale");
    OpenNetwork();
    EXPECT_TRUE(g_pNetShell->IsOn(NetLayer::Connection)) << "the player can try again";
}

// ---- while the game runs --------------------------------------------------------------------------------------------

TEST_F(HandOffTest, WhoComesLateIsToldWhatIsPlayed)
{
    EnterLobby("Ana");
    CreateGame(MakeSetup("Dawn"));
    // Added before the launch so that there is an AI player to tell of; in the next test there is
    // none, and k_AIPlayer is missing from the list.
    g_pNETFunc->SendAIPlayer({});
    Run(100);
    Launch();

    Program ben;
    Join(ben, "Ben");
    using namespace net_message;
    // The order is checked as well: the game is described before its rules, and the players in it
    // come after both.
    EXPECT_THAT(GetTypes(ben), ElementsAre(k_Welcome, k_Description, k_Rules, k_AIPlayer));
    const auto description = std::ranges::find_if(
        ben.packets, [](const auto& packet) { return NetMessage::FromPacket(packet, 0).GetType() == k_Description; });
    nf_GameSetup heard;
    heard.OnNetMessage(NetMessage::FromPacket(*description, 0));
    EXPECT_EQ(heard.GetName(), "Dawn");
    EXPECT_TRUE(heard.IsLaunched()) << "or he would wait for it";

    // The running game must keep what Ben says of himself, since Cleo, who comes after it was
    // sent, is told it at the end.
    SayStatistics(ben, "Ben");
    Run(100);
    Program cleo;
    Join(cleo, "Cleo");
    EXPECT_THAT(GetTypes(cleo), ElementsAre(k_Welcome, k_Description, k_Rules, k_AIPlayer, k_Statistics));
}

TEST_F(HandOffTest, AGuestBecomesTheHostWhoTellsIt)
{
    Peer& ben = Invite("Ben");
    ben.CreateGame("Dusk");
    EnterLobby("Ana");
    JoinGame("Dusk");
    Launch();
    {
        // The block ends Cleo's Program before Ben leaves, so that Ana is the one left to become
        // the host.
        Program cleo;
        Join(cleo, "Cleo");
        EXPECT_THAT(GetTypes(cleo), ElementsAre(net_message::k_Welcome)) << "Ben is silent, and Ana a guest";
    }
    // Going to the lobby takes Ben out of the game and makes Ana its host. Dora may come only
    // after that, or she would hear no more than Cleo did.
    ben.EnterLobby();
    ASSERT_TRUE(Await([&] { return ben.IsInLobby(); }));
    Program dora;
    Join(dora, "Dora");
    EXPECT_THAT(GetTypes(dora), ElementsAre(net_message::k_Welcome, net_message::k_Description, net_message::k_Rules));
}

// ---- and back -------------------------------------------------------------------------------------------------------

TEST_F(HandOffTest, ThePlayerReturnsToALobbyWithEverybodysStatistics)
{
    EnterLobby("Ana");
    CreateGame(MakeSetup("Dawn", 4));
    Launch();
    Program ben;
    Join(ben, "Ben");
    SayStatistics(ben, "Ben");
    Listen(ben);
    // Ben leaves before the shell is back, so his statistics can come only from what was kept
    // during the game, and they must be marked as departed.
    veln::dpClose(ben);
    Run(1000);

    // The empty file must not cost the player his rules: the name and type 4 are still expected
    // below.
    WriteGameFile("netf.def", ""); // by another program in the same folder
    GetApp();
    EXPECT_TRUE(g_pNetShell->IsOn(NetLayer::Lobby));
    EXPECT_EQ(g_NetLocalProfile.GetName(), "Ana");
    EXPECT_EQ(g_GameSetup.GetName(), "Dawn");
    EXPECT_EQ(g_GameSetup.GetGameType(), 4u);
    // The lobby page is there at once, but the statistics are looked for only after a short run.
    Run(40);
    ASSERT_EQ(g_pNETFunc->GetPlayerStats().GetCount(), 1u);
    const PlayerStatRecord stat(*g_pNETFunc->GetPlayerStats().GetAt(0));
    EXPECT_EQ(stat.GetName(), "Ben");
    EXPECT_EQ(stat.GetScore(), 12);
    EXPECT_TRUE(stat.GetDeparted());
    EXPECT_TRUE(Await([] { return g_NetState == net_state::k_InSession && !g_InGameSession; }));
}

TEST_F(HandOffTest, WithoutAConnectionThePlayerReturnsToTheFirstPage)
{
    Peer& ben = Invite("Ben");
    ben.EnterLobby();
    // Two ways to lose the session: the record no longer leads to it, or the connection itself is
    // gone. Both must end on the page of connections with the network idle.
    enum Fault { UnknownTicket, Cut };
    for (const Fault fault : { UnknownTicket, Cut }) {
        SCOPED_TRACE(fault);
        EnterLobby("Ana");
        CreateGame(MakeSetup("Dawn"));
        Launch();
        if (fault == Cut) {
            CutLastConnection();
            // The list of servers changes while he plays, with a new one at its head. The script
            // below selects no row, so it gets to the page of players only if his earlier choice
            // is still the selected one.
            WriteGameFile("veln/a.txt", "internet Internet\n127.0.0.1 0 Open house\n");
        } else {
            // A changed ticket matches no session that was handed over, so the return fails
            // although the server still runs.
            m_record.launch.netAPI += 7;
        }
        Run(100);

        GetApp();
        Run(100);
        EXPECT_TRUE(g_pNetShell->IsOn(NetLayer::Connection));
        EXPECT_EQ(g_NetState, net_state::k_Idle);
        if (fault == Cut) { // he tries again where he was, though that is no longer the first row
            Play(R"(
                click playerstatswindow.okbutton
                click connectionselectwindow.okbutton
                until shown playerselectwindow 5000
            )");
        }
        // Leaves the network pages, so that the second round can enter the lobby from the start.
        Open(Action_MainMenu);
    }
}

// Nobody can come back for it.
TEST_F(HandOffTest, ASessionThatIsNotTakenBackEndsWithTheProgram)
{
    Peer& ben = Invite("Ben");
    ben.EnterLobby();
    EnterLobby("Ana");
    CreateGame(MakeSetup("Dawn"));
    ben.JoinGame("Dawn");
    // Ben must see both players first; otherwise the count of 1 at the end could be one from
    // before Ana was known to him.
    ASSERT_TRUE(Await([&] { return ben.IsInGame() && ben.CountPlayers() == 2; }));
    Launch();
    EXPECT_FALSE(ben.IsHost());
    // Without the record the shell has no ticket for the session, so closing the program has to
    // end it.
    m_record = {};
    Play("close");
    // Seen from Ben's side: if Ana's player stayed behind, he would still count 2 and would not
    // become the host.
    EXPECT_TRUE(Await([&] { return ben.CountPlayers() == 1 && ben.IsHost(); }));
}
