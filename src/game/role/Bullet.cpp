/*
 * Carries a skill from its caster to those it hits. After construction one of fly(), sweep() or
 * strike() sets it going: the first two give it a speed and update() finds the victims, the last
 * leaves the speed at 0 and the events of the armature decide. All of these ways meet in hit(),
 * which hands over to the caster's hits(). The place on the ground is kept apart from the drawn
 * position, which lies higher by the height.
 */
#include "game/role/Bullet.hpp"

#include "engine/Loop.hpp"
#include "game/common/Utils.hpp"
#include "game/role/RoleSprite.hpp"
#include "game/role/SkillEvents.hpp"
#include "game/role/WalkMap.hpp"

#include <algorithm>
#include <cmath>

using namespace engine;

// Points a second.
static constexpr float flightSpeed = 1600;
// This speed is also the mark of one that rolls: update() compares with it, so it has to differ
// from flightSpeed.
static constexpr float rollSpeed = 800;
// Half a figure, from side to side, and how far from its feet it can still be met.
static constexpr float halfBody = 25;
static constexpr float sameRow = 48;
static constexpr double shudder = 0.08;

// Whether its movement tells when it hits.
static bool tellsItsHit(const std::string& armature)
{
    const auto data = loop().armatures.get(armature);
    // Only the first movement counts, as it is the one that the constructor plays.
    return !data->movements->empty() &&
           std::ranges::any_of(data->movements->front().events, [](const auto& event) {
               return event.text.find("hit") != std::string::npos;
           });
}

Bullet::Bullet(RoleSprite& caster, std::shared_ptr<Skill> skill, const std::string& armature,
               Knock knock)
    : Armature(armature),
      _caster(caster),
      _skill(std::move(skill)),
      _knock(knock)
{
    onFrame([this](const FrameEvent& event) { hear(event.text); });
    onMovement([this](MovementEvent event, const std::string&) {
        if (event != MovementEvent::start) return void(remove());
        // Only strike() sets _atOnce, so a start means nothing to those that fly or roll.
        if (RoleSprite* const victim = _atOnce ? _target.living() : nullptr) hit(*victim);
    });
    if (!caster.looksLeft()) setScale(-1, 1);
    play(0);
}

void Bullet::fly(Vec2 from, float height, RoleSprite* target)
{
    const RoleSprite& caster = *_caster.get();
    const float reach = static_cast<float>(_skill->define().affect_range.to) *
                        caster.getGameLayer().getTileMap().tileSize().width;
    _speed = flightSpeed;
    _target = target;
    // With a range of 5 and tiles 64 wide it goes 320 points ahead. While a target lives, update()
    // puts its position in place of this.
    _goal = from + Vec2{caster.looksLeft() ? -reach : reach, 0};
    // Has to be set before move(), which adds it to the drawn position.
    _height = height;
    move(from);
}

void Bullet::sweep(Vec2 from)
{
    constexpr float beyond = 10000; // it ends before
    _speed = rollSpeed;
    _goal = from + Vec2{_caster.get()->looksLeft() ? -beyond : beyond, 0};
    move(from);
}

void Bullet::strike(RoleSprite& target)
{
    _target = target;
    _atOnce = !tellsItsHit(armatureName());
}

void Bullet::hear(const std::string& text)
{
    bool hits = false;
    for (const std::string& part : split(text, ";")) {
        if (part == "hit" || part == "skillhit") hits = true;
        if (const auto knock = readKnock(part)) _knock = *knock;
        if (part == "shaking" && _caster.get()) _caster.get()->getGameLayer().shake(shudder);
    }
    // The blow waits until the whole text is read, so in "hit" followed by a knock, the knock
    // already belongs to this blow. One with a speed ignores the hit, since update() finds its
    // victims.
    RoleSprite* const victim = _target.living();
    if (hits && victim && _speed == 0) hit(*victim);
}

void Bullet::hit(RoleSprite& target)
{
    // Once the caster is dead, what is still under way does no harm.
    if (RoleSprite* const caster = _caster.living()) caster->hits().land(target, *_skill, _knock);
}

// Of whoever is hidden, nothing is seen, nor what falls on him.
void Bullet::drawAll(Painter& painter)
{
    const auto hidden = [](const RoleRef& role) { return role.get() && !role.get()->visible(); };
    if (!hidden(_caster) && !hidden(_target)) Armature::drawAll(painter);
}

// --- On its way

void Bullet::move(Vec2 to)
{
    _ground = to;
    setPosition(to + Vec2{0, _height});
    const auto& map = _caster.get()->getGameLayer().getTileMap();
    // The order comes from the ground and not from the height: on a map 640 high, y 100 gives 541
    // and y 300 gives 341, so the lower on the field has the higher order.
    setOrder(static_cast<int>(map.size().height - to.y) + 1);
}

// The first enemy on the way since `from`. The target itself is hit at the end of the flight.
RoleSprite* Bullet::inTheWay(float from) const
{
    const RoleSprite& caster = *_caster.get();
    // Covers the whole stretch of this frame and not just its end. At 1600 a second, a sixtieth of
    // a second is about 27 points; from 100 to 127, everybody between 75 and 152 is met.
    const float left = std::min(from, _ground.x) - halfBody;
    const float right = std::max(from, _ground.x) + halfBody;
    const float tile = caster.getGameLayer().getTileMap().tileSize().height;
    for (RoleSprite* const role : caster.getGameLayer().roles()) {
        if (role->x() < left || role->x() > right || std::abs(role->y() - _ground.y) > sameRow)
            continue;
        const bool behind = caster.looksLeft() ? role->x() > caster.x() : role->x() < caster.x();
        // Rows are counted from the caster, so the skill's target range limits how far to the side
        // it can hit, besides the fixed band around the bullet.
        const double rows = std::abs(role->y() - caster.y()) / tile;
        if (behind || rows > _skill->define().target_range.to) continue;
        if (role->isDead() || !caster.getGameLayer().areEnemies(caster, *role)) continue;
        if (std::ranges::find(_struck, role, &RoleRef::get) == _struck.end()) return role;
    }
    return nullptr;
}

void Bullet::update(double seconds)
{
    if (_speed == 0 || !parent()) return;
    // Has to come before move() and inTheWay(), which use the caster without asking whether it is
    // there.
    if (!_caster.living()) return void(remove());
    if (const RoleSprite* const target = _target.living()) _goal = target->position();
    const float before = _ground.x;
    const Vec2 way = _goal - _ground;
    const float step = _speed * static_cast<float>(seconds);
    // A way of length 0 counts as arrival, which keeps the division below from dividing by zero.
    const bool arrives = length(way) <= step;
    move(arrives ? _goal : _ground + way * (step / length(way)));

    RoleSprite* const target = arrives ? _target.living() : nullptr;
    // On arrival a living target comes before anybody else in the way.
    RoleSprite* const victim = target ? target : inTheWay(before);
    if (victim) hit(*victim);
    const bool rolls = _speed == rollSpeed;
    if (victim && rolls) _struck.emplace_back(victim);
    // One that rolls remembers its victims, strikes none of them twice and goes on until the
    // skill's number is reached. One that flies is used up by its first.
    const bool spent =
        rolls ? static_cast<int>(_struck.size()) >= _skill->target_num() : victim != nullptr;
    if (spent || arrives) remove();
}
