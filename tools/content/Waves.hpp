#pragma once

#include "Battlefield.hpp"
#include "Roles.hpp"

// Who fights in a stage. Foes go by their names in the roster.
struct Cast
{
    std::vector<std::string> foes;
    std::string captain;
    std::string boss;
    int level = 1;
    int bossLevel = 1;
    double crowd = 1; // how many more come than a plan says
};

// The role id of a monster by its name in the roster.
int monsterNamed(Content&, const std::string& name, int level, Ai ai);

// The waves of a stage from one of the plans in waves.json.
define::Waves wavesOf(Content&, const std::string& plan, const Battlefield&, const Cast&);

// Waves that outlast any player: stronger and more with time, every tenth led by the next of the
// bosses.
define::Waves endlessWaves(Content&, const Battlefield&, const Cast&,
                           const std::vector<std::string>& bosses);

// Whoever would come from the enemy's headquarters begins on the way, after this part of his road.
void beginOnTheWay(define::Waves&, const Battlefield&, double part);

// The world boss among its doubles, all over the field; the last wave is the real one.
define::Waves doublesOf(Content&, const std::string& boss, int level);
