#pragma once

#include <string>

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
};
