#pragma once

#include "engine/Widget.hpp"

// Puts a sample of each way to draw onto the panels of the sampler's drawing page, stage_1 and so
// on.
void addDrawingSamples(engine::Widget& page);
