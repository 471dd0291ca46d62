#include "game/scenes/SceneManager.hpp"

#include "engine/Loop.hpp"
#include "game/city/CityScene.hpp"
#include "game/city/MainScene.hpp"
#include "game/common/Consts.hpp"

void SceneManager::replaceByMain(std::function<void()> arrived)
{
    const auto loaded = [arrived = std::move(arrived)] {
        engine::loop().scenes.replace(engine::make<CityScene>());
        if (arrived) arrived();
    };
    engine::loop().scenes.replace(
        LoadResourceScene::create(Consts::SceneType::Main, MainScene::getResources(), loaded));
}
