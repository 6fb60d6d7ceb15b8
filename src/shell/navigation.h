// Pages. A page is the windows that are on the screen together. A page step shows some windows, hides others and writes
// down what it did; Action_back undoes the last one.
#pragma once

#include "core/base/types.h"

#include <vector>

class ozu_Window;
class ShellApp;

using IdList = std::vector<i32>; // of window_id

// The picture behind a page. Pages with the same one have the same places in the bar at the bottom.
namespace background {
inline constexpr i32 k_Menu = 0; // has no bar
inline constexpr i32 k_Pilots = 1;
inline constexpr i32 k_Missions = 2; // squads and machines, too
inline constexpr i32 k_InstantAction = 3;
inline constexpr i32 k_NewPilot = 4;
} // namespace background

struct PageStep
{
    i32 background = background::k_Menu;
    IdList shown;  // by this step
    IdList hidden; // by this step
    IdList kept;   // of the page before, on the screen as they were

    bool operator==(const PageStep&) const = default;
};

extern std::vector<PageStep> g_Pages; // the last one is on the screen
extern IdList g_OpenWindows;          // of the current page
extern i32 g_OpenPopupWindowId;       // the open pick list; -1: none

void TakeStep(ShellApp& app, const PageStep& step);
void ClearPages();                                                   // forgets all steps; the windows stay as they are
i32 GetBackground();                                                 // of the current page
bool IsOpen(i32 window);                                             // a part of the current page
void OpenPage(ShellApp& app, i32 background, const IdList& windows); // in place of the current page
void OpenShellWindow(ShellApp& app, i32 window, i32 background);     // on top of it
void OpenShellWindow(ShellApp& app, i32 window);                     // the same over the present background
void ChangePage(ShellApp& app, i32 background, const IdList& leaving, const IdList& coming); // the rest stays

// Windows that come and go on the current page. A step back takes off what is there by then.
void RecordWindow(ShellApp& app, i32 window); // shows it
void UnrecordWindow(ShellApp& app, i32 window);

void CoverBar(ShellApp& app); // the places that no key of the page has; each step does it

// ---- pop-up lists. One is open at a time, at the pointer, as far as the screen allows. Whoever opens it shows the
// window, fills its list, and calls OpenPopup last: the rows decide how large it is.
void OpenPopup(ShellApp& app, i32 window);
void ClosePopup(ShellApp& app);
void FitPopupOnScreen(ozu_Window* window);
