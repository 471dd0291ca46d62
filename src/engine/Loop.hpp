#pragma once

#include "engine/Actions.hpp"
#include "engine/Armatures.hpp"
#include "engine/Clock.hpp"
#include "engine/Device.hpp"
#include "engine/Files.hpp"
#include "engine/Fonts.hpp"
#include "engine/Keys.hpp"
#include "engine/Layout.hpp"
#include "engine/Pictures.hpp"
#include "engine/Scene.hpp"
#include "engine/Settings.hpp"
#include "engine/Sound.hpp"
#include "engine/Timers.hpp"
#include "engine/Touch.hpp"

#include <functional>
#include <memory>
#include <vector>

namespace engine {

class Display;

// The area that every screen is drawn for.
inline constexpr Size design{1334, 750};

// The engine itself: it owns the clock, the scenes and every service, and turns time into frames.
// One exists at a time; the game reaches it through loop(). It needs no window, so that tests and
// simulations run the very same frames as fast as the machine can.
class Loop
{
public:
    explicit Loop(std::unique_ptr<Clock> clock);
    ~Loop();
    Loop(const Loop&) = delete;

    // One frame: what came from outside, timers, actions, removals, then changes of scene.
    void frame();
    // Timers and actions that are started in one frame begin with the next.
    int frameNumber() const { return frameNumber_; }

    // Runs at the start of every frame, for the whole run: input, replies, bridge answers.
    void eachFrame(std::function<void()> service) { services_.push_back(std::move(service)); }

    // Runs at the start of the next frame. What answers a call answers through this.
    void post(std::function<void()> call) { posted_.push_back(std::move(call)); }

    // Keeps a removed node until the frame is over, since it may be in the middle of a callback.
    void keepUntilFrameEnds(std::shared_ptr<Node> node) { removed_.push_back(std::move(node)); }

    void onBackground(std::function<void()> hook) { background_.push_back(std::move(hook)); }
    void onForeground(std::function<void()> hook) { foreground_.push_back(std::move(hook)); }
    void enterBackground();
    void enterForeground(); // the time away is no frame; the wall clock tells how long it was

    Clock& clock() const { return *clock_; }

    Display* display = nullptr;   // what shows the game; none in most tests
    Device device = thisDevice(); // tests may say that it is another
    Files files;
    Settings settings{files};
    Secrets secrets{files};
    Sound sound{files};
    Pictures pictures{files};
    Armatures armatures{files, pictures};
    Fonts fonts{files};
    Layouts layouts{files};
    Timers timers;
    Actions actions;
    Touches touches;
    Keys keys;
    Scenes scenes;

private:
    void letRemovedGo();

    int frameNumber_ = 0;
    std::unique_ptr<Clock> clock_;
    std::vector<std::function<void()>> services_;
    std::vector<std::function<void()>> posted_;
    std::vector<std::function<void()>> background_;
    std::vector<std::function<void()>> foreground_;
    std::vector<std::shared_ptr<Node>> removed_;
};

// The loop that runs. There always is one while the game lives.
Loop& loop();

} // namespace engine
