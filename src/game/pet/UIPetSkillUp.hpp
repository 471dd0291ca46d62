#pragma once

#include "game/scenes/Screen.hpp"

#include <functional>
#include <string>

class SkillData;

// Trains a pet: its three skills, what the chosen one does now and after the next lesson, and what
// that costs.
class UIPetSkillUp : public Screen
{
public:
    // `trained` hears of every new level, once the pet's record has come anew.
    UIPetSkillUp(int pet_id, std::string skill_id, std::function<void()> trained);

    // The pet's record is fresh.
    void initSkillPromote();
    void exit() override;

private:
    const SkillData* skillAt(int place) const;
    const SkillData* chosen() const;
    void showSlot(Widget& panel, const SkillData* skill);
    void showChosen(const SkillData& skill);
    void levelUp();
    void celebrate();

    const int pet_id_;
    std::string skill_id_; // the chosen one
    const std::function<void()> trained_;
};
