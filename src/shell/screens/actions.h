// What answers the player: a function for each control that can be used, named after it. The catalogue of windows ties
// them to their controls; program code calls them like any other function.
#pragma once

#include "ui/codes.h"

class ozu_Control;
class ShellApp;

// What a control stands for, where several share a function. -1: nothing.
struct Serves
{
    i32 slot = -1;    // a pilot's place, a row of a table, a kind of weapon
    i32 table = -1;   // of which table
    i32 partner = -1; // the control_id that goes with it
};

// What a control tells of itself.
struct Use
{
    i32 control; // its control_id
    ozu_Control* region;
    i32 event; // named by the control's class, with its data
    std::intptr_t data;
    Serves serves;
};

// ---- from page to page (page_flow.cpp)
void Action_back(ShellApp& app); // undoes the last page step

// ---- the beginning and the end of a run (first_page.cpp)
void ShowFirstPage(ShellApp& app, bool returnedFromGame);
void Action_exit(ShellApp& app);

// ---- the escape window (pause_menu.cpp)
bool IsEscapeOpen();
void ToggleEscapeWindow(ShellApp& app); // closes it with all that was opened from it
void PressEscape(ShellApp& app);        // a list that is open closes first

// ---- the main menu (main_menu.cpp)
void OpenMainMenu(ShellApp& app);
void Action_splash_all_singles(ShellApp& app); // the menu of all ways to play alone
void Action_splash_credit(ShellApp& app);
void Action_splash_multi_player(ShellApp& app);
void Action_MainMenu(ShellApp& app);
void ResetPagesForMainMenu(ShellApp& app); // takes all pages off the screen

// For the multiplayer front end, which runs in place of the pages.
void SetNetShellActive();
void ReturnToMainShell();
