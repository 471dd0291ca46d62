/*
 * Decides whom an attack hits and brings its effects to them. A blow picks its victims by reach
 * and lands on each, while a shot goes by its kind: it becomes a Bullet on the field or on a
 * victim, lands at once, or is only shown. Whatever lands goes through land(), which checks that
 * the figure is still attacking, and then through processBuff(), where the skill's target type
 * settles who gets the effects. Blows, buffs and shots all start the skill's cooldown before
 * anything else. Bullets in _bullets are stepped by update() and can be ended together by
 * clearBullets().
 */
#include "game/role/SkillHits.hpp"

#include "engine/Loop.hpp"
#include "game/common/Utils.hpp"
#include "game/role/Effects.hpp"
#include "game/role/RoleSprite.hpp"
#include "game/role/StateAttack.hpp"
#include "game/role/WalkMap.hpp"

#include <utility>

using namespace engine;

// --- Blows

// Whom a blow is meant for may take a step before it lands, and is hit all the same.
static constexpr int aStep = 1;

// With a target_num of 3 this gives the target and the two nearest others in reach. If the target
// is missing, dead or too far away, its place goes to another enemy.
std::vector<RoleSprite*> SkillHits::inReach(const Skill& skill, RoleSprite* target) const
{
    std::vector<RoleSprite*> hit;
    const auto most = static_cast<std::size_t>(skill.target_num());
    if (target && !target->isDead() && _role.isInAttackRange(*target, &skill, aStep))
        hit.push_back(target);
    if (hit.size() >= most) return hit;
    for (RoleSprite* const enemy : _role.enemiesInWindow()) {
        // The target had its chance above with a step to spare, and must not be listed twice.
        if (enemy == target || !_role.isInAttackRange(*enemy, &skill)) continue;
        hit.push_back(enemy);
        if (hit.size() >= most) break;
    }
    return hit;
}

void SkillHits::attackBySkill(Skill& skill, RoleSprite* target, const Knock& knock)
{
    skill.setLastUseTime(_role.getGameLayer().time());
    // The victims are chosen once, before the first is hit, so one who is thrown away by the blow
    // doesn't change who comes next. land() still checks the attacker anew for each.
    for (RoleSprite* const enemy : inReach(skill, target)) land(*enemy, skill, knock);
}

void SkillHits::attackByBuff(Skill& skill, RoleSprite* target)
{
    skill.setLastUseTime(_role.getGameLayer().time());
    // Skills for the figure itself or its friends need no victim: recipients() finds those from
    // the caster, so the target is left aside. This way doesn't pass through land(), so nothing
    // flashes and the figure's state isn't asked.
    if (skill.define().target_type != Consts::SkillTargetType::Enemies)
        return processBuff(_role, skill, {});
    for (RoleSprite* const enemy : inReach(skill, target)) processBuff(*enemy, skill, {});
}

// What flashes where a blow lands.
static void showHurt(RoleSprite& target, const std::string& effect)
{
    if (!loop().display) return; // nobody looks
    const std::string name = effect.empty() ? "hurt_effect" : effect;
    if (!loop().armatures.has(name))
        loop().armatures.load(fmt::format("effect/{0}/{0}.ExportJson", name));
    constexpr int overAll = 10000;
    auto& flash = target.add(make<Armature>(name), overAll);
    // Half way up the body: bounds 120 high put it 60 above the armature's own place.
    flash.setPosition(0, target.armature().y() + target.armature().bounds().height / 2);
    flash.onMovement([&flash](MovementEvent event, const std::string&) {
        // Anything but the start of the movement means that it has played, and the flash takes
        // itself off the victim.
        if (event != MovementEvent::start) flash.remove();
    });
    flash.play(0);
}

void SkillHits::land(RoleSprite& target, const Skill& skill, const Knock& knock)
{
    // A figure that was stunned during its blow hits nobody.
    if (!_role.getFSM().is(StateType::Attack) || _role.getGameLayer().is_finish()) return;
    // Only the check above makes sure that there is an attack state to read from.
    showHurt(target, _role.getFSM().getRecent<StateAttack>()->hurtEffect);
    processBuff(target, skill, knock);
}

// --- Whom its effects reach

std::vector<RoleSprite*> SkillHits::recipients(RoleSprite& target, const Skill& skill) const
{
    using namespace Consts::SkillTargetType;
    constexpr int selfAndAllies = 3;
    const int type = skill.define().target_type.value_or(Enemies);
    if (type == Enemies) return {&target};
    if (type == Self) return {&_role};
    // There are two sides, monsters and all others, so heroes and mercenaries count as friends of
    // each other.
    const auto isMonster = [](const RoleSprite& role) {
        return role.getRoleType() == Consts::RoleType::Monster;
    };
    std::vector<RoleSprite*> friends;
    for (RoleSprite* const role : _role.getGameLayer().roles()) {
        if (role->isDead() || role->isBuilding() || isMonster(*role) != isMonster(_role)) continue;
        if (role != &_role || type == selfAndAllies) friends.push_back(role);
    }
    return friends;
}

void SkillHits::processBuff(RoleSprite& target, const Skill& skill, const Knock& knock)
{
    const auto reached = recipients(target, skill);
    for (RoleSprite* const one : reached) {
        // Each recipient gets a fresh Blow, which is then handed through all effects in their
        // order. Every effect rolls for itself: a probability of 25 is a chance of 0.25, and
        // without one it is certain.
        Blow blow{.caster = &_role, .heavy = &skill != _role.normalAttack().get(), .knock = knock};
        for (const SkillEffect& effect : skill.effects())
            if (roll(effect.probability.value_or(100) * 0.01)) Effects::apply(blow, *one, effect);
    }
}

// --- Bullets

void SkillHits::fireBullet(const Shot& shot, const std::shared_ptr<Skill>& skill,
                           RoleSprite* target)
{
    skill->setLastUseTime(_role.getGameLayer().time());
    Node& field = _role.getGameLayer().field();
    switch (shot.kind) {
    case 1: // straight to the target
    case 2: // along the ground, through everybody
        return throwAhead(shot, skill, target);
    case 3: // down on several
    case 4: // the same, and stays with them
        return strikeAll(shot, skill, target);
    case 5: // on the target alone
        if (target) strikeOne(shot, skill, *target);
        return;
    // It lands in the same moment, without a bullet and without a test of reach.
    case 6: // nothing is seen of it
        if (target) land(*target, *skill, shot.knock);
        return;
    case 7: // in the middle of the screen, for the eye alone
        return showAt(shot, skill, field.fromScreen({design.width / 2, design.height / 2}));
    case 8: // where the weapon is
        return showAt(shot, skill, placeOf(shot.bone));
    }
}

// Of a bone, on the field.
Vec2 SkillHits::placeOf(const std::string& bone) const
{
    Armature& body = _role.armature();
    const Bone* mark = body.findBone(bone);
    // A bone that the armature lacks falls back to the common mark, and without that to the body's
    // origin.
    if (!mark) mark = body.findBone("attack_mark");
    return _role.position() + body.transform()(mark ? mark->position() : Vec2{});
}

void SkillHits::throwAhead(const Shot& shot, const std::shared_ptr<Skill>& skill,
                           RoleSprite* target)
{
    const auto bullet = make<Bullet>(_role, skill, shot.bullet, shot.knock);
    // Offsets are written for a figure that looks right: 30 ahead becomes -30 when it looks left.
    const Vec2 offset{_role.looksLeft() ? shot.offset.x : -shot.offset.x, shot.offset.y};
    const Vec2 from = placeOf(shot.bone) + offset;
    // The bullet's ground is the figure's row, and its height is kept apart: a weapon at 180 over
    // a row at 100 flies 80 high.
    const Vec2 ground{from.x, _role.y()};
    if (shot.kind == 1)
        bullet->fly(ground, from.y - ground.y, target);
    else
        bullet->sweep(ground);
    _role.getGameLayer().field().add(bullet, bullet->order());
    _bullets.push_back(bullet);
}

void SkillHits::strikeAll(const Shot& shot, const std::shared_ptr<Skill>& skill, RoleSprite* target)
{
    // Reach isn't tested here, only the window. The count goes down just for those who are struck,
    // so meeting the target again in the loop costs nothing.
    int left = skill->target_num();
    if (target && left-- > 0) strikeOne(shot, skill, *target);
    for (RoleSprite* const enemy : _role.enemiesInWindow())
        if (enemy != target && left-- > 0) strikeOne(shot, skill, *enemy);
}

void SkillHits::strikeOne(const Shot& shot, const std::shared_ptr<Skill>& skill, RoleSprite& target)
{
    const auto bullet = make<Bullet>(_role, skill, shot.bullet, shot.knock);
    bullet->strike(target);
    // As a child of the victim it moves along with it, and its position is relative to the victim.
    // The other kinds stay on the field where the victim stood.
    if (shot.kind == 4) {
        bullet->setPosition(-20, 50);
        target.add(bullet, 1);
    } else {
        const float middle = shot.kind == 5 ? target.armature().bounds().height / 2 : 0;
        bullet->setPosition(target.position() + Vec2{0, middle});
        _role.getGameLayer().field().add(bullet, target.order() + 1);
    }
    // Kind 3 is left to the field alone: neither update() nor clearBullets() reaches it.
    if (shot.kind != 3) _bullets.push_back(bullet);
}

void SkillHits::showAt(const Shot& shot, const std::shared_ptr<Skill>& skill, Vec2 place)
{
    if (!loop().display) return; // nobody looks
    // It hits nobody, so it carries no knock and isn't kept in _bullets.
    const auto bullet = make<Bullet>(_role, skill, shot.bullet, Knock{});
    bullet->setPosition(place);
    const auto& map = _role.getGameLayer().getTileMap();
    _role.getGameLayer().field().add(bullet, static_cast<int>(map.size().height) + 5);
}

void SkillHits::clearBullets()
{
    // The list is emptied first, so the loop runs over bullets that nothing else can take out of
    // it.
    for (const auto& bullet : std::exchange(_bullets, {})) bullet->remove();
}

void SkillHits::update(double seconds)
{
    // What one hits may end them all.
    for (std::size_t i = 0; i < _bullets.size(); ++i) {
        // The copy of the pointer keeps the bullet alive through its own update, even if the list
        // is cleared meanwhile. For the same reason the loop goes by index.
        const auto bullet = _bullets[i];
        bullet->update(seconds);
    }
    // Having no parent is the sign that a bullet is over. They are dropped after the loop, so that
    // no index shifts during it.
    std::erase_if(_bullets, [](const auto& bullet) { return !bullet->parent(); });
}
