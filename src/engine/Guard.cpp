#include "engine/Guard.hpp"

#include <backtrace.h>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <cxxabi.h>
#include <execinfo.h>
#include <set>

namespace engine {

static bool strictly = false;
static int failed = 0;

static std::vector<void*> currentTrace()
{
    std::vector<void*> frames(48);
    frames.resize(
        static_cast<std::size_t>(backtrace(frames.data(), static_cast<int>(frames.size()))));
    return frames;
}

// One line for a function that was on its way, with the place where it was. Functions that were
// built into another one have lines of their own.
static int printFrame(void*, std::uintptr_t, const char* file, int line, const char* function)
{
    if (!function) return 0;
    char* const readable = abi::__cxa_demangle(function, nullptr, nullptr, nullptr);
    std::fprintf(stderr, "  %s", readable ? readable : function);
    if (file) std::fprintf(stderr, "  %s:%d", file, line);
    std::fputc('\n', stderr);
    std::free(readable);
    return 0;
}

static void printTrace(const std::vector<void*>& trace)
{
    const auto ignore = [](void*, const char*, int) {};
    static backtrace_state* const state = backtrace_create_state(nullptr, 1, ignore, nullptr);
    // An address is that of the next instruction, which may belong to something else.
    for (std::size_t i = 1; i < trace.size(); ++i)
        backtrace_pcinfo(state, reinterpret_cast<std::uintptr_t>(trace[i]) - 1, printFrame, ignore,
                         nullptr);
}

static void print(const std::string& what, const std::vector<void*>& trace)
{
    static constexpr char line[] = "----------------------------------------";
    std::fprintf(stderr, "%s\nERROR: %s\n\n", line, what.c_str());
    printTrace(trace);
    std::fprintf(stderr, "%s\n", line);
}

Error::Error(const std::string& what) : std::runtime_error(what), trace_(currentTrace()) {}

void reportFailure()
{
    ++failed;
    try {
        throw;
    } catch (const Error& error) {
        print(error.what(), error.trace());
    } catch (const std::exception& error) {
        print(error.what(), currentTrace());
    } catch (...) {
        print("something that is no exception was thrown", currentTrace());
    }
}

void setStrict(bool strict)
{
    strictly = strict;
}

void complain(const std::string& what)
{
    // A missing picture is asked for again in every frame; saying so once is enough.
    static std::set<std::string> said;
    if (strictly) ++failed;
    if (said.insert(what).second || strictly) std::fprintf(stderr, "%s\n", what.c_str());
}

int failures()
{
    return failed;
}

} // namespace engine
