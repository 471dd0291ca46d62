#pragma once

#include "engine/Scene.hpp"

#include <memory>

// Where the game begins after it has loaded: with the log-in, or one tap away from it for those who
// have been here before.
std::shared_ptr<engine::Scene> createFirstScene();

// The scene on which players of this build log in: the channel's or our own. With a notice of the
// server to read, the channel's log-in panel waits until it is asked for.
std::shared_ptr<engine::Scene> createLoginScene(bool withNotice = false);
