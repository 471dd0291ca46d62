#pragma once

#include <functional>
#include <memory>
#include <utility>

namespace engine {

// What a screen does when something happens to a widget. It may replace itself while it runs, and
// what it remembers from one call to the next stays with it.
template <class... Arguments>
class Handler
{
public:
    Handler() = default;
    Handler(std::function<void(Arguments...)> function)
        : function_(function ? std::make_shared<Function>(std::move(function)) : nullptr)
    {}

    void operator()(Arguments... arguments) const
    {
        if (const auto function = function_) (*function)(arguments...);
    }

private:
    using Function = std::function<void(Arguments...)>;
    std::shared_ptr<Function> function_;
};

} // namespace engine
