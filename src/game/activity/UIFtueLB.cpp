/*
 * Shows what a present holds and claims it, for a pack in the bag or for the reward pool. Each
 * factory gathers the goods and hands over the matching claim as a callback, so the constructor
 * can lay out the grid and wire the buttons without knowing the source. The claim sends a request,
 * and its reply decides what happens to the box. The goods are kept because a claimed pack reads
 * them again for its flight animation.
 */
#include "game/activity/UIFtueLB.hpp"

#include "Activity.pb.h"
#include "Bag.pb.h"
#include "engine/Actions.hpp"
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"
#include "game/App.hpp"
#include "game/account/Rewards.hpp"
#include "game/activity/Activities.hpp"
#include "game/activity/ActivityRequests.hpp"
#include "game/guide/Guides.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/player/GameData.hpp"

#include <fmt/format.h>

static constexpr int activationGift = 70018;
static constexpr int columns = 3;
// Rows go downwards, hence the negative y. Place 4 is column 4 % 3 = 1 and row 4 / 3 = 1, so it
// lies 140 to the right of the template and 166 below it.
static constexpr Vec2 step{140, -166};

std::shared_ptr<UIFtueLB> UIFtueLB::ofPack(int item)
{
    std::vector<Goods> goods;
    for (const define::UseSetting& gift : app.GameData->items.get(item).use_setting)
        goods.push_back(Goods::reward(gift.effect_type, gift.effect_id, gift.effect_value));
    // The callback gets the box as an argument, since the box doesn't exist yet when the lambda is
    // made.
    return make<UIFtueLB>(item == activationGift ? "ui_ftue_title_jhlb.png"
                                                 : "ui_ftue_title_xslb.png",
                          std::move(goods), [item](UIFtueLB& box) { box.claimPack(item); });
}

std::shared_ptr<UIFtueLB> UIFtueLB::ofPool(int activity)
{
    auto box = make<UIFtueLB>("ui_ftue_title_pool.png", goodsOf(activityRow(activity, 0)),
                              [activity](UIFtueLB& popup) { popup.claimPool(activity); });
    box->get("Image_64").setVisible(false);
    return box;
}

UIFtueLB::UIFtueLB(const char* title, std::vector<Goods> goods,
                   std::function<void(UIFtueLB&)> claim)
    : Screen("UIFtue_lb.ExportJson"),
      goods_(std::move(goods))
{
    get<Image>("Image_title").setPicture(loop().pictures.frame(title));
    setItemList();
    get<Widget>("veil").onTap([this] { exit(); });
    get<Button>("btn_get").onTap([this, claim = std::move(claim)] { claim(*this); });
}

void UIFtueLB::setItemList()
{
    const auto slot = takeTemplate<Widget>("item");
    int place = 0;
    for (const Goods& goods : goods_) {
        auto& item = add(copyOf(*slot));
        item.setPosition(slot->position() + Vec2{step.x * static_cast<float>(place % columns),
                                                 step.y * static_cast<float>(place / columns)});
        showGoods(item.get<Widget>("item_bg"), goods);
        item.get<Label>("Label_52").setText(goods.name);
        ++place;
    }
}

void UIFtueLB::claimPack(int item)
{
    const auto take = [this](const pb::BagItemUseResponse& reply) {
        // A refusal leaves the box open, whereas the pool's claim closes it either way.
        if (!agreed(reply)) return;
        TOGUIDEBYTOUCH(1);
        PublicApi::setErrorNoticeMessage("领取成功！", "#WHEAT");
        // The sprites are hung on the opener and not on this box, so they can fly on after exit().
        getArmatureReward();
        exit();
        TOGUIDEBYTOUCH(2);
    };
    PublicApi::fastUse(item, 1, {}, {this, take}, false);
}

// A pool that refuses is closed, or has been emptied: there is nothing left to do here.
void UIFtueLB::claimPool(int activity)
{
    const auto take = [this](const pb::RewardLoginResponse& reply) {
        if (agreed(reply))
            PublicApi::setErrorNoticeMessage("领取奖励成功！", "#WHEAT");
        else
            fmt::print("领取失败\n");
        exit();
    };
    PublicApi::sendActivityReward(activity, 0, {this, take});
}

// What was in it flies to the player's portrait.
void UIFtueLB::getArmatureReward()
{
    constexpr double flight = 0.5;
    constexpr Vec2 portrait{30, 670};
    if (!opener()) return;
    float x = 450;
    for (const Goods& goods : goods_) {
        auto& sprite = opener()->add(make<Sprite>(loop().pictures.any(goods.icon)), 100);
        sprite.setPosition(x, 300);
        // Moving and shrinking run together for half a second. Without removeSelf() the sprites
        // would pile up on the opener at scale 0.
        sprite.run(sequence(spawn(moveTo(flight, portrait), scaleTo(flight, 0)), removeSelf()));
        x += 50;
    }
}
