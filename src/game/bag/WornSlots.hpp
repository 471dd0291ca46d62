#pragma once

#include "engine/Widget.hpp"
#include "game/player/CardInfo.hpp"

#include <functional>
#include <string>
#include <vector>

// What lies in the bag and fits a hero: weapons are made for one occupation, all else for
// everybody.
std::vector<const EquipInfo*> fittingEquips(int type, int role_type);

// The places on a hero for its equipment, one for each kind. The last is locked for everybody.
class WornSlots
{
public:
    struct Touched
    {
        std::function<void(const std::string& sid)> piece;
        std::function<void(const std::string& sid)> takeOff;
        std::function<void(int type)> add;
    };
    // The screen has the slots and outlives this.
    WornSlots(engine::Widget& screen, Touched touched);

    void show(const CardInfo& hero, const std::string& focused);

private:
    void showEmpty(engine::Widget& slot, int type, const CardInfo& hero);
    void showWorn(engine::Widget& slot, const EquipInfo& piece);

    engine::Widget& screen_;
    Touched touched_;
};
