#pragma once

#include "game/battle/FightResult.hpp"
#include "game/scenes/Screen.hpp"

#include <optional>
#include <vector>

namespace engine {
class Button;
}
namespace pb {
class SectionDetailResponse;
}
class BattleScene;

// How a stage of the campaign or of hell came out: its stars, what everybody has learnt, the loot,
// and where to go from here. It only shows; the player's records have all of it already.
class UIBattleResult : public Screen
{
public:
    UIBattleResult(BattleScene& fight, FightResult result);

    void show() override; // flies in

private:
    struct Fighter
    {
        int card_type = 0;
        int role = 0;
        int level = 0;
        int delta_xp = 0;
    };

    bool showsStars() const;
    std::vector<Fighter> fighters() const;
    void showFighters();
    void showPet();
    void showLoot();
    void setFailureUIShow();

    void setButtons();
    std::optional<int> nextSection() const;
    void askForNext(int next);
    void getNextSectionInfo(int next, const pb::SectionDetailResponse& reply);

    void setEndAnimation();
    void starMoveAni();

    BattleScene& _fight;
    const FightResult _result;
};
