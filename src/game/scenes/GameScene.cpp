/*
 * Holds one overlay by its pointer: showing twice adds one, and hiding clears the pointer at once
 * though the overlay goes a frame later.
 */
#include "game/scenes/GameScene.hpp"

#include "game/scenes/LoadingStatus.hpp"

#include <utility>

void GameScene::showLoadingStatus()
{
    if (!loadingStatus_) loadingStatus_ = &add(engine::make<LoadingStatus>(), loadingOrder);
}

void GameScene::hideLoadingStatus()
{
    if (loadingStatus_) std::exchange(loadingStatus_, nullptr)->hide();
}
