#pragma once

#include "engine/ListView.hpp"
#include "game/pieces/NewDay.hpp"
#include "game/scenes/Screen.hpp"

#include <vector>

class PlayerSectionInfo;
namespace pb {
class FloorListResponse;
}

// A city of hell from the inside: floor upon floor, and on each some roads to choose from. Every
// road can be fought for or swept once a day, as long as there are challenges left.
class UIHellStage : public Screen
{
public:
    // Opens at a road, or where the player has got to.
    explicit UIHellStage(int section = 0);

    void loadData(const pb::FloorListResponse& reply);
    // A fight or a purchase may have changed what is left for today.
    void show() override;

private:
    struct Road
    {
        int section = 0;
        bool open = false;
        bool played = false; // today
    };
    struct Floor
    {
        bool reached = false;
        bool finished = false;
        std::vector<Road> roads;
    };

    void keep(const pb::FloorListResponse& reply);
    void findPlace();
    void setFloorSroll();
    void setRoadSroll();
    void setRoadPlayInfo();
    void showScetionInfo(const PlayerSectionInfo& stage);
    void setChallengetimes();
    void chooseFloor(int floor);
    void chooseRoad(int road);
    void fight();
    void sweep();
    std::string whyNoSweep() const; // nothing if it can be swept
    void setAfterSweepShow();
    void askAnew(const Then<bool>& answered);
    void showAddChance();

    const Floor& floor() const { return floors_.at(static_cast<std::size_t>(presentFloor_)); }
    const Road& road() const { return floor().roads.at(static_cast<std::size_t>(presentRoad_)); }

    ListView& floorList_;
    ListView& roadList_;
    std::shared_ptr<Widget> floorItem_;
    std::shared_ptr<Widget> roadItem_;
    int section_; // to begin with
    int cityId = 0;
    std::vector<Floor> floors_;
    // Positions, from 0 on.
    int presentFloor_ = 0;
    int presentRoad_ = 0;
    NewDay newDay_; // on which every road can be tried again
};
