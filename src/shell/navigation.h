// Pages. A page is the windows that are on the screen together. A page step shows some windows, hides others and writes
// down what it did; Action_back undoes the last one.
#pragma once

#include "core/base/types.h"

#include <vector>

class ozu_Window;
class ShellApp;
struct PilotRecord;

using IdList = std::vector<i32>; // of window_id

struct PageStep
{
    i32 background = 0; // the picture behind the page
    IdList shown;       // by this step
    IdList hidden;      // by this step
    IdList kept;        // of the page before, on the screen as they were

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

// ---- the bar at the bottom
void ShowPilotButtons(ShellApp& app, const PilotRecord* pilot);
void HidePilotButtons(ShellApp& app, const PilotRecord* pilot);
void ShowRosterButtons(ShellApp& app, u32 pilots); // how many there are
void HideRosterButtons(ShellApp& app);
void ShowBlankBar6(ShellApp& app);
void HideBlankBar6(ShellApp& app);
void ShowBlankBar5(ShellApp& app);
void HideBlankBar5(ShellApp& app);

// ---- pop-up lists. One is open at a time, at the pointer, as far as the screen allows. Whoever opens it shows the
// window, fills its list, and calls OpenPopup last: the rows decide how large it is.
void OpenPopup(ShellApp& app, i32 window);
void ClosePopup(ShellApp& app);
void FitPopupOnScreen(ozu_Window* window);
