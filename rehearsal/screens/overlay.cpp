/*
 * Shows the messages and boxes that lie on top of a scene. Each path hands over() a small function
 * that adds one of them to the scene it is given; the toasts are raised through PublicApi and need
 * no scene of their own. The texts are samples, some of them long or full of colour tags to try
 * the layout.
 */
#include "game/App.hpp"
#include "game/overlay/RewardMessageBox.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/scenes/LoadingStatus.hpp"
#include "game/scenes/networkconnections.hpp"
#include "rehearsal/screens/Features.hpp"
#include "rehearsal/screens/Showing.hpp"

#include <fmt/format.h>

std::vector<ScreenPath> overlayScreens()
{
    // The settling times belong to things that move: the reward box is left 1.9 seconds, while the
    // loading sign is caught after 0.1.
    return {
        {"Toast",
         over([](Scene&) { PublicApi::setErrorNoticeMessage("恭喜您获得紫色装备", "#WHEAT"); })},
        {"ToastLong", over([](Scene&) { PublicApi::setErrorNoticeMessage("4103", "#RED", true); })},
        {"RewardMessageBox", over([](Scene& scene) {
             scene.add(make<RewardMessageBox>())
                 .updateRewardMessage({"金币 x1500", "钻石 x20", "大瓶经验水 x3", "体力 x10"});
         }),
         1.9},
        {"LoadingStatus", over([](Scene& scene) { scene.add(make<LoadingStatus>()); }), 0.1},
        {"NoConnection", over([](Scene& scene) { scene.add(networkconnections::noConnection()); })},
        {"Maintenance", over([](Scene& scene) { scene.add(networkconnections::maintenance()); })},
        {"ServerNotice", over([](Scene& scene) {
             // The compiler joins neighbouring literals, so a tag may be split between two of
             // them: the first line's ending and the next one's beginning together read
             // "</><guildorange>".
             scene.add(networkconnections::serverNotice(
                 "<noticeyellow>亲爱的冒险者：</><newline/><white>服务器将于</"
                 "><guildorange>今晚22:00</>"
                 "<white>开始维护，预计一个小时。维护后所有玩家都会收到</><blue>200钻石</><white>，"
                 "请到邮箱查收。</>"));
         })},
        {"Information", over([](Scene& scene) {
             // Numbered rules in one string; the line breaks come from the newline tags, not from
             // the way the literals are laid out here.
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
             // Nine lines from one pattern, numbered 1 to 9, each closed by its own newline tag.
             // They make a text much longer than the one above for the same kind of box.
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
             // The empty braces stand for the argument before the kind of confirmation, which has
             // to be given to reach the last one.
             scene.add(networkconnections::itemTip("大瓶经验水", "使用后，英雄获得2000点经验。", {},
                                                   networkconnections::Confirm::collect));
         })},
        {"Cost", over([](Scene& scene) {
             // The action to be confirmed does nothing, so agreeing has no effect beyond the box.
             scene.add(networkconnections::cost([] {}, "是否花费钻石复活全部佣兵？", 25));
         })},
    };
}
