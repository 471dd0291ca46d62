/*
 * Shows the world bosses that the server lists and opens the way to the fight and the ranking.
 * Whether a boss is there is always read from the first entry of the kept list, bosses_. A list
 * goes through getWorldBoss_Rank, which stores it, redraws the slots and starts the countdown, in
 * that order. The countdown writes its time into the first slot and gets a newer list through
 * getOnlineWorldBossInfo, which takes the same path again. startFight leaves line-up, pet and mode
 * in the session before the battle starts.
 */
#include "game/worldboss/WorldBoss.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/battle/StartBattle.hpp"
#include "game/pieces/Help.hpp"
#include "game/pieces/RewardCells.hpp"
#include "game/pieces/TimeText.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/Portraits.hpp"
#include "game/scenes/Opening.hpp"
#include "game/worldboss/WBRank.hpp"
#include "game/worldboss/WorldBossRequests.hpp"
#include "game/worldboss/WorldBossStage.hpp"

#include <fmt/format.h>

#include <vector>

static constexpr int slots = 3;
static constexpr int rewardPlaces = 3;
static constexpr int shownQuality = 2; // of all equipment, whatever it may turn out to be

void openWorldBoss(Screen& opener)
{
    openOver(opener, make<WorldBoss>(), PublicApi::getWorldBossInfo, &WorldBoss::getWorldBoss_Rank);
}

// The countdown's callbacks read bosses_ through isWorldBossOn. It is declared before countdown_
// and so is built before it and outlives it; keep that order.
WorldBoss::WorldBoss()
    : Screen("WorldBoss.ExportJson"),
      countdown_(
          *this,
          [this](int left) {
              get("slot_1")
                  .get<Label>(isWorldBossOn() ? "end_time" : "start_time")
                  .setText(hoursText(left));
          },
          [this](Then<bool> answered) { getOnlineWorldBossInfo(std::move(answered)); })
{
    get<Label>("NoticeText")
        .setText("规则说明：BOSS分身遍布秘境各个角落，勇士们需要在2分钟内找到BOSS真身。");
    get<Label>("NoticeText2")
        .setText("每次活动30分钟，击杀BOSS真身获得50点功勋，分身1点功勋，功勋排名前3有丰厚奖励！");
    get<Button>("btn_challange_1").onTap([this] { startFight(); });
    get<Button>("btn_rank").onTap([this] {
        // Boss and state are read at the tap, since the list is still empty when the screen is
        // built. Without a boss the event is 0.
        openExploitRank(*this, current() ? current()->id() : 0, isWorldBossOn());
    });
    get<Button>("informations").onTap([this] { openHelp(*this, "worldBoss"); });
    get<Button>("btn_exit").onTap([this] { exit(); });
}

// Or the city would open it again after the next fight.
void WorldBoss::exit()
{
    app.GameSession->setEnterMainScentype(Consts::BackToMainScene::Back);
    Screen::exit();
}

// --- Who comes when

const pb::WorldBossPB* WorldBoss::current() const
{
    return bosses_.boss_list().empty() ? nullptr : &bosses_.boss_list(0);
}

bool WorldBoss::isWorldBossOn() const
{
    // An open_countdown of 0 means that he is there; with 90 he is still to come.
    return current() && current()->open_countdown() == 0;
}

void WorldBoss::getWorldBoss_Rank(const pb::WorldBossListResponse& reply)
{
    bosses_ = reply;
    uichange();
    const pb::WorldBossPB* const boss = current();
    // For a boss who is there with a close_countdown of 900, it counts 900 down to his leaving;
    // for one with an open_countdown of 3600, it counts to his coming.
    countdown_.start(!boss             ? 0
                     : isWorldBossOn() ? boss->close_countdown()
                                       : boss->open_countdown());
}

// A refusal leaves the last list on view.
void WorldBoss::getOnlineWorldBossInfo(Then<bool> answered)
{
    PublicApi::getWorldBossInfo({this, [this, answered](const pb::WorldBossListResponse& reply) {
                                     if (agreed(reply)) getWorldBoss_Rank(reply);
                                     // The countdown hears of a refusal too. After an agreement,
                                     // the new list is already kept and the countdown started
                                     // again by the time this runs.
                                     answered(agreed(reply));
                                 }});
}

void WorldBoss::uichange()
{
    // Slots without a boss are drawn as well, or a shorter list would leave the old pictures
    // standing.
    for (int slot = 1; slot <= slots; ++slot) showBoss(slot);
    for (const char* const part : {"slot_image", "reward_back", "btn_challange_1"})
        get(part).setVisible(isWorldBossOn());
}

void WorldBoss::showBoss(int slot)
{
    auto& place = get<Widget>(fmt::format("slot_{}", slot));
    // Only the first in the list can be there. If he is and the list holds two, slot 1 shows the
    // end time, slot 2 a start time of question marks, and slot 3 has no picture.
    const bool here = slot == 1 && isWorldBossOn();
    for (const char* const part : {"start_image", "start_time"}) place.get(part).setVisible(!here);
    for (const char* const part : {"end_image", "end_time"}) place.get(part).setVisible(here);
    place.get<Label>("start_time").setText("??:??:??");
    const bool known = slot <= bosses_.boss_list_size();
    auto& picture = place.get<Image>("boss_image");
    picture.setVisible(known);
    // This has to return before the list is read, as slot - 1 would lie beyond its end.
    if (!known) return setWorldBossPrice(place, 0, true);
    const pb::WorldBossPB& boss = bosses_.boss_list(slot - 1);
    picture.setPicture(loop().pictures.file(getHeroIconPath(boss.boss_id(), heroIconType::tall)));
    // The rewards go by the id of the appearance, the picture above by boss_id.
    setWorldBossPrice(place, boss.id(), !here);
}

// Until he is there, his treasures lie under locks.
void WorldBoss::setWorldBossPrice(Widget& slot, int boss, bool locked)
{
    std::vector<Goods> rewards;
    if (const define::WorldBoss* const row = app.GameData->worldBosses.find(boss))
        for (const define::Reward& reward : row->displayReward) {
            // The reference holds only until the next emplace_back, which may move the vector's
            // contents.
            Goods& goods = rewards.emplace_back(Goods::reward(reward.type, reward.id));
            if (reward.type == Consts::RewardType::EQPT) goods.quality = shownQuality;
        }
    showRewards(slot, "reward_{}", rewards, this);
    // All three cells stay in view, however many rewards there are. With two of them under lock,
    // cells 1 and 2 have icon and lock, and cell 3 has neither.
    for (std::size_t i = 0; i < rewardPlaces; ++i) {
        auto& cell = slot.get<Widget>(fmt::format("reward_{}", i + 1));
        cell.setVisible(true);
        cell.get("cell_icon").setVisible(i < rewards.size());
        cell.get("cell_lock").setVisible(locked && i < rewards.size());
    }
}

// --- The hunt

void WorldBoss::startFight()
{
    const LineUp lineUp = app.GameSession->getFormationData().getNormalFormation();
    app.GameSession->setPVEFightCards(lineUp);
    // Set even without a pet, so that none from an earlier fight stays in the session.
    app.GameSession->setPVEFightPet(
        lineUp.pet_id ? app.GameSession->getPetInfo().getPet(*lineUp.pet_id) : nullptr);
    app.GameSession->setStagePlayMode(Consts::StagePlayStyle::WORLDBOSS);
    // current() isn't checked: uichange shows the button that leads here only while isWorldBossOn,
    // and that needs a boss. The callback holds a copy of the id, so a change of the list doesn't
    // touch it.
    startBattle([event = current()->id()] { return std::make_unique<WorldBossStage>(event); }, {});
}
