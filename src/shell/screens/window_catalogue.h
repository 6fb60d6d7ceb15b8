// How each window of the shell is put together: a row says what lies in it and what answers the player. Most windows
// are of a few kinds, for which the functions below write the row.
#pragma once

#include "shell/controls/shell_text_field.h"
#include "shell/layout_names.h"
#include "shell/screens/actions.h"
#include "ui/control.h"
#include "ui/ui.h"

#include <span>
#include <type_traits>
#include <vector>

class ShellApp;

using WindowMaker = ozu_Window* (*)(i32* result, const char* block, u32 depth, u32 layer, ShellApp& app);
using ControlMaker = ozu_Control* (*)(i32* result, const char* path);
using WindowHook = void (*)(ShellApp& app, i32 window);

// What answers a control: a click alone, or whatever it reports.
struct ActionRow
{
    void (*click)(ShellApp& app) = nullptr;
    void (*use)(ShellApp& app, const Use& use) = nullptr;
};

struct ControlRow
{
    static constexpr i32 k_InWindow = -1;

    i32 control;
    ControlMaker make;
    i32 parent = k_InWindow; // a control that stands before it in the row
    ActionRow action {};
    Serves serves {};
};

// What a window is given beside its controls.
namespace treatment {
inline constexpr u32 k_Modal = 1;
inline constexpr u32 k_CloseOnOutsideClick = 2;
inline constexpr u32 k_Title = 4; // only its controls show, and it leaves the mouse to what lies behind it
inline constexpr u32 k_Blind = 8;
} // namespace treatment

// From the back to the front.
namespace layer {
inline constexpr u32 k_Bar = 0;
inline constexpr u32 k_Readout = 1;
inline constexpr u32 k_Page = 2;
inline constexpr u32 k_Slot = 3; // also the film that covers everything
inline constexpr u32 k_Dialog = 4;
} // namespace layer

ozu_Window* NewPageWindow(i32* result, const char* block, u32 depth, u32 layer, ShellApp& app);
ozu_Window* NewPopupWindow(i32* result, const char* block, u32 depth, u32 layer, ShellApp& app);

struct WindowRow
{
    i32 window;
    std::vector<ControlRow> controls;
    u32 layer = layer::k_Page;
    u32 treatment = 0;
    WindowMaker make = NewPageWindow;
    WindowHook fill = nullptr;  // once, when it is put together: what its lists begin with
    WindowHook shown = nullptr; // each time it comes on the screen, with all its controls: some may have to hide again

    // For rows that a function below has written: BuildWindowStatic(...).Treated(treatment::k_Title).
    WindowRow Treated(u32 flags) const;
    WindowRow FilledBy(WindowHook hook) const;
    WindowRow WhenShown(WindowHook hook) const;
};

const WindowRow* FindWindowRow(i32 window); // null: nothing has this number

// ---- for the writers of rows --------------------------------------------------------------------------------------

template <class T> ozu_Control* New(i32* result, const char* path)
{
    if constexpr (std::is_constructible_v<T, i32*, i32, const char*, ozu_ControlCallback, ozu_Action*>)
        return Make<T>(result, ozu_UniqueId(), path, nullptr, nullptr);
    else
        return Make<T>(result, ozu_UniqueId(), path);
}

// Names are the players' own: one that is too long ends with its control.
template <class T> ozu_Control* NewCard(i32* result, const char* path)
{
    ozu_Control* card = New<T>(result, path);
    if (card != nullptr)
        card->ClipTexts();
    return card;
}

// Enter in a field does what the key for the whole sheet does.
template <void (*press)(ShellApp& app)> void OnEnter(ShellApp& app, const Use& use)
{
    if (use.event == ShellTextField::k_Entered)
        press(app);
}

WindowRow BuildWindowControl(i32 window, i32 button, ActionRow action);
WindowRow BuildWindowDragButton(i32 window, i32 button, ActionRow action);
WindowRow BuildWindowStatic(i32 window, i32 picture, u32 layer = layer::k_Page);
WindowRow BuildWindowListBox(i32 window, i32 list, ActionRow action);
WindowRow BuildWindowPopupList(i32 window, i32 list, ActionRow action);
WindowRow BuildWindowRanger(i32 window, i32 ranger, i32 firstLabel, i32 lastLabel, ActionRow action);
WindowRow BuildWindowTexts(i32 window, i32 firstLabel, i32 lastLabel, i32 background = ControlRow::k_InWindow);
WindowRow BuildWindowSwitchGroup(i32 window, i32 group, i32 firstSwitch, i32 lastSwitch, ActionRow action);
WindowRow BuildDialogYesNo(i32 window, i32 pane, i32 message, i32 yes, ActionRow onYes, i32 no, ActionRow onNo);
WindowRow BuildDialogOk(i32 window, i32 pane, i32 message, i32 ok, ActionRow action);

// ---- the catalogue, by theme: each has a file of its own ------------------------------------------------------------

std::span<const WindowRow> GetSystemWindows(); // main menu, escape window, credits, debriefing
std::span<const WindowRow> GetCommonWindows(); // empty places of the bar, notes to the player
std::span<const WindowRow> GetPilotWindows();
std::span<const WindowRow> GetMissionWindows(); // lists of missions and saved games
std::span<const WindowRow> GetSquadWindows();
std::span<const WindowRow> GetLaunchWindows(); // from the launch screen into the game and back
std::span<const WindowRow> GetEditorWindows();
std::span<const WindowRow> GetEditorPageWindows(); // weapons, tuning, perks and flaws
std::span<const WindowRow> GetPopupWindows();      // machines and their versions at the pointer
std::span<const WindowRow> GetInstantWindows();
std::span<const WindowRow> GetBindingsWindows();
std::span<const WindowRow> GetOptionsWindows();

inline constexpr std::span<const WindowRow> (*k_Catalogues[])() = { GetSystemWindows, GetCommonWindows, GetPilotWindows,
    GetMissionWindows, GetSquadWindows, GetLaunchWindows, GetEditorWindows, GetEditorPageWindows, GetPopupWindows,
    GetInstantWindows, GetBindingsWindows, GetOptionsWindows };
