/*
 * Gives tests of file readers a fresh start: it resets the global state and makes the heap before
 * a test, then resets once more while the heap still stands and removes it.
 */
#pragma once

#include "core/base/object.h"
#include "core/base/run_reset.h"
#include "support/machine_test.h"

// What reads game files, from the state in which ShellMain begins.
class GameFilesTest : public MachineTest
{
protected:
    GameFilesTest()
    {
        RunReset::RunAll();
        CreateShellHeap();
    }
    ~GameFilesTest() override
    {
        RunReset::RunAll();
        DestroyShellHeap();
    }

    void Write(const std::string& name, const std::string& bytes) { WriteGameFile(name, bytes); }
    void Write(const std::string& name, std::span<const u8> bytes)
    {
        WriteGameFile(name, { reinterpret_cast<const char*>(bytes.data()), bytes.size() });
    }
};
