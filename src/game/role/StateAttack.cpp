/*
 * Carries out an order to attack. At each update it first approaches the target, then strikes,
 * which starts one movement; its frames and its end come back through onFrame and onMovement.
 * endAnimation then goes on in the sequence. From strike to that end _attacking is set, and update
 * neither moves the figure nor lets the state be over.
 */
#include "game/role/StateAttack.hpp"

#include "game/App.hpp"
#include "game/role/RoleSprite.hpp"
#include "game/role/SkillEvents.hpp"

using namespace engine;

static constexpr double blockWait = 1;
// A monster that is struck on its way halts for a moment.
static constexpr double startled = 0.1;

StateAttack::StateAttack(RoleSprite& role, Event msg)
    : BaseState(role, std::move(msg)),
      _start_time(role.getGameLayer().time())
{
    // Without a target there is no mover, and approach then says no to all but a skill that is
    // cast on the spot.
    if (_msg.target.given())
        _move.emplace(role, RoleMover::Goal{.whom = _msg.target, .block_wait = blockWait});
    if (skill().type() == Consts::SkillType::Normal) return;
    // Other skills get a sequence of their own, so the role's normal one isn't used up by them.
    _ownAnimations.emplace(skill().define().ani, role.armature());
    role.normalAnimations().reset();
}

AttackAnimationMgr& StateAttack::animations()
{
    return _ownAnimations ? *_ownAnimations : _role.normalAnimations();
}

void StateAttack::resetDuration(double seconds)
{
    // The time counts from _start_time, so both change together: 3 seconds given at 10 end after
    // 13, however long the state has run.
    _msg.duration = seconds;
    _start_time = _role.getGameLayer().time();
}

int StateAttack::getPriority() const
{
    // While a blow plays, the rank is raised to at least that of a playing attack; on the way and
    // between blows the order's own rank holds.
    return _attacking ? std::max<int>(Priorities::StateAttack_PlayingAttackAnim, _msg.rank)
                      : _msg.rank;
}

bool StateAttack::over() const
{
    // The order matters: a blow that plays is finished even if the target is lost. Any skill but
    // the normal attack ends after one movement. Only then does the duration count, and with one
    // given, a finished sequence doesn't end the state.
    if (_attacking) return false;
    if (_msg.target.lost()) return true;
    if (_done_once && _msg.skill != _role.normalAttack()) return true;
    if (!_msg.duration) return _done;
    return _role.getGameLayer().time() - _start_time > *_msg.duration;
}

bool StateAttack::update(double seconds)
{
    if (_role.getGameLayer().is_finish()) return false;
    if (over()) return true;
    if (_attacking || !approach(seconds)) return false;
    // The interval restarts after a whole sequence, not after each blow, so the blows within one
    // follow each other without this wait.
    if (skill().type() == Consts::SkillType::Normal && !_role.attackIsReady()) {
        _role.show("idle");
        return false;
    }
    strike();
    return false;
}

// Returns whether it is in reach. What the player casts himself is cast where the hero stands,
// except where a designer looks at its reach.
bool StateAttack::approach(double seconds)
{
    if (skill().type() == Consts::SkillType::Manual && !app.RoleEditor) {
        // The cast happens on the spot, so a walk that has begun must stop.
        if (_move) _move->interrupt();
        return true;
    }
    if (!_move || _move->update(seconds)) return _move.has_value();
    // An automatic skill cools down from the moment when the figure has arrived.
    if (skill().type() == Consts::SkillType::Auto)
        skill().setLastUseTime(_role.getGameLayer().time());
    return false;
}

void StateAttack::strike()
{
    RoleSprite* const enemy = target();
    if (enemy) _role.changeDirectionTo(enemy->position());
    // Kept so that onMovement can tell the end of this blow from that of another movement.
    _movement = animations().getCurrentAttackAnimation();
    _attacking = true;
    countsCombo = true;
    if (isCloseUp()) _role.getGameLayer().startCloseUp(_role);
    _role.skillAnimationController().play(_movement, _msg);
    if (enemy && enemy->getRoleType() == Consts::RoleType::Monster &&
        enemy->getFSM().is(StateType::Run))
        enemy->handleEvent(Events::Stop({.duration = startled}));
}

bool StateAttack::isCloseUp() const
{
    return _role.getRoleType() == Consts::RoleType::Hero && _msg.skill == _role.activeSkill(1);
}

void StateAttack::onFrame(const FrameEvent& event)
{
    if (!_attacking || _role.getGameLayer().is_finish()) return;
    // The controller sees the frame first; only what it doesn't take is run as a skill event on
    // this state.
    if (!_role.skillAnimationController().onFrame(event)) runSkillEvents(*this, event.text);
}

void StateAttack::onMovement(MovementEvent event, const std::string& movement)
{
    if (_attacking && event != MovementEvent::start && movement == _movement) endAnimation();
    _role.skillAnimationController().onMovement(event, movement);
}

void StateAttack::cutShort()
{
    // The last blow of a sequence always plays to its end.
    if (_attacking && target() && !animations().isLastAnimationInSequence()) endAnimation();
}

void StateAttack::endAnimation()
{
    // Must come while the close-up that strike began is still on; interrupt does the same for a
    // blow that is broken off.
    if (isCloseUp()) _role.getGameLayer().endCloseUp();
    _attacking = false;
    _done_once = true;
    // Otherwise the next movement would show the effect of this one.
    hurtEffect.clear();
    if (!animations().advance()) return;
    _role.restartAttackInterval();
    _done = true;
}

void StateAttack::interrupt()
{
    // The sequence isn't advanced here, so a blow that was broken off doesn't count as done.
    if (_attacking && isCloseUp()) _role.getGameLayer().endCloseUp();
    _attacking = false;
    knock = {};
    hurtEffect.clear();
    if (_move) _move->interrupt();
    _role.hits().clearBullets();
}

void StateAttack::resume()
{
    if (_move) _move->resume();
}
