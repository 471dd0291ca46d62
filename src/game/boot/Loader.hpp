#pragma once

#include "engine/Timers.hpp"
#include "game/App.hpp"

#include <functional>
#include <vector>

// Builds the game one step a frame, while the start screen's bar shows how far it is. A step that
// fails ends the loading, since the game cannot do without it: the start screen says so, and the
// console says why. So does an end that fails.
class Loader
{
public:
    Loader(std::vector<App::Step> steps, std::function<void()> done,
           std::function<void()> failed = {});
    ~Loader();

private:
    void step();
    void show(int percent) const;

    std::vector<App::Step> steps_;
    std::function<void()> failed_;
    std::size_t next_ = 0;
    engine::TimerHandle frames_;
};
