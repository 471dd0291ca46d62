#pragma once

#include "engine/Scene.hpp"

#include <memory>

// The scene on which players of this build log in: the channel's or our own. With a notice of the
// server to read, the channel's log-in panel waits until it is asked for.
std::shared_ptr<engine::Scene> createLoginScene(bool withNotice = false);
