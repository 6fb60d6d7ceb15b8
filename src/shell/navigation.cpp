/*
 * Moves between pages by showing and hiding windows, and keeps a stack of steps that says what
 * each one changed. A change of page sorts the open windows into those that leave and those that
 * stay; the step then closes the pop-up, goes on the stack and touches the windows. Windows that
 * come or go on the current page are written into the last step as well.
 */
#include "shell/navigation.h"

#include "core/base/run_reset.h"
#include "media/input/mouse.h"
#include "shell/shell_app.h"
#include "ui/ui.h"
#include "ui/window.h"

#include <algorithm>
#include <utility>

std::vector<PageStep> g_Pages;
IdList g_OpenWindows;
i32 g_OpenPopupWindowId = -1;

static const RunReset k_Reset { [] {
    ClearPages();
    g_OpenPopupWindowId = -1;
} };

// ---- page steps -----------------------------------------------------------------------------------------------------

static void Show(ShellApp& app, const IdList& windows)
{
    for (const i32 window : windows)
        app.GetWindows().ShowWindowById(window);
}

static void Hide(ShellApp& app, const IdList& windows)
{
    for (const i32 window : windows)
        app.GetWindows().HideWindowById(window);
}

void TakeStep(ShellApp& app, const PageStep& step)
{
    ClosePopup(app);
    g_Pages.push_back(step); // first: a window that is put together now may record others
    // Hiding comes first, so a window in both lists ends up shown.
    Hide(app, step.hidden);
    Show(app, step.shown);
    // Needs the step pushed above, whose background decides the bar.
    CoverBar(app);
}

void ClearPages()
{
    g_Pages.clear();
    g_OpenWindows.clear();
}

static bool Contains(const IdList& windows, i32 window)
{
    return std::ranges::find(windows, window) != windows.end();
}

i32 GetBackground()
{
    return g_Pages.empty() ? background::k_Menu : g_Pages.back().background;
}

bool IsOpen(i32 window)
{
    return Contains(g_OpenWindows, window);
}

void OpenPage(ShellApp& app, i32 background, const IdList& windows)
{
    ChangePage(app, background, g_OpenWindows, windows);
}

void ChangePage(ShellApp& app, i32 background, const IdList& leaving, const IdList& coming)
{
    PageStep step { background, coming, {}, {} };
    // With 1, 2, 3 open, 2 leaving and 4 coming, hidden becomes 2, kept 1 and 3, and the open list
    // 1, 3, 4.
    for (const i32 window : g_OpenWindows)
        (Contains(leaving, window) ? step.hidden : step.kept).push_back(window);
    // OpenPage passes g_OpenWindows itself as leaving, so it must not be overwritten before the
    // loop is through.
    g_OpenWindows = step.kept;
    g_OpenWindows.insert(g_OpenWindows.end(), coming.begin(), coming.end());

    app.ShowBackgroundImage(background);
    TakeStep(app, step);
}

void OpenShellWindow(ShellApp& app, i32 window, i32 background)
{
    // Hides nothing: all open windows are kept under the new one.
    TakeStep(app, { background, { window }, {}, g_OpenWindows });
    app.GetWindows().RaiseWindowById(window);
    g_OpenWindows.push_back(window);
}

void OpenShellWindow(ShellApp& app, i32 window)
{
    OpenShellWindow(app, window, GetBackground());
}

// ---- windows of the current page ------------------------------------------------------------------------------------

void RecordWindow(ShellApp& app, i32 window)
{
    app.GetWindows().ShowWindowById(window);
    if (!IsOpen(window))
        g_OpenWindows.push_back(window);
    if (!g_Pages.empty() && !Contains(g_Pages.back().shown, window))
        g_Pages.back().shown.push_back(window);
}

void UnrecordWindow(ShellApp& app, i32 window)
{
    app.GetWindows().HideWindowById(window);
    std::erase(g_OpenWindows, window);
    // Only the last step forgets it; earlier steps keep their lists.
    if (!g_Pages.empty())
        std::erase(g_Pages.back().shown, window);
}

// ---- the bar at the bottom ------------------------------------------------------------------------------------------

void CoverBar(ShellApp& app)
{
    static const IdList k_Six = { window_id::k_LowBlank61, window_id::k_LowBlank62, window_id::k_LowBlank63,
        window_id::k_LowBlank64, window_id::k_LowBlank65, window_id::k_LowBlank66 };
    static const IdList k_Five = { window_id::k_LowBlank51, window_id::k_LowBlank52, window_id::k_LowBlank53,
        window_id::k_LowBlank54, window_id::k_LowBlank55 };
    // The two sets exclude each other; on other backgrounds both are hidden.
    const i32 page = GetBackground();
    const bool hasSix = page == background::k_Pilots || page == background::k_NewPilot;
    const bool hasFive = page == background::k_Missions || page == background::k_InstantAction;
    (hasSix ? Show : Hide)(app, k_Six);
    (hasFive ? Show : Hide)(app, k_Five);
}

// ---- pop-up lists ---------------------------------------------------------------------------------------------------

void OpenPopup(ShellApp& app, i32 window)
{
    // A list that is open already is not hidden first, only placed anew at the pointer.
    if (g_OpenPopupWindowId != window)
        ClosePopup(app);
    app.GetWindows().ShowWindowById(window);
    g_OpenPopupWindowId = window;
    FitPopupOnScreen(app.GetWindows().GetWindow(window));
}

void ClosePopup(ShellApp& app)
{
    // The number is cleared before the window is hidden, so a call from within the hiding would
    // find no pop-up open.
    app.GetWindows().HideWindowById(std::exchange(g_OpenPopupWindowId, -1));
}

void FitPopupOnScreen(ozu_Window* window)
{
    if (window == nullptr || g_pUI->GetMouse() == nullptr)
        return;
    // One that does not fit from the pointer on moves up and to the left; one that is too large is cut.
    window->Resize(std::min(window->GetWidth(), g_pUI->GetWidth()), std::min(window->GetHeight(), g_pUI->GetHeight()));
    const ozu_MouseEvent& pointer = g_pUI->GetMouse()->GetState();
    // Uses the size after the cut: on a screen 640 wide, a window 200 wide with the pointer at 500
    // goes to min(500, 440) = 440.
    window->Move(std::min(pointer.x, g_pUI->GetWidth() - window->GetWidth()),
        std::min(pointer.y, g_pUI->GetHeight() - window->GetHeight()));
}
