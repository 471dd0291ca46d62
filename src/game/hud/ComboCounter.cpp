#include "game/hud/ComboCounter.hpp"

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/pieces/Effect.hpp"
#include "game/role/RoleSprite.hpp"

static constexpr double patience = 3;

void ComboCounter::setComboNum(int count, RoleSprite& hero)
{
    if (count == 0) return;
    _end.cancel();
    // The hero stands on the same scene and outlives what lies over it.
    _end = _hud.after(patience, [this, &hero] {
        hero.combo = 0;
        app.Effect->comboNumber(0, 0, _hud, 1);
    });
    if (count <= _shown) _shown = 0;
    if (count > 1) show(count);
}

// Shows the hits that have come together since the last time, once a second at most.
void ComboCounter::show(int count)
{
    const std::int64_t now = engine::loop().clock().seconds();
    if (_second == now) return;
    app.Effect->comboNumber(_shown + 1, count, _hud, static_cast<float>(count - _shown));
    if (_second) _shown = count;
    _second = now;
}
