#pragma once

#include "engine/Widget.hpp"
#include "game/player/SlaveManager.hpp"

// What a hero is worth, as every page about heroes shows it: three bars and four rates, and in
// green beside each what is added to it.

// The seven numbers of a hero without its equipment, what its equipment adds, and what one more
// star would.
HeroAttributes ownAttributes(const CardInfo& card);
HeroAttributes wornAttributes(const CardInfo& card);
HeroAttributes ownAndWornAttributes(const CardInfo& card);
HeroAttributes nextStarAttributes(const CardInfo& card);

// How an addition to the attack is written; those to defence and health are always grouped.
enum class AttackBonus
{
    plain,
    grouped
};

// Fills a copy of the fragment "attributes".
void showAttributes(engine::Widget& block, const HeroAttributes& own, const HeroAttributes& added,
                    AttackBonus attack = AttackBonus::plain);
// A hero that nobody knows yet.
void showUnknownAttributes(engine::Widget& block);
