#pragma once

#include "Canvas.hpp"

#include <nlohmann/json.hpp>

using json = nlohmann::ordered_json;

// A head on shoulders: {"cloth": "#3f97a6"}, or on a small body in its own colour: {"fur":
// "#e8862e"}.
Canvas withTorso(const Canvas& head, const json& torso);
// Whoever is cut off flat gets a round hem, below which feet can stand.
Canvas hemmed(const Canvas& bust);
