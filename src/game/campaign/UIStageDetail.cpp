/*
 * Shows a stage before the fight and leads on to the fight or to the sweep. loadStage takes a
 * reply, keeps the tries left in remain_ and redraws the window from that and from stage_, which
 * the screen refers to and does not own. The first reply is fetched by whoever opens the screen,
 * later ones by setAfterSweepShow, after a sweep or when newDay_ asks. whyNoSweep holds the rule
 * for sweeping: the button's look, the refusal on a tap and maySweep go by it.
 */
#include "game/campaign/UIStageDetail.hpp"

#include "Fight.pb.h"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/battle/StarRule.hpp"
#include "game/campaign/Places.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/campaign/Sweep.hpp"
#include "game/campaign/UIStageDetailNotice.hpp"
#include "game/campaign/UISweepNum.hpp"
#include "game/common/PublicApi.hpp"
#include "game/guide/Guides.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/LineUpGroup.hpp"
#include "game/pieces/Looks.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"
#include "game/scenes/networkconnections.hpp"

#include <fmt/format.h>

namespace DrawType = Consts::StageDrawType;

static constexpr int rewardSlots = 5;
static constexpr int allStars = 3;
static constexpr float beside = 853; // where the fight's button stands with the sweep's beside it
static constexpr Color noTries{216, 40, 48, 255};
static constexpr Color tries{63, 143, 43, 255};

UIStageDetail::UIStageDetail(PlayerSectionInfo& stage)
    : Screen("StageDetailUI.ExportJson"),
      stage_(stage),
      newDay_(*this, [this](const Then<bool>& answered) { setAfterSweepShow(answered); })
{
    // The guide hears of the tap before exit() runs, because exit() itself reports the next phase,
    // arrived.
    get<Button>("exit").onTap([this] {
        TOGUIDEBYTOUCH(GuidePhase::tapped);
        exit();
    });
    setTouchEnabled(true);
    onTap([this] { exit(); }); // beside the window
    get<Button>("btn_begin").onTap([this] { fight(); });
    get<Button>("btn_clean").onTap([this] { sweep(); });
    get<Button>("btnStarRule").onTap([this] {
        const bool attack = stage_.winType == Consts::StageWinType::Attack;
        const std::string rule =
            fmt::format("{}。{}",
                        attack ? "冲塔：在规定时间内，击毁敌方主城就可获得相应星级"
                               : "守塔：在规定时间内，守住己方主城不被毁灭即可获得相应星级",
                        starDemands(stage_, starRulesOf(stage_)));
        openOver(*this, networkconnections::tips("星级说明", rule), {.hidesOpener = false});
    });
    onPlaceTap(get<Widget>("line_up"), [this](int) { editLineUp(); });
}

void UIStageDetail::exit()
{
    // Taken before Screen::exit, while this screen still lies over its opener. The sweep guide
    // needs it afterwards for its step 5, which is left out where there is no opener.
    Screen* const map = opener();
    Screen::exit();
    TOGUIDEBYTOUCH(GuidePhase::arrived);
    if (map) QuestGuideDo(sweepGuide, 5, *map);
}

void UIStageDetail::show()
{
    showLineUp();
    Screen::show();
    TOGUIDEBYTOUCH(GuidePhase::arrived);
}

// --- What it shows

void UIStageDetail::loadStage(const pb::SectionDetailResponse& reply)
{
    // This comes first, since grayButton and setRemainNumber read it.
    remain_ = reply.remain_number();
    showStory();
    showStars();
    showRewards();
    showLineUp();
    grayButton();
    setRemainNumber();
}

void UIStageDetail::showStory()
{
    // The chapter may not be found. The title then has nothing before its dash, but the rest is
    // still shown.
    const PlayerChapterInfo* const chapter =
        app.PlayerStageManager->getChapter(stage_.type, stage_.chapter_id);
    get<Label>("txt_title")
        .setText(fmt::format("{}-{}", chapter ? chapter->chapter_name : "", stage_.section_name));
    get<Label>("txt_describe").setText(fmt::format("{} {}", stageNumber(stage_), stage_.remark));
    get<Label>("txt_cost").setText(std::to_string(stage_.energyRequire));
    const CardInfo& hero = app.GameSession->getMainRole();
    get<Image>("hero_role")
        .setPicture(loop().pictures.file(app.GameData->getHeroIconRoot(hero.star, hero.card_type)));
}

void UIStageDetail::showStars()
{
    get("panel_stars")
        .setVisible(stage_.drawType == DrawType::PRIMARY || stage_.drawType == DrawType::BOSS);
    ::showStars(get("panel_stars"), stage_.star, "star0#");
}

void UIStageDetail::showRewards()
{
    const std::vector<RewardRow> rewards = stage_.getDisplayRewardItems();
    // The layout's cells are item01 to item05. With three rewards the slots 0 to 2 are filled and
    // the last two hidden; a sixth reward would not be shown.
    for (int i = 0; i < rewardSlots; ++i) {
        auto& cell = get<Widget>(fmt::format("item0{}", i + 1));
        const auto slot = static_cast<std::size_t>(i);
        cell.setVisible(slot < rewards.size());
        if (slot >= rewards.size()) continue;
        const RewardRow& row = rewards[slot];
        showGoods(cell, Goods::of(row));
        cell.setTouchEnabled(true);
        // The row is captured by value, because rewards ends with this method and the tap comes
        // later.
        cell.onTap([this, row] {
            openOver(*this, networkconnections::itemTip(row.name, row.description),
                     {.hidesOpener = false});
        });
    }
}

// VIPs have more in the elite stages.
static int triesADay(const PlayerSectionInfo& stage)
{
    // The greater number counts: 3 tries of the stage and 5 of the VIP row give 5, while a VIP row
    // with 2 leaves 3. Without a row for the player's VIP level the stage's own number stands.
    const define::Vip* const vip = app.GameData->vips.find(app.GameSession->getPlayerInfo().vip);
    const bool more = vip && stage.type == Consts::ChapterType::ELITE;
    return more ? std::max(stage.timesPerDay, vip->weep_count) : stage.timesPerDay;
}

// The number before the slash comes from the reply, the one behind it is reckoned here and only
// shown. 2 of 3 reads "2/3" in the colour of tries, 0 of 3 reads "0/3" in that of noTries.
void UIStageDetail::setRemainNumber()
{
    get("panel_remain").setVisible(remain_ != -1);
    auto& number = get<Label>("txt_num");
    number.setText(fmt::format("{}/{}", remain_, triesADay(stage_)));
    number.setColor(remain_ == 0 ? noTries : tries);
}

// What has been won with all stars can be swept as long as there are tries.
std::string UIStageDetail::whyNoSweep() const
{
    // The first hindrance found is the one that is named: level, then stars, then tries. No limit,
    // which is -1, passes the last test, since only 0 counts as used up.
    constexpr int level = Consts::LevelToOpenSystem::PVE_sweep;
    if (app.GameSession->getMainRoleIDLevel() < level) return fmt::format("{}级可以扫荡", level);
    if (stage_.star < allStars) return "三星通关后可以扫荡";
    return remain_ == 0 ? "本关挑战次数已用完" : "";
}

bool UIStageDetail::maySweep() const
{
    // The button's visibility stands for grayButton's choice by kind of stage, which whyNoSweep
    // knows nothing of. Before the first loadStage remain_ is 0, so the answer is no.
    return get("btn_clean").visible() && whyNoSweep().empty();
}

// Small stages are not worth a sweep, but elite ones always are.
void UIStageDetail::grayButton()
{
    // A normal MINI stage has no sweep button, and the fight's button moves to the middle, taking
    // the cost panel along. An elite MINI stage keeps both buttons.
    const bool small = stage_.drawType == DrawType::MINI || stage_.drawType == DrawType::BONUS;
    const bool sweeps = stage_.type == Consts::ChapterType::ELITE || !small;
    const bool triesLeft = remain_ != 0;
    auto& begin = get<Button>("btn_begin");
    auto& clean = get<Button>("btn_clean");
    clean.setVisible(sweeps);
    begin.setPosition(sweeps ? beside : design.width / 2, begin.y());
    get("panel_cost").setPosition(begin.x(), get("panel_cost").y());
    // Gets false only where a sweep button is shown and remain_ is 0. Small stages get true
    // whatever remain_ says, and -1 counts as tries left.
    PublicApi::setButtonState(begin, !sweeps || triesLeft);
    // Only the look is set here. sweep() asks whyNoSweep again on the tap and tells the reason.
    clean.setLook(whyNoSweep().empty() ? Look::plain : Look::grey);
}

// --- Who comes along

void UIStageDetail::showLineUp()
{
    const LineUp lineUp = app.GameSession->getFormationData().getNormalFormation();
    ::showLineUp(get<Widget>("line_up"), lineUp);
    // Set at each drawing of the line-up, so that the fight's pet follows a change made on another
    // screen. A line-up without a pet clears it.
    app.GameSession->setPVEFightPet(
        lineUp.pet_id ? app.GameSession->getPetInfo().getPet(*lineUp.pet_id) : nullptr);
}

void UIStageDetail::editLineUp()
{
    openWay(*this, doors::lineUp);
}

// --- Off to the fight

void UIStageDetail::fight()
{
    // Energy is looked at first, then the pet's mood, and the first shortage found ends the
    // attempt. A pet that is too tired offers the way to the line-up; no pet at all is no
    // hindrance.
    if (app.GameSession->getPlayerInfo().energy < stage_.energyRequire)
        return openShortage(*this, Shortage::noEnergy);
    const PlayerPetInfo* const pet = app.GameSession->getMainPet();
    if (pet && pet->mood < Consts::petMinMood)
        return openShortage(*this, Shortage::noMood, pet->pet_id, [this] { editLineUp(); });
    if (stage_.can_play != 1) return;
    TOGUIDEBYTOUCH(GuidePhase::tapped);
    // The cards are handed over before startFight, which is given nothing but the stage's id.
    app.GameSession->setPVEFightCards(app.GameSession->getFormationData().getNormalFormation());
    app.PveManager->startFight(stage_.section_id);
}

void UIStageDetail::sweep()
{
    if (const std::string why = whyNoSweep(); !why.empty())
        return PublicApi::setErrorNoticeMessage(why);
    if (sweepTickets() == 0) return openShortage(*this, Shortage::noSweep);
    app.GameSession->setPVEFightCards(app.GameSession->getFormationData().getNormalFormation());
    const auto changePet = [this] { editLineUp(); };
    // Another round goes through sweep() from the top, so that the hindrances and the tickets are
    // tested anew.
    const Sweep how{.swept = [this] { setAfterSweepShow(); },
                    .again = [this] { sweep(); },
                    .changePet = changePet};
    // how is copied into the lambda, because it is a local and the picker calls start after this
    // method has returned.
    const auto start = [this, how](int num) { sweepStage(*this, stage_, num, how); };
    auto& picker = openOver(*this, make<UISweepNum>(stage_, remain_, start, changePet),
                            {.hidesOpener = false});
    QuestGuideDo(sweepGuide, 2, picker);
}

void UIStageDetail::setAfterSweepShow(const Then<bool>& answered)
{
    // The window is redrawn before answered is called. A refused reply leaves the old numbers
    // standing, and the caller hears false.
    const auto take = [this, answered](const pb::SectionDetailResponse& reply) {
        if (agreed(reply)) loadStage(reply);
        answered(agreed(reply));
    };
    app.PveManager->loadSection(stage_.section_id, {this, take});
}
