// What everybody has achieved in a game: the tables of each kind of game, and the points of the teams.
#include "multiplayer/flow.h"
#include "multiplayer/net_shell_test.h"
#include "net/net_func.h"

// Checks the statistics window by its text fields and tables. Tell packs one player's record into
// a network message and posts it, and Run gives the program time to handle it before ExpectScores
// reads the two team fields. The tests open the window with ShowStatistics for a type of game and
// then watch what changes.
class NetScoresTest : public NetShellTest
{
protected:
    // What a player tells of himself. His points count for his team.
    void Tell(u16 type, u16 player, const char* name, u8 team, i32 points)
    {
        constexpr i32 k_Points = 5;
        PlayerStatRecord stat;
        stat.SetPlayerId(player);
        stat.SetName(name);
        stat.SetTeam(team);
        stat.SetCounter(k_Points, points);
        stat.Write();
        NETFunc::Post(NetMessage(type, stat.GetPacked()));
        Run(100);
    }
    void ExpectScores(const std::string& first, const std::string& second)
    {
        Play("expect text playerstatswindow.team1scoretextfield " + first
            + "\nexpect text playerstatswindow.team2scoretextfield " + second);
    }
};

TEST_F(NetScoresTest, TheTeamsPointsFollowWhatIsTold)
{
    constexpr i32 k_FlagGame = 4;
    EnterLobby("Ana");
    ShowStatistics(k_FlagGame);
    ExpectScores("0", "0");
    // Ana's 3 and Ben's 5 make 8 for team 1, Cleo's -2 shows that a sum may be negative, and Dov's
    // 9 count for neither side because he is in team 0.
    Tell(net_message::k_Statistics, 1, "Ana", 1, 3);
    Tell(net_message::k_Statistics, 2, "Ben", 1, 5);
    Tell(net_message::k_Statistics, 3, "Cleo", 2, -2);
    Tell(net_message::k_Statistics, 4, "Dov", 0, 9);
    ExpectScores("8", "-2");
    Play("shot net_scores.png");
    // Ben's new record replaces his old one: 3 + 6 is 9, where adding it on top would give 14.
    Tell(net_message::k_StatisticsChanged, 2, "Ben", 1, 6);
    ExpectScores("9", "-2");
    // With Ana's 3 gone, only Ben's 6 remain.
    Tell(net_message::k_StatisticsRemoved, 1, "Ana", 1, 3);
    ExpectScores("6", "-2");
    NETFunc::Post(NetMessage(net_message::k_GameOpened));
    Run(100);
    ExpectScores("0", "0");
}

TEST_F(NetScoresTest, EachKindOfGameHasItsTables)
{
    const char* const k_Tables[] = { "playerstatslistbox", "playerstatsteamlistbox", "playerstatsbeaconlistbox",
        "playerstatsflaglistbox", "team1scoretextfield" };
    // Each sign stands for the table at the same place in k_Tables, so both must keep their order.
    // Type 99 expects the same tables as type 1.
    const struct
    {
        i32 type;
        const char* shown; // of those above
    } k_Cases[] = { { 4, "-+-++" }, { 2, "+-+--" }, { 0, "-+---" }, { 1, "+----" }, { 3, "-+---" }, { 99, "+----" } };

    EnterLobby("Ana");
    Tell(net_message::k_Statistics, 1, "Ana", 1, 3);
    for (const auto& c : k_Cases) {
        SCOPED_TRACE(c.type);
        ShowStatistics(c.type);
        std::string script;
        for (std::size_t i = 0; i < std::size(k_Tables); ++i)
            script += std::string("expect ") + (c.shown[i] == '+' ? "shown" : "hidden") + " playerstatswindow."
                + k_Tables[i] + '\n';
        Play(script + "shot net_scores_" + std::to_string(c.type) + ".png\n"
            + "click playerstatswindow.okbutton\nexpect hidden playerstatswindow");
    }
}
