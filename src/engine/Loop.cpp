/*
 * Runs the services of the engine in a fixed order once per frame, and passes on the change
 * between background and foreground. Removed nodes are held in a list that is emptied late in the
 * frame, after the callbacks that may have removed them.
 */
#include "engine/Loop.hpp"

namespace engine {

static Loop* running = nullptr;

Loop& loop()
{
    if (!running) throw Error("no frame loop has been started");
    return *running;
}

Loop::Loop(std::unique_ptr<Clock> clock) : clock_(std::move(clock))
{
    if (running) throw Error("a frame loop runs already");
    running = this;
}

Loop::~Loop()
{
    // Must come before the pointer is cleared: nodes that leave with their scenes still call
    // loop().
    scenes.clear();
    letRemovedGo();
    running = nullptr;
}

void Loop::frame()
{
    ++frameNumber_;
    clock_->nextFrame();
    // A copy, since a service may register another while this runs; that one starts with the next
    // frame.
    const auto services = services_;
    for (const auto& service : services) guard(service);
    // The list is emptied first, so what a call posts waits for the next frame.
    for (const auto& call : std::exchange(posted_, {})) guard(call);
    touches.settle();
    timers.advance(clock_->frame());
    actions.advance(clock_->frame());
    letRemovedGo();
    scenes.settle();
    sound.update();
}

// A node's last reference may hold others that are removed as it goes.
void Loop::letRemovedGo()
{
    while (!removed_.empty()) std::exchange(removed_, {}).clear();
}

void Loop::enterBackground()
{
    touches.cancelAll();
    sound.hush(true);
    for (const auto& hook : background_) guard(hook);
}

void Loop::enterForeground()
{
    clock_->skip();
    sound.hush(false);
    for (const auto& hook : foreground_) guard(hook);
}

} // namespace engine
