#pragma once

#include "game/scenes/Screen.hpp"

// Who the player is: the main hero with its attributes, skills and equipment, as they are when the
// page opens. Codes for presents are entered from here.
class UIPlayerMessage : public Screen
{
public:
    UIPlayerMessage();

private:
    void setHeroMes();
    void setSkill();
    void setEquip();
};
