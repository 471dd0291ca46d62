/*
 * Puts a question over the opener, which isn't hidden, and wires its confirm button: the question
 * closes first, then the way to VIP opens from that same opener.
 */
#include "game/activity/VipOnly.hpp"

#include "game/Ways.hpp"
#include "game/scenes/Opening.hpp"
#include "game/shop/UIShopRechargeConfirmWin.hpp"

void askForVip(Screen& opener)
{
    using Question = UIShopRechargeConfirmWin;
    auto& question = openOver(opener,
                              make<Question>("VIP才能领取，你想要充值提升vip等级吗？",
                                             Question::Reason::vipReward, std::function<void()>()),
                              {.hidesOpener = false});
    question.get<Widget>("confirmBtn").onTap([&question, &opener] {
        question.exit();
        openWay(opener, doors::vip);
    });
}
