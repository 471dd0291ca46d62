#pragma once

#include "game/pieces/CellGrid.hpp"
#include "game/scenes/Screen.hpp"

#include <vector>

class CardInfo;
struct Activation;
struct Errand;
struct MissingHero;

// All heroes: the main hero, those who could join, the player's own, and those whose souls are
// still missing. From here they are looked at, raised by stars, and called for coins.
class UISlaveStar : public Screen
{
public:
    // A quest's pointer leads to a hero.
    explicit UISlaveStar(int guideHero);

    // After the server has told of stars and souls.
    void parseCardInfo();

private:
    void updataHero();
    void updateSlaveList();
    void updateSlave(Widget& row, int card_type);
    void showOwn(Widget& row, const CardInfo& hero);
    void showMissing(Widget& row, const MissingHero& hero);
    void bindDetails(Widget& row, int hero);
    void bindFrame(Widget& frame, int card_type);
    void releaseGuide(Widget& target);
    void addGuidePanel(const Widget& target);

    void loadSlaveUpStar(int card_type);
    void sendCardStarSoulCompose(const Activation& what, Then<> joined);
    void welcome(int card_type);

    CellGrid rows_;
    std::vector<int> slaveList_; // card types, as they are shown
    int guide_slave_id_;
};

void openSlaveStar(Screen& opener, const Errand& errand);
