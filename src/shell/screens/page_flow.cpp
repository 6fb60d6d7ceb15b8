// The way back. What the player did on the page being left is kept, and the page before it is put in order again.
#include "shell/multiplayer.h"
#include "shell/navigation.h"
#include "shell/screens/actions.h"
#include "shell/screens/gear_editor.h"
#include "shell/screens/instant_action.h"
#include "shell/screens/page_controls.h"
#include "shell/screens/pilots.h"
#include "shell/screens/squad.h"
#include "shell/shell_app.h"
#include "ui/window.h"

#include <utility>

static void LeavePageState(ShellApp& app)
{
    if (IsGearEditorOpen())
        app.SetFlag(app_flag::k_GearEditor, false); // RestorePageState knows whether it stays
    else if (IsOpen(window_id::k_LowLaunchIa))
        SaveInstantActionPage(app);
}

// From the page where the squad is chosen to the one that shows it. Nobody speaks up for that.
static void ReturnFromSquadPage(ShellApp& app)
{
    g_PilotSlotMode = 0;
    g_bPlayPilotVoice = false;
    if (g_SquadSlotIndex < k_SquadSize)
        SelectPilotSlot(app, g_SquadSlotIndex);
    g_bPlayPilotVoice = true;
}

// The player has left one of the ways to play alone: its mode ends, and its music.
static void ReturnToMenuOfSingles(ShellApp& app)
{
    for (const u32 mode : { app_flag::k_InstantAction, app_flag::k_Historical, app_flag::k_Training }) {
        if (!app.GetFlag(mode))
            continue;
        app.SetFlag(mode, false);
        app.GetMusic().ChangeTrack(asset::k_MenuMusic);
        return;
    }
}

static void RestorePageState(ShellApp& app, bool hasLeftEditor)
{
    if (IsOpen(window_id::k_CharacterListbox)) {
        ShowPilotKeys(app);
        app.GetMusic().ChangeTrack(asset::k_MenuMusic);
    } else if (IsOpen(window_id::k_LowLaunchPast)) {
        ShowText(app, control_id::k_LnBrfVideo_Display, "");
    } else if (g_PilotSlotMode != 0 && !IsOpen(window_id::k_LowAcceptSquad)) {
        ReturnFromSquadPage(app);
    } else if (IsGearEditorOpen()) {
        RestoreGearEditor(app);
    } else if (app.GetFlag(app_flag::k_Multiplayer)) {
        if (hasLeftEditor && !IsInnerPageOpen())
            EnterNetShell(NetEntry::GearEditor);
    } else if (IsOpen(window_id::k_SplashBack)) {
        ReturnToMenuOfSingles(app);
    }
}

static void ShowAgain(ShellApp& app, const IdList& windows)
{
    for (const i32 window : windows) {
        app.GetWindows().ShowWindowById(window);
        g_OpenWindows.push_back(window);
    }
}

void Action_back(ShellApp& app)
{
    PageStep left;
    if (!g_Pages.empty()) {
        left = std::move(g_Pages.back());
        g_Pages.pop_back();
    }
    if (!g_Pages.empty() && g_Pages.back().background != left.background)
        app.ShowBackgroundImage(g_Pages.back().background);

    const bool wasInEditor = IsGearEditorOpen();
    LeavePageState(app);
    g_OpenWindows.clear();
    ClosePopup(app);
    for (const i32 window : left.shown)
        app.GetWindows().HideWindowById(window);
    ShowAgain(app, left.kept);
    ShowAgain(app, left.hidden);
    CoverBar(app);
    RestorePageState(app, wasInEditor);
    for (const i32 window : g_OpenWindows) {
        if (ozu_Window* region = app.GetWindows().GetWindow(window))
            region->CountAsNew(); // a second click on BACK was meant for the page that has gone
    }
}
