#include "rehearsal/Newcomer.hpp"

#include "game/App.hpp"
#include "game/guide/Guides.hpp"
#include "game/hud/UIDialog.hpp"
#include "game/tutorial/NewHandGuideManager.hpp"
#include "game/tutorial/UINewHandGuide.hpp"
#include "rehearsal/Client.hpp"

#include <algorithm>

using namespace engine;

static constexpr double longest = 300;     // seconds that a fight may take
static constexpr double untilNextTap = 15; // until he taps again
static constexpr Vec2 middle{design.width / 2, design.height / 2};

static const TutorialStep& current()
{
    return newHandGuide().guideList().at(static_cast<std::size_t>(newHandGuide().nowGuideID - 1));
}

void Newcomer::letThemCome()
{
    app.NowHandGuide = true;
    forgetGuides();
}

const TutorialStep* Newcomer::told()
{
    return newHandGuide().isDoNowHand && newHandGuide().isShown() ? &current() : nullptr;
}

bool Newcomer::isLoggedOut() const
{
    return client_.scene().name() == "MenuLogin";
}

// Before a fight and after it people talk, and a tap goes on.
static bool isTalk(const Node& node)
{
    return dynamic_cast<const UIDialog*>(&node) ||
           std::ranges::any_of(node.children(), [](const auto& child) { return isTalk(*child); });
}

void Newcomer::wait()
{
    constexpr double aMoment = 0.2;
    client_.pass(aMoment);
    if (client_.scene().name() != "BattleScene") return;
    if (isTalk(client_.scene())) client_.tap(middle);
    // Luck may be against him. What a defeat advises is no help yet, so he goes back.
    const Node* const advice = client_.scene().find("Panel_6");
    if (advice && advice->shown()) client_.tap("btn_again");
}

const TutorialStep* Newcomer::look()
{
    double tapped = 0;
    for (double passed = 0; newHandGuide().isDoNowHand && !isLoggedOut(); passed += 0.2) {
        if (const TutorialStep* const step = told()) return step;
        wait();
        // Without a guide's hand for long, a newcomer taps somewhere.
        if (passed - tapped >= untilNextTap && client_.shown<UINewHandGuide>()) {
            client_.tap(middle);
            tapped = passed;
        }
        if (passed > longest) throw Error(current().guide_id + ": no step comes after this");
    }
    return nullptr;
}

void Newcomer::follow()
{
    const TutorialStep* const step = look();
    if (!step) return;
    // A tap may come too early, while something still opens.
    double tapped = -untilNextTap;
    for (double passed = 0; newHandGuide().isDoNowHand && &current() == step; passed += 0.2) {
        if (isLoggedOut()) return;
        const bool pointsAtIt = client_.shown<UINewHandGuide>(); // in a fight it doesn't
        if (passed == 0 || (passed - tapped >= untilNextTap && pointsAtIt)) {
            client_.tap(pointsAtIt ? UINewHandGuide::onScene().target().value_or(middle) : middle);
            tapped = passed;
        }
        wait();
        if (passed > longest) throw Error(step->guide_id + " leads nowhere");
    }
}
