/*
 * Files each picture under a scene type, so that removing the type forgets its pictures in one go.
 */
#include "game/scenes/AssetManager.hpp"

#include "engine/Loop.hpp"
#include "game/common/Consts.hpp"

void AssetManager::add(const std::string& sceneType, const std::string& texture)
{
    using Consts::SceneType::Main;
    // What Main lists already gets no entry here, which would let `remove` forget it.
    if (sceneType != Main && _datas[Main].contains(texture)) return;
    _datas[sceneType].insert(texture);
}

void AssetManager::remove(const std::string& sceneType)
{
    for (const std::string& texture : _datas[sceneType]) engine::loop().pictures.forget(texture);
    _datas[sceneType].clear();
}
