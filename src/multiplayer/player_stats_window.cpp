/*
 * Shows the scores of a game in lists and fields, and the kind of game decides which of them are
 * visible. The team totals are summed here from the rows of the flag list, so they are right only
 * after that list has taken a message. The listener is therefore made after the lists. It keeps no
 * running total but has the whole sum made anew at each message that can change it.
 */
#include "multiplayer/player_stats_window.h"

#include "controls/button.h"
#include "controls/static.h"
#include "multiplayer/flow.h"
#include "multiplayer/game_kinds.h"
#include "multiplayer/lists/net_lists.h"
#include "shell/controls/shell_text_field.h"

using namespace game_kinds;

// Each control with the kinds of game it is shown for; several kinds are joined by a bitwise or.
static constexpr ShownFor k_Scores[] = {
    { "playerstatslistbox", k_Alone | k_Beacons },
    { "playerstatsteamlistbox", k_HaveTeams },
    { "playerstatsbeaconlistbox", k_Beacons },
    { "playerstatsflaglistbox", k_Flags },
    { "team1scorestatictext", k_Flags },
    { "team1scoretextfield", k_Flags },
    { "team2scorestatictext", k_Flags },
    { "team2scoretextfield", k_Flags },
};

PlayerStatsWindow::PlayerStatsWindow(i32* result)
    : NetWindow(result, "playerstatswindow")
{
    for (const char* label :
        { "titlestatictext", "playerstatsstatictext", "team1scorestatictext", "team2scorestatictext" })
        Add<ozu_Static>(result, label);
    Add<PlayerStatsListBox>(result, "playerstatslistbox");
    Add<TeamStatsListBox>(result, "playerstatsteamlistbox");
    Add<BeaconStatsListBox>(result, "playerstatsbeaconlistbox");
    m_flags = Add<FlagStatsListBox>(result, "playerstatsflaglistbox");
    m_team1 = Add<ShellTextField>(result, "team1scoretextfield");
    m_team2 = Add<ShellTextField>(result, "team2scoretextfield");
    for (const char* button : { "okbutton", "cancelbutton" })
        Add<ozu_Button>(result, button, OnClick([this] { TakeOff(*this); }));
    // What follows dereferences m_team1, m_team2 and m_flags, so it runs only when all controls
    // were made.
    if (*result != result::k_Ok)
        return;
    m_team1->Enable(false, true);
    m_team2->Enable(false, true);
    m_listener.emplace(*this);
    // The totals stand at once, without waiting for a message; with no rows both read 0.
    ShowTeamScores();
    SetModal(true);
}

void PlayerStatsWindow::SetGameType(i32 type)
{
    ShowForGameType("playerstatswindow", k_Scores, GetKnownGameType(static_cast<u32>(type)));
}

void PlayerStatsWindow::ShowTeamScores()
{
    i64 scores[] = { 0, 0 };
    for (const auto& player : *m_flags) {
        // Teams 1 and 2 go to places 0 and 1. Other teams are left out, which also keeps the index
        // inside the array. Rows of 3 and 2 for team 1 and of 4 for team 2 give 5 and 4.
        if (player->GetTeam() == 1 || player->GetTeam() == 2)
            scores[player->GetTeam() - 1] += player->GetScore();
    }
    m_team1->SetText(std::to_string(scores[0]).c_str());
    m_team2->SetText(std::to_string(scores[1]).c_str());
}

bool PlayerStatsWindow::Listener::OnNetMessage(const NetMessage& message)
{
    switch (message.GetType()) {
    case net_message::k_Statistics:
    case net_message::k_StatisticsRemoved:
    case net_message::k_StatisticsChanged:
    case net_message::k_GameOpened: m_window.ShowTeamScores(); break;
    default: break;
    }
    return false; // the lists have taken it
}
