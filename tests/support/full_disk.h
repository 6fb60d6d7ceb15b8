#pragma once

#include <csignal>
#include <sys/resource.h>

// While it lives, no file of this process grows beyond its first bytes.
class FullDisk
{
public:
    explicit FullDisk(rlim_t room = 8)
    {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &m_before);
        const rlimit most { room, m_before.rlim_max };
        setrlimit(RLIMIT_FSIZE, &most);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &m_before); }
    FullDisk(const FullDisk&) = delete;
    FullDisk& operator=(const FullDisk&) = delete;

private:
    rlimit m_before {};
};
