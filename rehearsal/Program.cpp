/*
 * Starts a program with its standard output tied to a pipe, reads that pipe line by line, and
 * collects the process once it has ended. A process_ of 0 means that there is none left to wait
 * for.
 */
#include "rehearsal/Program.hpp"

#include "engine/Files.hpp"
#include "engine/Guard.hpp"

#include <csignal>
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

Program::Program(const std::string& name, std::vector<std::string> arguments)
{
    const std::string path = engine::builtResources().parent_path() / name;
    arguments.insert(arguments.begin(), path);
    std::vector<char*> values;
    // These pointers lead into the strings, so the path has to be inserted before they are taken.
    for (std::string& argument : arguments) values.push_back(argument.data());
    values.push_back(nullptr);

    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) throw engine::Error("no pipe");
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    // The copy made here lacks O_CLOEXEC, so it alone stays open in the new program.
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
    const int failure =
        posix_spawn(&process_, path.c_str(), &actions, nullptr, values.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    ::close(ends[1]);
    output_ = ends[0];
    if (failure) throw engine::Error(path + " can't be started");
}

std::string Program::line()
{
    std::string text;
    for (char letter = 0; ::read(output_, &letter, 1) == 1 && letter != '\n';) text += letter;
    return text;
}

bool Program::runs()
{
    // Once collected, the number may go to another process, so it is forgotten at once.
    if (process_ && ::waitpid(process_, &status_, WNOHANG) == process_) process_ = 0;
    return process_ != 0;
}

bool Program::hasCrashed()
{
    // SIGKILL is left out because kill() sends it.
    return !runs() && WIFSIGNALED(status_) && WTERMSIG(status_) != SIGKILL;
}

void Program::kill()
{
    if (runs()) {
        ::kill(process_, SIGKILL);
        ::waitpid(process_, &status_, 0);
        process_ = 0;
    }
    if (output_ >= 0) ::close(output_);
    output_ = -1;
}
