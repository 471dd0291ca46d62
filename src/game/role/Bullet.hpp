#pragma once

#include "engine/Armature.hpp"
#include "game/role/Events.hpp"

// Something that an attack has fired. Some fly over the field and hit who is in their way, others
// stand where they strike and say themselves when they hit. With the end of its movement it is
// gone.
class Bullet : public engine::Armature
{
public:
    Bullet(RoleSprite& caster, std::shared_ptr<Skill> skill, const std::string& armature,
           Knock knock);

    // Leaves from a point on the ground, this high above it, for where the target stands, or
    // straight ahead.
    void fly(engine::Vec2 from, float height, RoleSprite* target);
    // Rolls ahead through everybody, as many as the skill can hit.
    void sweep(engine::Vec2 from);
    // Hits this one when its movement says so, or else at once.
    void strike(RoleSprite& target);

    // One frame of the fight.
    void update(double seconds);

protected:
    void drawAll(engine::Painter& painter) override;

private:
    void hear(const std::string& text);
    void move(engine::Vec2 to);
    RoleSprite* inTheWay(float from) const;
    void hit(RoleSprite& target);

    RoleRef _caster;
    std::shared_ptr<Skill> _skill;
    Knock _knock;
    RoleRef _target;
    bool _atOnce = false;         // strikes as soon as it is there
    std::vector<RoleRef> _struck; // by one that rolls

    float _speed = 0;
    engine::Vec2 _ground; // below it
    engine::Vec2 _goal;
    float _height = 0;
};
