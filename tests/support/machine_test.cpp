/*
 * Gives a test a headless machine of its own and moves mouse and keys on it as a person would. The
 * constructor installs the machine, resets module state and makes the heap; the destructor reports
 * the machine's faults and takes these down again. The input methods go through the player and
 * call Run after each step, so a fixture that overrides Run lets its program see each step.
 */
#include "support/machine_test.h"

#include "core/base/object.h"
#include "core/base/run_reset.h"

#include <algorithm>

using namespace plat;

static constexpr u32 k_HandMs = 30; // between two movements of a hand

static HeadlessMachine& InstallMachine(HeadlessMachine::Options options, const TempFolder& folder)
{
    options.root = folder.GetPath();
    auto machine = std::make_unique<HeadlessMachine>(std::move(options));
    // Install takes over the pointer, not the object, so this reference stays good after the move.
    HeadlessMachine& installed = *machine;
    Install(std::move(machine));
    return installed;
}

// Relies on the order of the members: the folder must exist before the machine that has it as its
// root, and the machine before its clock is read.
MachineTest::MachineTest(HeadlessMachine::Options options)
    : m_machine(InstallMachine(std::move(options), m_gameFolder))
    , m_start(m_machine.GetClock().NowMs())
{
    RunReset::RunAll();
    CreateShellHeap();
}

MachineTest::~MachineTest()
{
    for (const std::string& fault : m_machine.GetFaults())
        ADD_FAILURE() << fault;
    // Module state is reset while the heap and the machine still stand.
    RunReset::RunAll();
    DestroyShellHeap();
    Install(nullptr);
}

void MachineTest::WriteGameFile(std::string name, const std::string& bytes)
{
    std::ranges::replace(name, '\\', '/');
    m_gameFolder.Write(name, bytes);
}

void MachineTest::WriteGameFile(std::string name, std::span<const u8> bytes)
{
    WriteGameFile(std::move(name), std::string(bytes.begin(), bytes.end()));
}

// A missing file and an empty one give the same answer.
std::string MachineTest::ReadGameFile(std::string_view name)
{
    const auto bytes = m_machine.GetFiles().Read(name);
    return bytes ? std::string(bytes->begin(), bytes->end()) : std::string();
}

void MachineTest::Run(u32 ms)
{
    Clock& clock = m_machine.GetClock();
    const u32 start = clock.NowMs();
    // If Wait returns early, the rest is waited for. The unsigned difference stays right when the
    // clock wraps.
    for (u32 past = 0; past < ms; past = clock.NowMs() - start)
        clock.Wait(ms - past);
}

void MachineTest::RunUntil(u32 ms)
{
    // After 120 ms, RunUntil(500) runs 380 more; a moment already past runs nothing.
    const u32 past = m_machine.GetClock().NowMs() - m_start;
    if (past < ms)
        Run(ms - past);
}

void MachineTest::Click(i32 x, i32 y, Player::Button button)
{
    m_player.MoveTo({ x, y });
    Run(k_HandMs);
    m_player.Press(button);
    Run(k_HandMs);
    m_player.Release(button);
    Run(k_HandMs);
}

void MachineTest::DoubleClick(i32 x, i32 y)
{
    Click(x, y);
    Click(x, y);
}

void MachineTest::Drag(Point from, Point to)
{
    m_player.MoveTo(from);
    Run(k_HandMs);
    m_player.Press();
    Run(k_HandMs);
    // A stop halfway shows the program a movement with the button held before the end is reached.
    m_player.MoveTo({ (from.x + to.x) / 2, (from.y + to.y) / 2 });
    Run(k_HandMs);
    m_player.MoveTo(to);
    Run(k_HandMs);
    m_player.Release();
    Run(k_HandMs);
}

void MachineTest::TapKey(std::string_view name)
{
    // An unknown name fails the test and leaves only this method; the test's next line still runs.
    ASSERT_TRUE(m_player.PressKey(name)) << "no key \"" << name << '"';
    Run(k_HandMs);
    m_player.ReleaseKey(name);
    Run(k_HandMs);
}

void MachineTest::Type(std::string_view text)
{
    // Sends single bytes, so a character of several bytes would arrive in pieces.
    for (std::size_t i = 0; i < text.size(); i++) {
        m_player.Type(text.substr(i, 1));
        Run(k_HandMs);
    }
}

void MachineTest::CutLastConnection()
{
    MemoryNetwork& network = m_machine.GetMemoryNetwork();
    network.Cut(network.CountConnections() - 1);
}

WindowId MachineTest::GetWindow()
{
    // 0 means not opened yet; later calls return the same window.
    if (m_window == 0)
        m_window = m_machine.GetWindows().Open("test", 640, 480);
    return m_window;
}
