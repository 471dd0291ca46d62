#include "Services.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/SkillManager.hpp"
#include "game/player/StarManager.hpp"
#include "rules/Api.hpp"

#include <gmock/gmock.h>

using namespace engine;
using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

// Requests to a server that gives the answers which a test has prepared.
class Requests : public Services
{
protected:
    Requests()
    {
        server_ = [this](const std::string& path, const std::string&) {
            return Reply{.body = answers_[path]};
        };
    }

    template <class Request, class Response>
    void answer(const api::Entry<Request, Response>& entry, Response reply, bool yes = true)
    {
        reply.mutable_response()->set_result(yes);
        answers_[std::string(entry.path)] = reply.SerializeAsString();
    }

    static PlayerInfo& player() { return app.GameSession->getPlayerInfo(); }

    std::map<std::string, std::string> answers_;
};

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
    app.PublicApi->setCallBack(
        {screen.get(), [&] { heard.push_back(formations.getDefensePower()); }});
    save();
    pass(0.5);
    // A no changes nothing, and is heard of as well.
    reply.set_defense_power(900);
    answer(api::TroupList, reply, false);
    save();
    pass(0.5);
    EXPECT_THAT(heard, ElementsAre(700, 700));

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
        skills.setCanSkillUnlock(false);
        stars.setCanUpStar(false);
        const Then<> then{screen.get(), [] {}};
        PublicApi::SkillStep step;
        step.payType = "coin";
        step.cost = price;
        app.PublicApi->Send_Skill_Unlock(step, then);
        app.PublicApi->Send_CardStar_Upgrade({}, then);
    };
    press(100);
    pass(0.5);
    EXPECT_FALSE(skills.getCanSkillUnlock()) << "it goes on by itself";
    EXPECT_FALSE(stars.getCanUpStar());
    press(90);
    pass(0.5);
    EXPECT_TRUE(skills.getCanSkillUnlock()) << "it hears nothing of a wrong price";

    press(100);
    screen.reset();
    pass(0.5);
    EXPECT_TRUE(skills.getCanSkillUnlock());
    EXPECT_TRUE(stars.getCanUpStar());
}

TEST_F(Requests, RunesAreEitherInTheBagOrWorn)
{
    pb::GoddessListResponse goddesses;
    goddesses.add_goddessinfo()->set_type(2);
    for (const char* const sid : {"a", "b", "c"}) {
        pb::RuneInfo& rune = *goddesses.add_runeinfo();
        rune.set_rune_id(101);
        rune.set_sid(sid);
    }
    answer(api::GoddessList, goddesses);
    app.PublicApi->getGoddessList({});
    pass(0.5);
    const auto worn = [] { return sids(player().getGoddess(2)->getRuneList()); };
    const auto free = [] { return sids(player().getRuneList()); };

    answer(api::RuneWear, pb::CommonResponse());
    app.PublicApi->wearRune(2, {"a", "c", "nobody has it"}, {}, {});
    pass(0.5);
    EXPECT_THAT(worn(), ElementsAre("a", "c"));
    EXPECT_THAT(free(), ElementsAre("b"));

    pb::RuneAutoWearResponse chosen;
    chosen.add_rune_sid_on("b");
    answer(api::RuneAutoWear, chosen);
    app.PublicApi->autoWearRune(2, {});
    pass(0.5);
    EXPECT_THAT(worn(), ElementsAre("b"));

    answer(api::RuneWear, pb::CommonResponse(), false);
    app.PublicApi->wearRune(2, {}, {"b"}, {});
    pass(0.5);
    EXPECT_THAT(worn(), ElementsAre("b"));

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
    give(5);
    ASSERT_TRUE(stars.getDebriList(soul));
    EXPECT_EQ(stars.getDebriList(soul)->item.num, 8);
    give(2);
    EXPECT_EQ(stars.getDebriList(soul)->item.num, 10);
}
