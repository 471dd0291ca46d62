/*
 * Plays the three movements of a celebration, two of them behind the light's node and one on the
 * word's, and picks a colour by stars.
 */
#include "game/pieces/Congratulations.hpp"

#include "engine/Armature.hpp"
#include "engine/Loop.hpp"

#include <algorithm>
#include <iterator>

using namespace engine;

static void play(Node& place, const char* movement, int order)
{
    // Found by its name, so a repeated call replaces the running animation instead of adding
    // another.
    if (Node* const before = place.find(movement)) before->remove();
    auto& armature = place.add(make<Armature>("gongxi"), order);
    armature.setName(movement);
    armature.play(movement);
}

Color shineOf(int stars)
{
    constexpr Color shines[]{{255, 246, 200}, {140, 200, 255}, {214, 156, 255}, {255, 214, 84}};
    // 0 stars take the first colour, and 3 or more the last.
    return shines[std::min<std::size_t>(static_cast<std::size_t>(stars), std::size(shines) - 1)];
}

void congratulate(Node& light, Node& word)
{
    loop().armatures.load("effect/gongxi/gongxi.ExportJson");
    play(light, "xuanzhuangbeijing", -1);
    play(light, "xuanguang", -1);
    play(word, "sijing_wenzi", 3);
}
