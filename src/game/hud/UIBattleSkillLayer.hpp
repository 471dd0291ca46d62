#pragma once

#include "engine/Widget.hpp"

#include <array>
#include <deque>
#include <string>

class RoleSprite;
namespace define {
struct Card;
}

// Calls out the skills that mercenaries cast by themselves: who it is, and what it is called. Three
// fit below each other; whoever comes fourth waits for a place.
class UIBattleSkillLayer : public engine::Widget
{
public:
    UIBattleSkillLayer();

    void addMessage(const RoleSprite& mercenary);

private:
    struct Cast
    {
        const define::Card* hero;
        std::string skill;
    };

    void updateUI();
    int freePlace() const;
    void show(const Cast& cast, int place);

    std::deque<Cast> _casts;
    std::array<bool, 3> _taken{}; // from above
};
