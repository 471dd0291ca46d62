#pragma once

#include "CardRecords.pb.h"
#include "rules/definitions/Definitions.hpp"
#include "server/Account.pb.h"

#include <array>

namespace server {

inline constexpr std::array mainHeroes{1, 4, 5};
inline constexpr int firstMercenary = 1001;

// Makes a hero of level 1 with the skills of its definition. The id tells it from all other cards.
pb::CardPB newHero(const Definitions& rules, int card_type, int star, const std::string& id);

// Gives the player a mercenary.
pb::CardPB& addHero(const Definitions& rules, Player& player, int card_type, int star);

bool ownsHero(const Player& player, int card_type);

// Brings a hero to a level, with all skills that it can have learnt by then.
void train(const Definitions& rules, pb::CardPB& hero, int level);

// Puts a new piece of equipment on one of the player's heroes, in place of the one of its kind.
void putOn(const Definitions& rules, Player& player, pb::CardPB& hero, int equip_id, int strength);
// Weapon, robe and boots of the best kind for its level, strengthened as far as this.
void dress(const Definitions& rules, Player& player, pb::CardPB& hero, int strength);

// Souls of heroes that are hard to get are worth more stars.
int starOfSoul(const define::Item& soul);

// The player's hero of a type; refused when there is none.
pb::CardPB& heroOf(Player& player, int card_type);

// Lets a hero grow. Mercenaries don't outgrow their master: false, and nothing has changed.
bool addExperience(const Definitions& rules, Player& player, pb::CardPB& hero, int experience);

// One number for what a line-up is worth with all that it wears, for players to compare themselves
// by.
int strengthOf(const Definitions& rules, const Player& player, const pb::FormationPB& lineUp);

// Fills in what the next step of each skill takes.
void addPrices(const Definitions& rules, pb::CardPB& hero);

} // namespace server
