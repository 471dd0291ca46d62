/*
 * Keeps the screen before a camp battle up to date and starts fights from it. updateUI asks for
 * the state of gate, tower and player first and for the ranking after that. The first reply stays
 * in camp_, from which the prices, the right to play and the fight itself are taken later. Once
 * automatic fights are paid for, a timer calls the same startFight as the button does. There
 * asking_ bars a second request while one is out, and rest_ spaces out the timer's attempts after
 * a refusal.
 */
#include "game/camp/HeavenGateMain.hpp"

#include "PublicMethod.pb.h"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/ListView.hpp"
#include "engine/ProgressBar.hpp"
#include "game/App.hpp"
#include "game/IdleWatch.hpp"
#include "game/account/Rewards.hpp"
#include "game/arena/PvpManager.hpp"
#include "game/camp/CampRequests.hpp"
#include "game/camp/HeavenGateCampSelection.hpp"
#include "game/camp/HeavenGateCommon.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/Looks.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/pieces/Purse.hpp"
#include "game/pieces/Rank.hpp"
#include "game/pieces/TimeText.hpp"
#include "game/scenes/Opening.hpp"
#include "rules/definitions/Card.hpp"

#include <algorithm>
#include <array>

// In the order of the tabs, since showPage matches tab and panel by index alone.
static constexpr std::array pages{"Panel_fight_prepare", "Panel_personal_ranking",
                                  "Panel_guild_ranking"};
static constexpr auto poor = "您的钻石数量不足";

HeavenGateMain::HeavenGateMain()
    : Screen("HeavenGateMain.ExportJson"),
      row_(takeTemplate<Widget>("Image_others_background")),
      tabs_(*this, {"Image_fight_prepare", "Image_personal_ranking", "Image_guild_ranking"},
            [this](int page) { showPage(page); }),
      countDown_(*this, [this](int seconds) { showCountDown(seconds); }),
      newDay_(*this, [this](const Then<bool>& answered) { updateUI(answered); })
{
    tabs_.choose(0);
    get<Button>("Button_close").onTap([this] { exit(); });
    get<Button>("Button_auto").onTap([this] { buyAuto(); });
    get<Button>("Button_speed_up").onTap([this] { speedUp(); });
    get<Button>("Button_start_fight").onTap([this] { startFight(); });
    get<Button>("Button_get_reward").onTap([this] { getReward(); });
    // Off until a ranking reply says that there is a reward to fetch.
    PublicApi::setButtonState(get<Button>("Button_get_reward"), false);
}

void HeavenGateMain::showPage(int page)
{
    for (int i = 0; i < std::ssize(pages); ++i)
        get(pages.at(static_cast<std::size_t>(i))).setVisible(i == page);
}

// --- How it stands

// Without a ranking, the screen still leads into the fight.
void HeavenGateMain::updateUI(Then<bool> answered)
{
    const auto rank = [=, this](const pb::HeavenGatePersonalRankingListResponse& reply) {
        if (agreed(reply)) updatePersonalRankingList(reply);
        answered(true);
    };
    // Only a refusal of this first request answers false. The ranking is then not asked for, and
    // camp_ keeps what it had.
    const auto prepare = [=, this](const pb::HeavenGateFightPrepareResponse& reply) {
        if (!agreed(reply)) return answered(false);
        updateFightPrepare(reply);
        PublicApi::getCampRanking({this, rank});
    };
    PublicApi::prepareCampFight({this, prepare});
}

static void showBlood(Node& building, int current, int total)
{
    // The bar gets a total of at least 1, so that a building without any health does not hand it a
    // zero to measure against. The labels below show the real numbers.
    building.get<ProgressBar>("ProgressBar_blood").setPercent(current, std::max(total, 1));
    building.get<Label>("BitmapLabel_current_blood").setText(getnumformat(current, ","));
    building.get<Label>("BitmapLabel_total_blood").setText("/" + getnumformat(total, ","));
}

void HeavenGateMain::updateFightPrepare(const pb::HeavenGateFightPrepareResponse& reply)
{
    // Stored before the count down starts, because showCountDown reads can_play from it to decide
    // about the start button.
    camp_ = reply;
    showBlood(get("Image_gate_blood_background"), reply.gate_current_blood(),
              reply.gate_total_blood());
    showBlood(get("Image_tower_blood_background"), reply.tower_current_blood(),
              reply.tower_total_blood());
    const pb::HeavenGatePlayerPB& me = reply.player_info();
    showRank(get<Image>("Image_ranking"), get<Label>("BitmapLabel_ranking"), me.ranking());
    get<Label>("BitmapLabel_damage").setText(getnumformat(me.damage(), ","));
    const auto price = [this](const char* button, int cash) {
        get(button).get<Label>("BitmapLabel_num").setText(std::to_string(cash));
    };
    price("Button_auto", reply.auto_cash());
    price("Button_speed_up", reply.speed_up_cash());
    countDown_.start(me.data().battle_count_down());
    // Each update drops the timer and frees the button first, and enableAuto takes both back if
    // the reply says that the player has paid. So a reply for a new day without payment ends the
    // automatic fights.
    auto_.cancel(); // it is paid for by the day
    PublicApi::setButtonState(get<Button>("Button_auto"), true);
    if (me.data().is_buy_auto()) enableAuto();
}

void HeavenGateMain::updatePersonalRankingList(
    const pb::HeavenGatePersonalRankingListResponse& reply)
{
    PublicApi::setButtonState(get<Button>("Button_get_reward"), reply.can_get_reward());
    auto& list = get<ListView>("ScrollView_ranking_list");
    list.clear();
    for (const pb::HeavenGatePlayerPB& player : reply.player_ranking_info()) {
        auto& row = list.push(copy(*row_));
        // The rank is the place in the reply: the count is read after the push, so the first
        // player gets 1.
        showRank(row.get<Image>("Image_ranking"), row.get<Label>("BitmapLabel_ranking_num"),
                 list.count());
        showHero(row.get<Widget>("Image_player"),
                 define::Card::id(player.star(), player.card_type()), player.level());
        row.get<Label>("Label_name").setText(player.nickname());
        row.get<Label>("Label_camp").setText(HeavenGateCommon::campName(player.camp()));
        row.get<Label>("Label_num").setText(getnumformat(player.damage(), ","));
    }
}

void HeavenGateMain::showCountDown(int seconds)
{
    get("Panel_count_down").get<Label>("Label_num").setText(minutesText(seconds));
    // Both conditions are needed: with 30 seconds left the button stays off even if can_play is
    // true, and at zero it stays off if can_play is false.
    PublicApi::setButtonState(get<Button>("Button_start_fight"), camp_.can_play() && seconds == 0);
}

// --- What can be bought, and what was earned

void HeavenGateMain::buyAuto()
{
    if (!affords(diamonds(camp_.auto_cash()), poor)) return;
    PublicApi::buyCampAuto(camp_.auto_cash(), {this, [this](bool agreed) {
                                                   if (!agreed) return;
                                                   PublicApi::setErrorNoticeMessage("购买成功",
                                                                                    "#WHEAT");
                                                   // Takes effect at once, without another updateUI.
                                                   // From the next reply on, is_buy_auto has to carry
                                                   // it, as updateFightPrepare cancels the timer each
                                                   // time.
                                                   enableAuto();
                                               }});
}

void HeavenGateMain::speedUp()
{
    // In the last second the server, which counts whole ones, may be done.
    if (countDown_.left() <= 1) return PublicApi::setErrorNoticeMessage("未进入冷却时间");
    if (!affords(diamonds(camp_.speed_up_cash()), poor)) return;
    PublicApi::speedUpCamp(camp_.speed_up_cash(), {this, [this](bool agreed) {
                                                       if (!agreed) return;
                                                       PublicApi::setErrorNoticeMessage("购买成功",
                                                                                        "#WHEAT");
                                                       // Ends the wait on this screen without asking for
                                                       // the state again, so that startByItself finds no
                                                       // seconds left at its next tick.
                                                       countDown_.start(0);
                                                   }});
}

void HeavenGateMain::getReward()
{
    const auto take = [](const pb::RewardResponse& reply) {
        if (agreed(reply)) PublicApi::setErrorNoticeMessage("领取成功！", "#WHEAT");
    };
    PublicApi::getReward(pb::RewardRequest::REWARD_TYPE_HEAVEN_GATE, {this, take});
}

// --- Into the fight

// Fights start by themselves from now on. The player counts as present without touching anything.
void HeavenGateMain::enableAuto()
{
    PublicApi::setButtonState(get<Button>("Button_auto"), false);
    app.IdleWatch->setEndTouchTime();
    auto_ = every(1, [this] { startByItself(); });
}

// Runs once a second. The rest is counted down first, even while the screen is hidden or the
// cool-down lasts. After a refusal with a rest of 5, four ticks bring it to 1 and return, and the
// fifth reaches 0 and may ask again. A request that is still out, a hidden screen, a closed battle
// or a running cool-down each put the start off to a later tick.
void HeavenGateMain::startByItself()
{
    if (rest_ > 0) --rest_;
    if (rest_ > 0 || asking_ || !visible() || !camp_.can_play() || countDown_.left() > 0) return;
    // Set anew before each automatic start, since enableAuto does it only once and hours of fights
    // may follow.
    app.IdleWatch->setEndTouchTime();
    startFight();
}

void HeavenGateMain::startFight()
{
    constexpr std::array pauses{5, 10, 20, 60}; // each refusal is told to the player
    // Button and timer both come through here, so a tap while a request is out does nothing.
    if (asking_) return;
    asking_ = true;
    app.PvpManager->startCampFight(
        camp_, {this, [this, pauses](bool agreed) {
                    if (agreed) return; // on the way, and not to be asked for again
                    asking_ = false;
                    // The pauses grow with the number of refusals: 5, 10 and 20 seconds, then 60
                    // from the fourth on, where the index is held at the last entry. refusals_
                    // counts over the whole life of the screen, those after a tap included. The
                    // rest binds only the timer; a tap on the button asks at once.
                    rest_ = pauses.at(std::min<std::size_t>(refusals_++, pauses.size() - 1));
                }});
}

// --- The way here

void openCampMain(Screen& opener)
{
    const auto screen = make<HeavenGateMain>();
    // The new screen fetches its own state as part of being opened. updateUI answers false only if
    // the state of the battle is refused, and true even without a ranking.
    openOver(opener, screen, {.ask = [main = screen.get()](Then<bool> answered) {
                 main->updateUI(std::move(answered));
             }});
}

void openCamp(Screen& opener, const Errand&)
{
    // The opener is held by reference, so it has to be alive when the reply comes. It is also
    // named as the owner of the request below.
    const auto enter = [&opener](const pb::HeavenGateIsHaveCampResponse& reply) {
        if (!agreed(reply)) return;
        if (reply.is_have_camp())
            openCampMain(opener);
        else
            openOver(opener, make<HeavenGateCampSelection>());
    };
    PublicApi::askForCamp({&opener, enter});
}
