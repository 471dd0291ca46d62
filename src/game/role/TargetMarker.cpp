/*
 * Keeps a single ring under whomever the hero attacks, and moves it when the target changes.
 */
#include "game/role/TargetMarker.hpp"

#include "engine/Loop.hpp"
#include "game/role/RoleSprite.hpp"

using namespace engine;

static std::shared_ptr<Armature> makeRing()
{
    loop().armatures.load("effect/diying/diying.ExportJson");
    auto ring = make<Armature>("diying");
    ring->play(0, true);
    return ring;
}

void TargetMarker::update(const RoleSprite& hero)
{
    RoleSprite* const target = hero.getAttackTarget();
    // Nothing to do if the target is the same and the ring still hangs on a node; one that has
    // come off is put back.
    if (target == _target.get() && (!target || _ring->parent())) return;
    _target = target;
    if (_ring) _ring->remove();
    if (!target) return;
    if (!_ring) _ring = makeRing();
    target->add(_ring, -1); // under its feet
}
