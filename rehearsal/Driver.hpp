#pragma once

#include "rehearsal/Fight.hpp"

#include <functional>
#include <vector>

// A player of a level as he usually is by then: the main hero and, as they are found, up to four
// mercenaries, a star for about every fourteen levels, skills at six tenths of what their levels
// allow, and good clothes on the main hero alone.
SamplePlayer fairPlayer(int level, int mainHero = 1,
                        std::vector<int> companions = {1001, 1002, 1024, 1005});

// A player in a fight: one tap at a time, on what the screen shows. This one walks to the nearest
// enemy and casts whatever is ready.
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

    // --- What he sees
    BattleScene& scene() const { return _fight.scene(); }
    RoleSprite& hero() const { return _fight.hero(); }
    std::vector<RoleSprite*> enemies() const; // who can be struck down
    RoleSprite* nearestEnemy(const std::function<bool(const RoleSprite&)>& counts = {}) const;
    double teamHealth() const;

    // --- What he does
    // Taps on the ground, at the edge of the screen for what lies beyond it.
    void walkTo(engine::Vec2 place);
    // Returns whether the button was ready.
    bool cast(int slot);

private:
    Fight& _fight;
    double _closest = 1;
};

// Lets the heroes fight alone.
class Onlooker : public Driver
{
public:
    using Driver::Driver;

private:
    void think() override {}
};

// Meets whoever is near the gate first, and keeps each skill for its moment.
class Tactician : public Driver
{
public:
    using Driver::Driver;

private:
    void think() override;
    RoleSprite* mostUrgent() const;
    bool isMomentFor(const Skill& skill) const;
};
