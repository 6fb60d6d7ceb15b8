// The one thread that calls SDL: it runs what others hand it and takes the player's input in.
#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <future>
#include <mutex>
#include <thread>

#include <SDL_events.h>

#include "platform/platform.h"

namespace plat {

class SdlThread
{
public:
    // Whom the thread works for. Everything here is called on the thread.
    class Client
    {
    public:
        virtual void Begin() = 0;
        virtual void OnEvent(const SDL_Event&) = 0;
        virtual u32 Pass() = 0; // after events and jobs; returns in how many ms it must come again at the latest
        virtual void OnDisplayLost() = 0; // the program must end
        virtual void End() = 0;

    protected:
        ~Client() = default;
    };

    explicit SdlThread(Client&);

    void Start();
    void Stop(); // when it has done what was handed over before

    void Do(const std::function<void()>& job); // and waits for it
    void Post(std::function<void()> job);
    void Wake(); // a pass comes soon

    void OutliveDisplay(); // returns when the program has stopped the thread

private:
    struct Job
    {
        std::function<void()> run;
        std::promise<void>* done = nullptr; // for whoever waits
    };

    void Add(Job);
    void Work();
    void DoJobs();
    bool WaitForNews(u32 ms); // false: to quit

    Client& m_client;
    std::mutex m_mutex; // of all that follows
    std::condition_variable m_news;
    std::deque<Job> m_jobs;
    bool m_woken = false;
    bool m_quit = false;
    std::promise<void>* m_waiting = nullptr; // for the job that runs; of the thread itself
    std::thread m_thread;
};

} // namespace plat
