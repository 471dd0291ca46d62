/*
 * Answers what the pages of the activities need to know. How far the player is comes from his own
 * record, what a step gives comes from the game's tables, and both are looked up anew at each
 * call. An activity or step that isn't found gives a null pointer, which goodsOf turns into an
 * empty list.
 */
#include "game/activity/Activities.hpp"

#include "engine/Armature.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/common/Find.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"

const ActivityProgress* progressOf(int activity)
{
    return findIn(app.GameSession->getPlayerInfo().getActivityData(), activity);
}

bool isOffered(const ActivityProgress& progress, std::size_t step)
{
    // A step past the end of the list counts as not offered, so callers need not know how many
    // there are.
    return step < progress.complete.size() && progress.complete[step] == 1;
}

bool isOver(int activity)
{
    const ActivityProgress* const progress = progressOf(activity);
    // Only the first step decides. An activity without progress or without steps is not over, as
    // nothing shows that the player has had it.
    return progress && !progress->complete.empty() && !isOffered(*progress, 0);
}

const define::Activity* activityRow(int activity, int value)
{
    const auto* const row = findIn(app.GameData->getDLRewardDefine(activity), value);
    return row ? *row : nullptr;
}

std::vector<Goods> goodsOf(const define::Activity* row)
{
    std::vector<Goods> goods;
    if (!row) return goods;
    const int vip = app.GameSession->getPlayerInfo().vip;
    for (const define::ActivityReward& line : row->reward_list)
        goods.push_back(Goods::reward(line.type, line.id, line.amount(vip)));
    return goods;
}

void setGlow(engine::Widget& cell, bool on)
{
    constexpr int glowTag = 1001;
    // The old glow goes first in either case, so turning it on twice still leaves one.
    cell.removeChild(glowTag);
    if (!on) return;
    engine::loop().armatures.load("effect/uixuangzhuang/uixuangzhuang.ExportJson");
    auto& glow = cell.add(engine::make<engine::Armature>("uixuangzhuang"), 1, glowTag);
    glow.setPosition(cell.size().width / 2, cell.size().height / 2);
    glow.play("Animation1");
}
