#pragma once

#include "engine/Widget.hpp"

// Turns a card over: its panel "front" says what it is, "back" what there is to tell about it.
void turnCard(engine::Widget& card, bool toBack);
