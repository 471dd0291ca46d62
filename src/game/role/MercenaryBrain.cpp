/*
 * Chooses at each update between fighting and going back to the hero. Nothing is decided without a
 * hero, before the fight begins, or while he already has a target.
 */
#include "game/role/MercenaryBrain.hpp"

#include "game/role/RoleSprite.hpp"
#include "game/role/WalkMap.hpp"

static constexpr int mercenarySightWidth = 40; // in tiles
static constexpr int mercenarySightHeight = 20;
static constexpr int leash = 30;
static constexpr int patience = 2;
static constexpr float closeEnough = 48;

void MercenaryBrain::update()
{
    GameLayer& layer = _role.getGameLayer();
    RoleSprite* const hero = layer.getHero();
    if (!hero || !layer.getFightState() || _role.getAttackTarget()) return;
    // Both sides are squared: he looks for enemies himself only while less than 30 tiles from the
    // hero.
    const bool near = squaredDistance(_role.getTile(), hero->getTile()) < leash * leash;
    RoleSprite* enemy =
        near ? _role.findTheNearestEnemy(mercenarySightWidth, mercenarySightHeight) : nullptr;
    RoleSprite* const stronghold = layer.getMonsterEntry();
    // The stronghold is taken on only if nobody nearer was found and the hero is at it himself.
    if (!enemy && stronghold && hero->getCurrentEnemy() == stronghold) enemy = stronghold;
    if (enemy)
        _role.attack({.target = enemy, .skill = _role.normalAttack()});
    else if (check_time++ >= patience) {
        // The first return comes at the third idle update. Starting again from 1 makes the later
        // ones come at each second idle update.
        check_time = 1;
        returnToPlace(*hero);
    }
}

// A mercenary who is out of the hero's sight appears beside him again.
void MercenaryBrain::returnToPlace(RoleSprite& hero)
{
    WalkMap& map = _role.getGameLayer().getTileMap();
    if (squaredDistance(_role.getTile(), hero.getTile()) >= leash * leash)
        _role.setPosition(map.freePlaceNear(hero.getTile(), _role.getTile()));
    // The place is asked for after the jump, since it may depend on where he stands now.
    const engine::Vec2 place = _role.getGameLayer().getDefaultPostionForSlave(_role);
    if (length(place - _role.position()) > closeEnough) _role.follow(place);
}
