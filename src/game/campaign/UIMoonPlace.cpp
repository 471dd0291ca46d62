/*
 * Runs the screen of the endless challenge: its countdown, the player's waves, ranks, tries and
 * reward, and the ranking list. One server answer feeds it all through update(), on opening and
 * again when the countdown asks anew. remain_number and payed, kept from the answers, decide
 * whether start() goes on to the fight or offers another try, and whether that may be bought. The
 * line-up shown and fought with is the campaign's, which is edited elsewhere.
 */
#include "game/campaign/UIMoonPlace.hpp"

#include "Heaven.pb.h"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/ListView.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/account/Rewards.hpp"
#include "game/campaign/CampaignRequests.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/common/PublicApi.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/LineUpGroup.hpp"
#include "game/pieces/Looks.hpp"
#include "game/pieces/Purse.hpp"
#include "game/pieces/Rank.hpp"
#include "game/pieces/TimeText.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/Portraits.hpp"
#include "game/scenes/Opening.hpp"
#include "game/scenes/networkconnections.hpp"
#include "rules/Moon.hpp"
#include "rules/definitions/Card.hpp"

#include <fmt/format.h>

#include <array>

// Sent as challenge_times when the number that is already known still holds.
static constexpr int unchanged = -1;
static constexpr Color none{216, 40, 48, 255};
static constexpr Color some{63, 143, 43, 255};

void openMoonPlace(Screen& opener)
{
    openOver(
        opener, make<UIMoonPlace>(), [](auto then) { PublicApi::Send_HeavenEndless(then); },
        &UIMoonPlace::update);
}

UIMoonPlace::UIMoonPlace()
    : Screen("UIFtue_ghg.ExportJson"),
      row_(takeTemplate<Widget>("rank_row")),
      countdown_(
          *this, [this](int left) { updateTime(left); }, [this](auto then) { askAgain(then); })
{
    const PlayerInfo& player = app.GameSession->getPlayerInfo();
    const CardInfo& hero = app.GameSession->getMainRole();
    showHero(get<Widget>("img_head"), define::Card::id(hero.star, hero.card_type), hero.level);
    get<Label>("nickname").setText(player.nickname);
    get<Button>("btn_exit").onTap([this] { exit(); });
    get<Button>("btn_start").onTap([this] { start(); });
    get<Button>("btn_getR").onTap([this] { collectReward(); });
    const auto editLineUp = [this] { openWay(*this, doors::lineUp); };
    get<Button>("btn_mesg").onTap(editLineUp);
    onPlaceTap(get<Widget>("line_up"), [editLineUp](int) { editLineUp(); });
}

void UIMoonPlace::show()
{
    // Read at each show, since the player may come back from editing it.
    showLineUp(get<Widget>("line_up"), app.GameSession->getFormationData().getNormalFormation());
    Screen::show();
}

// --- How it stands

void UIMoonPlace::update(const pb::HeavenEndlessResponse& reply)
{
    const pb::HeavenEndlessItemPB& state = reply.heavenendlessitem();
    // With no time left the countdown isn't started, so the closed state is written directly.
    if (reply.seconds_left() > 0)
        countdown_.start(reply.seconds_left());
    else
        updateTime(0);
    setRemainNumber(state);

    // An absent field would read as its default, which looks like a real result; "--" keeps the
    // two apart.
    const auto write = [this](const char* label, bool known, int number) {
        get<Label>(label).setText(known ? std::to_string(number) : "--");
    };
    write("num_1", state.has_current_waves(), state.current_waves());
    write("num_2", state.has_best_waves(), state.best_waves());
    write("num_3", state.has_current_rank(), state.current_rank());
    write("num_4", state.has_best_rank(), state.best_rank());
    PublicApi::setButtonState(get<Button>("btn_getR"), state.can_reward());
    loadRandList(reply);
}

void UIMoonPlace::updateTime(int left)
{
    const bool open = left > 0;
    get("time_caption").setVisible(open);
    get<Label>("time").setText(open ? hoursText(left)
                                    : "本次活动已结束，下次开启时间：明天11:30-12:30");
    PublicApi::setButtonState(get<Button>("btn_start"), open);
}

// When the night is over, the next one may have begun.
void UIMoonPlace::askAgain(const Then<bool>& answered)
{
    PublicApi::Send_HeavenEndless({this, [this, answered](const pb::HeavenEndlessResponse& reply) {
                                       // A refused answer leaves the screen as it is; `answered`
                                       // hears the result either way.
                                       if (agreed(reply)) update(reply);
                                       answered(agreed(reply));
                                   }});
}

void UIMoonPlace::setRemainNumber(const pb::HeavenEndlessItemPB& state)
{
    payed = state.payed();
    // payed is taken over before this, so it is renewed even when the number isn't. Until a real
    // number has come, remain_number stays empty and the label untouched.
    if (state.challenge_times() == unchanged) return;
    remain_number = state.challenge_times();
    auto& label = get<Label>("label_times");
    label.setText(fmt::format("挑战次数：{}/1", *remain_number));
    label.setColor(*remain_number == 0 ? none : some);
}

void UIMoonPlace::loadRandList(const pb::HeavenEndlessResponse& reply)
{
    // The figure that stands for each occupation.
    static constexpr std::array heads{"008", "044", "045"};
    auto& list = get<ListView>("ScrollView_rand");
    list.clear();
    get("nobody").setVisible(reply.heavenrankitems().empty());
    for (const pb::HeavenRankItemPB& item : reply.heavenrankitems()) {
        auto& row = list.push(copy(*row_));
        // Counted after the push, so the first row gets place 1.
        const int place = list.count();
        showRank(row.get<Image>("img_rand"), row.get<Label>("place"), place);
        row.get<Label>("name").setText(item.name());
        row.get<Label>("waves").setText(fmt::format("最高波数：{}波", item.current_waves()));
        // The type is forced into 1 to 3 and then counted from 0: 2 gives index 1 and "044", while
        // 0 ends at "008" and 7 at "045".
        const auto type = static_cast<std::size_t>(std::clamp(item.type(), 1, 3) - 1);
        row.get<Image>("img_head_rank")
            .setPicture(loop().pictures.file(getHeroIconPath(heads.at(type), heroIconType::small)));
    }
}

// --- Into the night

void UIMoonPlace::start()
{
    // An unknown number doesn't stop the player; it takes a known 0 or less to lead to the
    // purchase.
    if (remain_number && *remain_number <= 0) return offerChallenge();
    const PlayerSectionInfo* const stage =
        app.PveManager->loadUniqueSection(Consts::moon_section_id);
    if (!stage || stage->can_play != 1) return;
    const LineUp lineUp = app.GameSession->getFormationData().getNormalFormation();
    // Both are set before startFight(), the pet to null if the line-up has none, so that one from
    // an earlier fight doesn't stay behind.
    app.GameSession->setPVEFightCards(lineUp);
    app.GameSession->setPVEFightPet(
        lineUp.pet_id ? app.GameSession->getPetInfo().getPet(*lineUp.pet_id) : nullptr);
    app.PveManager->startFight(Consts::moon_section_id);
}

void UIMoonPlace::offerChallenge()
{
    openOver(*this, networkconnections::cost([this] { buyChallenge(); }, "", moon::nightCash),
             {.hidesOpener = false});
}

void UIMoonPlace::buyChallenge()
{
    // The first purchase needs no VIP, later ones do: payed 1 with vip 0 is refused, while payed 0
    // with vip 0 goes on, as does payed 1 with vip 1.
    if (payed >= 1 && app.GameSession->getPlayerInfo().vip <= 0)
        return PublicApi::setErrorNoticeMessage("充值VIP可继续购买！");
    if (!affords(diamonds(moon::nightCash), "您的钻石数量不足")) return;
    const auto take = [this](const pb::HeavenEndlessBuyChallengeTimeResponse& reply) {
        // This refreshes payed along with the tries, so the next purchase is judged by the new
        // count.
        if (agreed(reply)) setRemainNumber(reply.heavenendlessitem());
    };
    PublicApi::Send_HeavenEndlessBuyTimes({this, take});
}

void UIMoonPlace::collectReward()
{
    const auto take = [this](const pb::HeavenEndlessRewardResponse& reply) {
        if (!agreed(reply)) return;
        PublicApi::setRewardMessage(rewardLines(reply.reward_list()));
        // Off until an update() brings can_reward again, so that the same reward isn't asked for
        // twice.
        PublicApi::setButtonState(get<Button>("btn_getR"), false);
    };
    PublicApi::Send_HeavenEndlessReward({this, take});
}
