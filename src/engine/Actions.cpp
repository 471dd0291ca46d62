/*
 * Changes nodes over time and keeps the list of what is under way. An action is started with its
 * node and then advanced by the seconds of a frame; it answers with the time it did not need once
 * it is done, or else with the negative goingOn. Sequence and Repeat hand that rest to what
 * follows, so a chain does not lose time at its joints. Actions::run starts an action and files
 * it; Actions::advance drives the entries and takes out those that are over. Meanwhile halted()
 * tells the composite actions that a step has stopped their own node.
 */
#include "engine/Actions.hpp"

#include "engine/Loop.hpp"
#include "engine/Still.hpp"
#include "engine/TakeOut.hpp"

#include <algorithm>
#include <cmath>

namespace engine {

// The node is read here and not when the action was made, so a tween late in a sequence, or in a
// later round of Repeat, sets out from where the node then is.
void Tween::start(Node& node)
{
    passed_ = 0;
    step_ = begin_(node);
}

double Tween::advance(Node& node, double seconds)
{
    passed_ += seconds;
    // For a tween of 0.5 s that stood at 0.4, a frame of 0.2 gives way 1 and a rest of 0.1. One
    // without length is done at once, which also avoids dividing by zero.
    const bool done = passed_ >= seconds_;
    const float way = done ? 1 : static_cast<float>(passed_ / seconds_);
    step_(node, curve_ ? curve_(way) : way);
    return done ? passed_ - seconds_ : goingOn;
}

static TweenAction tween(double seconds, Tween::Begin begin)
{
    return std::make_unique<Tween>(seconds, std::move(begin));
}

static float mix(float from, float to, float way)
{
    return from + (to - from) * way;
}

TweenAction moveTo(double seconds, Vec2 place)
{
    return tween(seconds, [place](Node& start) -> Tween::Step {
        return [from = start.position(), place](Node& node, float way) {
            node.setPosition(from + (place - from) * way);
        };
    });
}

// Adds just the part gained since the last call, so that other moves of the node are kept: of 100,
// a step to 0.25 adds 25 and one to 0.6 a further 35.
TweenAction moveBy(double seconds, Vec2 way)
{
    return tween(seconds, [way](Node&) -> Tween::Step {
        return [done = 0.f, way](Node& node, float now) mutable {
            node.setPosition(node.position() + way * (now - done));
            done = now;
        };
    });
}

TweenAction scaleTo(double seconds, float x, float y)
{
    return tween(seconds, [x, y](Node& start) -> Tween::Step {
        return [fromX = start.scaleX(), fromY = start.scaleY(), x, y](Node& node, float way) {
            node.setScale(mix(fromX, x, way), mix(fromY, y, way));
        };
    });
}

TweenAction scaleTo(double seconds, float scale)
{
    return scaleTo(seconds, scale, scale);
}

TweenAction rotateTo(double seconds, float degrees)
{
    return tween(seconds, [degrees](Node& start) -> Tween::Step {
        return [from = start.rotation(), degrees](Node& node, float way) {
            node.setRotation(mix(from, degrees, way));
        };
    });
}

TweenAction rotateBy(double seconds, float degrees)
{
    return tween(seconds, [degrees](Node&) -> Tween::Step {
        return [done = 0.f, degrees](Node& node, float now) mutable {
            node.setRotation(node.rotation() + degrees * (now - done));
            done = now;
        };
    });
}

TweenAction fadeTo(double seconds, float opacity)
{
    return tween(seconds, [opacity](Node& start) -> Tween::Step {
        return [from = start.opacity(), opacity](Node& node, float way) {
            node.setOpacity(mix(from, opacity, way));
        };
    });
}

TweenAction fadeIn(double seconds)
{
    return fadeTo(seconds, 1);
}
TweenAction fadeOut(double seconds)
{
    return fadeTo(seconds, 0);
}

TweenAction tintTo(double seconds, Color tint)
{
    return tween(seconds, [tint](Node& start) -> Tween::Step {
        return [from = start.tint(), tint](Node& node, float way) {
            const auto part = [way](std::uint8_t a, std::uint8_t b) {
                return static_cast<std::uint8_t>(std::lround(mix(a, b, way)));
            };
            node.setTint({part(from.r, tint.r), part(from.g, tint.g), part(from.b, tint.b),
                          part(from.a, tint.a)});
        };
    });
}

TweenAction blink(double seconds, int times)
{
    return tween(seconds, [times](Node& start) -> Tween::Step {
        return [before = start.visible(), times](Node& node, float way) {
            // With times at 2, part runs from 0 to 2; the node is hidden in the first half of each
            // unit and shown in the second. At the end it gets back the visibility it started
            // with.
            const float part = way * static_cast<float>(times);
            node.setVisible(way >= 1 ? before : part - std::floor(part) > 0.5f);
        };
    });
}

static TweenAction eased(TweenAction tween, std::function<float(float)> curve)
{
    tween->ease(std::move(curve));
    return tween;
}

TweenAction easeIn(TweenAction tween, float rate)
{
    return eased(std::move(tween), [rate](float t) { return std::pow(t, rate); });
}

TweenAction easeOut(TweenAction tween, float rate)
{
    return eased(std::move(tween), [rate](float t) { return std::pow(t, 1 / rate); });
}

TweenAction easeBackOut(TweenAction tween)
{
    return eased(std::move(tween), [](float t) {
        // Goes past the goal and returns: half way through the time it is at about 1.09, and at
        // the end at 1.
        constexpr float overshoot = 1.70158f;
        t -= 1;
        return t * t * ((overshoot + 1) * t + overshoot) + 1;
    });
}

TweenAction easeBounceOut(TweenAction tween)
{
    return eased(std::move(tween), [](float t) {
        // Four parabolas: the first reaches the goal at 1/2.75, and the next three fall back to
        // 0.75, 0.9375 and 0.984375 before they return to it.
        constexpr float height = 7.5625f;
        if (t < 1 / 2.75f) return height * t * t;
        if (t < 2 / 2.75f) return height * (t - 1.5f / 2.75f) * (t - 1.5f / 2.75f) + 0.75f;
        if (t < 2.5f / 2.75f) return height * (t - 2.25f / 2.75f) * (t - 2.25f / 2.75f) + 0.9375f;
        return height * (t - 2.625f / 2.75f) * (t - 2.625f / 2.75f) + 0.984375f;
    });
}

TweenAction easeElasticInOut(TweenAction tween, float period)
{
    return eased(std::move(tween), [period](float t) {
        if (t <= 0 || t >= 1) return t;
        // From here t runs from -1 to 1: the swing grows until the middle, where both branches
        // give 0.5, and dies away after it. The formula merely comes near 0 and 1 at its ends,
        // hence the exact values above.
        t = t * 2 - 1;
        const float wave = std::sin((t - period / 4) * 2 * std::numbers::pi_v<float> / period);
        return t < 0 ? -0.5f * std::exp2(10 * t) * wave : 0.5f * std::exp2(-10 * t) * wave + 1;
    });
}

namespace {

class Delay : public Motion
{
public:
    explicit Delay(double seconds) : seconds_(seconds) {}
    void start(Node&) override { passed_ = 0; }
    double advance(Node&, double seconds) override
    {
        passed_ += seconds;
        return passed_ >= seconds_ ? passed_ - seconds_ : goingOn;
    }

private:
    double seconds_;
    double passed_ = 0;
};

class Call : public Motion
{
public:
    explicit Call(std::function<void(Node&)> function) : function_(std::move(function)) {}
    double advance(Node& node, double seconds) override
    {
        function_(node);
        return seconds;
    }

private:
    std::function<void(Node&)> function_;
};

class Sequence : public Motion
{
public:
    explicit Sequence(std::vector<Action> steps) : steps_(std::move(steps)) {}

    void start(Node& node) override
    {
        step_ = 0;
        waits_ = false;
        if (!steps_.empty()) steps_[0]->start(node);
    }

    double advance(Node& node, double seconds) override
    {
        // Makes up for a start that was put off below, when the step before had halted the node.
        if (std::exchange(waits_, false)) steps_[step_]->start(node);
        while (step_ < steps_.size()) {
            // With a frame of 0.5, a delay of 0.3 leaves 0.2, and a call after it still runs in
            // the same frame.
            seconds = steps_[step_]->advance(node, seconds);
            if (seconds < 0) return goingOn;
            if (++step_ == steps_.size()) break;
            // A step may have stopped or paused the node's actions, or taken the node away.
            waits_ = loop().actions.halted();
            if (waits_) return goingOn;
            steps_[step_]->start(node);
        }
        return seconds;
    }

private:
    std::vector<Action> steps_;
    std::size_t step_ = 0;
    bool waits_ = false; // the next step has not been started yet
};

class Spawn : public Motion
{
public:
    explicit Spawn(std::vector<Action> parts) : parts_(std::move(parts)), done_(parts_.size()) {}

    void start(Node& node) override
    {
        done_.assign(parts_.size(), false);
        for (const Action& part : parts_) part->start(node);
    }

    double advance(Node& node, double seconds) override
    {
        // Parts run side by side, so each gets the full seconds and the smallest rest counts:
        // parts of 0.2 and 0.5 in a frame of 0.6 leave 0.4 and 0.1, and 0.1 is handed on.
        double left = seconds;
        bool all = true;
        for (std::size_t i = 0; i < parts_.size(); ++i) {
            if (done_[i]) continue;
            if (loop().actions.halted()) return goingOn; // by the part before
            const double rest = parts_[i]->advance(node, seconds);
            done_[i] = rest >= 0;
            if (done_[i]) left = std::min(left, rest);
            all = all && done_[i];
        }
        return all ? left : goingOn;
    }

private:
    // Must stay above done_, whose first size is read from here after the move.
    std::vector<Action> parts_;
    std::vector<bool> done_;
};

class Repeat : public Motion
{
public:
    static constexpr int forEver = -1;

    Repeat(int times, Action action) : times_(times), action_(std::move(action)) {}

    void start(Node& node) override
    {
        left_ = times_;
        action_->start(node);
    }

    double advance(Node& node, double seconds) override
    {
        if (left_ == 0) return seconds;
        while (true) {
            const double before = seconds;
            seconds = action_->advance(node, seconds);
            if (seconds < 0) return goingOn;
            // The negative forEver is not counted down. An action of 0.2 in a frame of 0.5 runs
            // two rounds and spends the last 0.1 on the third.
            if (left_ > 0 && --left_ == 0) return seconds;
            action_->start(node);
            // Something that takes no time would go round for ever within one frame.
            if (seconds == before || seconds == 0 || loop().actions.halted()) return goingOn;
        }
    }

private:
    int times_;
    int left_ = 0;
    Action action_;
};

} // namespace

Action delay(double seconds)
{
    return std::make_unique<Delay>(seconds);
}

Action call(std::function<void()> function)
{
    return std::make_unique<Call>([function = std::move(function)](Node&) { function(); });
}

Action show()
{
    return std::make_unique<Call>([](Node& node) { node.setVisible(true); });
}

Action hide()
{
    return std::make_unique<Call>([](Node& node) { node.setVisible(false); });
}

Action removeSelf()
{
    return std::make_unique<Call>([](Node& node) { node.remove(); });
}

Action sequence(std::vector<Action> actions)
{
    return std::make_unique<Sequence>(std::move(actions));
}
Action spawn(std::vector<Action> actions)
{
    return std::make_unique<Spawn>(std::move(actions));
}
Action repeat(int times, Action action)
{
    return std::make_unique<Repeat>(times, std::move(action));
}

Action repeatForever(Action action)
{
    return std::make_unique<Repeat>(Repeat::forEver, std::move(action));
}

void Actions::run(Node& node, Action action, int tag)
{
    action->start(node);
    // A tween shows its first state at once instead of a frame later, and one without length is
    // finished here and not filed. Other actions are left to advance, so a plain call does not
    // happen yet.
    if (dynamic_cast<Tween*>(action.get()) && action->advance(node, 0) >= 0) return;
    entries_.push_back(std::make_shared<Entry>(
        Entry{&node, node.life(), std::move(action), tag, loop().frameNumber()}));
}

void Actions::stop(const Node& node)
{
    // Only marks the entry, since an action may call this while advance walks the list; advance
    // takes it out afterwards.
    for (const auto& entry : entries_)
        if (entry->node == &node) entry->over = true;
}

void Actions::stop(const Node& node, int tag)
{
    for (const auto& entry : entries_)
        if (entry->node == &node && entry->tag == tag) entry->over = true;
}

bool Actions::acting(const Node& node) const
{
    return std::any_of(entries_.begin(), entries_.end(), [&](const auto& entry) {
        return entry->node == &node && !entry->over && !entry->life.expired();
    });
}

bool Actions::Entry::halted() const
{
    // The flag is asked first: advance sets it when the node's life has expired, and the node must
    // not be touched then.
    return over || !node->running() || isStill(*node);
}

bool Actions::halted() const
{
    return now_ && now_->halted();
}

void Actions::advance(double seconds)
{
    // Actions filed during this pass lie beyond count and are left for a later one.
    const std::size_t count = entries_.size();
    for (std::size_t i = 0; i < count; ++i) {
        // A copy of the pointer, because an action may file another, and a growing list moves its
        // elements.
        const std::shared_ptr<Entry> entry = entries_[i];
        if (entry->life.expired()) entry->over = true;
        // A paused entry stays in the list and goes on later; one filed in this frame gets its
        // first seconds in a later one.
        if (entry->halted() || entry->frame == loop().frameNumber()) continue;
        bool done = true; // also if it fails: an action that throws is not tried again
        now_ = entry.get();
        guard([&] { done = entry->action->advance(*entry->node, seconds) >= 0; });
        if (done) entry->over = true;
    }
    // Outside the loop halted() has to be false and must not look at an entry that is about to go.
    now_ = nullptr;
    const auto finished = takeOut(entries_, [](const auto& entry) { return entry->over; });
}

} // namespace engine
