#pragma once

#include "game/pieces/CellGrid.hpp"
#include "game/scenes/Screen.hpp"

#include <set>
#include <string>

struct Errand;

// The skills of every hero, a row for each: the main hero, who stands in a line-up, and then the
// best. A touch on a skill opens what it does and what its next level takes (see UISkillAtt).
class UISkill : public Screen
{
public:
    UISkill();

    void show() override;
    // Points at what can be learnt, for a quest or the first time.
    void guide();

private:
    void fillRow(Widget& row, int card_type);
    // Gives the slot that a quest's pointer leads to, if it is among them.
    Widget* showRow(Widget& row);
    void openSkill(int card_type, int index);
    void guide(class UISkillAtt& panel, int card_type, int index);
    void sendSkillDetail(int card_type, int index, const Then<bool>& then);
    void pointAt(const Widget& row, const Widget& slot);

    const std::string guide_skill_id; // that a quest leads to, if one does
    CellGrid rows_;
    std::set<int> asked_; // the heroes whose prices the server has told on this visit
};

void openSkills(Screen& opener, const Errand& errand);
