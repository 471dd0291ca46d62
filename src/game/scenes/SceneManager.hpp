#pragma once

#include "game/scenes/LoadResourceScene.hpp"

#include <functional>
#include <memory>

// Takes the player to the city, from wherever it is.
class SceneManager
{
public:
    // How the city is made, and what has to be loaded before.
    SceneManager(std::function<ResourceTable()> resources,
                 std::function<std::shared_ptr<engine::Scene>()> city)
        : resources_(std::move(resources)),
          city_(std::move(city))
    {}

    // `arrived` is called once the city is asked for.
    void replaceByMain(std::function<void()> arrived = {});

private:
    std::function<ResourceTable()> resources_;
    std::function<std::shared_ptr<engine::Scene>()> city_;
};
