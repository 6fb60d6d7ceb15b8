/*
 * Shows one player's profile, to be read, edited or given an allowance, as the mode says.
 * SetProfile or SetPeerProfile must run before the window is shown: they choose the profile behind
 * m_profile, fill the fields and let ShowMode enable and hide them. The OK button checks the
 * fields that can be written, then by mode stores the profile, sends the allowance or does
 * nothing, and takes the window off. m_profile points either to the caller's object or to
 * m_ownProfile, which holds new players and those of others.
 */
#include "multiplayer/player_edit_window.h"

#include "controls/static.h"
#include "core/base/byte_writer.h"
#include "core/base/text.h"
#include "multiplayer/choice_box.h"
#include "multiplayer/launch_threat.h"
#include "net/game_setup.h"
#include "net/gear_catalog.h"
#include "net/net_func.h"
#include "shell/controls/color_text_button.h"
#include "shell/controls/shell_text_field.h"

PlayerEditWindow::PlayerEditWindow(i32* result)
    : NetWindow(result, "playereditwindow")
{
    Add<ozu_Static>(result, "titlestatictext");
    Add<ozu_Static>(result, "playernamestatictext");
    // Enter in any of the three fields does the same as the OK button.
    const ozu_ControlCallback onEntered = On(ShellTextField::k_Entered, [this] { Action_okbutton(); });
    m_name = Add<ShellTextField>(result, "playernametextfield", onEntered);
    Add<ozu_Static>(result, "playerinfostatictext");
    m_description = Add<ShellTextField>(result, "playerinfotextfield", onEntered);
    auto* const allowanceTitle = Add<ozu_Static>(result, "playerthreatstatictext");
    m_allowance = Add<ShellTextField>(result, "playerthreattextfield", onEntered);
    auto* const gearTitle = Add<ozu_Static>(result, "playergearstatictext");
    m_gear = Add<ChoiceBox>(result, "playergeardropdown");
    Add<ColorTextButton>(result, "okbutton", OnClick([this] { Action_okbutton(); }));
    Add<ColorTextButton>(result, "cancelbutton", OnClick([this] { TakeOff(*this); }));
    if (*result != result::k_Ok)
        return;

    for (const GearCatalogEntry& entry : g_GearCatalog.GetEntries())
        m_gear->AddChoice(entry.name.c_str());
    m_gear->Enable(false, true); // he chooses his machine in the game
    // The captions are listed with their fields, so that ShowMode hides them together.
    m_gameControls = { allowanceTitle, m_allowance, gearTitle, m_gear };
    SetModal(true);
}

// ---- what it shows --------------------------------------------------------------------------------------------------

void PlayerEditWindow::SetProfile(NetPlayerProfile* profile, ProfileMode mode)
{
    m_isNew = profile == nullptr;
    if (m_isNew)
        m_ownProfile = {};
    // The caller's profile is borrowed, not copied: it must live until the window has been closed,
    // as Apply writes into it.
    m_profile = m_isNew ? &m_ownProfile : profile;
    m_mode = mode;

    const u32 allowance = m_profile->GetMaxThreat();
    m_name->SetText(m_profile->GetName().c_str());
    m_description->SetText(m_profile->GetDescription().c_str());
    // An allowance of 0 means none of his own, and the field then shows the limit of the rules.
    // With a limit of 40, a profile with 0 shows 40 and one with 25 shows 25.
    m_allowance->SetNumber(allowance != 0 ? static_cast<i32>(allowance) : g_GameSetup.GetMaxPlayerThreat());
    m_gear->ShowChoice(m_profile->GetGearIndex());
    ShowMode();
}

bool PlayerEditWindow::SetPeerProfile(const NetPlayer& player, const NetMessage& playerData, ProfileMode mode)
{
    // Read into a local profile first, so that data which cannot be loaded leaves the window as it
    // was.
    NetPlayerProfile profile(player);
    if (!profile.Load(playerData.GetData()))
        return false;
    m_ownProfile = profile;
    // The pointer is not null, so the profile does not count as new and is not wiped by
    // SetProfile.
    SetProfile(&m_ownProfile, mode);
    return true;
}

void PlayerEditWindow::ShowMode()
{
    // Edit opens name and description, Captain these and the allowance, Grant the allowance alone;
    // in Own, View and ViewGame nothing can be written. The controls about the game are hidden in
    // Edit and View only.
    const bool isWritten = m_mode == ProfileMode::Edit || m_mode == ProfileMode::Captain;
    m_name->Enable(isWritten, true);
    m_description->Enable(isWritten, true);
    m_allowance->Enable(m_mode == ProfileMode::Captain || m_mode == ProfileMode::Grant, true);

    const bool isInGame = m_mode != ProfileMode::Edit && m_mode != ProfileMode::View;
    for (ozu_Control* control : m_gameControls)
        control->SetTreeShown(isInGame);
}

void PlayerEditWindow::SetParent(ozu_Region* parent)
{
    NetWindow::SetParent(parent);
    // The parent is null when the window is taken off, and there is nothing to focus then.
    if (parent != nullptr)
        (m_mode == ProfileMode::Grant ? m_allowance : m_name)->TakeFocus();
}

// ---- what comes of it -----------------------------------------------------------------------------------------------

void PlayerEditWindow::Action_okbutton()
{
    // What he cannot change does not keep him here, and what he must change gets the keys.
    if (!m_name->IsDisabled() && TrimBlanks(m_name->GetValue()).empty()) {
        m_name->TakeFocus();
        return;
    }
    // Read in every mode, but checked only if the field can be written. A team threat of 200 lets
    // 200 pass and turns 201 away.
    const i32 allowance = ParseInt(m_allowance->GetValue());
    if (!m_allowance->IsDisabled() && allowance > GetTeamThreat(g_GameSetup)) { // one may get what all of his team have
        SayError("strings.system.maxthreat");
        m_allowance->TakeFocus();
        return;
    }

    switch (m_mode) {
    case ProfileMode::Edit:
    case ProfileMode::Captain:
    case ProfileMode::Own: Apply(allowance); break;
    case ProfileMode::Grant: SendAllowance(allowance); break;
    case ProfileMode::View:
    case ProfileMode::ViewGame: break;
    }
    // Reached only when the checks have passed; the two view modes come straight here and change
    // nothing.
    TakeOff(*this);
}

void PlayerEditWindow::Apply(i32 allowance)
{
    m_profile->SetName(m_name->GetValue());
    m_profile->SetDescription(m_description->GetValue());
    // In the other modes the field may show the limit of the rules, which must not become the
    // player's own allowance.
    if (m_mode == ProfileMode::Captain)
        m_profile->SetMaxThreat(static_cast<u32>(allowance));
    if (m_isNew) {
        // A new profile only joins the list; it is not published.
        AddProfile(*m_profile);
    } else {
        // Published while it still has the allowance, which KeepProfile leaves out of the copy for
        // the list.
        m_profile->Publish();
        KeepProfile(*m_profile); // last: when another program has deleted him, he goes here
    }
}

// The allowance goes out as one 32-bit number to the player whose profile is shown. The profile
// here is not changed by it.
void PlayerEditWindow::SendAllowance(i32 allowance) const
{
    ByteWriter payload;
    payload.WriteI32(allowance);
    SendNetMessage(NetMessage(net_message::k_ThreatAllowance, payload.GetBytes()), m_profile->GetId());
}
