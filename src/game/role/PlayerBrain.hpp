#pragma once

#include "game/role/Brain.hpp"

// The player's hero: he strikes at whoever comes near, at the one that his player has chosen first,
// and storms the enemy's headquarters where that wins the fight. Otherwise he waits for his player.
class PlayerBrain : public Brain
{
public:
    using Brain::Brain;

    void update() override;
    void handleEvent(const Event& event) override;

private:
    void callForHelp(const RoleRef& attacker);

    RoleRef _chosen;
};
