/*
 * Lays the tutorial's hand over the current scene and decides which touches get through to it.
 * update takes a copy of a step and notes which screen is open at that moment; watch then hides or
 * moves the marks frame by frame. begin sorts a touch when it starts, and end reports it to
 * NewHandGuideManager as followed or as a mere tap. The manager's state decides whether a step can
 * be followed at all.
 */
#include "game/tutorial/UINewHandGuide.hpp"

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/city/CityDoors.hpp"
#include "game/city/MainScene.hpp"
#include "game/guide/GuideHint.hpp"
#include "game/guide/GuideTarget.hpp"
#include "game/guide/UIGuide.hpp"
#include "game/scenes/GameScene.hpp"
#include "game/scenes/Screen.hpp"
#include "game/tutorial/NewHandGuideManager.hpp"

#include <ranges>

static constexpr int guideOrder = GameScene::screenOrder + 1; // over all screens, below the boxes

UINewHandGuide& UINewHandGuide::onScene()
{
    Scene& scene = *loop().scenes.current();
    // UIGuide uses the same tag, so the cast has to tell whose node it is.
    if (auto* const there = dynamic_cast<UINewHandGuide*>(scene.childByTag(UIGuide::guideTag)))
        return *there;
    return scene.add(make<UINewHandGuide>(), guideOrder, UIGuide::guideTag);
}

void UINewHandGuide::leaveScene()
{
    Scene* const scene = loop().scenes.current();
    if (scene && dynamic_cast<UINewHandGuide*>(scene->childByTag(UIGuide::guideTag)))
        scene->removeChild(UIGuide::guideTag);
}

UINewHandGuide::UINewHandGuide() : marks_(add(make<Node>()))
{
    setSize(design);
    listen({.began = [this](const Touch& touch) { return begin(touch); },
            .ended = [this](const Touch&) { end(); }});
    everyFrame([this] { watch(); });
}

// Whatever is open on a scene, or the city itself. A fight has nothing of the kind.
static const Screen* openOn(const Node& scene)
{
    // From the last child backwards, so of several open screens the last one is found. Those
    // without an opener don't count.
    for (const auto& node : scene.children() | std::views::reverse)
        if (const auto* const screen = dynamic_cast<Screen*>(node.get());
            screen && screen->visible() && screen->opener())
            return screen;
    const auto* const place = dynamic_cast<const GameScene*>(&scene);
    return place ? place->gameLayer : nullptr;
}

// A question may open that nobody has reckoned with, such as whether to buy energy for the fight.
bool UINewHandGuide::isCovered() const
{
    const Screen* screen = openOn(*parent());
    while (screen && screen != screen_) screen = screen->opener();
    // Covered means that the step's screen is reached through the openers of another one. If a
    // question was opened from it, this is true; if the step's screen is itself in front, or isn't
    // in the chain, it is false.
    return screen && screen != openOn(*parent());
}

// The view of the city goes with the hero.
static std::optional<Vec2> signOf(const TutorialStep& step)
{
    const MainScene* const city = MainScene::running();
    if (!city) return {};
    const Node& sign = city->doors().sign(step.sign);
    return sign.toScreen(sign.area().middle());
}

// The hand makes way for what comes of a touch, and until the player has answered.
void UINewHandGuide::watch()
{
    setVisible(!newHandGuide().isShown() || !isCovered());
    // Only the marks go. The node stays and begin swallows touches until the next step is shown.
    marks_.setVisible(!newHandGuide().isUnderWay());
    // Redrawn only when the sign has moved on the screen, not in every frame.
    if (step_ && !step_->sign.empty() && signOf(*step_) != step_->pos) showStep();
}

std::optional<Vec2> UINewHandGuide::target() const
{
    return step_ ? step_->pos : std::nullopt;
}

Claim UINewHandGuide::begin(const Touch& touch)
{
    followed_ = false;
    if (!step_ || !newHandGuide().isShown()) return Claim::swallow;
    if (step_->isSwallowTouches == TutorialStep::all) return Claim::share;
    // A step without a value ends here too and is treated like none: the touch is swallowed and
    // end reports a tap.
    if (step_->isSwallowTouches != TutorialStep::inside) return Claim::swallow;
    const bool isThere = openOn(*parent()) == screen_;
    const bool inside = GuideTarget{*step_->pos, step_->touch_size}.contains(touch.at);
    // If another screen is open than when the step came, the player has already moved on: the
    // touch is swallowed but still counts as followed, wherever it fell.
    followed_ = inside || !isThere;
    return inside && isThere ? Claim::share : Claim::swallow;
}

void UINewHandGuide::end()
{
    if (followed_)
        afterFrames(1, [] { newHandGuide().followed(); });
    else
        newHandGuide().tapped();
}

// --- Drawing

void UINewHandGuide::update(const TutorialStep* step)
{
    step_.reset();
    // A copy, because showStep writes the sign's position into pos and the list must not change
    // with it.
    if (step) step_ = *step;
    screen_ = openOn(*parent());
    showStep();
}

void UINewHandGuide::showStep()
{
    marks_.removeAllChildren();
    if (!step_) return;
    // Has to come before the target is built from pos. Without a running city pos becomes empty,
    // and only the text is shown.
    if (!step_->sign.empty()) step_->pos = signOf(*step_);
    const TutorialStep* const step = &*step_;
    constexpr Vec2 ifNowhere{300, 660};
    const GuideTarget target{
        .middle = step->pos.value_or(ifNowhere), .size = step->size, .lit = step->lit};
    if (step->pos) target.show(marks_, step->hole.c_str(), step->frame.c_str());
    if (step->des.empty()) return;
    auto& hint = marks_.add(make<GuideHint>(), 2);
    // A place given for the hint goes before the one worked out from the target.
    hint.setPosition(step->des_pos.value_or(target.hintPlace()));
    hint.say(step->des, step->isAddBtn, target.middle);
}
