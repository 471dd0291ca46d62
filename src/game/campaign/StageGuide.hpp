#pragma once

class UIStageSelect;

// Introduces a row of the map to a new player, kind by kind of its places: the normal chapters (1),
// heaven (2) or hell (3). The tutorial hears when it is over.
void doNewHandStageGuide(UIStageSelect& map, int kind);
