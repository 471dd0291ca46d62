#pragma once

#include <stdexcept>
#include <string>
#include <vector>

namespace engine {

// A failure that remembers where it happened, so that it can be found from a player's log.
class Error : public std::runtime_error
{
public:
    explicit Error(const std::string& what);
    const std::vector<void*>& trace() const { return trace_; }

private:
    std::vector<void*> trace_;
};

// Prints the failure that is being handled, with its trace, between two lines of 40 dashes.
void reportFailure();

// While tests run and pictures are taken, a missing picture, sound or map is a failure; for a player
// it is a console line and a plain stand-in.
void setStrict(bool strict);
void complain(const std::string& what);

// How many failures and complaints there were, for tests to look at.
int failures();

// Runs a callback of the frame loop: whatever it throws is printed, and the game goes on.
template <class Function>
void guard(Function&& function)
{
    try {
        function();
    } catch (...) {
        reportFailure();
    }
}

} // namespace engine
