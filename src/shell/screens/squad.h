// The places of a squad: of the player and four wingmen on the launch screen, and of ten who can be picked.
#pragma once

#include "gamedata/config_entry.h"
#include "shell/screens/actions.h"

#include <array>

struct MissionRecord;

// ---- pilot slots ----------------------------------------------------------------------------------------------------

// Where a slot shows what, by control_id.
struct PilotSlot
{
    i32 number; // 0 the player, 1 to 4 his wingmen, 5 to 14 those who can be picked
    i32 window;
    i32 sw;
    i32 image; // the player has none: -1
    i32 chassis, variant;
    i32 name, threat;
};

inline constexpr i32 k_FirstCandidateSlot = 5;
extern const std::array<PilotSlot, 15> k_PilotSlots; // by number

extern const PilotSlot* g_pSelectedPilotSlot; // null: none yet
extern i32 g_PilotSlotMode;                   // 1 while the squad is chosen
extern i32 g_SquadSlotIndex;                  // the slot of the launch screen that was selected before that
extern bool g_bPlayPilotVoice;                // when a slot is selected

void SelectPilotSlot(ShellApp& app, i32 number); // as if the player had
void Action_PilotSlotSwitch(ShellApp& app, const Use& use);

// Who is there, with his machine; null: nobody. A slot can be used when its pilot is fit; his chassis can be changed in
// past battles only.
void ShowPilotSlot(ShellApp& app, const PilotSlot& slot, const ConfigEntry* entry);
void ShowSquadTotal(ShellApp& app); // on both pages

// ---- may it fly -----------------------------------------------------------------------------------------------------

// 0: yes. 1: no. -1: it cannot be told, and nobody flies.
i32 CheckSquadThreatTotal(ShellApp& app);
i32 CheckSquadGearThreat(ShellApp& app);
i32 CheckSquadZeroG(ShellApp& app);
i32 CheckSquadMinimum(ShellApp& app);

// ---- choosing it ----------------------------------------------------------------------------------------------------

extern std::array<i32, 4> g_SquadPicks; // rows of the candidates in the order of the numbers on them, -1: free

void Action_low_squad(ShellApp& app);                 // opens the page
void Action_r_pilot_s(ShellApp& app, const Use& use); // comes along, or stays
void Action_low_accept_squad(ShellApp& app);
void FillPilotPopupList(ShellApp& app, i32 window);
