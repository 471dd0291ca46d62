#pragma once

// Tells which mercenaries of an occupation are worth taking along, and which are too good.
//
// Line-ups of four of the occupation's eleven mercenaries are drawn, all of one level, star and
// wardrobe. Each fights three hard stages and, in the arena, three line-ups drawn from everybody.
// In the fights that were won, a mercenary who is like the others stands four times of eleven, 36
// %. Nobody is useless as long as each stands in 20 %, and nobody a must while none stands in more
// than 60 %.
void weighHeroes(int occupation, int lineUps);
