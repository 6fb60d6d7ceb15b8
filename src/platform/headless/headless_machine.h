// The machine of tests and scripts: no screen, no speakers, and time that passes only while the program waits.
#pragma once

#include "platform/files.h"
#include "platform/headless/headless_sound.h"
#include "platform/headless/memory_network.h"
#include "platform/headless/player.h"
#include "platform/sockets.h"

namespace plat {

class HeadlessMachine : public Machine
{
public:
    struct Options
    {
        std::string root = ".";  // the game's folder
        bool realTime = false;   // a real clock, a thread for each ticker, and real sockets
        bool keepsTrace = false; // see GetTrace
        u64 memory = u64 { 4 } << 30;
        HeadlessDisplay::Options display;
        HeadlessWindows::Options windows;
    };

    HeadlessMachine();
    explicit HeadlessMachine(Options options);

    // For those who test: what goes in ...
    Player& GetPlayer() { return m_player; }
    HeadlessClock& GetClock() override { return m_clock; }       // After and OnWait bring input while the program runs
    HeadlessWindows& GetWindows() override { return m_windows; } // AnswerNext

    // ... and what comes out.
    const Picture& GetPicture() const { return m_display.GetPicture(); }
    HeadlessSound& GetSound() override { return m_sound; }                       // GetPlays
    std::vector<std::string> GetTrace() const { return m_journal.GetTrace(); }   // two equal runs give the same
    std::vector<std::string> GetFaults() const { return m_journal.GetFaults(); } // what would hang a real machine

    HeadlessDisplay& GetDisplay() override { return m_display; }
    HeadlessInput& GetInput() override { return m_input; }
    DiskFiles& GetFiles() override { return m_files; }
    Network& GetNetwork() override { return m_realTime ? static_cast<Network&>(m_sockets) : m_network; }
    MemoryNetwork& GetMemoryNetwork() { return m_network; } // Cut
    std::unique_ptr<Film> OpenFilm(std::string_view path, bool green6) override;
    std::unique_ptr<Disc> OpenDisc() override { return nullptr; }
    u64 TotalMemory() const override { return m_memory; }

private:
    Journal m_journal;
    HeadlessClock m_clock;
    HeadlessInput m_input;
    HeadlessWindows m_windows;
    HeadlessDisplay m_display;
    HeadlessSound m_sound;
    DiskFiles m_files;
    MemoryNetwork m_network;
    Sockets m_sockets;
    Player m_player;
    const u64 m_memory;
    const bool m_realTime;
};

} // namespace plat
