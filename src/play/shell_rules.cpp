/*
 * Looks at the running shell through its globals and answers two questions: what could be used
 * now, and whether the screen agrees with what the shell holds to be open. For the first, the
 * windows are walked from the front until a modal one ends the search. For the second, checks run
 * in a fixed order and the first complaint comes back as a sentence, an empty string meaning that
 * none was found. The list of the first question serves as the last check of the second.
 */
#include "play/shell_rules.h"

#include "controls/progress_bar.h"
#include "multiplayer/net_shell.h"
#include "multiplayer/net_window.h"
#include "net/session_state.h"
#include "play/on_screen.h"
#include "shell/navigation.h"
#include "shell/screens/actions.h"
#include "shell/screens/window_catalogue.h"
#include "shell/shell_app.h"
#include "ui/registry.h"
#include "ui/ui.h"
#include "ui/window.h"

#include <algorithm>

bool IsFilmPlaying()
{
    return g_pShellApp->GetWindows().IsWindowShown(window_id::k_Movie);
}

// ---- who answers ----------------------------------------------------------------------------------------------------

static void AddAnswers(const WindowRow& row, std::vector<Answer>* answers)
{
    // An action with only a use and no click is listed too; its answer then carries a null click.
    for (const ControlRow& each : row.controls) {
        const ozu_Control* control = g_pShellApp->GetWindows().GetControl(each.control);
        if (IsOnScreen(control) && !control->IsDisabled()
            && (each.action.click != nullptr || each.action.use != nullptr))
            answers->push_back({ g_ControlPaths[each.control], each.action.click });
    }
}

// The network's windows stand in no catalogue: all that is there to be used.
static void AddAnswers(const ozu_Region& region, std::vector<Answer>* answers)
{
    for (const ozu_Region* child : region.GetChildren()) {
        // Blind regions and progress bars only show something. If they were listed, a page with
        // nothing but a bar would pass for one that answers.
        const bool isToLookAt = child->IsBlind() || dynamic_cast<const ozu_ProgressBar*>(child) != nullptr;
        if (IsOnScreen(child) && !child->IsDisabled() && !isToLookAt && !GetName(*child).empty())
            answers->push_back({ GetName(*child), nullptr });
        // A composite is taken as a whole, so its parts are not listed beside it. The cast is
        // unchecked: whatever lies below a network window has to be an ozu_Control.
        if (!static_cast<const ozu_Control*>(child)->IsComposite())
            AddAnswers(*child, answers);
    }
}

std::vector<Answer> GetAnswers()
{
    std::vector<Answer> answers;
    for (const ozu_Region* region : g_pUI->GetChildren()) { // from the front
        if (region->IsHidden())
            continue;
        if (dynamic_cast<const NetWindow*>(region) != nullptr)
            AddAnswers(*region, &answers);
        for (i32 id = 0; id < window_id::k_Count; ++id) {
            if (g_pShellApp->GetWindows().GetWindow(id) == region)
                AddAnswers(*FindWindowRow(id), &answers);
        }
        // The modal window's own answers are in by now; only those behind it are left out. A
        // hidden modal window was skipped above and blocks nothing.
        if (static_cast<const ozu_Window*>(region)->IsModal())
            break;
    }
    return answers;
}

// ---- what must hold -------------------------------------------------------------------------------------------------

static std::string FindPressed(const ozu_Region& region)
{
    const auto* control = dynamic_cast<const ozu_Control*>(&region);
    if (control != nullptr && (control == g_pEngagedControl || control->IsPressed()))
        return GetName(region) + " stays pressed";
    for (const ozu_Region* child : region.GetChildren()) {
        if (const std::string pressed = FindPressed(*child); !pressed.empty())
            return pressed;
    }
    return "";
}

// The network's pages keep no steps.
static bool IsOnNetworkPage()
{
    // Without this test FindFault would go on to FindLostWindow, which takes an empty g_Pages for
    // a fault.
    return g_Pages.empty() && g_pShellApp->GetFlag(app_flag::k_Multiplayer);
}

// Windows of the network show with the page that they belong to. In the gear editor that page is out of sight.
static std::string FindNetworkFault()
{
    if (!g_pShellApp->GetFlag(app_flag::k_Multiplayer) && g_hNetSession != nullptr)
        return "the player has left the network and is still connected";
    // With no current page this stays null, and then any network window at all is a fault.
    const ozu_Screen* page = g_pNetShell != nullptr ? g_pNetShell->GetCurrent() : nullptr;
    const bool isInGearEditor = g_pShellApp->GetFlag(app_flag::k_GearEditor);
    for (const ozu_Region* window : g_pUI->GetChildren()) {
        if (dynamic_cast<const NetWindow*>(window) == nullptr)
            continue;
        if (page == nullptr || page->FindWindow(window->GetId()) == nullptr)
            return GetName(*window) + " does not belong to the page";
        // Hidden has to equal being in the gear editor. Inside it a window that shows gives false
        // against true and lies over the editor; outside it a hidden one gives true against false.
        if (window->IsHidden() != isInGearEditor)
            return GetName(*window) + (isInGearEditor ? " lies over the gear editor" : " is hidden");
    }
    return "";
}

// Its note has no buttons, and goes by itself.
static bool IsLeavingLobby()
{
    return IsOnScreen(ozu_Ldl::GetRegion("leavelobbydialogboxwindow"));
}

static std::string FindLostWindow()
{
    const auto isShown = [](i32 window) { return IsOnScreen(g_pShellApp->GetWindows().GetWindow(window)); };
    if (g_Pages.empty())
        return "there is no page";
    // Compared both ways: the window may be missing while escape is open, or linger after it was
    // closed.
    if (IsEscapeOpen() != isShown(window_id::k_Escape))
        return IsEscapeOpen() ? "the escape window should be open" : "the escape window is open";
    for (const i32 window : g_OpenWindows) {
        if (FindWindowRow(window) != nullptr && !isShown(window))
            return std::string(g_WindowNames[window]) + " belongs to the page and is not on the screen";
    }
    // Reading back() relies on the return for empty pages above. A window that the page hid may
    // show again if it has been opened since.
    for (const i32 window : g_Pages.back().hidden) {
        if (isShown(window) && !IsOpen(window))
            return std::string(g_WindowNames[window]) + " is still there from the page before";
    }
    return "";
}

std::string FindFault()
{
    // The film covers the screen, so the checks below would complain about windows that are
    // rightly out of sight.
    if (IsFilmPlaying())
        return "";
    // Comes before FindPressed, which knows the engaged control too but would not say that it is
    // out of sight.
    if (g_pEngagedControl != nullptr && !IsOnScreen(g_pEngagedControl))
        return GetName(*g_pEngagedControl) + " stays pressed where nobody sees it";
    if (g_pFocusControl != nullptr && !IsOnScreen(g_pFocusControl))
        return GetName(*g_pFocusControl) + " gets the keys where nobody sees it";
    if (const std::string pressed = FindPressed(*g_pUI); !pressed.empty())
        return pressed;
    if (const std::string fault = FindNetworkFault(); !fault.empty())
        return fault;
    if (const std::string lost = IsOnNetworkPage() ? "" : FindLostWindow(); !lost.empty())
        return lost;
    // Left for last, because the earlier checks can name the window or control at fault.
    return GetAnswers().empty() && !IsLeavingLobby() ? "nothing on the screen answers" : "";
}
