#include "game/Ways.hpp"

#include "game/App.hpp"
#include "game/activity/UIFtueLB.hpp"
#include "game/bag/UIBag.hpp"
#include "game/bag/UIEquipIntensify.hpp"
#include "game/campaign/UIMoonPlace.hpp"
#include "game/campaign/UIStageSelect.hpp"
#include "game/city/FastGo.hpp"
#include "game/city/UIPlayerMessage.hpp"
#include "game/guide/Guides.hpp"
#include "game/heroes/UISkill.hpp"
#include "game/heroes/UISlaveMsg.hpp"
#include "game/heroes/UISlaveStar.hpp"
#include "game/heroes/UITroupe.hpp"
#include "game/lottery/UILottery.hpp"
#include "game/quest/UIPostReward.hpp"
#include "game/scenes/Opening.hpp"
#include "game/scenes/Screen.hpp"

static void tellTutorial()
{
    TOGUIDEBYTOUCH(2);
}

std::map<std::string_view, Way>& ways()
{
    static std::map<std::string_view, Way> all{
        // Heroes
        {"UITroupe", openTroupe},
        {"UISlaveMsg", openSlaveMsg},
        {"UISlaveStar", openSlaveStar},
        {"UISkill", openSkills},

        // Bag and equipment
        {"UIBag",
         [](Screen& opener, const Errand& errand) {
             openOver(opener, make<UIBag>(errand.target), {.shown = tellTutorial});
         }},
        {"UIEquipIntensify",
         [](Screen& opener, const Errand&) {
             openOver(opener, make<UIEquipIntensify>(), &UIEquipIntensify::request,
                      &UIEquipIntensify::enter, {.shown = tellTutorial});
         }},

        // Campaign
        {"UIStageSelect", openMap},
        {"UIMoonPlace", [](Screen& opener, const Errand&) { openMoonPlace(opener); }},

        // Arena, world boss, camp, tower

        // Goddesses and pets

        // Quests
        {"UIPostReward",
         [](Screen& opener, const Errand&) {
             openOver(opener, make<UIPostReward>(), &UIPostReward::sendQuestList,
                      &UIPostReward::sortQuest);
         }},

        // Shop

        // Lottery, activities, mail
        {"UILottery",
         [](Screen& opener, const Errand&) {
             openOver(opener, make<UILottery>(),
                      [](auto then) { app.PublicApi->Send_Quest_Lottery(then); },
                      &UILottery::_Enter, {.shown = tellTutorial});
         }},
        {"UIFtueLB",
         [](Screen& opener, const Errand& errand) {
             openOver(opener, make<UIFtueLB>(errand.target), {.shown = tellTutorial});
         }},

        // City
        {"FastGo", openFastGo},
        {"UIPlayerMessage",
         [](Screen& opener, const Errand&) { openOver(opener, make<UIPlayerMessage>()); }},
    };
    return all;
}

void openWay(Screen& opener, std::string_view screen, const Errand& errand)
{
    const auto way = ways().find(screen);
    if (way == ways().end())
        app.PublicApi->setErrorNoticeMessage("即将开放，敬请期待....");
    else
        way->second(opener, errand);
}
