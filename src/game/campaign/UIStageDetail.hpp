#pragma once

#include "game/pieces/NewDay.hpp"
#include "game/scenes/Screen.hpp"

#include <string>

class PlayerSectionInfo;
namespace pb {
class SectionDetailResponse;
}

// What there is to know about a stage before the fight: its story, what can be won, who comes along
// and what it costs. From here the player fights, or has the stage swept.
class UIStageDetail : public Screen
{
public:
    explicit UIStageDetail(PlayerSectionInfo& stage);

    void loadStage(const pb::SectionDetailResponse& reply);
    void exit() override;
    // Shows the line-up anew, which a screen that lay over this one may have changed.
    void show() override;
    bool maySweep() const;

private:
    void showStory();
    void showRewards();
    void showStars();
    void showLineUp();
    void grayButton();
    std::string whyNoSweep() const; // nothing if it can be swept
    void setRemainNumber();
    void fight();
    void sweep();
    void setAfterSweepShow(const Then<bool>& answered = {});
    void editLineUp();

    PlayerSectionInfo& stage_;
    int remain_ = 0; // tries left today, -1 for no limit
    NewDay newDay_;  // which has new ones
};
