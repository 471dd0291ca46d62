#pragma once

#include "engine/Scene.hpp"

// A scene of the game: what others may ask of the running one, whichever it is.
class GameScene : public engine::Scene
{
public:
    using Scene::Scene;

    // Takes away the overlay that the scene itself has put up while it waits.
    virtual void hideLoadingStatus() {}

    // The player has not touched the game for minutes.
    virtual void leftAlone() {}
};
