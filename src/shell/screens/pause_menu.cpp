// The escape window, which lies over whatever page there is.
#include "bindings/bindings_manager.h"
#include "controls/drop_down.h"
#include "core/base/run_reset.h"
#include "shell/controls/shell_list_box.h"
#include "shell/multiplayer.h"
#include "shell/navigation.h"
#include "shell/screens/actions.h"
#include "shell/screens/bindings_page.h"
#include "shell/screens/page_controls.h"
#include "shell/shell_app.h"
#include "ui/control.h"
#include "ui/ui.h"
#include "ui/window.h"

#include <algorithm>
#include <utility>

static bool ShowsEscape(const PageStep& step)
{
    return std::ranges::find(step.shown, window_id::k_Escape) != step.shown.end();
}

bool IsEscapeOpen()
{
    return std::ranges::any_of(g_Pages, ShowsEscape);
}

static ozu_Control* g_pWaitingForKeys = nullptr; // had them when the escape window came

static const RunReset k_Reset { [] { g_pWaitingForKeys = nullptr; } };

// Somebody may be in the middle of a line.
static void GiveKeysBack()
{
    ozu_Control* control = std::exchange(g_pWaitingForKeys, nullptr);
    const ozu_Window* window = IsLive(control) ? control->GetOwnerWindow() : nullptr;
    if (window != nullptr && g_pUI->FindChild(window->GetId()) != nullptr && !control->IsHidden())
        control->TakeFocus();
}

void ToggleEscapeWindow(ShellApp& app)
{
    if (!IsEscapeOpen()) {
        if (g_pEngagedControl != nullptr)
            g_pEngagedControl->CancelPress(); // what it would do belongs to the page behind
        g_pWaitingForKeys = g_pFocusControl;
        OpenShellWindow(app, window_id::k_Escape);
        return;
    }
    // While the controls wait for an input, the player calls only that off.
    if (app.GetWindows().IsWindowShown(window_id::k_BindingsConfigWindow) && GetBindingsList(app)->IsCapturing()) {
        StopCapture(app);
        return;
    }
    // First the pages that were opened from it.
    while (!ShowsEscape(g_Pages.back()))
        Action_back(app);
    app.GetData().GetBindings()->ClearBindingList(); // what was changed there and not accepted
    Action_back(app);
    GiveKeysBack();
    app.ApplyVolume(); // the sound window may have been open, with another one tried out
}

// What the player has set on the page of the controls stays while he only leaves a list or a question there.
static bool CloseWindowOfControls(ShellApp& app)
{
    const auto showsControls = [](const PageStep& step) {
        return std::ranges::find(step.shown, window_id::k_BindingsConfigWindow) != step.shown.end();
    };
    if (std::ranges::none_of(g_Pages, showsControls) || showsControls(g_Pages.back()))
        return false;
    Action_back(app);
    if (IsOpen(window_id::k_SaveBindings))
        TakeFocus(app, control_id::k_SaveBindings_BkgndNameInput);
    return true;
}

void PressEscape(ShellApp& app)
{
    if (app.GetWindows().IsWindowShown(g_OpenPopupWindowId))
        ClosePopup(app);
    else if (!ozu_DropDown::CloseOpenOne() && !CloseNetMenu() && !CloseWindowOfControls(app))
        ToggleEscapeWindow(app);
}
