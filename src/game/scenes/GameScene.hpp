#pragma once

#include "engine/Scene.hpp"

// A scene of the game: what others may ask of the running one, whichever it is.
class GameScene : public engine::Scene
{
public:
    using Scene::Scene;

    // What lies over a scene, from below: the screens that are opened; the overlay that takes every
    // touch while the game waits, so that nothing is bought twice; the clouds between city and
    // battle; the boxes about the connection; and what the player is told.
    static constexpr int screenOrder = 100;
    static constexpr int loadingOrder = 99999;
    static constexpr int cloudOrder = loadingOrder + 1;
    static constexpr int boxOrder = cloudOrder + 1;
    static constexpr int messageOrder = boxOrder + 1;

    // An overlay of the scene's own while it waits for something, apart from those that requests
    // put up. There is one at a time.
    void showLoadingStatus();
    void hideLoadingStatus();

    // The player has not touched the game for minutes.
    virtual void leftAlone() {}

    // What the player comes back to when everything is closed. The city has one.
    class Screen* gameLayer = nullptr;

private:
    class LoadingStatus* loadingStatus_ = nullptr;
};
