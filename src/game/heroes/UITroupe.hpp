#pragma once

#include "game/heroes/CandidateGrid.hpp"
#include "game/player/LineUp.hpp"
#include "game/scenes/Screen.hpp"

#include <array>

struct Errand;

// Who fights beside the main hero. There are two line-ups, one for the campaign and one against
// other players, and both can be changed at will: the server hears of them when the screen closes.
class UITroupe : public Screen
{
public:
    enum Kind
    {
        PVE,
        PVP
    };
    explicit UITroupe(Kind first = PVE);

    // Over another screen than the city there is only the way back to it.
    void setReturnBtn();
    void exit() override;

private:
    void normalise(LineUp& lineUp) const;
    void turnTo(Kind kind);
    void updateTroupeState();
    void redraw();
    void updateTrpAttUI();
    void addTrpListDate(const Candidate& one);
    void removeTrpListDate(int place);
    void lockAttribute(const Candidate& one);
    void listenForGuides();
    void saved(Kind kind, bool agreed);
    void finish();

    std::array<LineUp, 2> trpList;
    Kind state;
    CandidateGrid grid_;
    int unanswered_ = 0; // line-ups that are on their way to the server
    bool refused_ = false;
};

// The page "PVP" of an errand begins with that line-up.
void openTroupe(Screen& opener, const Errand& errand);
