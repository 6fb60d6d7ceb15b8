/*
 * Tests the lists that turn reports from the session layer into rows. A report goes to
 * OnNetMessage, the list compares its set key with its own, and the row calls that follow are
 * gathered by ToldRows as text. Marks such as muted or kicked come from global lists and not from
 * the reports, so they must outlast an update. Further tests cover the choice of a lobby, the
 * queue when a session is left, damaged packets and the flags of a session.
 */
#include "net/net_test.h"
#include "net/player_lists.h"
#include "net/server.h"
#include "net/session_lists.h"
#include "net/subscriptions.h"
#include "support/mutation.h"

using veln::Change;

static const NetKeyData k_Sessions { 1, { veln::k_ClassSession } };
static const NetKeyData k_Servers { 1, { veln::k_ClassServer } };

namespace {

// As a window binds its list to the session that is open.
class SessionPlayers : public ToldRows<NetPlayerList, NetPlayer>
{
public:
    SessionPlayers() { SetListKey(NetKeyData::OfPlayersIn(k_SomeSession)); }
};

veln::SessionFields MakeSession(std::string_view name, u16 players = 1, i16 order = 0)
{
    veln::SessionFields session;
    veln::TakeText(session.name, name);
    session.players = players;
    session.order = order;
    return session;
}

} // namespace

using RecordListTest = NetTest;

TEST_F(RecordListTest, RowsFollowThePlayersOfOneSession)
{
    SessionPlayers list;
    const NetPlayer ana = MakePlayer(1, "Ana"), ben = MakePlayer(2, "Ben");
    EXPECT_TRUE(list.OnNetMessage(MakePlayerDelta(Change::Created, ana)));
    EXPECT_TRUE(list.OnNetMessage(MakePlayerDelta(Change::Changed, ben))); // its beginning was missed
    // A second creation of a known key updates the row instead of adding another, hence \"=Ana\"
    // in the news.
    EXPECT_TRUE(list.OnNetMessage(MakePlayerDelta(Change::Created, ana)));
    EXPECT_FALSE(list.OnNetMessage(MakePlayerDelta(Change::Created, MakePlayer(3, "Cleo"), k_OtherSession)));
    EXPECT_EQ(list.TakeNews(), "+Ana +Ben =Ana");

    g_MuteList.Add(ben.GetKeyData());
    const NetKeyData players = NetKeyData::OfPlayersIn(k_SomeSession);
    // This message carries keys but no record. It makes the list look up the mute mark again and
    // update the row, and still it counts as not taken.
    EXPECT_FALSE(list.OnNetMessage(MakeKeyMessage(net_message::k_RowChanged, { players, ben.GetKeyData() })));
    EXPECT_TRUE(list.FindByKey(ben.GetKeyData())->GetMuted());
    // The report brings a whole new record without any mark, so the list has to set it again from
    // the mute list.
    EXPECT_TRUE(list.OnNetMessage(MakePlayerDelta(Change::Changed, ben)));
    EXPECT_TRUE(list.FindByKey(ben.GetKeyData())->GetMuted());

    EXPECT_TRUE(list.OnNetMessage(MakePlayerDelta(Change::Deleted, ana)));
    // The row is gone already, but the message is taken and RemoveRow is called once more. A
    // RemoveRow must therefore cope with a row it no longer has.
    EXPECT_TRUE(list.OnNetMessage(MakePlayerDelta(Change::Deleted, ana)));
    EXPECT_EQ(list.TakeNews(), "=Ben =Ben -Ana -Ana");
    EXPECT_FALSE(list.OnNetMessage(MakeKeyMessage(net_message::k_ListReset, { k_Servers }))); // any reset
    EXPECT_EQ(list.TakeNews(), "clear");
    EXPECT_TRUE(list.IsEmpty());
}

TEST_F(RecordListTest, GamesTellWhoWasThrownOut)
{
    ToldRows<NetGameList, NetGame> list;
    const auto tell = [&](Change change, const veln::SessionFields& game, u16 type = net_message::k_GameChanged) {
        return list.OnNetMessage(MakeDelta(type, change, k_Sessions, k_SomeSession, game));
    };
    veln::SessionFields foreign = MakeSession("Foreign");
    // A session of this type is not for the list of games, and neither is a report that comes as
    // k_LobbyChanged. Both are left for others.
    foreign.type = 1;
    EXPECT_FALSE(tell(Change::Created, foreign));
    EXPECT_FALSE(tell(Change::Created, MakeSession("Lobby"), net_message::k_LobbyChanged));
    EXPECT_TRUE(tell(Change::Created, MakeSession("Salt")));
    EXPECT_FALSE(list.FindByKey(k_SomeSession)->IsKicked());

    g_KickedFromList.Add(k_SomeSession);
    // Adding the key to the global list does not touch the row. Only this message makes the row
    // read the mark.
    list.OnNetMessage(MakeKeyMessage(net_message::k_RowChanged, { k_Sessions, k_SomeSession }));
    EXPECT_TRUE(list.FindByKey(k_SomeSession)->IsKicked());
    EXPECT_TRUE(tell(Change::Changed, MakeSession("Pepper")));
    EXPECT_TRUE(list.FindByKey(k_SomeSession)->IsKicked());

    // Unlike the player list above, the list of games clears itself only when the reset names its
    // own set, so this one for players leaves Salt where it is.
    list.OnNetMessage(MakeKeyMessage(net_message::k_ListReset, { NetKeyData::OfPlayersIn(k_SomeSession) }));
    EXPECT_EQ(list.TakeNews(), "+Salt =Salt =Pepper");
    list.OnNetMessage(MakeKeyMessage(net_message::k_ListReset, { k_Sessions }));
    EXPECT_EQ(list.TakeNews(), "clear");
}

TEST_F(RecordListTest, HiddenServersAreNotListed)
{
    ToldRows<NetServerList, NetServer> list;
    const auto tell = [&](Change change, u8 state) {
        veln::ServerFields server;
        veln::TakeText(server.name, "North");
        // With 100 here the server is hidden: its creation is taken but adds no row. The first
        // change to 0 then adds it, the second updates it, and the deletion removes the row
        // although the state is 100 again.
        server.unused4[0] = state;
        return list.OnNetMessage(MakeDelta(net_message::k_ObjectChanged, change, k_Servers, { 2, { 10, 1 } }, server));
    };
    EXPECT_TRUE(tell(Change::Created, 100));
    EXPECT_EQ(list.TakeNews(), "");
    EXPECT_TRUE(tell(Change::Changed, 0));
    EXPECT_TRUE(tell(Change::Changed, 0));
    EXPECT_TRUE(tell(Change::Deleted, 100));
    EXPECT_EQ(list.TakeNews(), "+North =North -North");
    EXPECT_FALSE(tell(static_cast<Change>(7), 100));
}

TEST_F(RecordListTest, TheFullestLobbyWithRoomIsTheBest)
{
    struct Lobby
    {
        u16 freeSlots;
        i16 order;
        bool isBad = false;
    };
    // The rows fit one pass in which a later lobby replaces the best so far if it is fuller or has
    // a lower order. In the second row lobby 1 beats 0 with 2 free slots against 5, then 2 beats 1
    // with order 1 against 9. In the third row 1 stays, as 2 has the same order and more room.
    // Full and bad lobbies are passed over.
    const struct
    {
        std::vector<Lobby> lobbies;
        const char* best;
    } k_Cases[] = {
        { {}, "" },
        { { { 5, 3 }, { 2, 9 }, { 4, 1 } }, "2" }, // a lower order beats a fuller lobby
        { { { 5, 3 }, { 2, 9 }, { 4, 9 } }, "1" },
        { { { 0, 1 }, { 9, 9 }, { 1, 2, true } }, "1" },
        { { { 0, 1 }, { 1, 2, true } }, "" },
    };
    for (const auto& c : k_Cases) {
        NetSessionList list;
        for (const Lobby& lobby : c.lobbies) {
            // The count before the row is added serves as both key and name, so no lobby replaces
            // another and the winner can be told by its place.
            const u8 number = static_cast<u8>(list.GetCount());
            // Free slots are given as players: 5 free slots become 30 - 5 = 25 players.
            const auto block = MakeSession(std::to_string(number), 30 - lobby.freeSlots, lobby.order);
            list.ReplaceOrAdd(NetLobby(block, { 1, { number } }, 0))->SetBad(lobby.isBad);
        }
        const NetLobby* const best = list.FindBestLobby();
        EXPECT_EQ(best != nullptr ? best->GetName() : "", c.best);
    }
}

TEST_F(RecordListTest, LeavingASessionDropsOnlyReportsOnItsPlayers)
{
    const NetPlayer ana = MakePlayer(1, "Ana");
    PostNetMessage(MakePlayerDelta(Change::Created, ana));
    PostNetMessage(NetMessage(net_message::k_InLobby));
    PostNetMessage(MakePlayerDelta(Change::Created, ana, k_OtherSession));
    PostNetMessage(MakePlayerDelta(Change::Deleted, ana));
    // The call fails, but the two reports on this session's players leave the queue, creation and
    // deletion alike. The other two messages keep their order.
    EXPECT_EQ(WatchPlayers(false, k_SomeSession), 1); // not connected
    ASSERT_EQ(g_NetMessageQueue.GetCount(), 2u);
    EXPECT_EQ(g_NetMessageQueue.TakeFirst()->GetType(), net_message::k_InLobby);
    EXPECT_EQ(NetDelta(*g_NetMessageQueue.TakeFirst()).set, NetKeyData::OfPlayersIn(k_OtherSession));

    EXPECT_EQ(WatchServers(false), 1); // and empties the list all the same
    ASSERT_EQ(g_NetMessageQueue.GetCount(), 1u);
    EXPECT_EQ(g_NetMessageQueue.TakeFirst()->GetType(), net_message::k_ListReset);
}

TEST_F(RecordListTest, DamagedReportsAreHarmless)
{
    SessionPlayers players;
    NetGamePlayerList teams;
    ToldRows<NetGameList, NetGame> games;
    const auto hear = [&](std::span<const u8> packet) {
        // A message type takes two bytes, so anything shorter cannot be made into a message.
        if (packet.size() < sizeof(u16))
            return; // the session layer drops it
        const NetMessage message = NetMessage::FromPacket(packet, 0);
        players.OnNetMessage(message);
        teams.OnNetMessage(message);
        games.OnNetMessage(message);
        for (const auto& player : players) {
            EXPECT_LT(player->GetName().size(), 24u);
            EXPECT_LE(player->GetBlob().size(), 16u);
        }
    };
    // 23 characters are the longest name that the checks above allow, so damage at its end would
    // show as a name that runs too far.
    ReadDamaged(MakePlayerDelta(Change::Created, MakePlayer(1, std::string(23, 'x'), 2)).GetBuffer(), hear);
    ReadDamaged(MakeDelta(net_message::k_GameChanged, Change::Created, k_Sessions, k_SomeSession, MakeSession("Salt"))
                    .GetBuffer(),
        hear);
}

TEST(NetSession, LobbyMarkTakesTheTeamsWithIt)
{
    NetGame game;
    EXPECT_TRUE(game.IsClosed());
    game.SetTeamCount(2);
    game.SetLaunched(true);
    EXPECT_FALSE(game.IsLobby());
    // The lobby mark overwrites the team count with 31, and taking it off leaves 0: the 2 from
    // before is lost. The launched mark is not touched.
    game.SetLobby(true);
    EXPECT_EQ(game.GetTeamCount(), 31);
    game.SetLobby(false);
    EXPECT_EQ(game.GetTeamCount(), 0);
    EXPECT_TRUE(game.IsLaunched());

    NetGame byWord; // some lobbies are known only by their word
    byWord.SetTeamCount(31);
    EXPECT_TRUE(byWord.IsLobby());
    // The count of 31 makes a lobby only as long as the session is not launched.
    byWord.SetLaunched(true);
    EXPECT_FALSE(byWord.IsLobby());
    EXPECT_EQ(NetLobby().GetFlags(), 0x51);
}
