#pragma once

#include "game/battle/StagePlan.hpp"

#include <functional>
#include <optional>
#include <vector>

// Lets the waves of a stage come, each in its time. They are counted from 1.
class Waves
{
public:
    // `first` is the place of the first of them within its wave, from 1.
    using Spawn = std::function<void(const Wave& wave, int number, int count, int first)>;

    explicit Waves(std::vector<Wave> waves);

    // Returns false if there is none to begin with. In a hurry, a wave calls the next as soon as
    // its own first monster is there.
    bool start(bool hurried);
    // More of them, who come at once.
    void call(const std::vector<Wave>& more);
    void update(double seconds, const Spawn& spawn);
    // One of this wave is gone. Returns whether it was the last.
    bool onDied(int number);

    const std::vector<Wave>& plan() const { return _waves; }
    int total() const;

private:
    struct Progress
    {
        std::optional<double> next; // when more of them come
        int produced = 0;
        int died = 0;
    };

    void trigger(std::size_t wave, double delay);
    void callNext(std::size_t wave);

    std::vector<Wave> _waves;
    std::vector<Progress> _progress;
    bool _hurried = false;
    double _time = 0;
};
