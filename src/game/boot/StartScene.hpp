#pragma once

#include "engine/Scene.hpp"

#include <functional>

// The first thing a player sees: the Play button, and after it a bar that fills while the game
// loads.
class StartScene : public engine::Scene
{
public:
    explicit StartScene(std::function<void()> onPlay);
};
