#pragma once

#include "game/arena/ArenaStage.hpp"

#include <vector>

// A fight of the arena without a server or a lobby.
class Duel : public ArenaStage
{
public:
    // The opponent's hero first.
    explicit Duel(const std::vector<CardInfo>& opponents) : ArenaStage({}, {}) { face(opponents); }
    void report(const Outcome&) override {}

    // What is left of a side, from 0 to 1.
    static double healthOf(const std::vector<const RoleSprite*>& side);
    double leftOfOthers() const { return healthOf(theirs()); }

protected:
    double limit() const override { return section().getPlaySecond(); }
};
