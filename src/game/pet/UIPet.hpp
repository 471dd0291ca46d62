#pragma once

#include "game/scenes/Screen.hpp"

#include <map>

namespace pb {
class PetPB;
class PetSummonResponse;
} // namespace pb

// The meadow where the pets live. The five elements call another one, if it likes what it gets; a
// tap on one that has come opens its page.
class UIPet : public Screen
{
public:
    UIPet();

    // The player's pets and materials are known.
    void enter();
    // Its guides, once it is seen.
    void guide();

private:
    int summon_total_cost() const;
    int itemNum(int material) const;

    void showPets();
    void checkComplete();
    void refresh();
    bool addMaterial(int material);
    void reset();
    void guideToSummon();
    void summon();
    void heard(const pb::PetSummonResponse& reply);
    void showSuccess(const pb::PetPB& pet);
    void showFailure(int pet_id);
    void openPet(int pet_id);

    std::map<int, int> fiveCostItemNum; // chosen, by material
    int step_ = 1;                      // what a held button adds next
    bool guided_ = false;
};

void openPets(Screen& opener);
