/*
 * Drives the game's requests against a server whose replies are prepared in the test itself. A
 * test stores a reply under the path of an entry, calls a PublicApi function, lets time run with
 * pass(), and then checks the player, the managers and what the callbacks heard. The reply has to
 * be stored before the call, and it stays in force until another one replaces it. Game state is
 * reached through the global app, so what a test sees is what the requests have changed there.
 */
#include "QuestRecords.pb.h"
#include "tests/Services.hpp"
#include "engine/Label.hpp"
#include "engine/Scene.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/account/Rewards.hpp"
#include "game/arena/ArenaRequests.hpp"
#include "game/bulletin/BulletinManager.hpp"
#include "game/common/PublicApi.hpp"
#include "game/goddess/GoddessRequests.hpp"
#include "game/heroes/HeroRequests.hpp"
#include "game/lottery/LotteryRequests.hpp"
#include "game/player/Bags.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/SkillManager.hpp"
#include "game/player/StarManager.hpp"
#include "game/worldboss/WorldBossRequests.hpp"
#include "rules/Api.hpp"

#include <gmock/gmock.h>

using namespace engine;
using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::Pair;
using Reward = pb::DefineRewardItem;

namespace {

// Requests to a server that gives the answers which a test has prepared.
class Requests : public Services
{
protected:
    Requests()
    {
        // The reply is looked up when a request arrives, not when the test starts, so a test may
        // change it between two calls. The body of the request is ignored, and a path without a
        // prepared reply gets an empty body.
        server_ = [this](const std::string& path, const std::string&) {
            return Reply{.body = answers_[path]};
        };
    }

    // Response is deduced from both the entry and the reply, so a reply of the wrong type for its
    // path doesn't compile. The reply is taken by value: setting the result leaves the caller's
    // message as it was, ready to be sent again. With yes == false the payload still goes along,
    // which lets a test show that a refused payload is ignored.
    template <class Request, class Response>
    void answer(const api::Entry<Request, Response>& entry, Response reply, bool yes = true)
    {
        reply.mutable_response()->set_result(yes);
        answers_[std::string(entry.path)] = reply.SerializeAsString();
    }

    static PlayerInfo& player() { return app.GameSession->getPlayerInfo(); }

    std::map<std::string, std::string> answers_;
};

// Keeps the order of the map, so that ElementsAre checks the order of the runes as well as which
// they are.
std::vector<std::string> sids(const RuneMap& runes)
{
    std::vector<std::string> all;
    for (const auto& [sid, rune] : runes) all.push_back(sid);
    return all;
}

} // namespace

TEST_F(Requests, WhoWaitsForLineUpsIsForgottenWithItsScreen)
{
    pb::SlaveFormationResponse reply;
    reply.set_defense_power(700);
    answer(api::TroupList, reply);
    const FormationData& formations = app.GameSession->getFormationData();
    const auto save = [] {
        PublicApi::sendTroupList(Consts::GETORSAVETRP::SAVE, Consts::TROPTYPE::PVP,
                                 {.pet_id = {}, .slave_type = {{1003, 1}}}, {});
    };

    auto screen = make<Node>();
    // Notes the power as it stands when the callback runs. An entry of 700 therefore shows that
    // the reply had been taken in before anybody was told.
    std::vector<int> heard;
    PublicApi::setCallBack({screen.get(), [&] { heard.push_back(formations.getDefensePower()); }});
    save();
    pass(0.5);
    // A no changes nothing, and is heard of as well.
    reply.set_defense_power(900);
    // The refused reply carries 900. A second 700 in the list means that the callback ran and that
    // the 900 was not taken.
    answer(api::TroupList, reply, false);
    save();
    pass(0.5);
    EXPECT_THAT(heard, ElementsAre(700, 700));

    // The callback was registered with this node as its owner. It is registered once for several
    // saves, so without the tie to the node the third save would add a third entry.
    screen.reset();
    save();
    pass(0.5);
    EXPECT_THAT(heard, ElementsAre(700, 700));
}

// A screen takes no second press while its first is under way.
TEST_F(Requests, AScreenThatHasGoneKeepsNobodyWaiting)
{
    SkillManager& skills = app.GameSession->getSkillManager();
    StarManager& stars = app.GameSession->getStarManager();
    pb::SkillUnlockResponse unlocked;
    unlocked.set_spend_coin(100);
    answer(api::SkillUnlock, unlocked);
    answer(api::CardStarUpgrade, pb::CardStarUpgradeResponse());
    auto screen = make<Node>();
    const auto press = [&](int price) {
        // A screen lowers these flags when it is pressed. The test does it by hand, to see in
        // which cases the requests raise them again.
        skills.setCanSkillUnlock(false);
        stars.setCanUpStar(false);
        // The callback does nothing on purpose: a flag that is raised afterwards was raised by the
        // request code and not by the screen.
        const Then<bool> then{screen.get(), [](bool) {}};
        PublicApi::SkillStep step;
        step.payType = "coin";
        step.cost = price;
        PublicApi::Send_Skill_Unlock(step, then);
        PublicApi::Send_CardStar_Upgrade({}, then);
    };
    // 100 is the price that the reply names, so the unlocking succeeds. The screen is still there,
    // and raising the flags is left to it.
    press(100);
    pass(0.5);
    EXPECT_FALSE(skills.getCanSkillUnlock()) << "it goes on by itself";
    EXPECT_FALSE(stars.getCanUpStar());
    // 90 is not the 100 of the reply. The screen isn't told, so the flag has to be raised for it,
    // or it would take no further press.
    press(90);
    pass(0.5);
    EXPECT_TRUE(skills.getCanSkillUnlock()) << "it hears nothing of a wrong price";

    // No time passes between the press and the end of the screen, so the screen is gone before
    // pass() lets the replies be dealt with.
    press(100);
    screen.reset();
    pass(0.5);
    EXPECT_TRUE(skills.getCanSkillUnlock());
    EXPECT_TRUE(stars.getCanUpStar());
}

// The same gap in a reply means two things: line-ups that are missing are kept, while a missing
// bag replaces the old one with nothing.
TEST_F(Requests, LineUpsStayAndTheBagIsEmptyWhenAReplyLacksThem)
{
    pb::PlayerInfoExtResponse all;
    all.mutable_player_info()->set_level(12);
    all.mutable_player_bag()->mutable_item()->add_lists()->set_item_id(40005);
    all.mutable_player_formation()->mutable_normal()->set_pet_id(9001);
    // Calling the mutable accessor is enough to mark the chapter as present, though nothing is set
    // in it.
    all.mutable_player_chapter();
    answer(api::PlayerInfoExt, all);
    PublicApi::Send_Player_Info_Ext({});
    pass(0.5);
    EXPECT_EQ(player().getItemListNum(), 1);

    // A new message, not the old one changed, so that bag, formation and chapter are truly absent
    // and not merely empty.
    pb::PlayerInfoExtResponse some;
    some.mutable_player_info()->set_level(13);
    answer(api::PlayerInfoExt, some);
    PublicApi::Send_Player_Info_Ext({});
    pass(0.5);
    EXPECT_EQ(app.GameSession->getFormationData().getNormalPetID(), 9001);
    EXPECT_EQ(player().getItemListNum(), 0) << "a bag that is not named is an empty bag";
}

TEST_F(Requests, RunesAreEitherInTheBagOrWorn)
{
    pb::GoddessListResponse goddesses;
    goddesses.add_goddessinfo()->set_type(2);
    for (const char* const sid : {"a", "b", "c"}) {
        pb::RuneInfo& rune = *goddesses.add_runeinfo();
        rune.set_rune_id(101);
        rune.set_sid(sid);
        rune.set_star(3);
        // The rune has been added already, so the size counts it: a gets level 1, b level 2 and c
        // level 3. Id and star are equal, which leaves the level to decide which rune is better.
        rune.set_level(goddesses.runeinfo_size());
    }
    answer(api::GoddessList, goddesses);
    PublicApi::getGoddessList({});
    pass(0.5);
    // Both look the runes up anew at each call, so they can be compared before and after a
    // request.
    const auto worn = [] { return sids(player().getGoddess(2)->getRuneList()); };
    const auto free = [] { return sids(player().getRuneList()); };

    answer(api::RuneWear, pb::CommonResponse());
    // The first list is put on, the second taken off. A sid that no rune has is passed over and
    // doesn't spoil the rest.
    PublicApi::wearRune(2, {"a", "c", "nobody has it"}, {}, {});
    pass(0.5);
    EXPECT_THAT(worn(), ElementsAre("a", "c"));
    // The keys have an order of their own: c with level 3 stands before a with level 1, while the
    // list of runes gives a before c.
    EXPECT_THAT(player().getGoddess(2)->getRuneKeys(), ElementsAre("c", "a")) << "the best first";
    EXPECT_THAT(free(), ElementsAre("b"));

    // The reply names the whole set to be worn, not an addition to it: with b alone, a and c come
    // off.
    pb::RuneAutoWearResponse chosen;
    chosen.add_rune_sid_on("b");
    answer(api::RuneAutoWear, chosen);
    PublicApi::autoWearRune(2, {});
    pass(0.5);
    EXPECT_THAT(worn(), ElementsAre("b"));

    answer(api::RuneWear, pb::CommonResponse(), false);
    PublicApi::wearRune(2, {}, {"b"}, {});
    pass(0.5);
    EXPECT_THAT(worn(), ElementsAre("b"));

    // A yes with no sids is a valid choice of nothing, so b comes off too and the three runes are
    // free again.
    answer(api::RuneAutoWear, pb::RuneAutoWearResponse());
    PublicApi::autoWearRune(2, {});
    pass(0.5);
    EXPECT_THAT(worn(), IsEmpty());
    EXPECT_THAT(free(), ElementsAre("a", "b", "c"));
}

// The first souls arrive while the list is not loaded yet. The list that is then fetched counts
// them already, so the result is 8 and not 8 + 5 = 13.
TEST_F(Requests, SoulsThatComeBeforeTheirListAreCountedOnce)
{
    constexpr int soul = 100001;
    pb::CardStarListResponse reply;
    reply.add_item()->mutable_item()->set_item_id(soul);
    reply.mutable_item(0)->mutable_item()->set_num(8); // with what was just given
    answer(api::CardStarList, reply);
    const StarManager& stars = app.GameSession->getStarManager();
    const auto give = [this](int count) {
        PublicApi::addRewardData(Consts::RewardType::PROP, soul, count);
        pass(0.5);
    };
    give(5);
    ASSERT_TRUE(stars.getDebriList(soul));
    EXPECT_EQ(stars.getDebriList(soul)->item.num, 8);
    // Now the list is there and the count goes on from it: 8 + 2 = 10. Taking the prepared reply
    // again would give 8.
    give(2);
    EXPECT_EQ(stars.getDebriList(soul)->item.num, 10);
}

// Coins are taken when the server agrees and names the price that the step was sent with: 1000 -
// 300 = 700. A yes with 200 counts as a failure, just as a no does.
TEST_F(Requests, ASkillIsPaidForWhenTheServerNamesTheSamePrice)
{
    const struct
    {
        const char* what;
        bool yes;
        int named;
        int coins;
        bool done;
    } cases[] = {{"agreed", true, 300, 700, true},
                 {"another price", true, 200, 1000, false},
                 {"refused", false, 300, 1000, false}};
    const PublicApi::SkillStep step{
        .payType = "coin", .card_id = {}, .skill_id = "skill_zs_2", .cost = 300};
    for (const auto& one : cases) {
        player().coin = 1000;
        pb::SkillUpgradeResponse reply;
        reply.set_spend_coin(one.named);
        answer(api::SkillUpgrade, reply, one.yes);
        std::vector<bool> heard;
        PublicApi::Send_Skill_Upgrade(step, 4,
                                      {engine::forever, [&](bool done) { heard.push_back(done); }});
        pass(0.5);
        EXPECT_EQ(player().coin, one.coins) << one.what;
        // One entry in the list: the callback is called once in failure too, with false.
        EXPECT_THAT(heard, ElementsAre(one.done)) << one.what;
        EXPECT_EQ(app.BulletinManager->getFirstGongGao().has_value(), one.done) << one.what;
    }
}

TEST_F(Requests, WhatAnItemGivesReachesItsPlaceAndIsShownOnce)
{
    loop_.scenes.replace(make<Scene>("Bag"));
    constexpr int gift = 70002, book = 80101, stone = 50001, kite = 160001, sword = 1101;
    player().coin = 0;
    // Five below the 200 expected at the end: of the 10 given, 5 fit.
    player().energy = 195;
    PublicApi::addRewardData(Reward::PROP, gift, 3);
    // 995 + 10 would be 1005, but the pile ends at 999.
    PublicApi::addRewardData(Reward::PROP, book, 995);
    // A piece of equipment is known by its sid. This one has none and must not be added, which the
    // final count of 1 confirms.
    PublicApi::addRewardData(Reward::EQPT, sword, 1); // which one?

    pb::BagItemUseResponse reply;
    const auto give = [&reply](Reward::Type kind, int id, int count, const char* sid = "") {
        pb::DefineRewardItem& reward = *reply.add_reward_list();
        reward.set_type(kind);
        reward.set_id(std::to_string(id));
        reward.set_num(count);
        reward.set_sid(sid);
    };
    give(Reward::COIN, 0, 100);
    give(Reward::ENERGY, 0, 10);
    give(Reward::COIN, 0, 50);
    give(Reward::PROP, book, 10);
    give(Reward::PROP, stone, 2);
    give(Reward::PROP, kite, 1); // goddesses' materials come with their own list
    give(Reward::EQPT, sword, 1, "e1");
    give(Reward::EQPT, sword, 1); // a piece that the server doesn't know
    // The same rewards come with a no first. Neither they nor the use of the two gifts may count,
    // so 3 gifts are left.
    answer(api::UseItemRequest, reply, false);
    PublicApi::fastUse(gift, 2, {}, {});
    pass(0.5);
    EXPECT_EQ(player().itemNum(gift), 3);
    answer(api::UseItemRequest, reply);
    PublicApi::fastUse(gift, 2, {}, {});
    pass(0.5);

    EXPECT_EQ(player().itemNum(gift), 1);
    EXPECT_EQ(player().coin, 150);
    EXPECT_EQ(player().energy, 200);
    EXPECT_EQ(player().getSkillBookItem(book)->num, 999);
    EXPECT_EQ(player().itemNum(stone), 2);
    EXPECT_EQ(player().itemNum(kite), 0);
    EXPECT_EQ(player().getEquipListNum(), 1);

    // The labels lie two levels below the box. The two gifts of coins make one line, 100 + 50, and
    // the energy is shown as given, 10, though less of it was taken.
    std::vector<std::string> lines;
    const Node& box = *loop_.scenes.current()->childByTag(100004);
    for (const auto& part : box.children())
        for (const auto& line : part->children())
            if (const auto* const label = dynamic_cast<const Label*>(line.get()))
                lines.push_back(label->text());
    EXPECT_THAT(lines, ::testing::IsSupersetOf({"金币 x150", "体力 x10"}));
}

TEST_F(Requests, TheTutorialNeverGoesBack)
{
    std::vector<bool> heard;
    const Then<bool> then{engine::forever, [&](bool told) { heard.push_back(told); }};
    player().tutorialStep = 5;
    PublicApi::Send_Player_Tutorial(5, then);
    // Checked before any pass(): for a step already reached the callback runs within the call, and
    // no request goes out.
    EXPECT_THAT(heard, ElementsAre(true));
    EXPECT_THAT(asked_, IsEmpty());

    // The player has done it, whatever becomes of the request.
    answer(api::PlayerTutorial, pb::PlayerTutorialResponse(), false);
    PublicApi::Send_Player_Tutorial(6, then);
    pass(0.5);
    EXPECT_EQ(player().tutorialStep, 6);
    EXPECT_THAT(heard, ElementsAre(true, false));
}

TEST_F(Requests, ThePhoneCallsForTheNextFreeDraw)
{
    loop_.device = Device::ipad;
    pb::LotteryListResponse draws;
    // A draw that is free now needs no call, so the one push waiting is for the other draw, with
    // that draw's seconds. The second list must also remove the push of the first, as ElementsAre
    // allows a single entry.
    const auto told = [&](int freeCoin, int freeTicket) {
        draws.set_is_free_coin(freeCoin);
        draws.set_is_free_ticket(freeTicket);
        draws.set_coin_free_time_seconds(60);
        draws.set_ticket_free_time_seconds(3600);
        answer(api::LotListQuest, draws);
        PublicApi::Send_Quest_Lottery({});
        pass(0.5);
        return mox_.pushes.waiting;
    };
    EXPECT_THAT(told(1, 0), ElementsAre(Pair("CashFreeLottery", 3600)));
    EXPECT_THAT(told(0, 1), ElementsAre(Pair("CoinFreeLottery", 60)));
}

TEST_F(Requests, EverybodyHearsOfALongRowOfWins)
{
    const struct
    {
        const char* what;
        bool won;
        bool yes;
        int wins;
        bool announced;
    } cases[] = {{"long enough", true, true, 5, true},
                 {"not yet", true, true, 4, false},
                 {"lost", false, true, 5, false},
                 {"refused", true, false, 5, false}};
    player().player_id = 7;
    for (const auto& one : cases) {
        pb::ArenaEndFightResponse reply;
        // The opponent comes first and has 10 wins. Taking the first entry instead of the one with
        // the player's own id would announce the case with 4 wins.
        reply.add_player()->set_player_id(8);
        reply.mutable_player(0)->set_win_times(10);
        reply.add_player()->set_player_id(7);
        reply.mutable_player(1)->set_win_times(one.wins);
        answer(api::ArenaEndFight, reply, one.yes);
        int heard = 0;
        PublicApi::sendArenaEndFight(app.Proto->buildRequest(api::ArenaEndFight), one.won,
                                     {forever, [&](const auto&) { ++heard; }});
        pass(0.5);
        EXPECT_EQ(heard, 1) << one.what;
        EXPECT_EQ(app.BulletinManager->getFirstGongGao().has_value(), one.announced) << one.what;
        // Reading a notice takes it out of the queue, so a second read shows that there was just
        // one, and the next case starts with none.
        EXPECT_FALSE(app.BulletinManager->getFirstGongGao()) << one.what;
    }
}

TEST_F(Requests, TheBravestComeFirstWhateverTheirRank)
{
    pb::ExploitRankListResponse reply;
    for (const int exploit : {7, 150, 50}) {
        reply.add_player_list()->set_exploit(exploit);
        // Ranks 1, 2 and 3 go to 7, 150 and 50, so sorting by rank would give another order than
        // the expected 150, 50, 7.
        reply.mutable_player_list()->rbegin()->set_rank(reply.player_list_size());
    }
    std::vector<int> exploits;
    const auto hear = [&exploits](const pb::ExploitRankListResponse& ranking) {
        // -1 stands for a refused reply. The refusal carries the same players, and none of them
        // may be listed.
        if (!agreed(ranking)) return exploits.push_back(-1);
        for (const pb::PlayerExploitPB& one : ranking.player_list())
            exploits.push_back(one.exploit());
    };
    for (const bool yes : {true, false}) {
        answer(api::WorldBossRankList, reply, yes);
        PublicApi::getWorldBossRank(1, {forever, hear});
        pass(0.5);
    }
    EXPECT_THAT(exploits, ElementsAre(150, 50, 7, -1));
}
