#pragma once

#include "engine/Node.hpp"

#include <cstdint>
#include <optional>

class RoleSprite;

// Counts the hero's blows for the player to see. After three seconds without one it begins anew.
class ComboCounter
{
public:
    explicit ComboCounter(engine::Node& hud) : _hud(hud) {}

    void setComboNum(int count, RoleSprite& hero);

private:
    void show(int count);

    engine::Node& _hud;
    engine::TimerHandle _end;
    int _shown = 0;                      // that it has counted to
    std::optional<std::int64_t> _second; // in which it last began to count
};
