/*
 * Applies the server's replies to the player's quests and answers questions about them. Quests lie
 * in one list for each type, and a quest's type is simply that of the list holding it. A handler
 * first notes whether the server agreed, then looks the quest up and moves its step or merges what
 * was told. When a period quest is accepted, unlocked or done, its whole list is asked for again.
 * The getters change nothing and give an empty or neutral answer for an unknown id.
 */
#include "game/quest/QuestManager.hpp"

#include "engine/Loop.hpp"
#include "game/account/Rewards.hpp"
#include "game/common/Find.hpp"
#include "game/common/PublicApi.hpp"
#include "game/net/Ask.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/player/GameData.hpp"
#include "game/player/Portraits.hpp"
#include "game/quest/QuestRequests.hpp"

#include <cstdlib>

using Type = pb::DefineQuestItem;

// --- What the server answered

void QuestManager::setQuestList(int type, const pb::QuestListResponse& reply)
{
    if (!agreed(reply)) return;
    List& list = lists_[type];
    // Cleared only once the server agreed, so a refusal keeps the old list. What details had
    // changed in a definition goes too, as each quest is built from the table again.
    list.clear();
    const auto take = [&list](const auto& quests) {
        for (const auto& quest : quests)
            list.try_emplace(quest.quest_id(), quest.quest_id())
                .first->second.updateInfo(quest.info());
    };
    switch (type) {
    case Type::TYPE_THROWAWAY: take(reply.throwawaylist()); break;
    case Type::TYPE_DAILY: take(reply.dailylist()); break;
    case Type::TYPE_PERIOD: take(reply.periodlist()); break;
    default: break;
    }
    // A reply without a time leaves the server's clock alone.
    if (!reply.timestamp()) return;
    app.GameSession->setServerTime(reply.timestamp(),
                                   reply.has_zone() ? std::optional(reply.zone()) : std::nullopt);
}

// Replies about one quest have a field for each type.
template <class Reply, class Take>
static void takeItem(const Reply& reply, std::optional<int> type, Take&& take)
{
    // The type is that of the list holding the quest, not something the reply says; an empty one
    // matches no branch, and `take` is not called.
    if (type == Type::TYPE_THROWAWAY && reply.has_throwawayitem()) take(reply.throwawayitem());
    if (type == Type::TYPE_DAILY && reply.has_dailyitem()) take(reply.dailyitem());
    if (type == Type::TYPE_PERIOD && reply.has_perioditem()) take(reply.perioditem());
}

void QuestManager::setQuestDetail(const pb::QuestDetailResponse& reply)
{
    QuestInfo* const quest = find(reply.quest_id());
    if (!agreed(reply) || !quest) return;
    takeItem(reply, getQuestType(quest->quest_id), [quest](const auto& item) {
        quest->updateInfo(item.info());
        quest->updateDefine(item.define());
    });
}

void QuestManager::setQuestAccept(const pb::AcceptQuestResponse& reply)
{
    // Set before any return, so that an earlier answer doesn't linger. It stays true when the
    // server agreed but the quest is in no list; the other handlers do the same.
    isAccept = agreed(reply);
    QuestInfo* const quest = find(reply.quest_id());
    if (!isAccept || !quest) return;
    quest->setStep(false, true, false);
    updateQuestAccept(*quest);
}

void QuestManager::setQuestReward(const pb::RewardQuestResponse& reply)
{
    isReward = agreed(reply);
    if (!isReward) return;
    if (QuestInfo* const quest = find(reply.quest_id()))
        takeItem(reply, getQuestType(quest->quest_id),
                 [quest](const auto& item) { quest->updateInfo(item.info()); });
    // The reply may bring the next story quest along. Only its first entry is read, and it is
    // updated if a list already has it, never added.
    if (reply.throwawaylist_size() > 0) {
        const pb::QuestItemThrowawayPB& next = reply.throwawaylist(0);
        if (QuestInfo* const quest = find(next.define().quest_id())) quest->updateInfo(next.info());
    }
    // Rewards are taken even when the quest itself is in no list.
    takeRewards(reply.reward_list());
    PublicApi::setRewardMessage(rewardLines(reply.reward_list()));
}

void QuestManager::setTaskDo(const pb::DoTaskResponse& reply, int num, int id)
{
    isTaskDo = agreed(reply);
    QuestInfo* const quest = find(id);
    // What is done before a quest is accepted doesn't count for it.
    if (!isTaskDo || !quest || !quest->info.inprocess()) return;
    pb::QuestTaskItemPB* const task = findIn(quest->tasks, reply.task_id());
    if (!task) return;
    // The count has to rise before the check: 2 of 3 with a num of 1 becomes 3 of 3, and if no
    // other task lags behind, the quest turns to CANREWARD.
    task->set_num(task->num() + num);
    if (quest->isEveryTaskDone()) setQuestDoData(*quest);
}

void QuestManager::setQuestDo(const pb::DoQuestResponse& reply, int cash)
{
    // charge is reached only if the server agreed, and its result counts for the flag as well. The
    // sign of delta_cash is dropped, so -20 and 20 are the same price.
    isQuestDo = agreed(reply) && charge("cash", cash, std::abs(reply.delta_cash()));
    QuestInfo* const quest = find(reply.quest_id());
    if (isQuestDo && quest) setQuestDoData(*quest);
}

void QuestManager::setQuestUnlock(const pb::QuestUnlockResponse& reply, int cash)
{
    isQuestUnlock = agreed(reply) && charge("cash", cash, std::abs(reply.delta_cash()));
    QuestInfo* const quest = find(reply.quest_id());
    if (!isQuestUnlock || !quest) return;
    // Unlocking puts the quest straight in process, with no accepting in between. getState still
    // answers ISUNLOCK until the details arrive, because it tests that flag first.
    quest->setStep(false, true, false); // that it is unlocked comes with its details
    updateQuestAccept(*quest);
}

void QuestManager::setQuestQuit(const pb::QuitQuestResponse& reply)
{
    isQuestQuit = agreed(reply);
    QuestInfo* const quest = find(reply.quest_id());
    // Back to CANACCEPT; the tasks keep their counts until the server tells new ones.
    if (isQuestQuit && quest) quest->setStep(true, false, false);
}

void QuestManager::setQuestDoData(QuestInfo& quest)
{
    quest.setStep(false, false, true);
    updateQuestAccept(quest);
}

// One quest of a period may open or close others.
void QuestManager::updateQuestAccept(const QuestInfo& quest) const
{
    // The reply to this clears and refills the list, so a pointer to one of its quests must not be
    // kept until then.
    if (getQuestType(quest.quest_id) == Type::TYPE_PERIOD)
        PublicApi::Send_Quest_List(Type::TYPE_PERIOD);
}

// --- The quests

std::optional<int> QuestManager::getQuestType(int id) const
{
    for (const auto& [type, list] : lists_)
        if (list.contains(id)) return type;
    return {};
}

const QuestInfo* QuestManager::getQuestDataByID(int id) const
{
    for (const auto& [type, list] : lists_)
        if (const QuestInfo* const quest = findIn(list, id)) return quest;
    return nullptr;
}

QuestInfo* QuestManager::find(int id)
{
    // Casting const away is allowed here: this method is not const, so the lists it reaches can be
    // changed.
    return const_cast<QuestInfo*>(getQuestDataByID(id));
}

QuestState QuestManager::getQuestState(int id) const
{
    const QuestInfo* const quest = getQuestDataByID(id);
    return quest ? quest->getState() : QuestState::NOTEXECUT;
}

std::optional<int> QuestManager::getCurrentMainQuestID() const
{
    // The list is ordered by id, so if several quests are marked to be shown, the lowest id is the
    // answer.
    if (const List* const story = findIn(lists_, Type::TYPE_THROWAWAY))
        for (const auto& [id, quest] : *story)
            if (quest.info.isshow()) return id;
    return {};
}

std::vector<QuestManager::RunningTask> QuestManager::getRunningQuestTask() const
{
    std::vector<RunningTask> running;
    const std::optional<int> current = getCurrentMainQuestID();
    for (const auto& [type, list] : lists_)
        for (const auto& [id, quest] : list) {
            const bool accepted = quest.info.inprocess() || quest.info.canrewarded();
            // A story quest passes only if it is the current one, others only if accepted. Without
            // a current one `id != current` holds for each id, so no story quest gets through.
            if (type == Type::TYPE_THROWAWAY ? id != current : !accepted) continue;
            for (const auto& [number, task] : quest.tasks)
                running.push_back({number, id, task.id()});
        }
    return running;
}

// --- What is shown of one

std::string QuestManager::getQuestName(int id) const
{
    const QuestInfo* const quest = getQuestDataByID(id);
    return quest ? quest->define.name : "";
}

int QuestManager::getQuestStar(int id) const
{
    const QuestInfo* const quest = getQuestDataByID(id);
    return quest ? quest->define.star : 0;
}

int QuestManager::getQuestCash(int id) const
{
    const QuestInfo* const quest = getQuestDataByID(id);
    if (!quest) return 0;
    // While locked, the price is that of unlocking; after that, of finishing at once.
    return quest->info.isunlocked() ? quest->define.cash : quest->define.unlock_cash;
}

std::vector<define::Reward> QuestManager::getQuestRewardList(int id) const
{
    const QuestInfo* const quest = getQuestDataByID(id);
    return quest ? quest->define.reward_list : std::vector<define::Reward>();
}

std::vector<std::string> QuestManager::getDialog(int id) const
{
    const QuestInfo* const quest = getQuestDataByID(id);
    if (!quest) return {};
    return quest->info.canrewarded() ? quest->getRewardDialog() : quest->getAcceptDialog();
}

// --- Who stands for it in the city

static std::string orNobody(const std::string& npc)
{
    return npc.empty() ? "0" : npc;
}

std::string QuestManager::getSceneNPCID(int id) const
{
    const QuestInfo* const quest = getQuestDataByID(id);
    // An unknown quest takes this way too and ends up as "0", nobody.
    if (!quest || quest->info.canrewarded()) return getRewardNPCID(id);
    return orNobody(quest->define.accept_npc);
}

std::string QuestManager::getRewardNPCID(int id) const
{
    const QuestInfo* const quest = getQuestDataByID(id);
    return orNobody(quest ? quest->define.reward_npc : "");
}

std::string QuestManager::getSceneNPCModel(int id) const
{
    // People are looked up by scene first, so setSceneID has to name the scene before this can
    // find anyone.
    const auto* const folk = app.GameData->getSceneNPCDefine().find(sceneID_);
    const define::SceneNpc* const npc = folk ? folk->find(getSceneNPCID(id)) : nullptr;
    return npc ? npc->model : "";
}

std::string QuestManager::getSceneNPCIcon(int id) const
{
    constexpr std::string_view prefix = "hero_";
    const std::string model = getSceneNPCModel(id);
    // The prefix is cut by length without being compared: "hero_7" gives "7". The test for an
    // empty model matters, as substr would throw on it.
    return model.empty() ? "" : getHeroIconPath(model.substr(prefix.size()), heroIconType::half);
}
