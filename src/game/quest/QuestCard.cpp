/*
 * Turns one quest's record into what its card shows, reading the quest and changing only the
 * widgets. showQuestCard writes the fixed texts, the picture and the stars, then leaves the task
 * counts to showProgress and whatever depends on the quest's state to showState. Widgets are found
 * by name, so the names used here must match those in the card's fragment.
 */
#include "game/quest/QuestCard.hpp"

#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/ProgressBar.hpp"
#include "game/quest/QuestInfo.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <map>

using namespace engine;

static constexpr int stars = 6;

static const char* pictureOf(const define::Quest& quest)
{
    static constexpr const char* pictures[]{"rw_world_boss.png",
                                            "rw_arena.png",
                                            "rw_pass.png",
                                            "rw_equip_strengthen.png",
                                            "rw_battle_win_or_sweep.png",
                                            "rw_lottery.png",
                                            "rw_meal.png",
                                            "rw_pet.png",
                                            "rw_moon.png"};
    // Pictures are numbered from 1, and a number outside the list falls to its nearest end: 0
    // gives the first, 12 is cut to 9 and gives rw_moon.png.
    return pictures[std::clamp<std::size_t>(quest.picture, 1, std::size(pictures)) - 1];
}

static void showProgress(Widget& card, const QuestInfo& quest)
{
    int done = 0, total = 0;
    for (const auto& [number, task] : quest.tasks) {
        done += task.num();
        total += task.total();
    }
    // Counts are summed over the tasks, so 1 of 3 and 2 of 2 show as 3/5. Without tasks the bar
    // gets a total of 1, while the text says 0/0.
    card.get<ProgressBar>("hp").setPercent(done, std::max(total, 1));
    card.get<Label>("hp_num").setText(fmt::format("{}/{}", done, total));
}

// What is there to be seen depends on how far the quest is.
static void showState(Widget& card, const QuestInfo& quest, bool daily)
{
    struct Look
    {
        int icon;
        const char* offer; // what touching it does, as a picture
    };
    static const std::map<QuestState, Look> looks{{QuestState::ISUNLOCK, {3, nullptr}},
                                                  {QuestState::CANACCEPT, {3, "rw_jq.png"}},
                                                  {QuestState::INPROCESS, {2, nullptr}},
                                                  {QuestState::CANREWARD, {1, "rw_lj.png"}},
                                                  {QuestState::NOTEXECUT, {3, nullptr}}};
    const QuestState state = quest.getState();
    // at() throws for a state that has no entry, so a new QuestState needs a line in the table.
    const Look& look = looks.at(state);
    const bool locked = state == QuestState::ISUNLOCK;
    const bool counts = daily && !locked && state != QuestState::NOTEXECUT;
    card.get<Image>("state").setPicture(
        loop().pictures.frame(fmt::format("quest_state_{}.png", look.icon)));
    // Exactly one of lock_bg, hp_bg and time is visible: the first when locked, the second for a
    // daily quest to be accepted, worked on or rewarded, the third otherwise.
    card.get("lock_bg").setVisible(locked);
    card.get("hp_bg").setVisible(counts);
    card.get("time").setVisible(!counts && !locked);
    card.get("btn_fq").setVisible(state == QuestState::INPROCESS);
    card.get("btn_statws").setVisible(look.offer);
    if (look.offer) card.get<Image>("btn_name").setPicture(loop().pictures.frame(look.offer));
}

void showQuestCard(Widget& card, const QuestInfo& quest)
{
    constexpr Color yellow{255, 253, 113};
    const bool daily = quest.define.type == pb::DefineQuestItem::TYPE_DAILY;
    card.get<Label>("type").setText(daily ? "每日任务" : "活动任务");
    card.get<Label>("type").setColor(daily ? white : yellow);
    card.get<Label>("name").setText(quest.define.name);
    card.get<Label>("remark").setText(quest.define.remark);
    card.get<Label>("level").setText(fmt::format("{}级解锁", quest.define.accept_lv));
    card.get<Image>("img_quest").setPicture(loop().pictures.frame(pictureOf(quest.define)));
    // Each star is set every time, so a card filled before loses those it no longer needs: 4 shows
    // star_1 to star_4 and hides the other two.
    for (int i = 1; i <= stars; ++i)
        card.get(fmt::format("star_{}", i)).setVisible(i <= quest.define.star);
    showProgress(card, quest);
    showState(card, quest, daily);
}
