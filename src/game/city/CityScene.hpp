#pragma once

#include "game/scenes/GameScene.hpp"

// The scene named "MainScene", on which the city stands and every screen that opens from it.
class CityScene : public GameScene
{
public:
    CityScene();

    // Brings what the player sees up to date with the server.
    void leftAlone() override;

private:
    void onEnter() override;
    void onExit() override;

    class MainScene* city_;
};
