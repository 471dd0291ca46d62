/*
 * Turns a row of guide data into a GuideStep, keeping defaults for missing keys, and chooses the
 * hand's side.
 */
#include "game/guide/GuideStep.hpp"

#include <nlohmann/json.hpp>

using namespace engine;
using nlohmann::json;

int GuideStep::side() const
{
    constexpr float low = 200; // where a hand below would leave the screen
    // A side that is given wins. Otherwise y 199 yields 2 and y 200 yields 1.
    if (upOrDown != 0) return upOrDown;
    return pos.y < low ? 2 : 1;
}

static Rect readTarget(const json& numbers)
{
    Rect target{numbers.at(0), numbers.at(1)};
    // Two numbers leave the size at zero; three throw, as the height is missing.
    if (numbers.size() > 2) target.width = numbers[2], target.height = numbers.at(3);
    return target;
}

GuideStep readGuideStep(const json& row)
{
    GuideStep step;
    if (const auto pos = row.find("pos"); pos != row.end()) step.pos = readTarget(*pos);
    step.upOrDown = row.value("upOrDown", 0);
    // Without the key it stays empty, which differs from 0.
    if (const auto touches = row.find("isSwallowTouches"); touches != row.end())
        step.isSwallowTouches = touches->get<int>();
    step.des = row.value("des", step.des);
    if (const auto place = row.find("des_pos"); place != row.end())
        step.des_pos = Vec2{place->at(0), place->at(1)};
    step.isAddBtn = row.value("isAddBtn", false);
    step.toNextGuide = row.value("toNextGuide", false);
    step.btn_states = row.value("btn_states", false);
    return step;
}
