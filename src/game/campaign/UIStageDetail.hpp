#pragma once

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
    // Whoever was open over it may have changed the line-up.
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
    void setAfterSweepShow();
    void editLineUp();

    PlayerSectionInfo& stage_;
    int remain_ = 0; // tries left today, -1 for no limit
};
