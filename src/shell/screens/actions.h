// What answers the player. Every control that can be used has an action of a class of its own, named after it. The
// catalogue of windows makes them; program code makes one for the moment to reuse what it does, mostly Action_back.
#pragma once

#include "core/ui/action.h"

class ShellApp;

class ShellAction : public ozu_Action
{
public:
    explicit ShellAction(ShellApp* owner)
        : m_owner(owner)
    { }

    void Execute(ozu_Control*, i32, std::intptr_t) override { }

protected:
    ShellApp* m_owner;
};

// Of controls that lead to another page or change the window that they lie in.
class WindowAction : public ShellAction
{
public:
    using ShellAction::ShellAction;
};

// Shared by several controls: it knows which one it answers.
class ControlAction : public ShellAction
{
public:
    ControlAction(ShellApp* owner, i32 control)
        : ShellAction(owner)
        , m_control(control)
    { }

protected:
    i32 m_control; // a control_id
};

// ---- from page to page (page_flow.cpp) ------------------------------------------------------------------------------

// Undoes the last page step.
class Action_back : public WindowAction
{
public:
    using WindowAction::WindowAction;
    void Execute(ozu_Control* control, i32 event, std::intptr_t data) override;
};

// ---- the frame of a run (start_actions.cpp) -------------------------------------------------------------------------

// Shows the first page. data: the game has come back from a mission.
class StartAction : public WindowAction
{
public:
    using WindowAction::WindowAction;
    void Execute(ozu_Control* control, i32 event, std::intptr_t data) override;

private:
    void PlayTitle();
    void ShowMainMenu();
};

// Back from the multiplayer front end: nothing is left of the pages before it.
class ShellReturnAction : public WindowAction
{
public:
    using WindowAction::WindowAction;
    void Execute(ozu_Control* control, i32 event, std::intptr_t data) override;
};

// For the multiplayer front end, which runs in place of the pages.
void SetNetShellActive();
void ReturnToMainShell();

class Action_exit : public WindowAction
{
public:
    using WindowAction::WindowAction;
    void Execute(ozu_Control* control, i32 event, std::intptr_t data) override;
};

// Opens the escape window over the current page, or closes it with all that was opened from it.
class Action_ToggleEscape : public WindowAction
{
public:
    using WindowAction::WindowAction;
    void Execute(ozu_Control* control, i32 event, std::intptr_t data) override;

private:
    void CloseEscapeWindow();
};

// ---- the main menu (main_menu.cpp) ----------------------------------------------------------------------------------

class Action_splash_options : public WindowAction
{
public:
    using WindowAction::WindowAction;
    void Execute(ozu_Control* control, i32 event, std::intptr_t data) override;
};

class Action_splash_credit : public WindowAction
{
public:
    using WindowAction::WindowAction;
    void Execute(ozu_Control* control, i32 event, std::intptr_t data) override;
};

class Action_MainMenu : public WindowAction
{
public:
    using WindowAction::WindowAction;
    void Execute(ozu_Control* control, i32 event, std::intptr_t data) override;
};
