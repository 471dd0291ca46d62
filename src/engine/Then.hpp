#pragma once

#include "engine/Node.hpp"

#include <functional>
#include <memory>
#include <utility>

namespace engine {

// In a Then's first place: the answer is for a service that lives for the run.
struct Forever
{};
inline constexpr Forever forever;

// What to do when an answer comes, and for whom: the answer is forgotten when that node has gone.
// Everything that comes later than the call that asked for it is handed on as one of these.
template <class... Arguments>
class Then
{
public:
    using Function = std::function<void(Arguments...)>;

    // Nobody waits.
    Then() = default;

    Then(const Node* whom, Function what) : what_(std::move(what)), whom_(whom), life_(whom->life())
    {}
    Then(Forever, Function what) : what_(std::move(what)) {}

    bool awaited() const { return what_ && !(whom_ && life_.expired()); }
    // Whether it is for a node that is off the running scene now.
    bool paused() const { return awaited() && whom_ && !whom_->running(); }

    void operator()(Arguments... arguments) const
    {
        if (awaited()) what_(std::forward<Arguments>(arguments)...);
    }

private:
    Function what_;
    const Node* whom_ = nullptr;
    std::weak_ptr<const void> life_;
};

} // namespace engine
