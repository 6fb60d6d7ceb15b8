#pragma once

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
