/*
 * Keeps one quest's record: a row of the game's table is the base, and the server's replies
 * overwrite parts of it. Flags go into info and tasks into a map of their own. getState boils the
 * flags down to one state, and setStep moves a quest on without waiting for the server to tell of
 * it again.
 */
#include "game/quest/QuestInfo.hpp"

#include "game/App.hpp"
#include "game/player/GameData.hpp"

#include <algorithm>
#include <cstdlib>

QuestInfo::QuestInfo(int id) : quest_id(id)
{
    if (const define::Quest* const row = app.GameData->getQuestDefine().find(id)) define = *row;
}

void QuestInfo::updateInfo(const pb::QuestInfoPB& told)
{
    info = told;
    info.clear_tasks();
    for (const pb::QuestTaskItemPB& task : told.tasks()) tasks[task.task_id()] = task;
}

void QuestInfo::updateDefine(const pb::DefineQuestItem& told)
{
    define.name = told.name();
    define.start_time = define::Date::find(told.start_time());
    define.accept_lv = told.accept_lv();
    define.accept_npc = told.accept_npc();
    define.accept_dialog = told.accept_dialog();
    define.reward_npc = told.reward_npc();
    define.reward_dialog = told.reward_dialog();

    const auto count = static_cast<std::size_t>(told.reward_list_size());
    // The list may grow but never shrinks, which keeps `line` in range; with three rewards in the
    // table and two told, the third stays.
    define.reward_list.resize(std::max(define.reward_list.size(), count));
    auto line = define.reward_list.begin();
    for (const pb::DefineRewardItem& reward : told.reward_list())
        *line++ = {reward.type(), std::atoi(reward.id().c_str()), reward.num(), reward.name()};
}

void QuestInfo::setStep(bool canAccept, bool inProcess, bool canRewarded)
{
    info.set_canaccept(canAccept);
    info.set_inprocess(inProcess);
    info.set_canrewarded(canRewarded);
}

QuestState QuestInfo::getState() const
{
    // The first flag that holds decides, so a locked quest is ISUNLOCK even while inprocess is
    // set.
    if (!info.isunlocked()) return QuestState::ISUNLOCK;
    if (info.canaccept()) return QuestState::CANACCEPT;
    if (info.inprocess()) return QuestState::INPROCESS;
    if (info.canrewarded()) return QuestState::CANREWARD;
    return QuestState::NOTEXECUT;
}

bool QuestInfo::isEveryTaskDone() const
{
    // Also true for a quest without tasks.
    return std::ranges::all_of(
        tasks, [](const auto& entry) { return entry.second.num() >= entry.second.total(); });
}

// "(first)(second)": a line ends one letter before the next one begins.
static std::vector<std::string> getParseDialog(const std::string& text)
{
    std::vector<std::string> lines;
    // For "(ab)(cd)" begin is 1 and the next bracket is at 4, which gives "ab"; then begin is 5
    // and the end at 8 gives "cd".
    std::size_t begin = std::max<std::size_t>(text.find('(') + 1, 1);
    for (;;) {
        const std::size_t next = std::min(text.find('(', begin), text.size());
        // The test catches "()" and an empty text, which both give an empty line; for the latter
        // begin lies past the end, where substr would throw.
        lines.push_back(next > begin + 1 ? text.substr(begin, next - 1 - begin) : "");
        if (next == text.size()) return lines;
        begin = next + 1;
    }
}

std::vector<std::string> QuestInfo::getAcceptDialog() const
{
    return getParseDialog(define.accept_dialog);
}
std::vector<std::string> QuestInfo::getRewardDialog() const
{
    return getParseDialog(define.reward_dialog);
}
