#pragma once

#include "game/scenes/LoadResourceScene.hpp"

class Stage;

// What has to be loaded before a fight can be shown.
ResourceTable battleResources(const Stage& stage);
