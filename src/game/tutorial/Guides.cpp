/*
 * Gives the rest of the game plain functions for its three kinds of guides: features, quests and
 * the new player's tutorial. Each call goes to one of three managers, which are made at first use
 * and kept until forgetGuides drops them. placeOn turns a control into the rectangle of its host
 * that quest guides point at.
 */
#include "game/guide/Guides.hpp"

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/city/MainScene.hpp"
#include "game/guide/UIGuide.hpp"
#include "game/tutorial/FunGuideManager.hpp"
#include "game/tutorial/NewHandGuideManager.hpp"
#include "game/tutorial/QuestGuideManager.hpp"

#include <memory>

using namespace engine;

// Of the role that plays now.
static std::unique_ptr<FunGuideManager> features;
static std::unique_ptr<QuestGuideManager> quests;
static std::unique_ptr<NewHandGuideManager> newcomer;

FunGuideManager& funGuides()
{
    // Even a mere question makes the manager, so after forgetGuides the next call starts with a
    // fresh one.
    if (!features) features = std::make_unique<FunGuideManager>();
    return *features;
}

QuestGuideManager& questGuides()
{
    if (!quests) quests = std::make_unique<QuestGuideManager>();
    return *quests;
}

NewHandGuideManager& newHandGuide()
{
    if (!newcomer) newcomer = std::make_unique<NewHandGuideManager>();
    return *newcomer;
}

void forgetGuides()
{
    // References got from the accessors dangle after this. Code that waits for an answer should
    // fetch the manager again when it comes, as NewHandGuideManager's callbacks do.
    newcomer.reset();
    features.reset();
    quests.reset();
}

void setGuideSeen(int id)
{
    funGuides().setStatesById(id, true);
}

bool isDoNowHand()
{
    return newHandGuide().isDoNowHand;
}
void TOGUIDEBYTOUCH(GuidePhase phase)
{
    // Arrival moves the tutorial on to its next step; the other phase only notes the time, by
    // which isUnderWay tells that a tap is still being worked on.
    phase == GuidePhase::arrived ? newHandGuide().touched() : newHandGuide().begun();
}
void TOGUIDEBYID(int position)
{
    // Counts steps from 1 in the tutorial's list; a position behind the present one is ignored.
    newHandGuide().toGuide(position);
}

void takeTutorialStep(int step)
{
    // Unlike toGuide, this takes a group's new_id, and it never moves the tutorial back.
    newHandGuide().takeTutorialStep(step);
}
void beginTutorial()
{
    // Needs a running city, since the pointer is followed unchecked; the same holds for
    // comeBackToTutorial.
    newHandGuide().isCanToGuide(*MainScene::running());
}
void comeBackToTutorial()
{
    newHandGuide().comeBack(*MainScene::running());
}
bool isGuanZiReward()
{
    return newHandGuide().isGuanZiReward();
}
void setLotteryNextId()
{
    newHandGuide().setLotteryNextId();
}

// --- Features

void toGuide(std::string_view feature, int step, const GuidePlace& place)
{
    funGuides().toGuide(feature, step, place);
}

bool getStatesByName(std::string_view feature)
{
    return funGuides().getStatesByName(feature);
}

// --- Quests

void updateTAsk(int quest, QuestStep step)
{
    questGuides().updateTAsk(quest, step);
}

void TOQUESTGUIDE(const Rect& target, Node& host, int upOrDown)
{
    questGuides().toQuestGuide({.pos = target, .upOrDown = upOrDown}, host);
}

void TOQUESTGUIDE(const Node& control, Node& host, int upOrDown)
{
    TOQUESTGUIDE(placeOn(host, control), host, upOrDown);
}

Rect placeOn(const Node& host, const Node& control)
{
    // Converting two opposite corners, not just one and the size, takes in the scales of both
    // nodes. A control of 100 by 50 shown at 0.8 in an unscaled host gives 80 by 40.
    const auto [x, y, width, height] = control.area();
    const Vec2 corner = host.fromScreen(control.toScreen({x, y}));
    const Vec2 opposite = host.fromScreen(control.toScreen({x + width, y + height}));
    return {corner.x, corner.y, opposite.x - corner.x, opposite.y - corner.y};
}

void QuestGuideDo(int guide, int step, Node& host, const std::optional<Rect>& target)
{
    questGuides().isCanDoGuide(guide, step, host, target);
}

void QuestGuideDo(Node& host)
{
    // Without a step, it closes the guide that lies on the host, if there is one.
    if (UIGuide* const guide = UIGuide::on(host)) guide->exit();
}

std::string targetOfGuide(int guide)
{
    return questGuides().getIdById(guide);
}

void updateNowGuideByFunName(std::string_view entered)
{
    questGuides().updateNowGuideByFunName(entered);
}

void updateNowGuideByLayer(const Node& host)
{
    questGuides().updateNowGuideByLayer(host);
}
