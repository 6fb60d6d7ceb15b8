// What holds on every page between two steps of the player, whatever he did.
#pragma once

#include <string>
#include <vector>

class ShellApp;

struct Answer
{
    std::string control;
    void (*click)(ShellApp& app); // null: more than a click is answered
};

std::vector<Answer> GetAnswers(); // what can be used now: nothing behind a modal window
bool IsFilmPlaying();             // over the whole screen; nothing but keys is answered
std::string FindFault();          // empty: all is well
