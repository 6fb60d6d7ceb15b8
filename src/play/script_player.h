// Plays the shell as a person would: by mouse and keyboard, looking at what is on the screen. A script has one step a
// line:
//
//     wait 500                          milliseconds
//     until shown NAME 5000             fails after that long; also hidden, enabled, disabled
//     click NAME                        also rightclick, doubleclick
//     click NAME row 3                  a row of a list, counted from 1
//     click NAME "text"                 whatever in there shows this text
//     hold NAME 800
//     drag NAME to NAME                 drag NAME by 40 0
//     key Escape                        type "Ana"
//     expect shown NAME                 also hidden, enabled, disabled
//     expect text NAME "Ana"            expect rows NAME 3
//     shot menu.png
//     close                             the window, by its own button
//
// NAME is a layout name, "window" or "window.control". What follows a # is a comment.
#pragma once

#include "platform/headless/headless_machine.h"

#include <deque>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

class ScriptPlayer
{
public:
    // Plays while the program waits. Pictures go to the folder.
    ScriptPlayer(plat::HeadlessMachine& machine, std::string script, std::string pictureFolder);
    ~ScriptPlayer();
    ScriptPlayer(const ScriptPlayer&) = delete;
    ScriptPlayer& operator=(const ScriptPlayer&) = delete;

    bool IsDone() const;                                        // and every line has held
    const std::string& GetFailure() const { return m_failure; } // "12: ...", empty while every line has held

private:
    using Words = std::vector<std::string>;
    using Target = std::span<const std::string>; // a name, and perhaps "row 3" or a text that stands in there
    using Move = std::function<bool()>;          // a movement of a hand; false: not yet. A moment passes after each

    void Play();
    void ReadLine();
    void Start(const Words& words);
    void StartClick(const Words& words);
    void StartDrag(const Words& words);
    void StartUntil(const Words& words);
    void CheckNow(const Words& words);
    void Fail(const std::string& what);
    void Pause(plat::u32 ms);

    void Do(std::function<void()> move);                // next
    std::optional<plat::Point> GetPlace(Target target); // of its middle; fails when it is not on the screen

    plat::HeadlessMachine& m_machine;
    std::string m_script; // what is left of it
    std::string m_pictures;
    plat::u32 m_line = 0;
    std::deque<Move> m_moves;
    plat::u32 m_pauseStart = 0, m_pause = 0;
    std::string m_failure;
};
