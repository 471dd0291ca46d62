#pragma once

#include "game/common/GameScene.hpp"

// The menu on which players with accounts of our own log in.
class MenuLogin : public GameScene
{
public:
    MenuLogin();
};
