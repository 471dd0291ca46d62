/*
 * Runs the tower's home screen: the player's own record, the ladder and the fight history on two
 * tabs, a countdown, and the ways to a fight, the reward and the shop. Data comes in through load,
 * which asks for the ranking, then for the history once the ranking rows are built, and then
 * answers its caller. The same load is handed to the opening, the countdown and the watch for a
 * new day. The player's figures are read from the shared tower records, so show can redraw them
 * without asking the server.
 */
#include "game/tower/HeavenRushTowerMain.hpp"

#include "HeavenRushTower.pb.h"
#include "PublicMethod.pb.h"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/account/Rewards.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Looks.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/pieces/Rank.hpp"
#include "game/scenes/Opening.hpp"
#include "game/tower/HeavenRushTower.hpp"
#include "game/tower/HeavenRushTowerHonorShop.hpp"
#include "game/tower/HeavenRushTowerMatch.hpp"
#include "game/tower/HeavenRushTowerQuickPurchase.hpp"
#include "game/tower/TowerRequests.hpp"
#include "game/tower/Troupes.hpp"

#include <fmt/format.h>

static constexpr Size rankStep{740, 106};
static constexpr Size fightStep{740, 142};
static constexpr Color won{124, 252, 0, 255};
static constexpr Color lost{255, 0, 0, 255};

void openRushTower(Screen& opener)
{
    // load fills this very screen, so the instance has to exist before openOver is called, and the
    // question needs a pointer to it.
    const auto screen = make<HeavenRushTowerMain>();
    HeavenRushTowerMain* const main = screen.get();
    openOver(opener, screen, {.ask = [main](Then<bool> answered) { main->load(answered); }});
}

HeavenRushTowerMain::HeavenRushTowerMain()
    : Screen("HeavenRushTowerMain.ExportJson"),
      ranking_(get<ScrollView>("ListView_rank_list"), takeTemplate<Widget>("rank_row"), 1,
               rankStep),
      history_(get<ScrollView>("ListView_battle_history_list"), takeTemplate<Widget>("history_row"),
               1, fightStep),
      tabs_(*this, {"Image_fight_prepare", "Image_fight_record"},
            [this](int page) {
                get("Panel_rank_list").setVisible(page == 0);
                get("Panel_battle_history").setVisible(page == 1);
            }),
      countdown_(
          *this, [this](int left) { updateCountdown(left); },
          [this](const Then<bool>& answered) { load(answered); }),
      newDay_(*this, [this](const Then<bool>& answered) { load(answered); }),
      troupe_(add(make<TroupeDetail>()))
{
    // Page 0 is the ladder and page 1 the history, in the order of the tab names above.
    tabs_.show(0);
    history_.sayWhenEmpty("还没有跟谁切磋过");
    get<Button>("Button_close").onTap([this] { exit(); });
    get<Button>("Button_start_fight").onTap([this] { startFight(); });
    get<Button>("Button_get_reward").onTap([this] { collectReward(); });
    get<Button>("Button_honor_shop").onTap([this] { openHonourShop(*this); });
    get<Button>("Button_my_information").onTap([this] {
        troupe_.showBeside(get("Image_player"), towerRecords().player_info);
    });
}

// --- What the server says

void HeavenRushTowerMain::load(Then<bool> answered)
{
    // Once the ranking is in, the answer is true whatever becomes of the history.
    const auto done = [answered] { answered(true); };
    const auto addHistory = [this, done](const pb::HeavenRushTowerGetOpponentListResponse& reply) {
        updateBattleHistory(reply, done); // a refused one is empty
    };
    const auto fill = [=, this](const pb::HeavenRushTowerRankListResponse& reply) {
        // A refused ranking ends the loading here: the caller hears false, the history is not
        // asked for and the lists keep what they had.
        if (!agreed(reply)) return answered(false);
        // The second request waits until the ranking rows are built. done travels the same way
        // through the history's rows, so the caller is answered after both lists.
        updateRankingList(reply, [=, this] { PublicApi::getTowerHistory({this, addHistory}); });
    };
    PublicApi::getTowerRankList({this, fill});
}

void HeavenRushTowerMain::updateRankingList(const pb::HeavenRushTowerRankListResponse& reply,
                                            std::function<void()> built)
{
    // showPlayer takes nothing from the reply directly; it reads the record that getTowerRankList
    // fills from it.
    showPlayer();
    countdown_.start(reply.countdown());
    PublicApi::setButtonState(get<Button>("Button_get_reward"), reply.can_get_reward());
    PublicApi::setButtonState(get<Button>("Button_start_fight"), reply.can_play());
    const auto fill = [this, all = reply.player_rank_info()](Widget& row, int index) {
        const pb::HeavenRushTowerPlayerPB& player = all.at(index);
        // Rows count from 0 and places from 1. As the request starts at rank 1, row 0 is place 1
        // and row 9 is place 10.
        showRank(row.get<Image>("medal"), row.get<Label>("place"), index + 1);
        updateHeroDetail(row.get<Widget>("Image_player"), player);
        row.get<Label>("Label_name").setText(player.nickname());
        row.get<Label>("Label_score_num").setText(getnumformat(player.score(), ","));
        // The button keeps its own copy of the player, so a later tap does not depend on the list
        // used for building.
        row.get<Button>("Button_view").onTap([this, &row, player] {
            troupe_.showBeside(row.get("Image_player"), player);
        });
    };
    ranking_.build(reply.player_rank_info_size(), fill, std::move(built));
}

void HeavenRushTowerMain::updateBattleHistory(
    const pb::HeavenRushTowerGetOpponentListResponse& reply, std::function<void()> built)
{
    const auto fill = [this, all = reply.opponent_list_info()](Widget& row, int index) {
        showFight(row, all.at(index));
    };
    history_.build(reply.opponent_list_info_size(), fill, std::move(built));
}

void HeavenRushTowerMain::showFight(Widget& row, const pb::HeavenRushTowerPlayerPB& opponent)
{
    updateHeroDetail(row.get<Widget>("Image_opponent"), opponent);
    updateSlaveAndPetDetail(row.get<Widget>("troupe"), opponent);
    row.get<Label>("Label_name").setText(opponent.nickname());
    row.get<Label>("Label_score_num").setText(getnumformat(opponent.score(), ","));
    // The score is text that carries its own sign, and atoi reads it: "+12" gives 12 and the row
    // says "胜利 +12", while "-8" gives "失败 -8". Text without a number gives 0 and counts as a draw.
    // The original text is shown, so the sign is not lost.
    const std::string& score = opponent.battle_info().get_score();
    const int brought = std::atoi(score.c_str());
    auto& result = row.get<Label>("Label_scroe");
    result.setText((brought > 0 ? "胜利 " : brought < 0 ? "失败 " : "平局 ") + score);
    result.setColor(brought > 0 ? won : brought < 0 ? lost : white);
    // Nothing comes of these yet.
    for (const char* const button : {"Button_share_video", "Button_playback", "Button_revenge"})
        PublicApi::setButtonState(row.get<Button>(button), false);
    // A fight that brought 0 counts as not won here, so draws keep the button as defeats do.
    row.get("Button_revenge").setVisible(brought <= 0);
}

// --- What the player has

void HeavenRushTowerMain::show()
{
    // The figures are renewed before the base class shows the screen, so that it does not come
    // back with the old ones.
    showPlayer();
    Screen::show();
}

void HeavenRushTowerMain::showPlayer()
{
    const pb::HeavenRushTowerPlayerPB& player = towerRecords().player_info;
    updateHeroDetail(get<Widget>("Image_player"), player);
    get<Label>("Label_name").setText(player.nickname());
    const auto write = [this](const char* label, int number) {
        get<Label>(label).setText(getnumformat(number, ","));
    };
    write("Label_current_rank_num", player.rank());
    write("Label_current_score_num", player.score());
    write("Label_current_win_num", player.total_win_times());
    write("Label_current_lose_num", player.total_lose_times());
    write("Label_current_consecutive_wins_num", player.consecutive_win_times());
    write("my_honor", player.honor());
    write("Label_remain_times_num", player.data().remain_challenge_times());
    write("Label_total_times_num", player.data().max_challenge_times());
}

void HeavenRushTowerMain::updateCountdown(int left)
{
    // Takes the time in seconds, and each unit gets what the larger one leaves. 93784 seconds are
    // 1 day with 7384 left over, which are 2 hours with 184 left over, which are 3 minutes. The
    // last 4 seconds are dropped, so less than a minute shows as zeros throughout.
    constexpr int minute = 60, hour = 60 * minute, day = 24 * hour;
    get<Label>("Label_days_num").setText(std::to_string(left / day));
    get<Label>("Label_hours_num").setText(std::to_string(left % day / hour));
    get<Label>("Label_minutes_num").setText(std::to_string(left % hour / minute));
}

void HeavenRushTowerMain::collectReward()
{
    const auto thank = [](const pb::RewardResponse& reply) {
        if (agreed(reply)) PublicApi::setErrorNoticeMessage("领取成功！", "#WHEAT");
    };
    PublicApi::getReward(pb::RewardRequest::REWARD_TYPE_HEAVEN_RUSH_TOWER, {this, thank});
}

void HeavenRushTowerMain::startFight()
{
    const auto& player = towerRecords().player_info;
    // The count comes from the records at the moment of the tap, so a purchase or a new day's
    // loading changes where the button leads without further work here.
    if (player.data().remain_challenge_times() > 0)
        openTowerMatch(*this);
    else
        openOver(*this, make<HeavenRushTowerQuickPurchase>());
}
