#pragma once

#include "engine/Widget.hpp"

#include <array>

class BattleScene;
class Stage;

// What the endless challenge shows in the place of a title: the hero and the mercenaries with their
// hit points, who of them lies down and for how long, and how far the next great boss is. For
// diamonds they all stand up at once.
class TroupePanel
{
public:
    // The widgets are the HUD's, which outlives this.
    TroupePanel(engine::Widget& hud, BattleScene& fight);

    void update(); // once a tick
    // Seconds until the hero (0) or a mercenary (1 to 4) stands up again.
    void showRevival(int place, int seconds);
    // A wave has begun to come.
    void onWave(int number);

private:
    static constexpr int places = 5;

    void showHero();
    void showMercenaries();
    void offerRevival(int place);
    void revive(int cost);
    void showBoss();

    engine::Widget& _hud;
    engine::Widget& _panel;
    BattleScene& _fight;
    std::array<bool, places> _waiting{}; // who lies down
    int _wave = 0;                       // that came last
    int revived_num = 1;                 // of the next revival that is paid for
    bool _asking = false;
};
