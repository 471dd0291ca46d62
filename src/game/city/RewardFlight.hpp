#pragma once

#include "rules/definitions/Values.hpp"

#include <vector>

class MainScene;

// What a quest was worth flies up to the player's portrait.
void flyToHeader(MainScene& city, const std::vector<define::Reward>& rewards);
