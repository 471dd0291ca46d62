#pragma once

#include "engine/Node.hpp"

// Something great has been won: light turns behind it, and a word falls over it. Each time anew.
void congratulate(engine::Node& light, engine::Node& word);
