#pragma once

#include "game/common/Consts.hpp"
#include "game/player/CardInfo.hpp"

#include <string>

namespace define {
struct Pet;
}

// What a figure brings into a fight: its row, its attributes as they are now and as they are
// without what skills have done to them, and how it looks.
class RoleData
{
public:
    // The attributes come from this very card, with all that it wears. The pet of the line-up makes
    // the player's main hero stronger.
    explicit RoleData(const CardInfo& card, const define::Pet* pet = nullptr);

    int getRoleID() const { return define::Card::id(row->star, row->card_type); }
    int getCardType() const { return row->card_type; }
    int getLevel() const { return level; }
    int getModelID() const { return modelOf(*row); }
    static int modelOf(const define::Card& role) { return role.model_icon.value_or(3); }
    int getOccupation() const { return row->role_type; }
    // What it takes off the headquarters that it reaches.
    int getEntryDestruct() const;

    // An attribute that was lowered too far counts as none. The sum stays as it is, or the end of
    // an effect would give back too much.
    double get(double BattleAttributes::*attribute) const;
    const BattleAttributes& getBaseData() const { return base; }
    BattleAttributes& attributes() { return now; }
    double getMovSpd() const { return get(&BattleAttributes::movSpd); }         // tiles a second
    double getAtkSpd() const { return get(&BattleAttributes::atkSpd) * 0.001; } // seconds

    // A goddess stands in the place of a headquarters.
    void standAsGoddess(int id);
    // As at the start of the fight.
    void restore() { now = base; }

    const define::Card* row; // lives for the run
    std::string armature;
    std::string armatureFile;
    float myScale; // how large it stands

private:
    int level;
    BattleAttributes base;
    BattleAttributes now;
};
