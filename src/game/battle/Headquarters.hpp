/*
 * Keeps the hit points of what a side defends and plays what happens to them. A loss is counted
 * first, then shown on the bar, then answered with a movement of the figure; when that is
 * complete, the armature's event leads back to an idle one.
 */
#pragma once

#include "engine/Actions.hpp"
#include "game/battle/EntryBar.hpp"
#include "game/battle/StagePlan.hpp"
#include "game/common/Sounds.hpp"
#include "game/role/RoleSprite.hpp"

#include <algorithm>

// What one side defends: a building, or a goddess in its place. Its hit points are counted here and
// nowhere else; a blow takes one.
class Headquarters
{
public:
    // The armature's callback keeps a pointer to this object, so it has to stay where it is for as
    // long as the figure plays. The bar stays at its default place if there is no bone "blood".
    Headquarters(const define::Headquarters& plan, std::shared_ptr<RoleSprite> figure)
        : _sprite(std::move(figure)),
          _hp(plan.hp),
          _max(plan.hp),
          _bar(_sprite->add(engine::make<EntryBar>(plan.hp), barOrder))
    {
        _sprite->setPosition(rectOf(plan.location).middle());
        if (const engine::Bone* const roof = _sprite->armature().findBone("blood"))
            _bar.setPosition(_sprite->armature().transform()(roof->position()));
        _sprite->armature().onMovement([this](engine::MovementEvent event, const std::string&) {
            if (event == engine::MovementEvent::complete) rest();
        });
    }

    const std::shared_ptr<RoleSprite>& sprite() const { return _sprite; }
    EntryBar& bar() { return _bar; }
    int hp() const { return _hp; }
    int maxHp() const { return _max; }
    void setHp(int hp)
    {
        _hp = std::clamp(hp, 0, _max);
        _bar.setHp(_hp);
    }
    // Below 0 it is repaired.
    void lose(int points)
    {
        // Clamped on the way: 3 left and 5 lost gives 0. The flinch has to follow, since it counts
        // from the new number.
        setHp(_hp - points);
        if (points > 0) flinch();
    }
    bool fallen() const { return _hp <= 0; }

private:
    static constexpr int barOrder = 10;
    static constexpr int muchAtOnce = 5; // hit points. Then a goddess loses her patience.
    static constexpr engine::Color sore{255, 120, 120};

    bool isGoddess() const { return _sprite->armature().hasMovement("bomb"); }
    void flinch()
    {
        // Of 20 points, she bursts with 15, 10, 5 and 0 left. A loss of 2 that leads from 16 to 14
        // passes over the step and only hurts.
        const bool bursts = isGoddess() && (_max - _hp) % muchAtOnce == 0;
        _sprite->armature().play(bursts ? "bomb" : "hurt", false);
        if (!bursts) _sprite->armature().setTint(sore);
        if (isGoddess()) playEffect("audio/goddess_hit.mp3");
    }
    void rest()
    {
        const bool upset = isGoddess() && _max - _hp >= muchAtOnce;
        _sprite->armature().setTint(engine::white);
        _sprite->armature().play(upset ? "idle2" : "idle");
    }

    std::shared_ptr<RoleSprite> _sprite;
    int _hp;
    int _max;
    EntryBar& _bar;
};
