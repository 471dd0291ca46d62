/*
 * Builds the path of a hero's picture from its model and the kind of picture.
 */
#include "game/common/Portraits.hpp"

#include "game/App.hpp"
#include "game/player/GameData.hpp"

#include <fmt/format.h>

std::string getHeroIconPath(const std::string& model, heroIconType kind)
{
    // Indexed by the value of heroIconType, so the order must match it: value 1 with model "007"
    // gives "hero/half/hero_007.png".
    static constexpr const char* folders[]{"vertical", "half", "small"};
    return fmt::format("hero/{}/hero_{}.png", folders[static_cast<int>(kind)], model);
}

std::string getHeroIconPath(int role, heroIconType kind)
{
    constexpr int somebody = 3;
    const define::Card* const card = app.GameData->cards.find(role);
    // A role without a definition, or without a model of its own, is shown as "003".
    const int model = card ? card->model_icon.value_or(somebody) : somebody;
    return getHeroIconPath(fmt::format("{:03}", model), kind);
}
