/*
 * Lets a figure die. The constructor ends what it had going, plays its cry and its last movement,
 * and tells the layer of the death. onMovement notes when that movement is over, and the next
 * update reports it to the layer.
 */
#include "game/role/StateDead.hpp"

#include "game/common/Sounds.hpp"
#include "game/role/EffectMark.hpp"
#include "game/role/KnockedAbout.hpp"
#include "game/role/RoleSprite.hpp"

#include <map>

using namespace engine;

// Nobody goes quietly, and some have a way of their own.
static const std::map<int, const char*> cries{
    {47, "audio/effectaudio/bnuce_dead.wav"}, {48, "audio/effectaudio/bnuce_dead.wav"},
    {49, "audio/effectaudio/bnuce_dead.wav"}, {19, "audio/effectaudio/dead.wav"},
    {20, "audio/effectaudio/dead.wav"},       {9, "audio/effectaudio/dead_2.wav"},
    {10, "audio/effectaudio/dead_2.wav"}};

static void cryOut(const RoleSprite& role)
{
    // Buildings make no sound. For the rest, a cry listed for the model goes before the one for
    // bosses.
    if (role.isBuilding()) return;
    const auto own = cries.find(role.getRoleData().getModelID());
    if (own != cries.end()) return playEffect(own->second);
    playEffect(role.isBoss() ? "audio/effectaudio/dead_2.wav" : "audio/effectaudio/dead.wav");
}

StateDead::StateDead(RoleSprite& role, Event msg) : BaseState(role, std::move(msg))
{
    role.hits().clearBullets();
    role.buffs().clear();
    quenchMohua(role);
    role.setMoving(false);
    cryOut(role);
    // StateHurt may have paused the body in the air, and a paused one would never finish dying.
    role.armature().setPaused(false);
    role.skillAnimationController().play("dead", _msg);
    // Without such a movement no end would ever be reported, so the state is over at the first
    // update.
    _really_dead = !role.armature().hasMovement("dead");
    knockAbout(role, _msg, [] {});
    role.getGameLayer().onDied(role);
}

void StateDead::onMovement(MovementEvent event, const std::string& movement)
{
    if (event != MovementEvent::start && movement == "dead") _really_dead = true;
}

bool StateDead::update(double)
{
    // Told once, even if update is called again.
    if (_really_dead && !std::exchange(_told, true)) _role.getGameLayer().onDeathPlayed(_role);
    return _really_dead;
}
