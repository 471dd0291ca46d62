/*
 * Sends requests through a test device to a server in the same process, then compares the replies
 * with the player's record and the game's own rules. The fixture holds the clock, the server and
 * the device, and time stands still unless a test changes now. join() hands out the live record,
 * so a test can plant a state directly and read it after a request. Fights take two steps: a
 * start, whose reply is kept, and a report built from that reply and signed over its final values.
 * Refusals are read from device.error, which holds the outcome of the last request, so it must be
 * looked at before the next one is sent.
 */
#include "engine/Files.hpp"
#include "game/App.hpp"
#include "game/player/PlayerInfo.hpp"
#include "rehearsal/Client.hpp"
#include "rehearsal/Zone.hpp"
#include "rules/Errors.hpp"
#include "rules/Goods.hpp"
#include "rules/Moon.hpp"
#include "rules/Tasks.hpp"
#include "rules/Tower.hpp"
#include "server/Secrets.hpp"
#include "server/Time.hpp"
#include "server/fights.hpp"
#include "server/mail.hpp"
#include "tests/Device.hpp"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <gmock/gmock.h>
#include <google/protobuf/util/message_differencer.h>

using namespace testing;
using Reward = pb::DefineRewardItem;

namespace {

// What players earn, spend and make, as the server has it.
struct Economy : Test
{
    // Read once and shared by all tests, since the static inside lives until the program ends. It
    // is const, as a change would reach the tests that follow.
    static const Definitions& rules()
    {
        static const auto shared = server::readRules(engine::builtResources());
        return *shared;
    }

    // Logs the device in as the new player and returns his record on the server, not a copy. What
    // a test sets in it counts for the next request, and what a request changes can be read from
    // it.
    server::Player& join(const SamplePlayer& sample)
    {
        server::Player& joined = sample.join(server);
        device.enter(joined);
        return joined;
    }

    // A stack that isn't there counts as 0. find() is used because looking must not add an empty
    // stack to the record.
    int count(const server::Player& of, int item)
    {
        const auto stack = of.items().find(item);
        return stack == of.items().end() ? 0 : stack->second;
    }

    // A fight against the world's boss that has earned as much as he is worth.
    void reportHunt(const pb::WorldBossStartFightResponse& begun, int seconds)
    {
        const auto& me = server.player(device.session).info();
        pb::WorldBossEndFightRequest report;
        *report.mutable_rewards() = begun.rewards();
        report.set_exploit(50);
        report.set_play_second(seconds);
        // The moment when the fight ended, counted from its start and not from now. That is how
        // the tests can report a hunt an hour later and still place it inside the boss's visit.
        report.set_timestamp(begun.timestamp() + seconds);
        // The server builds the same text from its own knowledge and compares the hashes, so
        // order, separators and the empty field between the two && must stay as they are. The
        // ticket is that of the current login.
        report.set_verify(server::sha1(fmt::format(
            "{}&{}&{}&{}&{}&{}&&{}", begun.timestamp(), report.timestamp(), seconds, me.player_id(),
            me.user_id(), device.session.ticket(), begun.rewards(0).card_id())));
        device.ask(api::WorldBossEndFight, report);
        EXPECT_EQ(device.error, 0);
    }

    // Challenges one of those in the arena's lobby.
    pb::ArenaStartFightResponse challenge(const pb::ArenaPlayerListResponse& lobby, int opponent)
    {
        pb::ArenaStartFightRequest start;
        *start.add_player() = lobby.player_list(opponent);
        *start.add_player() = lobby.current_player();
        return device.ask(api::ArenaStartFight, start);
    }

    pb::ArenaEndFightResponse reportVictory(const pb::ArenaStartFightResponse& begun)
    {
        const auto& me = server.player(device.session).info();
        // The other way round than in the challenge: one's own side comes first. In the reply to
        // the start it is player(1), and its heroes are also the ones that are signed.
        pb::ArenaEndFightRequest report;
        *report.add_player() = begun.player(1);
        *report.add_player() = begun.player(0);
        report.set_win_flag(1);
        report.set_play_second(30);
        report.set_timestamp(begun.timestamp() + 30);
        std::vector<int> heroes;
        for (const auto& hero : begun.player(1).join_cards()) heroes.push_back(hero.card_type());
        report.set_verify(server::sha1(fmt::format(
            "{}&{}&30&{}&{}&{}&{}&&1", begun.timestamp(), report.timestamp(), me.player_id(),
            me.user_id(), device.session.ticket(), fmt::join(heroes, "|"))));
        return device.ask(api::ArenaEndFight, report);
    }

    // How the fight that has begun went for those who set out.
    pb::EndFightRequest reportOf(const pb::StartFightResponse& begun, int seconds)
    {
        pb::EndFightRequest report;
        report.set_section_id(begun.section_id());
        *report.mutable_join_cards() = begun.join_cards();
        report.set_play_second(seconds);
        report.set_timestamp(static_cast<int>(now));
        *report.mutable_rewards() = begun.rewards();
        return report;
    }

    // Hashes the report as it is at this moment, with heroes and waves in their order, each list
    // joined by "|". It has to be called again after a change to a signed field, or the server
    // refuses the report. started is the time from the reply to the start.
    void sign(pb::EndFightRequest& report, int started)
    {
        std::vector<int> heroes, waves;
        for (const auto& hero : report.join_cards()) heroes.push_back(hero.card_type());
        for (const auto& wave : report.rewards()) waves.push_back(wave.card_id());
        const auto& me = server.player(device.session).info();
        report.set_verify(server::sha1(fmt::format(
            "{}&{}&{}&{}&{}&{}&{}&&{}&{}&{}", started, report.timestamp(), report.play_second(),
            me.player_id(), me.user_id(), device.session.ticket(), fmt::join(heroes, "|"),
            fmt::join(waves, "|"), report.win_flag(), report.star())));
    }

    // Until he comes home the next time.
    void awaitWorldBoss()
    {
        // A question and not a value, because it is asked twice. The first jump leads out of a
        // visit that may be going on, and the time until the next one must be read from there.
        const auto next = [this] { return device.ask(api::WorldBossList).boss_list(0); };
        now += next().close_countdown();
        now += next().open_countdown();
    }

    // The server's only clock, in seconds. It is declared before the server, which reads it
    // through a lambda, so it has its value by the time the server is made.
    std::int64_t now = 1'600'000'000;
    // The rules belong to the static in rules(). The empty deleter lets the server hold them
    // through a shared pointer without destroying them at the end of each test.
    server::Server server{{.rules = std::shared_ptr<const Definitions>(&rules(), [](auto*) {}),
                           .clock = [this] { return now; },
                           .folder = {},
                           .passwordCost = 16}};
    // Holds on to the server and is therefore declared after it: it is made later and destroyed
    // earlier.
    Device device{server};
};

pb::CardPB& mainHero(server::Player& of)
{
    return *of.mutable_info()->mutable_maincard()->mutable_cardinfo();
}

} // namespace

TEST_F(Economy, ASkillCostsWhatTheServerSaysAndNothingElse)
{
    auto& me = join(player().withLevel(6).withCoins(1'000'000).withItem(80101, 50));
    // The request below names level 1 as the present one, so the skill is put there, whatever
    // level 6 would have given.
    mainHero(me).mutable_active_skills(0)->set_level(1);
    pb::CardSkillDetailRequest detail;
    detail.set_card_type(1);
    // Asks for the price first, as the client does. The rest of the test compares against this
    // answer and no number of its own.
    const auto shown =
        device.ask(api::CardSkillDetail, detail).maincard().cardinfo().active_skills(0);
    ASSERT_GT(shown.upgrade_coin(), 0);

    pb::SkillUpgradeRequest request;
    request.set_card_type(1);
    request.set_skill_id(shown.skill_id());
    request.set_level(1);
    // One coin instead of the price. The refusal has to come before anything is taken, so level
    // and books are both looked at afterwards.
    request.set_spend_coin(1);
    device.ask(api::SkillUpgrade, request);
    EXPECT_NE(device.error, 0);
    EXPECT_EQ(mainHero(me).active_skills(0).level(), 1);
    EXPECT_EQ(count(me, 80101), 50) << "a refused request took books";

    request.set_spend_coin(shown.upgrade_coin());
    EXPECT_EQ(device.ask(api::SkillUpgrade, request).level_after(), 2);
    EXPECT_EQ(me.info().coin(), 1'000'000 - shown.upgrade_coin());
    // Books go only for the request that was accepted; the refused one would show here as a second
    // share.
    EXPECT_EQ(count(me, 80101), 50 - shown.upgrade_list(0).total());
}

TEST_F(Economy, SoulsCallAHeroAndRaiseItsStar)
{
    auto& me = join(player()
                        .withLevel(30)
                        .withCoins(1'000'000)
                        .withDiamonds(10'000)
                        .withItem(100005, 200)
                        .withItem(100001, 200));
    const auto& soul = *rules().items.get(100005).compose_setting;
    pb::SoulComposeRequest call;
    call.set_item_id(100005);
    call.set_pay_type(pb::SoulComposeRequest::COIN);
    call.set_total(soul.soul_num);
    call.set_spend(soul.cost_num);
    EXPECT_EQ(device.ask(api::CardSoulCompose, call).npc_card().cardinfo().card_type(), 1005);
    device.ask(api::CardSoulCompose, call);
    EXPECT_NE(device.error, 0) << "nobody comes twice";
    // Both calls offered the price, but only the first took its souls: the hero was there when the
    // second came.
    EXPECT_EQ(count(me, 100005), 200 - soul.soul_num);

    me.mutable_items()->insert({100006, 200});
    const auto& other = *rules().items.get(100006).compose_setting;
    call.set_item_id(100006);
    call.set_pay_type(pb::SoulComposeRequest::CASH);
    // Offers all 200 souls where fewer are needed. In diamonds the call costs a tenth of cost_num,
    // which for coins is the full price.
    call.set_total(200);
    call.set_spend(other.cost_num / 10);
    device.ask(api::CardSoulCompose, call);
    EXPECT_EQ(count(me, 100006), 200 - other.soul_num) << "no more than it takes";

    const auto& step = rules().starUpgrades.get(1);
    pb::CardStarUpgradeRequest rise;
    rise.set_card_type(1005);
    rise.set_star(1);
    rise.set_spend_coin(step.coin_cost);
    // A new star takes two kinds of souls, the hero's own and the common ones, and as many of each
    // as the step for the present star says.
    for (const int item : {100005, 100001}) {
        auto& slot = *rise.add_item();
        slot.set_item_id(item);
        slot.set_num(step.soul_capcity);
    }
    EXPECT_EQ(device.ask(api::CardStarUpgrade, rise).new_star(), 2);
    EXPECT_EQ(count(me, 100001), 200 - step.soul_capcity);
}

TEST_F(Economy, EquipmentIsWornByWhoMayAndGrowsWithItsWearer)
{
    auto& me = join(player()
                        .withLevel(20)
                        .withCoins(100'000'000)
                        .withItem(50001, 999)
                        .withEquipment(1102)
                        .withEquipment(1201));
    // Copies of the ids, taken before anything is worn. Wearing moves pieces between bag and hero,
    // after which the same index may mean another piece.
    const std::string better = me.equipment(0).sid(), foreign = me.equipment(1).sid();
    pb::EquipWearRequest wear;
    wear.set_card_type(1);
    wear.add_equip_sid_on(foreign);
    device.ask(api::EquipWear, wear);
    EXPECT_EQ(device.error, 7211) << "a bow for a warrior";
    wear.set_equip_sid_on(0, better);
    device.ask(api::EquipWear, wear);
    EXPECT_EQ(device.error, 0);
    ASSERT_EQ(mainHero(me).card_equip_size(), 1) << "one weapon at a time";
    // Two pieces lay in the bag. One of them is worn now and the weapon it replaced has come back,
    // so there are two again.
    EXPECT_EQ(me.equipment_size(), 2) << "the old one is in the bag again";

    pb::EquipStrengthenRequest request;
    request.set_card_type(1);
    request.set_sid(better);
    request.set_level(1);
    const auto reply = device.ask(api::EqpAutoStren, request);
    // One request raises the weapon as far as it goes, from 1 to the player's level of 20. The
    // next, from 20, is refused, as the weapon can't outgrow him.
    EXPECT_EQ(reply.new_level(), 20);
    EXPECT_EQ(me.info().coin(), 100'000'000 - reply.spend_coin());
    request.set_level(20);
    device.ask(api::EqpAutoStren, request);
    EXPECT_EQ(device.error, 7221);
}

TEST_F(Economy, OnlyATrueReportOfAFightThatTookPlaceIsPaidAndOnlyOnce)
{
    auto& me = join(player());
    const auto& stage = rules().sections.get(10101);
    pb::StartFightRequest start;
    start.set_section_id(10101);
    start.add_join_cards()->set_card_type(1);
    const auto begun = device.ask(api::StartFight, start);
    ASSERT_EQ(device.error, 0);
    // The sample player begins with 100 energy, and the stage takes its share when the fight
    // starts, before anything is known about how it ends.
    EXPECT_EQ(me.info().energy(), 100 - stage.energyRequire);

    now += 60;
    auto report = reportOf(begun, 60);
    report.set_win_flag(1);
    report.set_star(3);
    const int coins = me.info().coin();
    // Sends the report as it stands and expects an error and an untouched purse. Each lie is
    // undone by hand before the next, so that just one thing is wrong at a time.
    const auto refused = [&](const char* lie) {
        device.ask(api::EndFight, report);
        EXPECT_NE(device.error, 0) << lie;
        EXPECT_EQ(me.info().coin(), coins) << lie;
    };
    // Signed with two stars and sent with three: every field is plausible, and only the hash no
    // longer fits.
    report.set_star(2);
    sign(report, begun.timestamp());
    report.set_star(3);
    refused("the star was changed after signing");
    // Sixty seconds have passed on the server's clock since the start, so seventy can't have been
    // played. The signature is right, which leaves the time as the reason.
    report.set_play_second(70);
    sign(report, begun.timestamp());
    refused("it lasted longer than there was time");
    report.set_play_second(60);
    report.add_join_cards()->set_card_type(1001);
    sign(report, begun.timestamp());
    refused("somebody came home who had never set out");
    report.mutable_join_cards()->RemoveLast();

    // The same hero twice. Each is one who did set out, but the company is larger than it was at
    // the start.
    report.add_join_cards()->set_card_type(1);
    sign(report, begun.timestamp());
    refused("others went along");
    report.mutable_join_cards()->RemoveLast();

    sign(report, begun.timestamp());
    // Set after the fight began, so the larger reward shows that the VIP level is looked up when
    // the report is paid.
    me.mutable_info()->set_vip(11);
    const auto paid = device.ask(api::EndFight, report);
    ASSERT_EQ(device.error, 0);
    EXPECT_EQ(me.info().coin(), coins + paid.coinreward());
    EXPECT_GT(paid.coinreward(), stage.coinReward) << "VIPs have more";
    EXPECT_GT(paid.join_cards(0).delta_xp(), stage.xpReward);
    EXPECT_TRUE(paid.next_section().can_play());

    // A repeated report gets the stored answer again, with the same sums in it, but the purse
    // doesn't change. A client that lost the first answer can thus ask without harm.
    const auto again = device.ask(api::EndFight, report);
    EXPECT_EQ(again.coinreward(), paid.coinreward()) << "the first answer may have been lost";
    EXPECT_EQ(me.info().coin(), coins + paid.coinreward()) << "the same fight was paid twice";

    const int diamonds = me.info().cash();
    auto second = reportOf(device.ask(api::StartFight, start), 60);
    now += 60;
    // reportOf() ran before the clock was moved and wrote down the start of the fight. The time is
    // set to its end here, and the signature then uses now - 60, the start again.
    second.set_timestamp(static_cast<int>(now));
    second.set_win_flag(1);
    second.set_star(3);
    sign(second, static_cast<int>(now) - 60);
    device.ask(api::EndFight, second);
    EXPECT_EQ(device.error, 0);
    // The count was taken after the first victory, so only a repeated one is measured here.
    EXPECT_EQ(me.info().cash(), diamonds) << "fights would pay for the energy of more fights";
}

TEST_F(Economy, AFightIsTimeOnlineOnceItIsReported)
{
    join(player());
    // The seconds that are left until the next gift for time online, as the server counts them.
    const auto untilGift = [&] {
        pb::ActivityInfoRequest request;
        request.set_type(1);
        return device.ask(api::ActivityInfo, request).value(0);
    };
    pb::StartFightRequest start;
    start.set_section_id(10101);
    start.add_join_cards()->set_card_type(1);
    const auto begun = device.ask(api::StartFight, start);
    now += 90;
    EXPECT_EQ(untilGift(), 30) << "he may have left for good";
    auto report = reportOf(begun, 80);
    sign(report, begun.timestamp());
    device.ask(api::EndFight, report);
    ASSERT_EQ(device.error, 0);
    // The clock hasn't moved since the last question, which left 30 seconds. It is the report that
    // adds the missing time, as it shows that the player was there during the fight.
    EXPECT_EQ(untilGift(), 0);
}

TEST_F(Economy, TheNextStageOpensWithTheLastAndEnergyComesBack)
{
    auto& me = join(player().withLevel(20).withStage(10105));
    // Asks the server, as the client would, instead of working it out from the record.
    const auto canPlay = [&](int section) {
        pb::SectionDetailRequest request;
        request.set_section_id(section);
        return device.ask(api::GetSectionDetail, request).section_item().can_play() == 1;
    };
    // The sample has won up to 10105, so the one after it is open and the one after that isn't.
    EXPECT_TRUE(canPlay(10106));
    EXPECT_FALSE(canPlay(10107));
    EXPECT_TRUE(canPlay(20201)) << "its normal twin has all stars";
    EXPECT_FALSE(canPlay(20202));
    EXPECT_TRUE(canPlay(60105)) << "heaven asks for nothing but the level";
    EXPECT_FALSE(canPlay(60201));
    pb::StartFightRequest behindTheDoor;
    behindTheDoor.set_section_id(60104);
    EXPECT_TRUE(canPlay(60104));
    device.ask(api::StartFight, behindTheDoor);
    EXPECT_EQ(device.error, 4005) << "the pool isn't a battlefield";

    me.mutable_info()->set_energy(40);
    // One point comes back every 300 seconds. 3100 seconds bring ten points, from 40 to 50, and
    // leave 100 seconds toward the next one, which is why 200 are still to go.
    now += 10 * 300 + 100;
    const auto info = device.ask(api::PlayerInfo).player();
    EXPECT_EQ(info.energy(), 50);
    EXPECT_EQ(info.recover_energy_next_time(), 200);
}

TEST_F(Economy, AClockThatWasSetRightHoldsNobodyUp)
{
    constexpr int hour = 60 * 60, year = 365 * 24 * hour;
    auto& me = join(player().withLevel(20).withEnergy(0).withPet(9001));
    // Asks for the player, which lets the server bring energy and its time marks up to date, and
    // returns what the record holds then.
    const auto play = [&] {
        device.ask(api::PlayerInfo);
        EXPECT_EQ(device.error, 0);
        return me.info().energy();
    };
    // The clock is wrong by a year, and the marks set below lie shortly after that wrong time.
    // Once it is right again they are almost a year away, which would be a very long wait.
    now += year;
    me.set_month_card(now + hour); // nobody has paid for it
    me.mutable_arena()->set_ready(now + 180);
    (*me.mutable_free_draws())["1"] = now + hour;
    EXPECT_EQ(play(), 100);
    pb::StartFightRequest start;
    start.set_section_id(10101);
    start.add_join_cards()->set_card_type(1);
    const auto begun = device.ask(api::StartFight, start);
    me.mutable_info()->set_energy(10);
    // Back to the right time. The last recovery now lies in the future, and the difference must
    // not be taken off as negative energy.
    now -= year;
    EXPECT_EQ(play(), 10) << "it takes nothing away";
    auto report = reportOf(begun, 60);
    sign(report, begun.timestamp());
    device.ask(api::EndFight, report);
    EXPECT_EQ(device.error, 0) << "the fight went on meanwhile";
    me.mutable_info()->set_energy(10);
    // An hour holds twelve times 300 seconds, so energy goes from 10 to 22. It runs from the
    // corrected time, and the other marks must no longer lie in the future either.
    now += hour;
    EXPECT_EQ(play(), 22);
    EXPECT_LE(me.arena().ready(), now);
    EXPECT_LE(me.free_draws().at("1"), now);
    EXPECT_LE(me.month_card(), now);
    EXPECT_LE(me.info().petlist(0).mood_update_time(), now);

    now -= 5 * 60; // a correction
    EXPECT_EQ(play(), 22);
    // Five minutes back and ten forward are five new minutes, worth one point. A second point
    // would mean that the repeated five had been counted again.
    now += 10 * 60;
    EXPECT_EQ(play(), 23) << "no time counts twice";
}

TEST_F(Economy, AClockSetBackByHalfAnHourNeitherWaitsNorBeginsADayTwice)
{
    constexpr int minute = 60;
    auto& me = join(player().withLevel(20));
    const auto look = [&] { device.ask(api::PlayerInfo); };
    const std::tm clock = server::localTime(now);
    // The minutes left of the day plus ten. At 20:26, for example, 1440 - 1226 + 10 makes 224,
    // which leads to 00:10.
    now += (24 * 60 - clock.tm_hour * 60 - clock.tm_min + 10) * minute; // ten past midnight
    look();
    me.mutable_info()->set_energy(10);
    me.mutable_arena()->set_fights(3);
    // Back to about 23:40, on the day that had already ended.
    now -= 30 * minute;
    look();
    now += 25 * minute; // before midnight, and after it once more
    look();
    // Twenty-five minutes give five points, from 10 to 15, although the clock is still short of
    // the ten past midnight it had shown before. After a step back of half an hour nobody waits
    // for the old time to return.
    EXPECT_EQ(me.info().energy(), 15);
    now += 10 * minute;
    look();
    EXPECT_EQ(me.arena().fights(), 3) << "the day had begun already";
    now += 24 * 60 * minute;
    look();
    // The count of fights survives the second midnight but not the next real one, so the day is
    // remembered and not lost.
    EXPECT_EQ(me.arena().fights(), 0);
}

TEST_F(Economy, OpponentsWhoseRecordsWereDamagedAreLeftOut)
{
    auto& tower = *join(player().withLevel(50)).mutable_tower();
    // No player with this id has joined, so both the offer and the fight in the history point at
    // nobody.
    tower.add_offers()->set_player_id(424242);
    *tower.add_history()->mutable_foe() = tower.offers(0);
    pb::HeavenRushTowerGetOpponentListRequest request;
    request.set_how_many(3);
    EXPECT_EQ(device.ask(api::HeavenRushTowerBattleHistory, request).opponent_list_info_size(), 0);
    // The match still finds three, as many as were asked for: the missing player costs the list
    // nothing and is no error.
    EXPECT_EQ(device.ask(api::HeavenRushTowerMatch, request).opponent_list_info_size(), 3);
    EXPECT_EQ(device.error, 0);
}

TEST_F(Economy, MailsGiveWhatTheyHoldOnce)
{
    auto& me =
        join(player().withCoins(0).withMail("奖励", {{Reward::COIN, 0, 500, ""}}).withMail("问候"));
    EXPECT_TRUE(me.info().have_new_mail());
    const auto mails = device.ask(api::ShowMail).mailinfo();
    ASSERT_EQ(mails.size(), 2);
    // The letters were given with the reward first, so that one is now the second, and mails[1]
    // below means the letter with the coins.
    EXPECT_EQ(mails[0].title(), "问候") << "the newest is on top";

    pb::HandleMailRequest remove;
    remove.set_mail_id(mails[1].mail_id());
    remove.set_type_id(pb::HandleMailRequest::Delete);
    device.ask(api::HandleMail, remove);
    EXPECT_EQ(device.error, 9205);
    pb::RewardRequest all;
    all.set_type(pb::RewardRequest::REWARD_TYPE_MAIL);
    // With an id of 0, all letters are opened together.
    all.set_id(0);
    device.ask(api::GetReward, all);
    EXPECT_EQ(me.info().coin(), 500);
    device.ask(api::GetReward, all);
    EXPECT_EQ(device.error, 9204);
    // The same request was refused while the coins were still inside. Now that they are taken, the
    // letter goes and only the greeting is left.
    device.ask(api::HandleMail, remove);
    EXPECT_EQ(me.mails_size(), 1);
}

TEST_F(Economy, LoggingInDayAfterDayIsRewardedOnceADay)
{
    join(player());
    // Claims the reward for the given day of an unbroken row of logins and returns the error, 0 if
    // it was paid.
    const auto claim = [&](int day) {
        pb::RewardLoginRequest request;
        request.set_type(1);
        request.set_value(day);
        device.ask(api::ActivityPB, request);
        return device.error;
    };
    EXPECT_EQ(claim(2), 9005);
    EXPECT_EQ(claim(1), 0);
    EXPECT_EQ(claim(1), 9001);
    now += 24 * 60 * 60;
    EXPECT_EQ(claim(2), 0);
    // Two days on from the second claim, so one day went by without a login. The row is broken:
    // the third day is refused and the first can be claimed anew.
    now += 2 * 24 * 60 * 60;
    EXPECT_EQ(claim(3), 9005) << "a day was missed";
    EXPECT_EQ(claim(1), 0);
}

TEST_F(Economy, ForgedRequestsGainNothing)
{
    auto& me = join(player()
                        .withLevel(40)
                        .withCoins(1'000'000)
                        .withDiamonds(1'000'000)
                        .withStage(10119)
                        .withItem(100005, 10)
                        .withItem(150001, 10));
    // The night must have begun before the revival at the end can be asked for. It is started
    // here, ahead of the comparisons, since it changes the record.
    device.ask(api::HeavenEndlessStartFight);
    const auto refused = [&](const char* forgery, const auto& entry, auto request) {
        // The whole record is copied and compared, so a refused request may leave no trace
        // anywhere in it, not only in the purse. The clock stands still, so no energy comes back
        // in between.
        const server::Player before = me;
        device.ask(entry, request);
        EXPECT_NE(device.error, 0) << forgery;
        EXPECT_TRUE(google::protobuf::util::MessageDifferencer::Equals(before, me)) << forgery;
    };

    pb::CardStarUpgradeRequest star;
    star.set_card_type(1);
    star.set_star(1);
    star.set_spend_coin(rules().starUpgrades.get(1).coin_cost);
    // Naming the second currency is what matters, even with 0: the request then holds two kinds of
    // payment, and the correct sum in coins doesn't save it.
    star.set_spend_cash(0);
    refused("paid out of two purses, one of them empty", api::CardStarUpgrade, star);

    pb::SectionSweepRequest sweep;
    sweep.set_section_id(10101);
    sweep.set_num(1);
    for (int twin = 0; twin < 2; ++twin) sweep.add_join_cards()->set_card_type(1);
    refused("a hero who fights twice at once", api::SectionSweep, sweep);
    sweep.mutable_join_cards()->RemoveLast();
    // At two energy each, 2^30 fights would already cost 2^31, one more than an int can hold. The
    // product would turn negative and look affordable.
    sweep.set_num(1 << 30);
    refused("more fights than energy can count", api::SectionSweep, sweep);
    sweep.set_num(1);
    // The same request with one hero and one fight goes through, so the two refusals before it
    // were due to the numbers and not to something else in it.
    device.ask(api::SectionSweep, sweep);
    EXPECT_EQ(device.error, 0) << "an honest one";

    pb::DoTaskRequest task;
    task.set_task_id(3);
    task.set_num(1);
    refused("a win that was only told", api::DoTask, task);

    pb::SellBagItemRequest sale;
    sale.set_item_id(100005);
    // A negative number would add to the stack, 11 is one more than the player has, and the
    // smallest int has no positive counterpart, so turning its sign around would not work.
    for (const int num : {-1, 11, std::numeric_limits<int>::min()}) {
        sale.set_num(num);
        refused("goods that aren't there", api::SellItemRequest, sale);
    }

    pb::ArenaStartFightRequest duel;
    duel.add_player()->set_rank(-1);
    duel.add_player();
    refused("an opponent beyond the top", api::ArenaStartFight, duel);

    pb::HeavenEndlessReviveRequest revival;
    revival.set_count(1);
    revival.set_cash(5);
    device.ask(api::HeavenEndlessRevive, revival);
    EXPECT_EQ(device.error, 0);
    // The revival for 5 diamonds was accepted once. Sent again with the same count and price it no
    // longer fits, because the server knows that one has taken place.
    refused("the first price for the second time", api::HeavenEndlessRevive, revival);
}

TEST_F(Economy, AFullPurseStaysFull)
{
    constexpr int most = std::numeric_limits<int>::max();
    auto& me = join(player().withCoins(most).withMail("奖励", {{Reward::COIN, 0, 500, ""}}));
    pb::RewardRequest open;
    open.set_type(pb::RewardRequest::REWARD_TYPE_MAIL);
    device.ask(api::GetReward, open);
    EXPECT_EQ(device.error, 0);
    // 500 more would leave the range of an int and come out negative. The purse stays at its
    // limit, and the letter still opens without an error.
    EXPECT_EQ(me.info().coin(), most);
}

TEST_F(Economy, TheShopTakesItsOwnPrice)
{
    auto& me = join(player().withDiamonds(1000));
    pb::StorePurchaseRequest request;
    request.set_id(10001);
    request.set_num(3);
    request.set_cash(3);
    device.ask(api::ShopPurchase, request);
    EXPECT_NE(device.error, 0);
    // The price is reckoned from the rules, and the client's sum has to match it exactly; the 3
    // diamonds offered above didn't.
    const int price = 3 * rules().store.get(10001).cash;
    request.set_cash(price);
    EXPECT_EQ(device.ask(api::ShopPurchase, request).items(0).num(), 3);
    EXPECT_EQ(count(me, 10001), 3);
    EXPECT_EQ(me.info().cash(), 1000 - price);
    // Price and number are both negative and fit each other, so a comparison of the two would let
    // them pass. The number itself has to be refused.
    request.set_num(-3);
    request.set_cash(-price);
    device.ask(api::ShopPurchase, request);
    EXPECT_NE(device.error, 0) << "buying less than nothing would earn diamonds";

    const auto& ticket = rules().store.get(20001);
    // The times below are written for this end of the offer. Should the rules change, the test
    // stops here instead of failing further down for no visible reason.
    ASSERT_EQ(ticket.discount_end_time, define::Date::find("2035-12-31 23:59:59"));
    now = engine::Clock::time({2035, 12, 31, 23, 59, 59});
    request.set_id(ticket.id);
    request.set_num(1);
    request.set_cash(ticket.cash_discount_price);
    device.ask(api::ShopPurchase, request);
    EXPECT_EQ(device.error, 0) << "an offer holds until its last second";
    // One second later the same request at the same price is refused, so the end belongs to the
    // offer and the second after it doesn't.
    ++now;
    device.ask(api::ShopPurchase, request);
    EXPECT_NE(device.error, 0);
}

TEST_F(Economy, ADrawIsFreeNowAndThenAndElseCostsItsPrice)
{
    auto& me = join(player().withCoins(50'000));
    pb::DrawLotteryRequest free;
    free.set_coin_price(0);
    free.set_is_free_coin(1);
    free.set_coin_unit(0);
    EXPECT_EQ(device.ask(api::LotteryQuest, free).items_size(), 1);
    // The free draw is used up by the first request. Sent again, it is refused rather than
    // charged.
    device.ask(api::LotteryQuest, free);
    EXPECT_NE(device.error, 0);

    const auto terms = device.ask(api::LotListQuest);
    pb::DrawLotteryRequest paid;
    paid.set_coin_price(terms.coin_price());
    paid.set_is_free_coin(0);
    paid.set_coin_unit(10);
    const auto prizes = device.ask(api::LotteryQuest, paid);
    EXPECT_EQ(prizes.items_size(), 10);
    // cost_coin is the change of the purse and therefore negative, which is why it is added.
    EXPECT_EQ(me.info().coin(), 50'000 + prizes.cost_coin());

    (*me.mutable_items())[20002] = 3;
    // Three tickets pay for three of the ten draws, and coins for the other seven. The reply tells
    // in item_num how many tickets went.
    const int saved = me.info().coin();
    EXPECT_EQ(device.ask(api::LotteryQuest, paid).item_num(), 3);
    EXPECT_EQ(me.info().coin(), saved - 7 * terms.coin_price()) << "tickets go first";
    EXPECT_EQ(count(me, 20002), 0);
    // After the time that the terms named, the free draw is back.
    now += terms.coin_free_time_seconds();
    EXPECT_EQ(device.ask(api::LotListQuest).is_free_coin(), 1);
}

TEST_F(Economy, AHeroWhoIsThereAlreadyIsDrawnAsSouls)
{
    SamplePlayer sample = player().withItem(20001, 900);
    // Gives the player every hero that can be drawn, so whichever one comes up is there already.
    // The sample is changed in place, hence no assignment.
    for (const auto& [id, prize] : rules().lotteries)
        if (prize.type == pb::DefineItemPB::TYPE_CARD)
            sample.withHero(rules().cards.get(prize.reward_id).card_type);
    auto& me = join(sample);
    pb::DrawLotteryRequest paid;
    paid.set_ticket_price(1);
    paid.set_is_free_ticket(0);
    paid.set_ticket_unit(10);
    std::map<int, int> souls;
    // Fifty times ten draws use 500 of the 900 tickets, which is enough for heroes to turn up
    // among the prizes.
    for (int draws = 0; draws < 50; ++draws) {
        const auto reply = device.ask(api::LotteryQuest, paid);
        for (const auto& prize : reply.items()) {
            EXPECT_NE(prize.type(), pb::DefineItemPB::TYPE_CARD);
            if (prize.type() == pb::DefineItemPB::TYPE_ITEM && prize.item_id() > 100'000 &&
                prize.item_id() < 100'034)
                souls[prize.item_id()] += prize.num();
        }
    }
    // If no souls had come, the loop below would run over nothing and prove nothing.
    EXPECT_FALSE(souls.empty());
    // Souls are summed up over all replies, but a stack in the bag ends at limit::stack, so a
    // larger sum shows only as a full stack.
    for (const auto& [soul, num] : souls) EXPECT_EQ(count(me, soul), std::min(num, limit::stack));
}

TEST_F(Economy, PetsHearTheCallOfTheirElementAndLikeToEat)
{
    auto& me = join(player().withItem(130001, 999).withItem(140001, 2));
    pb::PetSummonRequest call;
    auto& material = *call.add_itemlist();
    material.set_item_id(130001);
    material.set_num(88);
    // The 999 pieces cover eleven calls of 88. The loop ends early once the server has no other
    // pet to send; running out of material would be another error and fail the next line.
    for (int tries = 0; tries < 20 && device.error != 8005; ++tries)
        device.ask(api::PetSummon, call);
    EXPECT_EQ(device.error, 8005) << "all pets of the element have come";
    ASSERT_EQ(me.info().petlist_size(), 2);

    auto& pet = *me.mutable_info()->mutable_petlist(0);
    // Low enough to leave room, so that the meal can be seen in the mood.
    pet.set_mood(30);
    pb::PetFeedRequest feed;
    feed.set_pet_id(pet.pet_id());
    feed.set_item_id(140001);
    feed.set_num(1);
    EXPECT_GT(device.ask(api::PetFeed, feed).mood_after(), 30);
    EXPECT_EQ(count(me, 140001), 1);
}

TEST_F(Economy, AGoddessComesForHerToysAndWearsTheBestRunes)
{
    SamplePlayer sample = player().withCoins(1'000'000);
    // Exactly the toys for one goddess. After she has come there are none left for the next, which
    // is what 9401 below tells.
    for (const auto& toy : rules().goddesses.get("12").material) sample.withItem(toy.id, toy.num);
    auto& me = join(sample);
    // The list is counted from 0 and the types from 1, so type 2 is the second entry.
    const auto stateOf = [&](int type) {
        return device.ask(api::GoddessList).goddessinfo(type - 1).states();
    };
    // Lock means that she could be called, since her toys are all there. Lack means that some are
    // missing, and Unlock that she has come.
    EXPECT_EQ(stateOf(2), pb::GoddessInfo::Lock);
    EXPECT_EQ(stateOf(3), pb::GoddessInfo::Lack);
    pb::GoddessInfoRequest call;
    call.set_id(12);
    device.ask(api::GoddessSummon, call);
    EXPECT_EQ(stateOf(2), pb::GoddessInfo::Unlock);
    call.set_id(22);
    device.ask(api::GoddessSummon, call);
    EXPECT_EQ(device.error, 9401) << "the toys are gone";
    EXPECT_EQ(me.runes_size(), 1) << "she brings one along";
    // Takes away the rune she brought, so that the eight below are the only ones to choose from.
    me.clear_runes();

    for (int star = 1; star <= 8; ++star) {
        auto& rune = *me.add_runes();
        rune.set_rune_id(star);
        // The stars end at 5, so runes 5 to 8 are equal. With one slot the first of them is taken.
        rune.set_star(std::min(star, 5));
        rune.set_sid(std::to_string(star));
    }
    pb::RuneAutoWearRequest dress;
    dress.set_type(2);
    EXPECT_THAT(device.ask(api::RuneAutoWear, dress).rune_sid_on(), ElementsAre("5"))
        << "she has but one slot";
    // At level 15 she has six slots. The four runes with five stars go in, then those with four
    // and three, and runes 1 and 2 are left over.
    me.mutable_goddesses(1)->set_level(15);
    EXPECT_THAT(device.ask(api::RuneAutoWear, dress).rune_sid_on(),
                UnorderedElementsAre("5", "6", "7", "8", "4", "3"));
    pb::RuneRequest rune;
    rune.set_sid("1");
    device.ask(api::RuneUpgrade, rune);
    EXPECT_EQ(device.error, 7002) << "without pieces";
    device.ask(api::RuneResolve, rune);
    EXPECT_GT(me.rune_pieces().at(1), 0);
    // Worn runes are no longer in this list: of eight, six are worn and one was broken up, which
    // leaves rune 2.
    EXPECT_EQ(me.runes_size(), 1);
}

TEST_F(Economy, WhatPetsEatMakesNoRunes)
{
    constexpr int snack = 140001;
    auto& me = join(player().withItem(snack, 5));
    pb::BagItemUseRequest use;
    use.set_item_id(snack);
    use.set_num(1);
    device.ask(api::UseItemRequest, use);
    // The item can be fed but not used. The refusal must leave the stack whole and must not
    // produce a rune, though the request itself is well formed.
    EXPECT_EQ(device.error, 7001);
    EXPECT_EQ(count(me, snack), 5);
    EXPECT_EQ(me.runes_size(), 0);
}

TEST_F(Economy, ATreasureBoxHoldsOneOfItsPrizes)
{
    join(player().withItem(60001, 5));
    pb::BagItemUseRequest open;
    open.set_item_id(60001);
    open.set_num(5);
    const auto reply = device.ask(api::UseItemRequest, open);
    // Five boxes give five lines, one for each box, and num() is what is left of the stack.
    EXPECT_EQ(reply.reward_list_size(), 5);
    EXPECT_EQ(reply.num(), 0);
}

TEST_F(Economy, TheWinnerInTheArenaTakesThePlace)
{
    auto& me = join(player().withLevel(20).withDiamonds(100));
    // A second player on the same server, placed by hand at 90, so that the third in the lobby is
    // known.
    player().join(server, "rival").mutable_arena()->set_rank(90);
    const auto lobby = device.ask(api::ArenaPlayerList);
    ASSERT_EQ(lobby.player_list_size(), 4);
    const auto& opponent = lobby.player_list(2);
    ASSERT_EQ(opponent.rank(), 90);
    const auto begun = challenge(lobby, 2);
    ASSERT_EQ(device.error, 0);
    const auto& company = begun.player(1).join_cards();
    ASSERT_EQ(company.size(), 2) << "without a line-up of the arena's own the campaign's goes";
    EXPECT_GT(company[1].card_equip_size(), 0) << "heroes fight as they are";

    now += 30;
    const auto ended = reportVictory(begun);
    EXPECT_EQ(ended.player(0).rank(), opponent.rank());
    // The winner takes place 90. As he held none himself, there is nothing to swap, and the loser
    // moves down by one.
    EXPECT_EQ(ended.player(1).rank(), 91) << "whoever had no place has none to give for it";
    challenge(lobby, 2);
    EXPECT_EQ(device.error, 4406) << "without a rest";
    pb::ArenaResetTimeRequest reset;
    reset.set_reset_cash(lobby.reset_cash());
    // The rest can be bought off for the sum that the lobby named, and after that the waiting time
    // is 0.
    device.ask(api::ArenaResetTime, reset);
    EXPECT_EQ(me.info().cash(), 100 - lobby.reset_cash());
    EXPECT_EQ(device.ask(api::ArenaPlayerList).buffer_time(), 0);
}

TEST_F(Economy, NothingIsPaidForWhatFindsNoRoom)
{
    constexpr int points = 100'000;
    auto& me = join(player().withLevel(60));
    me.mutable_arena()->set_score(points);
    me.mutable_tower()->set_honour(points);
    // Looks for a ware whose first reward is a thing that goes into the bag, fills that stack to
    // the limit and returns the ware's key. The reference stays good, because the key belongs to
    // the shared rules.
    const auto fill = [&me](const auto& goods) -> const std::string& {
        const auto found = std::ranges::find_if(goods, [](const auto& one) {
            return one.second.reward_list.at(0).type == pb::DefineRewardItem::PROP;
        });
        (*me.mutable_items())[found->second.reward_list.at(0).id] = limit::stack;
        return found->first;
    };
    pb::ScoreRedeemRequest score;
    const auto& wanted = fill(rules().scoreRewards);
    score.set_id(std::stoi(wanted));
    score.set_num(1);
    score.set_score_cost(rules().scoreRewards.get(wanted).price);
    device.ask(api::ArenaBuyScoreItem, score);
    // The room is looked at before the points are taken, so they are all still there.
    EXPECT_EQ(device.error, 6603);
    EXPECT_EQ(me.arena().score(), points);

    pb::HeavenRushTowerExchangeHonorShopGoodsRequest honour;
    const auto& dreamt = fill(rules().honourGoods);
    honour.set_index(std::stoi(dreamt));
    honour.set_price(rules().honourGoods.get(dreamt).price);
    device.ask(api::HeavenRushTowerExchangeHonorShopGoods, honour);
    EXPECT_EQ(device.error, 6603);
    EXPECT_EQ(me.tower().honour(), points);

    constexpr int toolbox = 70015, stones = 50001; // a hundred
    (*me.mutable_items())[toolbox] = 1;
    (*me.mutable_items())[stones] = limit::stack - 99;
    pb::BagItemUseRequest open;
    open.set_item_id(toolbox);
    open.set_num(1);
    device.ask(api::UseItemRequest, open);
    EXPECT_EQ(device.error, 6603);
    EXPECT_EQ(me.items().at(toolbox), 1);
}

TEST_F(Economy, WhoReportsAFightTheNextMorningHasRestedLongAgo)
{
    constexpr int road = 1000101, mercenary = 1001, aNight = 8 * 60 * 60;
    auto& me = join(player().withLevel(50).withStage(10119).withLineUp({mercenary}));
    pb::StartFightRequest start;
    start.set_section_id(road);
    start.add_join_cards()->set_card_type(mercenary);
    const auto begun = device.ask(api::StartFight, start);
    now += aNight;
    // The clock has gone on to the morning, so the report carries that time, while the fight
    // itself lasted one minute.
    auto report = reportOf(begun, 60);
    // No health left: she has fallen and would normally have to rest before the next fight.
    report.mutable_join_cards(0)->set_current_hp(0);
    sign(report, begun.timestamp());
    device.ask(api::EndFight, report);
    EXPECT_EQ(device.error, 0);
    // The rest is counted from the night of the fight. Counted from the arrival of the report, it
    // would hold her back now.
    device.ask(api::StartFight, start);
    EXPECT_EQ(device.error, 0) << "she has fallen, but last night";

    pb::ArenaStartFightRequest challenge;
    const auto lobby = device.ask(api::ArenaPlayerList);
    *challenge.add_player() = lobby.player_list(3);
    *challenge.add_player() = lobby.current_player();
    const int started = device.ask(api::ArenaStartFight, challenge).timestamp();
    now += aNight;
    // Put together by hand because this duel was lost, while reportVictory() reports a win. No win
    // flag is set, and the signed text ends in 0.
    pb::ArenaEndFightRequest duel;
    *duel.add_player() = lobby.current_player();
    *duel.add_player() = lobby.player_list(3);
    duel.set_play_second(60);
    duel.set_timestamp(started + 60);
    // The heroes are signed in the order in which they stood, the mercenary first and the main
    // hero, 1, last.
    duel.set_verify(server::sha1(fmt::format("{}&{}&60&{}&{}&{}&{}|1&&0", started, started + 60,
                                             me.info().player_id(), me.info().user_id(),
                                             device.session.ticket(), mercenary)));
    EXPECT_EQ(device.ask(api::ArenaEndFight, duel).buffer_time(), 0);
    EXPECT_EQ(device.error, 0);
}

// Many never open the arena's own line-up.
TEST_F(Economy, WhoHasNoLineUpInTheArenaDefendsWithTheCampaigns)
{
    join(player()).mutable_arena()->set_rank(50);
    auto& rival = player().withLineUp({1003, 1005}).join(server, "rival");
    rival.mutable_arena()->set_rank(49);
    // Takes away only the arena's line-up; that of the campaign, with its two heroes, remains.
    rival.mutable_formation()->clear_arena();
    const auto opponents = device.ask(api::ArenaPlayerList).player_list();
    const auto found = std::ranges::find(opponents, 49, &pb::ArenaPlayerPB::rank);
    ASSERT_NE(found, opponents.end());
    // The two from the campaign and the main hero, who is always part of the company.
    EXPECT_EQ(found->join_cards_size(), 3);
}

TEST_F(Economy, AVictoryUsesATryOfTheDayOnWhichItsFightBegan)
{
    constexpr int elite = 20201, road = 1000101;
    auto& me = join(player().withLevel(50).withStage(10319).withEnergy(200).withItem(150001, 9));
    // Starts with the main hero alone and returns the reply, which win() needs later to build and
    // sign its report.
    const auto begin = [&](int section) {
        pb::StartFightRequest start;
        start.set_section_id(section);
        start.add_join_cards()->set_card_type(1);
        return device.ask(api::StartFight, start);
    };
    const auto win = [&](const pb::StartFightResponse& begun) {
        auto report = reportOf(begun, 50);
        report.set_win_flag(1);
        report.set_star(3);
        sign(report, begun.timestamp());
        device.ask(api::EndFight, report);
        return device.error;
    };
    for (const int section : {elite, road}) {
        // Thirty seconds before midnight. With the minute added below, the report arrives thirty
        // seconds into the new day.
        now = server::startOfDay(now) + 24 * 60 * 60 - 30;
        const auto begun = begin(section);
        EXPECT_EQ(device.error, 0);
        now += 60;
        EXPECT_EQ(win(begun), 0);
        // The victory belongs to the day before, so the tries of the new day are all unused.
        EXPECT_EQ(me.sections().at(section).times(), 0) << section;
    }

    now += 60;
    me.mutable_info()->set_vip(1);
    const int tries = rules().vips.get(1).weep_count;
    ASSERT_GT(tries, rules().sections.get(elite).timesPerDay) << "VIPs have more";
    // This fight begins while tries are still left, and the sweeps below use up all of them before
    // its report comes.
    const auto last = begin(elite);
    now += 60;
    pb::SectionSweepRequest sweep;
    sweep.set_section_id(elite);
    sweep.set_num(tries);
    sweep.add_join_cards()->set_card_type(1);
    device.ask(api::SectionSweep, sweep);
    EXPECT_EQ(device.error, 0);
    EXPECT_EQ(win(last), 4011) << "the sweeps were quicker";
    // The late victory was refused and hasn't been added, so the count stands at the limit and not
    // above it.
    EXPECT_EQ(me.sections().at(elite).times(), tries);
}

TEST_F(Economy, ADefeatGivesItsEnergyBackOnce)
{
    auto& me = join(player().withLevel(50).withStage(10319).withEnergy(100));
    pb::StartFightRequest start;
    start.set_section_id(10101);
    start.add_join_cards()->set_card_type(1);
    const auto begun = device.ask(api::StartFight, start);
    now += 50;
    auto report = reportOf(begun, 50);
    sign(report, begun.timestamp());
    for (int i = 0; i < 3; ++i) {
        device.ask(api::EndFight, report);
        EXPECT_EQ(device.error, 0);
        // Of 100, the defeat keeps one and gives back the rest. The same report sent three times
        // gives it back only the first time, and the later answers are no errors.
        EXPECT_EQ(me.info().energy(), 99);
    }
    // One second less makes it another report, though of the same fight. It isn't a repetition any
    // more, so it is refused instead of answered from memory.
    report.set_play_second(49);
    sign(report, begun.timestamp());
    device.ask(api::EndFight, report);
    EXPECT_NE(device.error, 0);
    EXPECT_EQ(me.info().energy(), 99);
}

TEST_F(Economy, TheRoadsOfHellOpenOneAfterAnother)
{
    auto& me = join(player().withLevel(40).withStage(10119));
    pb::CityListRequest chapter;
    chapter.set_type(3);
    chapter.set_chapter_id(7);
    const auto cities = device.ask(api::CityList, chapter);
    ASSERT_EQ(cities.cities_size(), 6);
    EXPECT_EQ(cities.stars(), 10 * 3) << "of the main fights";
    // Lists the open roads of the first city as the server sees them, from the top down.
    const auto roads = [&] {
        pb::FloorListRequest city;
        city.set_city_id(cities.cities(0).city().city_id());
        const auto reply = device.ask(api::FloorList, city);
        std::vector<int> open;
        for (const auto& floor : reply.floors())
            for (const auto& road : floor.sections())
                if (road.can_play()) open.push_back(road.define_section().section_id());
        return open;
    };
    EXPECT_THAT(roads(), ElementsAre(1000101));
    pb::StartFightRequest start;
    start.set_section_id(1000101);
    start.add_join_cards()->set_card_type(1001);
    const auto begun = device.ask(api::StartFight, start);
    EXPECT_EQ(device.error, 0);
    auto report = reportOf(begun, 0);
    // The hero comes home without health, so this is a defeat after which she needs a rest.
    report.mutable_join_cards(0)->set_current_hp(0);
    sign(report, begun.timestamp());
    device.ask(api::EndFight, report);
    EXPECT_EQ(device.error, 0);
    const auto tryAgain = [&] {
        device.ask(api::StartFight, start);
        return device.error;
    };
    EXPECT_EQ(tryAgain(), 4025) << "the road is still open, but she has fallen";
    // An hour is enough for her to recover, and the road was open all the time.
    now += 60 * 60;
    EXPECT_EQ(tryAgain(), 0);
    // Writes the victory straight into the record, with one use of the day. That closes this road
    // until tomorrow and opens the next.
    me.mutable_sections()->at(1000101).set_won(true);
    me.mutable_sections()->at(1000101).set_times(1);
    EXPECT_EQ(tryAgain(), 4011) << "a road is won once a day";
    EXPECT_THAT(roads(), ElementsAre(1000101, 1000102));

    // Gives back the day's try, so that the refusal below can only be due to the floor.
    me.mutable_sections()->at(1000101).set_times(0);
    pb::SectionSweepRequest sweep;
    sweep.set_section_id(1000101);
    sweep.set_num(1);
    sweep.add_join_cards()->set_card_type(1);
    device.ask(api::SectionSweep, sweep);
    EXPECT_EQ(device.error, 4012) << "its floor isn't cleared";
    // Marks the other roads of the floor as won, skipping numbers that the rules don't know. Only
    // then may the floor be swept.
    for (const int road : {1000102, 1000103, 1000104, 1000105})
        if (rules().sections.contains(road)) (*me.mutable_sections())[road].set_won(true);
    device.ask(api::SectionSweep, sweep);
    EXPECT_EQ(device.error, 0);
}

TEST_F(Economy, TheMonthCardBringsThirtyLettersHoweverSeldomThePlayerComes)
{
    constexpr int hour = 60 * 60, day = 24 * hour;
    auto& me = join(player());
    const auto mails = [&] { // but for that of the month's recharges
        // Counted by title, because the purchase itself brings another letter that has nothing to
        // do with the card.
        return std::ranges::count(device.ask(api::ShowMail).mailinfo(), "月亮的包裹",
                                  &pb::MailInfo::title);
    };
    // Nine in the morning of the next day, a fixed hour of purchase, so the later questions can be
    // placed before or after that hour.
    now = server::startOfDay(now, 1) + 9 * hour;
    const auto& [id, card] = *std::ranges::find_if(
        rules().iaps, [](const auto& entry) { return entry.second.pack_level == pack::monthCard; });
    pb::ProductPurchaseRequest order;
    order.set_id(card.id);
    order.set_rmb_num(static_cast<int>(card.new_price));
    pb::ValidatePurchaseRequest receipt;
    receipt.set_sid(device.ask(api::PurchaseDiamond, order).sid());
    receipt.set_receipt("paid");
    device.ask(api::PurchaseValidate, receipt);
    EXPECT_EQ(mails(), 0) << "the first day's diamonds came with the card";
    now += 10 * day + 6 * hour;
    // It is three in the afternoon, ten days after the purchase. One letter has come for each
    // morning since, though nobody asked for them in between.
    EXPECT_EQ(mails(), 10) << "he was away";
    now += 19 * day;
    EXPECT_EQ(mails(), 29);
    now += day;
    // The thirtieth and last letter comes on the thirtieth day after the purchase. More than
    // thirty times 24 hours have passed by then, and the card must not end before it.
    EXPECT_EQ(mails(), 30) << "though it is later in the day than he bought it";
    EXPECT_THAT(me.mails(0).content(), HasSubstr("最后"));
    now += 5 * day;
    // Five days later there are still thirty, so the card has run out.
    EXPECT_EQ(mails(), 30);
}

TEST_F(Economy, OnMondaysTheArenaRewardsAlsoWhoWasLateToTell)
{
    constexpr int hour = 60 * 60, day = 24 * hour;
    auto& me = join(player().withLevel(20));
    const auto mails = [&] { return device.ask(api::ShowMail).mailinfo_size(); };
    const std::int64_t monday = server::lastMondayNoon(now) + 7 * day;
    for (const bool inTime : {true, false}) {
        // The first round starts at eleven, an hour before the rewards are given, the second a
        // week later at one, when they have been given.
        now = monday + (inTime ? -hour : 7 * day + hour);
        me.mutable_arena()->set_rank(5);
        me.mutable_arena()->clear_ready();
        // Also asks the server for the mails, so a letter that is due by now is counted before the
        // fight begins.
        const int before = mails();
        const auto begun = challenge(device.ask(api::ArenaPlayerList), 0);
        now += 2 * hour;
        // inTime counts as 1 or 0. Noon has passed only in the first round, and the letter is for
        // place 5, as the victory isn't known yet.
        EXPECT_EQ(mails(), before + inTime) << "for the place that the server knew of";
        reportVictory(begun);
        ASSERT_EQ(device.error, 0);
        EXPECT_LT(me.arena().rank(), 5);
        // The fight ended before noon, so the better place would have counted. A second letter
        // makes up for it; a fight after noon brings none.
        EXPECT_EQ(mails(), before + 2 * inTime) << "for the better one";
        if (!inTime) continue;
        const auto& whole =
            rules().rankRewards.get(define::RankReward::arenaKey(me.arena().rank()));
        // Both letters together hold exactly what the better place is worth, so the second brings
        // the difference and not the whole once more.
        EXPECT_EQ(me.mails(0).reward_list(0).num() + me.mails(1).reward_list(0).num(),
                  whole.reward_list.at(0).num);
    }
}

TEST_F(Economy, APaidPackIsDeliveredOnceHoweverOftenTheReceiptComes)
{
    auto& me = join(player().withDiamonds(0));
    const auto& goods = rules().iaps.get(2);
    pb::ProductPurchaseRequest order;
    order.set_id(2);
    order.set_rmb_num(1);
    device.ask(api::PurchaseDiamond, order);
    EXPECT_EQ(device.error, 5001) << "at the client's own price";
    order.set_rmb_num(static_cast<int>(goods.new_price));
    pb::ValidatePurchaseRequest receipt;
    receipt.set_sid(device.ask(api::PurchaseDiamond, order).sid());
    receipt.set_receipt("paid");
    device.ask(api::PurchaseValidate, receipt);
    const int diamonds = me.info().cash();
    // At least the amount of the pack, since a recharge may bring other gifts as well.
    EXPECT_GE(diamonds, goods.new_amount);
    EXPECT_EQ(me.info().accumulatedrecharge(), goods.new_price);
    // The store may hand over the same receipt again. It is answered without an error, so that the
    // client can finish, but nothing is added.
    device.ask(api::PurchaseValidate, receipt);
    EXPECT_EQ(device.error, 0);
    EXPECT_EQ(me.info().cash(), diamonds);
}

TEST_F(Economy, APackCountsTwiceOnlyTheFirstTimeAndIsOfferedAccordingly)
{
    auto& me = join(player().withDiamonds(0));
    constexpr int level = 1;
    // The first round expects a pack that counts twice, the later ones the plain pack of the same
    // level.
    for (const int times : {2, 1, 1}) {
        const auto packs = device.ask(api::RechargeDiamond);
        std::vector<int> offered;
        for (const auto& pack : packs.product_list())
            if (pack.pack_level() == level) offered.push_back(pack.id());
        // The doubled pack and the plain one must not be offered side by side, nor may the level
        // vanish once the first is used.
        ASSERT_EQ(offered.size(), 1u);
        const auto& goods = rules().iaps.get(offered[0]);
        EXPECT_EQ(goods.first_multiple, times);

        pb::ProductPurchaseRequest order;
        order.set_id(goods.id);
        order.set_rmb_num(static_cast<int>(goods.new_price));
        pb::ValidatePurchaseRequest receipt;
        receipt.set_sid(device.ask(api::PurchaseDiamond, order).sid());
        receipt.set_receipt("paid");
        const int before = me.info().cash();
        device.ask(api::PurchaseValidate, receipt);
        // What is delivered follows from the pack that was offered in this round: twice the amount
        // at first, then once.
        EXPECT_EQ(me.info().cash() - before, times * goods.original_amount);
    }
}

// Whoever pays twice while his first receipt is on its way gets twice what he was promised.
TEST_F(Economy, APackHoldsWhatItWasOrderedFor)
{
    auto& me = join(player().withDiamonds(0));
    const auto offer = std::ranges::find_if(
        rules().iaps, [](const auto& entry) { return entry.second.first_multiple > 1; });
    const auto& goods = offer->second;
    pb::ProductPurchaseRequest order;
    order.set_id(goods.id);
    order.set_rmb_num(static_cast<int>(goods.new_price));
    const int first = device.ask(api::PurchaseDiamond, order).sid();
    // Ordered before the first receipt has been shown, so the doubled pack is still on offer and
    // this order is accepted too.
    const int second = device.ask(api::PurchaseDiamond, order).sid();
    pb::ValidatePurchaseRequest receipt;
    receipt.set_receipt("paid");
    for (const int sid : {first, second}) {
        receipt.set_sid(sid);
        device.ask(api::PurchaseValidate, receipt);
    }
    // Each order keeps the terms under which it was placed, so both count doubled.
    EXPECT_EQ(me.info().cash(), 2 * goods.first_multiple * goods.original_amount);
    device.ask(api::PurchaseDiamond, order);
    EXPECT_EQ(device.error, 5001) << "it isn't offered any more";
}

TEST_F(Economy, TheWorldBossIsAtHomeTwiceADayAndRewardsTheBrave)
{
    auto& me = join(player().withLevel(40));
    auto today = device.ask(api::WorldBossList).boss_list(0);
    // Whether he is at home at the fixture's time depends on the rules. If he isn't, the refusal
    // of an early hunt is tried, and then the clock goes to his arrival.
    if (today.open_countdown()) {
        pb::WorldBossStartFightRequest early;
        early.set_id(today.id());
        device.ask(api::WorldBossStartFight, early);
        EXPECT_EQ(device.error, 4525);
        now += today.open_countdown();
        today = device.ask(api::WorldBossList).boss_list(0);
    }
    EXPECT_EQ(today.open_countdown(), 0);
    pb::WorldBossStartFightRequest start;
    start.set_id(today.id());
    const auto begun = device.ask(api::WorldBossStartFight, start);
    ASSERT_EQ(device.error, 0);

    now += 9;
    reportHunt(begun, 9);
    pb::RewardRequest claim;
    claim.set_type(pb::RewardRequest::REWARD_TYPE_WORLD_BOSS);
    device.ask(api::GetReward, claim);
    EXPECT_EQ(device.error, 9600) << "places can still change";
    EXPECT_NE(device.ask(api::WorldBossRankList).accept_reward_status(), 0);

    // Nine seconds of the visit were used above, so 91 are left. The hunt takes 60 and ends 31
    // seconds before he leaves.
    now += today.close_countdown() - 100;
    const auto late = device.ask(api::WorldBossStartFight, start);
    now += 60 * 60;
    reportHunt(late, 60);
    const auto ranking = device.ask(api::WorldBossRankList);
    // Twice 50. The second report came after the visit, but its own times lie inside it.
    EXPECT_EQ(ranking.exploit(), 100) << "it was over in time, whenever it is told";
    EXPECT_EQ(ranking.accept_reward_status(), 0);
    ASSERT_EQ(ranking.player_list_size(), 3);
    EXPECT_EQ(ranking.player_list(0).exploit(), 150) << "the house hunts along";
    EXPECT_EQ(ranking.player_list(1).player_id(), me.info().player_id());
    EXPECT_GT(device.ask(api::GetReward, claim).reward_list_size(), 0);
    device.ask(api::GetReward, claim);
    EXPECT_EQ(device.error, 9601);

    now += 17 * 60 * 60;
    // By now another visit counts, so the old sum no longer shows and there is nothing to claim
    // for it.
    EXPECT_EQ(device.ask(api::WorldBossRankList).exploit(), 0) << "the next event begins anew";
    device.ask(api::GetReward, claim);
    EXPECT_EQ(device.error, 9600);

    awaitWorldBoss();
    start.set_id(device.ask(api::WorldBossList).boss_list(0).id());
    // A visit lasts 30 minutes, so this hunt starts 50 seconds before its end. It takes 60 and is
    // over ten seconds too late.
    now += 30 * 60 - 50;
    const auto tooLate = device.ask(api::WorldBossStartFight, start);
    now += 60;
    reportHunt(tooLate, 60);
    EXPECT_EQ(device.ask(api::WorldBossRankList).exploit(), 0) << "he had gone";

    awaitWorldBoss();
    start.set_id(device.ask(api::WorldBossList).boss_list(0).id());
    const auto last = device.ask(api::WorldBossStartFight, start);
    // Another visit has begun before the report of the last one is sent. It brings a letter of
    // thanks but must not add to the new event.
    awaitWorldBoss();
    const int mails = me.mails_size();
    reportHunt(last, 60);
    EXPECT_EQ(me.mails_size(), mails + 1) << "the city is grateful whenever it hears of it";
    EXPECT_EQ(device.ask(api::WorldBossRankList).exploit(), 0);
}

TEST_F(Economy, WhoIsFourthAgainstTheWorldBossGetsNothing)
{
    auto& me = join(player().withLevel(40));
    awaitWorldBoss();
    me.mutable_boss()->set_event(now);
    // Planted directly, for the visit that has just begun. It leaves him behind the three who are
    // rewarded.
    me.mutable_boss()->set_exploit(49);
    now += 30 * 60;
    const auto ranking = device.ask(api::WorldBossRankList);
    EXPECT_EQ(ranking.exploit(), 49);
    // The visit is over and the places are final, yet the status still says no, and the claim is
    // refused just as one that comes too early.
    EXPECT_NE(ranking.accept_reward_status(), 0);
    pb::RewardRequest claim;
    claim.set_type(pb::RewardRequest::REWARD_TYPE_WORLD_BOSS);
    device.ask(api::GetReward, claim);
    EXPECT_EQ(device.error, 9600);
}

TEST_F(Economy, TheNightInWhichSummerBeginsIsAnHourShorterForTheHuntAsWell)
{
    // Central European time, in which the clocks go from two to three on the last Sunday of March,
    // in 2020 the 29th.
    const Zone there("CET-1CEST,M3.5.0,M10.5.0/3");
    now = 1'585'422'000; // 2020-3-28, 20:00
    auto& me = join(player().withLevel(40));
    me.mutable_boss()->set_event(now);
    me.mutable_boss()->set_exploit(1000);
    constexpr int hour = 60 * 60;
    now += 5 * hour; // until one
    // By the clock it is eleven hours from one until noon, but the hour after two is left out that
    // night, so only ten pass.
    EXPECT_EQ(device.ask(api::WorldBossList).boss_list()[0].open_countdown(), 10 * hour);
    EXPECT_EQ(device.ask(api::WorldBossList).boss_list()[1].open_countdown(), 34 * hour);
    // Eight hours later the clock shows ten, not nine. The evening's reward can still be fetched,
    // as the next visit begins at noon.
    now += 8 * hour; // until ten
    pb::RewardRequest claim;
    claim.set_type(pb::RewardRequest::REWARD_TYPE_WORLD_BOSS);
    device.ask(api::GetReward, claim);
    EXPECT_EQ(device.error, 0);
}

TEST_F(Economy, TheListBeginsWithTheWorldBossWhoComesNext)
{
    join(player().withLevel(40));
    const auto list = [&] { return device.ask(api::WorldBossList).boss_list(); };
    now = define::Date{2020, 12, 30, 13}.at(0); // and on into the new year
    awaitWorldBoss();
    const int firstId = list()[0].id();
    for (int event = 0; event < 4; ++event) { // of two days
        ASSERT_EQ(list()[0].open_countdown(), 0);
        EXPECT_EQ(list()[0].close_countdown(), 30 * 60);
        // Kept from before he leaves, to be compared with whoever heads the list afterwards.
        const int here = list()[0].id();
        const std::time_t seconds = now;
        const int evening = std::localtime(&seconds)->tm_hour == 20;
        const int tomorrow = list()[1].id();
        now += 30 * 60;
        const auto next = list();
        if (evening) {
            EXPECT_EQ(next[0].id(), tomorrow);
        }
        EXPECT_EQ(next[0].id() != here, evening) << "each stays for a day";
        // After the evening visit come noon tomorrow and noon the day after, 24 hours apart. After
        // the one at noon come this evening and tomorrow noon, 16 hours apart.
        EXPECT_EQ(next[1].open_countdown() - next[0].open_countdown(),
                  evening ? 24 * 60 * 60 : 16 * 60 * 60);
        now += next[0].open_countdown();
    }
    EXPECT_NE(list()[0].id(), firstId);
}

TEST_F(Economy, WhoTakesASecondDeviceCallsOffOneFightADay)
{
    auto& me = join(player().withLevel(50).withStage(10119).withEnergy(200).withLineUp({1001}));
    // Logs in again while a fight is open, as a second device would, and asks for the player. That
    // calls the fight off.
    const auto flee = [&] {
        device.enter(me);
        device.ask(api::PlayerInfoExt);
        EXPECT_EQ(device.error, 0);
    };
    // Starts a fight with one mercenary, lets the given seconds pass and then flees from it.
    const auto fight = [&](int section, int seconds = 0) {
        pb::StartFightRequest start;
        start.set_section_id(section);
        start.add_join_cards()->set_card_type(1001);
        device.ask(api::StartFight, start);
        EXPECT_EQ(device.error, 0);
        now += seconds;
        flee();
    };
    constexpr int road = 1000101;
    for (const int day : {1, 2}) {
        fight(road);
        EXPECT_EQ(me.hell().fights(), 0) << "it never took place";
        device.ask(api::HeavenEndlessStartFight);
        flee();
        // The road before it had used the one flight that is free each day, and the moon shares
        // that allowance, so this night counts.
        EXPECT_EQ(me.moon().fights(), 1) << "on day " << day;
        EXPECT_TRUE(me.fight().left()) << "its report still counts";
        const int energy = me.info().energy();
        fight(10101);
        // The energy comes back although the day's free flight is used, so the campaign isn't
        // bound by it.
        EXPECT_EQ(me.info().energy(), energy) << "the campaign has no tries";
        now += 24 * 60 * 60;
    }
    // A minute before midnight. The first fight lasts 120 seconds and is left a minute after
    // midnight, the second begins then.
    now = server::startOfDay(now, 1) - 60;
    fight(road, 120);
    fight(road);
    // The first flight is charged to the day on which its fight began, so the new day's is still
    // free for the second one.
    EXPECT_EQ(me.hell().fights(), 0) << "the one before midnight was yesterday's";
}

TEST_F(Economy, AStageThatIsGoneLocksNobodyOut)
{
    auto& me = join(player().withLevel(40));
    (*me.mutable_sections())[999].set_won(true);
    // Section 999 isn't in the rules. The record has both a victory and an open fight there, as if
    // the stage had been removed since.
    me.mutable_fight()->set_section_id(999);
    device.ask(api::PlayerInfoExt);
    EXPECT_EQ(device.error, 0);
    // The open fight is dropped on login, since it could never be finished; the victory stays and
    // must not disturb the list below.
    EXPECT_FALSE(me.has_fight());
    pb::CityListRequest chapter;
    chapter.set_type(3);
    chapter.set_chapter_id(7);
    device.ask(api::CityList, chapter);
    EXPECT_EQ(device.error, 0);
}

TEST_F(Economy, TheMoonIsGuardedOnceANightAndOnceMoreForDiamonds)
{
    auto& me = join(player().withLevel(30).withDiamonds(100));
    pb::HeavenEndlessBuyChallengeTimeRequest night;
    night.set_num(1);
    night.set_cash(20);
    // In the first round the second night is sold, in the next round that bought night is played
    // and a further one is refused.
    for (const int refusal : {0, 4011}) {
        device.ask(api::HeavenEndlessStartFight);
        EXPECT_EQ(device.error, 0);
        // No try is left, as the night that has just begun used it.
        device.ask(api::HeavenEndlessStartFight);
        EXPECT_EQ(device.error, 4405);
        device.ask(api::HeavenEndlessBuyChallengeTime, night);
        EXPECT_EQ(device.error, refusal);
    }
    me.mutable_info()->set_vip(1);
    device.ask(api::HeavenEndlessBuyChallengeTime, night);
    EXPECT_EQ(device.error, 0) << "VIPs buy as many as they like";
}

// Its report may have waited on the device until the next day.
TEST_F(Economy, ANightOnTheMoonIsRewardedForTheDayOnWhichItBegan)
{
    constexpr int waves = 23, coinsPerWave = 500;
    auto& me = join(player().withLevel(30));
    // Four hours before the week begins. Twelve hours later it is Monday morning, with a new day
    // and a new week.
    now = server::startOfWeek(now) - 4 * 60 * 60; // on a Sunday evening
    const int started = device.ask(api::HeavenEndlessStartFight).timestamp();
    now += 12 * 60 * 60;
    const int mails = me.mails_size();
    pb::HeavenEndlessEndFightRequest report;
    report.set_win_flag(1);
    report.set_waves(waves);
    report.set_play_second(100);
    report.set_timestamp(started + 100);
    // Heroes and waves of cards have no part in this report, so two fields stay empty; the win
    // flag and the number of waves end the text.
    report.set_verify(server::sha1(fmt::format("{}&{}&100&{}&{}&{}&&&1&{}", started, started + 100,
                                               me.info().player_id(), me.info().user_id(),
                                               device.session.ticket(), waves)));
    const auto tonight = device.ask(api::HeavenEndlessEndFight, report).heavenendlessitem();
    ASSERT_EQ(device.error, 0);
    EXPECT_EQ(tonight.best_waves(), waves);
    // The night belongs to the day before: nothing is entered for today, today's try is unused and
    // there is no place in the new week's ranking. Only the best result is kept.
    EXPECT_EQ(tonight.current_waves(), 0);
    EXPECT_EQ(tonight.challenge_times(), 1);
    EXPECT_EQ(tonight.current_rank(), 0) << "of a new week";
    ASSERT_EQ(me.mails_size(), mails + 1);
    // 23 waves at 500 coins make 11,500. The stones are for full tens only, so two of them bring
    // 12.
    EXPECT_THAT(me.mails(mails).DebugString(), HasSubstr(std::to_string(waves * coinsPerWave)));
    ASSERT_EQ(me.mails(mails).reward_list_size(), 2);
    EXPECT_EQ(me.mails(mails).reward_list(1).num(), 12) << "six stones for ten waves";
}

TEST_F(Economy, ABetterNightOnTheMoonIsRewardedAfterTheFirst)
{
    auto& me = join(player().withLevel(30));
    const auto earned = [&](int waves) {
        // Sets the waves of the night directly and returns the numbers of what is paid for them:
        // coins first, then stones.
        me.mutable_moon()->set_waves(waves);
        const auto reply = device.ask(api::HeavenEndlessReward);
        std::vector<int> nums;
        for (const auto& line : reply.reward_list()) nums.push_back(line.num());
        return nums;
    };
    EXPECT_THAT(earned(12), ElementsAre(6000, 6));
    EXPECT_THAT(earned(12), IsEmpty());
    EXPECT_EQ(device.error, 9601);
    // Only what is new is paid: 31 waves are worth 15,500 coins and 18 stones, less the 6,000 and
    // 6 that were paid for 12 waves.
    EXPECT_THAT(earned(31), ElementsAre(9500, 12)) << "nobody pays for a second night in vain";
}

TEST_F(Economy, TriesThatWereBoughtOutlastMidnight)
{
    auto& me = join(player().withLevel(50).withDiamonds(1000).withItem(30001, 4));
    // The tries that are left, as the server tells them, in the order moon, tower, arena, hell.
    const auto left = [&] {
        pb::HeavenRushTowerRankListRequest ladder;
        ladder.set_from_rank(1);
        ladder.set_to_rank(1);
        const auto tower = device.ask(api::HeavenRushTowerRankList, ladder);
        pb::CityListRequest hell;
        hell.set_chapter_id(7);
        return std::array{device.ask(api::HeavenEndless).heavenendlessitem().challenge_times(),
                          tower.player_info().data().remain_challenge_times(),
                          device.ask(api::ArenaPlayerList).remain_times(),
                          device.ask(api::CityList, hell).challenge_times()};
    };
    const auto granted = left();
    // Uses up what the day grants, so that what shows up below has been bought. In hell one is
    // left on purpose.
    me.mutable_moon()->set_fights(granted[0]);
    me.mutable_tower()->set_fights(granted[1]);
    me.mutable_arena()->set_fights(granted[2]);
    me.mutable_hell()->set_fights(granted[3] - 1); // one of the day's is never used

    pb::HeavenEndlessBuyChallengeTimeRequest night;
    night.set_num(1);
    night.set_cash(moon::nightCash);
    device.ask(api::HeavenEndlessBuyChallengeTime, night);
    pb::HeavenRushTowerQuickPurchaseRequest refill;
    refill.set_cash(tower::challengesCash);
    device.ask(api::HeavenRushTowerQuickPurchase, refill);
    for (const int scene : {pb::BagItemScene::Arena, pb::BagItemScene::Hell}) {
        pb::BagItemUseRequest token;
        token.set_item_id(30001);
        token.set_num(2);
        token.set_scene(scene);
        device.ask(api::UseItemRequest, token);
        EXPECT_EQ(device.error, 0);
    }
    // One night, a whole refill of the tower and two for each pair of tokens. Hell has three, with
    // the one that was left over.
    EXPECT_THAT(left(), ElementsAre(1, tower::challenges, 2, 3));
    // The day's own tries are gone, so these two fights use up bought ones.
    me.mutable_tower()->set_fights(me.tower().fights() + 2);

    now += 24 * 60 * 60;
    // Each has the new day's grant plus what remained of the bought ones. The unused try in hell
    // has lapsed: it is two more and not three.
    EXPECT_THAT(left(), ElementsAre(granted[0] + 1, granted[1] + tower::challenges - 2,
                                    granted[2] + 2, granted[3] + 2));
    now += 24 * 60 * 60;
    EXPECT_THAT(left(), ElementsAre(granted[0] + 1, granted[1] + tower::challenges - 2,
                                    granted[2] + 2, granted[3] + 2))
        << "the day's own don't pile up";
}

TEST_F(Economy, TheFirstRechargeBringsMoreInTheFirstWeek)
{
    constexpr int day = 24 * 60 * 60;
    auto& me = join(player());
    me.mutable_info()->set_accumulatedrecharge(6);
    // A copy from before the first claim. It is put back below, so that both claims start from the
    // same state and differ only in the day.
    const server::Player fresh = me;
    const auto rewards = [&] {
        pb::RewardLoginRequest claim;
        claim.set_type(9);
        claim.set_value(0);
        return device.ask(api::ActivityPB, claim).reward_list_size();
    };
    now += 6 * day;
    EXPECT_EQ(rewards(), 5);
    me = fresh;
    now += day;
    // A week has passed since the player joined. The reward is still there but has shrunk from
    // five things to three.
    EXPECT_EQ(rewards(), 3);
}

TEST_F(Economy, TheBoardRenewsAtTwoInTheMorningInChina)
{
    join(player().withLevel(12));
    const auto accept = [&] {
        pb::AcceptQuestRequest request;
        request.set_quest_id(20001);
        device.ask(api::AcceptQuest, request);
        return device.error;
    };
    EXPECT_EQ(accept(), 0);
    // 20,000 seconds are 5 hours, 33 minutes and 20 seconds, which lead from 20:26:40 to two
    // o'clock. One second less, and the quest is still the one already accepted.
    now += 20'000 - 1; // it is 20:26:40
    EXPECT_EQ(accept(), 4105);
    ++now;
    EXPECT_EQ(accept(), 0);

    pb::QuestUnlockRequest unlock;
    unlock.set_quest_id(20010); // for level 35
    // The price of 0 isn't what the refusal is about: the player is at level 12, and diamonds
    // can't replace the missing levels.
    unlock.set_unlock_cash(0);
    device.ask(api::QuestUnlock, unlock);
    EXPECT_EQ(device.error, 4104) << "only growing opens it";
}

TEST_F(Economy, AQuestThatWasPaidForIsRewardedAfterTwoAsWell)
{
    auto& me = join(player().withLevel(12).withDiamonds(100));
    pb::AcceptQuestRequest accept;
    accept.set_quest_id(20001);
    device.ask(api::AcceptQuest, accept);
    pb::DoQuestRequest pay;
    pay.set_quest_id(20001);
    pay.set_cash(rules().quests.get(20001).cash);
    device.ask(api::DoQuest, pay);
    EXPECT_EQ(me.info().cash(), 100 - pay.cash());
    // The board has been renewed since the quest was paid for. The reward must still be given, or
    // the diamonds would be lost.
    now += 20'000; // it is past two
    pb::RewardQuestRequest claim;
    claim.set_quest_id(20001);
    EXPECT_FALSE(device.ask(api::RewardQuset, claim).reward_list().empty());
    now += 24 * 60 * 60;
    // After the late reward the quest is free again on the next board.
    device.ask(api::AcceptQuest, accept);
    EXPECT_EQ(device.error, 0);
}

TEST_F(Economy, AStoryQuestLeadsToTheNext)
{
    join(player().withLevel(10).withStage(10119));
    pb::QuestListRequest stories;
    stories.set_type(1);
    // The story quest that the list shows at present, or 0 if there is none.
    const auto current = [&] {
        const auto reply = device.ask(api::QuestList, stories);
        for (const auto& quest : reply.throwawaylist())
            if (quest.info().isshow()) return quest.quest_id();
        return 0;
    };
    const int first = current();
    ASSERT_NE(first, 0);
    pb::RewardQuestRequest claim;
    claim.set_quest_id(first);
    device.ask(api::RewardQuset, claim);
    EXPECT_NE(device.error, 0) << "it was not even accepted";
    pb::AcceptQuestRequest accept;
    accept.set_quest_id(first);
    device.ask(api::AcceptQuest, accept);
    ASSERT_EQ(device.error, 0);
    for (const auto& [key, task] : rules().quests.get(first).complete_tasks) {
        pb::DoTaskRequest done;
        // The number of the task follows a prefix of five characters, which is skipped.
        done.set_task_id(std::atoi(task.task_id.c_str() + 5));
        done.set_id(task.id);
        done.set_num(task.total);
        device.ask(api::DoTask, done);
    }
    const auto reply = device.ask(api::RewardQuset, claim);
    EXPECT_EQ(device.error, 0);
    // The reply to the claim brings the next quest with it, and it is the same one that the list
    // shows afterwards.
    EXPECT_EQ(reply.throwawaylist(0).quest_id(), current());
    EXPECT_NE(current(), first);
}

// The quest before often hands out what the next one asks to use, and who doesn't use it at once?
TEST_F(Economy, TheStoryCountsWhatWasDoneBeforeItAskedForIt)
{
    constexpr int hellsFirstRoad = 1000101;
    // Each call brings a new player onto the same server, so the names are numbered. The counter
    // lives in the lambda, which is why it is mutable.
    auto tasksDoneBy = [&, number = 0](const SamplePlayer& sample) mutable {
        const std::string name = "reader" + std::to_string(++number);
        auto& me = sample.join(server, name);
        device.enter(me, name);
        // Set after joining, so only the level changes. Asking the sample for level 50 would bring
        // skills along, and those would count as tasks done.
        me.mutable_info()->set_level(50); // without the skills of that level
        std::set<int> done;
        for (const auto& [id, row] : rules().quests) {
            if (row.type != pb::DefineQuestItem::TYPE_THROWAWAY) continue;
            pb::AcceptQuestRequest accept;
            accept.set_quest_id(row.quest_id);
            device.ask(api::AcceptQuest, accept);
            pb::QuestDetailRequest detail;
            detail.set_quest_id(row.quest_id);
            const auto quest = device.ask(api::QuestDetail, detail).throwawayitem();
            // The quest was accepted a moment ago and nothing has been done since. If it can be
            // rewarded already, something from before was counted.
            if (quest.info().canrewarded()) done.insert(quest.info().tasks(0).task_id());
            (*me.mutable_quests())[row.quest_id].set_rewarded(true);
        }
        return done;
    };
    EXPECT_THAT(tasksDoneBy(player()), IsEmpty());
    // A second star that the hero had from the beginning wasn't raised by the player, so it
    // doesn't fulfil the task.
    EXPECT_THAT(tasksDoneBy(player().withHero(1006, 2)), IsEmpty()) << "he came with both stars";
    EXPECT_THAT(tasksDoneBy(player()
                                .withStage(10101)
                                .withStage(hellsFirstRoad)
                                .withSkill(1, 2)
                                .withSkill(2, 1)
                                .withStar(2)
                                .withPet(9001)
                                .withGoddess(3)),
                UnorderedElementsAre(task::win, task::winHell, task::learn, task::train,
                                     task::raiseStar, task::callPet, task::callGoddess));
}

TEST(SamplePlayer, StandsInTheCityWithAllThatItWasGiven)
{
    Client client(
        player().withLevel(20).withHero(1003, 2).withCoins(777).withPet(9001).withItem(20001, 5));
    // The client's own copy, so these values have come from the server's record through the
    // replies at login.
    const PlayerInfo& me = app.GameSession->getPlayerInfo();
    EXPECT_EQ(client.scene().name(), "MainScene");
    EXPECT_EQ(me.level, 20);
    EXPECT_EQ(me.coin, 777);
    EXPECT_EQ(me.itemNum(20001), 5);
    EXPECT_EQ(me.getSlaveList().size(), 3u);
    EXPECT_EQ(client.player().info().nickname(), me.nickname);
}

TEST(Reports, ThatCanNeverCountAreRefusedForGood)
{
    server::Player player;
    pb::EndFightResponse reply;
    // Runs the given end of a fight through answerOnce() and returns the error of the refusal, or
    // 0 if there was none. Another exception would get past the catch and fail the test.
    const auto refusal = [&](const std::function<void()>& end) {
        try {
            server::answerOnce(player, pb::EndFightRequest(), reply, end);
        } catch (const server::Refusal& refused) {
            return refused.error;
        }
        return 0;
    };
    // An exception that isn't a refusal becomes one, with a number in the range about fights. So
    // does a refusal with a lower number, 1001, while 4013 comes through unchanged.
    EXPECT_GE(refusal([] { throw std::out_of_range("the stage is gone"); }),
              error::firstAboutFights);
    EXPECT_GE(refusal([] { server::refuse(1001); }), error::firstAboutFights);
    EXPECT_EQ(refusal([] { server::refuse(4013); }), 4013);
    EXPECT_EQ(refusal([] {}), 0);
}

TEST_F(Economy, WhatFindsNoRoomWaitsInOneLetter)
{
    const int stone = item::strengtheningStone;
    auto& me = join(
        player().withLevel(40).withStage(10119).withEnergy(200).withItem(item::sweepTicket, 20));
    const auto& stage = rules().sections.get(10101);
    for (const auto& reward : stage.sweepReward())
        if (reward.type == Reward::PROP) (*me.mutable_items())[reward.id] = limit::stack;
    (*me.mutable_items())[stone] = limit::stack - 1;
    const int letters = me.mails_size();
    pb::SectionSweepRequest sweep;
    sweep.set_section_id(10101);
    sweep.set_num(20);
    sweep.add_join_cards()->set_card_type(1);
    device.ask(api::SectionSweep, sweep);
    ASSERT_EQ(device.error, 0);
    EXPECT_EQ(count(me, stone), limit::stack);
    // Twenty fights bring many things without room, and all of them go into one letter.
    ASSERT_EQ(me.mails_size(), letters + 1);
    // Adds up the stones in the newest letter and makes sure that they stand in one line instead
    // of one for each time.
    const auto stones = [&] {
        int waiting = 0, lines = 0;
        for (const auto& gift : me.mails(0).reward_list())
            if (gift.id() == std::to_string(stone)) waiting += gift.num(), ++lines;
        EXPECT_EQ(lines, 1);
        return waiting;
    };
    const int won = stones();
    EXPECT_GT(won, 1);
    // Sent at the same moment as the sweep's leftovers, so it is added to that letter: no new one,
    // only a larger number.
    server::giveOrSend(rules(), me, Reward::PROP, stone, 3);
    EXPECT_EQ(stones(), won + 3);
    // A second later there is a new letter. giveOrSend() is given no time, so a request goes first
    // and lets the server see the new one.
    now += 1;
    device.ask(api::PlayerInfo);
    server::giveOrSend(rules(), me, Reward::PROP, stone, 2);
    EXPECT_EQ(me.mails_size(), letters + 2);
    EXPECT_EQ(stones(), 2);

    // Together with the two that wait already this would be limit::stack + 1, more than an empty
    // bag can take. It therefore goes into a letter of its own.
    server::giveOrSend(rules(), me, Reward::PROP, stone, limit::stack - 1);
    for (const int waiting : {limit::stack - 1, 2}) {
        me.mutable_items()->erase(stone);
        pb::RewardRequest open;
        open.set_type(pb::RewardRequest::REWARD_TYPE_MAIL);
        // The full letter is the newest, at 0, and the one with two stones lies behind it, at 1.
        // Opened letters stay in the list, so the index still fits in the second round.
        open.set_id(me.mails(waiting == 2).mail_id());
        device.ask(api::GetReward, open);
        EXPECT_EQ(count(me, stone), waiting) << "a letter that no bag could take";
    }
}
