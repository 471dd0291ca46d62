/*
 * Lets the player pick one of the opponents held in the shared tower records and starts the fight
 * against him. openTowerMatch asks the server only if no free set is waiting there, and
 * updateDefendersInfo then fills the cards. A tap on a card goes to choose, which remembers the
 * slot, and startFight looks that slot up in the records again. Changing the opponents for
 * diamonds replaces the set, so it goes through updateDefendersInfo too, which drops the old
 * choice.
 */
#include "game/tower/HeavenRushTowerMatch.hpp"

#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/arena/PvpManager.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/pieces/Purse.hpp"
#include "game/scenes/Opening.hpp"
#include "game/tower/HeavenRushTower.hpp"
#include "game/tower/TowerRequests.hpp"
#include "game/tower/Troupes.hpp"
#include "rules/Tower.hpp"

#include <fmt/format.h>

// Slots count from 0 in the code and from 1 in the layout: slot 0 is Image_defender_1_background.
static std::string slotName(int slot)
{
    return fmt::format("Image_defender_{}_background", slot + 1);
}

void openTowerMatch(Screen& opener)
{
    const auto match = [](Then<bool> then) {
        // The flag is set by a free match and falls after a fight that was not lost. While it is
        // set, the stored opponents are shown again without a request, so closing and reopening
        // the screen does not bring new ones.
        if (towerRecords().defenders_info.is_free_update) return then(true);
        PublicApi::matchTower(0, then);
    };
    openOver(opener, make<HeavenRushTowerMatch>(), match,
             &HeavenRushTowerMatch::updateDefendersInfo);
}

HeavenRushTowerMatch::HeavenRushTowerMatch()
    : Screen("HeavenRushTowerMatch.ExportJson"),
      troupe_(add(make<TroupeDetail>()))
{
    get<Button>("Button_close").onTap([this] { exit(); });
    get<Button>("Button_start_fight").onTap([this] { startFight(); });
    get<Button>("Button_change_opponents").onTap([this] { changeOpponents(); });
    get<Label>("BitmapLabel_cash").setText(std::to_string(tower::opponentsCash));
    updateAttackerInfo();
}

void HeavenRushTowerMatch::updateAttackerInfo()
{
    const pb::HeavenRushTowerPlayerPB& player = towerRecords().player_info;
    auto& panel = get<Widget>("Panel_attacker");
    updateHeroDetail(panel.get<Widget>("Image_attacker"), player);
    updateSlaveAndPetDetail(panel, player);
    // The second row has its middle where the panel has it, whoever is missing.
    auto& last = panel.get("slave_4");
    auto& pet = panel.get("pet");
    // If just one of the two is visible, it moves to the middle, to 300 in a panel 600 wide, and
    // keeps its height. With both or neither visible the layout's places stay. This has to follow
    // updateSlaveAndPetDetail, which fills the panel. Nothing puts the places back, so it counts
    // on running once, from the constructor.
    for (Node* const alone : {&last, &pet})
        if (last.visible() != pet.visible()) alone->setPosition(panel.size().width / 2, alone->y());
    panel.get<Label>("Label_name").setText(player.nickname());
    panel.get<Label>("Label_score_num").setText(getnumformat(player.score(), ","));
}

void HeavenRushTowerMatch::updateDefendersInfo()
{
    // The choice is an index into the stored set, and would point at somebody else once the set
    // has changed.
    opponent_list_info_index.reset();
    showWorth("+??", "-??");
    const auto& opponents = towerRecords().defenders_info.data;
    for (int slot = 0; slot < tower::opponents; ++slot) {
        auto& card = get<Widget>(slotName(slot));
        card.get("Image_highlight").setVisible(false);
        // With two opponents for three slots, slot 2 is hidden and skipped before the list is read
        // past its end.
        card.setVisible(slot < std::ssize(opponents));
        if (!card.visible()) continue;
        const auto& player = opponents[static_cast<std::size_t>(slot)];
        updateHeroDetail(card.get<Widget>("Image_defender"), player);
        card.get<Label>("Label_name").setText(player.nickname());
        card.get<Label>("Label_score_num").setText(std::to_string(player.score()));
        card.onTap([this, slot] { choose(slot); });
        // The player is copied for the button, because a new match replaces the stored list he
        // comes from.
        card.get<Button>("Button_view").onTap([this, &card, player] {
            troupe_.showBeside(card.get("Image_defender"), player);
        });
    }
}

void HeavenRushTowerMatch::choose(int slot)
{
    opponent_list_info_index = slot;
    for (int other = 0; other < tower::opponents; ++other)
        get<Widget>(slotName(other)).get("Image_highlight").setVisible(other == slot);
    const auto& worth =
        towerRecords().defenders_info.data.at(static_cast<std::size_t>(slot)).battle_info();
    showWorth(worth.win_score(), worth.lose_score());
}

void HeavenRushTowerMatch::showWorth(const std::string& win, const std::string& loss)
{
    get("Panel_win_score").get<Label>("Label_num").setText(win);
    get("Panel_lose_score").get<Label>("Label_num").setText(loss);
}

void HeavenRushTowerMatch::changeOpponents()
{
    // This only checks the purse. The diamonds are taken off in matchTower, when the reply is
    // taken in.
    if (!affords(diamonds(tower::opponentsCash), "钻石不足")) return;
    PublicApi::matchTower(tower::opponentsCash, {this, [this](bool agreed) {
                                                     if (agreed) updateDefendersInfo();
                                                 }});
}

void HeavenRushTowerMatch::startFight()
{
    // This asks whether there is a choice at all, so slot 0 counts as chosen. It has to come
    // before the value is read.
    if (!opponent_list_info_index) return PublicApi::setErrorNoticeMessage("未选择对手");
    const auto slot = static_cast<std::size_t>(*opponent_list_info_index);
    app.PvpManager->startTowerFight(towerRecords().player_info,
                                    towerRecords().defenders_info.data.at(slot));
}
