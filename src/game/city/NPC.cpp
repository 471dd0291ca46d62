/*
 * Builds the figures of the people who live in the city, and the ring that lies under a figure.
 * The armature's files have to be loaded before the base class is constructed from them.
 */
#include "game/city/NPC.hpp"

#include "engine/Loop.hpp"
#include "game/role/NameLabel.hpp"
#include "rules/definitions/SceneNpc.hpp"

using namespace engine;

static constexpr Color townsfolkColor{240, 204, 30};
static constexpr float nameGap = 7;

std::string figureFile(const std::string& model)
{
    // "hero_012" becomes "hero/012/hero_012.ExportJson". Without an underscore the whole name
    // serves as the folder, since npos + 1 wraps to 0.
    return "hero/" + model.substr(model.find('_') + 1) + "/" + model + ".ExportJson";
}

std::shared_ptr<Armature> makeRing(const char* picture)
{
    loop().armatures.load("effect/role_selected/role_selected.ExportJson");
    auto ring = make<Armature>("role_selected");
    if (picture) ring->bone("Layer1").show(loop().pictures.frame(picture));
    ring->play(0);
    return ring;
}

static const std::string& loaded(const std::string& model)
{
    loop().armatures.load(figureFile(model));
    return model;
}

NPC::NPC(int number, const define::SceneNpc& person)
    : Armature(loaded(person.model)),
      id(number),
      personName(person.name),
      ring_(add(makeRing("npc_selected.png"), -1))
{
    const auto scale = static_cast<float>(person.scale);
    setScale(scale);
    setPosition(static_cast<float>(person.pos.x), static_cast<float>(person.pos.y));
    setFocus(false);
    play("idle");
    auto& name = add(make<NameLabel>(person.name, townsfolkColor));
    // The label is a child and takes on the figure's scale, so that is divided out: at scale 0.5
    // the name is doubled.
    name.setScale(name.scaleX() / scale);
    name.setPosition(0, area().y + area().height + nameGap);
}
