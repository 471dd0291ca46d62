#pragma once

#include "game/pieces/CellGrid.hpp"
#include "game/player/LineUp.hpp"
#include "game/scenes/Screen.hpp"

#include <map>
#include <vector>

namespace pb {
class SlaveListResponse;
}

// Who goes down into hell. Who fell there has to rest for an hour, and no pet dares to come along
// any more; one that already belongs to the line-up stays.
class UIHellTroupe : public Screen
{
public:
    explicit UIHellTroupe(int section);

    // When everybody fell.
    void loadData(const pb::SlaveListResponse& reply);
    void exit() override;

private:
    struct Candidate
    {
        int id = 0; // a card type, or a pet
        bool isPet = false;
        bool operator==(const Candidate&) const = default;
    };
    void normalise();
    void showCandidates();
    void fill(Widget& cell, const Candidate& one);
    void choose(const Candidate& one);
    void takeOut(int place);
    void redraw();
    void setTime();
    int secondsLeft(int card_type) const;
    void saveTrpListToOnline() const;
    void fight();

    int section_id;
    LineUp trpList;
    std::map<int, int> timeList;        // when a hero fell, by card type
    std::vector<Candidate> candidates_; // whoever isn't in the line-up yet
    CellGrid grid_;
};
