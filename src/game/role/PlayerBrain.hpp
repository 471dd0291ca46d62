#pragma once

#include "game/role/Brain.hpp"

// The player's hero: he strikes at whoever comes near, and otherwise waits for his player.
class PlayerBrain : public Brain
{
public:
    using Brain::Brain;

    void update() override;
    void handleEvent(const Event& event) override;
};
