#pragma once

#include "engine/Node.hpp"

#include <optional>
#include <string>
#include <string_view>

// What screens tell the guides, each once per event. None of these answers with anything but
// whether a guide runs, so a screen never waits for one.

// --- The new player's tutorial
bool isDoNowHand(); // it runs
enum class GuidePhase
{
    tapped = 1, // a control was released that the tutorial may have pointed at
    arrived = 2 // what follows is on the screen
};
void TOGUIDEBYTOUCH(GuidePhase phase);
// Shows the step at this place of its list.
void TOGUIDEBYID(int position);
// The server's record of the player has come, with how far he is.
void takeTutorialStep(int step);
// The player has come to the city: out of a fight, or else he may be led from there.
void beginTutorial();
void comeBackToTutorial();
// The player has not come far enough to be led to a finished quest by itself.
bool isGuanZiReward();
// There is no free draw, so nothing points at it.
void setLotteryNextId();

// --- The opening battle
// It asks for a step of its guide, or ends the one that is shown. In all other fights nothing
// happens.
void TOBATTLEGUIDEBYID(std::string_view id = {}, engine::Node* scene = nullptr);

// --- The first use of a feature. Its guide is known by a name, such as "Shop".
struct GuidePlace
{
    engine::Node* Layer = nullptr;        // the running scene, if none
    std::optional<engine::Vec2> pos = {}; // in place of the step's own
    int upOrDown = 0; // the side of the hand: 1 below, 2 above, 0 whichever fits
};
void toGuide(std::string_view feature, int step, const GuidePlace& place = {});
// Whether it is done or doesn't apply.
bool getStatesByName(std::string_view feature);
void setGuideSeen(int id); // as the server remembers it

// --- The pointer that leads from a quest to where it is done
// Leads on with a quest on the ways of quest/QuestWays.hpp, by how far it is. The steps are those
// of `quest_event` in its definition.
enum class QuestStep
{
    fresh = 1, // locked ones as well
    inProgress,
    done
};
void updateTAsk(int quest, QuestStep step);
// Points at a place of the host: a cell, a button, or a point without a size.
void TOQUESTGUIDE(const engine::Rect& target, engine::Node& host, int upOrDown = 0);
void TOQUESTGUIDE(const engine::Node& control, engine::Node& host, int upOrDown = 0);
// Where something is on the host of a guide, for those who give a place.
engine::Rect placeOn(const engine::Node& host, const engine::Node& control);
// The player has come as far as this step of a guide.
void QuestGuideDo(int guide, int step, engine::Node& host,
                  const std::optional<engine::Rect>& target = {});
// Takes the pointer off the host, when a control that may have had it is touched.
void QuestGuideDo(engine::Node& host);
// What the quest guide of this number leads to, if it is the one that runs: a skill, for the skill
// screen.
std::string targetOfGuide(int guide);
// The city folds its fans, since something was touched. Whoever enters a feature by its door stays
// on the way that leads there.
void updateNowGuideByFunName(std::string_view entered);
// The player is back on this screen; if nothing points anywhere now, he has left the way.
void updateNowGuideByLayer(const engine::Node& host);

// Another role begins with guides of its own.
void forgetGuides();
