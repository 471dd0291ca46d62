#pragma once

#include "game/scenes/Screen.hpp"

#include <functional>

// What a fight or a sweep can lack.
enum class Shortage
{
    noEnergy,
    noMood, // of the pet that comes along
    noSweep // tickets
};

// Tells the player what is missing, and sells it on the spot.
class UIStageDetailNotice : public Screen
{
public:
    UIStageDetailNotice(Shortage shortage, std::function<void()> sell,
                        std::function<void()> changePet);
};

// Opens the notice over a screen. The pet that lacks mood is fed with what is bought, or replaced
// where `changePet` can lead to the line-up.
void openShortage(Screen& opener, Shortage shortage, int pet = 0,
                  std::function<void()> changePet = {});
