/*
 * Shows small boxes and shared animations one at a time over the same bright picture. Both lists
 * pair names with functions made by over(), which swaps in a fresh scene, lays the background and
 * only then runs the entry's own lambda. Some lambdas add a node to the scene they are given,
 * others go through the managers in app. Where an entry needs player data, it writes them straight
 * into the session, without asking the server.
 */
#include "BroadCastRecords.pb.h"
#include "engine/Armature.hpp"
#include "engine/Image.hpp"
#include "game/App.hpp"
#include "game/bulletin/BulletinManager.hpp"
#include "game/overlay/LoadingStatus.hpp"
#include "game/overlay/RewardMessageBox.hpp"
#include "game/overlay/networkconnections.hpp"
#include "game/pieces/Effect.hpp"
#include "game/pieces/MoneyBar.hpp"
#include "game/pieces/Portraits.hpp"
#include "game/pieces/dialog.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"
#include "mox/RechargeDiamondLayer.hpp"
#include "rehearsal/Screens.hpp"

#include <fmt/format.h>

// A small box over a bright picture.
template <class Make>
static auto over(Make open)
{
    // The lambda keeps its own copy of open, because it is called long after over() has returned.
    return [open](Client& client) {
        client.loop().scenes.replace(make<Scene>("Boxes"));
        // client.scene() gives whatever scene is current at that moment, so the reference is taken
        // only after these frames, about six of a sixtieth of a second each.
        client.pass(0.1);
        auto& scene = client.scene();
        // Added before open runs, so that the box comes after the picture among the scene's
        // children.
        auto& back = scene.add(make<Image>(client.loop().pictures.file("splash/play_bg.png")));
        back.setPosition(design.width / 2, design.height / 2);
        open(scene);
    };
}

// Building the list opens nothing. The lambdas look into app only when they are run, so the list
// can be made before there is a client.
std::vector<ScreenPath> boxPaths()
{
    return {
        {"Toast", over([](Scene&) {
             // Toasts are raised through PublicApi and not added here, which is why the scene
             // stays unnamed.
             app.PublicApi->setErrorNoticeMessage("恭喜您获得紫色装备", "#WHEAT");
         })},
        {"ToastLong",
         over([](Scene&) { app.PublicApi->setErrorNoticeMessage("4103", "#RED", true); })},
        {"RewardMessageBox", over([](Scene& scene) {
             // add returns the new node, so the rewards go to the box that is already on the
             // scene.
             scene.add(make<RewardMessageBox>())
                 .updateRewardMessage({"金币x1500", "钻石x20", "高级经验药水x3", "体力x10"});
         }),
         1.9},
        {"LoadingStatus", over([](Scene& scene) { scene.add(make<LoadingStatus>()); }), 0.1},
        {"NoConnection", over([](Scene& scene) { scene.add(networkconnections::noConnection()); })},
        {"Maintenance", over([](Scene& scene) { scene.add(networkconnections::maintenance()); })},
        {"ServerNotice", over([](Scene& scene) {
             // Adjacent literals join into one string, so a closing tag may be split between two
             // of them, as the first one is here. Each coloured run ends with its own closing tag.
             scene.add(networkconnections::serverNotice(
                 "<noticeyellow>亲爱的冒险者：</><newline/><white>服务器将于</"
                 "><guildorange>今晚22:00</>"
                 "<white>开始维护，预计一个小时。维护后所有玩家都会收到</><blue>200钻石</><white>，"
                 "请到邮箱查收。</>"));
         })},
        {"Information", over([](Scene& scene) {
             scene.add(networkconnections::information(
                 "竞技场规则",
                 "<white>1. "
                 "每天可以挑战</><guildorange>10</><white>次，次数用完后可以用钻石重置。</>"
                 "<newline/><white>2. "
                 "战胜排名更高的对手，双方</><cyan>交换排名</><white>。</><newline/>"
                 "<white>3. 每晚</><yellow>21:00</><white>按排名发放奖励。</>"));
         })},
        {"Help", over([](Scene& scene) {
             std::string text;
             // Gives nine lines, numbered 1 to 9 and each with its own line break, for the same
             // kind of box as Information, which has only three.
             for (int i = 1; i <= 9; ++i)
                 text += fmt::format(
                     "<battleyellow>第{}层</><white>：击败守卫后才能继续前进。</><newline/>", i);
             scene.add(networkconnections::information("地狱副本", text));
         })},
        {"Tips", over([](Scene& scene) {
             scene.add(networkconnections::tips(
                 "星级说明", "在规定时间内通关，且主角生命不低于一半，即可获得三颗星。"));
         })},
        {"ItemTip", over([](Scene& scene) {
             // The empty braces fill the third parameter just to reach the fourth. Backdrop leaves
             // out both and gets the defaults.
             scene.add(networkconnections::itemTip("高级经验药水", "使用后，英雄获得2000点经验。",
                                                   {}, networkconnections::Confirm::collect));
         })},
        {"RechargeDiamondLayer", over([](Scene& scene) {
             auto& window = scene.add(make<RechargeDiamondLayer>());
             // Filled first and then made visible by hand, the only entry here that has to see to
             // this itself.
             window.refreshUI("3", 3, 30, 300, "一袋钻石");
             window.setVisible(true);
         })},
        {"Cost", over([](Scene& scene) {
             scene.add(networkconnections::cost([] {}, "是否花费钻石复活全部佣兵？", 25));
         })},
        {"Marquee", over([](Scene&) {
             pb::ParametersPB parameters;
             parameters.set_nickname("小满");
             parameters.set_equip_name("月光法杖");
             parameters.set_level(20);
             // The manager gets a message number and the values that belong to it, not a finished
             // text.
             app.BulletinManager->addMessage(1004, parameters);
         }),
         3.6},
        {"Backdrop", over([](Scene& scene) {
             // The bar has to be on the scene first, as openOver needs a node there to open the
             // tip over.
             auto& city = scene.add(make<MoneyBar>());
             openOver(city,
                      networkconnections::itemTip("高级经验药水", "使用后，英雄获得2000点经验。"));
         })},
        {"MoneyBar", over([](Scene& scene) {
             // This is a reference into the session, so the amounts remain for whatever the same
             // client shows later. They are set before the bar is made, so that it finds them
             // whenever it reads them.
             PlayerInfo& player = app.GameSession->getPlayerInfo();
             player.coin = 128400;
             player.cash = 2350;
             player.energy = 86;
             player.default_max_energy = 120;
             auto& money = scene.add(make<MoneyBar>());
             money.setPosition(540, 682);
             money.onAddCash([] {});
             money.onAddEnergy([] {});
         })},
        {"TaskDialog", over([](Scene& scene) {
             dialog::Configuration errand;
             errand.info.tx = getHeroIconPath("003", heroIconType::half);
             errand.info.name = "镇长老蒲";
             errand.info.type = dialog::Type::errand;
             errand.content = {
                 "昨晚有人把菜园里的萝卜全教坏了，现在它们扛着叉子要涨工钱。你去劝劝？"};
             scene.add(dialog::create()).creat_logUI(errand);
         })},
    };
}

static Armature& addFigure(Scene& scene, const std::string& model)
{
    // Loaded before the figure is made, since the figure is given only a name. Model "045" loads
    // hero/045/hero_045.ExportJson and then asks for hero_045. The scene keeps the figure, and the
    // reference returned is good only as long as it does.
    loop().armatures.load(fmt::format("hero/{0}/hero_{0}.ExportJson", model));
    auto& figure = scene.add(make<Armature>("hero_" + model));
    figure.setPosition(667, 200);
    figure.play("idle");
    return figure;
}

// The shared animations, each at its best moment.
std::vector<ScreenPath> effectPaths()
{
    // The level-up is handed a figure to work on, while the aura comes back as a node that the
    // entry adds to its figure itself. The others are given the scene, except for the clouds,
    // which get none.
    return {
        {"EffectLevelUp",
         over([](Scene& scene) { app.Effect->addHeroLevelUp(addFigure(scene, "045")); }), 0.7},
        {"EffectAura",
         over([](Scene& scene) { addFigure(scene, "312").add(app.Effect->getMoHuaAni(), -1); }),
         0.3},
        {"EffectClouds", over([](Scene&) { app.Effect->addBattleSceneEffect({}); }), 0.4},
        {"EffectCombo", over([](Scene& scene) { app.Effect->comboNumber(127, 128, scene, 1); })},
        {"EffectBossShow", over([](Scene& scene) {
             // Changes the main card in the session before the animation starts, and the change
             // outlasts this entry.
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
