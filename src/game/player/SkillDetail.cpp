/*
 * Reduces a server's skill record to the price and needs of its next step, choosing between
 * unlocking and upgrading by whether the skill is unlocked.
 */
#include "game/player/SkillDetail.hpp"

SkillDetail::SkillDetail(const pb::SkillPB& source)
    : skill_id(source.skill_id()),
      is_unlocked(source.is_unlocked()),
      index(source.index()),
      level(source.level())
{
    const bool unlock = !is_unlocked;
    // One choice governs all the fields below, so prices of the two steps are not mixed even if
    // the record carries both.
    by_coin = unlock ? source.can_unlock_by_coin() : source.can_upgrade_by_coin();
    by_cash = unlock ? source.can_unlock_by_cash() : source.can_upgrade_by_cash();
    coin = unlock ? source.unlock_coin() : source.upgrade_coin();
    cash = unlock ? source.unlock_cash() : source.upgrade_cash();
    (unlock ? unlock_level : upgrade_level) =
        unlock ? source.unlock_level() : source.upgrade_level();
    for (const auto& book : unlock ? source.unlock_list() : source.upgrade_list())
        books.push_back({book.item_id(), book.total()});
}
