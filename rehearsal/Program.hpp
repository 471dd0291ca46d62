#pragma once

#include <string>
#include <sys/types.h>
#include <vector>

// One of the game's programs, started as a process of its own. It ends with this object, as
// suddenly as in a power cut.
class Program
{
public:
    // Lies beside the program that runs.
    Program(const std::string& name, std::vector<std::string> arguments);
    ~Program() { kill(); }
    Program(const Program&) = delete;

    // The next line that it writes; empty if it ends before.
    std::string line();
    void kill();
    // Whether it has ended by itself, in a way that no program should.
    bool hasCrashed();
    bool runs();

private:
    pid_t process_ = 0;
    int output_ = -1;
    int status_ = 0;
};
