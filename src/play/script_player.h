// Plays the shell as a person would: by mouse, keyboard and stick, looking at what is on the screen. A script has one
// step a line. The first that does not hold ends the play and leaves a picture.
//
//     click NAME                        also rightclick, doubleclick
//     click NAME row 3                  of a list or drop-down, counted from 1; it is scrolled or opened where need be
//     click NAME "Ana"                  whatever in there shows this text
//     hold NAME 800                     milliseconds
//     drag NAME to NAME                 drag NAME by 40 0
//     point NAME                        the pointer rests there: after a while it explains itself
//     press NAME                        and keeps it down until: release
//     wheel NAME -3                     notches, downwards
//     key Escape                        type "Ana"
//     key "Left Ctrl" F                 the first is held meanwhile
//     stick plug "Pad"                  stick move "Y Axis" -1000, stick move "Button 0" 1, stick pull
//
//     expect shown NAME                 also hidden, enabled, disabled
//     expect text NAME "Ana"            expect rows NAME 3
//     until shown NAME 5000             whatever can be expected, within so many milliseconds
//     wait 500                          where there is nothing to see
//     shot pilots.png                   a picture of the screen
//     switch away                       to another program, until: switch back
//
//     peer Ben join "Dawn"              what others on the network do, and the server: play/company.h
//
//     expect launch campaign "Quarry"   the last click started a game with these words (PrintLaunch in host/host.h)
//     until launch multiplayer 9000     somebody starts it
//     mission success                   how the next game ends; also partial, failure; success lost "Vera" (a wingman)
//     close                             the window, by its own button
//     again                             the program, which has ended, starts once more with the files that it left
//
// NAME is a layout name, "window" or "window.control". What follows a # is a comment. Without "mission" the player
// leaves a game at once. A game begins with its title film, which Escape ends.
#pragma once

#include "host/host.h"
#include "platform/headless/headless_machine.h"
#include "play/company.h"
#include "play/on_screen.h"

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

class ScriptPlayer
{
public:
    // Plays while the program waits. Pictures go to the folder.
    ScriptPlayer(plat::HeadlessMachine& machine, std::string_view script, std::string pictureFolder);
    virtual ~ScriptPlayer();
    ScriptPlayer(const ScriptPlayer&) = delete;
    ScriptPlayer& operator=(const ScriptPlayer&) = delete;

    bool IsDone() const;                                        // and every line has held
    const std::string& GetFailure() const { return m_failure; } // "12: ...", empty while every line has held

    // For programs that stay open after the script, until there is another one.
    void LetProgramRun() { m_endsProgram = false; }
    void Read(std::string_view script, plat::u32 firstLine = 1);

    // As the game does: enters the shell until the script ends. Returns what does not hold.
    std::string PlayShell(plat::WindowId window, std::string_view commandLine);

    // After each run of the shell: plays the game that it has started, or starts the program again after its end.
    // False: the script ends there.
    virtual bool PlayMission(LaunchRecord* record);
    virtual bool StartsAgain();

protected:
    virtual void ReadMore() { } // no line is left
    void Fail(const std::string& what);

    plat::HeadlessMachine& m_machine;
    plat::Player& m_hands;

private:
    using Words = std::vector<std::string>;
    struct Line
    {
        plat::u32 number;
        Words words;
    };
    using Move = std::function<bool()>; // a movement of a hand; false: not yet. A moment passes after each

    void Play();
    bool MakeMove(); // the next one
    void FinishMoves();
    void CheckWhatIsLeft();
    void Do(std::function<void()> move);
    void DoWithin(plat::u32 ms, std::function<std::string()> complain); // until no complaint comes
    void Pause(plat::u32 ms);
    void FailToUnderstand(const Words& words);
    void EndProgram();

    void StartLine();
    void Start(const Words& words);
    void StartPoint(const Words& words);
    void StartPress(const Words& words);
    void StartRelease(const Words& words);
    void StartClick(const Words& words);
    void StartRightClick(const Words& words);
    void StartDoubleClick(const Words& words);
    void StartHold(const Words& words);
    void StartDrag(const Words& words);
    void StartWheel(const Words& words);
    void StartKey(const Words& words);
    void StartType(const Words& words);
    void StartStick(const Words& words);
    void StartExpect(const Words& words);
    void ExpectLaunch(const Words& words);
    void StartWait(const Words& words);
    void StartShot(const Words& words);
    void StartSwitch(const Words& words);
    void StartCompany(const Words& words);
    void StartMission(const Words& words);
    void StartClose(const Words& words);
    void StartAgain(const Words& words);
    std::string Reach(Target target);
    void Drag(plat::Point from, plat::Point to);

    const std::string m_pictures;
    Company m_company;
    std::deque<Line> m_lines; // to come
    plat::u32 m_line = 0;     // the present one
    std::deque<Move> m_moves; // of the present one
    plat::u32 m_pauseStart = 0, m_pause = 0;
    std::string m_failure;
    bool m_endsProgram = true;

    std::optional<plat::u32> m_stick;
    std::string m_launch; // what the shell has started since the last use of a hand
    std::optional<MissionEnd> m_missionEnd;
    bool m_again = false;
};
