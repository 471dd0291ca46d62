/*
 * Builds a player suited to a level and fights a battle for him. play() alternates between a
 * decision in think() and a little time passing, until there is an outcome or patience runs out.
 * Decisions rest on what the scene tells about enemies, distances and health, and they act through
 * walkTo() and cast(), which do nothing when the game wouldn't allow it. Tactician has a think()
 * of its own, which waits for the right moment for a skill and guards the gate.
 */
#include "rehearsal/Driver.hpp"

#include "game/App.hpp"
#include "game/IdleWatch.hpp"

#include <algorithm>

// --- Who goes

SamplePlayer fairPlayer(int level, int mainHero, std::vector<int> companions)
{
    constexpr int levelsPerStar = 14;
    constexpr double skills = 0.6; // books are rarer than levels
    // One companion up to level 3, one more every four levels, and four from level 12 on. A
    // shorter list is never stretched, as resize would fill it with zeros.
    const auto found = static_cast<std::size_t>(std::clamp(1 + level / 4, 1, 4));
    companions.resize(std::min(found, companions.size()));
    SamplePlayer one(mainHero);
    one.withLevel(level).withStar(1 + level / levelsPerStar).withClothes(level * 7 / 10);
    for (std::size_t i = 0; i < companions.size(); ++i) {
        // Each place further down counts as three more levels: at level 20 the first three have 2
        // stars, and the fourth has 1 + 29 / 14 = 3.
        const int star = 1 + (level + 3 * static_cast<int>(i)) / levelsPerStar;
        one.withHero(companions[i], star, level).withClothes(level / 4, companions[i]);
    }
    // The list is moved away here, so this has to come after the loop.
    one.withSkillsUpTo(skills).withLineUp(std::move(companions));
    return one;
}

// --- How he fights

Outcome Driver::play()
{
    constexpr double patience = 900;
    constexpr double betweenTaps = 0.3;
    while (!_fight.scene().outcome() && _fight.scene().time() < patience) {
        // Outside the fight he decides nothing, but time still passes below, so that the fight can
        // begin or end.
        if (_fight.scene().getFightState()) think();
        app.IdleWatch->setEndTouchTime(); // he is there, though nothing is tapped
        _fight.pass(betweenTaps);
        // Keeps the lowest health seen after any turn, which tells how close the fight was.
        _closest = std::min(_closest, teamHealth());
    }
    // Out of patience without an outcome, a default one is returned.
    return _fight.scene().outcome().value_or(Outcome{});
}

// --- What he sees

double Driver::teamHealth() const
{
    double full = 0;
    double left = 0;
    // Place 0 is the hero, 1 to 4 are his companions. Empty places don't count, but the dead still
    // add to the full health: a sound hero and a dead companion of equal strength make 0.5.
    for (int place = 0; place <= 4; ++place) {
        const RoleSprite* const one = place ? scene().getServant(place) : &hero();
        if (!one) continue;
        full += one->getBaseHP();
        left += one->isDead() ? 0 : one->getCurrentHP();
    }
    return left / full;
}

std::vector<RoleSprite*> Driver::enemies() const
{
    // Collected anew on each call, since enemies die and appear while time passes.
    std::vector<RoleSprite*> found;
    for (RoleSprite* const role : scene().roles())
        if (!role->isDead() && !role->isBuilding() && scene().areEnemies(hero(), *role))
            found.push_back(role);
    return found;
}

static float between(const RoleSprite& one, const RoleSprite& other)
{
    return length(one.position() - other.position());
}

RoleSprite* Driver::nearestEnemy(const std::function<bool(const RoleSprite&)>& counts) const
{
    RoleSprite* nearest = nullptr;
    for (RoleSprite* const one : enemies()) {
        // An empty function lets everyone count. With nobody left the result is null, and of two
        // equally near the first stays.
        if (counts && !counts(*one)) continue;
        if (!nearest || between(hero(), *one) < between(hero(), *nearest)) nearest = one;
    }
    return nearest;
}

// --- What he does

void Driver::walkTo(engine::Vec2 place)
{
    constexpr engine::Rect free{60, 130, 1214, 520}; // of the HUD
    const engine::Node& field = scene().field();
    const engine::Vec2 seen = field.toScreen(place);
    // A place off the screen is moved to the nearest point that can be tapped, at most x = 1274
    // and y = 650. He then walks only part of the way, and later turns take him further.
    const engine::Vec2 tap{std::clamp(seen.x, free.x, free.x + free.width),
                           std::clamp(seen.y, free.y, free.y + free.height)};
    const engine::Vec2 ground = field.fromScreen(tap);
    if (scene().takesTaps() && scene().getStage().isOpen(ground))
        hero().handleEvent(Events::UserClickMove({.destination = ground}));
}

bool Driver::cast(int slot)
{
    const auto skill = hero().activeSkill(slot);
    // useSkill comes last, because it is the one that acts. True means that the skill was really
    // used, and callers then end their turn.
    return skill && skill->ready(scene().time()) && hero().canUseSkill() && hero().useSkill(slot);
}

void Driver::think()
{
    constexpr float close = 400;
    const RoleSprite* const enemy = nearestEnemy();
    if (hero().isDead() || !enemy) return;
    if (between(hero(), *enemy) > close) {
        // If he has a target already, he is left to it.
        if (!hero().getAttackTarget()) walkTo(enemy->position());
        return;
    }
    for (int slot = 1; slot <= 4; ++slot)
        if (cast(slot)) return;
}

// --- Who knows what he does

static float toGate(const BattleScene& scene, const RoleSprite& one)
{
    // The heroes' entry serves as the gate, and the stage must have one.
    return between(*scene.getHeroEntry(), one);
}

// Who is about to reach the gate. Further away the heroes find their enemies themselves, and stay
// together.
RoleSprite* Tactician::mostUrgent() const
{
    constexpr float danger = 1000;
    if (scene().getStage().section().getWinType() != Consts::StageWinType::Defense) return nullptr;
    RoleSprite* urgent = nullptr;
    // The limit is 1000 until somebody is found, then the distance of the closest so far: of 1200,
    // 800 and 600 the last is chosen.
    for (RoleSprite* const one : enemies())
        if (toGate(scene(), *one) < (urgent ? toGate(scene(), *urgent) : danger)) urgent = one;
    return urgent;
}

// Blows are for several or for the great, healing is for wounds, and all else for a fight.
bool Tactician::isMomentFor(const Skill& skill) const
{
    const bool blow = skill.define().target_type == Consts::SkillTargetType::Enemies;
    int met = 0;
    for (const RoleSprite* const one : enemies()) {
        constexpr float near = 500;
        const bool there =
            blow ? hero().isInAttackRange(*one, &skill) : between(hero(), *one) < near;
        // A boss counts as three, which is enough for any skill but healing, where wounds are
        // needed as well.
        if (there) met += one->isBoss() ? 3 : 1;
    }
    if (skill.effects().front().effect_id == "hp_increase") return met > 0 && teamHealth() < 0.75;
    // A blow should meet about half of its targets, but three will do: 1 for a single target, 2
    // for three, 3 for five or more.
    return met >= (blow ? std::min(3, (skill.target_num() + 1) / 2) : 3);
}

void Tactician::think()
{
    if (hero().isDead()) return;
    // Tries the highest slot first and casts one skill a turn at most. He walks only on turns
    // without a cast.
    for (int slot = 4; slot >= 1; --slot) {
        const auto skill = hero().activeSkill(slot);
        if (skill && isMomentFor(*skill) && cast(slot)) return;
    }
    constexpr float reach = 350;
    const RoleSprite* const urgent = mostUrgent();
    if (!urgent || hero().getAttackTarget() == urgent) return;
    if (between(hero(), *urgent) > reach) walkTo(urgent->position());
}
