/*
 * Tests the battle of the two camps from both ends: first the server alone, asked through a device
 * and a clock that the test moves, then the screens and fights as a player goes through them. On
 * the server's side a fight is started, time passes and a report follows, because a report is
 * measured against the start. The screen tests prepare the player's record on the server first,
 * then compare it with what the client shows and sends.
 */
#include "engine/Files.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/IdleWatch.hpp"
#include "game/camp/CampStage.hpp"
#include "game/camp/HeavenGateCampSelection.hpp"
#include "game/camp/HeavenGateMain.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/scenes/GameScene.hpp"
#include "rehearsal/Balance.hpp"
#include "rehearsal/Fight.hpp"
#include "server/Contest.hpp"
#include "server/Secrets.hpp"
#include "server/pet.hpp"
#include "tests/Device.hpp"
#include "tests/StayUpLate.hpp"

#include <fmt/format.h>

namespace {

// What the server makes of the camps' battle, whatever a client may say.
class CampServer : public testing::Test
{
protected:
    static constexpr int secondsADay = 24 * 60 * 60;
    // How long a player waits after a reported fight. Within it a start is refused unless he pays
    // to hurry.
    static constexpr int secondsToWait = 180;

    CampServer() { device.enter(player); }

    // Returns the error of this request, 0 if it went well. Each further request overwrites
    // device.error, so it has to be read before the next one is sent.
    int signUp(int side)
    {
        pb::HeavenGateSignUpRequest request;
        request.set_camp_type(side);
        device.ask(api::HeavenGateSignUp, request);
        return device.error;
    }
    pb::HeavenGateFightPrepareResponse prepare() { return device.ask(api::HeavenGateFightPrepare); }
    // Asks prepare() first, since the request has to carry the player's own record. The error left
    // behind is that of the start, not of the preparation.
    pb::HeavenGateStartFightResponse start(int howMany = 10)
    {
        pb::HeavenGateStartFightRequest request;
        request.set_section_id(60101);
        *request.mutable_player_info() = prepare().player_info();
        request.set_how_many(howMany);
        return device.ask(api::HeavenGateStartFight, request);
    }
    // Tells the server how a fight ended. The end is the fight's start plus the seconds claimed,
    // not the clock's time, so a test can claim more time than has passed.
    pb::HeavenGateEndFightResponse report(int seconds, int gate, int tower, int damage)
    {
        pb::HeavenGateEndFightRequest request;
        *request.mutable_player_info() = prepare().player_info();
        request.mutable_player_info()->set_damage(damage);
        request.set_gate_current_hp(gate);
        request.set_tower_current_hp(tower);
        request.set_battle_result(true);
        request.set_play_second(seconds);
        const int started = player.fight().started();
        request.set_timestamp(started + seconds);
        // The signature joins start, end, duration, both ids and the session's ticket, then the
        // heroes. These are written out as 1001|1002 and have to match the line-up the fixture
        // gives the player.
        request.set_verify(server::sha1(fmt::format(
            "{}&{}&{}&{}&{}&{}&1001|1002&", started, started + seconds, seconds,
            player.info().player_id(), player.info().user_id(), device.session.ticket())));
        return device.ask(api::HeavenGateEndFight, request);
    }
    // Leaves so much of gate and tower, and waits for the next fight.
    void fight(int gate, int tower, int damage = 1'000'000'000)
    {
        constexpr int seconds = 240;
        start();
        // The clock moves by as many seconds as are reported. Without this the report would claim
        // more time than has passed and be refused.
        now += seconds;
        report(seconds, gate, tower, damage);
        EXPECT_EQ(device.error, 0);
        now += secondsToWait;
    }
    // Returns 0 when the reward was paid, otherwise the server's error.
    int getReward()
    {
        pb::RewardRequest request;
        request.set_type(pb::RewardRequest::REWARD_TYPE_HEAVEN_GATE);
        device.ask(api::GetReward, request);
        return device.error;
    }
    pb::HeavenGatePersonalRankingListResponse rank()
    {
        pb::HeavenGatePersonalRankingListRequest request;
        request.set_from_ranking(1);
        request.set_to_ranking(10);
        return device.ask(api::HeavenGatePersonalRankingList, request);
    }

    // The server reads this member through its clock, so adding to it moves the server's time at
    // once. It is declared before the server and therefore has its value when the server is built.
    std::int64_t now = 1'600'000'000; // a Sunday, some hours from midnight in any case
    server::Server server{{.rules = server::readRules(engine::builtResources()),
                           .clock = [this] { return now; },
                           .folder = {},
                           .passwordCost = 16}};
    // This is the record inside the server, not a copy. What a test changes here counts for the
    // next request, without any request of its own.
    server::Player& player = SamplePlayer(1)
                                 .withLevel(30)
                                 .withStar(4)
                                 .withClothes(30)
                                 .withDiamonds(100)
                                 .withLineUp({1001, 1002})
                                 .join(server);
    ::Device device{server};
};

} // namespace

// The border is level 23: at 22 the server answers 4104, at 23 the same request succeeds. A
// refused attempt leaves the player without a camp, and once he has one the other side is refused
// too.
TEST_F(CampServer, ACampIsChosenOnceAndNotBelowItsLevel)
{
    EXPECT_FALSE(device.ask(api::HeavenGateIsHaveCamp).is_have_camp());
    prepare();
    EXPECT_NE(device.error, 0) << "for which side?";
    EXPECT_NE(signUp(3), 0);
    player.mutable_info()->set_level(22);
    EXPECT_EQ(signUp(1), 4104);
    player.mutable_info()->set_level(23);
    EXPECT_EQ(signUp(1), 0);
    EXPECT_NE(signUp(2), 0);
    EXPECT_TRUE(device.ask(api::HeavenGateIsHaveCamp).is_have_camp());
    EXPECT_EQ(prepare().player_info().camp(), 1);
}

TEST_F(CampServer, OpponentsComeFromTheOtherCampNearestInLevelFirst)
{
    signUp(1);
    const auto reply = start(10);
    ASSERT_EQ(reply.opponent_list_info_size(), 10);
    int distance = 0;
    for (const auto& one : reply.opponent_list_info()) {
        EXPECT_EQ(one.camp(), 2);
        // The gap to the player's level 30 may grow or stay but not shrink: 30, 31, 29, 28 would
        // pass, 28 before 31 would not. After the loop the variable holds the widest gap.
        EXPECT_GE(std::abs(one.level() - 30), distance);
        distance = std::abs(one.level() - 30);
    }
    EXPECT_LE(distance, 10);
    EXPECT_EQ(start(3).opponent_list_info_size(), 3);
}

TEST_F(CampServer, WhoNeverWasInTheArenaBringsHisCampaignsTeam)
{
    signUp(1);
    // Without a team for the arena the two heroes of the campaign's line-up step in. They are also
    // the two that the signature in report() names.
    player.mutable_formation()->clear_arena();
    EXPECT_EQ(prepare().player_info().join_cards_size(), 2);
    fight(0, 0);
    EXPECT_GT(prepare().player_info().damage(), 0);
}

// Follows three days: an attack that turns into a defence when both walls have fallen, a day of
// defence, and an attack again. The sizes of the walls are read once at the start and all later
// values are derived from them.
TEST_F(CampServer, AttackAndDefenceTakeTurnsDayByDayAndTheOtherCampIsAtWorkMeanwhile)
{
    signUp(1);
    const auto whole = prepare();
    const int gate = whole.gate_total_blood();
    const int tower = whole.tower_total_blood();
    EXPECT_EQ(whole.gate_current_blood(), gate);
    EXPECT_EQ(whole.tower_current_blood(), tower);
    fight(gate / 2, tower);
    EXPECT_EQ(prepare().gate_current_blood(), gate / 2) << "as he left it";
    player.mutable_info()->set_level(31);
    // The level has just risen to 31, yet the size of the walls stays what it was when the day's
    // battle began.
    EXPECT_EQ(prepare().gate_total_blood(), gate) << "nobody builds on it meanwhile";
    // This fight is never reported. That doesn't matter to the next one: fight() starts anew and
    // its report is accepted.
    EXPECT_TRUE(start().is_attacker());
    player.mutable_camp()->mutable_today()->mutable_theirs()->set_tower(tower - 1);
    fight(0, 0);
    EXPECT_FALSE(start().is_attacker()) << "nothing is left to attack";
    // The player's own walls don't begin whole: a third of the gate is gone already. A gate of 900
    // would stand at 600.
    EXPECT_EQ(prepare().gate_current_blood(), gate - gate / 3);

    now += secondsADay;
    player.mutable_info()->set_level(30);
    EXPECT_FALSE(start().is_attacker());
    EXPECT_EQ(prepare().gate_current_blood(), gate - gate / 3);
    fight(gate / 2, tower);
    // The other camp takes its third from what the last defence left, in whole numbers. Of 900 the
    // report leaves 450, and 150 less makes 300.
    EXPECT_EQ(prepare().gate_current_blood(), gate / 2 - gate / 2 / 3);
    fight(gate, tower);
    EXPECT_EQ(prepare().tower_current_blood(), tower - tower / 3) << "repaired, and broken again";
    now += secondsADay;
    EXPECT_TRUE(start().is_attacker());
    // The third day is an attack once more, and its gate is whole, whatever happened to the walls
    // before.
    EXPECT_EQ(prepare().gate_current_blood(), gate);
}

TEST_F(CampServer, AFightThatGoesOnPastMidnightLeavesTheNewDaysGateAlone)
{
    signUp(1);
    const int gate = prepare().gate_total_blood();
    start();
    // Two days and not one, because the day after an attack is a defence, whose gate has lost a
    // third from the beginning. Only on the next attack does a whole gate prove that the late
    // report left it alone.
    now += 2 * secondsADay; // until the next attack
    report(240, 0, 0, 50'000);
    EXPECT_EQ(device.error, 0);
    EXPECT_EQ(prepare().gate_current_blood(), gate);
    // The damage is still credited to the player, though the walls he reports as fallen are not.
    EXPECT_EQ(prepare().player_info().damage(), 50'000);
}

TEST_F(CampServer, AReportCountsOnlyAsFarAsTheFightAllowed)
{
    signUp(1);
    const auto before = prepare();
    start();
    now += 10;
    report(240, 0, 0, 1'000'000'000);
    EXPECT_NE(device.error, 0) << "more time than has passed";
    // The refused report hasn't closed the fight, so a modest one for the same fight still counts.
    // One second is paid for at most one second's worth of damage: the billion claimed is cut to
    // less than the gate.
    const auto after = report(1, 0, 0, 1'000'000'000);
    EXPECT_EQ(device.error, 0);
    EXPECT_LT(after.player_info().damage(), before.gate_total_blood());
    EXPECT_EQ(after.player_info().data().battle_count_down(), secondsToWait);

    now += secondsToWait;
    // Turns the day into a defence directly, which spares the test from bringing down both walls
    // first.
    player.mutable_camp()->mutable_today()->set_defends(true);
    start();
    now += 10;
    const int left = prepare().gate_current_blood();
    report(10, 1'000'000'000, 1'000'000'000, 100);
    now += secondsToWait;
    start();
    now += 10;
    report(10, 1'000'000'000, 1'000'000'000, 100);
    // Both reports call the gate far more than whole but claim only 100 damage each. After the two
    // of them it may stand at most 100 higher than before.
    EXPECT_LE(prepare().gate_current_blood(), left + 100);
}

TEST_F(CampServer, HurryAndAutomaticStartsCostDiamondsOnce)
{
    signUp(1);
    // Takes the request by value, so the same constant can be sent again with another sum. The sum
    // has to be the price: 1 diamond is refused where 20 are accepted.
    const auto buy = [&](const auto& entry, auto request, int cash) {
        request.set_cash(cash);
        device.ask(entry, request);
        return device.error;
    };
    const pb::HeavenGateSpeedUpRequest hurry;
    EXPECT_NE(buy(api::HeavenGateSpeedUp, hurry, 20), 0) << "there is nothing to wait for";
    start();
    now += 10;
    // Only a reported fight starts the waiting time, which makes the next start fail and gives the
    // player something to hurry.
    report(10, 0, 0, 0);
    start();
    EXPECT_NE(device.error, 0);
    EXPECT_NE(buy(api::HeavenGateSpeedUp, hurry, 1), 0);
    EXPECT_EQ(buy(api::HeavenGateSpeedUp, hurry, 20), 0);
    start();
    EXPECT_EQ(device.error, 0);

    const pb::HeavenGateAutoRequest automatic;
    EXPECT_EQ(buy(api::HeavenGateAuto, automatic, 20), 0);
    EXPECT_NE(buy(api::HeavenGateAuto, automatic, 20), 0);
    // Two purchases went through, so 100 less 20 and 20 leaves 60. The refused ones cost nothing.
    EXPECT_EQ(player.info().cash(), 60);
    EXPECT_TRUE(prepare().player_info().data().is_buy_auto());
    now += secondsADay;
    EXPECT_FALSE(prepare().player_info().data().is_buy_auto());
}

TEST_F(CampServer, TheDaysPlaceIsRewardedOnTheNextOnce)
{
    signUp(1);
    EXPECT_EQ(prepare().player_info().ranking(), 0);
    // The list is full before the player has fought at all, so he has to earn his place among
    // others.
    EXPECT_EQ(rank().player_ranking_info_size(), 10);
    const int gate = prepare().gate_total_blood();
    for (int times = 0; times < 3; ++times) fight(gate, 0, 1'000'000);
    const int place = prepare().player_info().ranking();
    ASSERT_GT(place, 0);
    ASSERT_LE(place, 10);
    // Places count from 1 and the list from 0.
    EXPECT_EQ(rank().player_ranking_info(place - 1).player_id(), player.info().player_id());
    EXPECT_FALSE(rank().can_get_reward());
    EXPECT_EQ(getReward(), 9600) << "the day isn't over";

    now += secondsADay;
    EXPECT_EQ(prepare().player_info().ranking(), 0);
    player.mutable_info()->set_level(60);
    EXPECT_TRUE(rank().can_get_reward()) << "the house has risen no higher yesterday";
    EXPECT_EQ(getReward(), 0);
    // A second claim on the same day gets 9601, while 9600 is the answer when there is nothing to
    // claim.
    EXPECT_EQ(getReward(), 9601);
    EXPECT_FALSE(rank().can_get_reward());
    now += secondsADay;
    EXPECT_EQ(getReward(), 9600) << "he did nothing yesterday";
}

// --- As players see it

namespace {

class Camp : public testing::Test
{
protected:
    // The side is written into the server's record before a test opens any screen. Side 0 means
    // that no camp has been chosen.
    explicit Camp(int side = 1) { client.player().mutable_camp()->set_side(side); }

    // Goes through the door in the city and not straight to a screen, since the door decides
    // between the choice of a camp and the camp itself.
    void openCamp() { openWay(*dynamic_cast<GameScene&>(client.scene()).gameLayer, doors::camp); }
    std::string text(std::string_view panel, std::string_view label)
    {
        return client.get<engine::Node>(panel).get<engine::Label>(label).text();
    }
    // The player's heroes fall, one and all.
    void lose(Fight& fight)
    {
        // Taking the hit points and telling the role that it is dead are separate steps, and both
        // are needed here. Places in the line-up may be empty, hence the check for null.
        const auto kill = [](RoleSprite* role) {
            if (!role) return;
            role->setDamage(role->getCurrentHP(), false);
            role->handleEvent(Events::Dead({}));
        };
        for (int place = 1; place <= 4; ++place) kill(fight.scene().getServant(place));
        kill(&fight.hero());
        EXPECT_FALSE(fight.play().won);
        // After the battle the camp's screen opens again by itself. Anything belonging to the
        // battle scene has to be read before this.
        client.passUntilScene("MainScene");
        client.awaitScreen<HeavenGateMain>();
        client.pass(1);
    }
    // The start button takes no touches while the player has to wait.
    bool starts() { return client.get<engine::Widget>("Button_start_fight").touchEnabled(); }

    Client client{player().withLevel(30).withDiamonds(100).withLineUp({1003})};
};

struct WithoutCamp : Camp
{
    WithoutCamp() : Camp(0) {}
};

} // namespace

TEST_F(WithoutCamp, TheSideThatIsTappedIsJoined)
{
    int wanted = 0;
    client.server().on(api::HeavenGateSignUp, [&](const pb::HeavenGateSignUpRequest& request,
                                                  pb::HeavenGateSignUpResponse&) {
        wanted = request.camp_type();
        // The refusal keeps the choice on the screen, so that one place after another can be
        // tapped.
        server::refuse(1001);
    });
    openCamp();
    client.awaitScreen<HeavenGateCampSelection>();
    // The expected side changes with every tap, so a tap without effect would be noticed by the
    // value left from the one before. At height 375 the border between the sides runs between 658
    // and 660.
    const std::vector<std::pair<engine::Vec2, int>> places{
        {{10, 10}, 1}, {{660, 375}, 2}, {{658, 375}, 1}, {{700, 100}, 2}, {{600, 400}, 1}};
    for (const auto& [place, camp] : places) {
        client.tap(place);
        client.pass(1);
        EXPECT_EQ(wanted, camp) << place.x;
    }
    client.tap("Button_close");
    client.pass(1);
    EXPECT_FALSE(client.shown<HeavenGateCampSelection>());
}

TEST_F(WithoutCamp, TheCampsScreenTakesThePlaceOfTheChoice)
{
    openCamp();
    client.awaitScreen<HeavenGateCampSelection>();
    client.tap(engine::Vec2{1000, 300});
    client.awaitScreen<HeavenGateMain>();
    EXPECT_EQ(client.player().camp().side(), 2);
    EXPECT_FALSE(client.shown<HeavenGateCampSelection>());
    client.tap("Button_close");
    client.pass(1);
    EXPECT_FALSE(client.shown<HeavenGateMain>());
}

TEST_F(Camp, AnAttackIsSeenOnTheWallsAndADefenceBeginsBehindThem)
{
    client.open<HeavenGateMain>();
    EXPECT_EQ(text("Panel_count_down", "Label_num"), "00:00");
    client.tap("Button_speed_up");
    EXPECT_EQ(client.toast(), "未进入冷却时间");
    client.tap("Button_start_fight");
    Fight attack(client);
    auto& stage = dynamic_cast<CampStage&>(attack.scene().getStage());
    attack.pass(5);
    EXPECT_EQ(text("Image_camp_background", "Label_text"), "部落");
    attack.scene().hitBuilding(*stage.gate().sprite(), attack.hero(), 5000);
    // Both values are copied now, because lose() leaves the battle and the stage goes with it.
    const int damage = stage.damage();
    const int gate = stage.gate().maxHp();
    lose(attack);
    // The record keeps the damage done to the gate, while the screen shows what is left of it.
    EXPECT_EQ(client.player().camp().today().theirs().gate(), 5000);
    EXPECT_EQ(client.player().camp().damage().scores().begin()->second, damage);
    EXPECT_EQ(text("Image_gate_blood_background", "BitmapLabel_current_blood"),
              getnumformat(gate - 5000, ","));
    EXPECT_FALSE(starts());

    client.tap("Button_speed_up");
    client.pass(1);
    EXPECT_TRUE(starts());
    // Hurrying took 20 of the 100 diamonds, and an empty difference below means that client and
    // server agree on the player.
    EXPECT_EQ(client.player().info().cash(), 80);
    EXPECT_EQ(differenceOf(app.GameSession->getPlayerInfo(), client.server()), "");
    meetCamp(client, true);
    Fight defence(client);
    defence.pass(3);
    EXPECT_GT(defence.hero().x(), 1334) << "behind the gate";
}

TEST_F(Camp, APetThatCalmsDownBeforeTheFightDoesNotSpoilIt)
{
    auto& player = client.player();
    server::addPet(client.server().rules, player, 9001, 1, client.server().now()).set_mood(19);
    player.mutable_formation()->mutable_arena()->set_pet_id(9001);
    client.open<HeavenGateMain>();
    // The server's record changes after the screen has read the pet with a mood of 19, so the
    // client starts the fight with an outdated pet.
    player.mutable_info()->mutable_petlist(0)->set_mood(50);
    client.tap("Button_start_fight");
    Fight fight(client);
    fight.pass(3);
    lose(fight);
    EXPECT_EQ(player.camp().damage().scores_size(), 1) << "it counted";
}

TEST_F(Camp, FightsStartByThemselvesForWhoHasPaid)
{
    client.open<HeavenGateMain>();
    client.tap("Button_auto");
    for (int times = 0; times < 2; ++times) {
        Fight fight(client);
        EXPECT_LT(app.IdleWatch->idleSeconds(), 60) << "or the player is taken out of it";
        lose(fight);
        client.pass(170);
        EXPECT_TRUE(client.shown<HeavenGateMain>()) << "he has to wait";
        // Together with the second that lose() lets pass this is more than the 180 seconds of
        // waiting, so the next fight begins without a tap.
        client.pass(10);
    }
    // The 20 diamonds were paid once and covered both fights.
    EXPECT_EQ(client.player().info().cash(), 80);
}

TEST_F(Camp, AFightThatIsRefusedIsNotAskedForAllTheTime)
{
    int asked = 0;
    client.server().on(api::HeavenGateStartFight, [&](const pb::HeavenGateStartFightRequest&,
                                                      pb::HeavenGateStartFightResponse&) {
        ++asked;
        server::refuse(1001);
    });
    client.player().mutable_camp()->mutable_today()->set_automatic(true);
    client.open<HeavenGateMain>();
    client.pass(4);
    EXPECT_EQ(asked, 1);
    client.pass(4);
    EXPECT_EQ(asked, 2);
    client.pass(60);
    // The pauses between attempts grow. At one attempt every four seconds these 68 seconds would
    // have brought about 17.
    EXPECT_LE(asked, 5);
}

TEST_F(Camp, YesterdaysPlaceIsRewarded)
{
    const auto day = server::dayOf(client.server().now());
    (*client.player().mutable_camp()->mutable_damage()->mutable_scores())[day.last] = 50'000'000;
    client.open<HeavenGateMain>();
    client.tap("Image_personal_ranking");
    client.tap("Button_get_reward");
    client.pass(0.5);
    EXPECT_EQ(client.toast(), "领取成功！");
    EXPECT_EQ(client.player().info().cash(), 150);
    EXPECT_EQ(differenceOf(app.GameSession->getPlayerInfo(), client.server()), "");
}

TEST_F(Camp, ANewDayBeginsWithOtherWallsForWhoStays)
{
    stayUpLate(client);
    auto& today = *client.player().mutable_camp()->mutable_today();
    today.mutable_theirs()->set_gate(5000);
    today.set_automatic(true);
    // Automatic fights are switched on, so without an hour of waiting one would start and take the
    // player off the screen before midnight.
    client.player().mutable_camp()->set_ready(client.server().now() + 3600);
    client.open<HeavenGateMain>();
    const auto blood = [this] {
        return text("Image_gate_blood_background", "BitmapLabel_current_blood");
    };
    const std::string before = blood();
    EXPECT_FALSE(client.get<engine::Widget>("Button_auto").touchEnabled());
    // Long enough to get past midnight from the time that stayUpLate() sets.
    client.pass(80);
    EXPECT_NE(blood(), before);
    EXPECT_TRUE(client.get<engine::Widget>("Button_auto").touchEnabled()) << "it was for one day";
}
