#pragma once

#include "engine/Widget.hpp"

class CardInfo;
struct MissingHero;

// A hero's own card: the whole figure with its name, stars and level, and how far it is to the next
// one. These fill copies of the fragments "hero_card" and "hero_page".
void showHeroCard(engine::Widget& card, const CardInfo& hero);
// Of one that the player doesn't own yet the souls are counted.
void showHeroCard(engine::Widget& card, const MissingHero& hero);
