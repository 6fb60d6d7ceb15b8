// What a player brings to a game: machine, team and paint.
#include "gamedata/gear_database.h"
#include "gamedata/threat_value.h"
#include "multiplayer/cammo_box.h"
#include "multiplayer/flow.h"
#include "multiplayer/launch_create_window.h"
#include "multiplayer/launch_threat.h"
#include "net/game_setup.h"
#include "net/gear_catalog.h"
#include "net/net_func.h"
#include "net/player_profile.h"
#include "shell/controls/shell_text_field.h"
#include "shell/screens/gear_editor.h"
#include "shell/shell_app.h"

// ---- machines -------------------------------------------------------------------------------------------------------

// Of the chosen chassis, as far as the rules allow. Without the one that was chosen before it is the first.
void LaunchCreateWindow::OfferVariants(std::string_view chosen)
{
    // Emptied first, so a chassis the catalogue does not know leaves no variants on offer.
    m_variant->DeleteChoices();
    // Kept so that Prepare can see when the rule has changed and the list must be built again.
    m_areStockVariants = g_GameSetup.GetStockVehiclesOnly();
    const GearCatalogEntry* chassis = g_GearCatalog.GetEntry(m_chassis->GetChoice());
    if (chassis == nullptr)
        return;
    // Counts the offered variants alone, as those skipped get no row: with stock ones only and
    // flags 0, 1, 1 the second variant is row 0 and the third row 1.
    i32 row = 0;
    for (const GearCatalogVariant& variant : chassis->variants) {
        if (m_areStockVariants && variant.flag != 1)
            continue;
        m_variant->AddChoice(variant.name.c_str());
        if (variant.name == chosen)
            m_variant->ShowChoice(row);
        ++row;
    }
}

// The chassis must be shown before its variants are offered, because OfferVariants reads the
// chassis box. TakeMachine comes last and writes back to the profile what the boxes ended up with.
void LaunchCreateWindow::TakeChoices()
{
    m_chassis->ShowChoice(g_NetLocalProfile.GetGearIndex());
    m_cammo->ShowFile(g_NetLocalProfile.GetInfo());
    g_NetLocalProfile.SetInfo(m_cammo->GetFile());
    OfferVariants(g_NetLocalProfile.GetVariantName());
    TakeMachine();
}

void LaunchCreateWindow::TakeMachine()
{
    g_NetLocalProfile.SetGearIndex(m_chassis->GetChoice());
    g_NetLocalProfile.SetVariantName(m_variant->GetChoiceText());
    // For an unknown chassis the profile keeps its former threat value, but is published all the
    // same.
    if (const ChassisEntry* chassis = GetChassis(*g_pShellApp, g_NetLocalProfile.GetGearName())) {
        GearDatabase& gears = *g_pShellApp->GetData().GetGearDatabase();
        const GearVariant* variant = gears.variants.FindVariant(chassis->name, g_NetLocalProfile.GetVariantName());
        g_NetLocalProfile.SetGearThreat(ComputeThreatValue(gears, variant, chassis->type));
    }
    PublishLocalPlayer();
    ShowThreatLeft();
}

void LaunchCreateWindow::Action_chassisdropdown()
{
    // No name is carried over to the new chassis. The list has to be rebuilt before TakeMachine
    // reads the variant from it.
    OfferVariants({});
    TakeMachine();
}

// ---- paint ----------------------------------------------------------------------------------------------------------

// A captain chooses for his team.
void LaunchCreateWindow::Action_cammodropdown()
{
    const std::string file = m_cammo->GetFile();
    g_NetLocalProfile.SetInfo(file);
    const u8 team = g_NetLocalProfile.GetTeam();
    if (g_GameSetup.GetTeamCount() != 0 && g_NetLocalProfile.IsCaptain() && team <= 2) {
        // One more than size(), so that the closing zero is sent with the name: 8 characters make
        // 9 bytes.
        const std::span text(reinterpret_cast<const u8*>(file.c_str()), file.size() + 1);
        const NetMessage message(team == 1 ? net_message::k_FirstCamouflage : net_message::k_SecondCamouflage, text);
        NETFunc::Post(message);
        SendNetMessage(message, 0);
    }
    PublishLocalPlayer();
}

// ---- teams ----------------------------------------------------------------------------------------------------------

void LaunchCreateWindow::ShowTeam()
{
    const u8 team = g_NetLocalProfile.GetTeam();
    // Profiles count teams from 1, with 0 for none, and the box counts from 0: team 2 is row 1,
    // and no team gives -1. The paint files are counted from 0 as well, so team 0 must not get
    // that far.
    m_team->ShowChoice(team - 1);
    if (m_isTeamGame && team != 0)
        m_cammo->ShowFile(g_GameSetup.GetCammoFile(team - 1));
}

void LaunchCreateWindow::Action_teamdropdown()
{
    const auto team = static_cast<u8>(m_team->GetChoice() + 1);
    if (team == g_NetLocalProfile.GetTeam())
        return; // its captain stays one
    // Captaincy and any threat allowance of his own end with the old team. ShowTeam must run
    // before the paint is read, since it puts the new team's file into the box, and EnableChoices
    // after the captaincy is dropped, since the paint box depends on it.
    g_NetLocalProfile.SetTeam(team);
    g_NetLocalProfile.SetCaptain(false);
    g_NetLocalProfile.SetMaxThreat(static_cast<u32>(g_GameSetup.GetMaxPlayerThreat()));
    ShowTeam();
    g_NetLocalProfile.SetInfo(m_cammo->GetFile());
    EnableChoices();
    PublishLocalPlayer();
}

// ---- what is left ---------------------------------------------------------------------------------------------------

void LaunchCreateWindow::ShowThreatLeft()
{
    // The own number comes from the local profile, the team's from the player records of the
    // network layer. TakeMachine therefore publishes before it calls this.
    m_ownThreat->SetNumber(GetOwnThreatLeft(g_GameSetup, g_NetLocalProfile));
    m_teamThreat->SetNumber(GetTeamThreatLeft(g_GameSetup, g_pNETFunc->GetTeams(), g_NetLocalProfile.GetTeam()));
}

// Who is ready has chosen.
void LaunchCreateWindow::EnableChoices()
{
    // Launch sets this flag, and it is cleared when the wish to launch is withdrawn.
    const bool canChoose = !g_NetLocalProfile.HasFlag20();
    m_chassis->Enable(canChoose, true);
    m_variant->Enable(canChoose, true);
    m_team->Enable(canChoose, true);
    m_cammo->Enable(canChoose && (!m_isTeamGame || g_NetLocalProfile.IsCaptain()), true);
    m_okButton->Enable(canChoose);
    m_gearLabButton->Enable(!g_GameSetup.GetStockVehiclesOnly());
    if (!IsHidden())
        m_gearLabButton->SetTreeShown(canChoose);
}
