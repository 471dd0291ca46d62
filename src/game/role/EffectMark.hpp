#pragma once

#include <memory>
#include <string>

class RoleSprite;
namespace engine {
class Armature;
}

// Shows what works on a figure, for as long as this lives.
class EffectMark
{
public:
    EffectMark(RoleSprite& role, const std::string& effect);
    ~EffectMark();
    EffectMark(const EffectMark&) = delete;

private:
    std::shared_ptr<engine::Armature> _eff;
};

// The same for something that is over at once.
void showOnce(RoleSprite& role, const std::string& effect);
// An attribute has changed: its sign rises from the figure, with an arrow up or down.
void showChange(RoleSprite& role, const std::string& effect);
// The flames that the mightiest bosses stand in, for as long as they live.
void lightMohua(RoleSprite& role);
void quenchMohua(RoleSprite& role);
