/*
 * Checks the client's own records of a player with no server behind them: protobuf messages are
 * put in by hand, and the outcome is read back from the session, its managers and the pushes that
 * were scheduled. Each test starts from the same loaded player, number 7. The managers look at a
 * common state, so several tests change a hero through one of them and read it through another.
 * For skill details and composed souls, a reply without result 1 stands for a refusal.
 */
#include "PlayerRecords.pb.h"
#include "Skill.pb.h"
#include "Star.pb.h"
#include "game/arena/arenaPlayer.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/player/FightPower.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerEquipManage.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/PlayerItemManager.hpp"
#include "game/player/PlayerSkillManage.hpp"
#include "game/player/PlayerStageManager.hpp"
#include "game/player/SkillManager.hpp"
#include "game/player/SlaveManager.hpp"
#include "game/player/StarManager.hpp"
#include "tests/Services.hpp"

#include <gmock/gmock.h>

using namespace engine;
using ::testing::ElementsAre;

namespace {

// The client's services on an iPhone without a server, and a player with the mage and two
// mercenaries.
class Player : public Services
{
protected:
    Player()
    {
        loop_.device = Device::iphone;
        player().setPlayerInfo(message(7));
    }

    static PlayerInfo& player() { return app.GameSession->getPlayerInfo(); }

    static void fill(pb::CardPB& card, int type, int star, int level)
    {
        card.set_id("card" + std::to_string(type));
        card.set_card_type(type);
        card.set_star(star);
        card.set_level(level);
    }

    // The id decides whether a second load is for the same role or for another one. Mercenary 1003
    // is added first, so it is the one at place 0 of the list.
    static pb::PlayerInfo message(int id)
    {
        pb::PlayerInfo player;
        player.set_player_id(id);
        player.set_nickname("小满");
        player.set_level(12);
        player.set_coin(1000);
        player.set_cash(60);
        player.set_energy(97);
        player.set_default_max_energy(100);
        player.set_recover_energy_next_time(120);
        pb::CardPB& main = *player.mutable_maincard()->mutable_cardinfo();
        fill(main, 1, 3, 12);
        for (int index = 1; index <= 7; index += 2) {
            auto& list = index < 5   ? *main.mutable_active_skills()
                         : index < 7 ? *main.mutable_auto_skills()
                                     : *main.mutable_passive_skills();
            pb::SkillPB& skill = *list.Add();
            // Active skills are numbered by their place, since the loop skips the even numbers:
            // its steps 1 and 3 become indexes 1 and 2. The automatic and the passive skill keep 5
            // and 7.
            skill.set_index(index < 5 ? list.size() : index);
            skill.set_level(1);
        }
        fill(*player.add_slavelist()->mutable_cardinfo(), 1003, 2, 5);
        fill(*player.add_slavelist()->mutable_cardinfo(), 1001, 4, 9);
        return player;
    }
};

} // namespace

TEST_F(Player, AnotherRoleInheritsNothing)
{
    player().addItem({40005, 15, 3, 1});
    app.GameSession->getStarManager().setCanUpStar(false);
    app.GameSession->getArenaPlayers().rank = 5;
    app.GameSession->setHellSaveList(
        player().makeHellFightCards({.pet_id = {}, .slave_type = {{1003, 1}}}));
    app.PveManager->updateChallengeTimes(2);
    app.GameSession->setEnterMainScentype(Consts::BackToMainScene::PVP);
    app.GameSession->setNextSectionId(10101);
    // Held by reference across both loads, so the test also demands that the section is reset in
    // place and not replaced by a new object.
    const PlayerSectionInfo& stage = *app.PlayerStageManager->getSectionByID(10101);
    app.PlayerStageManager->getSectionByID(10101)->star = 3;
    // Id 7 again, so what the message does not speak of, such as items and the stars of a section,
    // has to survive.
    player().setPlayerInfo(message(7));
    EXPECT_EQ(player().itemNum(40005), 3) << "the same role again";
    EXPECT_EQ(stage.star, 3);

    // Mercenary 1003 is left out as well, to show that the list of the new role replaces the old
    // one instead of being merged into it.
    pb::PlayerInfo other = message(8);
    other.mutable_slavelist()->DeleteSubrange(0, 1);
    player().setPlayerInfo(other);
    EXPECT_EQ(player().itemNum(40005), 0);
    EXPECT_EQ(stage.star, 0);
    EXPECT_FALSE(player().getSlaveCard(1003));
    EXPECT_TRUE(player().getSlaveCard(1001));
    EXPECT_TRUE(app.GameSession->getStarManager().getCanUpStar());
    EXPECT_EQ(app.GameSession->getArenaPlayers().rank, 0);
    EXPECT_TRUE(app.GameSession->getHellSlaveList().slaveCards.empty());
    EXPECT_FALSE(app.PveManager->getChallengeTimes());
    EXPECT_EQ(app.GameSession->getEnterMainScentype(), Consts::BackToMainScene::Back);
    EXPECT_FALSE(app.GameSession->getNextSectionId());
}

TEST_F(Player, GrowsUpToTheLastLevelAndKeepsTheRemainder)
{
    // The rows of a hero are keyed by stars and card type: three stars and type 1 make 3 * 10000 +
    // 1 = 30001.
    const int needed = app.GameSession->getCurrentLevelMaxExp(30001, 12);
    int told = 0;
    app.GameSession->levelRisen = [&told](int level) { told = level; };
    player().addMainCardEXP(needed + 5);
    EXPECT_EQ(player().getMainCard().level, 13);
    EXPECT_EQ(player().getMainCard().exp, 5);
    EXPECT_EQ(player().level, 13);
    EXPECT_EQ(app.SlaveManager->getMSG(1)->level, 13);
    EXPECT_EQ(told, 13);

    player().addMainCardLevel(100);
    EXPECT_EQ(player().getMainCard().level, Consts::MaxLevel);
    EXPECT_EQ(player().level, Consts::MaxLevel);
    told = 0;
    player().addMainCardLevel();
    EXPECT_EQ(told, 0) << "there is nothing above the last level";
}

TEST_F(Player, SpendsOnlyWhatIsThere)
{
    EXPECT_FALSE(player().delPlayerCash(61));
    EXPECT_TRUE(player().delPlayerCash(50));
    EXPECT_EQ(player().cash, 10);

    // Three points are missing: two whole ones, and what is left of the first.
    EXPECT_EQ(mox_.pushes.waiting.at("PowerRecovery"), 300 * 2 + 120);
    // 97 + 150 would be 247 and is cut to 200, twice the amount up to which energy comes back by
    // itself. Something was added, so the answer is true; at 200 nothing more fits and it is
    // false. Above 100 there is nothing to recover, so the push is withdrawn.
    EXPECT_TRUE(player().addPlayerEnergy(150));
    EXPECT_EQ(player().energy, 200);
    EXPECT_FALSE(mox_.pushes.waiting.contains("PowerRecovery"));
    EXPECT_FALSE(player().addPlayerEnergy(1));
}

TEST_F(Player, FullStacksAndTheLastOfAStack)
{
    PlayerItemManager& items = *app.PlayerItemManager;
    // 997 + 5 would be 1002, but a stack ends at 999.
    items.addItem(40005, 997);
    items.addItem(40005, 5);
    EXPECT_EQ(player().itemNum(40005), 999);
    // For more than there is, deleteItem refuses and leaves the stack alone, which is why all 999
    // can still go next. An emptied stack is gone altogether, so getItem finds nothing.
    EXPECT_FALSE(items.deleteItem(40005, 1000));
    EXPECT_TRUE(items.deleteItem(40005, 999));
    EXPECT_FALSE(player().getItem(40005));
    player().addItem({40005, 15, 2, 1});
    // Unlike deleteItem, decItem takes what there is when asked for more: 2 - 5 ends at 0.
    player().decItem(40005, 5);
    EXPECT_EQ(player().itemNum(40005), 0) << "never less than nothing";
    items.addItem(1, 5);
    EXPECT_EQ(player().getItemListNum(), 0) << "an unknown item changes nothing";

    // Books go by other rules: whoever asks for more than there are gets them all.
    player().addSkillBook({60001, 9, 2, 1});
    // Of two books one goes. Asking for three with one left gives false and yet takes the last
    // one, so the return value says whether there were enough, not whether anything was taken.
    EXPECT_TRUE(app.PlayerSkillManager->deleteItem(60001, 1));
    EXPECT_FALSE(app.PlayerSkillManager->deleteItem(60001, 3));
    EXPECT_EQ(app.PlayerSkillManager->hasItem(60001), 0);
}

TEST_F(Player, ACardIsWorthItsLevelAndWhatItWears)
{
    CardInfo card;
    card.star = 3;
    card.card_type = 1;
    card.level = 10;
    card.define.multi_hp = 100;
    card.define.base_hp = 1000;
    // 1000 to begin with, and 100 for each of the 10 levels.
    EXPECT_EQ(card.getAllAttibutesValues().end_hp, 2000);

    // Any piece for the body, with what its first level adds.
    const auto& equips = app.GameData->equips;
    const auto clothes = std::ranges::find_if(
        equips, [](const auto& row) { return row.second.type == Consts::EquipType::Clothes; });
    ASSERT_NE(clothes, equips.end());
    EquipInfo equip;
    equip.equip_id = clothes->second.equip_id;
    equip.sid = "x";
    equip.type = Consts::EquipType::Clothes;
    equip.level = 1;
    const double power = getfightPower(card);
    card.wearAnEquip(equip);
    EXPECT_GT(getfightPower(card), power);
    const double bonus = *equip.getDefineStrenthenByID()->attributes.find("base_hp");
    EXPECT_GT(bonus, 0);
    EXPECT_EQ(card.getAllAttibutesValues().end_hp, 2000 + bonus);
    EXPECT_EQ(card.getSlavesAttibutesValues().end_hp, 2000)
        << "screens add the equipment themselves";
    card.star = 6;
    EXPECT_EQ(card.getUpStarAttributeValues().endHp, 0);
}

TEST_F(Player, AHeroFollowsTheRowOfItsStars)
{
    const auto life = [](int role, int level) { return app.GameData->getRoleTotalHp(role, level); };
    // The first number is the stars: five stars and type 1 lead to row 50001, and 1001 with six
    // stars leads to row 61001.
    player().setMainCardInfo(5, 20, 0);
    player().setSlaveCardInfo(1001, 6, 30, 0);
    EXPECT_EQ(player().getMainCard().getAllAttibutesValues().end_hp, life(50001, 20));
    EXPECT_EQ(app.SlaveManager->getMSG(1)->hp, life(50001, 20));
    EXPECT_EQ(app.SlaveManager->getMSG(1001)->hp, life(61001, 30));

    // The server may make a single boss stronger than its kind.
    CardInfo boss = CardInfo::newByMonster(app.GameData->cards.get(61001));
    pb::CardAttributesPB own;
    own.set_base_hp(123456);
    boss.updateAttributes(own);
    // Applied a second time because that must not take the boss's own values for those of its
    // kind, or restoreAttributes could not return to the row.
    boss.updateAttributes(own);
    EXPECT_EQ(boss.getAllAttibutesValues().end_hp, 123456);
    boss.restoreAttributes();
    EXPECT_EQ(boss.getAllAttibutesValues().end_hp, life(61001, 0));
}

TEST_F(Player, OneSkillIsTheSameEverywhere)
{
    pb::SkillPB skill;
    skill.set_index(5);
    skill.set_level(4);
    skill.set_is_unlocked(1);
    // Index 5 is the first automatic skill, so it stands at place 0 of that list, in the player's
    // card as well as in the SlaveManager's.
    app.GameSession->getSkillManager().updateSkillInfo(1, skill);
    EXPECT_EQ(player().getMainCard().auto_skills[0]->level, 4);
    EXPECT_EQ(app.SlaveManager->getMSG(1)->skill.auto_skills[0].level, 4);
    // None of these is a skill of this hero, who has 1, 2, 5 and 7. The calls have to return
    // quietly; a negative index must not become a place in a list.
    for (const int nowhere : {0, 6, 9, -3}) {
        skill.set_index(nowhere);
        app.GameSession->getSkillManager().updateSkillInfo(1, skill);
    }
}

TEST_F(Player, WhatASkillTakesIsKnownOnceTheServerWasAsked)
{
    pb::CardSkillDetailResponse reply;
    pb::CardPB& card = *reply.mutable_maincard()->mutable_cardinfo();
    fill(card, 1, 3, 13);
    for (const int index : {5, 6}) { // the hero has no second skill of this kind
        pb::SkillPB& skill = *card.add_auto_skills();
        skill.set_index(index);
        skill.set_level(2);
        skill.set_is_unlocked(1);
        skill.set_unlock_coin(7);
        skill.set_upgrade_coin(300);
        skill.add_upgrade_list()->set_total(3);
    }
    SkillManager& skills = app.GameSession->getSkillManager();
    skills.setSkillDetail(reply);
    // The reply carries no result yet, so its prices are ignored: the skill is listed, but its
    // define stays empty.
    EXPECT_FALSE(skills.getSkillDetail(1)->auto_skills[0].define) << "the server said no";

    reply.mutable_response()->set_result(1);
    skills.setSkillDetail(reply);
    const auto& known = skills.getSkillDetail(1)->auto_skills;
    ASSERT_EQ(known.size(), 1u);
    ASSERT_TRUE(known[0].define);
    EXPECT_EQ(known[0].define->coin, 300);
    EXPECT_EQ(known[0].define->books.at(0).total, 3);
    // The same reply also brings the player's own card up to date: skill level 2 and hero level
    // 13.
    EXPECT_EQ(player().getMainCard().auto_skills[0]->level, 2);
    EXPECT_EQ(player().getMainCard().level, 13);

    player().setPlayerInfo(message(7));
    EXPECT_FALSE(skills.getSkillDetail(1)->auto_skills[0].define) << "prices may have changed";
}

TEST_F(Player, AMercenaryKnownOnlyByItsLevelTakesPartInNothing)
{
    // Sets stars 2 and level 3 for a hero that no message has described. Even after setSlave the
    // SlaveManager must not know it.
    player().setSlaveCardInfo(1007, 2, 3, 0);
    app.SlaveManager->setSlave();
    EXPECT_FALSE(app.SlaveManager->getMSG(1007));
    EXPECT_EQ(player().getSlaveListSort().size(), 2u);
    LineUp lineUp;
    // Pairs of card type and place. 1007 drops out, so three cards remain with the main hero, and
    // by place 1003 comes before 1001 although it is written after it.
    lineUp.slave_type = {{1001, 2}, {1003, 1}, {1007, 3}};
    app.GameSession->setPVEFightCards(lineUp);
    EXPECT_EQ(player().makeFightCards().size(), 3u);
    app.GameSession->getFormationData().saveArenaFormation(lineUp);
    std::vector<int> types;
    for (const FightCard& card : player().makeArenaFightCards().first)
        types.push_back(card.card_type);
    EXPECT_THAT(types, ElementsAre(1003, 1001, 1)) << "by their places, the main hero last";
}

TEST_F(Player, AHeroIsWonWithItsSouls)
{
    StarManager& stars = app.GameSession->getStarManager();
    const auto missing = player().getNilCardListSort();
    ASSERT_GT(missing.size(), 1u);
    const MissingHero hero = missing.back();
    // Two souls more than the hero costs, so that two are left at the end. They also move the hero
    // from the last place of the list to the first.
    stars.addDebriNum({1, {hero.soul_item, 10, hero.soul_total + 2, 1}});
    EXPECT_EQ(player().getNilCardListSort().front().id(), hero.id()) << "the nearest comes first";

    pb::SoulComposeRequest request;
    request.set_item_id(hero.soul_item);
    request.set_total(hero.soul_total);
    request.set_pay_type(pb::SoulComposeRequest::COIN);
    request.set_spend(300);
    pb::SoulComposeResponse reply;
    stars.setSoulCompose(request, reply);
    EXPECT_FALSE(stars.getSoulComposeSucceed());
    EXPECT_EQ(player().coin, 1000);

    reply.mutable_response()->set_result(1);
    fill(*reply.mutable_npc_card()->mutable_cardinfo(), hero.row->card_type, hero.row->star, 1);
    stars.setSoulCompose(request, reply);
    EXPECT_TRUE(player().getSlaveCard(hero.row->card_type));
    EXPECT_EQ(stars.getDebriList(hero.soul_item)->item.num, 2);
    EXPECT_EQ(player().coin, 700);
}

TEST_F(Player, AStarIsPaidForOnlyAsAgreed)
{
    StarManager& stars = app.GameSession->getStarManager();
    const std::vector<ItemInfo> souls{{100001, 10, 20, 1}};
    pb::CardStarUpgradeResponse reply;
    reply.set_card_type(1001);
    reply.set_spend_coin(500);
    reply.add_item()->set_num(20);
    // The reply spends 500 where 400 was agreed, so nothing is taken. With 500 agreed, the coins
    // go from 1000 to 500.
    EXPECT_FALSE(stars.judgementCardUpStar(StarManager::Coin, 1001, 400, souls, reply));
    EXPECT_EQ(player().coin, 1000);
    EXPECT_TRUE(stars.judgementCardUpStar(StarManager::Coin, 1001, 500, souls, reply));
    EXPECT_EQ(player().coin, 500);
    reply.add_item()->set_num(1);
    EXPECT_FALSE(stars.judgementCardUpStar(StarManager::Coin, 1001, 500, souls, reply))
        << "souls nobody sent";

    reply.set_old_star(4);
    reply.set_new_star(6);
    EXPECT_TRUE(stars.cardStarUpgrade(1001, reply));
    EXPECT_EQ(player().getSlaveCard(1001)->star, 5) << "one at a time";
}

TEST_F(Player, RedDotsStandForWhatCanBeTakenNow)
{
    struct Case
    {
        int type, value;
        std::vector<int> complete;
        bool login, gifts;
    };
    // In the rows for types 1 and 8, a 1 marks a gift still to be taken and a 0 one that gives no
    // dot. With {0, 1} for type 8 just the second gift is left, which level 12 does not reach; {1,
    // 1} leaves the first one too. Without any data of type 8 the first gift counts as open, so
    // the rows for type 1 expect gifts as well.
    const Case cases[]{
        {1, 3, {1}, true, true},  // level 12 has reached the first gift for levels
        {1, 3, {0}, false, true}, //
        {7, 400, {0, 1, 1, 1}, false, true},
        {8, 0, {0, 1}, false, false}, // the second gift is for level 20
        {8, 0, {1, 1}, false, true},
    };
    for (const Case& one : cases) {
        // Otherwise the activity of the case before would still have its say in the dots.
        player().getActivityData().clear();
        pb::ActivityPB activity;
        activity.set_type(one.type);
        activity.set_value(one.value);
        activity.mutable_complete()->Assign(one.complete.begin(), one.complete.end());
        player().updateActivityData(std::vector{activity});
        EXPECT_EQ(player().getCompleteActivity().dljl.any(), one.login) << one.type;
        EXPECT_EQ(player().getCompleteActivity().tjhf.any(), one.gifts)
            << one.type << " " << one.complete.size();
    }

    pb::ActivityPB gifts;
    gifts.set_type(8);
    gifts.add_complete(0);
    gifts.add_complete(1);
    player().updateActivityData(std::vector{gifts});
    EXPECT_FALSE(player().getCompleteActivity().tjhf.any());
    // 12 + 8 = 20: the dot has to be worked out again when the level rises, without a new message
    // about the activity.
    player().addMainCardLevel(8);
    EXPECT_TRUE(player().getCompleteActivity().tjhf.any()) << "the second gift's level is reached";

    pb::ActivityPB recharged;
    recharged.set_type(13);
    for (const int threshold : {6, 30, 98, 198}) recharged.add_times()->set_value(threshold);
    player().updateActivityData(std::vector{recharged});
    player().setActivityValue(13, 98);
    // A payment counts for the threshold it equals, not for those it exceeds: 98 counts at place 2
    // alone, and 5 equals none of them.
    player().setActivityValue(13, 5);
    const auto& times = player().getActivityData().at(13).times;
    EXPECT_EQ(times[2].allTimes, 1);
    EXPECT_EQ(times[0].allTimes + times[1].allTimes + times[3].allTimes, 0);
}

TEST_F(Player, APetsMoodHasItsLimitsWhereverThePetIs)
{
    pb::PetPB message;
    message.set_pet_id(app.GameData->pets.begin()->second.pet_id);
    message.set_star(1);
    message.set_mood(150);
    player().addPet(message);
    PetInfo& pets = app.GameSession->getPetInfo();
    // The key 20000 + pet_id and the bare pet_id that addPetMood takes below have to lead to the
    // same pet.
    PlayerPetInfo* const pet = pets.getPet(20000 + message.pet_id());
    ASSERT_TRUE(pet) << "asked with the key of its row";
    app.GameSession->setPVEFightPet(pet);
    // 150 + 80 would be 230 and is cut to 200.
    pets.addPetMood(message.pet_id(), 80);
    EXPECT_EQ(app.GameSession->getMainPet()->mood, 200) << "fed while it fights";
    pet->setMood(1);
    app.GameSession->getMainPet()->useMood();
    // The mood was used through the fighting pet and is read from the pet in the list, so the two
    // must not drift apart.
    EXPECT_EQ(pet->mood, 0);
    EXPECT_TRUE(mox_.pushes.waiting.contains("PetRecovery"));

    message.set_mood(99);
    message.set_recover_mood_next_time(45);
    player().addPet(message);
    EXPECT_EQ(mox_.pushes.waiting.at("PetRecovery"), 45);
    pass(30);
    pet->setMood(99);
    // 45 - 30 = 15, with a tolerance of 1 for the clock. Setting the same mood again must not
    // start the wait anew.
    EXPECT_NEAR(mox_.pushes.waiting.at("PetRecovery"), 15, 1) << "the time that passed counts";
}
