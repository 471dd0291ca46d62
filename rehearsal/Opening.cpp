/*
 * Plays in rounds: each looks at what is on display, taps at most one thing, and lets a second
 * pass in tenths. The scene and the guide's step are asked for again each time, since a tap may
 * change both.
 */
#include "rehearsal/Opening.hpp"

#include "game/App.hpp"
#include "game/guide/GuideHint.hpp"
#include "game/tutorial/BattleGuideManager.hpp"
#include "game/tutorial/UIBattleGuide.hpp"

#include <algorithm>

using namespace engine;

static const BattleGuideStep* shownStep(const Client& client)
{
    const BattleGuideManager& guide = *app.BattleGuideManager;
    const auto& steps = guide.script().guidebattleList;
    const auto step = std::ranges::find(steps, guide.nowGuideID(), &BattleGuideStep::id);
    const auto* const overlay = client.shown<UIBattleGuide>();
    // An id that the script doesn't list gives null, just as a hidden overlay does.
    return overlay && overlay->shows() && step != steps.end() ? &*step : nullptr;
}

static void goOn(Client& client)
{
    const BattleGuideStep* const step = shownStep(client);
    const Node* const story = client.scene().find("nextBtn");
    // The story's button goes before the hand. With neither there, nothing is tapped but the way
    // back from the result.
    if (story)
        client.tap(*story);
    else if (step)
        client.tap(step->pos.value_or(Vec2{design.width / 2, design.height / 2}));
    else if (app.BattleGuideManager->nowGuideID() == "battle_result")
        client.tap("btn_back"); // somebody has tapped the hint away
}

void playOpening(Client& client, std::string_view until)
{
    constexpr double reading = 1;
    constexpr double longest = 600;
    const double start = client.clock().now();
    client.passUntilScene("BattleScene");
    // An empty name matches no step, so the battle is played to its end.
    const auto there = [&] {
        return !until.empty() && app.BattleGuideManager->nowGuideID() == until;
    };
    while (client.scene().name() == "BattleScene" && !there()) {
        // The wait for the scene counts towards these 600 seconds.
        if (client.clock().now() - start > longest)
            throw Error(app.BattleGuideManager->nowGuideID() + ": the opening battle never ends");
        goOn(client);
        for (double passed = 0; passed < reading && !there(); passed += 0.1) client.pass(0.1);
    }
}
