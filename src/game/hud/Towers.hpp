#pragma once

#include "engine/Widget.hpp"

// How much is left of a headquarters.
struct TowerBar
{
    const char* bar; // the names of its widgets
    const char* text;
    const char* picture; // starts at every blow

    void show(const engine::Node& hud, int hp, int max) const;
};
