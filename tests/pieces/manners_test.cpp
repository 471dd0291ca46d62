/*
 * Runs whole fights in small steps and counts what would look wrong to a player. watch() plays one
 * section and keeps a Watched for each living figure, which compares the figure with its state a
 * frame earlier and names a fault when one is complete. The test then weighs the count of each
 * fault against the time that all figures were watched.
 */
#include "game/App.hpp"
#include "game/player/LineUp.hpp"
#include "rehearsal/Fight.hpp"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>

// Whole fights, watched frame by frame for what would look wrong to a player.
namespace {

constexpr double frame = 1 / 60.0;

// Holds a reference to its figure, so it must go when the figure leaves the fight. _left is
// initialized from _role, which therefore has to be declared before it. update() is meant to be
// called once a frame, since lasts() adds a frame's time per call.
class Watched
{
public:
    explicit Watched(const RoleSprite& role) : _role(role), _before(role.position()) {}

    // The fault that this frame has made complete, or nothing.
    const char* update(const std::vector<RoleSprite*>& all, double now)
    {
        const std::string& movement = _role.armature().movement();
        const float way = length(_role.position() - _before);
        _before = _role.position();
        const bool idles = movement == "idle";
        if (lasts(_onTheSpot, movement == "run" && way < 0.2f, 0.1)) return "walks on the spot";
        if (lasts(_slides, idles && way > 0.5f, 0.1)) return "slides";
        if (lasts(_overlaps, idles && standsInAnother(all), 1)) return "stands in another";
        if (turnsTooOften(now)) return "turns back and forth";
        if (strikesTheAir()) return "strikes the air";
        return nullptr;
    }

private:
    // Told once, when it has gone on for so long.
    static bool lasts(double& since, bool holds, double seconds)
    {
        // Reports only the step across the limit. A fault that goes on is counted once, and again
        // only after the condition has been broken and since is back at 0.
        const bool was = since >= seconds;
        since = holds ? since + frame : 0;
        return !was && since >= seconds;
    }

    bool standsInAnother(const std::vector<RoleSprite*>& all) const
    {
        if (_role.getFSM().is(StateType::Stop)) return false; // stunned as it passed
        return std::ranges::any_of(all, [this](const RoleSprite* other) {
            return other != &_role && !other->isDead() && !other->isBuilding() &&
                   !other->isMoving() && std::abs(other->x() - _role.x()) < 48 &&
                   std::abs(other->y() - _role.y()) < 20;
        });
    }

    bool turnsTooOften(double now)
    {
        if (_role.looksLeft() == _left) return false;
        _left = _role.looksLeft();
        // _turned holds the last turn and the one before it, so a fault is a third turn within 0.7
        // seconds of the first: turns at 5.0, 5.3 and 5.6 count. The -1 afterwards keeps the next
        // turn from counting at once.
        const bool fault = now - _turned[1] < 0.7;
        _turned[1] = std::exchange(_turned[0], now);
        if (fault) _turned[1] = -1;
        return fault;
    }

    // With a blade, which lands at this frame of its movement.
    bool strikesTheAir()
    {
        constexpr int lands = 18;
        constexpr int aStep = 1;
        const engine::Armature& body = _role.armature();
        // Another movement counts as frame 0, so the landing frame is crossed once per strike,
        // even if the animation skips it.
        const int before =
            std::exchange(_frame, body.movement() == "attack_1_1" ? body.frame() : 0);
        if (before >= lands || _frame < lands) return false;
        if (_role.normalAttack()->define().affect_range.to > 3) return false;
        const RoleSprite* const enemy = _role.getCurrentEnemy();
        return enemy && !_role.isInAttackRange(*enemy, nullptr, aStep);
    }

    const RoleSprite& _role;
    engine::Vec2 _before;
    double _onTheSpot = 0;
    double _slides = 0;
    double _overlaps = 0;
    bool _left = _role.looksLeft();
    double _turned[2]{-1, -1};
    int _frame = 0;
};

struct Manners
{
    double seconds = 0; // of all figures together
    std::map<std::string, int> faults;
};

Manners watch(int section)
{
    Client client(player().withLevel(12).withHero(1003, 1, 12).withHero(1004, 1, 12));
    app.GameSession->setPVEFightCards({.pet_id = {}, .slave_type = {{1003, 1}, {1004, 2}}});
    Fight fight(client, std::make_unique<Stage>(section));
    std::map<const RoleSprite*, Watched> all;
    Manners manners;
    while (!fight.scene().outcome() && fight.scene().time() < 240) {
        fight.pass(frame);
        const auto& roles = fight.scene().roles();
        // Has to run before the figures are updated, or a watcher could outlive the figure it
        // refers to.
        std::erase_if(all, [&](const auto& one) { return !std::ranges::count(roles, one.first); });
        for (const RoleSprite* const role : roles) {
            if (role->isDead() || role->isBuilding()) continue;
            manners.seconds += frame;
            Watched& watched = all.try_emplace(role, *role).first->second;
            if (const char* const fault = watched.update(roles, fight.scene().time()))
                ++manners.faults[fault];
        }
    }
    return manners;
}

// Now and then an enemy runs past, or is knocked away in the last moment. More than that is a fault
// of whoever thinks or walks.
TEST(Manners, NobodyLooksWrong)
{
    constexpr double seldom = 250; // seconds
    for (const int section : {10105, 10107, 10110}) {
        const Manners manners = watch(section);
        // Makes sure that there was a real fight to watch. With 500 seconds watched, for example,
        // each kind of fault may occur twice.
        EXPECT_GT(manners.seconds, 200);
        for (const auto& [fault, count] : manners.faults)
            EXPECT_LE(count, manners.seconds / seldom) << fault << " in " << section;
    }
}

} // namespace
