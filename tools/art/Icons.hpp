#pragma once

#include "Workshop.hpp"

// The small pictures of everything that the definition tables name: goods, equipment, runes and
// skills in one sheet, the marks of what works on a hero as files.
void addIcons(Workshop&, const json& looks);
