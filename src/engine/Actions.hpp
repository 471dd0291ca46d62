#pragma once

#include "engine/Node.hpp"

#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace engine {

// Something that a node does over time.
class Motion
{
public:
    static constexpr double goingOn = -1;

    virtual ~Motion() = default;
    virtual void start(Node&) {}
    // Moves on. Returns how much of the time was left over when it came to its end, or `goingOn`.
    virtual double advance(Node& node, double seconds) = 0;
};

// A motion from a beginning to an end, which can be eased. What `begin` returns is told how far
// along the way it is, from 0 to 1.
class Tween : public Motion
{
public:
    using Step = std::function<void(Node&, float)>;
    using Begin = std::function<Step(Node&)>;

    Tween(double seconds, Begin begin) : seconds_(seconds), begin_(std::move(begin)) {}
    void ease(std::function<float(float)> curve) { curve_ = std::move(curve); }

    void start(Node& node) override;
    double advance(Node& node, double seconds) override;

private:
    double seconds_;
    double passed_ = 0;
    Begin begin_;
    Step step_;
    std::function<float(float)> curve_;
};
using TweenAction = std::unique_ptr<Tween>;

TweenAction moveTo(double seconds, Vec2 place);
TweenAction moveBy(double seconds, Vec2 way); // adds up with other moves
TweenAction scaleTo(double seconds, float x, float y);
TweenAction scaleTo(double seconds, float scale);
TweenAction rotateTo(double seconds, float degrees);
TweenAction rotateBy(double seconds, float degrees);
TweenAction fadeTo(double seconds, float opacity);
TweenAction fadeIn(double seconds);
TweenAction fadeOut(double seconds);
TweenAction tintTo(double seconds, Color tint);
TweenAction blink(double seconds, int times);

TweenAction easeIn(TweenAction tween, float rate);
TweenAction easeOut(TweenAction tween, float rate);
TweenAction easeBackOut(TweenAction tween);
TweenAction easeBounceOut(TweenAction tween);
TweenAction easeElasticInOut(TweenAction tween, float period = 0.3f);

Action delay(double seconds);
Action call(std::function<void()> function);
Action show();
Action hide();
Action removeSelf();

Action sequence(std::vector<Action> actions);
Action spawn(std::vector<Action> actions);
Action repeat(int times, Action action);
Action repeatForever(Action action);

template <class... Rest>
requires(sizeof...(Rest) > 0) Action sequence(Action first, Rest... rest)
{
    std::vector<Action> actions;
    actions.push_back(std::move(first));
    (actions.push_back(std::move(rest)), ...);
    return sequence(std::move(actions));
}

template <class... Rest>
requires(sizeof...(Rest) > 0) Action spawn(Action first, Rest... rest)
{
    std::vector<Action> actions;
    actions.push_back(std::move(first));
    (actions.push_back(std::move(rest)), ...);
    return spawn(std::move(actions));
}

// Every action that runs, in the order in which they were started.
class Actions
{
public:
    // A tween without a duration is done at once; all else begins with the next frame.
    void run(Node& node, Action action, int tag);
    void stop(const Node& node);
    void stop(const Node& node, int tag);
    bool acting(const Node& node) const;
    void advance(double seconds);
    // Whether the action that is being advanced may not go on: what it did ended or paused it.
    bool halted() const;

private:
    struct Entry
    {
        Node* node;
        std::weak_ptr<const void> life;
        Action action;
        int tag;
        int frame; // in which it was started
        bool over = false;

        bool halted() const;
    };
    std::vector<std::shared_ptr<Entry>> entries_;
    const Entry* now_ = nullptr;
};

} // namespace engine
