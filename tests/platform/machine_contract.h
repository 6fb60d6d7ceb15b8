#pragma once

#include "platform/platform.h"
#include "support/temp_folder.h"

#include <gtest/gtest.h>

// What the program may expect of every machine. The tests are in machine_contract_test.cpp; whoever has a machine
// instantiates them with the function that makes one over a game folder.
using MakeMachine = std::unique_ptr<plat::Machine> (*)(const std::string& root);

class MachineContract : public testing::TestWithParam<MakeMachine>
{
protected:
    // Runs the frames of a program that does nothing, until something holds.
    bool WaitUntil(const std::function<bool()>& holds)
    {
        const plat::u32 start = m_machine->GetClock().NowMs();
        while (!holds()) {
            if (m_machine->GetClock().NowMs() - start > 10'000)
                return false;
            m_machine->GetClock().Wait(10);
        }
        return true;
    }

    TempFolder m_folder;
    const std::unique_ptr<plat::Machine> m_machine = GetParam()(m_folder.GetPath());
};
