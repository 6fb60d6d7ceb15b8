/*
 * Joins clock, files, sound, network, windows, display and input into one machine run by a single
 * SDL thread. The program calls the getters; the thread calls back through SdlThread::Client, with
 * Begin, events, Pass and End, and these are passed on to display, input and windows. Sound is
 * opened late, by a task that GetSound posts.
 */
#include "platform/sdl/sdl_machine.h"

#include <algorithm>
#include <mutex>

#include <SDL.h>
#include <sys/sysinfo.h>

#include "platform/files.h"
#include "platform/film.h"
#include "platform/mixer.h"
#include "platform/sdl/sdl_display.h"
#include "platform/sdl/sdl_input.h"
#include "platform/sdl/sdl_windows.h"
#include "platform/sockets.h"
#include "platform/thread_clock.h"

namespace plat {

namespace {

constexpr u32 k_LongestPass = 250; // ms; SDL notices some things only when it is asked
constexpr u16 k_SoundPiece = 1024; // pairs of samples, 23 ms

// What network sessions go on using when this machine is gone.
template <class T> T& OfProcess()
{
    // Created at first use and deliberately not deleted, so it outlives every machine, and several
    // machines share it.
    static T& s_one = *new T;
    return s_one;
}

class SdlMachine final : public Machine, private SdlThread::Client
{
public:
    explicit SdlMachine(const std::string& folder)
        : m_files(folder)
        , m_display(m_thread)
        , m_input(m_thread, m_clock, m_display)
        , m_windows(m_thread, m_clock, m_display, m_input)
    {
        // Last, because the thread calls back into members that must all be built by then. The
        // destructor stops it while they still exist.
        m_thread.Start();
    }
    ~SdlMachine() override { m_thread.Stop(); }

    Clock& GetClock() override { return m_clock; }
    Windows& GetWindows() override { return m_windows; }
    Display& GetDisplay() override { return m_display; }
    Input& GetInput() override { return m_input; }
    Files& GetFiles() override { return m_files; }
    Network& GetNetwork() override { return m_network; }
    std::unique_ptr<Disc> OpenDisc() override { return nullptr; }

    // A program that stays silent opens no output.
    Sound& GetSound() override
    {
        // Several threads may ask at once, yet one task is posted. Nobody waits for it: the mixer
        // can be used before the output is open.
        std::call_once(m_soundAsked, [this] { m_thread.Post([this] { OpenSound(); }); });
        return m_mixer;
    }

    std::unique_ptr<Film> OpenFilm(std::string_view path, bool green6) override
    {
        const std::string hostPath = m_files.HostPath(path);
        return hostPath.empty() ? nullptr : OpenFilmFile(hostPath, green6, GetSound(), m_clock, Decoding::Ahead);
    }

    u64 TotalMemory() const override
    {
        struct sysinfo info
        { };
        sysinfo(&info);
        // Counted in units of mem_unit bytes and widened before adding, so that large sums fit. If
        // the call fails, the zeroed structure gives 0.
        return (u64 { info.totalram } + info.totalswap) * info.mem_unit;
    }

private:
    void Begin() override { m_windows.Begin(); }

    void OnEvent(const SDL_Event& event) override
    {
        // The display goes first: after a change of size it fits the picture anew, and the input
        // then converts the pointer with the new frame.
        if (event.type == SDL_WINDOWEVENT)
            m_display.OnWindowEvent(event.window);
        m_input.OnEvent(event);
        m_windows.OnEvent(event);
    }

    // The shortest wait wins: with 5 ms from a picture and 10 from a stick in use, it is 5.
    u32 Pass() override { return std::min({ m_display.Show(), m_input.AskSticks(), k_LongestPass }); }

    void OnDisplayLost() override { m_windows.OnDisplayLost(); }

    void End() override
    {
        // Closed before anything else, since its callback mixes from m_mixer on a thread of SDL's
        // own.
        if (m_output)
            SDL_CloseAudioDevice(m_output);
        if (m_hasSound)
            SDL_QuitSubSystem(SDL_INIT_AUDIO);
        m_input.End();
        m_windows.End();
    }

    void OpenSound()
    {
        m_hasSound = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
        if (m_hasSound) {
            SDL_AudioSpec wanted {}, given;
            wanted.freq = 44100;
            wanted.format = AUDIO_S16SYS;
            wanted.channels = 2;
            wanted.samples = k_SoundPiece;
            wanted.userdata = &m_mixer;
            wanted.callback = [](void* mixer, u8* bytes, int size) {
                // The size is in bytes: 1024 pairs of 16-bit samples are 4096 bytes, or 2048
                // samples.
                static_cast<Mixer*>(mixer)->Mix({ reinterpret_cast<i16*>(bytes), size / sizeof(i16) });
            };
            // With 0 as the last argument SDL converts where the hardware differs, so the callback
            // gets the wanted format. A new device is paused until told otherwise.
            m_output = SDL_OpenAudioDevice(nullptr, 0, &wanted, &given, 0);
        }
        if (m_output)
            SDL_PauseAudioDevice(m_output, 0);
        else
            m_mixer.BeSilent(m_clock);
    }

    // Declared before the display, input and windows, which take a reference to it when they are
    // built; these three also build on each other in this order.
    SdlThread m_thread { *this };
    ThreadClock& m_clock = OfProcess<ThreadClock>();
    Sockets& m_network = OfProcess<Sockets>();
    DiskFiles m_files;
    Mixer m_mixer;
    std::once_flag m_soundAsked;
    bool m_hasSound = false;
    SDL_AudioDeviceID m_output = 0;
    SdlDisplay m_display;
    SdlInput m_input;
    SdlWindows m_windows;
};

} // namespace

std::unique_ptr<Machine> MakeSdlMachine(const std::string& folder)
{
    return std::make_unique<SdlMachine>(folder);
}

} // namespace plat
