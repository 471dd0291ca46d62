#pragma once

#include <cstdio>
#include <fcntl.h>
#include <unistd.h>

// Sends what is printed to nowhere while it lives: the terminal's speed is not ours.
class Silence
{
public:
    Silence() : screen_(dup(STDOUT_FILENO))
    {
        std::fflush(stdout);
        const int nowhere = open("/dev/null", O_WRONLY);
        dup2(nowhere, STDOUT_FILENO);
        close(nowhere);
    }
    ~Silence()
    {
        std::fflush(stdout);
        dup2(screen_, STDOUT_FILENO);
        close(screen_);
    }
    Silence(const Silence&) = delete;

private:
    const int screen_;
};
