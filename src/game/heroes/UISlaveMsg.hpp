#pragma once

#include "game/scenes/Screen.hpp"

class CardInfo;
struct Errand;
struct MissingHero;

// One hero, whole: what it is worth, what it wears on top, its skills and what is said about it. Of
// one that the player doesn't own yet most is a secret, but for how near it is.
class UISlaveMsg : public Screen
{
public:
    // A role id or a card type.
    explicit UISlaveMsg(int hero);

private:
    void updateUI(const CardInfo& hero);
    void updateNullUI(const MissingHero& hero);
    void makeRoomForText();
};

// For the hero that is the errand's target.
void openSlaveMsg(Screen& opener, const Errand& errand);
