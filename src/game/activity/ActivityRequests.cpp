// What the client asks the server about activities.

#include "game/net/Ask.hpp"
#include "game/player/PlayerInfo.hpp"

void PublicApi::getActivityInfo(int type, Then<const pb::ActivityInfoResponse&> then)
{
    ask(
        api::ActivityInfo, [type](pb::ActivityInfoRequest& request) { request.set_type(type); },
        then);
}

void PublicApi::sendActivityReward(int type, int value, Then<const pb::RewardLoginResponse&> then)
{
    const auto fill = [=](pb::RewardLoginRequest& request) {
        request.set_type(type);
        request.set_value(value);
    };
    ask(api::ActivityPB, fill, [then](const pb::RewardLoginResponse& reply) {
        if (agreed(reply))
            app.GameSession->getPlayerInfo().updateActivityData(reply.player_info().activity());
        then(reply);
    });
}
