/*
 * Shows the player's standing and up to four opponents, and leads from there to a fight, the
 * ranklist, the line-up, the score shop and the end of the cooldown. What it shows is read from
 * the session's arena records, which a request to the server has to fill before update() runs. A
 * challenge takes two steps: choose() checks the conditions, keeps the opponent and asks, and
 * fight() sends him off together with the player's present line-up. The countdown and the new day
 * call back into the screen, to redraw the wait and to ask for everything anew.
 */
#include "game/arena/UIArenaSelection.hpp"

#include "Bag.pb.h"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/account/Rewards.hpp"
#include "game/arena/ArenaRequests.hpp"
#include "game/arena/PvpManager.hpp"
#include "game/arena/UIArenaRanklists.hpp"
#include "game/arena/UIArenaReset.hpp"
#include "game/arena/UIArenaScoreShop.hpp"
#include "game/arena/arenaPlayer.hpp"
#include "game/guide/Guides.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Help.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/Looks.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/Portraits.hpp"
#include "game/scenes/Opening.hpp"
#include "game/shop/UIShopFastBuy.hpp"

#include <fmt/format.h>

#include <array>

// From the next one up to the bravest choice.
static constexpr std::array slots{"lowestRankHero", "lowerRankHero", "higherRankHero",
                                  "highestRankHero"};
static constexpr Color shade{125, 125, 125, 255}; // on who can't be challenged
static constexpr int token = 30001;

static arenaPlayer& records()
{
    return app.GameSession->getArenaPlayers();
}

static void refuse(const char* why)
{
    PublicApi::setErrorNoticeMessage(why);
}

void openArena(Screen& opener, const Errand& errand)
{
    const auto screen = make<UIArenaSelection>();
    // Whether the store is wanted is worked out now and copied, since errand is only a reference
    // and may be gone when this runs. An errand to the store skips the guide.
    const auto shown = [&arena = *screen, toStore = errand.page == "store"] {
        if (toStore) return arena.clickToArenaStore();
        toGuide("Arena", 1, {.Layer = &arena});
    };
    openOver(opener, screen, [](auto then) { PublicApi::sendPlayersInfo(then); },
             &UIArenaSelection::update, {.shown = shown});
}

UIArenaSelection::UIArenaSelection()
    : Screen("Arena_SelelctionUI.ExportJson"),
      bufferTime(*this, [this](int left) { showCoolTime(left); }),
      newDay_(*this, [this](const Then<bool>& answered) { askAnew(answered); })
{
    // Each button keeps its own copy of i, which is both the place on the screen and the index
    // into the list of opponents.
    for (std::size_t i = 0; i < slots.size(); ++i)
        get(slots[i]).get<Button>("challengeBtn").onTap([this, i] { choose(i); });
    setButtons();
}

void UIArenaSelection::setButtons()
{
    get<Button>("exitAraneBtn").onTap([this] { exit(); });
    get<Button>("rankBtn").onTap([this] {
        openOver(
            *this, make<UIArenaRanklists>(),
            [](auto then) { PublicApi::sendRanklistPlayersInfo(then); }, &UIArenaRanklists::update);
    });
    get<Button>("lineupBtn").onTap([this] {
        QuestGuideDo(*this);
        openWay(*this, doors::lineUp, {.page = "PVP"});
    });
    get<Button>("awarding").onTap([this] { clickToArenaStore(); });
    get<Button>("addFightingNum").onTap([this] { addFightingNum(); });
    get<Button>("resetBtn").onTap([this] { askToReset(); });
    get<Button>("Button_mes").onTap([this] { openHelp(*this, "arena"); });

    // Tapping the panel and declining do the same: the question is hidden and nothing is sent.
    // chosen_ stays until the next choice overwrites it.
    const auto dismiss = [this] { get("clickPanel").setVisible(false); };
    get<Widget>("clickPanel").onTap(dismiss);
    get<Button>("disconfirmBtn").onTap(dismiss);
    get<Button>("confirmBtn").onTap([this] { fight(); });
}

void UIArenaSelection::clickToArenaStore()
{
    openOver(
        *this, make<UIArenaScoreShop>(), [](auto then) { PublicApi::senderTOGetScoreLists(then); },
        &UIArenaScoreShop::update);
}

void UIArenaSelection::exit()
{
    app.GameSession->setEnterMainScentype(Consts::BackToMainScene::Back);
    Screen::exit();
}

// --- How things are

void UIArenaSelection::update()
{
    // The opponents have to come before the countdown starts: showCoolTime() reads which challenge
    // buttons can be touched, and showOpponents() sets that.
    showStanding();
    showOpponents();
    bufferTime.start(records().bufferTime);
}

void UIArenaSelection::askAnew(const Then<bool>& answered)
{
    // The screen is redrawn only when the server agreed, but the answer is passed on either way,
    // so that whoever waits for it also learns of a refusal.
    PublicApi::sendPlayersInfo({this, [this, answered](bool agreed) {
                                    if (agreed) update();
                                    answered(agreed);
                                }});
}

void UIArenaSelection::show()
{
    // Only the numbers are redrawn here. The opponents and the wait stay as the last update() left
    // them.
    showStanding();
    Screen::show();
    toGuide("Arena", 4, {.Layer = this});
}

void UIArenaSelection::showStanding()
{
    const arenaPlayer& now = records();
    get<Label>("myRanklist").setText(now.rank ? setStringFormat(now.rank) : "--");
    get<Label>("currentStrength").setText(setStringFormat(now.defensePower));
    get<Label>("currentIntegration").setText(setStringFormat(now.arenaScore));
    get<Label>("challengeCount").setText(fmt::format("{}/{}", now.remainTimes, now.totalTimes));
}

void UIArenaSelection::showOpponents()
{
    // With 3 opponents, the first three places are filled and the fourth is shaded and can't be
    // touched. Touch and tint are set in both cases, because a place that was empty before may be
    // taken now.
    for (std::size_t i = 0; i < slots.size(); ++i) {
        auto& slot = get<Widget>(slots[i]);
        const bool taken = i < records().players.size();
        slot.get<Button>("challengeBtn").setTouchEnabled(taken);
        slot.get<Image>("HeroCard").setTint(taken ? white : shade);
        if (!taken) continue;
        const arenaPlayerPB& one = records().players[i];
        slot.get<Label>("RankNum").setText(setStringFormat(one.rank));
        slot.get<Label>("HeroLevel").setText(std::to_string(one.level));
        slot.get<Label>("HeroName").setText(one.nickname);
        slot.get<Label>("FightNum").setText(setStringFormat(one.defense_power));
        const define::Card* const hero = one.getMianRoleAndMercenaryRoles().main;
        // Picture and job both come from the main hero's definition, so without one only the texts
        // are set.
        if (!hero) continue;
        slot.get<Image>("HeroCard")
            .setPicture(loop().pictures.file(getHeroIconPath(
                define::Card::id(hero->star, hero->card_type), heroIconType::tall)));
        showJob(slot.get<Image>("HeroType"), hero->role_type);
    }
}

// An opponent who can't be challenged yet has a grey button, which tells why.
void UIArenaSelection::showCoolTime(int seconds)
{
    const bool cooling = seconds > 0;
    // 125 seconds read 2:05. Minutes run on past an hour, so 3600 seconds read 60:00.
    get<Label>("coolTime").setText(fmt::format("{}:{:02}", seconds / 60, seconds % 60));
    for (const char* const name : {"coolTime", "coolTimeTitle"}) get(name).setVisible(cooling);
    PublicApi::setButtonState(get<Button>("resetBtn"), cooling);
    for (const char* const slot : slots) {
        auto& button = get(slot).get<Button>("challengeBtn");
        button.setBright(!cooling);
        // The wait greys the button but leaves it touchable, so that a tap still reaches choose()
        // and its refusal. An empty place can't be touched and stays grey after the wait is over.
        PublicApi::makeImageGray(button, cooling || !button.touchEnabled());
    }
}

// --- A challenge

void UIArenaSelection::choose(std::size_t opponent)
{
    QuestGuideDo(*this);
    if (bufferTime.left() > 0) return refuse("挑战冷却时间未结束");
    if (records().remainTimes <= 0) return refuse("挑战次数不足");
    // A copy, so that the question and the fight mean the same opponent even if the list is
    // replaced in between.
    chosen_ = records().players.at(opponent);
    // A smaller rank is better. For a player at 50, beating the one at 30 is a climb and beating
    // the one at 70 is not; a player without a rank, which is 0, climbs with any opponent.
    const bool climbs = !records().rank || chosen_->rank < records().rank;
    const std::string prize =
        climbs ? fmt::format("赢了，第{}名就是你的", chosen_->rank) : "他排在你后面，赢了只涨积分";
    get<Label>("showString").setText(fmt::format("和{}比划比划？\n{}", chosen_->nickname, prize));
    get("clickPanel").setVisible(true);
    toGuide("Arena", 5, {.Layer = this});
}

// The player as he would send himself. Who goes alone is taken as the server knows him.
static arenaPlayerPB challenger()
{
    const PlayerInfo& player = app.GameSession->getPlayerInfo();
    auto [cards, pet_id] = player.makeArenaFightCards();
    if (cards.size() == 1) return records().currentPlayer;
    // Identity, name, vip and status stay as the server sent them; what can differ by now is
    // overwritten below.
    arenaPlayerPB me = records().currentPlayer;
    me.rank = records().rank;
    me.defense_power = records().defensePower;
    me.win_times = records().winTimes;
    me.arena_score = records().arenaScore;
    me.level = player.getMainCard().level;
    me.join_cards = std::move(cards);
    // The copied record may still hold an earlier pet. It is dropped first and set again only if
    // the line-up names a pet that the player has.
    me.join_pet.reset();
    if (const PlayerPetInfo* const pet =
            pet_id ? app.GameSession->getPetInfo().getPet(*pet_id) : nullptr) {
        pb::PetPB& joined = me.join_pet.emplace();
        joined.set_pet_id(pet->pet_id);
        joined.set_star(pet->star);
        joined.set_level(pet->level);
        joined.set_exp(pet->exp);
        joined.set_pid(pet->pid);
        joined.set_mood(pet->mood);
    }
    return me;
}

void UIArenaSelection::fight()
{
    QuestGuideDo(*this);
    get("clickPanel").setVisible(false);
    // Somebody may have been faster, and another one stands there now.
    const auto look = [this](bool fights) {
        // The opponents are fetched again only if no fight came about.
        if (!fights) askAnew({});
    };
    // chosen_ must hold an opponent here; choose() sets it before it shows the question.
    app.PvpManager->startFight(*chosen_, challenger(), {this, look});
}

// --- More challenges, and sooner

void UIArenaSelection::addFightingNum()
{
    // With at least one token in the bag, one is used at once. Otherwise the quick purchase opens,
    // and what it passes to its use callback goes through useToken() as well.
    if (app.GameSession->getPlayerInfo().itemNum(token) > 0) return useToken(token, {});
    addFastBuy(*this, {.type = Consts::FastGoodsTypeDefine::TYPE_TOKEN,
                       .use = [this](int item, Then<> used) { useToken(item, used); }});
}

void UIArenaSelection::useToken(int item, Then<> used)
{
    const auto take = [this, used](const pb::BagItemUseResponse& reply) {
        // After a refusal the count is not redrawn and used is not called, so the caller hears of
        // success alone.
        if (!agreed(reply)) return;
        showStanding();
        used();
    };
    PublicApi::fastUse(item, 1, Consts::BagItemScene::Arena, {this, take});
}

void UIArenaSelection::askToReset()
{
    if (bufferTime.left() <= 0) return refuse("未进入冷却时间");
    // The countdown itself is lent, not a copy, so that a paid reset ends the wait on this screen
    // too.
    openOver(*this, make<UIArenaReset>(bufferTime), {.hidesOpener = false});
}
