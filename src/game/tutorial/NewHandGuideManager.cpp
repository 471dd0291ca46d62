#include "game/tutorial/NewHandGuideManager.hpp"

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/campaign/StageGuide.hpp"
#include "game/campaign/UIStageSelect.hpp"
#include "game/city/CityDoors.hpp"
#include "game/city/CityGifts.hpp"
#include "game/city/CityQuests.hpp"
#include "game/city/CityWalk.hpp"
#include "game/city/FanGuide.hpp"
#include "game/city/MainScene.hpp"
#include "game/common/Find.hpp"
#include "game/common/PublicApi.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/quest/QuestManager.hpp"
#include "game/scenes/Shown.hpp"
#include "game/tutorial/UINewHandGuide.hpp"
#include "rules/Tasks.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

static bool isHeroWalking()
{
    MainScene* const city = MainScene::running();
    return city && city->quests().walk().isUnderWay();
}

NewHandGuideManager::NewHandGuideManager()
    : isDoNowHand(app.NowHandGuide),
      guideList_(readTutorial()),
      endGuideId(getIdByGuideId("end"))
{}

const TutorialStep* NewHandGuideManager::find(int position) const
{
    const bool there = position > 0 && position <= static_cast<int>(guideList_.size());
    return there ? &guideList_[static_cast<std::size_t>(position - 1)] : nullptr;
}

int NewHandGuideManager::getIdByGuideId(std::string_view guide_id) const
{
    const auto step = std::ranges::find(guideList_, guide_id, &TutorialStep::guide_id);
    return step == guideList_.end() ? 0 : static_cast<int>(step - guideList_.begin()) + 1;
}

// --- From step to step

void NewHandGuideManager::toGuide(int position)
{
    if (!isDoNowHand) return exit();
    if (position >= endGuideId) return finish();
    if (!find(position)) {
        isDoNowHand = false;
        fmt::print("没有该引导的配置，请查看\n");
    } else if (position < nowGuideID) {
        fmt::print("该引导已经执行过了\n");
    } else {
        report(position);
    }
}

void NewHandGuideManager::toNextGuide()
{
    if (nowGuideID >= endGuideId)
        exit();
    else if (awaited_)
        toGuide(awaited_);
    else if (const TutorialStep* const step = find(nowGuideID))
        toGuide(getIdByGuideId(step->next_guide_id));
}

void NewHandGuideManager::begun()
{
    if (state_ != State::shown) return;
    begunAt_ = app.time();
    missedAt_.reset();
}

// Whoever taps twice would touch what lies below, or close again what he has opened. If the server
// has refused, the hand is back soon.
bool NewHandGuideManager::isUnderWay() const
{
    constexpr double patience = 3;
    return state_ == State::shown && begunAt_ &&
           (app.time() - *begunAt_ < patience || isHeroWalking() || PublicApi::showsReward());
}

void NewHandGuideManager::touched()
{
    const int frame = loop().frameNumber();
    const bool awaited = state_ == State::shown || state_ == State::waiting;
    if (!isDoNowHand || !awaited || lastTouch_ == frame) return;
    lastTouch_ = frame;
    toNextGuide();
}

// Nobody is left without a hand: what was refused is asked for again, and whoever waits for
// something that doesn't come is led anew.
void NewHandGuideManager::tapped()
{
    constexpr double patience = 12;
    if (state_ == State::refused) return report(coming_);
    const TutorialStep* const step = find(nowGuideID);
    if (state_ == State::shown && step && step->isSwallowTouches == TutorialStep::none)
        return toNextGuide();
    const bool waits = state_ == State::waiting || state_ == State::returning;
    if (waits && !isHeroWalking() && app.time() - waitsSince_ > patience) leadAnew();
}

// So is he who does what the hand says, and nothing comes of it.
void NewHandGuideManager::followed()
{
    constexpr double patience = 5;
    if (!isShown()) return;
    if (!missedAt_)
        missedAt_ = app.time();
    else if (app.time() - *missedAt_ > patience)
        leadAnew();
}

// What goes wrong at the same step again isn't for him: he has come further by himself, or lacks
// what it takes. Then the next group begins.
void NewHandGuideManager::leadAnew()
{
    if (!MainScene::running()) return;
    state_ = State::returning;
    waitsSince_ = app.time();
    if (std::exchange(strayedAt_, nowGuideID) == nowGuideID)
        nowGuideID = beginningOf(find(nowGuideID)->new_id + 1);
    const auto there = [] { newHandGuide().isCanToGuide(*MainScene::running()); };
    shownOn<Screen>(*loop().scenes.current())->exitDownTo(Screen::Ground::city, there);
}

void NewHandGuideManager::report(int position)
{
    UINewHandGuide::onScene(); // nothing else can be touched meanwhile
    state_ = State::reporting;
    coming_ = position;
    const auto told = [position](bool yes) { newHandGuide().reported(position, yes); };
    PublicApi::Send_Player_Tutorial(find(position)->new_id, {forever, told});
}

void NewHandGuideManager::reported(int position, bool agreed)
{
    if (agreed) return show(position);
    state_ = State::refused; // until somebody taps
}

void NewHandGuideManager::show(int position)
{
    const TutorialStep& step = *find(position);
    UINewHandGuide::onScene().update(nullptr);
    nowGuideID = position;
    awaited_ = 0;
    state_ = State::waiting;
    waitsSince_ = app.time();
    MainScene* const city = MainScene::running();
    if (city && step.MainScene_doFunGuide) return doNewHandBtnGuide(*city);
    auto* const map = shownOn<UIStageSelect>(*loop().scenes.current());
    if (map && step.Stage_doNewGuide) return doNewHandStageGuide(*map, step.Stage_doNewGuide);
    if (city && !step.building.empty())
        return city->quests().walk().getBuildingPosition_guide(step.building);
    if (step.guide_id == "xslb_1") return showPresent();
    draw();
}

// The last present has come by now. If it isn't there, the player has opened it before and never
// heard of it.
void NewHandGuideManager::showPresent()
{
    state_ = State::reporting;
    const auto look = [](bool told) {
        MainScene* const city = MainScene::running();
        const bool there = !city || city->gifts().updateLBType();
        if (told && !there) return newHandGuide().finish();
        newHandGuide().draw();
    };
    PublicApi::Send_Player_Info_Bag({forever, look});
}

void NewHandGuideManager::draw()
{
    state_ = State::shown;
    begunAt_.reset();
    missedAt_.reset();
    UINewHandGuide::onScene().update(find(nowGuideID));
}

// --- The end

void NewHandGuideManager::exit()
{
    UINewHandGuide::leaveScene();
    isDoNowHand = false;
    nowGuideID = endGuideId;
    if (auto* const city = MainScene::running()) {
        city->gifts().updateLBType();
        city->doors().setBtnHX();
    }
}

void NewHandGuideManager::finish()
{
    PublicApi::Send_Player_Tutorial(find(endGuideId)->new_id);
    exit();
}

// --- What others ask

bool NewHandGuideManager::isGuanZiReward() const
{
    return isDoNowHand && nowGuideID < getIdByGuideId("stage_4");
}

void NewHandGuideManager::setLotteryNextId()
{
    if (const int position = getIdByGuideId("quest5_4"))
        guideList_[static_cast<std::size_t>(position - 1)].next_guide_id = "quest5_7";
}

// --- Beginning, and going on after a break

void NewHandGuideManager::takeTutorialStep(int step)
{
    if (const auto position = getDataByNewId(step)) nowGuideID = std::max(nowGuideID, *position);
}

std::optional<int> NewHandGuideManager::getDataByNewId(int step)
{
    const auto first = std::ranges::find(guideList_, step, &TutorialStep::new_id);
    const int position = first == guideList_.end()
                             ? step > guideList_.back().new_id ? endGuideId : 0
                             : static_cast<int>(first - guideList_.begin()) + 1;
    if (position == endGuideId) isDoNowHand = false;
    if (position == 0 && step != 0) return {};
    return position;
}

// Each group begins where a player stands who has just come: in the city, with nothing open.
int NewHandGuideManager::beginningOf(int new_id) const
{
    const auto first = std::ranges::find(guideList_, new_id, &TutorialStep::new_id);
    return static_cast<int>(first - guideList_.begin()) + 1;
}

void NewHandGuideManager::isCanToGuide(MainScene& city)
{
    if (!app.NowHandGuide) return finish();
    if (nowGuideID >= endGuideId) return exit();
    isDoNowHand = true;
    city.gifts().updateLBType();
    const bool unopened = city.gifts().lb_type == CityGifts::activation;
    if (nowGuideID == 0 && !unopened) {
        isDoNowHand = false; // until a log-in finds the present
        return;
    }
    const int group = nowGuideID ? find(nowGuideID)->new_id : 1;
    // What was opened can't be opened again.
    resume(city, group == 1 && !unopened ? 2 : group);
}

void NewHandGuideManager::resume(MainScene& city, int group)
{
    namespace Way = Consts::BackToMainScene;
    nowGuideID = beginningOf(group);
    const TutorialStep& step = *find(nowGuideID);
    if (step.isQuest) return resumeQuest(city, step);
    if (step.guide_id == "xslb_1" && !city.gifts().updateLBType()) return exit(); // it is open
    if (step.guide_id == "stage_1") {
        constexpr int firstStage = 10101;
        app.GameSession->setEnterMainScentype(Way::NextSection);
        app.GameSession->setNextSectionId(firstStage);
        waitFor(step.guide_id);
        return city.enter(doors::map);
    }
    if (step.guide_id == "stage_2") {
        waitFor(step.guide_id);
        return city.enter(doors::map, {.page = "guide"});
    }
    toGuide(nowGuideID);
}

// The story may have come further than the server was told: then its next quest counts, and after
// the last one that is guided, what comes behind it.
void NewHandGuideManager::resumeQuest(MainScene& city, const TutorialStep& step)
{
    const QuestManager& quests = app.GameSession->getQuest();
    const int quest = quests.getCurrentMainQuestID().value_or(0);
    const auto opening = std::ranges::find_if(guideList_, [quest](const TutorialStep& one) {
        return one.quest_id == quest && one.isQuest == TutorialStep::opening;
    });
    const bool claimed = step.isQuest == TutorialStep::claiming && step.quest_id != quest;
    if (claimed || opening == guideList_.end()) return resume(city, step.new_id + 1);

    nowGuideID = getIdByGuideId(opening->guide_id);
    switch (quests.getQuestState(quest)) {
    case QuestState::CANREWARD:
        waitFor(opening->next_guide_list.canRewarded);
        return city.quests().progressQuest(quest);
    case QuestState::INPROCESS:
        if (!quests.getQuestDataByID(quest)->tasks.contains(task::win))
            return toGuide(getIdByGuideId(opening->next_guide_list.inProcess));
        waitFor(opening->next_guide_list.inProcess);
        return city.enter(doors::map, {.page = "guide"});
    default: return toGuide(nowGuideID);
    }
}

// Whatever opens now brings this step.
void NewHandGuideManager::waitFor(std::string_view guide_id)
{
    nowGuideID = awaited_ = getIdByGuideId(guide_id);
    state_ = State::waiting;
    waitsSince_ = app.time();
    UINewHandGuide::onScene().update(nullptr);
}

// Out of a fight that was won, the hand leads on to the next stage, whose popup brings its step.
// Whoever went another way or has lost goes on from the city.
void NewHandGuideManager::comeBack(MainScene& city)
{
    namespace Way = Consts::BackToMainScene;
    const TutorialStep* const step = find(nowGuideID);
    if (step && step->next_guide_id == "stage_1" &&
        app.GameSession->getEnterMainScentype() == Way::NextSection)
        return waitFor(step->next_guide_id);
    app.GameSession->setEnterMainScentype(Way::Back);
    city.afterFrames(1, [&city] { newHandGuide().isCanToGuide(city); });
}
