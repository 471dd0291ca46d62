#pragma once

#include "engine/Node.hpp"
#include "engine/Touch.hpp"
#include "game/tutorial/TutorialStep.hpp"

#include <optional>

class Screen;

// What the new player's tutorial lays over a scene: everything is dimmed but for what is to be
// touched, a hand points at that, and a line or two say why. It decides what may be touched. One
// serves all steps on its scene.
class UINewHandGuide : public engine::Node
{
public:
    UINewHandGuide();

    // The one on the running scene, which comes when it is first needed.
    static UINewHandGuide& onScene();
    static void leaveScene();

    // Draws a step; without one, nothing is seen and nothing can be touched.
    void update(const TutorialStep* step);
    // The middle of what is pointed at.
    std::optional<engine::Vec2> target() const;

private:
    engine::Claim begin(const engine::Touch& touch);
    void end();
    void watch();
    void showStep();
    bool isCovered() const;

    std::optional<TutorialStep> step_;
    engine::Node& marks_;            // all that is seen
    bool followed_ = false;          // the touch began where it should, or that is no longer there
    const Screen* screen_ = nullptr; // on which the step points at something
};
