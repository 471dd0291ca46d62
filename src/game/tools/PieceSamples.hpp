#pragma once

#include "game/pieces/NumberChooser.hpp"
#include "game/pieces/Paging.hpp"
#include "game/pieces/SkillSlot.hpp"

#include <list>

// The sampler's page with what screens about heroes and fights are made of.
class PieceSamples
{
public:
    explicit PieceSamples(engine::Widget& page);

private:
    void showHero();
    void showSkills();
    void showGroups();
    void setUpSlots();

    engine::Widget& page_;
    NumberChooser count_;
    std::list<SkillSlot> slots_;
    std::optional<Paging> paging_;
};
