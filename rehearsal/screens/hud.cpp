/*
 * Drives a Client to single moments of battle and hands them out as named paths, so that a fight
 * can be shown in the state a screen needs. Ordinary and moon fights go through enterFight, which
 * builds the scene, and then beginFight, which taps the story away and lets the fight run; the
 * world boss is reached through his lobby and the opening battle through its guide manager. The
 * steps share the global app, so cards, pet and random seed are set before the fight that uses
 * them. A third value in a path is its settling time.
 */
#include "Arena.pb.h"
#include "Fight.pb.h"
#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/campaign/EndlessStage.hpp"
#include "game/common/Random.hpp"
#include "game/hud/UIBattle.hpp"
#include "game/hud/UIBattleResult.hpp"
#include "game/hud/pvpBattleresult.hpp"
#include "game/player/GameData.hpp"
#include "game/player/LineUp.hpp"
#include "game/player/PetInfo.hpp"
#include "game/role/MonsterSprite.hpp"
#include "game/scenes/Opening.hpp"
#include "game/tutorial/BattleGuideManager.hpp"
#include "game/worldboss/WorldBoss.hpp"
#include "rehearsal/Fight.hpp"
#include "rehearsal/Opening.hpp"
#include "rehearsal/screens/Features.hpp"

#include <map>
#include <vector>

// A player who has come some way, with mercenaries and a pet, and the story before his fight.
static BattleScene& enterFight(Client& client, int section)
{
    // The four mercenaries and the pet named here are the ones the fight cards below refer to by
    // id, so the two lists have to change together.
    client.enterCity(player()
                         .withLevel(40)
                         .withHero(1003, 3, 38)
                         .withHero(1004, 2, 30)
                         .withHero(1005, 4, 40)
                         .withHero(1006, 1, 12)
                         .withPet(9001));
    // Each mercenary is given a slot from 1 to 4. Hero 1004 stands in slot 2, for example.
    app.GameSession->setPVEFightCards(
        {.pet_id = 9001, .slave_type = {{1003, 1}, {1004, 2}, {1005, 3}, {1006, 4}}});
    // The pet is looked up in the session, which is why the city has to be entered with pet 9001
    // first.
    app.GameSession->setPVEFightPet(app.GameSession->getPetInfo().getPet(9001));
    // A fixed seed makes the random draws start from the same place on each run, whatever was
    // shown before.
    Random::seed(1);
    // The moon section has a stage class of its own that takes no section id; other ids go to the
    // plain Stage.
    std::shared_ptr<Stage> stage = section == Consts::moon_section_id
                                       ? std::make_shared<EndlessStage>()
                                       : std::make_shared<Stage>(section);
    // The stage is moved into the scene, so the local pointer is empty from here on. Later code
    // reaches the stage through the scene.
    const auto scene = make<BattleScene>(std::move(stage), make<UIBattle>());
    client.loop().scenes.replace(scene);
    // The scene gets a moment as the current one before start() is called on it.
    client.pass(0.1);
    scene->start();
    // The local pointer ends here, so the reference is good only as long as something else, such
    // as the scene loop, holds the scene.
    return *scene;
}

// The story has been read.
static BattleScene& beginFight(Client& client, int section, double seconds)
{
    // The story's button is looked for afresh before each tap, so a dialog of any length is read
    // to its end, and a section without one goes straight on. The seconds count from the end of
    // the story.
    BattleScene& fight = enterFight(client, section);
    while (fight.find("nextBtn")) client.tap("nextBtn");
    client.pass(seconds);
    return fight;
}

// Makes a path for a fight that needs nothing but time. The section and seconds are copied into
// the lambda, since it runs long after this call has returned.
static ScreenPath hudOf(const char* name, int section, double seconds)
{
    return {name, [=](Client& client) { beginFight(client, section, seconds); }, 0.02};
}

// Puts a monster into a running fight, outside the stage's own spawning. The x is an offset from
// where the hero stands at that moment, not a place on the map: with the hero at 500 and x at 260
// the boss appears at 760, and 40 higher than he is.
static void addBoss(BattleScene& fight, int role, float x)
{
    const auto boss =
        make<MonsterSprite>(fight, RoleData(CardInfo::newByMonster(app.GameData->cards.get(role))));
    boss->setPosition(fight.getHero()->position() + Vec2{x, 40});
    fight.join(boss);
    // Joining the fight does not replace this call: the display is told of the newcomer
    // separately, after he has his place.
    fight.hud().onSpawn(*boss);
}

// The great bosses, one of each kind: their numbers change with the tables.
static std::vector<int> greatBosses()
{
    // Cards that share a model count as one kind. try_emplace keeps the first id met for a model
    // and ignores later ones, and the map's order makes the result sorted by model number.
    std::map<int, int> found; // by model
    for (const auto& [key, card] : app.GameData->cards) {
        const int id = define::Card::id(card.star, card.card_type);
        if (app.GameData->ifIsDaBoss(id)) found.try_emplace(card.model_icon.value(), id);
    }
    std::vector<int> bosses;
    for (const auto& [model, id] : found) bosses.push_back(id);
    return bosses;
}

// Needs at least two kinds of great boss in the tables, as at() throws when one is lacking. Only
// the first one's distance can be chosen; the second stands 2400 from the hero.
static void addGreatBosses(BattleScene& fight, float x)
{
    const std::vector<int> bosses = greatBosses();
    addBoss(fight, bosses.at(0), x);
    addBoss(fight, bosses.at(1), 2400);
}

// Two great bosses, more small ones than there is room for, a combo and somebody who has fallen.
static void showEverything(Client& client)
{
    // The moon section is used, five seconds in, with the pet and mercenaries that enterFight
    // brings.
    BattleScene& fight = beginFight(client, Consts::moon_section_id, 5);
    int small = 0;
    for (const auto& [key, card] : app.GameData->cards) {
        const int id = define::Card::id(card.star, card.card_type);
        // The counter moves only for cards that pass the first test, because && stops early. The
        // 40th match is still added and the 41st is not.
        if (app.GameData->ifIsxBoss(id) && ++small <= 40) addBoss(fight, id, 300);
    }
    addGreatBosses(fight, 260);
    // Damage equal to what the servant has left, so the number fits whatever he lost in the first
    // five seconds.
    fight.getServant(2)->setDamage(fight.getServant(2)->getCurrentHP(), false);
    client.pass(0.1);
    fight.pause(true); // until they have been introduced
    client.pass(2.5);
    // The combo is set after the long wait and followed by a short one, so that it is still fresh
    // when the screen is taken.
    fight.hud().setComboNum(27, *fight.getHero());
    client.pass(0.4);
}

static void tellMore(Client& client)
{
    // Leaves the crowded battle as the current scene, which the cast below relies on; a scene of
    // another type would make it throw std::bad_cast.
    showEverything(client);
    BattleScene& fight = dynamic_cast<BattleScene&>(client.scene());
    // The words come from section 10101 although the fight is on the moon; only the dialog is
    // borrowed. The empty second argument means nothing is to follow it.
    fight.hud().speak(define::Dialog::parse(app.GameData->sections.get(10101).getDialog()), {});
}

// Makes up the server's answer to a finished fight from the stage's own fighters and display
// rewards, so the result screen agrees with the fight behind it. The experience, coins and
// remaining attempts are fixed sample values.
static FightResult result(const BattleScene& fight, bool won)
{
    const auto reply = std::make_shared<pb::EndFightResponse>();
    for (const FightCard& card : fight.getStage().fighters()) {
        // The message owns the card that add_join_cards() appends; the reference is only used to
        // fill it in. The experience goes in after the copy, so that copyTo cannot overwrite it.
        pb::FightCardPB& learnt = *reply->add_join_cards();
        card.copyTo(learnt);
        learnt.set_delta_xp(40);
    }
    auto& loot = *reply->add_rewards()->add_enemy_rewards();
    for (const RewardRow& row : fight.getStage().section().getDisplayRewardItems()) {
        pb::DefineRewardItem& item = *loot.add_reward_list();
        // A row with a quality other than zero is sent as equipment, one with zero as a prop.
        item.set_type(row.quality ? pb::DefineRewardItem::EQPT : pb::DefineRewardItem::PROP);
        item.set_id(std::to_string(row.id));
        item.set_num(2);
    }
    reply->set_coinreward(5500);
    reply->set_remain_number(2);
    // Two stars are set whether the fight is won or lost, but the line about the missing star is
    // filled in only for a win.
    return {.won = won,
            .stars = 2,
            .lacking = won ? "三星条件：在60秒内获胜，主角生命高于九成" : "",
            .cards = fight.getStage().fighters(),
            .reply = reply};
}

// The overload that makes a path: it pauses a fight five seconds in and shows the made-up result
// on its display. The call inside passes a scene, which picks the other overload.
static ScreenPath result(const char* name, bool won)
{
    return {name,
            [won](Client& client) {
                BattleScene& scene = beginFight(client, 10101, 5);
                scene.pause(true);
                scene.hud().showResult(result(scene, won));
            },
            3.5};
}

static void showDuel(Client& client)
{
    // An ordinary fight serves as the background; only the result laid over it belongs to the
    // arena.
    BattleScene& scene = beginFight(client, 10101, 5);
    pb::ArenaEndFightResponse reply;
    reply.add_player()->set_nickname("打卡灯神");
    pb::ArenaPlayerPB& own = *reply.add_player();
    // The second entry carries the id of the player in the session, while the first has just a
    // nickname. That id is what tells the two apart.
    own.set_player_id(app.GameSession->getPlayerID());
    own.set_rank(128);
    openOver(scene.hud(), make<pvpBattleresult>(scene, true, reply));
}

// From the request on, until the first have fallen.
static void huntWorldBoss(Client& client)
{
    // Only two mercenaries and no pet come along, and the fight cards below match that.
    client.enterCity(player().withLevel(50).withHero(1003, 3, 48).withHero(1004, 4, 48));
    app.GameSession->setPVEFightCards({.pet_id = {}, .slave_type = {{1003, 1}, {1004, 2}}});
    waitForWorldBoss(client);
    auto& lobby = client.open<WorldBoss>();
    // Seeded after the lobby is open, so that whatever it draws while opening does not shift the
    // numbers the hunt begins with.
    Random::seed(1); // where he hides: whoever finds him first fells nobody else
    client.tap(lobby.get("btn_challange_1"));
    Fight fight(client);
    // Late in the day there may be no time left for it.
    while (client.scene().name() == "BattleScene" &&
           fight.scene().getStage().getActiveMonsters() > 44)
        fight.pass(0.5);
}

// A moment of the battle that opens the game.
static ScreenPath opening(const char* name, const char* step, double settle = 0.5)
{
    // Both the stored setting and the flag in app are set before the guide manager starts. The
    // step is kept as a bare pointer, so it must outlive the path, as the string literals below
    // do.
    return {name,
            [step](Client& client) {
                client.loop().settings.set("isStartGuideBattle", 1);
                app.isGuideBattle = true;
                app.BattleGuideManager->start({});
                client.pass(0.1); // the scene before may have been a battle as well
                playOpening(client, step);
            },
            settle};
}

std::vector<ScreenPath> hudScreens()
{
    // The dialog entry stops at enterFight, because beginFight would tap the story away. Entries
    // with a settling time of 0.02 are caught almost at once, since the fight goes on moving.
    return {
        {"UIBattleDialog", [](Client& client) { enterFight(client, 10101); }},
        hudOf("UIBattleStart", 10104, 3.2),
        hudOf("UIBattleDefend", 10101, 22),
        hudOf("UIBattleAttack", 10104, 16),
        hudOf("UIBattleBonus", 10103, 16),
        hudOf("UIBattleHell", 1000101, 16),
        hudOf("UIBattleMoon", Consts::moon_section_id, 20),
        {"UIBattleFull", showEverything, 0.02},
        {"UIBattleFullDialog", tellMore},
        {"UIBattleBoss",
         [](Client& client) {
             BattleScene& scene = beginFight(client, 10119, 6);
             // Here the first boss stands 300 from the hero, and the fight is not paused while
             // they come in.
             addGreatBosses(scene, 300);
             client.pass(1.5);
         },
         0.02},
        {"UIBattlePet",
         [](Client& client) {
             BattleScene& scene = beginFight(client, 10104, 14);
             // petSkill() is tried again as time passes until it reports success, so the 1.1
             // seconds count from the moment the skill really starts.
             client.passUntil([&scene] { return scene.petSkill(); });
             client.pass(1.1);
         },
         0.02},
        {"UIBattleCloseUp",
         [](Client& client) {
             BattleScene& scene = beginFight(client, 10104, 14);
             // The same way of waiting as for the pet: the attempt itself is the condition, and it
             // ends with the first one that succeeds.
             client.passUntil([&scene] { return scene.getHero()->useSkill(1); });
             client.pass(0.5);
         },
         0.02},
        {"UIBattleGoddess",
         [](Client& client) {
             BattleScene& scene = beginFight(client, 10101, 8);
             // The hero is put 300 beside the entry and the display is told so directly, which
             // spares the walk there.
             scene.getHero()->setPosition(scene.getHeroEntry()->position() + Vec2{300, 0});
             scene.hud().onNearEntry();
             client.pass(0.5);
         },
         0.02},
        {"UIBattlePause",
         [](Client& client) {
             beginFight(client, 10102, 6);
             client.tap("btn_pause");
         }},
        result("UIBattleResultWon", true),
        result("UIBattleResultLost", false),
        {"pvpBattleresult", showDuel},
        opening("OpeningGoddess", "battle_ui_2"),
        opening("OpeningCall", "battle_ui_3"),
        opening("OpeningStun", "mz_dialog_2"),
        opening("OpeningSkill", "main_skill_1"),
        opening("OpeningPet", "main_pet"),
        opening("OpeningBoss", "cy_dialog_3"),
        opening("OpeningResult", "battle_result", 3),
        {"UIBattleRevival",
         [](Client& client) {
             BattleScene& scene = beginFight(client, Consts::moon_section_id, 5);
             // The servant has to fall first; the time after it lets the display catch up before
             // his picture is tapped.
             scene.getServant(2)->setDamage(scene.getServant(2)->getCurrentHP(), false);
             client.pass(1.5);
             client.tap("img_hero_kuang_2");
         }},
        {"UIBattleMoonPause",
         [](Client& client) {
             beginFight(client, Consts::moon_section_id, 5);
             // The moon fight is paused through a differently named button than the ordinary one
             // above.
             client.tap("img_pause");
         }},
        {"UIWBBattle", huntWorldBoss, 0.02},
        {"UIWBBattleExit",
         [](Client& client) {
             huntWorldBoss(client);
             client.tap("btn_exit");
         }},
        {"UIWBBattleWon",
         [](Client& client) {
             huntWorldBoss(client);
             // The hunt can also end because the battle is over and its scene gone. The cast needs
             // the battle to be still there and throws otherwise.
             auto& scene = dynamic_cast<BattleScene&>(client.scene());
             scene.pause(true);
             scene.hud().showWorldBossResult({Consts::BattleResult::WinBossDead, true});
         },
         1.2},
        {"UIMoonBattleResult",
         [](Client& client) {
             BattleScene& scene = beginFight(client, Consts::moon_section_id, 5);
             // Paused first, so that the fight does not go on beneath the result.
             scene.pause(true);
             scene.hud().showMoonResult(23, 5);
         }},
    };
}
