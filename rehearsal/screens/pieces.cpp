/*
 * Shows building blocks that several screens share, and the shared animations. pieceScreens adds
 * bars, windows and dialogs to a scene, and effectScreens calls app.Effect, with figures from
 * addFigure where one is needed. Player data in app.GameSession is written before the piece that
 * reads it is made.
 */
#include "engine/Armature.hpp"
#include "game/App.hpp"
#include "game/campaign/UIStageDetailNotice.hpp"
#include "game/pieces/Effect.hpp"
#include "game/pieces/MoneyBar.hpp"
#include "game/pieces/dialog.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/Portraits.hpp"
#include "game/scenes/Opening.hpp"
#include "game/scenes/networkconnections.hpp"
#include "game/shop/UIShopBuyWin.hpp"
#include "game/shop/UIShopFastBuy.hpp"
#include "game/shop/UIShopRechargeConfirmWin.hpp"
#include "rehearsal/screens/Features.hpp"
#include "rehearsal/screens/Showing.hpp"

#include <fmt/format.h>

std::vector<ScreenPath> pieceScreens()
{
    return {
        {"Backdrop", over([](Scene& scene) {
             // A tip opened over the money bar, so that what lies behind a window can be seen.
             auto& city = scene.add(make<MoneyBar>());
             openOver(city,
                      networkconnections::itemTip("大瓶经验水", "使用后，英雄获得2000点经验。"));
         })},
        {"MoneyBar", over([](Scene& scene) {
             // This is a reference to the session's own data, so the values stay there after the
             // path has run. They are set before the bar is made.
             PlayerInfo& player = app.GameSession->getPlayerInfo();
             player.coin = 128400;
             player.cash = 2350;
             player.energy = 86;
             player.default_max_energy = 120;
             auto& money = scene.add(make<MoneyBar>());
             money.setPosition(540, 682);
             // Empty actions are given for both buttons, so tapping them leads nowhere.
             money.onAddCash([] {});
             money.onAddEnergy([] {});
         })},
        {"BuyWin", over([](Scene& scene) {
             app.GameSession->getPlayerInfo().cash = 2350;
             // The amount is set on the window after it is in the scene, so it shows twelve of the
             // article.
             scene.add(make<UIShopBuyWin>(shopMessage(50001))).setGoodsNum(12);
         })},
        {"FastBuy", over([](Scene& scene) {
             std::vector<shopMessage> goods;
             for (const auto& [id, item] :
                  app.GameData->getItemsDefineByType(Consts::FastGoodsTypeDefine::TYPE_ENERGY))
                 if (shopMessage::isKnown(id)) goods.emplace_back(id);
             scene.add(make<UIShopFastBuy>(std::move(goods), FastBuy{}));
         })},
        {"RechargeConfirmWin", over([](Scene& scene) {
             using Question = UIShopRechargeConfirmWin;
             // The action for agreeing is empty: only the question is shown, and nothing is
             // bought.
             scene.add(
                 make<Question>("哎呀，钻石不足了，是否充值？", Question::Reason::diamonds, [] {}));
         })},
        {"Shortage", over([](Scene& scene) {
             scene.add(make<UIStageDetailNotice>(
                 Shortage::noMood, [] {}, [] {}));
         })},
        {"TaskDialog", over([](Scene& scene) {
             // The portrait path is built from the model number "003", kept as text so that its
             // zeros survive.
             dialog::Configuration errand;
             errand.info.tx = getHeroIconPath("003", heroIconType::half);
             errand.info.name = "镇长老蒲";
             errand.info.type = dialog::Type::errand;
             errand.content = {
                 "昨晚有人把菜园里的萝卜全教坏了，现在它们扛着叉子要涨工钱。你去劝劝？"};
             // The dialog must be in the scene before it is told what to say, so creat_logUI is
             // called on the reference that add() returns.
             scene.add(dialog::create()).creat_logUI(errand);
         })},
    };
}

// Loads a hero's animation and stands him in the scene, idle. The reference returned is to the
// figure in the scene, so effects can be attached to it.
static Armature& addFigure(Scene& scene, const std::string& model)
{
    // {0} is used twice: model "045" gives hero/045/hero_045.ExportJson. The file is loaded before
    // the Armature is made, because that one is found by its name, hero_045.
    loop().armatures.load(fmt::format("hero/{0}/hero_{0}.ExportJson", model));
    auto& figure = scene.add(make<Armature>("hero_" + model));
    figure.setPosition(667, 200);
    figure.play("idle");
    return figure;
}

// The shared animations, each at its best moment.
std::vector<ScreenPath> effectScreens()
{
    // The settling time picks the moment: the aura is caught after 0.3 seconds, the level-up after
    // 0.7. Entries without one use the default.
    return {
        {"EffectLevelUp",
         over([](Scene& scene) { app.Effect->addHeroLevelUp(addFigure(scene, "045"), 12); }), 0.7},
        {"EffectAura",
         over([](Scene& scene) { addFigure(scene, "312").add(app.Effect->getMoHuaAni(), -1); }),
         0.3},
        {"EffectClouds", over([](Scene&) { app.Effect->addBattleSceneEffect({}); }), 0.4},
        {"EffectCombo", over([](Scene& scene) { app.Effect->comboNumber(127, 128, scene, 1); })},
        {"EffectBossShow", over([](Scene& scene) {
             // The main card's type is changed in the session before the animation starts, since
             // it takes no such value as an argument.
             app.GameSession->getPlayerInfo().getMainCard().card_type = 5;
             app.Effect->bossShowAnimation(48912, scene, {});
         })},
        {"EffectBattleStart", over([](Scene& scene) { app.Effect->stratCountina(scene, {}); }),
         0.5},
        {"EffectStunned", over([](Scene& scene) { app.Effect->setXuanYunEffect(scene, {}); }), 0.5},
        {"EffectBossKilled",
         over([](Scene& scene) { app.Effect->palyBosskilled_animation(scene); }), 0.5},
    };
}
