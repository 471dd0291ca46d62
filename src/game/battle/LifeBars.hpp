#pragma once

#include "engine/Node.hpp"
#include "engine/Pictures.hpp"

#include <string>
#include <vector>

class RoleSprite;

// Over the life bar of a player's hero stands whose he is.
void showOwner(RoleSprite& hero, const std::string& name);

// The bars over the heads of those who fight, in one layer, so that nobody's face is behind
// another's bar. Enemies have one once they are hurt.
class LifeBars : public engine::Node
{
public:
    explicit LifeBars(const std::vector<RoleSprite*>& roles);

protected:
    void draw(engine::Painter& painter) override;

private:
    void drawBar(engine::Painter& painter, engine::Vec2 middle, float share, bool own) const;

    const std::vector<RoleSprite*>& roles_;
    engine::Picture back_, ours_, theirs_;
};
