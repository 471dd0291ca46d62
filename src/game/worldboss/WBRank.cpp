/*
 * Shows who leads the ranking of a world boss event and lets the player claim a reward for it.
 * openExploitRank asks for the list and names showOnlineData as the taker of the reply. That fills
 * a row for each rank, or marks it as empty, and decides from the same reply whether the claim
 * button works. claim asks the server for the reward and turns the button off once it has agreed.
 */
#include "game/worldboss/WBRank.hpp"

#include "PublicMethod.pb.h"
#include "WorldBoss.pb.h"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/account/Rewards.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/Looks.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/pieces/RewardCells.hpp"
#include "game/player/GameData.hpp"
#include "game/player/Portraits.hpp"
#include "game/scenes/Opening.hpp"
#include "game/worldboss/WorldBossRequests.hpp"

#include <fmt/format.h>

#include <string_view>
#include <vector>

static constexpr int ranks = 3;

void openExploitRank(Screen& opener, int event, bool isWorldBossOn)
{
    openOver(
        opener, make<WBRank>(isWorldBossOn),
        [event](auto then) { PublicApi::getWorldBossRank(event, then); }, &WBRank::showOnlineData);
}

// The label taken from the layout is a pattern: showNobody puts a copy of it in each empty place.
WBRank::WBRank(bool isWorldBossOn)
    : Screen("WorldBossRank.ExportJson"),
      isWorldBossOn_(isWorldBossOn),
      haveNoneData_(takeTemplate<Label>("haveNoneData"))
{
    get<Button>("btn_back").onTap([this] { exit(); });
    get<Button>("btn_exit").onTap([this] { exitAll(); });
    get<Button>("btn_getprice").onTap([this] { claim(); });
}

void WBRank::showOnlineData(const pb::ExploitRankListResponse& reply)
{
    for (int rank = 1; rank <= ranks; ++rank) {
        auto& row = get<Widget>(fmt::format("rank_{}", rank));
        // A rank is just a position in the reply, which getWorldBossRank has sorted. With two
        // players, ranks 1 and 2 come from entries 0 and 1, and rank 3 goes to showNobody.
        if (rank > reply.player_list_size()) {
            showNobody(row);
            continue;
        }
        showOnlineInfo(row, reply.player_list(rank - 1));
        setRewordShow(row, rank);
    }
    get<Label>("Myhonor").setText(getnumformat(reply.exploit()));
    // Three things must hold: the boss is gone, the player has earned something, and
    // accept_reward_status is still 0. With an exploit of 120 the button stays off as long as the
    // boss is there.
    PublicApi::setButtonState(get<Button>("btn_getprice"), !isWorldBossOn_ && reply.exploit() > 0 &&
                                                               reply.accept_reward_status() == 0);
}

void WBRank::showOnlineInfo(Widget& row, const pb::PlayerExploitPB& player)
{
    const pb::CardPB& hero = player.maincard().cardinfo();
    const define::Card* const card =
        app.GameData->cards.find(define::Card::id(hero.star(), hero.card_type()));
    // The server may name a card that this client's data lacks. Then the icon and the job stay as
    // they are, but the texts below are still filled in.
    if (card) {
        row.get<Image>("icon").setPicture(loop().pictures.file(thumbnailOf(*card, 'm')));
        showJob(row.get<Image>("job"), card->role_type);
    }
    row.get<Label>("name").setText(player.nickname());
    row.get<Label>("level").setText(fmt::format("{}级", hero.level()));
    row.get<Label>("exploit").setText(getnumformat(player.exploit()));
}

void WBRank::setRewordShow(Widget& row, int rank)
{
    std::vector<Goods> rewards;
    // A rank without a row in the data gives an empty list, not an error.
    if (const auto* const known =
            app.GameData->rankRewards.find(define::RankReward::worldBossKey(rank)))
        for (const define::Reward& reward : known->reward_list)
            rewards.push_back(Goods::reward(reward.type, reward.id, reward.num));
    showRewards(row, "reward_{}", rewards, this);
}

// The row keeps its places, each with a mark that nobody has it yet.
void WBRank::showNobody(Widget& row)
{
    for (const char* const name :
         {"icon", "job", "name", "level", "reward_1", "reward_2", "reward_3", "exploit"}) {
        auto& part = row.get<Widget>(name);
        // The part is hidden, not removed, since the mark takes its parent, anchor and position
        // from it.
        part.setVisible(false);
        auto& mark = part.parent()->add(copy(*haveNoneData_));
        mark.setAnchor(part.anchor());
        mark.setPosition(part.position());
        // name is a plain char pointer; the string_view makes this compare the text and not the
        // address.
        if (name == std::string_view("job")) mark.setText("--");
    }
}

void WBRank::claim()
{
    const auto take = [this](const pb::RewardResponse& reply) {
        // After a refusal the button stays as it was, so the player can try again.
        if (!agreed(reply)) return;
        PublicApi::setButtonState(get<Button>("btn_getprice"), false);
        int exp = 0;
        bool goods = false;
        for (const pb::DefineRewardItem& line : reply.reward_list()) {
            // A reply with 500 EXP and one PROP gives a message that names both the items and 500;
            // with EXP alone the part about items is left out.
            if (line.type() == Consts::RewardType::EXP) exp = line.num();
            goods |=
                line.type() == Consts::RewardType::PROP || line.type() == Consts::RewardType::EQPT;
        }
        PublicApi::setErrorNoticeMessage(
            fmt::format("领取成功！恭喜亲，获得{}{}经验", goods ? "道具奖励以及" : "", exp),
            "#WHEAT");
    };
    PublicApi::getReward(pb::RewardRequest::REWARD_TYPE_WORLD_BOSS, {this, take});
}
