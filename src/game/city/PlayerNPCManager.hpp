#pragma once

#include "engine/Node.hpp"

#include <memory>
#include <string>
#include <vector>

class GameLayer;
class RoleSprite;

// Other players who stroll through the city with their pets. Every few seconds another one comes,
// while there is room, and each leaves after a while. They walk on the city's field, and only while
// this node is shown does anybody come.
class PlayerNPCManager : public engine::Node
{
public:
    static constexpr std::size_t most = 7;

    // Of everybody who walks there, so that they fit through the doors.
    static constexpr float figureScale = 0.68f;

    explicit PlayerNPCManager(GameLayer& city);

    std::vector<std::shared_ptr<RoleSprite>> npcs() const;

private:
    struct Player
    {
        std::string nickname;
        int hero; // its definition
        int pet_id;
        bool vip;
    };
    struct Walker
    {
        std::shared_ptr<RoleSprite> role;
        double leaves; // on the city's time
    };

    void addNPC();
    void updateNPC();
    std::shared_ptr<RoleSprite> createPlayer(const Player& player);

    GameLayer& _city;
    std::vector<Player> playerData;
    std::size_t idx = 0; // who comes next
    std::vector<Walker> _walkers;
};
