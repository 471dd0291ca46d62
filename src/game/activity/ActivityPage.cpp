/*
 * Sends a page's claim to the server and, after a yes, shows the rewards, lets the page redraw
 * itself and then renews the panel's red point.
 */
#include "game/activity/ActivityPage.hpp"

#include "Activity.pb.h"
#include "game/account/Rewards.hpp"
#include "game/activity/ActivityRequests.hpp"
#include "game/activity/UIFtue.hpp"
#include "game/overlay/Toasts.hpp"

#include <fmt/format.h>

void ActivityPage::claim(int type, int value, std::function<void()> taken)
{
    const auto take = [this, taken = std::move(taken)](const pb::RewardLoginResponse& reply) {
        if (!agreed(reply)) {
            fmt::print("领取失败\n");
            return;
        }
        // sendActivityReward has changed the records before this runs, so `taken` and the red
        // point see the step as claimed.
        showTaken(reply);
        taken();
        panel_.updateRedPoint();
    };
    PublicApi::sendActivityReward(type, value, {&panel_, take});
}

void ActivityPage::showTaken(const pb::RewardLoginResponse& reply)
{
    PublicApi::setRewardMessage(rewardLines(reply.reward_list()));
}
