// Whatever the player asks for, the client knows afterwards what the server knows, without having
// to load it all again.

#include "game/App.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/account/Rewards.hpp"
#include "game/activity/ActivityRequests.hpp"
#include "game/arena/ArenaRequests.hpp"
#include "game/arena/arenaPlayer.hpp"
#include "game/arena/scoreItem.hpp"
#include "game/bag/BagRequests.hpp"
#include "game/campaign/CampaignRequests.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/common/PublicApi.hpp"
#include "game/goddess/GoddessRequests.hpp"
#include "game/heroes/HeroRequests.hpp"
#include "game/lottery/LotteryRequests.hpp"
#include "game/mail/MailRequests.hpp"
#include "game/pet/PetRequests.hpp"
#include "game/player/GameData.hpp"
#include "game/player/Lottery.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/StarManager.hpp"
#include "game/shop/ShopRequests.hpp"
#include "rehearsal/Client.hpp"
#include "rehearsal/Fight.hpp"
#include "rules/Api.hpp"
#include "server/Belongings.hpp"
#include "tests/SameRecords.hpp"
#include "tests/WithHud.hpp"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <set>

using engine::forever;
using engine::Then;
using ::testing::ContainerEq;

namespace {

constexpr int soldier = 1, cook = 1005, dog = 9001; // who belongs to the player
constexpr int knife = 1101, hammer = 1102;
constexpr int goddess = 1;

// Waits for an answer in either form.
struct Answer
{
    // The lambdas below copy this pointer, so the Answer itself may be gone when the reply comes,
    // but the vector has to be there still. That is why time is passed before the vectors in the
    // tests go out of scope.
    std::vector<bool>* heard;
    operator Then<bool>() const
    {
        return {forever, [all = heard](bool yes) { all->push_back(yes); }};
    }
    // For requests that hand on the whole reply: the compiler takes Reply from the parameter the
    // request asks for, and agreed turns the reply into the same yes or no. Thus one kind of Case
    // fits both kinds of request.
    template <class Reply>
    operator Then<const Reply&>() const
    {
        return {forever, [all = heard](const Reply& reply) { all->push_back(agreed(reply)); }};
    }
};

// Lets a fight end without leading out of it.
class Silence : public BattleHud
{
    // With no result shown, the tests can read the records while the battle scene still stands,
    // and then leave it themselves.
    void showResult(const FightResult&) override {}
    void showMoonResult(int, int) override {}
};

class Records : public WithHud<Silence>
{
protected:
    // The function ask is run twice by check, first refused and then granted, and cases before it
    // may have changed the records. What it needs of them, such as a sid or the level of a skill,
    // must be looked up inside the lambda and not when the table is built.
    struct Case
    {
        const char* what;
        std::function<void(Answer)> ask;
    };

    // The member client_ stands further below but is made before this body runs, so the server's
    // player can be changed here; load then brings the client to the same state.
    Records()
    {
        server::Player& player = client_.player();
        player.mutable_info()->set_energy(190); // none comes back by itself
        player.mutable_info()->set_normal_def_pet_id(dog);
        load();
    }

    // Everything anew, as for somebody who has just come.
    void load()
    {
        // Loading the same role again would keep old records and so hide what the client had
        // missed. Beginning role -1 drops them first; the player's id is kept aside and put back
        // before the requests go out.
        const std::int64_t player = app.player().player_id;
        app.GameSession->beginRole(-1);
        app.GameSession->getPlayerInfo().player_id = player;
        PublicApi::Send_Player_Info_Ext();
        client_.pass(0.5);
        PublicApi::getGoddessList({});
        PublicApi::Send_CardStar_List({});
        PublicApi::Send_quest_PetList();
        PublicApi::Send_Quest_PetDetail();
        PublicApi::Send_Quest_Lottery({});
        PublicApi::sendPlayersInfo({});
        PublicApi::senderTOGetScoreLists({});
        app.PveManager->loadHellChapter(hellChapter, {});
        client_.pass(0.5);
    }

    // Each case is tried twice. While the server is in error, nothing the player owns may change;
    // once it agrees, the records that the client worked out by itself must equal those loaded
    // afresh. The cases follow on each other: what one buys or puts on is there for the next.
    void check(const std::vector<Case>& cases)
    {
        for (const Case& one : cases) {
            SCOPED_TRACE(one.what);
            const std::set<std::string> before = belongings();
            std::vector<bool> refused;
            client_.server().trouble.error = 1001;
            one.ask({&refused});
            client_.pass(1);
            // Cleared only after time has passed, since the refusal has to reach the client first.
            // The second attempt and load need a server that answers properly.
            client_.server().trouble.error = 0;
            // Exactly one answer is wanted: the matcher fails on silence and on a second answer
            // too.
            EXPECT_THAT(refused, testing::ElementsAre(false));
            EXPECT_THAT(belongings(), ContainerEq(before));

            std::vector<bool> heard;
            one.ask({&heard});
            client_.pass(1);
            EXPECT_THAT(heard, testing::ElementsAre(true)) << client_.toast();
            const std::set<std::string> after = belongings();
            // Without this, a request that did nothing at all would pass the comparison below.
            EXPECT_NE(before, after) << "nothing happened";
            load();
            EXPECT_THAT(after, ContainerEq(belongings()));
        }
    }

    // Changes the player on the server only; the client learns of it through load or through a
    // request of its own.
    server::Belongings give() { return {client_.server().rules, client_.player()}; }

    // Made anew for each test, as gtest builds a new fixture every time, so what one test spends
    // is there again for the next.
    Client client_{player(soldier)
                       .withLevel(40)
                       .withCoins(50'000'000)
                       .withDiamonds(100'000)
                       .withHero(cook, 1, 20)
                       .withPet(dog)
                       .withStage(10119)
                       .withItem(10001, 50)
                       .withItem(30001, 5)
                       .withItem(50001, 500)
                       .withItem(60001, 20)
                       .withItem(70001, 3)
                       .withItem(80101, 300)
                       .withItem(100005, 100)
                       .withItem(100001, 100)
                       .withItem(100007, 100)
                       .withItem(130001, 200)
                       .withItem(140001, 5)
                       .withItem(150001, 20)
                       .withItem(170001, 5)
                       .withItem(20001, 50)
                       .withEquipment(knife)
                       .withEquipment(hammer)
                       .withEquipment(hammer)
                       .withMail("奖励", {{Consts::RewardType::COIN, 0, 500, ""},
                                          {Consts::RewardType::EQPT, knife, 1, ""}})
                       .withMail("问候")};
};

// Searches the list as it stands at the moment of the call and gives the sid of the first piece of
// this kind, or an empty string if there is none.
std::string anyPiece(int id)
{
    for (const auto& [sid, equip] : app.player().getEquipList())
        if (equip.equip_id == id) return sid;
    return {};
}

// The worn pieces are keyed by their sid; a hero who wears nothing gives an empty string.
std::string anyWorn()
{
    const auto& worn = app.player().getMainCard().card_equip;
    return worn.empty() ? "" : worn.begin()->first;
}

} // namespace

TEST_F(Records, OfWhatIsBoughtSoldAndWon)
{
    const auto use = [](int item, int num, std::optional<int> scene = {}) {
        return [=](Answer answer) { PublicApi::fastUse(item, num, scene, answer); };
    };
    // Score to buy goods with, and a wait of 500 that is still running, so that resetArenaTime has
    // something to end. Both are set on the server, hence the load.
    client_.player().mutable_arena()->set_score(100'000);
    client_.player().mutable_arena()->set_ready(client_.server().now() + 500);
    load();
    check({
        {"goods", [](Answer answer) { PublicApi::sendToBuyGoods(10001, 3, 30, answer); }},
        {"an item sold", [](Answer answer) { PublicApi::sellItem(10001, 2, answer); }},
        {"a book sold", [](Answer answer) { PublicApi::sellItem(80101, 2, answer); }},
        {"a piece sold", [](Answer answer) { PublicApi::sellEquip(anyPiece(hammer), answer); }},
        {"boxes", use(60001, 5)},
        {"a gift", use(70001, 1)},
        {"a try in the arena", use(30001, 1, Consts::BagItemScene::Arena)},
        {"a try in hell", use(30001, 1, Consts::BagItemScene::Hell)},
        {"a free draw", [](Answer answer) { PublicApi::drawLottery(true, 0, answer); }},
        {"draws for coins", [](Answer answer) { PublicApi::drawLottery(true, 10, answer); }},
        {"draws for tickets", [](Answer answer) { PublicApi::drawLottery(false, 3, answer); }},
        {"a gift code", [](Answer answer) { PublicApi::Send_cdkey("CLOUD2026A", answer); }},
        {"all mail read", [](Answer answer) { PublicApi::readMail(0, answer); }},
        {"all mail emptied", [](Answer answer) { PublicApi::getMailReward(0, answer); }},
        {"a day's reward", [](Answer answer) { PublicApi::sendActivityReward(1, 1, answer); }},
        {"a new try at night",
         [](Answer answer) { PublicApi::Send_HeavenEndlessBuyTimes(answer); }},
        {"the end of a wait", [](Answer answer) { PublicApi::resetArenaTime(answer); }},
        {"goods for score",
         [](Answer answer) {
             const ScoreGoods goods = app.GameSession->getScoreItem().items.front();
             PublicApi::senderToBuyScoreGoods(goods, 1, answer);
         }},
    });
}

TEST_F(Records, OfHeroesAndWhatTheyWear)
{
    auto& card = *client_.player().mutable_info()->mutable_maincard()->mutable_cardinfo();
    // Slot 0 has level 1 and can be trained; slot 1 is locked again at level 0, so that there is
    // something to learn.
    card.mutable_active_skills(0)->set_level(1);
    card.mutable_active_skills(1)->set_level(0);
    card.mutable_active_skills(1)->set_is_unlocked(0);
    load();
    // Priced by the level to be reached: at level 1 the row for level 2 is taken. It is called
    // inside the cases, so the second training starts from the level that the first one left. The
    // std::string is needed because == between two const char* would compare addresses.
    const auto skill = [](int slot, const char* payType) {
        const SkillData& data = *app.player().getMainCard().active_skills.at(slot);
        const auto& price =
            app.GameData->skillUpgrades.get(define::SkillUpgrade::key(1, data.level + 1));
        return PublicApi::SkillStep{.payType = payType,
                                    .card_id = app.player().getMainCard().id,
                                    .card_type = soldier,
                                    .skill_id = data.skill_id,
                                    .index = data.index,
                                    .cost =
                                        payType == std::string("coin") ? price.coin : price.cash};
    };
    const auto wear = [](int id) {
        return [id](Answer answer) { PublicApi::wearEquip(soldier, anyPiece(id), answer); };
    };
    const auto strengthen = [](bool onAndOn) {
        return [onAndOn](Answer answer) {
            PublicApi::strengthenEquip(soldier, anyWorn(), onAndOn, answer);
        };
    };
    // The cases on weapons rely on their order: the knife goes into an empty hand, the hammer
    // takes its place, and anyWorn needs something worn to strengthen and at last to take off.
    check({
        {"a potion", [](Answer answer) { PublicApi::useExperience(10001, 20, soldier, answer); }},
        {"a cook's potion",
         [](Answer answer) { PublicApi::useExperience(10001, 5, cook, answer); }},
        {"a skill trained for coins",
         [&](Answer answer) { PublicApi::Send_Skill_Upgrade(skill(0, "coin"), 1, answer); }},
        {"a skill trained for diamonds",
         [&](Answer answer) { PublicApi::Send_Skill_Upgrade(skill(0, "cash"), 2, answer); }},
        {"a skill learnt",
         [&](Answer answer) { PublicApi::Send_Skill_Unlock(skill(1, "coin"), answer); }},
        {"souls that become a hero",
         [](Answer answer) {
             const auto& soul = *app.GameData->items.get(100007).compose_setting;
             PublicApi::Send_CardStar_SoulCompose(100007, 1, soul.soul_num, soul.cost_num, answer);
         }},
        {"a star, perhaps",
         [](Answer answer) {
             // The cook has one star, hence row 1. Nothing here asks whether the second star is
             // won; check demands only that the records change and agree with the server's.
             const define::StarUpgrade& step = app.GameData->starUpgrades.get(1);
             PublicApi::StarStep star{.pay = StarManager::Coin,
                                      .card_type = cook,
                                      .star = 1,
                                      .cost = step.coin_cost,
                                      .items = {}};
             for (const int soul : {100005, 100001})
                 star.items.push_back({.item_id = soul, .num = step.soul_capcity});
             PublicApi::Send_CardStar_Upgrade(star, answer);
         }},
        {"a first weapon", wear(knife)},
        {"a better one in its place", wear(hammer)},
        {"a level for it", strengthen(false)},
        {"many levels", strengthen(true)},
        {"hands free", [](Answer answer) { PublicApi::takeOffEquip(soldier, anyWorn(), answer); }},
    });
}

TEST_F(Records, OfSweepsAndPets)
{
    const auto road = std::ranges::find_if(app.GameData->sections, [](const auto& entry) {
        return entry.second.type == Consts::ChapterType::HELL;
    });
    // All sections on the floor of the first hell section are marked as won before the sweep is
    // asked for. The map's operator[] makes an entry where there is none yet.
    for (const auto& [id, other] : app.GameData->sections)
        if (other.floor_id == road->second.floor_id)
            (*client_.player().mutable_sections())[other.section_id].set_won(true);
    client_.player().mutable_info()->mutable_petlist(0)->set_level(30);
    load();
    check({
        {"three fights", [](Answer answer) { PublicApi::SendSweepRequest(10101, 3, answer); }},
        {"a road in hell",
         [&](Answer answer) { PublicApi::SendSweepRequest(road->second.section_id, 1, answer); }},
        {"a fish", [](Answer answer) { PublicApi::feedPet(dog, 140001, 1, answer); }},
        {"a trained pet",
         [](Answer answer) {
             const PlayerPetInfo& one = *app.GameSession->getPetInfo().getPet(dog);
             PublicApi::upgradePetSkill(dog, one.getActiveSkill(), answer);
         }},
        {"a call",
         [](Answer answer) {
             PublicApi::summonPet({{130001, 88}}, answer);
         }},
    });
}

TEST_F(Records, OfGoddessesAndRunes)
{
    for (const int star : {1, 2, 3}) give().addRune(star, star);
    // Item 160001 is held back, so that autoGoddess in the first check has something missing to
    // pay for; it is given before the second check.
    for (const auto& [id, row] : app.GameData->getMaterialsDefine())
        if (id != 160001) give().give(Consts::RewardType::PROP, id, 200);
    load();
    // Looked up anew at each call, since wearing, improving and breaking runes can change what
    // stands at a place of the sorted list.
    const auto rune = [](std::size_t place) {
        return app.player().getRuneListSort().at(place)->sid;
    };
    // The key is 10 * level + goddess, so summon(3) asks for 31, and formGoddess below gets 41 for
    // level 4.
    const auto summon = [](int level) {
        return [level](Answer answer) { PublicApi::summonGoddess(10 * level + goddess, answer); };
    };
    check({
        {"toys that are missing",
         [](Answer answer) {
             constexpr int missing = 4;
             PublicApi::autoGoddess(10 + goddess,
                                    missing * app.GameData->items.get(160001).buy_cash, answer);
         }},
        {"a goddess", summon(1)},
    });
    give().give(Consts::RewardType::PROP, 160001, 200);
    load();
    check({
        {"a wiser one", summon(2)},
        {"wiser still", summon(3)},
        {"with a second rune", summon(4)},
        {"another form", [](Answer answer) { PublicApi::formGoddess(40 + goddess, 1, answer); }},
        {"flowers", [](Answer answer) { PublicApi::addGoddessLove(goddess, 170001, answer); }},
        {"a rune put on",
         [&](Answer answer) { PublicApi::wearRune(goddess, {rune(0)}, {}, answer); }},
        {"a rune taken off",
         [&](Answer answer) {
             // Copied out, since taking the rune off changes the keys it is read from.
             const std::string sid =
                 app.GameSession->getPlayerInfo().getGoddess(goddess)->getRuneKeys().front();
             PublicApi::wearRune(goddess, {}, {sid}, answer);
         }},
        {"the best runes", [](Answer answer) { PublicApi::autoWearRune(goddess, answer); }},
        {"pieces that are missing",
         [&](Answer answer) {
             const RuneInfo& one = *app.player().getRuneListSort().front();
             // Summed as a double and cut to a whole number once: 3 pieces at 0.5 and 1 at 0.5
             // would make 2, whereas cutting each product first would give 1.
             double price = 0;
             for (const auto& piece :
                  app.GameData->runeUpgrades.get(one.star).get(one.level).upgrade_piece)
                 price += piece.num * app.GameData->getPieceCash(piece.id);
             PublicApi::autoPiece(one.sid, {}, static_cast<int>(price), answer);
         }},
        {"a stronger rune", [&](Answer answer) { PublicApi::upgradeRune(rune(0), {}, answer); }},
        {"a broken one", [&](Answer answer) { PublicApi::resolveRune(rune(0), answer); }},
    });
}

// Some replies only say what kind of piece was won.
TEST_F(Records, OfAPieceThatWasNotNamed)
{
    // Once with one piece and once with two. The server gets the pieces first; addRewardData is
    // told only their kind and number, so the client has no sids for them until the time passed
    // below has let it catch up.
    for (int num = 1; num <= 2; ++num) {
        const int before = app.player().getEquipListNum();
        give().give(Consts::RewardType::EQPT, knife, num);
        PublicApi::addRewardData(Consts::RewardType::EQPT, knife, num);
        client_.pass(1);
        EXPECT_EQ(app.player().getEquipListNum(), before + num);
    }
}

TEST_F(Records, OfFights)
{
    const auto road = std::ranges::find_if(app.GameData->sections, [](const auto& entry) {
        return entry.second.type == Consts::ChapterType::HELL;
    });
    const LineUp lineUp{.pet_id = dog, .slave_type = {{cook, 1}}};
    const std::vector<Case> kinds{
        {"campaign", [](Answer answer) { app.PveManager->startFight(10101, answer); }},
        {"hell",
         [&](Answer answer) {
             app.PveManager->startHellFight(road->second.section_id, lineUp, answer);
         }},
        {"a night",
         [](Answer answer) { app.PveManager->startFight(Consts::moon_section_id, answer); }},
    };
    for (const Case& one : kinds) {
        SCOPED_TRACE(one.what);
        load();
        std::vector<bool> heard;
        one.ask({&heard});
        // The answer to the request has come by the time the Fight is made, so heard is checked
        // after this line and not before.
        Fight fight(client_);
        EXPECT_THAT(heard, testing::ElementsAre(true));
        fight.play();
        client_.pass(1);
        const std::set<std::string> after = belongings();
        load();
        EXPECT_THAT(after, ContainerEq(belongings()));
        // Comes after the comparison, as the silent HUD does not lead out of the battle. The next
        // kind of fight then starts from the main scene.
        fight.scene().leave();
        client_.passUntilScene("MainScene");
    }
}

// Whichever of the two is answered first.
TEST_F(Records, OfAPurchaseWhileTheyWereAskedFor)
{
    constexpr int potion = 10001;
    const auto buy = [] { PublicApi::sendToBuyGoods(potion, 3, 30, {}); };
    const std::function<void()> questions[]{
        [] { PublicApi::Send_Player_Info(); }, [] { PublicApi::Send_Player_Info_Player(); },
        [] { PublicApi::Send_Player_Info_Bag(); }, [] { PublicApi::Send_Player_Info_Ext(); }};
    // Four questions in both orders make eight runs on the same player, so the cash is read anew
    // in each.
    for (const auto& question : questions)
        for (const bool purchaseFirst : {false, true}) {
            SCOPED_TRACE(purchaseFirst);
            const int before = app.player().cash;
            // The first request alone is answered late. If that is the question, its answer may
            // tell of the cash before the purchase and must not undo it. If it is the purchase,
            // the question's answer may already count the 30 spent, and the late reply must not
            // take them again: 100000 has to become 99970, neither 100000 nor 99940.
            client_.server().trouble.delay = 1;
            purchaseFirst ? buy() : question();
            client_.pass(0.1); // it has reached the server
            client_.server().trouble.delay = 0;
            purchaseFirst ? question() : buy();
            client_.pass(3);
            const auto& held = client_.player();
            EXPECT_EQ(held.info().cash(), before - 30);
            EXPECT_EQ(app.player().cash, held.info().cash());
            EXPECT_EQ(app.player().itemNum(potion), held.items().at(potion));
        }
}
