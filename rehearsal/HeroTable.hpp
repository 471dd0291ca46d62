#pragma once

// Tells which mercenaries of an occupation are worth taking along, and which are too good.
//
// Line-ups of four of the occupation's eleven mercenaries are drawn, all of one level, star and
// wardrobe. Each fights two hard stages and, in the arena, a line-up drawn from everybody; a fight
// counts as what is left of its own health less what is left of the enemy's. Of the best tenth of
// the line-ups a mercenary who is like the others stands in four of eleven, 36 %. Nobody is useless
// as long as each stands in 20 %, and nobody a must while none stands in more than 60 %.
void weighHeroes(int occupation, int lineUps);
