#pragma once

#include "platform/headless/headless_machine.h"
#include "support/temp_folder.h"

#include <gtest/gtest.h>

// Every test begins as ShellMain does, with fresh module state and an empty private heap, on a headless machine of its
// own over an empty game folder. It fails when the program did something that would hang a real machine
// (HeadlessMachine::GetFaults).
class MachineTest : public testing::Test
{
protected:
    explicit MachineTest(plat::HeadlessMachine::Options options = {}); // their root is replaced
    ~MachineTest() override;

    // By their game names: "SHELL\\MOVIES\\TITLE.AVI". Folders are made as needed.
    void WriteGameFile(std::string name, const std::string& bytes);
    void WriteGameFile(std::string name, std::span<const plat::u8> bytes);
    std::string ReadGameFile(std::string_view name); // empty where there is none

    // Lets time pass, as a program does that waits. Fixtures whose program has a frame loop turn it here.
    virtual void Run(plat::u32 ms);
    void RunUntil(plat::u32 ms); // since the start of the test

    // As a person does it, with time between the steps.
    void Click(plat::i32 x, plat::i32 y, plat::Player::Button button = plat::Player::Left);
    void DoubleClick(plat::i32 x, plat::i32 y);
    void Drag(plat::Point from, plat::Point to);
    void TapKey(std::string_view name); // platform/keys.h has the names
    void Type(std::string_view text);

    void CutLastConnection(); // the newest one of the whole network

    // What is on the screen, 0xRRGGBB.
    plat::u32 ColorAt(plat::i32 x, plat::i32 y) { return m_machine.GetPicture().GetColor(x, y); }

    // A window as a host has it, opened when first asked for.
    plat::WindowId GetWindow();

    TempFolder m_gameFolder;
    plat::HeadlessMachine& m_machine;
    plat::Player& m_player { m_machine.GetPlayer() };

private:
    const plat::u32 m_start;
    plat::WindowId m_window = 0;
};
