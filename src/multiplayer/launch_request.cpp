// The wish to launch, and what stands against it.
#include "gamedata/gear_database.h"
#include "multiplayer/chat_box.h"
#include "multiplayer/choice_box.h"
#include "multiplayer/flow.h"
#include "multiplayer/game_kinds.h"
#include "multiplayer/launch_create_window.h"
#include "multiplayer/launch_threat.h"
#include "net/game_setup.h"
#include "net/missions.h"
#include "net/net_func.h"
#include "net/player_profile.h"
#include "shell/launch_vehicle.h"
#include "shell/shell_app.h"

static GearDatabase& GetGears()
{
    return *g_pShellApp->GetData().GetGearDatabase();
}

static const GearVariant* FindVehicle()
{
    return GetGears().variants.FindVariant(g_NetLocalProfile.GetGearName(), g_NetLocalProfile.GetVariantName());
}

static bool IsInSpace()
{
    const auto type = static_cast<i32>(g_GameSetup.GetGameType());
    // The mission is looked up by its checksum among those of the current game type. One that is
    // not found counts as not in space, so the check of the vehicle is then left out.
    const NetMission* mission = GetNetMission(FindNetMissionByCrc(g_GameSetup.GetMissionCRC(), type), type);
    return mission != nullptr && mission->isSpace;
}

// The name of the line that tells it. Null: nothing.
static const char* FindObstacle(const GearVariant* vehicle)
{
    const NetGamePlayerList& players = g_pNETFunc->GetTeams();
    const u8 team = g_NetLocalProfile.GetTeam();
    const bool hasTeams = g_GameSetup.GetTeamCount() > 1;
    // The first obstacle that applies is the one the player is told, so the order of these checks
    // decides the message.
    if (g_GameSetup.GetMissionName().empty())
        return "strings.system.nomission";
    // Exactly 0 left is still allowed.
    if (GetOwnThreatLeft(g_GameSetup, g_NetLocalProfile) < 0 || GetTeamThreatLeft(g_GameSetup, players, team) < 0)
        return "strings.system.maxthreat";
    // One empty team is enough to stop the launch, as with three players against none.
    if (hasTeams && players.CountTeam(players.FindSmallestTeam()) == 0)
        return IsOneOf(game_kinds::k_Duel, static_cast<i32>(g_GameSetup.GetGameType())) ? "strings.system.noopponent"
                                                                                        : "strings.system.invalidteams";
    if (hasTeams && team == 0)
        return "strings.system.noteam";
    if (vehicle != nullptr && IsInSpace() && !CanFightInSpace(*vehicle))
        return "strings.system.nozerog";
    return nullptr;
}

bool LaunchCreateWindow::MayLaunch()
{
    const GearVariant* vehicle = FindVehicle();
    const char* obstacle = FindObstacle(vehicle);
    if (obstacle != nullptr) {
        SayError(obstacle);
        m_chat->TakeKeys(); // a blank in what he says about it must not press the button again
    }
    // A vehicle missing from the database prevents the launch as well, but without a message.
    return obstacle == nullptr && vehicle != nullptr;
}

void LaunchCreateWindow::Action_okbutton()
{
    // Published before the checks, because the team's threat is counted from the player records
    // and not from the local profile.
    PublishLocalPlayer();
    if (!MayLaunch())
        return;
    const NetPlayerProfile& player = g_NetLocalProfile;
    // A forbidden weapon is no obstacle, only a question: the dialog's first answer leads to
    // Action_LaunchAnyway, which repeats the checks of MayLaunch but not this one.
    if (HasForbiddenWeapon(GetGears(), player.GetGearName(), player.GetVariantName(), g_GameSetup.GetValidWeapons()))
        ShowDialog(m_weaponDialog);
    else
        Launch();
}

void LaunchCreateWindow::Action_LaunchAnyway()
{
    CloseDialog(m_weaponDialog);
    if (MayLaunch()) // the rules may have changed meanwhile
        Launch();
}

// The profile is ready, too: whatever is published of it must not take the wish back.
void LaunchCreateWindow::Launch()
{
    g_pNETFunc->Launch();
    // Must be set before EnableChoices, which reads it to lock the boxes and the button.
    g_NetLocalProfile.SetFlag20(true);
    m_team->Enable(false, true);
    EnableChoices();
}
