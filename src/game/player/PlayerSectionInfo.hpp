#pragma once

#include "game/player/RewardRow.hpp"
#include "rules/definitions/Section.hpp"
#include "rules/definitions/Table.hpp"

namespace pb {
class SectionItemPB;
}

// A stage with the player's progress on it. There is one for each stage, and everybody shares it:
// what is written to it, by the server too, all readers see.
class PlayerSectionInfo : public define::Section
{
public:
    int is_play = 0;  // has been played
    int can_play = 0; // is open
    int is_finish = 0;
    int star = 0; // 0 to 3

    // The stage without any progress.
    static PlayerSectionInfo& create(const define::Key& id);
    void update(const pb::SectionItemPB& source);

    int getDrawType() const { return drawType; }
    int getWinType() const { return winType; }
    int getStarRule() const { return starRule; }
    int getPlaySecond() const { return playSecond; }
    const std::string& getDialog() const { return dialog; }
    int getID() const { return section_id; }
    const std::string& getName() const { return section_name; }
    std::string getMap() const { return "scene/quest/" + tmx_id + ".tmx"; }
    const std::string& getMapID() const { return map; }
    const std::vector<define::Reward>& getDisplayRewards() const { return displayReward; }
    int getEnergyRequire() const { return energyRequire; }
    int getLvRequire() const { return lvRequire; }
    // Normal chapters have odd numbers, elite chapters even ones.
    bool ifActiontialOrMordern() const { return chapter_id % 2 == 1; }

    // The items and equipment among the rewards, each once.
    std::vector<RewardRow> getDisplayRewardItems() const;
};
