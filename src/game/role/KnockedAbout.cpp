/*
 * Throws a figure by two movements at once: the role goes sideways on the field while its armature
 * rises and falls inside it. Both take equally long, and a short bounce follows on the spot.
 */
#include "game/role/KnockedAbout.hpp"

#include "engine/Actions.hpp"
#include "game/role/RoleSprite.hpp"
#include "game/role/WalkMap.hpp"

#include <algorithm>

using namespace engine;

static constexpr float upSpeed = 600;
static constexpr float downSpeed = 1200;
static constexpr double hangs = 0.2;
static constexpr double bounces = 0.2;
static constexpr float bounceHeight = 10;
static constexpr float edge = 50; // of the map, where it stops

static void throwAway(RoleSprite& role, const Event& msg, float way, double seconds)
{
    const RoleSprite* const attacker = msg.attacker.get();
    const float width = role.getGameLayer().getTileMap().size().width;
    // Without an attacker, or with one that looks right, the way is added. The clamp needs a map
    // at least 100 wide.
    const float x = role.x() + (attacker && attacker->looksLeft() ? -way : way);
    role.stopActions();
    role.run(moveTo(seconds, {std::clamp(x, edge, width - edge), role.y()}));
}

static Action land(std::function<void()> landed)
{
    return sequence(easeBounceOut(moveTo(bounces, {0, 0})), call(std::move(landed)));
}

bool knockAbout(RoleSprite& role, const Event& msg, std::function<void()> landed)
{
    Armature& body = role.armature();
    const float height = body.y();
    if (const auto& fly = msg.knock.fly) {
        const double rise = fly->y / upSpeed;
        // The fall also covers the height the body already had. Thrown up 300 from a height of 60,
        // it rises for 0.5 seconds, hangs for 0.2 and falls for 0.6.
        const double fall = (height + fly->y) / upSpeed;
        throwAway(role, msg, fly->x, rise + hangs + fall);
        body.stopActions();
        body.run(sequence(easeOut(moveBy(rise, {0, fly->y}), 4), delay(hangs),
                          easeIn(moveTo(fall, {0, bounceHeight}), 2), land(std::move(landed))));
        return true;
    }
    // A blow that only knocks down does nothing to a figure on the ground, and `landed` is then
    // not called.
    if (!msg.knock.down || height <= 0) return false;
    const double fall = height / downSpeed;
    throwAway(role, msg, *msg.knock.down, fall);
    body.stopActions();
    body.run(sequence(easeIn(moveTo(fall, {0, bounceHeight}), 4), land(std::move(landed))));
    return true;
}
