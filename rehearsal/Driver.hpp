#pragma once

#include "rehearsal/Fight.hpp"

#include <functional>
#include <vector>

// A player of a level as he usually is by then: the main hero and, as they are found, up to four
// mercenaries, a star for about every fourteen levels, and good clothes on the main hero alone.
SamplePlayer fairPlayer(int level, int mainHero = 1,
                        std::vector<int> companions = {1001, 1002, 1024, 1005});

// Fights without any finesse: walks to the nearest enemy, strikes, and casts what is ready. It
// shows how hard a stage is.
class Driver
{
public:
    explicit Driver(Fight& fight) : _fight(fight) {}
    virtual ~Driver() = default;

    Outcome play();
    // The least that was left of the team's health at any time, as a share. Healers hide at the end
    // how close it was.
    double closest() const { return _closest; }

protected:
    // One decision, as often as a thumb can make one.
    virtual void think();
    RoleSprite* nearestEnemy(const std::function<bool(const RoleSprite&)>& counts = {}) const;
    BattleScene& scene() const { return _fight.scene(); }

private:
    double teamHealth() const;

    Fight& _fight;
    double _closest = 1;
};
