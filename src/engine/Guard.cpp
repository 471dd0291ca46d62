#include "engine/Guard.hpp"

#include <backtrace.h>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <ctime>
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
static void printFunction(const char* function, const char* file, int line)
{
    char* const readable = abi::__cxa_demangle(function, nullptr, nullptr, nullptr);
    std::fprintf(stderr, "  %s", readable ? readable : function);
    if (file) std::fprintf(stderr, "  %s:%d", file, line);
    std::fputc('\n', stderr);
    std::free(readable);
}

static void printTrace(const std::vector<void*>& trace)
{
    constexpr auto ignore = [](void*, const char*, int) {};
    static backtrace_state* const state = backtrace_create_state(nullptr, 1, ignore, nullptr);
    const auto place = [](void* known, std::uintptr_t, const char* file, int line,
                          const char* function) {
        if (!function) return 0;
        printFunction(function, file, line);
        *static_cast<bool*>(known) = true;
        return 0;
    };
    // What players get was built without places, but the names are there.
    const auto name = [](void*, std::uintptr_t, const char* function, std::uintptr_t,
                         std::uintptr_t) {
        if (function) printFunction(function, nullptr, 0);
    };
    for (std::size_t i = 1; i < trace.size(); ++i) {
        // An address is that of the next instruction, which may belong to something else.
        const std::uintptr_t address = reinterpret_cast<std::uintptr_t>(trace[i]) - 1;
        bool known = false;
        backtrace_pcinfo(state, address, place, ignore, &known);
        if (!known) backtrace_syminfo(state, address, name, ignore, nullptr);
    }
}

static void print(const std::string& what, const std::vector<void*>& trace)
{
    static constexpr char line[] = "----------------------------------------";
    const std::time_t now = std::time(nullptr);
    char when[20] = "";
    std::strftime(when, sizeof when, "%F %T", std::localtime(&now));
    std::fprintf(stderr, "%s\n%s ERROR: %s\n\n", line, when, what.c_str());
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
