#pragma once

// What the player holds of an item. Souls of heroes lie with the stars, pages and books of skills
// on a shelf of their own, toys with the goddesses, and all else in the bag: these know where.

int held(int item);
// The server has agreed already. Tells whether the player's record of such things is there; souls
// are counted from their list, which may have to be fetched first.
bool give(int item, int num);
// What was used up is gone.
void spendItem(int item, int num);
