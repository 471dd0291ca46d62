#pragma once

#include "engine/Node.hpp"

// Something great has been won: light turns behind it, and a word falls over it. Each time anew.
void congratulate(engine::Node& light, engine::Node& word);

// The colour of that light: rare heroes come with more stars. Goods have none.
engine::Color shineOf(int stars);
