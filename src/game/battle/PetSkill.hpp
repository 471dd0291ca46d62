#pragma once

#include "engine/Node.hpp"

class BattleScene;
class PlayerPetInfo;

// The player's pet strikes everybody around the hero at once. Until it has gone again, the whole
// field holds its breath.
class PetSkill
{
public:
    // `view` holds the field; the pet is shown on it.
    PetSkill(BattleScene& fight, engine::Node& view) : _fight(fight), _view(view) {}

    // Returns whether it comes: there has to be one, and it can't be there already.
    bool cast();
    bool playing() const { return _playing; }

private:
    void standBy(engine::Node& figure) const;
    void markVictims();
    void strike();
    void hold(bool still);
    void end();

    BattleScene& _fight;
    engine::Node& _view;
    engine::Node* _shadow = nullptr; // while it plays
    bool _playing = false;
};
