#pragma once

#include "PetRecords.pb.h"
#include "game/player/FightCard.hpp"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace define {
struct Card;
}
namespace pb {
class ArenaPlayerPB;
}

// Someone who takes part in the arena, with the line-up that fights.
class arenaPlayerPB
{
public:
    arenaPlayerPB() = default;
    explicit arenaPlayerPB(const pb::ArenaPlayerPB& source);

    std::int64_t player_id = 0;
    std::string nickname;
    int vip = 0;
    int level = 0;
    std::vector<FightCard> join_cards; // the main hero is one of them, at any place
    std::optional<pb::PetPB> join_pet;
    int rank = 0; // 1 is the best, 0 none yet
    int defense_power = 0;
    int win_times = 0;
    int arena_score = 0;
    int status = 0;

    // The line-up, the mercenaries by their roles. Who has no role takes no part.
    struct Cards
    {
        std::optional<FightCard> main;
        std::map<int, FightCard> mercenaries;
    };
    struct Roles
    {
        const define::Card* main = nullptr;
        std::map<int, const define::Card*> mercenaries;
    };
    Cards getMianCardAndMercenaryCards() const;
    Roles getMianRoleAndMercenaryRoles() const;

    // What the main hero can take, and all mercenaries together.
    std::pair<double, double> getArenaPlayerTotalHP();
    std::map<int, double> mercenarysHP; // each of them, since it was asked last
};
