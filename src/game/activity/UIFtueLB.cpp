#include "game/activity/UIFtueLB.hpp"

#include "Bag.pb.h"
#include "engine/Actions.hpp"
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"
#include "game/App.hpp"
#include "game/account/Rewards.hpp"
#include "game/common/PublicApi.hpp"
#include "game/guide/Guides.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Goods.hpp"
#include "game/player/GameData.hpp"

static constexpr int activationGift = 70018;
static constexpr int columns = 3;
static constexpr Vec2 step{140, -166};

static Goods goodsOf(const define::UseSetting& gift)
{
    return Goods::reward(gift.effect_type, gift.effect_id, gift.effect_value);
}

UIFtueLB::UIFtueLB(int pack)
    : Screen("UIFtue_lb.ExportJson"),
      pack_(pack),
      gifts_(app.GameData->items.get(pack).use_setting)
{
    get<Image>("Image_title")
        .setPicture(loop().pictures.frame(pack == activationGift ? "ui_ftue_title_jhlb.png"
                                                                 : "ui_ftue_title_xslb.png"));
    setItemList();
    get<Widget>("veil").onTap([this] { exit(); });
    get<Button>("btn_get").onTap([this] { claim(); });
}

void UIFtueLB::setItemList()
{
    const auto slot = takeTemplate<Widget>("item");
    int place = 0;
    for (const define::UseSetting& gift : gifts_) {
        auto& item = add(copyOf(*slot));
        item.setPosition(slot->position() + Vec2{step.x * static_cast<float>(place % columns),
                                                 step.y * static_cast<float>(place / columns)});
        const Goods goods = goodsOf(gift);
        showGoods(item.get<Widget>("item_bg"), goods);
        item.get<Label>("Label_52").setText(goods.name);
        ++place;
    }
}

void UIFtueLB::claim()
{
    const auto take = [this](const pb::BagItemUseResponse& reply) {
        if (!agreed(reply)) return;
        TOGUIDEBYTOUCH(1);
        PublicApi::setErrorNoticeMessage("领取成功！", "#WHEAT");
        getArmatureReward();
        exit();
        TOGUIDEBYTOUCH(2);
    };
    PublicApi::fastUse(pack_, 1, {}, {this, take}, false);
}

// What was in it flies to the player's portrait.
void UIFtueLB::getArmatureReward()
{
    constexpr double flight = 0.5;
    constexpr Vec2 portrait{30, 670};
    if (!opener()) return;
    float x = 450;
    for (const define::UseSetting& gift : gifts_) {
        const auto picture = loop().pictures.any(goodsOf(gift).icon);
        auto& sprite = opener()->add(make<Sprite>(picture), 100);
        sprite.setPosition(x, 300);
        sprite.run(sequence(spawn(moveTo(flight, portrait), scaleTo(flight, 0)), removeSelf()));
        x += 50;
    }
}
