#pragma once

#include "engine/ScrollView.hpp"

// Two arrows that scroll a view by so much. Each is seen while there is more in its direction.
void joinArrows(engine::ScrollView& view, engine::Widget& up, engine::Widget& down, float step);
