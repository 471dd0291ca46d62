#pragma once

#include "engine/Scene.hpp"

// A scene of the game: what others may ask of the running one, whichever it is.
class GameScene : public engine::Scene
{
public:
    using Scene::Scene;

    static constexpr int loadingOrder = 99999;
    // What the player is told is seen over whatever is open.
    static constexpr int messageOrder = loadingOrder + 1;

    // An overlay of the scene's own while it waits for something, apart from those that requests
    // put up. There is one at a time.
    void showLoadingStatus();
    void hideLoadingStatus();

    // The player has not touched the game for minutes.
    virtual void leftAlone() {}

private:
    class LoadingStatus* loadingStatus_ = nullptr;
};
