/*
 * Draws the current tutorial step over the scene and lets touches through or swallows them as the
 * step says. update keeps a copy of the step and rebuilds mask, hand and hint under marks_. A
 * touch then passes through begin, which notes in inside_ whether it hit the target, and end,
 * which hides the marks after a hit and otherwise reports a tap to newHandGuide(). onScene looks
 * under the tag before it adds a guide, so repeated calls share one.
 */
#include "game/guide/UINewHandGuide.hpp"

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/guide/GuideHand.hpp"
#include "game/guide/GuideHint.hpp"
#include "game/guide/GuideMask.hpp"
#include "game/guide/NewHandGuideManager.hpp"
#include "game/scenes/GameScene.hpp"

#include <algorithm>
#include <cmath>

using namespace engine;

static constexpr int guideTag = 6666;
static constexpr int guideOrder = GameScene::screenOrder + 1; // over all screens, below the boxes

UINewHandGuide& UINewHandGuide::onScene()
{
    // Needs a running scene, while leaveScene also copes with having none.
    Scene& scene = *loop().scenes.current();
    if (auto* const there = dynamic_cast<UINewHandGuide*>(scene.childByTag(guideTag)))
        return *there;
    return scene.add(make<UINewHandGuide>(), guideOrder, guideTag);
}

void UINewHandGuide::leaveScene()
{
    Scene* const scene = loop().scenes.current();
    if (scene && dynamic_cast<UINewHandGuide*>(scene->childByTag(guideTag)))
        scene->removeChild(guideTag);
}

// The marks have a node of their own, so hiding or clearing them leaves this node and its touch
// listener in place.
UINewHandGuide::UINewHandGuide() : marks_(add(make<Node>()))
{
    setSize(design);
    listen({.began = [this](const Touch& touch) { return begin(touch); },
            .ended = [this](const Touch&) { end(); }});
}

Claim UINewHandGuide::begin(const Touch& touch)
{
    // Cleared first, so that after one of the early returns below end doesn't act on the hit of an
    // earlier touch.
    inside_ = false;
    if (!step_ || !newHandGuide().isShown()) return Claim::swallow;
    if (step_->isSwallowTouches == TutorialStep::all) return Claim::share;
    if (step_->isSwallowTouches != TutorialStep::inside) return Claim::swallow;
    // touch_size is centred on pos, so a width of 120 reaches just under 60 to either side. A step
    // that takes touches inside must therefore have a pos.
    const Vec2 way = touch.at - *step_->pos;
    inside_ = std::abs(way.x) < step_->touch_size.width / 2 &&
              std::abs(way.y) < step_->touch_size.height / 2;
    return inside_ ? Claim::share : Claim::swallow;
}

// What was to be touched leads on by itself, and the hand makes way for it. If nothing comes of it,
// the next touch brings the hand back.
void UINewHandGuide::end()
{
    marks_.setVisible(!inside_);
    if (!inside_) newHandGuide().tapped();
}

// --- Drawing

void UINewHandGuide::update(const TutorialStep* step)
{
    // Called without a step, this leaves step_ empty, and begin then swallows all touches.
    step_.reset();
    if (step) step_ = *step;
    marks_.removeAllChildren();
    // The last touch may have hidden the marks, and a new step must not inherit that.
    marks_.setVisible(true);
    if (!step) return;
    if (step->pos) {
        addMask(*step);
        setGuidePos(*step);
    }
    if (!step->des.empty()) setDesUi(*step);
}

// Targets below this height have the hand and the hint above them.
static constexpr float upperHalf = 305;

void UINewHandGuide::addMask(const TutorialStep& step)
{
    const auto& [width, height] = step.size;
    const Rect target{step.pos->x - width / 2, step.pos->y - height / 2, width, height};
    marks_.add(make<GuideMask>(target, step.hole.c_str()), -1);
    marks_.add(guideFrame(target, step.frame.c_str()), 1);
}

void UINewHandGuide::setGuidePos(const TutorialStep& step)
{
    constexpr float above = 100, below = 105; // between the target and its wrist
    const bool low = step.pos->y < upperHalf;
    // With a height of 80, a target at y 200 gets its wrist at 200 + 40 + 100 = 340, and one at y
    // 400 at 400 - 40 - 105 = 255.
    const float edge = low ? step.size.height / 2 + above : -step.size.height / 2 - below;
    marks_.add(make<GuideHand>(), 1).pointAt(*step.pos + Vec2{0, edge}, low);
}

void UINewHandGuide::setDesUi(const TutorialStep& step)
{
    constexpr float mostRight = 634;
    constexpr Vec2 withoutTarget{300, 660};
    const Vec2 target = step.pos.value_or(withoutTarget);
    const float half = step.size.height / 2;
    // With a height of 80, a target at y 200 puts the hint at 340 and one at y 400 at 45. One at y
    // 320 would give -35, which is raised to 0 below.
    const float y = target.y < upperHalf ? target.y + half + 100 : target.y - half - 105 - 210;
    auto& text = marks_.add(make<GuideHint>(), 2);
    text.setPosition(step.des_pos.value_or(Vec2{std::min(target.x, mostRight), std::max(y, 0.f)}));
    text.say(step.des, step.isAddBtn);
}
