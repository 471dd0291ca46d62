#pragma once

#include "engine/Node.hpp"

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
    explicit LifeBars(const std::vector<RoleSprite*>& roles) : roles_(roles) {}

protected:
    void draw(engine::Painter& painter) override;

private:
    const std::vector<RoleSprite*>& roles_;
};
