/*
 * Schedules the waves of a stage. start and call give waves a date through trigger, update hands
 * whatever is due to the spawn callback, and onDied counts the losses; these last two also set off
 * the next wave, depending on its type. _waves and _progress run side by side, with one Progress
 * for each wave.
 */
#include "game/battle/Waves.hpp"

#include <algorithm>
#include <utility>

Waves::Waves(std::vector<Wave> waves) : _waves(std::move(waves)), _progress(_waves.size()) {}

int Waves::total() const
{
    int sum = 0;
    for (const Wave& wave : _waves) sum += wave.amount;
    return sum;
}

bool Waves::start(bool hurried)
{
    _hurried = hurried;
    bool any = false;
    for (std::size_t i = 0; i < _waves.size(); ++i) {
        if (_waves[i].type != Wave::Type::Immediately) continue;
        trigger(i, _waves[i].delay);
        any = true;
    }
    return any;
}

// Whatever their type, these waves are set off here, each after its own delay.
void Waves::call(const std::vector<Wave>& more)
{
    for (const Wave& wave : more) {
        _waves.push_back(wave);
        _progress.emplace_back();
        trigger(_waves.size() - 1, wave.delay);
    }
}

// A wave comes once, whatever else calls it; but an earlier call counts.
void Waves::trigger(std::size_t wave, double delay)
{
    Progress& progress = _progress[wave];
    if (progress.produced > 0) return;
    // The first monster comes one interval after the delay: called at time 10 with delay 2 and
    // interval 3, it comes at 15.
    const double at = _time + delay + _waves[wave].interval;
    progress.next = std::min(at, progress.next.value_or(at));
}

// The next wave, if it waits for this one to have come.
void Waves::callNext(std::size_t wave)
{
    const std::size_t next = wave + 1;
    if (next >= _waves.size()) return;
    const Wave::Type type = _waves[next].type;
    if (type == Wave::Type::PrevEnemiesProduced || type == Wave::Type::PrevEnemiesDiedAndProduced)
        trigger(next, _waves[next].delay);
}

void Waves::update(double seconds, const Spawn& spawn)
{
    _time += seconds;
    for (std::size_t i = 0; i < _waves.size(); ++i) {
        // These references point into vectors that `call` may reallocate, so `spawn` mustn't add
        // waves.
        const Wave& wave = _waves[i];
        Progress& progress = _progress[i];
        // After a long step several dates may be due, and all are caught up on here.
        while (progress.next && *progress.next <= _time && progress.produced < wave.amount) {
            const int count = wave.interval > 0 ? 1 : wave.amount;
            spawn(wave, static_cast<int>(i) + 1, count, progress.produced + 1);
            progress.produced += count;
            *progress.next += wave.interval;
            const bool early = _hurried || wave.type == Wave::Type::PrevEnemiesDiedAndProduced;
            // Equality holds after one batch only, so the next wave is called once: after the
            // first batch if early, else after the last.
            if (progress.produced == (early ? count : wave.amount)) callNext(i);
        }
    }
}

bool Waves::onDied(int number)
{
    const auto wave = static_cast<std::size_t>(number - 1);
    if (wave >= _waves.size() || ++_progress[wave].died != _waves[wave].amount) return false;
    const std::size_t next = wave + 1;
    if (next < _waves.size()) {
        if (_waves[next].type == Wave::Type::PrevEnemiesDied) trigger(next, _waves[next].delay);
        // This can bring the wave forward: called at time 10 with delay 20 and interval 2 it is
        // due at 32, but at 17 if the last one dies at 15.
        if (_waves[next].type == Wave::Type::PrevEnemiesDiedAndProduced) trigger(next, 0);
    }
    return true;
}
