#pragma once

#include "Fight.pb.h"
#include "PlayerRecords.pb.h"
#include "engine/Geometry.hpp"

#include <map>
#include <optional>
#include <string>
#include <vector>

// One moment of the opening battle at which somebody speaks, points at something or leads the view.
struct BattleGuideStep
{
    // What becomes of touches while it is shown.
    enum Touches
    {
        all = 0,    // the battle gets them as well
        none = 1,   // they only end the step
        inside = 2, // what it points at gets them
    };
    struct Frame
    {
        engine::Vec2 pos;
        engine::Size size;
        std::string img; // stands at its right
    };

    std::string id;
    Touches isSwallowTouches = none;
    std::optional<engine::Vec2> pos; // the middle of what it points at
    engine::Size size;
    std::vector<std::string> des; // what is said
    bool isAddBtn = false;        // shows that a tap leads on
    bool toNextGuide = false;     // and that it leads to the next step
    std::optional<bool> isPause;  // the fight stands still from now on, or goes on
    std::vector<Frame> moreKuang;
    bool isTrue = false; // it has been shown
};

// What the opening battle is made of: who goes in, what it brings, and its steps in their order.
struct BattleGuideScript
{
    // From the file that ships with the game. Whatever is wrong with it is an error here.
    static BattleGuideScript read();

    pb::PlayerInfo player;
    pb::FormationPB trplist;
    pb::EndFightResponse result;
    std::map<int, std::string> waves; // the steps that come when so many waves are cleared
    std::vector<BattleGuideStep> guidebattleList;
};
