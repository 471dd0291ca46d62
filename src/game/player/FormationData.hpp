#pragma once

#include "game/player/LineUp.hpp"

namespace pb {
class FormationPB;
class PlayerFormationPB;
} // namespace pb

// The player's three line-ups: for the campaign, against other players, and for the hell dungeon.
class FormationData
{
public:
    void setFormation(const pb::PlayerFormationPB& message);
    static LineUp updataData(const pb::FormationPB& message);

    void saveNormalFormation(const LineUp& lineUp) { normalFormation = lineUp; }
    void saveArenaFormation(const LineUp& lineUp) { arenaFormation = lineUp; }
    void saveHellFormation(const LineUp& lineUp) { hellFormation = lineUp; }
    // Copies, which the line-up screens edit. Empty before the server has told.
    LineUp getNormalFormation() const { return normalFormation; }
    LineUp getArenaFormation() const { return arenaFormation; }
    LineUp getHellFormation() const { return hellFormation; }
    // Who fights against other players: the campaign's, until somebody is placed for the arena.
    LineUp getContestFormation() const
    {
        return arenaFormation.slave_type.empty() ? normalFormation : arenaFormation;
    }
    std::optional<int> getNormalPetID() const { return normalFormation.pet_id; }
    std::optional<int> getArenaPetID() const { return arenaFormation.pet_id; }
    std::optional<int> getHellPetID() const { return hellFormation.pet_id; }

    void setDefensePower(int power) { lightNum = power; }
    int getDefensePower() const { return lightNum; }

private:
    LineUp normalFormation;
    LineUp arenaFormation;
    LineUp hellFormation;
    int lightNum = 0;
};
