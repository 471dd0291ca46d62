#include "rehearsal/Driver.hpp"

#include "game/App.hpp"
#include "game/boot/IdleWatch.hpp"

#include <algorithm>

// --- Who goes

SamplePlayer fairPlayer(int level, int mainHero, std::vector<int> companions)
{
    constexpr int levelsPerStar = 14;
    const auto found = static_cast<std::size_t>(std::clamp(1 + level / 4, 1, 4));
    companions.resize(std::min(found, companions.size()));
    SamplePlayer one(mainHero);
    one.withLevel(level).withStar(1 + level / levelsPerStar).withClothes(level * 7 / 10);
    for (std::size_t i = 0; i < companions.size(); ++i) {
        const int star = 1 + (level + 3 * static_cast<int>(i)) / levelsPerStar;
        one.withHero(companions[i], star, level).withClothes(level / 4, companions[i]);
    }
    one.withLineUp(std::move(companions));
    return one;
}

// --- How he fights

Outcome Driver::play()
{
    constexpr double patience = 900;
    constexpr double betweenTaps = 0.3;
    while (!_fight.scene().outcome() && _fight.scene().time() < patience) {
        if (_fight.scene().getFightState()) think();
        app.IdleWatch->setEndTouchTime(); // he is there, though nothing is tapped
        _fight.pass(betweenTaps);
        _closest = std::min(_closest, teamHealth());
    }
    return _fight.scene().outcome().value_or(Outcome{});
}

double Driver::teamHealth() const
{
    double full = 0;
    double left = 0;
    for (int place = 0; place <= 4; ++place) {
        const RoleSprite* const one = place ? _fight.scene().getServant(place) : &_fight.hero();
        if (!one) continue;
        full += one->getBaseHP();
        left += one->isDead() ? 0 : one->getCurrentHP();
    }
    return left / full;
}

RoleSprite* Driver::nearestEnemy(const std::function<bool(const RoleSprite&)>& counts) const
{
    const RoleSprite& hero = _fight.hero();
    const auto distance = [&hero](const RoleSprite* one) {
        return length(one->position() - hero.position());
    };
    RoleSprite* nearest = nullptr;
    for (RoleSprite* const role : _fight.scene().roles()) {
        if (role->isDead() || role->isBuilding() || !_fight.scene().areEnemies(hero, *role))
            continue;
        if (counts && !counts(*role)) continue;
        if (!nearest || distance(role) < distance(nearest)) nearest = role;
    }
    return nearest;
}

void Driver::think()
{
    constexpr float close = 400;
    RoleSprite& hero = _fight.hero();
    RoleSprite* const enemy = nearestEnemy();
    if (hero.isDead() || !enemy) return;
    if (length(enemy->position() - hero.position()) > close) {
        if (!hero.getAttackTarget())
            hero.handleEvent(Events::UserClickMove({.destination = enemy->position()}));
        return;
    }
    for (int slot = 1; slot <= 4; ++slot) {
        const auto skill = hero.activeSkill(slot);
        if (skill && skill->ready(_fight.scene().time()) && hero.canUseSkill()) {
            hero.useSkill(slot);
            return;
        }
    }
}
