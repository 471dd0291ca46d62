#pragma once

#include "game/player/ItemInfo.hpp"

// Takes skill books out of the bag and adds them. The server has agreed already.
class PlayerSkillManage
{
public:
    SkillBookInfo* getSkillBookItem(int item) const;
    int hasItem(int item) const;
    // The books that are left, or nothing: also when these were the last.
    SkillBookInfo* deleteItem(int item, int num);
    void addItem(const SkillBookInfo& book);
};
