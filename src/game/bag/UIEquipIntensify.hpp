#pragma once

#include "engine/PageView.hpp"
#include "game/bag/Strengthening.hpp"
#include "game/bag/WornSlots.hpp"
#include "game/scenes/Screen.hpp"

#include <vector>

// What every hero wears: looked at, put on, taken off and strengthened. It opens again at the hero
// and the piece where it was left.
class UIEquipIntensify : public Screen
{
public:
    UIEquipIntensify();

    // What the screen needs to know before it opens.
    static void request(Then<bool> then);
    void enter();
    void exit() override;

private:
    void addCard();
    void addPage(const CardInfo& hero);
    void turnPage(int way);
    void showPage();

    void initEqpOfBody();
    void showFocus();
    void moveFocus(int way);
    void focus(const std::string& sid);
    void takeOff(const std::string& sid);
    void addPiece(int type);

    const CardInfo& hero() const;

    PageView& pageview_;
    std::shared_ptr<Widget> Panel_hero_base_;
    std::vector<int> cards_; // card types, by page
    WornSlots slots_;
    Strengthening strengthening_;
};
