// How much threat the players of a game may still bring. Below 0: they bring too much.
#pragma once

#include "net/record_list.h"

class NetPlayer;
class NetPlayerProfile;
class nf_GameSetup;

i32 GetTeamThreat(const nf_GameSetup& setup); // what all of a team may bring; without teams one player
i32 GetOwnThreatLeft(const nf_GameSetup& setup, const NetPlayerProfile& profile);
// Team 0 are those without one. Who has chosen no machine yet may come with the strongest.
i32 GetTeamThreatLeft(const nf_GameSetup& setup, const NetRecordList<NetPlayer>& players, u8 team);
