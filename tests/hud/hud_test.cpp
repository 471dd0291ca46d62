/*
 * Plays fights through a driven client and checks what the screens show during and after them,
 * what they cost and where their buttons lead. A case sets up a player and enters a fight, mostly
 * through Begun, which starts a section, reads its story and waits until the fighting state is
 * reached. From there it damages roles directly or lets the fight play, and time moves on when the
 * case passes it. Results are often checked twice: in the state the running game holds, reached
 * through app, and in the player record that the client returns. The helpers that start a fight
 * must run before a Fight is built.
 */
#include "Arena.pb.h"
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/arena/arenaPlayer.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/campaign/UIMoonPlace.hpp"
#include "game/campaign/UIStageDetail.hpp"
#include "game/campaign/UIStageSelect.hpp"
#include "game/hud/UIBattle.hpp"
#include "game/hud/UIBattleResult.hpp"
#include "game/hud/UIMoonBattleResult.hpp"
#include "game/hud/pvpBattleresult.hpp"
#include "game/pieces/Goods.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/role/MonsterSprite.hpp"
#include "game/worldboss/WorldBossStage.hpp"
#include "rehearsal/Fight.hpp"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <string>

// A fight as the player sees and steers it, from the story to the way out.
namespace {

// The story is read with taps.
void read(Client& client)
{
    // The short wait gives a dialog the time to appear. Without one the loop ends at once, so this
    // may be called whether or not a story is running.
    client.pass(0.1);
    while (client.scene().find("nextBtn")) client.tap("nextBtn");
}

struct Begun : Fight
{
    // The base is built before the body runs, so the comma expression puts startFight first and
    // then hands the client on to Fight.
    Begun(Client& client, int section) : Fight((app.PveManager->startFight(section), client))
    {
        // The wait below taps nothing, so the opening story has to be read before it.
        read(client);
        client.passUntil([this] { return scene().getFightState(); });
    }
};

// Takes exactly the HP that is left and then hands over the Dead event itself, so the death
// doesn't depend on a blow in the fight.
void kill(RoleSprite& role)
{
    role.setDamage(role.getCurrentHP(), false);
    role.handleEvent(Events::Dead({}));
}

// Nobody gets far, so that the headquarters stays whole.
void sweep(Fight& fight)
{
    // Each round kills who is there and then lets time pass, which gives later monsters the chance
    // to appear and the fight the chance to find its outcome.
    while (!fight.scene().outcome()) {
        // The loop walks over a copy, because a death may change the scene's own list. Who is dead
        // already is skipped, so that nobody gets a second Dead event.
        for (RoleSprite* const role : std::vector(fight.scene().roles()))
            if (role->getRoleType() == Consts::RoleType::Monster && !role->isBuilding() &&
                !role->isDead())
                kill(*role);
        fight.pass(0.1);
    }
}

std::string text(const Client& client, const char* label)
{
    return client.get<engine::Label>(label).text();
}

TEST(Hud, ASkillIsCastWithATapAndCoolsDownOnTheFightsOwnTime)
{
    Client client(player().withLevel(40));
    Begun fight(client, 10101);
    // The slots are counted from 1 and active_skills from 0, so skill_2 belongs to index 1 below.
    const auto& slot = client.get("skill_2");
    const auto shows = [&slot] { return slot.get("skill_time").visible(); };
    const double coolDown =
        app.player().getMainCard().active_skills[1]->getDefineByID()->cd.value_or(1);
    client.tap(slot);
    client.pass(1.2);
    EXPECT_TRUE(shows());
    // The label rounds up: with a cooldown of 8, about 6.8 seconds are left after 1.2, and 7 is
    // expected.
    EXPECT_EQ(slot.get<engine::Label>("skill_time").text(), fmt::format("{}秒", coolDown - 1));

    fight.scene().pause(true);
    // A whole cooldown passes for the client while the fight is paused. A skill that ran on the
    // client's time would be ready by now.
    client.pass(coolDown);
    EXPECT_TRUE(shows()) << "a fight that stands still stops its skills as well";
    fight.scene().pause(false);
    // Part of the cooldown was over before the pause, so one more full length is enough to finish
    // it.
    client.pass(coolDown);
    EXPECT_FALSE(shows());
}

// How much the player has of everything that goes by this name, wherever it is kept.
int owned(const std::string& name)
{
    int all = 0;
    // Several ids can share one name, so the search goes through the whole table and adds up each
    // match instead of stopping at the first.
    for (const auto& [key, row] : app.GameData->items) {
        const int id = std::stoi(key);
        if (Goods::item(id).name != name) continue;
        // Skill books are kept apart from items and materials, by id and with a number of their
        // own. No entry means none owned.
        const auto book = app.player().getSkillBookList().find(id);
        all += app.player().itemNum(id) + app.player().materialNum(id);
        if (book != app.player().getSkillBookList().end()) all += book->second.num;
    }
    // Equipment has no number: each piece is an entry of its own and counts as one.
    for (const auto& [sid, piece] : app.player().getEquipList())
        all += Goods::equip(piece.equip_id).name == name;
    return all;
}

// From the map to the map, with taps alone.
TEST(Hud, AWonStageShowsItsStarsAndItsLootIsInTheBag)
{
    Client client(player().withLevel(20));
    client.tap(client.open<UIStageSelect>().getCurrentPage().button(0));
    client.awaitScreen<UIStageDetail>();
    client.tap("btn_begin");
    client.passUntilScene("BattleScene");
    // The case only lets time pass and reads. The story can interrupt the fight later on too, so
    // it is looked for in each round.
    while (!client.shown<UIBattleResult>()) {
        client.pass(0.5);
        read(client);
    }
    client.pass(3);
    const auto& result = *client.shown<UIBattleResult>();
    EXPECT_EQ(client.player().sections().at(10101).star(), 3);
    EXPECT_EQ(app.GameData->sections.get(10101).star, 3);
    EXPECT_TRUE(result.get("hero_1").visible());
    EXPECT_NE(text(client, "txt_exp_1"), "+0");
    EXPECT_NE(text(client, "gold_label"), "0");
    // This one is an ASSERT because the loop below would check nothing if the first place were
    // empty.
    ASSERT_TRUE(result.get("loot_1").visible());
    // Loot fills the places from the first on, so the first hidden one ends the list, and after
    // five there are no more.
    for (int i = 1; i <= 5 && result.get(fmt::format("loot_{}", i)).visible(); ++i) {
        const std::string name = text(client, fmt::format("lootname_{}", i).c_str());
        EXPECT_GT(owned(name), 0) << name;
    }

    client.tap("btn_next");
    client.passUntilScene("MainScene");
    client.awaitScreen<UIStageDetail>();
    client.tap("btn_begin");
    client.passUntilScene("BattleScene");
    // The stage after 10101 was fought without being picked on the map: the button had carried its
    // number over to the detail screen.
    EXPECT_EQ(dynamic_cast<BattleScene&>(client.scene()).getStage().section().getID(), 10102);
}

TEST(Hud, ALockedStageSaysWhatItTakes)
{
    // One level short: the player has level 5, and the toast names 6 as the level that opens the
    // next stage.
    Client client(player().withLevel(5).withStage(10108));
    Begun fight(client, 10109);
    sweep(fight);
    client.awaitScreen<UIBattleResult>();
    client.pass(1);
    client.tap("btn_next");
    client.pass(0.2);
    EXPECT_EQ(client.toast(), "6级解锁下一关");
    EXPECT_EQ(client.scene().name(), "BattleScene");
}

TEST(Hud, WhoIsOldEnoughForTheNextStageHearsThatHeLacksSomethingElse)
{
    // Level 30 rules out the level as the reason, so the toast has to be the general one that says
    // the conditions aren't met.
    Client client(player().withLevel(30).withStage(10101));
    Begun fight(client, 20201); // the next one wants all stars of its normal twin
    sweep(fight);
    client.awaitScreen<UIBattleResult>();
    client.pass(1);
    client.tap("btn_next");
    client.pass(0.2);
    EXPECT_EQ(client.toast(), "关卡开启条件不足。");
}

TEST(Hud, ALostStageLeadsBackToItOrToWhatMakesHeroesStronger)
{
    Client client(player().withLevel(10));
    // Read before the fight begins, because the start already takes energy.
    const int energy = app.player().energy;
    Begun fight(client, 10101);
    // The start takes more than a defeat costs in the end, and the rest comes back with the
    // result. With 20 points and a stage that takes 6, 14 would be left during the fight and 19
    // after it.
    EXPECT_LT(app.player().energy, energy - 1);
    kill(fight.hero());
    client.awaitScreen<UIBattleResult>();
    client.pass(1);
    EXPECT_EQ(app.player().energy, energy - 1) << "a defeat costs one point";
    EXPECT_EQ(client.player().info().energy(), energy - 1);
    EXPECT_FALSE(client.get("btn_next").visible());
    EXPECT_GT(client.get("heroBtn").x(), client.get("petBtn").x()) << "what is closed comes last";
    // The tap on the closed button must leave the scene as it is. Only the skill button leads out.
    client.tap("heroBtn");
    client.pass(0.2);
    EXPECT_EQ(client.scene().name(), "BattleScene");
    client.tap("skillBtn");
    client.passUntilScene("MainScene");
    // The session remembers which part of the main scene was asked for.
    EXPECT_EQ(app.GameSession->getEnterMainScentype(), Consts::BackToMainScene::SKILLSTRENGTHEN);
}

TEST(Hud, WhoLeavesFromThePauseReportsNothing)
{
    Client client(player().withLevel(10));
    Begun fight(client, 10101);
    const double before = fight.scene().time();
    client.tap("btn_pause");
    client.pass(0.5);
    EXPECT_GT(fight.scene().time(), before) << "the fight goes on below the question";
    client.tap("BtnCancel");
    EXPECT_FALSE(client.get("pauseimg").visible());
    client.tap("btn_pause");
    client.tap("BtnExit");
    client.passUntilScene("MainScene");
    // The fight is still open in the player's record, so leaving sent no result for it.
    EXPECT_TRUE(client.player().has_fight()) << "it was never heard of again";
}

TEST(Hud, ADeviceThatHaltsCostsNobodyTheFight)
{
    Client client(player().withLevel(10));
    Begun fight(client, 10101);
    const double before = fight.scene().time();
    // The clock jumps by 30 seconds without a frame between. The next frame must not hand that gap
    // on to the fight, which may move by less than half a second.
    client.clock().advance(30);
    client.pass(0.1);
    EXPECT_LT(fight.scene().time(), before + 0.5);
}

TEST(Hud, SmallBossesHaveBarsOfTheirOwnWhileThereIsRoom)
{
    Client client(player().withLevel(10));
    Begun fight(client, 10101);
    // Takes the first card that the game itself counts as a small boss, so the case isn't tied to
    // one card's number.
    const auto small = std::ranges::find_if(app.GameData->cards, [](const auto& entry) {
        return app.GameData->ifIsxBoss(define::Card::id(entry.second.star, entry.second.card_type));
    });
    const CardInfo card = CardInfo::newByMonster(small->second);
    std::vector<RoleSprite*> bosses;
    // Puts bosses next to the hero by hand. The HUD is told of each one after it has joined, and
    // the short step afterwards lets the bars follow with hardly any fighting done.
    const auto come = [&](int many) {
        for (int i = 0; i < many; ++i) {
            const auto boss = engine::make<MonsterSprite>(fight.scene(), RoleData(card));
            boss->setPosition(fight.hero().position() + engine::Vec2{400, 0});
            fight.scene().join(boss);
            fight.scene().hud().onSpawn(*boss);
            bosses.push_back(boss.get());
        }
        fight.pass(0.02);
    };
    // The bars all carry the same name and share a parent, so one of them is looked up and its
    // visible siblings of that name are counted.
    const auto bars = [&] {
        const auto& place = client.get("xBossHpBar").parent()->children();
        return std::ranges::count_if(
            place, [](const auto& bar) { return bar->name() == "xBossHpBar" && bar->visible(); });
    };
    come(7);
    EXPECT_EQ(bars(), 7);
    kill(*bosses[2]);
    fight.pass(0.02);
    EXPECT_EQ(bars(), 6);
    // Six bosses are left and forty join them. Of these 46 only 36 get a bar, which is all there
    // is room for.
    come(40);
    EXPECT_EQ(bars(), 36);
}

TEST(Hud, InTheEndlessNightDiamondsRaiseTheFallen)
{
    // Seven diamonds pay for the first revival, which costs five and leaves two. They can't pay
    // for the second, and then none may be taken.
    Client client(player().withLevel(30).withDiamonds(7));
    Begun fight(client, Consts::moon_section_id);
    // Kills the hero, waits until the countdown to his return shows, and then taps his portrait
    // and confirms the price.
    const auto pay = [&] {
        kill(fight.hero());
        client.pass(2);
        EXPECT_TRUE(client.get("Label_hero_time").visible());
        client.tap("img_head_di");
        client.pass(0.2);
        client.tap("confirmBtn");
        client.pass(0.3);
    };
    pay();
    EXPECT_EQ(app.player().cash, 2);
    EXPECT_EQ(client.player().info().cash(), 2);
    client.passUntil([&] { return !fight.hero().isDead(); });
    EXPECT_FALSE(client.get("Label_hero_time").visible());

    pay(); // five times as much
    EXPECT_EQ(client.toast(), "您的钻石数量不足");
    EXPECT_EQ(app.player().cash, 2);
    EXPECT_TRUE(fight.hero().isDead());
}

TEST(Hud, WhyAReportWasRefusedCanBeRead)
{
    Client client(player().withLevel(40));
    Begun fight(client, 10101);
    client.server().trouble.error = 4013;
    sweep(fight);
    // The error holds for the replies from here on, so it is lifted only after the toast has
    // proved that the report met it.
    client.passUntil([&client] { return !client.toast().empty(); });
    client.server().trouble.error = 0;
    // The scene stays for at least a second so that the reason can be read, and then leaves
    // without a tap.
    client.pass(1);
    EXPECT_EQ(client.scene().name(), "BattleScene");
    client.passUntilScene("MainScene");
}

TEST(Hud, ANightThatNobodyWatchesAnyMoreStillCounts)
{
    Client client(player().withLevel(30));
    Begun fight(client, Consts::moon_section_id);
    while (!client.shown<UIMoonBattleResult>()) {
        // Bounds the loop: if the night doesn't end by then, the case fails instead of running on.
        ASSERT_LT(fight.scene().time(), 310);
        for (RoleSprite* const role : std::vector(fight.scene().roles()))
            if (role->getRoleType() == Consts::RoleType::Monster && !role->isDead()) kill(*role);
        fight.pass(0.2);
    }
    // The result screen came although the fight itself has no outcome, and the waves were recorded
    // all the same.
    EXPECT_FALSE(fight.scene().outcome());
    EXPECT_GT(client.player().moon().waves(), 0);
    // Nobody taps anything on the result for 300 seconds, and the way home must still be found.
    client.pass(300);
    client.passUntilScene("MainScene");
}

TEST(Hud, DiamondsAreTakenOnlyForWhoStillLiesThere)
{
    Client client(player().withLevel(30).withDiamonds(100));
    Begun fight(client, Consts::moon_section_id);
    // Leaves the question for the diamonds open, so each use below can decide what happens to it.
    const auto ask = [&] {
        kill(fight.hero());
        client.pass(2);
        client.tap("img_head_di");
        client.pass(0.2);
    };
    const auto isBright = [&] { return client.get("skill_2").get("skill_cover").visible(); };
    ask();
    EXPECT_TRUE(client.scene().find("confirmBtn"));
    EXPECT_FALSE(isBright()) << "who lies there casts nothing";
    // Nobody paid this time: the hero gets up when his countdown is over.
    client.passUntil([&] { return !fight.hero().isDead(); });
    client.pass(0.1);
    EXPECT_TRUE(isBright());
    EXPECT_FALSE(client.scene().find("confirmBtn")) << "there is nothing left to pay for";

    ask();
    // The delay is set only around the tap, so it applies to the request that this tap sends and
    // not to later ones.
    client.server().trouble.delay = 3;
    client.tap("confirmBtn");
    client.server().trouble.delay = 0;
    const double paid = fight.scene().time();
    // Two of the three seconds of delay pass here, so the answer is still missing when the fight's
    // time is compared.
    client.pass(2);
    EXPECT_EQ(fight.scene().time(), paid) << "nothing is lost while the answer is on its way";
    client.passUntil([&] { return !fight.hero().isDead(); });
    // Only the second question was paid, at the price of a first revival: 100 - 5 = 95.
    EXPECT_EQ(client.player().info().cash(), 95);
}

TEST(Hud, ANightIsStoodWithDiamondsForTheFallen)
{
    Client client(player().withLevel(30).withDiamonds(5));
    Begun fight(client, Consts::moon_section_id);
    const auto& clock = client.get("Label_hero_time");
    kill(fight.hero());
    client.passUntil([&clock] { return clock.visible(); });
    client.tap("img_head_di");
    client.pass(0.2);
    client.tap("confirmBtn");
    client.passUntil([&] { return !fight.hero().isDead(); });
    EXPECT_EQ(client.player().info().cash(), 0);

    fight.play();
    client.awaitScreen<UIMoonBattleResult>();
    client.pass(0.5);
    EXPECT_EQ(text(client, "label_bo_num"),
              std::to_string(fight.scene().getStage().clearedWaves()));
    EXPECT_EQ(text(client, "label_rand_num"), "1");
    // Playing again doesn't start a fight at once but leads by way of the main scene to the screen
    // where a night is begun.
    client.tap("btn_again");
    client.passUntilScene("MainScene");
    client.awaitScreen<UIMoonPlace>();
}

TEST(Hud, WhoFindsTheWorldBossSeesHisExploitAndGoesHome)
{
    Client client(player().withLevel(40));
    meetWorldBoss(client);
    Fight fight(client);
    client.passUntil([&] { return fight.scene().getFightState(); });
    fight.pass(1);
    const int boss = dynamic_cast<WorldBossStage&>(fight.scene().getStage()).realBoss();
    // Only the role that carries the real boss's id is touched, and the others are passed over.
    // The copy keeps the loop valid when he dies.
    for (RoleSprite* const role : std::vector(fight.scene().roles())) {
        if (role->getRoleData().getRoleID() != boss) continue;
        // Taken before the first damage, since he is drawn lower until then.
        const float hidden = role->armature().scaleY();
        role->setDamage(1, false);
        fight.pass(0.1);
        EXPECT_GT(role->armature().scaleY(), hidden) << "the first scratch gives him away";
        kill(*role);
    }
    fight.play();
    EXPECT_EQ(text(client, "Label_myprice"), "50");
    // No tap is needed here. The exploit on the label and the one in the record must agree.
    client.passUntilScene("MainScene");
    EXPECT_EQ(client.player().boss().exploit(), 50);
}

TEST(Hud, ADuelEndsWithItsResultAndLeadsBackToTheArena)
{
    Client client(player().withLevel(30).withHero(1003, 2, 30));
    meetOpponent(client);
    // Copied before the fight, so the name is still at hand when the result is compared with it.
    const std::string opponent = app.GameSession->getArenaPlayers().players.front().nickname;
    Fight fight(client);
    // Either side may win: the panel to look at follows from the outcome, so the case doesn't
    // depend on the strength of the opponent.
    const bool won = fight.play().won;
    auto& result = client.awaitScreen<pvpBattleresult>();
    const auto& panel = result.get(won ? "win" : "fail");
    EXPECT_TRUE(panel.visible());
    EXPECT_NE(panel.get<engine::Label>("resultText").text().find(opponent), std::string::npos);
    client.pass(10);
    // Ten seconds after the result 170 are left, which fits a wait of 180 that is already running
    // down. The result itself stays until it is confirmed.
    EXPECT_NEAR(app.GameSession->getPvpResetTime(), 170, 1);
    client.tap("confirmBtn");
    client.passUntilScene("MainScene");
    EXPECT_EQ(app.GameSession->getEnterMainScentype(), Consts::BackToMainScene::PVP);
}

TEST(Hud, ADuelThatNobodyCameToLeadsHome)
{
    Client client(player().withLevel(30));
    meetOpponent(client);
    const Fight fight(client);
    // The result is shown directly, with an empty reply and no blow struck. The way home must then
    // be found without a tap.
    fight.scene().hud().showArenaResult(true, {});
    client.passUntilScene("MainScene");
}

} // namespace
