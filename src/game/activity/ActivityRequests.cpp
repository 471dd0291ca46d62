// What the client asks the server about activities, and the rewards of other contests.

#include "game/activity/ActivityRequests.hpp"

#include "game/account/Rewards.hpp"
#include "game/common/Find.hpp"
#include "game/common/PublicApi.hpp"
#include "game/net/Ask.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "rules/Activities.hpp"

#include <algorithm>

// The player's record holds how long he has been here since the last gift for staying.
static void noteOnlineWait(int seconds)
{
    PlayerInfo& player = app.GameSession->getPlayerInfo();
    ActivityProgress* const stay =
        findIn(player.getActivityData(), Consts::ActiveDefineType::Online);
    if (!stay) return;
    // The first entry that is not 0 is the next gift, and its index also picks the time in
    // onlineGifts: {0, 0, 1, 1} gives 2.
    const auto next = std::ranges::find_if(stay->complete, [](int open) { return open != 0; });
    const auto gift = static_cast<std::size_t>(next - stay->complete.begin());
    // Nothing is noted if no gift is left, or if the record has more steps than there are times.
    if (next == stay->complete.end() || gift >= activity::onlineGifts.size()) return;
    // The server tells the seconds still to wait, while the record holds those already stayed. For
    // a gift due after 600 seconds with 200 to go, it becomes 400.
    stay->value = activity::onlineGifts[gift] - seconds;
    player.updateCompleteActivity();
}

void PublicApi::getActivityInfo(int type, Then<const pb::ActivityInfoResponse&> then)
{
    const auto fill = [type](pb::ActivityInfoRequest& request) { request.set_type(type); };
    const auto change = [type](const pb::ActivityInfoResponse& reply) {
        // The reply may come without a value, and for other types its values are left to `then`.
        if (type == activity::untilOnlineGift && reply.value_size()) noteOnlineWait(reply.value(0));
    };
    ask(api::ActivityInfo, fill, change, then);
}

// What a step of an activity gives, for servers that leave it at the yes.
static void fillRewards(pb::RewardLoginResponse& reply, int type, int value)
{
    // The table holds pointers, so what is found is a pointer to one. A step that isn't in it
    // leaves the reply without rewards.
    const define::Activity* const* const row = findIn(app.GameData->getDLRewardDefine(type), value);
    if (!row) return;
    for (const define::ActivityReward& reward : (*row)->reward_list) {
        pb::DefineRewardItem& line = *reply.add_reward_list();
        line.set_type(static_cast<pb::DefineRewardItem::Type>(reward.type));
        line.set_id(std::to_string(reward.id));
        line.set_num(reward.amount(app.GameSession->getPlayerInfo().vip));
    }
}

void PublicApi::sendActivityReward(int type, int value, Then<const pb::RewardLoginResponse&> then)
{
    const auto fill = [=](pb::RewardLoginRequest& request) {
        request.set_type(type);
        request.set_value(value);
    };
    // The reply is taken by value because fillRewards may write to it. `then` is called from here
    // and not handed to ask, so that it gets this filled copy. It hears a refusal too, which is
    // why callers check agreed.
    ask(api::ActivityPB, fill, [=](pb::RewardLoginResponse reply) {
        if (agreed(reply)) {
            app.GameSession->getPlayerInfo().updateActivityData(reply.player_info().activity());
            // Only an empty list is filled, so rewards that the server did name are not given
            // twice. This has to come before takeRewards, which reads the list.
            if (reply.reward_list().empty()) fillRewards(reply, type, value);
            takeRewards(reply.reward_list());
        }
        then(reply);
    });
}

void PublicApi::Send_cdkey(const std::string& code, Then<const pb::cdkeyResponse&> then)
{
    const auto fill = [&code](pb::cdkeyRequest& request) { request.set_cdkey(code); };
    // The message is set here as well, so the screen that sent the code has only to close.
    const auto change = [](const pb::cdkeyResponse& reply) {
        takeRewards(reply.reward_list());
        PublicApi::setRewardMessage(rewardLines(reply.reward_list()));
    };
    ask(api::Cdkey, fill, change, then);
}
