/*
 * Sends the game's own requests to a server that is no more than a table of prepared answers, and
 * checks what the replies do to the player's records. A test fills in answer(), sends a request,
 * lets half a second pass and reads PlayerInfo, the line-ups, the bags or the waiting pushes. The
 * answer must be prepared before time passes. It stays in force for its path until another one
 * replaces it, so repeated requests get the same reply.
 */
#include "Services.hpp"
#include "game/player/Bags.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/StarManager.hpp"
#include "rules/Api.hpp"

#include <gmock/gmock.h>

using namespace engine;
using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::Pair;

namespace {

// Requests to a server that gives the answers which a test has prepared.
class Requests : public Services
{
protected:
    Requests()
    {
        // The path alone chooses the answer, and what was sent with the request is ignored. A path
        // for which nothing was prepared gets an empty body.
        server_ = [this](const std::string& path, const std::string&) {
            return Reply{.body = answers_[path]};
        };
    }

    // Takes the reply by value, since the result is written into it: the test can go on changing
    // its own message and prepare it again. With yes = false the reply keeps its contents but
    // counts as a refusal.
    template <class Request, class Response>
    void answer(const api::Entry<Request, Response>& entry, Response reply, bool yes = true)
    {
        reply.mutable_response()->set_result(yes);
        answers_[std::string(entry.path)] = reply.SerializeAsString();
    }

    static PlayerInfo& player() { return app.GameSession->getPlayerInfo(); }

    std::map<std::string, std::string> answers_;
};

// The names come in the order of the map, on which the comparisons below rely.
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
        app.PublicApi->sendTroupList(Consts::GETORSAVETRP::SAVE, Consts::TROPTYPE::PVP,
                                     {.pet_id = {}, .slave_type = {{1003, 1}}}, {});
    };

    auto screen = make<Node>();
    std::vector<int> heard;
    // The listener is tied to the node. It notes the defense power at the moment of the call,
    // which shows both how often it was called and what was known by then.
    app.PublicApi->setCallBack(
        {screen.get(), [&] { heard.push_back(formations.getDefensePower()); }});
    save();
    pass(0.5);
    // A no changes nothing, and is heard of as well.
    reply.set_defense_power(900);
    answer(api::TroupList, reply, false);
    save();
    pass(0.5);
    // The refused reply said 900, but the second entry is 700 again: the listener was called and
    // the old value kept.
    EXPECT_THAT(heard, ElementsAre(700, 700));

    // With its node gone the listener must be silent, so the list still has two entries after a
    // third answer.
    screen.reset();
    save();
    pass(0.5);
    EXPECT_THAT(heard, ElementsAre(700, 700));
}

TEST_F(Requests, LineUpsStayAndTheBagIsEmptyWhenAReplyLacksThem)
{
    pb::PlayerInfoExtResponse all;
    all.mutable_player_info()->set_level(12);
    all.mutable_player_bag()->mutable_item()->add_lists()->set_item_id(40005);
    all.mutable_player_formation()->mutable_normal()->set_pet_id(9001);
    // Asking for the mutable part is enough to make it present in the message, though nothing is
    // in it.
    all.mutable_player_chapter();
    answer(api::PlayerInfoExt, all);
    app.PublicApi->Send_Player_Info_Ext({});
    pass(0.5);
    EXPECT_EQ(player().getItemListNum(), 1);
    EXPECT_EQ(app.GameSession->getLastHeroLevel(), 12);

    // Neither this reply nor the empty one after it names a line-up or a bag. A missing line-up
    // leaves the old one in place, whereas a missing bag takes the item away.
    pb::PlayerInfoExtResponse some;
    some.mutable_player_info()->set_level(13);
    answer(api::PlayerInfoExt, some);
    app.PublicApi->Send_Player_Info_Ext({});
    answer(api::PlayerInfo, pb::PlayerInfoResponse());
    app.PublicApi->Send_Player_Info_Player({});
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
        // The size already counts the rune just added, so a, b and c get the levels 1, 2 and 3.
        // That makes c the best of them.
        rune.set_level(goddesses.runeinfo_size());
    }
    answer(api::GoddessList, goddesses);
    app.PublicApi->getGoddessList({});
    pass(0.5);
    const auto worn = [] { return sids(player().getGoddess(2)->getRuneList()); };
    const auto free = [] { return sids(player().getRuneList()); };

    answer(api::RuneWear, pb::CommonResponse());
    // The reply names no runes, so the device moves those it asked for by itself. A name that it
    // doesn't know is passed over.
    app.PublicApi->wearRune(2, {"a", "c", "nobody has it"}, {}, {});
    pass(0.5);
    EXPECT_THAT(worn(), ElementsAre("a", "c"));
    EXPECT_THAT(player().getGoddess(2)->getRuneKeys(), ElementsAre("c", "a")) << "the best first";
    EXPECT_THAT(free(), ElementsAre("b"));

    pb::RuneAutoWearResponse chosen;
    // Here the reply decides, and it names the whole set: b is put on, and a and c, which it
    // leaves out, come off.
    chosen.add_rune_sid_on("b");
    answer(api::RuneAutoWear, chosen);
    app.PublicApi->autoWearRune(2, {});
    pass(0.5);
    EXPECT_THAT(worn(), ElementsAre("b"));

    // After a no, b must stay where it is, although the request was to take it off.
    answer(api::RuneWear, pb::CommonResponse(), false);
    app.PublicApi->wearRune(2, {}, {"b"}, {});
    pass(0.5);
    EXPECT_THAT(worn(), ElementsAre("b"));

    // A yes without names means that nothing is worn. All three runes are back in the bag, so none
    // was lost on the way.
    answer(api::RuneAutoWear, pb::RuneAutoWearResponse());
    app.PublicApi->autoWearRune(2, {});
    pass(0.5);
    EXPECT_THAT(worn(), IsEmpty());
    EXPECT_THAT(free(), ElementsAre("a", "b", "c"));
}

TEST_F(Requests, SoulsThatComeBeforeTheirListAreCountedOnce)
{
    constexpr int soul = 100001;
    pb::CardStarListResponse reply;
    reply.add_item()->mutable_item()->set_item_id(soul);
    reply.mutable_item(0)->mutable_item()->set_num(8); // with what was just given
    answer(api::CardStarList, reply);
    const StarManager& stars = app.GameSession->getStarManager();
    const auto give = [this](int count) {
        app.PublicApi->addRewardData(Consts::RewardType::PROP, soul, count);
        pass(0.5);
    };
    // The list isn't known yet when the souls are given. It is fetched, and its 8 already include
    // these 5, so adding them again would make 13.
    give(5);
    ASSERT_TRUE(stars.getDebriList(soul));
    EXPECT_EQ(stars.getDebriList(soul)->item.num, 8);
    // Now the list is known and the gift is simply added: 8 + 2 = 10. The prepared answer still
    // says 8, so fetching it once more would show.
    give(2);
    EXPECT_EQ(stars.getDebriList(soul)->item.num, 10);
}

TEST_F(Requests, OnlyEquipmentThatExistsOnTheServerReachesTheBag)
{
    pb::BagItemUseResponse box;
    // Two rewards of the same kind that differ only in their sid. Just one of them may reach the
    // bag.
    for (const char* const sid : {"", "e1"}) {
        pb::DefineRewardItem& reward = *box.add_reward_list();
        reward.set_type(pb::DefineRewardItem::EQPT);
        reward.set_id("1101");
        reward.set_num(1);
        reward.set_sid(sid);
    }
    answer(api::UseItemRequest, box);
    app.PublicApi->fastUse(60001, 1, {}, {});
    pass(0.5);
    EXPECT_EQ(player().getEquipListNum(), 1);
    ASSERT_TRUE(player().getEquip("e1"));
    // The reply gives no level, and a new piece starts at 1.
    EXPECT_EQ(player().getEquip("e1")->level, 1);
}

TEST_F(Requests, ThePhoneCallsForTheNextFreeDraw)
{
    loop_.device = Device::ipad;
    pb::LotteryListResponse draws;
    // Prepares which draws are free right now, asks for the list and returns the pushes that wait
    // afterwards.
    const auto told = [&](int freeCoin, int freeTicket) {
        draws.set_is_free_coin(freeCoin);
        draws.set_is_free_ticket(freeTicket);
        draws.set_coin_free_time_seconds(60);
        draws.set_ticket_free_time_seconds(3600);
        answer(api::LotListQuest, draws);
        app.PublicApi->Send_Quest_Lottery({});
        pass(0.5);
        return mox_.pushes.waiting;
    };
    // A draw that is free already needs no call, so only the other one is waiting, with its own
    // time. In the second round the roles change, and the push from the first must be gone.
    EXPECT_THAT(told(1, 0), ElementsAre(Pair("CashFreeLottery", 3600)));
    EXPECT_THAT(told(0, 1), ElementsAre(Pair("CoinFreeLottery", 60)));
}

TEST_F(Requests, WhatPetsAskForIsKnownUntilTheServerSaysOtherwise)
{
    const auto list = [this](int item, int num) {
        pb::PetListResponse pets;
        pets.add_nullpetlist()->set_pet_id(item);
        pets.add_itemlist()->set_item_id(item);
        pets.mutable_itemlist(0)->set_num(num);
        answer(api::PetAndItemList, pets);
        app.PublicApi->Send_quest_PetList({});
        pass(0.5);
    };
    // Three lists in a row, each naming a single item. The 7 of the first has to outlast the two
    // lists that don't mention it, while nullPetList is replaced each time and ends with one entry
    // and not three.
    list(130001, 7);
    list(130002, 4);
    list(40005, 9);
    const ItemBag& bag = app.GameSession->getItemBag();
    EXPECT_EQ(bag.petItemNum(130001), 7);
    EXPECT_EQ(bag.petItemNum(130002), 4);
    EXPECT_EQ(bag.petItemNum(40005), 0) << "no pet cares";
    EXPECT_EQ(app.GameSession->getPetInfo().nullPetList.size(), 1u) << "only the last list's";
}
