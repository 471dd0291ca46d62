#pragma once

#include "game/role/GameLayer.hpp"
#include "game/role/WalkMap.hpp"

#include <memory>
#include <vector>

namespace define {
struct Pet;
}
namespace engine {
class Armature;
}
class HeroSprite;
class NPC;
class PlayerNPCManager;

// The city itself: its ground, those who live there, and the player's hero, whom the view follows.
class CityMap : public engine::Node, public GameLayer
{
public:
    CityMap();

    // Sends the hero there, or as near as he can come.
    void setDestination(engine::Vec2 place);
    // Marks where the player has tapped.
    void showTap(engine::Vec2 place);
    const std::vector<NPC*>& npcs() const { return npc_; }
    // Whom the player turns to. Without anybody the ring lies around the hero.
    void setFocus(NPC* npc);
    // Brings the pet that the player has chosen to follow him.
    void updateMainPet();

    WalkMap& getTileMap() override { return map_; }
    engine::Node& field() override { return *this; }
    double time() const override { return time_; }
    const std::vector<RoleSprite*>& roles() const override { return roles_; }
    RoleSprite* getHero() const override { return roles_.front(); }
    std::vector<engine::Vec2> people() const override;

private:
    void addGround();
    void addHero();
    void addPeople();
    void addEffects();
    void addFountain();
    void sellIceCream(engine::Armature& car);

    void update(double seconds);
    void setViewPointCenter(engine::Vec2 point);
    bool isInWindow(const engine::Node& node) const;

    WalkMap& map_;
    engine::Armature& click_;
    std::vector<RoleSprite*> roles_;
    engine::Node* heroRing_ = nullptr;
    std::vector<NPC*> npc_;
    NPC* focus_ = nullptr;
    PlayerNPCManager* others_ = nullptr;
    const define::Pet* petKind_ = nullptr; // that follows the hero
    std::shared_ptr<engine::Node> pet_;
    std::vector<engine::Node*> effects_;
    double time_ = 0;
    int frame_ = 0;
};
