#pragma once

#include "engine/Actions.hpp"

// Swings to and fro like a bell, then rests for a while, without end: there is something to see.
engine::Action getShake(double pause);
