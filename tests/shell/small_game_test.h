// Tests that run the whole shell stand on this: a game just large enough for the pages that there are.
#pragma once

#include "kx3shell.h"
#include "support/machine_test.h"

class SmallGameTest : public MachineTest
{
protected:
    explicit SmallGameTest(plat::HeadlessMachine::Options options = {});

    static std::string MakeLayout();
    static std::string MakeSound(const std::string& samples);

    // Sounds that were started since the beginning, by their samples. The menu's music is "music", its buttons are
    // "touch" and "press".
    std::vector<std::string> GetHeard() const;

    LaunchRecord m_record {};
};
