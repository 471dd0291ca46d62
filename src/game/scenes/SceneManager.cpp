/*
 * Replaces the scene twice: at once by a loading scene, and when that has finished by the city,
 * made only then.
 */
#include "game/scenes/SceneManager.hpp"

#include "engine/Loop.hpp"
#include "game/common/Consts.hpp"

void SceneManager::replaceByMain(std::function<void()> arrived)
{
    const auto loaded = [this, arrived = std::move(arrived)] {
        engine::loop().scenes.replace(city_());
        if (arrived) arrived();
    };
    engine::loop().scenes.replace(
        LoadResourceScene::create(Consts::SceneType::Main, resources_(), loaded));
}
