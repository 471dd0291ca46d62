#pragma once

#include <functional>

// Takes the player to the city, from wherever it is.
class SceneManager
{
public:
    // `arrived` is called once the city is asked for.
    void replaceByMain(std::function<void()> arrived = {});
};
