#pragma once

#include "game/heroes/SkillBooks.hpp"

#include <functional>
#include <optional>
#include <string>

// One skill of a hero: what it does, what it will do at its next level, and what that takes: coins
// and all of its books, or diamonds alone.
class UISkillAtt : public Screen
{
public:
    // Asks the server anew what the next step takes.
    using Refresh = std::function<void(const Then<bool>&)>;
    UISkillAtt(int card_type, int index, Refresh refresh);

    // What the server has said that the next step takes, or nothing if it hasn't been asked.
    static const SkillDetail* nextStep(int card_type, int index);
    // Shows the skill as it is now.
    void updateSecondGradeSkillUI();
    void exit() override;
    // Only diamonds help then.
    bool lacksBooks() const { return !books_.enough(); }

private:
    void parseDetailData();
    void showPrice(const char* button, const std::string& action, int price,
                   const std::string& payType);
    std::string refusal(const std::string& payType) const;
    void study(const std::string& payType);
    void studied();

    int card_type_;
    int index_;
    Refresh refresh_;
    std::optional<SkillDetail> step_;
    SkillBooks books_;
};
