#include "engine/Guard.hpp"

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
    frames.resize(backtrace(frames.data(), static_cast<int>(frames.size())));
    return frames;
}

static void print(const std::string& what, const std::vector<void*>& trace)
{
    static constexpr char line[] = "----------------------------------------";
    std::fprintf(stderr, "%s\nERROR: %s\n\n", line, what.c_str());
    if (char** const names = backtrace_symbols(trace.data(), static_cast<int>(trace.size()))) {
        for (std::size_t i = 1; i < trace.size(); ++i) std::fprintf(stderr, "  %s\n", names[i]);
        std::free(names);
    }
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

void setStrict(bool strict) { strictly = strict; }

void complain(const std::string& what)
{
    // A missing picture is asked for again in every frame; saying so once is enough.
    static std::set<std::string> said;
    if (strictly) ++failed;
    if (said.insert(what).second || strictly) std::fprintf(stderr, "%s\n", what.c_str());
}

int failures() { return failed; }

} // namespace engine
