#include "game/pieces/Congratulations.hpp"

#include "engine/Armature.hpp"
#include "engine/Loop.hpp"

using namespace engine;

static void play(Node& place, const char* movement, int order)
{
    if (Node* const before = place.find(movement)) before->remove();
    auto& armature = place.add(make<Armature>("gongxi"), order);
    armature.setName(movement);
    armature.play(movement);
}

void congratulate(Node& light, Node& word)
{
    loop().armatures.load("effect/gongxi/gongxi.ExportJson");
    play(light, "xuanzhuangbeijing", -1);
    play(light, "xuanguang", -1);
    play(word, "sijing_wenzi", 3);
}
