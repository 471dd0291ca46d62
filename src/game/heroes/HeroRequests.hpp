#pragma once

#include "game/common/PublicApi.hpp"
#include "game/player/ItemInfo.hpp"
#include "game/player/LineUp.hpp"

#include <string>
#include <vector>

namespace pb {
class SlaveListResponse;
} // namespace pb

namespace PublicApi {

// --- Skills. Another price than the one sent counts as a no.
struct SkillStep
{
    std::string payType; // "coin" or "cash"
    std::string card_id;
    int card_type = 0;
    std::string skill_id;
    int index = 0;
    int cost = 0;
};
void Send_Skill_List(Then<bool> then);
void Send_Skill_Detail(const std::string& card, int card_type, Then<bool> then);
void Send_Skill_Unlock(const SkillStep& step, Then<bool> then);
void Send_Skill_Upgrade(const SkillStep& step, int level, Then<bool> then);

// --- Stars
struct StarStep
{
    int pay = 0; // see StarManager::PayType
    int card_type = 0;
    int star = 0;
    int cost = 0;
    int probability = 0;
    std::vector<ItemInfo> items; // the souls that are used up
};
void Send_CardStar_Upgrade(const StarStep& step, Then<bool> then);
void Send_CardStar_SoulCompose(int item, int pay_type, int total, int spend, Then<bool> then);

// --- Line-ups. The status is one of Consts::GETORSAVETRP, the type one of Consts::TROPTYPE.
void sendTroupList(int status, int type, const LineUp& lineUp, Then<bool> then);
// Called whenever a line-up has been fetched or saved, by whichever screen. There is one place for
// such a callback; it is free again when the screen that set it has gone.
void setCallBack(Then<> then);
void sendSlaveList(Then<const pb::SlaveListResponse&> then);

} // namespace PublicApi
