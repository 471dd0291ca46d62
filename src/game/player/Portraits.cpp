/*
 * Makes the file paths of hero pictures. A role id leads to its card definition, and modelOf turns
 * that into the digits used in the paths.
 */
#include "game/player/Portraits.hpp"

#include "game/App.hpp"
#include "game/player/GameData.hpp"

#include <fmt/format.h>

std::string getHeroIconPath(const std::string& model, heroIconType kind)
{
    // Must keep the order of heroIconType, whose value is the index here: half is 2 and picks the
    // third folder.
    static constexpr const char* folders[]{"vertical", "tall", "half", "small"};
    return fmt::format("hero/{}/hero_{}.png", folders[static_cast<int>(kind)], model);
}

std::string getHeroIconPath(int role, heroIconType kind)
{
    const define::Card* const card = app.GameData->cards.find(role);
    return getHeroIconPath(modelOf(card ? *card : define::Card()), kind);
}

std::string modelOf(const define::Card& role)
{
    constexpr int somebody = 3;
    // Model 7 becomes "007"; a card without a model gets "003".
    return fmt::format("{:03}", role.model_icon.value_or(somebody));
}

std::string thumbnailOf(const define::Card& role, char size)
{
    return fmt::format("hero/{0}/hero_{0}_thumbnail_{1}.png", modelOf(role), size);
}

std::string roundIconOf(const define::Card& role)
{
    return fmt::format("hero/{0}/hero_{0}_icon_yuan.png", modelOf(role));
}
