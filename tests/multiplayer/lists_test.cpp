/*
 * Tests the lists that show the records of the network session and keep some of them in files.
 * NetListTest makes each kind of list from one layout and turns its rows into text, so that a
 * whole row can be compared at once. On it build the fixtures for sorted tables, for the mouse,
 * and for records in files. Rows change in three ways: through broadcasts, through messages handed
 * to one list, and through direct calls. The file tests save with one list and read with a new
 * one, so that they see the file and not the memory of the first.
 */
#include "multiplayer/lists/net_lists.h"

#include "controls/static.h"
#include "controls/switch.h"
#include "net/net_func.h"
#include "net/net_test.h"
#include "support/child_process.h"
#include "support/full_disk.h"
#include "support/mutation.h"
#include "support/ui_test.h"

#include <climits>
#include <filesystem>

using veln::Change;

// Positions for the mouse are computed from these. They have to fit k_List: its 100 pixels hold
// four rows of 25, and its heads are 60 wide.
static constexpr i32 k_RowHeight = 25, k_ColumnWidth = 60;
// The list ends at x 300, so 400 is outside. The height is that of a row all the same: 50 + 25 +
// 12 = 87.
static constexpr POINT k_Beside { 400, 87 }; // the second row

// 300 x 100 below its heads: four rows and five columns.
static const std::string k_List = R"(
    int ypix 50
    int widthpix 300
    int heightpix 100
    item {
    }
    header {
        switch0 {
            int widthpix 60
            int heightpix 20
        }
        switch1 {
            int widthpix 60
            int heightpix 20
            int numstates 2
        }
    }
)";

// The middle of a row, counted from 0: row 2 is at 50 + 50 + 12 = 112. Row 3 still lies within the
// list, whether or not a record fills it.
static POINT PointAtRow(i32 row)
{
    return { 30, 50 + k_RowHeight * row + k_RowHeight / 2 };
}

class NetListTest : public ControlTest
{
protected:
    // The picture and the texts have to be there before a list is made. The text for a missing
    // ping is too long on purpose, to show where the column cuts it. "Host " and "Captain " end
    // with a space because the name follows directly.
    NetListTest()
    {
        WriteGameFile("true.bmp", MakeDot());
        AddLayout(R"(
            lobby.pingna {
                string text "too long for its column"
            }
            host.shorttypes {
                string string0 "Duel"
                string string1 "Alone"
            }
            host.playertypes {
                string string0 "Host "
                string string1 "Captain "
            }
        )");
    }

    template <class List> List& MakeList() { return Make<List>(k_List); }

    // What the player sees of a row: "yes" for a mark, all in brackets where the letters are bold.
    static std::string Read(const ozu_Control& row)
    {
        // The row itself carries the first column and its children the others, so the first cell
        // is read from the row.
        std::string cells = ReadCell(row);
        for (const ozu_Region* cell : row.GetChildren())
            cells += " | " + ReadCell(static_cast<const ozu_Control&>(*cell));
        return cells;
    }
    static std::vector<std::string> ReadRows(const ozu_ListBox& list)
    {
        std::vector<std::string> rows;
        for (const ozu_Region* row : list.GetItemContainer().GetChildren())
            rows.push_back(Read(static_cast<const ozu_Control&>(*row)));
        return rows;
    }

    // Shows one record in a list of its own. The row is copied into a string before the list goes,
    // because its controls go with it. Without the delete, the lists of all cases would lie on top
    // of each other.
    template <class List> std::string Show(const typename List::Record& record)
    {
        List& list = MakeList<List>();
        list.AddRow(record);
        const std::string row = Read(*list.GetItem(0));
        delete &list;
        return row;
    }

private:
    static std::string ReadCell(const ozu_Control& cell)
    {
        // A picture counts before any text: a cell with a mark reads "yes" whatever its letters
        // say.
        if (cell.GetImage(0, ImageState::Normal) != nullptr)
            return "yes";
        const bool isBold = cell.GetTextStyle().fontName == "arialbd.ttf";
        return isBold ? "[" + std::string(cell.GetText()) + "]" : cell.GetText();
    }

    // A picture of one pixel.
    static std::string MakeDot()
    {
        // A bitmap file has a head of 54 bytes, and each row of pixels is filled up to a multiple
        // of 4: one pixel of 3 bytes takes 4.
        constexpr u32 k_Head = 54, k_Row = 4;
        ByteWriter file;
        file.WriteText("BM");
        // "BM" and 14 values of 4 bytes make 58 bytes, the head and one row. Two fields of 16 bits
        // share a value: with the lowest byte first, 24 << 16 | 1 is one plane followed by 24 bits
        // for a pixel. The last value is the pixel.
        for (const u32 value :
            { k_Head + k_Row, 0u, k_Head, 40u, 1u, 1u, 24u << 16 | 1u, 0u, k_Row, 0u, 0u, 0u, 0u, 0u })
            file.WriteU32(value);
        return { file.GetBytes().begin(), file.GetBytes().end() };
    }
};

// ---- what a row shows -----------------------------------------------------------------------------------------------

static NetPlayer MakeGamePlayer(std::string_view name, u8 flags, u32 deltaFlags, u16 ping, u32 threat = 0)
{
    // The flags are the first byte of the player's blob, hence its length of 1. The delta flags
    // are no part of the block and go in beside it.
    veln::PlayerFields block;
    block.id = 7;
    block.blobLength = 1;
    block.blob[0] = flags;
    NetPlayerProfile player(NetPlayer(block, deltaFlags, ping));
    player.SetName(name);
    // With 0 the profile is left without a threat, as that of a player who has not told any.
    if (threat != 0)
        player.SetGearThreat(threat);
    return player;
}

// There are 8 places, so 3 players leave the session open and 8 fill it. Flags of 0 close it
// whatever the number.
static veln::SessionFields MakeSession(u16 players, u16 flags = veln::k_AdmitsPlayers)
{
    veln::SessionFields block;
    veln::TakeText(block.name, "Dawn");
    block.players = players;
    block.mostPlayers = 8;
    block.flags = flags;
    return block;
}

// Each case changes one or two points of an open game with 3 of 8 players, so a mark in its row
// comes from that change.
static NetGame MakeGame(const std::function<void(NetGame& game)>& change)
{
    NetGame game(MakeSession(3), {}, 0);
    change(game);
    return game;
}

// Each counter holds its own number, so a row tells which counter a column shows: "6 | 7 | 5" are
// counters 6, 7 and 5. Counter 10 is a time and gets its value after the loop, which would put 10
// there: 3725 seconds are 3600 + 120 + 5, shown as " 1. 2. 5".
static PlayerStatRecord MakeStat(u16 id, std::string_view name)
{
    PlayerStatRecord stat;
    stat.SetPlayerId(id);
    stat.SetName(name);
    stat.SetTeam(2);
    for (i32 number = 1; number <= 10; ++number)
        stat.SetCounter(number, number);
    stat.SetCounter(10, 3725);
    return stat;
}

TEST_F(NetListTest, RowsShowTheirRecords)
{
    using enum veln::PlayerFlag;
    using enum veln::DeltaFlag;
    veln::ServerFields server;
    veln::TakeText(server.name, "Kettle");
    server.ping = 40;
    server.players = 12;
    nf_GameSetup setup;
    setup.SetName("Dawn");
    // Muted, with a ping of 7. The list of players in the lobby marks him, while the plain list of
    // profiles shows his name alone.
    NetPlayer muted = MakeGamePlayer("Ben", 0, 0, 7);
    muted.SetMuted(true);
    // One byte holds both marks and the team, here 2, which the list for teams shows in its last
    // column.
    const u8 captain = k_IsReady | k_IsCaptain | 2;
    const PlayerStatRecord stat = MakeStat(1, "Ana");

    // A lobby is marked when it is full or admits nobody, and bold when it is the open one. A game
    // has three marks: for a password, for being launched, and for being closed to the player. The
    // last comes when he was kicked, when 3 of 3 places are taken, or when a launched game has a
    // ready check; launched alone does not set it. A type without a text leaves its cell empty.
    // The threat 0x80000000 is shown as a signed number.
    const struct
    {
        std::string shown, expected;
    } k_Cases[] = {
        { Show<ServerListBox>(NetServer(server, {})), "Kettle | 12 | 40" },
        { Show<PlayerListBox>(NetPlayerProfile(muted)), "Ben" },
        { Show<GameListBox>(setup), "Dawn | Duel" },

        { Show<LobbyListBox>(NetLobby(MakeSession(3), {}, 0)), " | Dawn | 3" },
        { Show<LobbyListBox>(NetLobby(MakeSession(8), {}, k_IsInOpenSession)), "yes | [Dawn] | [8]" },
        { Show<LobbyListBox>(NetLobby(MakeSession(3, 0), {}, 0)), "yes | Dawn | 3" },

        { Show<LobbyGameListBox>(MakeGame([](NetGame&) {})), "Dawn |  |  |  | 3 | Duel" },
        { Show<LobbyGameListBox>(MakeGame([](NetGame& game) { game.SetPassword("x"); })),
            "Dawn | yes |  |  | 3 | Duel" },
        { Show<LobbyGameListBox>(MakeGame([](NetGame& game) { game.SetLaunched(true); })),
            "Dawn |  | yes |  | 3 | Duel" },
        { Show<LobbyGameListBox>(MakeGame([](NetGame& game) {
             game.SetLaunched(true);
             game.SetReadyCheck(true);
         })),
            "Dawn |  | yes | yes | 3 | Duel" },
        { Show<LobbyGameListBox>(MakeGame([](NetGame& game) { game.SetKicked(true); })),
            "Dawn |  |  | yes | 3 | Duel" },
        { Show<LobbyGameListBox>(MakeGame([](NetGame& game) { game.SetMaxPlayers(3); })),
            "Dawn |  |  | yes | 3 | Duel" },
        { Show<LobbyGameListBox>(MakeGame([](NetGame& game) { game.SetUserData({ 9 }); })), "Dawn |  |  |  | 3 | " },

        { Show<LobbyPlayerListBox>(muted), "yes | Ben | 00007" },
        { Show<LobbyPlayerListBox>(MakeGamePlayer("Ana", 0, k_IsOwnPlayer, 0)), " | [Ana] | [too long for it]" },
        { Show<LaunchPlayerListBox>(MakeGamePlayer("Ana", captain, k_IsHost, 42, 610)),
            "yes | Host Ana | 00042 | 610" },
        { Show<LaunchPlayerListBox>(MakeGamePlayer("Ana", 0, k_IsOwnPlayer, 42, 0x80000000)),
            " | [Ana] | [00042] | [-2147483648]" },
        { Show<TeamPlayerListBox>(MakeGamePlayer("Ana", captain, k_IsHost, 42)),
            "yes | Host Captain Ana | 00042 | 0 | 2" },

        { Show<PlayerStatsListBox>(stat), "Ana | 1 | 2 | 3 | 4 |  1. 2. 5" },
        { Show<TeamStatsListBox>(stat), "Ana | 2 | 1 | 2 | 3 | 4 |  1. 2. 5" },
        { Show<BeaconStatsListBox>(stat), "Ana | 6 | 7 | 5" },
        { Show<FlagStatsListBox>(stat), "Ana | 2 | 6 | 7 | 8 | 9 | 5" },
    };
    for (const auto& c : k_Cases)
        EXPECT_EQ(c.shown, c.expected);
}

TEST_F(NetListTest, TheConnectionsAreThoseOfTheSessionLayer)
{
    // No session layer is set at this point. The list has to be made all the same, with no rows.
    auto& none = MakeList<ConnectionListBox>();
    EXPECT_EQ(none.GetRowCount(), 0);

    // The files have to be written before the layer is created, which finds its transports in
    // them.
    WriteGameFile("veln/a.txt", "lan Local network\n127.0.0.1 This machine\n");
    WriteGameFile("veln/b.txt", "internet Internet\n127.0.0.1 0 This machine\n");
    NETFunc layer;
    // Set just while the list is made. The layer is a local object, and the global pointer must
    // not outlast it.
    g_pNETFunc = &layer;
    auto& list = MakeList<ConnectionListBox>();
    g_pNETFunc = nullptr;
    // The capitals belong to the row alone: the transport below keeps its name as the file spells
    // it.
    EXPECT_EQ(ReadRows(list), (std::vector<std::string> { "LOCAL NETWORK", "INTERNET" }));
    EXPECT_EQ(list.GetSelectedRecord()->GetKind(), NetTransport::k_Lan);
    EXPECT_EQ(layer.GetTransports().GetAt(0)->GetName(), "Local network");
}

TEST_F(NetListTest, RowsFollowThePlayers)
{
    auto& list = MakeList<LobbyPlayerListBox>();
    // From here on the list follows this session and passes over changes in others.
    list.ShowPlayersOf(k_SomeSession);
    const NetPlayer ana = MakePlayer(1, "Ana"), ben = MakePlayer(2, "Ben");
    const auto tell = [&](Change change, const NetPlayer& player, u32 flags = 0) {
        NetListener::BroadcastAll(MakePlayerDelta(change, player, k_SomeSession, flags));
    };
    tell(Change::Created, ana, veln::k_IsOwnPlayer);
    tell(Change::Created, ben);
    // The list of muted players does not tell the rows. Ben's mark comes with the next change that
    // is told about him, hence the line after this, and it goes in the same way further down.
    g_MuteList.Add(ben.GetKeyData());
    tell(Change::Changed, ben);
    EXPECT_EQ(
        ReadRows(list), (std::vector<std::string> { " | [Ana] | [too long for it]", "yes | Ben | too long for it" }));
    g_MuteList.DeleteAll();
    tell(Change::Changed, ben);
    // Told again without the mark of the own player: Ana's row has to lose its bold letters, so a
    // change replaces the flags too.
    tell(Change::Changed, ana);
    EXPECT_EQ(ReadRows(list), (std::vector<std::string> { " | Ana | too long for it", " | Ben | too long for it" }));

    list.SelectRecord(ben.GetKeyData());
    EXPECT_EQ(list.GetSelectedRecord()->GetName(), "Ben");

    // Who hears that a row is let go still finds all records: somebody may point to one of them.
    std::size_t recordsThen = 0;
    // Notes how many records the list has while it reports, not afterwards.
    const auto count = [&](ozu_Control*, i32, std::intptr_t) { recordsThen = list.GetCount(); };
    list.SetCallback(count, nullptr);
    tell(Change::Deleted, ben);
    EXPECT_EQ(recordsThen, 2u);
    EXPECT_EQ(list.GetSelectedRecord(), nullptr);
    EXPECT_FALSE(list.HasRow(ben.GetKeyData()));

    // The same rule when every row goes at once: Ana is chosen, the list turns to another session,
    // and her record is still counted during the report.
    list.SelectItem(0);
    list.ShowPlayersOf(k_OtherSession);
    EXPECT_EQ(recordsThen, 1u);
    EXPECT_EQ(list.GetRowCount(), 0);
    // A player of the session that was shown before. The list must not take her back.
    tell(Change::Created, ana);
    EXPECT_EQ(list.GetRowCount(), 0);
    NetListener::BroadcastAll(MakePlayerDelta(Change::Created, ana, k_OtherSession));
    EXPECT_EQ(list.GetRecordOfRow(0)->GetName(), "Ana");
}

TEST_F(NetListTest, StatisticsReachAllTables)
{
    // All four listen at the same time, so each message has to reach every table and not stop at
    // the first that takes it.
    ozu_ListBox* const k_Lists[] = { &MakeList<PlayerStatsListBox>(), &MakeList<TeamStatsListBox>(),
        &MakeList<BeaconStatsListBox>(), &MakeList<FlagStatsListBox>() };
    // The record is taken by value because Write changes it, and the cases are constant.
    const auto tell = [](u16 type, PlayerStatRecord stat) {
        stat.Write();
        return NetListener::BroadcastAll(NetMessage(type, stat.GetPacked()));
    };
    const PlayerStatRecord ana = MakeStat(1, "Ana"), ben = MakeStat(2, "Ben");
    // The steps build on one another, so their order matters: rows is the count after the message.
    // A change for an unknown player adds him, 1 + 1 = 2; removing Ana leaves 1, and removing her
    // again changes nothing. A new game empties the tables, whoever the message names.
    const struct
    {
        const char* what;
        u16 type;
        PlayerStatRecord stat;
        i32 rows;
    } k_Cases[] = {
        { "a new one", net_message::k_Statistics, ana, 1 },
        { "the same again", net_message::k_Statistics, ana, 1 },
        { "a change of somebody unknown", net_message::k_StatisticsChanged, ben, 2 },
        { "one goes", net_message::k_StatisticsRemoved, ana, 1 },
        { "who is gone already", net_message::k_StatisticsRemoved, ana, 1 },
        { "a new game", net_message::k_GameOpened, ana, 0 },
        { "and its first player", net_message::k_Statistics, ana, 1 },
    };
    for (const auto& c : k_Cases) {
        EXPECT_TRUE(tell(c.type, c.stat)) << c.what;
        for (const ozu_ListBox* list : k_Lists)
            EXPECT_EQ(list->GetRowCount(), c.rows) << c.what;
    }
    // A message of another type is not taken by anyone, which the result of the broadcast tells.
    EXPECT_FALSE(tell(net_message::k_Chat, ana));
}

TEST_F(NetListTest, ALayoutMayLackParts)
{
    i32 result = result::k_Ok;
    // The leading colons choose the function that reports a result, not the fixture's method of
    // the same name. A place that the layout does not have gives no list, and the result says so.
    EXPECT_EQ(::Make<LobbyListBox>(&result, 1, "window.nothing", nullptr, nullptr), nullptr);
    EXPECT_NE(result, result::k_Ok);

    // This layout has no item to make rows from. Adding a record then must do no more than leave
    // the list without rows.
    auto& list = Make<PlayerStatsListBox>();
    list.AddRow(MakeStat(1, "Ana"));
    EXPECT_EQ(list.GetRowCount(), 0);
}

// ---- in order -------------------------------------------------------------------------------------------------------

class SortedListTest : public NetListTest
{
protected:
    SortedListTest()
        : m_list(MakeList<BeaconStatsListBox>())
    { }

    // A player is told from the others by the first two letters of his name.
    void Tell(const char* name, i32 value)
    {
        // The first letter is the high byte and the second the low one: "Eve" has 0x4576. Names
        // used together must differ in these letters. Case counts, so "bo" and "BO" are two
        // players, and telling a name again changes the player who is there.
        PlayerStatRecord stat = MakeStat(static_cast<u16>(name[0] << 8 | name[1]), name);
        // Counter 6 is what this table shows in column 1, the one the tests sort by.
        stat.SetCounter(6, value);
        stat.Write();
        m_list.OnNetMessage(NetMessage(net_message::k_Statistics, stat.GetPacked()));
    }

    // Every name is followed by a space, the last one too, and so are the expected texts.
    std::string GetNames() const
    {
        std::string names;
        for (i32 row = 0; row < m_list.GetRowCount(); ++row)
            names += m_list.GetRecordOfRow(row)->GetName() + ' ';
        return names;
    }
    void ClickHead(i32 column)
    {
        // A point near the left edge of the head, in the 20 pixels above the rows: x is 15 for
        // column 0 and 75 for column 1.
        Click(10 + k_ColumnWidth * column + 5, 40);
        Run(300); // no double click
    }
    // 0 is a head that does not sort, 1 sorts upward and 2 downward.
    i32 GetHeadState(i32 column) const
    {
        return static_cast<const ozu_Switch*>(m_list.GetHeader().GetChildAt(column))->GetState();
    }

    BeaconStatsListBox& m_list;
};

TEST_F(SortedListTest, AClickOnAHeadSortsByItsColumn)
{
    // The ends of i32 are among the values, since a comparison by subtraction would overflow:
    // INT_MIN - 7 does not fit. Eve and Ada are equal in their value, "bo" and "BO" in their name,
    // whose case does not count.
    const std::pair<const char*, i32> k_Players[]
        = { { "Eve", 7 }, { "bo", 0 }, { "Dan", INT_MIN }, { "Ada", 7 }, { "BO", -3 }, { "Cid", INT_MAX } };
    for (const auto& [name, value] : k_Players)
        Tell(name, value);
    // Chooses "bo". Each click moves the rows, and the choice has to stay with the record, not
    // with the row number.
    m_list.SelectItem(1);

    // The first click on a head sorts upward, the next one turns the order round, and another head
    // starts upward again and resets the first. Equal records keep the order they had on the page:
    // Eve stands before Ada in both directions, and "BO" before "bo" once the values have put him
    // there.
    const struct
    {
        i32 column;
        const char* names;
        i32 states[2];
    } k_Clicks[] = {
        { 1, "Dan BO bo Eve Ada Cid ", { 0, 1 } },
        { 1, "Cid Eve Ada bo BO Dan ", { 0, 2 } },
        { 1, "Dan BO bo Eve Ada Cid ", { 0, 1 } },
        { 0, "Ada BO bo Cid Dan Eve ", { 1, 0 } },
        { 0, "Eve Dan Cid BO bo Ada ", { 2, 0 } },
        { 1, "Dan BO bo Eve Ada Cid ", { 0, 1 } },
    };
    for (const auto& click : k_Clicks) {
        ClickHead(click.column);
        EXPECT_EQ(GetNames(), click.names);
        EXPECT_EQ(GetHeadState(0), click.states[0]);
        EXPECT_EQ(GetHeadState(1), click.states[1]);
        EXPECT_EQ(m_list.GetSelectedRecord()->GetName(), "bo");
    }
}

TEST_F(SortedListTest, AListStaysSorted)
{
    // Sorted while it is still empty: every player told from here on has to find his place by
    // himself.
    ClickHead(1);
    Tell("Eve", 7);
    Tell("Ana", 3);
    // Equal to Eve with 7, so he goes behind her, who was there first.
    Tell("Ben", 7);
    EXPECT_EQ(GetNames(), "Ana Eve Ben ");
    Tell("Eve", 1);
    EXPECT_EQ(GetNames(), "Eve Ana Ben ");
    // Row 1 is Ana. Her value of 9 takes her to the end, and the choice has to go with her.
    m_list.SelectItem(1);
    Tell("Ana", 9);
    EXPECT_EQ(GetNames(), "Eve Ben Ana ");
    EXPECT_EQ(m_list.GetSelectedRecord()->GetName(), "Ana");

    // The table has the columns 0 to 3. A click outside them changes nothing, and the order by
    // column 1 still holds for Cid: 8 goes between 7 and 9.
    for (const i32 missing : { -1, 4 })
        m_list.OnHeaderClick(missing, 0);
    Tell("Cid", 8);
    EXPECT_EQ(GetNames(), "Eve Ben Cid Ana ");
}

// ---- the mouse ------------------------------------------------------------------------------------------------------

class RightButtonTest : public NetListTest
{
protected:
    RightButtonTest()
        : m_list(MakeList<PlayerStatsListBox>())
    {
        // Three rows in a list with room for four, so a click into row 3 meets the list but no
        // record.
        for (u16 id = 1; id <= 3; ++id)
            m_list.OnNetMessage(Tell(net_message::k_Statistics, id));
        m_list.SelectItem(0);
        // Choosing a row above has left its own reports, which must not count for the test.
        TakeReports();
    }

    static NetMessage Tell(u16 type, u16 id)
    {
        PlayerStatRecord stat = MakeStat(id, "Ana");
        stat.Write();
        return NetMessage(type, stat.GetPacked());
    }

    // Of the list alone.
    std::vector<i32> TakeEvents()
    {
        // Reports of other controls are dropped. What was taken is gone, so the next call tells
        // what has happened since.
        std::vector<i32> events;
        for (const Report& act : TakeActs()) {
            if (act.control == &m_list)
                events.push_back(act.event);
        }
        return events;
    }

    void Press(POINT from, plat::Player::Button button)
    {
        // The page gets 30 ms to see the pointer at its new place before the button goes down
        // there.
        m_player.MoveTo(from);
        Run(30);
        m_player.Press(button);
        Run(30);
    }
    void Release(POINT to, plat::Player::Button button)
    {
        m_player.MoveTo(to);
        Run(30);
        m_player.Release(button);
        Run(600); // no double click
    }

    PlayerStatsListBox& m_list;
};

TEST_F(RightButtonTest, ChoosesARowToo)
{
    using enum plat::Player::Button;
    constexpr i32 k_Chosen = ozu_ListBox::k_Chosen, k_RightClicked = NetRowList::k_RightClicked,
                  k_Elsewhere = NetRowList::k_ClickedElsewhere;
    // The right button chooses the row it was pressed on, even when it is released beside the
    // list, and reports the click in any case that began within the list. Below the last row it
    // reports but leaves the choice alone. With either button, a press beside the list is reported
    // as elsewhere. A left press on a row chooses it as usual and is not elsewhere, though it ends
    // outside.
    const struct
    {
        const char* what;
        plat::Player::Button button;
        POINT from, to;
        i32 selected;
        std::vector<i32> events;
    } k_Cases[] = {
        { "another row", Right, PointAtRow(2), PointAtRow(2), 2, { k_RightClicked } },
        { "the same row stays", Right, PointAtRow(0), PointAtRow(0), 0, { k_RightClicked } },
        { "below the last row", Right, PointAtRow(3), PointAtRow(3), 0, { k_RightClicked } },
        { "released outside", Right, PointAtRow(1), k_Beside, 1, { k_RightClicked } },
        { "beside the list", Right, k_Beside, k_Beside, 0, { k_Elsewhere } },
        { "beside the list", Left, k_Beside, k_Beside, 0, { k_Elsewhere } },
        { "from a row", Left, PointAtRow(1), k_Beside, 1, { k_Chosen } },
    };
    for (const auto& c : k_Cases) {
        m_list.SelectItem(0);
        // Going back to row 0 may be reported too. These events are thrown away before the mouse
        // acts.
        TakeEvents();
        Press(c.from, c.button);
        // Pressing alone must not choose yet: the row changes when the button is released.
        EXPECT_EQ(m_list.GetSelectedIndex(), 0) << c.what;
        Release(c.to, c.button);
        EXPECT_EQ(m_list.GetSelectedIndex(), c.selected) << c.what;
        EXPECT_EQ(TakeEvents(), c.events) << c.what;
    }
}

TEST_F(RightButtonTest, SaysNothingWhileAnotherControlIsPressed)
{
    const auto& other = Make<ozu_Switch>("int xpix 400\n");
    // The left button stays down on the switch from here to the end, so the switch holds the mouse
    // while the right button is pressed and released over the list.
    Press({ other.GetX() + 5, other.GetY() + 5 }, plat::Player::Left);
    Press(PointAtRow(1), plat::Player::Right);
    Release(k_Beside, plat::Player::Right);
    EXPECT_EQ(TakeEvents(), std::vector<i32> {});
    EXPECT_EQ(m_list.GetSelectedIndex(), 0);
}

// The menu that follows must not be somebody else's.
TEST_F(RightButtonTest, TellsNothingWhenRowsHaveLeftMeanwhile)
{
    // First the pressed row, id 2, leaves, and id 3 moves up under the pointer: a report now would
    // mean another player. In the second round row 1 is id 3, which leaves as well, and the
    // pointer is over an empty place.
    for (const u16 leaving : { 2, 3 }) {
        Press(PointAtRow(1), plat::Player::Right);
        m_list.OnNetMessage(Tell(net_message::k_StatisticsRemoved, leaving));
        Release(PointAtRow(1), plat::Player::Right);
        EXPECT_EQ(TakeEvents(), std::vector<i32> {});
        EXPECT_EQ(m_list.GetSelectedIndex(), 0);
    }
}

// ---- records in files -----------------------------------------------------------------------------------------------

class NetFileTest : public NetListTest
{
protected:
    // A list reads its file when it is made, so each call gives what the file holds at that
    // moment.
    template <class List = PlayerListBox> List& Load() { return MakeList<List>(); }

    // The description and the threat do not show in a row of the list. They are set to see that
    // the file keeps them too.
    static NetPlayerProfile MakeProfile(std::string_view name)
    {
        NetPlayerProfile profile;
        profile.SetName(name);
        profile.SetDescription("From the dam");
        profile.SetMaxThreat(700);
        return profile;
    }

    // Leaves a file with these players.
    std::string SaveThree()
    {
        auto& list = Load();
        for (const char* name : { "Ana", "Ben", "Cleo" }) {
            NetPlayerProfile profile = MakeProfile(name);
            // Needs a variable of its own: AddOrUpdate writes the key it has given back into the
            // profile.
            list.AddOrUpdate(profile);
        }
        list.Save();
        delete &list;
        return ReadGameFile("players.cfg");
    }

    std::vector<std::string> LoadNames()
    {
        // Reads with a new list, so the names come from the file and not from what another list
        // still remembers.
        auto& list = Load();
        const auto names = ReadRows(list);
        delete &list;
        return names;
    }

    // Runs through damaged forms of a file. Whatever is left, the list must be made, hold no more
    // than the three records that were saved, and have its first row chosen, or none if it is
    // empty.
    template <class List> void ReadDamages(const char* name)
    {
        ReadDamaged(ReadGameFile(name), [&](std::span<const u8> bytes) {
            WriteGameFile(name, bytes);
            List& list = Load<List>();
            EXPECT_LE(list.GetRowCount(), 3);
            EXPECT_EQ(list.GetSelectedIndex(), list.IsEmpty() ? -1 : 0);
            delete &list;
        });
    }

    using Names = std::vector<std::string>;
    static inline const Names k_Three { "Ana", "Ben", "Cleo" };
};

TEST_F(NetFileTest, PlayersAndGamesAreThereAgain)
{
    // Without a file the list is empty, and that is no error.
    EXPECT_EQ(LoadNames(), Names {});
    SaveThree();
    auto& players = Load();
    EXPECT_EQ(ReadRows(players), k_Three);
    EXPECT_EQ(players.GetSelectedIndex(), 0);
    EXPECT_EQ(players.GetRecordOfRow(2)->GetDescription(), "From the dam");
    EXPECT_EQ(players.GetRecordOfRow(2)->GetMaxThreat(), 700u);

    // One who is known is changed, one who is not gets a key of his own.
    NetPlayerProfile ben = *players.GetRecordOfRow(1);
    ben.SetName("Bert");
    players.AddOrUpdate(ben);
    NetPlayerProfile dan = MakeProfile("Dan");
    // Three players are known, so Dan gets key 4. The reference returned is the record within the
    // list, not his copy here.
    NetPlayerProfile& stored = players.AddOrUpdate(dan);
    EXPECT_EQ(dan.GetKeyData(), (NetKeyData { 1, { 4 } }));
    EXPECT_EQ(players.FindByKey(dan.GetKeyData()), &stored);
    // The first row was chosen when the list was made, so this removes Ana.
    players.DeleteSelected();
    players.Save();
    EXPECT_EQ(LoadNames(), (Names { "Bert", "Cleo", "Dan" }));

    auto& games = Load<GameListBox>();
    nf_GameSetup dawn;
    dawn.SetName("Dawn");
    dawn.SetGameType(1);
    dawn.SetKillLimit(5);
    games.AddOrUpdate(dawn);
    games.Save();
    // A second list reads the games back. The kill limit is not shown in the row, so it is asked
    // of the record.
    auto& again = Load<GameListBox>();
    EXPECT_EQ(ReadRows(again), Names { "Dawn | Alone" });
    EXPECT_EQ(again.GetSelectedRecord()->GetKillLimit(), 5);
}

TEST_F(NetFileTest, WhatTwoProgramsChangeHolds)
{
    SaveThree();
    // Both read the file before either changes anything, like two programs that run side by side.
    auto &first = Load(), &second = Load();
    const auto change = [](PlayerListBox& list, i32 row, const char* description) {
        NetPlayerProfile profile = *list.GetRecordOfRow(row);
        profile.SetDescription(description);
        // The profile keeps the key it has, so this changes the stored record and does not add
        // one.
        list.StoreWithKey(profile);
    };
    NetPlayerProfile dan = MakeProfile("Dan"), eve = MakeProfile("Eve");
    first.AddOrUpdate(dan);
    change(first, 1, "Ben, changed");
    // Removes Ana from the second list, after which its row 1 is Cleo. The first list still has
    // Ana and must not bring her back when it saves.
    second.DeleteSelected();
    second.AddOrUpdate(eve);
    change(second, 1, "Cleo, changed");
    first.Save();
    second.Save();
    // Saving also takes in what others have written. The first list needs this second turn to
    // learn of Eve and of Cleo's change.
    first.Save();

    for (auto* list : { &first, &second, &Load() }) {
        // Dan and Eve may stand in different order, since each list had its own one first. Ben and
        // Cleo are in rows 0 and 1 everywhere.
        auto names = ReadRows(*list);
        std::ranges::sort(names);
        EXPECT_EQ(names, (Names { "Ben", "Cleo", "Dan", "Eve" }));
        EXPECT_EQ(list->GetRecordOfRow(0)->GetDescription(), "Ben, changed");
        EXPECT_EQ(list->GetRecordOfRow(1)->GetDescription(), "Cleo, changed");
    }
}

TEST_F(NetFileTest, WhoHasANewNameIsNotThereTwice)
{
    auto& list = Load();
    NetPlayerProfile player = MakeProfile("Ana");
    list.AddOrUpdate(player);
    list.Save();
    player.SetName("Anabel");
    // The key given by AddOrUpdate is still in the profile. Saving has to match the file by that
    // key: matched by name, Ana would stay there beside Anabel.
    list.StoreWithKey(player);
    list.Save();
    EXPECT_EQ(LoadNames(), Names { "Anabel" });
}

TEST_F(NetFileTest, PlayersOfOneNameStayApart)
{
    // All are called Ana, so the description tells them apart. If no record has the old one, a new
    // player is made; otherwise the copy that is changed keeps its key.
    const auto save = [&](PlayerListBox& list, const char* old, const char* description) {
        const auto it = std::ranges::find(list, old, [](const auto& player) { return player->GetDescription(); });
        NetPlayerProfile ana = it != list.end() ? **it : MakeProfile("Ana");
        ana.SetDescription(description);
        list.AddOrUpdate(ana);
        list.Save();
    };
    auto &first = Load(), &second = Load();
    // Both lists started empty, so each gives its first key without knowing of the other. The
    // second must not replace the elder with the younger when it saves.
    save(first, "", "elder");
    save(second, "", "younger");
    save(first, "", "third");
    save(second, "younger", "younger, changed");
    save(second, "", "fourth");
    save(first, "elder", "elder, changed");
    // The first list saved last, so the second saves once more to take in the final change.
    second.Save();
    for (auto* list : { &first, &second, &Load() }) {
        Names descriptions;
        for (const auto& player : *list)
            descriptions.push_back(player->GetDescription());
        std::ranges::sort(descriptions);
        EXPECT_EQ(descriptions, (Names { "elder, changed", "fourth", "third", "younger, changed" }));
    }
}

TEST_F(NetFileTest, ADamagedFileIsKeptBesideTheNewOne)
{
    const std::string whole = SaveThree();
    // Without its last byte the file loses its last record, Cleo, while the two before her can
    // still be read.
    const std::string damaged = whole.substr(0, whole.size() - 1);
    WriteGameFile("players.cfg", damaged);
    auto& list = Load();
    EXPECT_EQ(ReadRows(list), (Names { "Ana", "Ben" }));
    list.Save();
    // The copy has the damaged bytes exactly as they were, so what the list could not read is not
    // lost by saving.
    EXPECT_EQ(ReadGameFile("players.bak"), damaged);
    EXPECT_EQ(LoadNames(), (Names { "Ana", "Ben" }));

    list.Save(); // again: the copy is still the damaged one
    EXPECT_EQ(ReadGameFile("players.bak"), damaged);
}

TEST_F(NetFileTest, AFileThatCannotBeReadIsLeftAlone)
{
    // 65 << 20 is 65 MB. The file is made longer than the list is willing to read.
    constexpr std::uintmax_t k_TooLarge = 65 << 20;
    SaveThree();
    const auto file = m_gameFolder.GetPath() / "players.cfg";
    std::filesystem::resize_file(file, k_TooLarge);
    auto& list = Load();
    NetPlayerProfile ana = MakeProfile("Ana");
    list.AddOrUpdate(ana);
    // The list does not know what the file holds, so it must not write its single player over it.
    // The unchanged size shows that it did not.
    list.Save();
    EXPECT_EQ(std::filesystem::file_size(file), k_TooLarge);
}

TEST_F(NetFileTest, EveryDamagedFileGivesAList)
{
    SaveThree();
    ReadDamages<PlayerListBox>("players.cfg");

    auto& games = Load<GameListBox>();
    // One game with nothing set is enough here: the damage concerns how the file is built, not
    // what it says.
    nf_GameSetup dawn;
    games.AddOrUpdate(dawn);
    games.Save();
    ReadDamages<GameListBox>("games.cfg");
}

TEST_F(NetFileTest, NothingIsLostAtAnyMoment)
{
    // The added letter leaves all three players readable but makes the file a damaged one, so
    // saving has to make the copy as well as the new file.
    const std::string damaged = SaveThree() + "?";
    int steps = 0;
    // Each round interrupts the saving one step later than the round before, until one runs
    // through to its end.
    for (bool isKilled = true; isKilled; ++steps) {
        // Every round starts alike. A copy left from the round before would hide that this one has
        // not made its own.
        std::filesystem::remove(m_gameFolder.GetPath() / "players.bak");
        WriteGameFile("players.cfg", damaged);
        auto& list = Load();
        isKilled = IsKilledAfter(steps, [&] { list.Save(); });
        EXPECT_EQ(LoadNames(), k_Three);
        // Either the old file is still in its place, or the copy already has its bytes. There must
        // be no step at which neither holds.
        const bool isReplaced = ReadGameFile("players.cfg") != damaged;
        EXPECT_EQ(ReadGameFile(isReplaced ? "players.bak" : "players.cfg"), damaged);
        // A saving that was not interrupted must have replaced the file.
        EXPECT_TRUE(isReplaced || isKilled);
    }
    // The last round is the undisturbed one, so 6 rounds mean at least 5 interruptions. Fewer
    // would mean that the loop has hardly tested anything.
    EXPECT_GE(steps, 6);
}

TEST_F(NetFileTest, AFullDiskKeepsWhatWasThere)
{
    const std::string whole = SaveThree();
    // With the whole file only the new one has to be written. With the damaged one its copy comes
    // first, and that can fail too.
    for (const std::string& file : { whole, whole + "?" }) {
        WriteGameFile("players.cfg", file);
        auto& list = Load();
        {
            // The disk is full until the end of this block, so the file can be read afterwards and
            // written again for the next round.
            const FullDisk disk;
            list.Save();
        }
        EXPECT_EQ(ReadGameFile("players.cfg"), file);
    }
}
