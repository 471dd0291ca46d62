#pragma once

// Takes the player back to the city, from wherever it is.
class SceneManager
{
public:
    void replaceByMain();
};
