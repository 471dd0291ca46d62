/*
 * Puts a loading scene for the city's resources in place first, and a new city scene once that
 * calls back.
 */
#include "game/common/SceneManager.hpp"

#include "engine/Loop.hpp"
#include "game/city/MainScene.hpp"
#include "game/common/Consts.hpp"

void SceneManager::replaceByMain()
{
    engine::loop().scenes.replace(
        LoadResourceScene::create(Consts::SceneType::Main, MainScene::getResources(), [] {
            engine::loop().scenes.replace(engine::make<MainScene>());
        }));
}
