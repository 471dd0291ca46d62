/*
 * Looks for a tile from which a figure's skill reaches an enemy. The constructor notes the enemy's
 * tile and the skill in use, so the answers hold for that moment only. isGood judges a single
 * tile, while find weighs the ones around the best place; both rest on suits and freeRows.
 */
#include "game/role/Standpoint.hpp"

#include "game/role/RoleSprite.hpp"
#include "game/role/WalkMap.hpp"

#include <algorithm>
#include <array>
#include <cstdlib>

using engine::TileCoord;

// Figures are two tiles wide, and three high: with two free rows before and behind it, everybody is
// seen.
static constexpr int apart = 2;
static constexpr int enoughRows = 2;
// How far from the best place one still counts.
static constexpr int farthest = 6;

Standpoint::Standpoint(const RoleSprite& role, const RoleSprite& enemy)
    : _role(role),
      _enemy(enemy.getTile()),
      _map(role.getGameLayer().getTileMap()),
      _skill(role.skillInUse())
{}

// Reads the skill unchecked, so callers first make sure that there is one.
bool Standpoint::suits(TileCoord tile) const
{
    const define::Reach& ahead = _skill->define().affect_range;
    const int distance = std::abs(tile.x - _enemy.x);
    // A skill that reaches only 1 tile may be used from 1 tile away, where otherwise 2 are asked
    // for.
    return distance >= std::min(apart, static_cast<int>(ahead.to)) && ahead.covers(distance) &&
           _skill->define().target_range.covers(tile.y - _enemy.y) && _map.isFree(tile);
}

int Standpoint::freeRows(TileCoord tile) const
{
    // A row counts only if it is free both before and behind. Tiles outside the map aren't taken,
    // so the edge counts as room.
    int rows = 0;
    while (rows < enoughRows && !_map.isTaken({tile.x, tile.y - rows - 1}) &&
           !_map.isTaken({tile.x, tile.y + rows + 1}))
        ++rows;
    return rows;
}

bool Standpoint::isGood(TileCoord tile) const
{
    return _skill && suits(tile) && freeRows(tile) == enoughRows;
}

std::optional<TileCoord> Standpoint::find() const
{
    if (!_skill) return {};
    const TileCoord here = _role.getTile();
    const define::Reach& rows = _skill->define().target_range;
    const int top = _enemy.y + static_cast<int>(rows.from);
    const int bottom = _enemy.y + static_cast<int>(rows.to);
    const define::Reach& reach = _skill->define().affect_range;
    // With a reach of 1 to 4, a figure 7 tiles off aims for 4, and one in the enemy's column for
    // 2.
    const int ahead =
        std::clamp(std::abs(here.x - _enemy.x), std::max(static_cast<int>(reach.from), apart),
                   std::max(static_cast<int>(reach.to), apart));
    const TileCoord best{_enemy.x + (here.x < _enemy.x ? -ahead : ahead),
                         std::clamp(here.y, top, bottom)};
    std::optional<TileCoord> found;
    std::array<int, 3> price{};
    for (int y = top; y <= bottom; ++y)
        for (int x = best.x - farthest; x <= best.x + farthest; ++x) {
            const TileCoord tile{x, y};
            if (!suits(tile)) continue;
            const int away = std::max(std::abs(x - best.x), std::abs(y - best.y));
            // Compared from left to right: {-2, 3, 9} beats {-1, 0, 0}, as room counts before
            // nearness. Of equals the first stays.
            const std::array its{-freeRows(tile), away, squaredDistance(tile, here)};
            if (found && price <= its) continue;
            found = tile;
            price = its;
        }
    // Where no tile suits, a free one near the best place will do, though it may be out of reach.
    // That too can come back empty.
    return found ? found : _map.nearestFree(best, here);
}
