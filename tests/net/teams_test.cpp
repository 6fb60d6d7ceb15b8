/*
 * Plays the host of a two-team game by hand and checks how NetGamePlayerList shares out teams and
 * captains. Packets from the real server go into that list; what it has to say to the host's own
 * player comes back through g_NetMessageQueue, is applied to g_NetLocalPlayer and is published
 * again. The peers then report the teams as they see them. The session, the current game and the
 * local player are globals, so the fixture must set them up before anyone joins. The last test
 * checks instead which records answer a newcomer's introduction.
 */
#include "net/ai_players.h"
#include "net/net_test.h"
#include "net/player_lists.h"
#include "net/player_stats.h"
#include "support/server_test.h"

// A game of two teams on a real server. Of its host there is only the list that manages them, and his own player.
class TeamsTest : public ServerTest
{
protected:
    // The opening goes in stages: dpOpen leads to OnOpen, which creates the player, and OnPlayer
    // stores him. The final Play without peers gives these answers time to arrive before a test
    // begins.
    TeamsTest()
    {
        g_NetState = net_state::k_InSession;
        veln::dpFileInfo transport { "veln/lan.txt" };
        veln::dpCreate(&g_hNetSession, &transport, nullptr, nullptr);
        g_NetIsHost = true;
        g_CurrentGame.SetName("Salt");
        g_CurrentGame.SetFlags(k_NewSessionFlags);
        g_CurrentGame.SetTeamCount(2);
        const veln::SessionBlock game = g_CurrentGame.GetBlock();
        veln::dpOpen(g_hNetSession, &game, &OnOpen, nullptr);
        Play({});
    }
    ~TeamsTest() override { veln::dpDestroy(g_hNetSession); }

    static void OnOpen(const veln::SessionBlock* block, void*)
    {
        ASSERT_NE(block, nullptr);
        // The block that comes back replaces the local one before the key is renewed, because the
        // request for the players' changes is built from that key.
        g_CurrentGame.SetBlock(veln::ToFields(*block));
        g_CurrentGame.UpdateKey();
        veln::dpCreatePlayer(g_hNetSession, &OnPlayer, nullptr, "Host");
        const NetKeyData players = NetKeyData::OfPlayersIn(g_CurrentGame.GetKeyData());
        veln::dpRequestObjectDeltas(g_hNetSession, true, players.GetBytes());
    }
    static void OnPlayer(u16 id, const char* name, void*) { g_NetLocalPlayer = MakePlayer(id, name); }

    void Play(std::initializer_list<Peer*> peers, u32 ms = 3000)
    {
        // The default of 3000 ms makes 300 turns. In each the peers act first, then the list hears
        // the packets, and its orders to the host are obeyed in the same turn.
        for (u32 time = 0; time < ms; time += 10) {
            m_machine.GetClock().Wait(10);
            for (Peer* peer : peers)
                peer->Step();
            Receive();
            while (const auto message = g_NetMessageQueue.TakeFirst())
                Obey(*message);
        }
    }

    void Receive()
    {
        u16 from, to;
        u8 packet[255];
        u32 size = sizeof packet;
        // The size goes in as the room in the buffer and comes back as the packet's length.
        // Without the reset to 255, a short packet would leave too little room for the next one.
        for (; veln::dpReceive(g_hNetSession, &from, &to, packet, &size) == 0; size = sizeof packet)
            m_teams.OnNetMessage(NetMessage::FromPacket({ packet, size }, from));
    }

    // What the host's list tells his own player.
    static void Obey(const NetMessage& message)
    {
        if (message.GetType() == net_message::k_NewTeam)
            g_NetLocalPlayer.SetTeam(message.GetData()[0]);
        if (message.GetType() == net_message::k_Captain)
            g_NetLocalPlayer.SetCaptain(message.GetData()[0] != 0);
        // Published after every message, even one that changes neither team nor mark.
        veln::dpSetPlayerBlob(g_hNetSession, g_NetLocalPlayer.GetId(), g_NetLocalPlayer.GetBlob());
    }

    // As a player sees them: "Host1* Ben2* Cleo1", captains with an asterisk.
    static std::string GetTeams(const Peer& witness)
    {
        std::string teams;
        for (const char* name : { "Host", "Ben", "Cleo", "Dan" }) {
            const veln::PlayerFields* const block = witness.FindPlayer(name);
            // Whoever the witness does not see is left out, so a player who has gone shortens the
            // string.
            if (block == nullptr)
                continue;
            const NetPlayer player(*block);
            teams += (teams.empty() ? "" : " ") + player.GetName() + std::to_string(player.GetTeam());
            teams += player.IsCaptain() ? "*" : "";
        }
        return teams;
    }

    NetGamePlayerList m_teams;
};

TEST_F(TeamsTest, StayEvenAndEachHasOneCaptain)
{
    Peer ben("Ben"), cleo("Cleo"), dan("Dan");
    ben.JoinGame("Salt");
    Play({ &ben });
    EXPECT_EQ(GetTeams(ben), "Host1* Ben2*");
    cleo.JoinGame("Salt");
    Play({ &ben, &cleo });
    dan.JoinGame("Salt");
    Play({ &ben, &cleo, &dan });
    EXPECT_EQ(GetTeams(dan), "Host1* Ben2* Cleo1 Dan2");

    cleo.SetTeam(2);
    Play({ &ben, &cleo, &dan });
    // Cleo's own choice stands although it makes one against three; only newcomers are shared out
    // evenly.
    EXPECT_EQ(GetTeams(dan), "Host1* Ben2* Cleo2 Dan2");
    ben.EnterLobby();
    Play({ &ben, &cleo, &dan });
    EXPECT_EQ(GetTeams(dan), "Host1* Cleo2* Dan2") << "the one who has been there for longest";

    cleo.SetReady(true);
    Play({ &ben, &cleo, &dan }, 10000); // pings repeat what players are
    EXPECT_EQ(GetTeams(dan), "Host1* Cleo2* Dan2");
    // Dan has never said that he is ready.
    EXPECT_FALSE(m_teams.AreAllReady());
    EXPECT_EQ(m_teams.CountTeam(2), 2);
}

TEST_F(TeamsTest, StayEvenWhenAllComeAtOnce)
{
    Peer ben("Ben"), cleo("Cleo"), dan("Dan");
    ben.JoinGame("Salt");
    cleo.JoinGame("Salt");
    dan.JoinGame("Salt");
    Play({ &ben, &cleo, &dan }, 10000);
    // The same teams as when they come one after another.
    EXPECT_EQ(GetTeams(ben), "Host1* Ben2* Cleo1 Dan2");
}

TEST_F(TeamsTest, ACaptainWhoJoinsAnotherTeamLeavesHisPlaceToSomebodyElse)
{
    Peer ben("Ben"), cleo("Cleo");
    ben.JoinGame("Salt");
    Play({ &ben });
    cleo.JoinGame("Salt");
    Play({ &ben, &cleo });
    g_NetLocalPlayer.SetTeam(2); // the host's own mark is free: nobody else takes it away
    // k_Launch matches neither branch of Obey, so this merely publishes the team set above.
    Obey(NetMessage(net_message::k_Launch));
    Play({ &ben, &cleo });
    EXPECT_EQ(GetTeams(ben), "Host2 Ben2* Cleo1*");
}

// What the records tell a newcomer, as it arrives.
TEST_F(TeamsTest, NewcomersAreToldTheGameAndWhoIsInIt)
{
    NetAIPlayers aiPlayers;
    for (const char* name : { "Bot", "Robot" }) {
        NetAIPlayer player;
        // The player is added at the end of each turn, before NextKey is asked again for the
        // second one.
        player.SetKeyData(aiPlayers.NextKey());
        player.SetName(name);
        player.Write();
        aiPlayers.ReplaceOrAdd(player);
    }
    NetPlayerStats stats;
    PlayerStatRecord stat;
    stat.Write();
    stats.ReplaceOrAdd(stat);
    g_CurrentGame.SetDescription("at dawn");
    g_CurrentGame.Write();

    Program guest;
    const veln::SessionBlock game = g_CurrentGame.GetBlock();
    guest.Open(&game);
    Play({}, 100);
    guest.Receive();
    guest.CreatePlayer("Guest");
    Play({}, 100);
    guest.Receive();
    // Drops what came with entering, so that only the answers to the introduction are compared
    // below.
    guest.TakeNews();
    const NetMessage introduction(net_message::k_Introduction, guest.id);
    EXPECT_TRUE(g_CurrentGame.AnswerRequest(introduction));
    EXPECT_TRUE(aiPlayers.OnRequest(introduction));
    EXPECT_TRUE(stats.OnRequest(introduction));
    Play({}, 100);
    guest.Receive();
    // The game answers with the first two, each of the two AI players with a 116e, and the
    // statistics with the last.
    EXPECT_EQ(guest.TakeNews(), "056e 066e 116e 116e 146e");

    // Fourth from the end of those five packets, which is the 066e.
    const auto& rules = guest.packets[guest.packets.size() - 4];
    // Emptied first, so that the description can only come from the packet.
    g_CurrentGame = NetGameRecord();
    EXPECT_TRUE(g_CurrentGame.OnNetMessage(NetMessage::FromPacket(rules, 0)));
    EXPECT_EQ(g_CurrentGame.GetDescription(), "at dawn");
}
