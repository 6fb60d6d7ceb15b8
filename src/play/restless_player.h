// Somebody who uses whatever is on the screen, in any order and at the wrong moment, and at the end wants to go home.
// The same seed plays the same way. What was played is written down as a script, which can be played alone.
#pragma once

#include "play/script_player.h"

#include <fstream>
#include <random>

class RestlessPlayer : public ScriptPlayer
{
public:
    // Steps are lines of the script.
    RestlessPlayer(plat::HeadlessMachine& machine, plat::u32 seed, plat::u32 steps, const std::string& script,
        std::string pictureFolder);

    bool PlayMission(LaunchRecord* record) override;
    bool StartsAgain() override;

private:
    void ReadMore() override;
    std::string MakeUpStep();
    std::string GoHome();
    std::vector<std::string> ListTargets();
    std::string PickTarget();
    std::string PickGame();
    template <class Table> const auto& PickFrom(const Table& table);

    std::mt19937 m_random;
    const plat::u32 m_steps;
    const bool m_isSociable;           // comes for the network
    plat::u32 m_step = 0;              // the last one
    plat::u32 m_wayHome = 0;           // how many steps ago the player had enough
    bool m_leaves = false;             // has used EXIT on the main menu
    std::map<std::string, u32> m_uses; // of what is on the screen
    std::ofstream m_script;
};
