/*
 * Looks up, adds and takes away skill books in the player's own record, and keeps no state here.
 */
#include "game/player/PlayerSkillManage.hpp"

#include "game/App.hpp"
#include "game/player/PlayerInfo.hpp"

SkillBookInfo* PlayerSkillManage::getSkillBookItem(int item) const
{
    return app.player().getSkillBookItem(item);
}

int PlayerSkillManage::hasItem(int item) const
{
    const SkillBookInfo* const books = getSkillBookItem(item);
    return books ? books->num : 0;
}

SkillBookInfo* PlayerSkillManage::deleteItem(int item, int num)
{
    SkillBookInfo* const books = getSkillBookItem(item);
    if (!books || books->num == 0) return nullptr;
    books->num -= num;
    if (books->num > 0) return books;
    // Taking 2 of 5 books leaves 3 and returns them; taking 5 or more drops the entry.
    app.player().removeSkillItem(item);
    return nullptr;
}

void PlayerSkillManage::addItem(const SkillBookInfo& book)
{
    app.player().addSkillBook(book);
}
