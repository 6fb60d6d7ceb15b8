// How pages write on their controls. A control, text or picture that the game does not have is passed over.
#pragma once

#include "core/base/types.h"

#include <string>
#include <string_view>

class ozu_ListBox;
class ShellApp;

// Numbers of ShellData::GetString.
namespace text_id {
inline constexpr i32 k_EmptyPlace = 1;
inline constexpr i32 k_EndOfCampaign = 2; // in place of the mission that follows
inline constexpr i32 k_Threat = 3;        // a number comes behind it, as behind k_Total and the limits
inline constexpr i32 k_FirstStatNote = 4; // title and text of each
inline constexpr i32 k_LastStatNote = 13;
inline constexpr i32 k_NewVariant = 20; // the name proposed for it
inline constexpr i32 k_Injured = 21;
inline constexpr i32 k_Nobody = 25;
inline constexpr i32 k_Total = 26;
inline constexpr i32 k_SquadLimit = 27;
inline constexpr i32 k_Skates = 28;
inline constexpr i32 k_Hover = 29;
inline constexpr i32 k_Inverted = 30;
inline constexpr i32 k_NotInverted = 31;
inline constexpr i32 k_LoadingPilots = 32;
inline constexpr i32 k_LoadingInstantAction = 34;
inline constexpr i32 k_LoadingDebriefing = 35;
inline constexpr i32 k_PressPlay = 36;
inline constexpr i32 k_Opposites = 37; // why a perk or a flaw cannot be taken, like the next ones
inline constexpr i32 k_SeenAnyway = 38;
inline constexpr i32 k_FirstWeightGroup = 39;
inline constexpr i32 k_HistoricalPlayer = 43;
inline constexpr i32 k_TooMuchArmor = 44;
inline constexpr i32 k_TooManyWeakSides = 45;
inline constexpr i32 k_EarnsNothing = 46;
inline constexpr i32 k_TrainingPlayer = 47;
inline constexpr i32 k_GearLimit = 48;
inline constexpr i32 k_AxisY = 49; // what the names of controls hold that lead up and down, and sideways
inline constexpr i32 k_AxisX = 50;
inline constexpr i32 k_MouseNotInverted = 51;
inline constexpr i32 k_MouseInverted = 52;
inline constexpr i32 k_FirstReservedKey = 53; // that no action can pick
inline constexpr i32 k_LastReservedKey = 62;
inline constexpr i32 k_NotCounted = 70;
} // namespace text_id

void ShowText(ShellApp& app, i32 control, const std::string& text);
void ShowOwnText(ShellApp& app, i32 control, i32 text); // of text_id
void ShowNumber(ShellApp& app, i32 control, i32 number);
void ShowNumber(ShellApp& app, i32 control, i32 text, i32 number); // behind a text of text_id: "Threat 120"
void ShowFromTop(ShellApp& app, i32 textBox, const std::string& text);
void ShowPicture(ShellApp& app, i32 control, const std::string& picture);
std::string ReadText(ShellApp& app, i32 control);

// ---- lists
i32 FindRow(const ozu_ListBox& list, std::string_view text); // any letter case; -1: none
std::string ReadSelectedRow(ShellApp& app, i32 list);        // empty: none
void ShowSelectedRow(const ozu_ListBox& list);               // scrolls to it
void RequireSelection(ShellApp& app, i32 list, bool required);

// ---- what can be done
void TakeFocus(ShellApp& app, i32 control);

// The control hears of a switch that code turns, as if the player had done it, also when nothing changes.
void TurnSwitch(ShellApp& app, i32 control, bool on);

// Both with all that lies inside. A window shows all its controls again whenever it comes on the screen: whoever hides
// one does so in the window's hook (WindowRow::shown).
void EnableControl(ShellApp& app, i32 control, bool on);
void EnableWindow(ShellApp& app, i32 window, bool on);
void SetShown(ShellApp& app, i32 control, bool shown);
