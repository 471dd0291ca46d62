/*
 * Lists the arena's ranking, with a popup that shows whom a player fights with. Rows are copies of
 * one template and are filled from the session's record, so after a new reply update() only has to
 * give the table its length. The rows share the one popup, which is why opening it first clears
 * what the last player left, and why scrolling or tapping a row hides it.
 */
#include "game/arena/UIArenaRanklists.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/TableView.hpp"
#include "game/App.hpp"
#include "game/arena/arenaRanklists.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/pieces/Rank.hpp"
#include "game/pieces/RewardCells.hpp"
#include "game/player/GameData.hpp"
#include "game/player/Portraits.hpp"
#include "rules/Limits.hpp"

#include <fmt/format.h>

#include <array>

static constexpr int shownMercenaries = 4;

UIArenaRanklists::UIArenaRanklists()
    : Screen("Arena_RankListsUI.ExportJson"),
      row_(takeTemplate<Widget>("ranklistItem"))
{
    get<Button>("returnBtn").onTap([this] { exit(); });
    get<Button>("exitBtn").onTap([this] { exitAll(); });
    auto& table = get<TableView>("ranklayer");
    table.setCells(
        row_->size(), [this] { return copy(*row_); },
        [this](Widget& row, int index) { fillRow(row, playerAt(index)); });
    // The popup gets its place once, when it opens, and would stay behind while the rows move.
    table.onScroll([this] { get("showLineup").setVisible(false); });
}

// The record has the best last.
const arenaPlayerPB& UIArenaRanklists::playerAt(int index) const
{
    // With 50 players, index 0 reads entry 49 and index 49 reads entry 0. An index outside the
    // record makes at() throw.
    const auto& players = app.GameSession->getArenaRanklists().players;
    return players.at(players.size() - 1 - static_cast<std::size_t>(index));
}

void UIArenaRanklists::update()
{
    get<TableView>("ranklayer")
        .reload(static_cast<int>(app.GameSession->getArenaRanklists().players.size()));
}

// The first three have a row and a ribbon of their own.
static void decorate(Widget& row, int rank)
{
    static constexpr std::array ribbons{"yellow", "blue", "red"};
    // Rank 1 takes ribbons[0], yellow, and rank 3 takes ribbons[2], red. The lower bound keeps a
    // rank of 0 from reading in front of the array.
    const bool best = rank >= 1 && rank <= static_cast<int>(ribbons.size());
    row.get<Image>("rankImageAfter")
        .setPicture(loop().pictures.frame(best ? "common_rankBg.png" : "common_boss-pai-8.png"));
    auto& ribbon = row.get<Image>("ribbonPic");
    // Set in both cases, so that a row filled again for another rank doesn't keep an old ribbon.
    ribbon.setVisible(best);
    if (best)
        ribbon.setPicture(loop().pictures.frame(
            fmt::format("common_{}Ribbon.png", ribbons[static_cast<std::size_t>(rank - 1)])));
    showRank(row.get<Image>("rankImage"), row.get<Label>("rankTextImage"), rank);
}

void UIArenaRanklists::fillRow(Widget& row, const arenaPlayerPB& player)
{
    decorate(row, player.rank);
    showReward(row, player.rank);
    row.get<Label>("heroLevel").setText(std::to_string(player.level));
    row.get<Label>("heroName").setText(player.nickname);
    row.get<Label>("totalStrength").setText(setStringFormat(player.defense_power));
    if (const define::Card* const hero = player.getMianRoleAndMercenaryRoles().main) {
        row.get<Image>("heroIcon").setPicture(loop().pictures.file(thumbnailOf(*hero, 'm')));
        showJob(row.get<Image>("heroType"), hero->role_type);
    }
    row.onTap([this] { get("showLineup").setVisible(false); });
    // The player is captured by value, so the lineup can still be shown if the record is replaced
    // after the row was filled.
    row.get<Button>("lookkupLineup").onTap([this, &row, player] { showLineup(row, player); });
}

void UIArenaRanklists::showReward(Widget& row, int rank)
{
    // Null for a rank that earns nothing: the label is hidden, and showRewards() is given an empty
    // list.
    const define::RankReward* const earned = app.GameData->getPVPRankReward(rank);
    row.get("Label_846").setVisible(earned);
    std::vector<Goods> goods;
    if (earned)
        for (const define::Reward& reward : earned->reward_list)
            goods.push_back(Goods::reward(reward.type, reward.id, reward.num));
    showRewards(row, "reword{}", goods, this, [this] { get("showLineup").setVisible(false); });
}

// --- Whom somebody fights with

// The stars stand at the end of their row.
static void showMember(Widget& slot, const std::string& portrait, int star, int level)
{
    slot.setVisible(true);
    slot.get<Image>("heroIcon").setPicture(loop().pictures.file(portrait));
    slot.get<Label>("HeroLevel").setText(std::to_string(level));
    // If the limit is 5 and the hero has 2 stars, i > 3 holds for 4 and 5: those get the Ystar
    // picture, 1 to 3 the Bstar one.
    for (int i = 1; i <= limit::heroStar; ++i)
        slot.get<Image>(fmt::format("HeroStar0{}", i))
            .setPicture(loop().pictures.frame(i > limit::heroStar - star ? "common_Ystar.png"
                                                                         : "common_Bstar.png"));
}

void UIArenaRanklists::showLineup(Widget& row, const arenaPlayerPB& player)
{
    constexpr float below = 30;
    auto& popup = get<Widget>("showLineup");
    popup.setVisible(true);
    // Only the height follows the row: if its origin is at 400 on the screen, the popup goes to
    // 370.
    popup.setPosition(popup.x(), row.toScreen({0, 0}).y - below);
    // The player shown before may have had more mercenaries, and their slots would still be
    // visible.
    for (int i = 1; i <= shownMercenaries; ++i)
        popup.get(fmt::format("Mercenary0{}", i)).setVisible(false);
    int place = 0;
    for (const auto& [role, card] : player.getMianCardAndMercenaryCards().mercenaries) {
        if (place == shownMercenaries) break;
        auto& slot = popup.get<Widget>(fmt::format("Mercenary0{}", ++place));
        const define::Card& hero = app.GameData->cards.get(role);
        showMember(slot, thumbnailOf(hero, 'm'), card.star, card.level);
        showJob(slot.get<Image>("HeroType"), hero.role_type);
    }

    auto& slot = popup.get<Widget>("Pet");
    const auto& pet = player.join_pet;
    // Null without a pet, and also for one that the game data doesn't have. In both cases the slot
    // is hidden and nothing more is filled in.
    const define::Pet* const kind =
        pet ? app.GameData->pets.find(define::Pet::key(pet->star(), pet->pet_id())) : nullptr;
    slot.setVisible(kind);
    if (!kind) return;
    showMember(slot, "pet/icon/" + kind->pet_icon, pet->star(), pet->level());
    showPetType(slot.get<Image>("HeroType"), kind->pet_type);
}
