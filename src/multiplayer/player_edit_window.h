// One player's profile, over the page that asks for it.
#pragma once

#include "multiplayer/flow.h"
#include "multiplayer/net_window.h"
#include "net/player_profile.h"

class ChoiceBox;
class ShellTextField;

class PlayerEditWindow : public NetWindow
{
public:
    explicit PlayerEditWindow(i32* result);

    // Before it is shown. The profile is the caller's, and is changed in place; null: a new one.
    void SetProfile(NetPlayerProfile* profile, ProfileMode mode);
    // False: the data is none. The window keeps the profile.
    bool SetPeerProfile(const NetPlayer& player, const NetMessage& playerData, ProfileMode mode);

    void SetParent(ozu_Region* parent) override;

private:
    void ShowMode();
    void Apply(i32 allowance);
    void SendAllowance(i32 allowance) const;
    void Action_okbutton();

    ShellTextField* m_name = nullptr;
    ShellTextField* m_description = nullptr;
    ShellTextField* m_allowance = nullptr;
    ChoiceBox* m_gear = nullptr;
    std::vector<ozu_Control*> m_gameControls; // for what counts in a game alone

    NetPlayerProfile m_ownProfile; // of somebody new, or of another player
    NetPlayerProfile* m_profile = &m_ownProfile;
    bool m_isNew = false;
    ProfileMode m_mode = ProfileMode::Edit;
};
