/*
 * Plays guides in a rehearsal client and checks where the hand points and what both sides
 * remember. Guided starts the client and measures the way from the hand to a control.
 * FeatureGuides empties the record of explained features first and then calls toGuide or opens
 * screens. QuestPointer puts a quest under way and lets updateTAsk lead on from screen to screen.
 * A test has to enter before it asks for the city or a hand, and to let time pass before it
 * measures.
 */
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/campaign/UIStageDetail.hpp"
#include "game/campaign/UIStageSelect.hpp"
#include "game/campaign/UISweepNum.hpp"
#include "game/campaign/UISweepResult.hpp"
#include "game/city/CityDoors.hpp"
#include "game/city/MainScene.hpp"
#include "game/guide/Guides.hpp"
#include "game/guide/UIGuide.hpp"
#include "game/heroes/UISkill.hpp"
#include "game/heroes/UISkillAtt.hpp"
#include "game/heroes/UISlaveStar.hpp"
#include "game/heroes/UISlaveUpStar.hpp"
#include "game/quest/QuestManager.hpp"
#include "game/scenes/LoginScene.hpp"
#include "game/shop/UIShopFastBuy.hpp"
#include "rehearsal/Client.hpp"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <optional>

using namespace testing;

namespace {

// Holds what both kinds of guide tests need. No client exists until enter() has run.
class Guided : public Test
{
protected:
    // Can be called again within one test: emplace destroys the client of the earlier round before
    // it builds the new one, so references into the old one are dead afterwards.
    void enter(const SamplePlayer& who)
    {
        client.emplace(who);
        client->pass(0.5);
        app.isCanFunFuide = true;
    }
    // Dereferences what is shown, so it may be used only while the city is there.
    MainScene& city() { return *client->shown<MainScene>(); }
    // What the hand on a screen touches, or nothing.
    static std::optional<Vec2> hand(const Node& host)
    {
        const UIGuide* const guide = UIGuide::on(host);
        if (!guide) return {};
        for (const auto& part : guide->children())
            if (dynamic_cast<GuideHand*>(part.get())) return part->position();
        return {};
    }
    // How far the hand is from the middle of the control's lower or upper edge, whichever is
    // nearer. For a control at {100, 200, 60, 40} and a hand at {130, 245} the two ways are 45 and
    // 5, and the result is 5.
    static float distance(const Node& host, const Node& control)
    {
        const auto at = hand(host);
        const Rect area = placeOn(host, control);
        // A missing hand counts as very far away, so the comparison with near fails instead of
        // reading an empty optional.
        if (!at) return 1e6f;
        const float x = area.x + area.width / 2;
        return std::min(length(*at - Vec2{x, area.y}), length(*at - Vec2{x, area.y + area.height}));
    }

    // Optional because each test chooses its player first, and because some end one client and
    // start another in a loop.
    std::optional<Client> client;
};

// The largest distance at which the hand still counts as pointing at a control.
constexpr float near = 40;

} // namespace

// --- Features

// Nobody has explained anything to this player yet.
class FeatureGuides : public Guided
{
protected:
    // The client has to run before its server's record can be cleared. What the game itself
    // remembers is forgotten separately, or it would still count as explained.
    void enter(const SamplePlayer& who)
    {
        Guided::enter(who);
        client->player().mutable_info()->clear_guiderecord();
        forgetGuides();
    }
};

TEST_F(FeatureGuides, AreShownOnceAndInTheirOrder)
{
    enter(player());
    EXPECT_FALSE(getStatesByName("Shop"));
    // Step 2 comes without step 1 here, and that alone brings no guide.
    toGuide("Shop", 2, {.Layer = &city()});
    EXPECT_FALSE(hand(city())) << "the first step was never shown";
    toGuide("Shop", 1, {.Layer = &city()});
    EXPECT_TRUE(hand(city()));
    client->pass(0.5);
    EXPECT_TRUE(getStatesByName("Shop")) << "the server knows that it has begun";
    // The guide called Shop is kept as number 5, and the list must hold nothing besides it.
    EXPECT_THAT(client->player().info().guiderecord(), ElementsAre(5));

    // What has begun goes on all the same.
    toGuide("Shop", 2, {.Layer = &city()});
    // The address is kept so that the later calls can be shown to leave this very guide in place,
    // neither replaced by step 1 nor built anew by step 2.
    const UIGuide* const second = UIGuide::on(city());
    EXPECT_TRUE(second);
    toGuide("Shop", 1, {.Layer = &city()});
    toGuide("Shop", 2, {.Layer = &city()});
    EXPECT_EQ(UIGuide::on(city()), second);
    toGuide("nothing of this name", 1);
    EXPECT_TRUE(getStatesByName("nothing of this name"));
}

TEST_F(FeatureGuides, AreOverForWhoHasSeenThemAndEachRoleHasItsOwn)
{
    enter(player());
    toGuide("Shop", 1, {.Layer = &city()});
    client->pass(0.5);
    forgetGuides(); // as after a new start
    // A new login gets the records from the server again. Shop was sent there before and is known
    // again, while Arena was never begun.
    client->loop().scenes.replace(createFirstScene());
    client->returnToCity();
    EXPECT_FALSE(getStatesByName("Arena"));
    EXPECT_TRUE(getStatesByName("Shop"));
    toGuide("Shop", 1, {.Layer = &city()});
    EXPECT_FALSE(hand(city()));

    client->enterCity(player()); // who has seen all, unlike the first
    EXPECT_TRUE(getStatesByName("Arena"));
}

TEST_F(FeatureGuides, AreLeftBehindWhenThePlayerIsBackInTheCity)
{
    enter(player().withLevel(12));
    toGuide("Shop", 1, {.Layer = &city()});
    // In the first test step 2 follows step 1 at once. Here the guide has ended and the city has
    // been shown again in between, and step 2 stays away.
    UIGuide::on(city())->exit();
    city().show();
    toGuide("Shop", 2, {.Layer = &city()});
    EXPECT_FALSE(hand(city()));
}

// Whoever only looks at a place that is closed to him hears of it when he can go there.
TEST_F(FeatureGuides, WaitUntilTheirPlaceIsOpen)
{
    // At level 3 the page opens without a hand, and Heaven must not count as begun, or it would
    // never be explained later. At level 30 both are there.
    for (const int level : {3, 30}) {
        enter(player().withLevel(level));
        openWay(city(), doors::map, {.page = "heaven"});
        auto& map = client->awaitScreen<UIStageSelect>();
        client->pass(3);
        EXPECT_EQ(hand(map).has_value(), level == 30);
        EXPECT_EQ(getStatesByName("Heaven"), level == 30);
    }
}

// Who does what the hand says learns a skill.
TEST_F(FeatureGuides, LeadThroughTheFirstSkill)
{
    enter(player().withLevel(12).withDiamonds(500).withSkill(1, 0));
    auto& list = client->open<UISkill>();
    client->pass(0.5);
    // Measures before it taps, since the tap moves the guide on or closes the screen. The second
    // afterwards gives the next step time to appear.
    const auto tapTarget = [&](const Screen& screen, const Node& target) {
        EXPECT_LT(distance(screen, target), near) << target.name();
        client->tap(target);
        client->pass(1);
    };
    tapTarget(list, list.get("slot_1"));
    auto& skill = client->awaitScreen<UISkillAtt>();
    tapTarget(skill, skill.get("jiesuo_zs"));
    tapTarget(skill, skill.get("att_close"));
    tapTarget(list, list.get("close"));
    EXPECT_TRUE(city().visible());
}

// Whoever asks for a hero who is far away is shown the page that says where his souls are. Nothing
// can be placed there yet, so nothing points at it.
TEST_F(FeatureGuides, LeadToTheSoulsOfWhoIsMissing)
{
    enter(player().withLevel(12));
    auto& list = client->open<UISlaveStar>();
    client->pass(0.5);
    constexpr int farAway = 1006;
    auto& heroes = list.get<ScrollView>("ScrollView_11");
    const auto& row = dynamic_cast<const Widget&>(*heroes.content().childByTag(farAway));
    // The row has to be scrolled into view first, as the taps below go to where it lies on the
    // screen.
    heroes.setOffset(heroes.offsetToShow(row));
    client->tap(row.get("att"));
    EXPECT_LT(distance(list, row), near);
    client->tap(row);
    auto& page = client->awaitScreen<UISlaveUpStar>();
    EXPECT_TRUE(page.get("Image_get_fragment").visible());
    EXPECT_FALSE(hand(page));
}

// --- Quests

class QuestPointer : public Guided
{
protected:
    // A story quest that is under way leads on.
    void follow(int quest, SamplePlayer who = player().withLevel(30).withStage(10319))
    {
        // The quest is in the player's records before the client starts; the call below then
        // reports it as under way, which sets the pointer off. The player is taken by value
        // because the with-calls change it.
        enter(who.withEnergy(100).withQuest(quest, QuestState::INPROCESS));
        updateTAsk(quest, QuestStep::inProgress);
    }
};

TEST_F(QuestPointer, LeadsToTheStageThatIsToBeWon)
{
    follow(10002);
    auto& map = client->awaitScreen<UIStageSelect>();
    client->pass(3); // until the clouds have gone
    const auto& page = map.getCurrentPage();
    EXPECT_LT(distance(map, page.button(0)), near);
    client->tap(page.button(0));
    // The hand is gone at once with the tap, before the stage's own screen has come.
    EXPECT_FALSE(hand(map));
    client->awaitScreen<UIStageDetail>();
}

// Some are done on a page of their own.
TEST_F(QuestPointer, LeadsToElitesAndToHell)
{
    const std::pair<int, int> quests[]{{20008, Consts::ChapterType::ELITE},
                                       {10029, Consts::ChapterType::HELL}};
    for (const auto& [quest, type] : quests) {
        follow(quest);
        auto& map = client->awaitScreen<UIStageSelect>();
        client->pass(3);
        const auto& page = map.getCurrentPage();
        // The type of the chapter is compared too, since the first button of an ordinary page
        // could lie at the same place.
        EXPECT_EQ(page.chapter().type, type);
        EXPECT_LT(distance(map, page.button(0)), near) << quest;
        // Ends this round's client, so map and page must not be used from here on.
        client.reset();
    }
}

TEST_F(QuestPointer, LeadsThroughASweepAndBack)
{
    follow(10020, player().withLevel(30).withStage(10319).withItem(150001, 20));
    // Waits half a second before it measures and taps, then as long as the step needs: 6 seconds
    // after the sweep was started, 3 after the way back to the map, otherwise 1.
    const auto tapTarget = [this](const Screen& screen, const char* control, double seconds = 1) {
        client->pass(0.5);
        EXPECT_LT(distance(screen, screen.get(control)), near) << control;
        client->tap(screen.get(control));
        client->pass(seconds);
    };
    auto& detail = client->awaitScreen<UIStageDetail>();
    client->pass(1); // until the clouds have gone
    tapTarget(detail, "btn_clean");
    tapTarget(client->awaitScreen<UISweepNum>(), "btnStartSweep", 6);
    tapTarget(client->awaitScreen<UISweepResult>(), "btn_back");
    // This is the screen from before the sweep, so it must have stayed alive beneath the two that
    // were opened over it.
    tapTarget(detail, "exit");
    tapTarget(client->awaitScreen<UIStageSelect>(), "btn_back", 3);
    EXPECT_EQ(app.GameSession->getQuest().getQuestState(10020), QuestState::CANREWARD);
}

TEST_F(QuestPointer, WalksToABuildingAndShowsTheButtonOfItsFan)
{
    follow(10006);
    // Waits for the hand and not for a fixed time, as the length of the walk is no matter of this
    // test.
    client->passUntil([this] { return hand(city()).has_value(); });
    const Button& lineUp = *city().doors().fanButton("main_troup_icon");
    // Nobody has tapped the building, so the fan must have been opened by the guide.
    EXPECT_TRUE(lineUp.visible());
    client->pass(1);
    EXPECT_LT(distance(city(), lineUp), near);
}

// The whole way: over the fan to the skills, and as far as the button that teaches one.
TEST_F(QuestPointer, LeadsToASkillThatCanBeLearntByNow)
{
    constexpr int quest = 10008, warriorsBook = 80101;
    // The unlearnt skill is once the first and once the fifth, so a hand that always took the
    // first slot would fail in the second round.
    for (const int index : {1, 5}) {
        enter(player()
                  .withLevel(9)
                  .withSkill(index, 0)
                  .withItem(warriorsBook)
                  .withQuest(quest, QuestState::INPROCESS));
        forgetGuides(); // that of a feature's first use would tell of diamonds
        updateTAsk(quest, QuestStep::inProgress);
        client->passUntil([this] { return hand(city()).has_value(); });
        client->pass(1);
        client->tap(*city().doors().fanButton("main_skill_icon"));
        auto& list = client->awaitScreen<UISkill>();
        client->pass(0.5);
        const Node& slot = list.get(fmt::format("slot_{}", index));
        EXPECT_LT(distance(list, slot), near) << index;
        client->tap(slot);
        auto& skill = client->awaitScreen<UISkillAtt>();
        client->pass(0.5);
        EXPECT_LT(distance(skill, skill.get("jiesuo_jb")), near) << index;
        client.reset();
    }
}

// The first one is as far as his level allows.
TEST_F(QuestPointer, LeadsToASkillThatCanBeTrained)
{
    // The skill at index 2 can still rise, so the hand must pass over slot_1 and stop at slot_2.
    enter(player().withLevel(23).withSkill(2, 1).withQuest(10031, QuestState::INPROCESS));
    forgetGuides();
    updateTAsk(10031, QuestStep::inProgress);
    client->passUntil([this] { return hand(city()).has_value(); });
    client->pass(1);
    client->tap(*city().doors().fanButton("main_skill_icon"));
    auto& list = client->awaitScreen<UISkill>();
    client->pass(0.5);
    EXPECT_LT(distance(list, list.get("slot_2")), near);
}

TEST_F(QuestPointer, LeadsToTheStageThatComesBeforeALockedOne)
{
    follow(10016, player().withLevel(9).withStage(10108)); // it asks for 10110
    auto& map = client->awaitScreen<UIStageSelect>();
    client->pass(1);
    // The player has won 10108, so 10109 comes next. It is the ninth stage of its page, and
    // buttons count from 0, which gives 8.
    constexpr int next = 8; // from 0 on
    EXPECT_LT(distance(map, map.getCurrentPage().button(next)), near);
}

// Whoever goes elsewhere on the way isn't pointed at things any more.
TEST_F(QuestPointer, IsOverWhenThePlayerLeavesTheWay)
{
    follow(10008, player().withLevel(12));
    client->passUntil([this] { return hand(city()).has_value(); });
    city().unVisibleBtn();
    // Both ways of going on are tried after the buttons were hidden, and neither may bring the
    // hand back.
    QuestGuideDo(city());
    QuestGuideDo(121, 2, city());
    EXPECT_FALSE(hand(city()));
}

// The story only wants the player to know where help is. It never asks for diamonds.
TEST_F(QuestPointer, ToSeeTheStripIsEnoughForTheStory)
{
    follow(10012);
    client->awaitScreen<UIShopFastBuy>();
    client->pass(0.5);
    // Nothing was tapped or bought: the open strip alone makes the reward ready.
    EXPECT_EQ(app.GameSession->getQuest().getQuestState(10012), QuestState::CANREWARD);
}

TEST_F(QuestPointer, OpensTheStripWhereTheGoodsAreBought)
{
    follow(30002);
    auto& strip = client->awaitScreen<UIShopFastBuy>();
    // The hand is on the strip as soon as it opens, and after the purchase it has to point at the
    // way out.
    EXPECT_TRUE(hand(strip));
    client->pass(0.5);
    client->tap(strip.get("buyBtn"));
    EXPECT_LT(distance(strip, strip.get("ExitBtn")), near);
}
