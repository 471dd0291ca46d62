#pragma once

#include "engine/Touch.hpp"
#include "game/scenes/Screen.hpp"
#include "game/tutorial/BattleGuideScript.hpp"

#include <vector>

class BattleScene;
class RoleSprite;

// Shows the steps of the opening battle, one at a time, and does in the fight what they tell:
// halts it, leads the view, stuns and frees the heroes, presses for the player. Between two steps
// nothing of it is there and the battle has all touches.
class UIBattleGuide : public Screen
{
public:
    explicit UIBattleGuide(BattleScene& fight);

    // With nothing, the step that is shown ends.
    void update(const BattleGuideStep* step);
    // Whether it waits for a tap.
    bool shows() const { return _step && (_step->pos || !_step->des.empty()); }

private:
    // --- What is seen
    void setGuidePos();
    void isBattleResultGuide();
    void setDesUi();

    // --- What touches do
    Claim began(const Touch& touch);
    void ended(const Touch& touch);
    void startFight();
    void sendToGate();
    void useGreatSkill();
    void callPet();
    void tellTheEnd();

    // --- What steps do when they come
    void stunAll();
    void freeAll();
    void lookAtGate();
    void lookAtMonsters();
    void lookAtHero();
    std::vector<RoleSprite*> heroes() const;

    BattleScene& _fight;
    Node& _marks;  // of the step
    Node& _frames; // these stay
    const BattleGuideStep* _step = nullptr;
};
