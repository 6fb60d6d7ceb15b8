#include "platform/sdl/sdl_thread.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include <SDL.h>
#include <X11/Xlib.h>

namespace plat {

namespace {

// The thread asks for input, though SDL can wait for it: to end such a wait SDL writes to a window, and the process
// ends with an X error when that window is closed in the same moment.
constexpr u32 k_AskPeriod = 5; // ms

// Hints belong to the whole process, which may be a host that uses SDL itself: they are put back at the end.
class Hint
{
public:
    Hint(const char* name, const char* value)
        : m_name(name)
    {
        if (const char* old = SDL_GetHint(name))
            m_old = old;
        SDL_SetHint(name, value);
    }
    ~Hint()
    {
        if (m_old)
            SDL_SetHint(m_name, m_old->c_str());
        else
            SDL_ResetHint(m_name);
    }
    Hint(const Hint&) = delete;
    Hint& operator=(const Hint&) = delete;

private:
    const char* const m_name;
    std::optional<std::string> m_old;
};

// An X display may go away: a session ends, a remote connection breaks. The X library then ends the process on the
// spot, in the middle of a function that must not go on. It gets to do so when the program's other threads have ended.
class DisplayWatch
{
public:
    explicit DisplayWatch(SdlThread& thread)
    {
        t_thread = &thread;
        s_endProcess = XSetIOErrorHandler([](::Display* display) {
            if (t_thread)
                t_thread->OutliveDisplay();
            return s_endProcess(display);
        });
    }
    ~DisplayWatch() { XSetIOErrorHandler(s_endProcess); }
    DisplayWatch(const DisplayWatch&) = delete;
    DisplayWatch& operator=(const DisplayWatch&) = delete;

private:
    inline static thread_local SdlThread* t_thread = nullptr;
    inline static XIOErrorHandler s_endProcess = nullptr;
};

} // namespace

SdlThread::SdlThread(Client& client)
    : m_client(client)
{ }

void SdlThread::Start()
{
    m_thread = std::thread([this] { Work(); });
}

void SdlThread::Stop()
{
    {
        std::lock_guard lock(m_mutex);
        m_quit = true;
    }
    m_news.notify_one();
    m_thread.join();
}

void SdlThread::Do(const std::function<void()>& job)
{
    std::promise<void> done;
    Add({ job, &done });
    done.get_future().wait();
}

void SdlThread::Post(std::function<void()> job)
{
    Add({ std::move(job) });
}

void SdlThread::Add(Job job)
{
    {
        std::lock_guard lock(m_mutex);
        m_jobs.push_back(std::move(job));
    }
    m_news.notify_one();
}

void SdlThread::Wake()
{
    {
        std::lock_guard lock(m_mutex);
        m_woken = true;
    }
    m_news.notify_one();
}

void SdlThread::Work()
{
    const Hint k_Hints[] = {
        { SDL_HINT_NO_SIGNAL_HANDLERS, "1" },                 // signals are the host's affair
        { SDL_HINT_VIDEODRIVER, "x11,wayland,KMSDRM" },       // or SDL ends up with a screen that nobody sees
        { SDL_HINT_FRAMEBUFFER_ACCELERATION, "0" },           // a renderer would replace a host's native window
        { SDL_HINT_AUTO_UPDATE_JOYSTICKS, "0" },              // or SDL asks them a thousand times a second
        { SDL_HINT_JOYSTICK_HIDAPI, "0" },                    // the system's own drivers know them, and start sooner
        { SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0" },          // the window says so itself
        { SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0" }, // a window among others
    };
    const DisplayWatch watch(*this);
    // Never SDL_Quit: a host may use SDL as well. Events work without a display, too.
    SDL_InitSubSystem(SDL_INIT_EVENTS);
    const bool hasVideo = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    m_client.Begin();

    do {
        DoJobs();
        for (SDL_Event event; SDL_PollEvent(&event);)
            m_client.OnEvent(event);
    } while (WaitForNews(std::min(m_client.Pass(), k_AskPeriod)));

    DoJobs();
    m_client.End();
    if (hasVideo)
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
}

bool SdlThread::WaitForNews(u32 ms)
{
    std::unique_lock lock(m_mutex);
    m_news.wait_for(lock, std::chrono::milliseconds(ms), [this] { return m_woken || m_quit || !m_jobs.empty(); });
    m_woken = false;
    return !m_quit;
}

void SdlThread::DoJobs()
{
    std::unique_lock lock(m_mutex);
    while (!m_jobs.empty()) {
        const Job job = std::move(m_jobs.front());
        m_jobs.pop_front();
        lock.unlock();
        m_waiting = job.done;
        job.run();
        if (std::exchange(m_waiting, nullptr))
            job.done->set_value();
        lock.lock();
    }
}

void SdlThread::OutliveDisplay()
{
    if (m_waiting)
        m_waiting->set_value();
    do {
        m_client.OnDisplayLost();
        std::lock_guard lock(m_mutex);
        for (const Job& job : std::exchange(m_jobs, {})) {
            if (job.done)
                job.done->set_value();
        }
    } while (WaitForNews(k_AskPeriod));
}

} // namespace plat
