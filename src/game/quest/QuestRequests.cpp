#include "game/net/Ask.hpp"
#include "game/quest/QuestManager.hpp"

void PublicApi::Send_Quest_List(int type, Then<> then)
{
    ask(
        api::QuestList, [type](pb::QuestListRequest& request) { request.set_type(type); },
        [type, then](const pb::QuestListResponse& reply) {
            app.GameSession->getQuest().setQuestList(type, reply);
            then();
        });
}
