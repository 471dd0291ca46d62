/*
 * While the master moves, his position is recorded each frame and the pet steps onto the oldest
 * one on record, so it retraces his way eighteen frames late. When he stops, nothing is recorded
 * and the pet idles where it is. The record survives the pause, and the next walk goes on from it.
 */
#include "game/role/PetSprite.hpp"

#include "engine/Loop.hpp"
#include "game/role/RoleSprite.hpp"
#include "rules/definitions/Pet.hpp"

#include <fmt/format.h>

using namespace engine;

static constexpr std::size_t behind = 18; // steps, of one frame each
static constexpr Vec2 besideMaster{60, 30};
static constexpr float figureScale = 0.48f; // beside a hero

static std::shared_ptr<Armature> makeArmature(const define::Pet& pet)
{
    const int model = pet.model_icon.value_or(901);
    loop().armatures.load(fmt::format("hero/{0}/hero_{0}.ExportJson", model));
    return make<Armature>(fmt::format("hero_{}", model));
}

PetSprite::PetSprite(const define::Pet& pet, RoleSprite& master)
    : _armature(add(makeArmature(pet))),
      _master(master)
{
    setPosition(master.position() + besideMaster);
    look(true);
    everyFrame([this] { update(); });
}

void PetSprite::update()
{
    const RoleSprite* const master = _master.get();
    // A master who was taken off the field counts like one who no longer exists. Nothing below may
    // run then, since it reads him.
    if (!master || !master->parent()) {
        remove();
        return;
    }
    if (master->isMoving()) {
        // The first steps lead from its own place to his.
        if (steps.empty())
            for (std::size_t i = 1; i <= behind; ++i)
                steps.push_front(position() + (master->position() - position()) *
                                                  (static_cast<float>(i) / behind));
        steps.push_front(master->position());
    }
    // It takes nineteen entries to step. Eighteen filled in beforehand and his current place make
    // that number in the first frame, so the pet sets out at once, by an eighteenth of the way to
    // him.
    if (steps.size() > behind) {
        show("run");
        followMaster(steps.back());
        steps.pop_back();
    } else {
        show("idle");
        look(master->looksLeft());
    }
    setOrder(master->getGameLayer().orderAt(position()));
}

void PetSprite::followMaster(Vec2 place)
{
    // Straight up or down it keeps looking where it did.
    if (place.x != x()) look(place.x < x());
    setPosition(place);
}

// Pets are drawn looking left, as all figures are.
void PetSprite::look(bool left)
{
    _armature.setScale(left ? figureScale : -figureScale, figureScale);
}

void PetSprite::show(const char* movement)
{
    // Started only on a change, since update asks for it every frame.
    if (_armature.movement() != movement) _armature.play(movement);
}
