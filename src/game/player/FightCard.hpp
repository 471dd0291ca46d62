#pragma once

#include <string>
#include <vector>

namespace pb {
class FightCardPB;
}

// A hero as it is sent into a fight.
struct FightCard
{
    int card_type = 0;
    int star = 0;
    int level = 0;
    int exp = 0;
    std::string id;
    int current_hp = 0;
    int total_hp = 0;
    int is_dead = 0;

    void update(const pb::FightCardPB& source);
    void copyTo(pb::FightCardPB& card) const;
};

// A card of the party that goes down into the hell dungeon.
struct HellCards
{
    std::vector<FightCard> slaveCards;
    FightCard mainCard;

    std::vector<FightCard> all() const;
};
