#include "game/role/Standpoint.hpp"

#include "game/role/RoleSprite.hpp"
#include "game/role/WalkMap.hpp"

#include <algorithm>
#include <cstdlib>

using engine::TileCoord;

// Figures are two tiles wide.
static constexpr int apart = 2;

Standpoint::Standpoint(const RoleSprite& role, const RoleSprite& enemy)
    : _role(role),
      _enemy(enemy.getTile()),
      _skill(role.skillInUse())
{}

bool Standpoint::suits(TileCoord tile) const
{
    if (!_skill) return false;
    const define::Reach& ahead = _skill->define().affect_range;
    const int distance = std::abs(tile.x - _enemy.x);
    return distance >= std::min(apart, static_cast<int>(ahead.to)) && ahead.covers(distance) &&
           _skill->define().target_range.covers(tile.y - _enemy.y) &&
           _role.getGameLayer().getTileMap().isFree(tile);
}

std::optional<TileCoord> Standpoint::find() const
{
    if (!_skill) return {};
    const TileCoord here = _role.getTile();
    const auto within = [](int value, const define::Reach& reach, int least) {
        const int most = std::max(static_cast<int>(reach.to), least);
        return std::clamp(value, std::max(static_cast<int>(reach.from), least), most);
    };
    const int side = here.x < _enemy.x ? -1 : 1;
    const int ahead = within(std::abs(here.x - _enemy.x), _skill->define().affect_range, apart);
    const int aside =
        std::clamp(here.y - _enemy.y, static_cast<int>(_skill->define().target_range.from),
                   static_cast<int>(_skill->define().target_range.to));
    const TileCoord best{_enemy.x + side * ahead, _enemy.y + aside};
    const WalkMap& map = _role.getGameLayer().getTileMap();
    const auto found = map.nearest(best, here, [this](TileCoord tile) { return suits(tile); });
    return found ? found
                 : map.nearest(best, here, [&map](TileCoord tile) { return map.isFree(tile); });
}
