#pragma once

#include "platform/files.h"

#include <csignal>
#include <functional>

#include <sys/wait.h>
#include <unistd.h>

// Runs it in a process of its own, which may be killed or starved. Returns its status, as waitpid gives it.
inline int InChild(const std::function<void()>& work)
{
    const pid_t child = fork();
    if (child == 0) {
        work();
        _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    return status;
}

// The same, but killed after so many steps of writing files. False: it came to its end before.
inline bool IsKilledAfter(int steps, const std::function<void()>& work)
{
    static int s_left;
    return WIFSIGNALED(InChild([&] {
        s_left = steps;
        plat::g_OnReplaceStep = [] {
            if (s_left-- == 0)
                raise(SIGKILL);
        };
        work();
    }));
}
