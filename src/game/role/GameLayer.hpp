#pragma once

#include "engine/Geometry.hpp"

#include <vector>

class RoleSprite;
class WalkMap;
namespace engine {
class Node;
}

// What a figure asks of the place it stands in, and tells it. A fight answers all of it; the city
// has its map, its hero and its time, and leaves the rest as it is here.
class GameLayer
{
public:
    virtual ~GameLayer() = default;

    virtual WalkMap& getTileMap() = 0;
    // Where figures stand and bullets fly, in the map's space.
    virtual engine::Node& field() = 0;
    // Seconds that this place has lived through. They stand still in a pause.
    virtual double time() const = 0;
    // The drawing order: figures further down the screen cover those behind them.
    int orderAt(engine::Vec2 place);

    // --- Who is here. Lists are in the order in which they came.
    virtual const std::vector<RoleSprite*>& roles() const = 0;
    virtual RoleSprite* getHero() const = 0;
    virtual RoleSprite* getServant(int /*place*/) const { return nullptr; } // 1 to 4
    virtual RoleSprite* getHeroEntry() const { return nullptr; }            // the headquarters
    virtual RoleSprite* getMonsterEntry() const { return nullptr; }
    // Where a mercenary belongs while there is nothing to do.
    virtual engine::Vec2 getDefaultPostionForSlave(const RoleSprite& slave) const;
    virtual bool areEnemies(const RoleSprite&, const RoleSprite&) const { return false; }
    // Where the city's people stand, whom other players visit.
    virtual std::vector<engine::Vec2> people() const { return {}; }

    // --- The fight
    virtual bool isFight() const { return false; }
    // Whether the fight has begun, so that figures may strike.
    virtual bool getFightState() const { return false; }
    // Where some monsters gather while they see nobody.
    virtual engine::Vec2 laneGoal() const { return {}; }
    // Whether monsters go for somebody by themselves. Those around the world's boss wait.
    virtual bool monstersHunt() const { return true; }
    // Whether the player sends his hero about.
    virtual bool takesTaps() const { return false; }
    // Whether blows throw the living about; the fallen fly in any case.
    virtual bool knocksAbout() const { return true; }
    // Whether the fight is decided. Nobody strikes any more.
    virtual bool is_finish() const { return false; }
    // Somebody was hit who counts his hit points in another way, as headquarters do. Returns false
    // for all others, who take the damage themselves.
    virtual bool hitBuilding(RoleSprite& /*building*/, RoleSprite& /*attacker*/, int /*damage*/)
    {
        return false;
    }
    // A monster has come to the headquarters that it was after, and is gone from the field.
    virtual void enterEntry(RoleSprite&) {}

    // A monster is close to the headquarters that it is after.
    virtual void nearEntry(RoleSprite&) {}

    // --- What has happened, for who counts or shows it
    virtual void onDamage(RoleSprite& /*target*/, RoleSprite* /*attacker*/, int /*amount*/) {}
    virtual void onDied(RoleSprite&) {}
    virtual void onDeathPlayed(RoleSprite&) {} // it has lain there long enough
    virtual void updateCombo(int /*count*/, RoleSprite&) {}
    virtual void onAutoSkill(RoleSprite&) {} // somebody cast one
    virtual void shake(double /*seconds*/) {}
    // The hero's great skill is seen from near, until `endCloseUp`.
    virtual void startCloseUp(RoleSprite&) {}
    virtual void endCloseUp() {}
};
