/*
 * Gathers a figure's values from its card: table row, model files, size and attributes. The
 * attributes are completed in base first and then copied to now, which fights change and restore
 * sets back.
 */
#include "game/role/RoleData.hpp"

#include "game/App.hpp"
#include "game/player/GameData.hpp"
#include "game/role/Formula.hpp"
#include "game/role/RoleScale.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

// Figures are mirrored by where they look, whatever the table of sizes says.
static float scaleOf(int model)
{
    const auto found = RoleScale::scale.find(model);
    return found == RoleScale::scale.end() ? 1 : static_cast<float>(std::abs(found->second));
}

// The row is declared first and so is set first, which the model number and the size depend on.
RoleData::RoleData(const CardInfo& card, const define::Pet* pet)
    : row(&app.GameData->cards.get(card.getID())),
      myScale(scaleOf(getModelID())),
      level(std::max(card.level, 1)),
      base(card.setAllAttibutesValuesForFormula())
{
    // Three digits at least: model 7 gives hero_007.
    const std::string model = fmt::format("{:03}", getModelID());
    armature = "hero_" + model;
    armatureFile = fmt::format("hero/{0}/hero_{0}.ExportJson", model);
    // Before restore, or the pet's share would be missing from the attributes in use.
    if (pet) Formula::loadPetAddTo(base, *pet);
    // Hit points are whole.
    base.HP = std::ceil(base.HP);
    restore();
}

void RoleData::standAsGoddess(int id)
{
    // Changes only the names, so it has to happen before a RoleSprite builds its armature from
    // them.
    armature = fmt::format("goddess_{}", id);
    armatureFile = fmt::format("goddess/{0}/goddess_{0}.ExportJson", id);
}

int RoleData::getEntryDestruct() const
{
    return row->extra_monster ? row->extra_monster->mst_destruct.value_or(1) : 1;
}

double RoleData::get(double BattleAttributes::*attribute) const
{
    return std::max(now.*attribute, 0.0);
}
