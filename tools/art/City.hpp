#pragma once

#include "Workshop.hpp"

// The city: one large picture in sixteen cells, and the map that its people walk on.
void addCity(Workshop&, const json& city);
