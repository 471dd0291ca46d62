#pragma once

#include "SkillRecords.pb.h"

#include <string>
#include <vector>

// What it takes to unlock a skill, or to raise one that is unlocked.
struct SkillDetail
{
    explicit SkillDetail(const pb::SkillPB& source);

    struct Books
    {
        int item_id = 0;
        int total = 0;
    };

    std::string skill_id;
    int is_unlocked = 0; // tells which of the two it is about
    int index = 0;
    int level = 0;
    bool by_coin = false;
    bool by_cash = false;
    int coin = 0;
    int cash = 0;
    int unlock_level = 0;  // the hero's level that unlocking needs
    int upgrade_level = 0; // or the next level
    std::vector<Books> books;
};
