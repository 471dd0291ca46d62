#pragma once

#include "game/role/AttackAnimationMgr.hpp"
#include "game/role/BaseState.hpp"
#include "game/role/RoleMover.hpp"

#include <optional>

// After an enemy until he is in reach, then blow by blow. A skill is one movement; a normal attack
// is a whole sequence of them, or goes on for as long as the order says.
class StateAttack : public BaseState
{
public:
    static constexpr StateType stateType = StateType::Attack;
    StateAttack(RoleSprite& role, Event msg);

    bool update(double seconds) override;
    void interrupt() override;
    void resume() override;
    int getPriority() const override;
    void onMovement(engine::MovementEvent event, const std::string& movement) override;
    void onFrame(const engine::FrameEvent& event) override;

    RoleSprite& role() const { return _role; }
    Skill& skill() const { return *_msg.skill; }
    RoleSprite* target() const { return _msg.target.living(); }
    // From now on.
    void resetDuration(double seconds);
    // Goes on with the next blow of the sequence, if there is one.
    void cutShort();

    // What the blows of this movement do to those they hit.
    Knock knock;
    std::string hurtEffect; // shown on them; none for the usual one
    bool countsCombo = false;

private:
    bool over() const;
    bool approach(double seconds);
    void strike();
    void endAnimation();
    bool isCloseUp() const;
    AttackAnimationMgr& animations();

    std::optional<RoleMover> _move;
    std::optional<AttackAnimationMgr> _ownAnimations; // all but the normal attack
    std::string _movement;                            // the one that plays
    double _start_time;
    bool _attacking = false;
    bool _done = false;
    bool _done_once = false;
};
