/*
 * Connects each door to the code that opens the screen behind it. openWay looks the door up in the
 * table of ways() and calls what it finds with the opener and the errand. Some entries name a
 * function that takes both; the others are lambdas that build the screen and pass it to openOver,
 * often with a request for its data and the member that takes the answer. Where an errand matters
 * to a lambda, it hands on just the page or the target.
 */
#include "game/Ways.hpp"

#include "Mail.pb.h"
#include "game/App.hpp"
#include "game/activity/CDkey.hpp"
#include "game/activity/UIFtue.hpp"
#include "game/activity/UIFtueLB.hpp"
#include "game/activity/UIFtuePool.hpp"
#include "game/arena/UIArenaSelection.hpp"
#include "game/bag/UIBag.hpp"
#include "game/bag/UIEquipIntensify.hpp"
#include "game/camp/HeavenGateMain.hpp"
#include "game/campaign/UIMoonPlace.hpp"
#include "game/campaign/UIStageSelect.hpp"
#include "game/city/FastGo.hpp"
#include "game/city/UIPlayerMessage.hpp"
#include "game/goddess/GoddessRequests.hpp"
#include "game/goddess/UIGoddess.hpp"
#include "game/goddess/UIGoddessPalace.hpp"
#include "game/goddess/UIGoddessRunes.hpp"
#include "game/guide/Guides.hpp"
#include "game/heroes/UISkill.hpp"
#include "game/heroes/UISlaveMsg.hpp"
#include "game/heroes/UISlaveStar.hpp"
#include "game/heroes/UITroupe.hpp"
#include "game/lottery/LotteryRequests.hpp"
#include "game/lottery/UILottery.hpp"
#include "game/mail/MailRequests.hpp"
#include "game/mail/UIMail.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pet/UIPet.hpp"
#include "game/pet/UIPetDetaile.hpp"
#include "game/quest/UIPostReward.hpp"
#include "game/scenes/Opening.hpp"
#include "game/scenes/Screen.hpp"
#include "game/shop/UIShopMenu.hpp"
#include "game/shop/UIShopRachargeDiamond.hpp"
#include "game/shop/UIVip.hpp"
#include "game/tower/HeavenRushTowerMain.hpp"
#include "game/worldboss/WorldBoss.hpp"

// Given to openOver as the shown callback by the bag, the equipment, the lottery and the gift
// pack, so that a running guide learns that its screen has been reached. A new screen that a guide
// leads to needs it too.
static void tellTutorial()
{
    TOGUIDEBYTOUCH(GuidePhase::arrived);
}

// The table is made on the first call, so it doesn't depend on the order in which other statics
// are set up. It is returned by reference: a change made through it holds for every later openWay.
std::map<Door, Way>& ways()
{
    static std::map<Door, Way> all{
        // Heroes
        {doors::lineUp, openTroupe},
        {doors::hero, openSlaveMsg},
        {doors::stars, openSlaveStar},
        {doors::skills, openSkills},

        // Bag and equipment
        {doors::bag,
         [](Screen& opener, const Errand& errand) {
             openOver(opener, make<UIBag>(errand.target), {.shown = tellTutorial});
         }},
        {doors::equipment,
         [](Screen& opener, const Errand&) {
             // Both the request and the step after it are members of the screen itself here,
             // unlike the entries that ask PublicApi directly.
             openOver(opener, make<UIEquipIntensify>(), &UIEquipIntensify::request,
                      &UIEquipIntensify::enter, {.shown = tellTutorial});
         }},

        // Campaign
        {doors::map, openMap},
        {doors::endlessNight, [](Screen& opener, const Errand&) { openMoonPlace(opener); }},

        // Arena, world boss, camp, tower
        {doors::tower, [](Screen& opener, const Errand&) { openRushTower(opener); }},
        {doors::camp, openCamp},
        {doors::arena, openArena},
        {doors::worldBoss, [](Screen& opener, const Errand&) { openWorldBoss(opener); }},

        // Goddesses and pets
        {doors::goddesses,
         [](Screen& opener, const Errand&) {
             // The goddess list and the palace make the same request, but each passes its own
             // member to show the result. A change to getGoddessList concerns both.
             openOver(opener, make<UIGoddess>(), PublicApi::getGoddessList,
                      &UIGoddess::updateViewData);
         }},
        {doors::palace,
         [](Screen& opener, const Errand&) {
             openOver(opener, make<UIGoddessPalace>(), PublicApi::getGoddessList,
                      &UIGoddessPalace::updateGoddesses);
         }},
        {doors::runes,
         [](Screen& opener, const Errand&) {
             openOver(opener, make<UIGoddessRunes>(), PublicApi::getRuneList,
                      &UIGoddessRunes::updateRunes);
         }},
        {doors::pets, [](Screen& opener, const Errand&) { openPets(opener); }},
        {doors::pet,
         [](Screen& opener, const Errand& errand) { openPetPages(opener, errand.target); }},

        // Quests
        {doors::bounties,
         [](Screen& opener, const Errand&) {
             openOver(opener, make<UIPostReward>(), &UIPostReward::sendQuestList,
                      &UIPostReward::sortQuest);
         }},

        // Shop
        {doors::shop, openShop},
        {doors::recharge, openRechargeDiamond},
        {doors::vip, openVip},

        // Lottery, activities, mail
        {doors::lottery,
         [](Screen& opener, const Errand&) {
             // The lambda passes on nothing but the continuation, so any further parameters of the
             // request keep their defaults. The mail below does the same.
             openOver(opener, make<UILottery>(),
                      [](auto then) { PublicApi::Send_Quest_Lottery(then); }, &UILottery::_Enter,
                      {.shown = tellTutorial});
         }},
        {doors::giftPack,
         [](Screen& opener, const Errand& errand) {
             openOver(opener, UIFtueLB::ofPack(errand.target), {.shown = tellTutorial});
         }},
        {doors::activities,
         [](Screen& opener, const Errand& errand) { openOver(opener, make<UIFtue>(errand.page)); }},
        {doors::rewardPool,
         [](Screen& opener, const Errand&) {
             // The reward pool and the gift code leave the opener visible, where the other entries
             // here keep openOver's default.
             openOver(opener, make<UIFtuePool>(), {.hidesOpener = false});
         }},
        {doors::giftCode,
         [](Screen& opener, const Errand&) {
             openOver(opener, make<CDkey>(), {.hidesOpener = false});
         }},
        {doors::mail,
         [](Screen& opener, const Errand&) {
             openOver(
                 opener, make<UIMail>(), [](auto then) { PublicApi::getMailInfo(then); },
                 &UIMail::updateMail);
         }},

        // City
        {doors::navigator, openFastGo},
        {doors::profile,
         [](Screen& opener, const Errand&) { openOver(opener, make<UIPlayerMessage>()); }},
    };
    return all;
}

void openWay(Screen& opener, Door door, const Errand& errand)
{
    const auto way = ways().find(door);
    // A door without an entry opens nothing and shows a notice instead, so doors can be used
    // before their screens exist. An entry that is there must hold a real function, since calling
    // an empty std::function throws.
    if (way == ways().end())
        PublicApi::setErrorNoticeMessage("即将开放，敬请期待....");
    else
        way->second(opener, errand);
}
