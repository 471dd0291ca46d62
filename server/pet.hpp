#pragma once

#include "rules/definitions/Definitions.hpp"
#include "server/Account.pb.h"

#include <cstdint>

namespace server {

pb::PetPB& addPet(const Definitions& rules, Player& player, int pet_id, int star, std::int64_t now);

// Pets cheer up with time, up to a point.
void recoverMoods(const Definitions& rules, Player& player, std::int64_t now);

// A pet in a bad mood stays at home.
bool isInTheMood(const pb::PetPB& pet);
void requireGoodMood(Player& player, const pb::PetPB& joined);

// What a fight does to the pet that came along: it learns, and it tires. A request without a pet
// gives an empty one.
pb::PetPB takeToFight(const Definitions& rules, Player& player, const pb::PetPB& joined,
                      int experience);

} // namespace server
