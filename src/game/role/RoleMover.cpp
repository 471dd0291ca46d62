/*
 * Moves a figure by a goal that names either somebody or a place. update picks chase or go, these
 * have plan lay a path, and walk uses it up by the distance that one frame allows. The figure's
 * foothold is given up before a new place is sought and taken again for the tile where the path
 * ends. A true result comes only from a figure at rest.
 */
#include "game/role/RoleMover.hpp"

#include "game/role/RoleSprite.hpp"
#include "game/role/Standpoint.hpp"
#include "game/role/WalkMap.hpp"

#include <algorithm>
#include <cmath>

using namespace engine;

static constexpr double betweenPlans = 0.25;

bool RoleMover::update(double seconds)
{
    // One that can't move counts as arrived, so that its order doesn't wait forever. The same goes
    // for a target who has died.
    if (_role.getRoleData().getMovSpd() <= 0) return rest(true);
    if (_role.getGameLayer().time() < _blockedUntil) return rest(false);
    if (!_goal.whom.given()) return go(seconds);
    RoleSprite* const whom = _goal.whom.living();
    return whom ? chase(*whom, seconds) : rest(true);
}

// --- After somebody

bool RoleMover::chase(RoleSprite& whom, double seconds)
{
    // Reach is tested only at rest. When a path runs out, rest(false) ends the movement first, and
    // a later frame finds out here whether the enemy can be struck.
    if (!_role.isMoving()) {
        if (_role.mayTurn()) _role.changeDirectionTo(whom.position());
        if (_role.isInAttackRange(whom) && _role.foothold().hasRoom()) return rest(true);
    }
    const Standpoint standpoint(_role, whom);
    const TileCoord here = _role.getTile();
    const bool due = _role.getGameLayer().time() >= _planAgain;
    if (_role.isMoving() && here != _end && standpoint.isGood(here))
        stopOn(here); // he has come nearer by himself
    else if (due && (_path.empty() || whom.getTile() != _planned)) {
        // A new plan needs both a cause, no path or a target on another tile, and a quarter of a
        // second since the last, since a search every frame would be costly.
        _planned = whom.getTile();
        _planAgain = _role.getGameLayer().time() + betweenPlans;
        _role.foothold().leave();
        // With no standpoint to be had it stays on its own tile and tries again later.
        const TileCoord tile = standpoint.find().value_or(here);
        if (tile == here)
            stopOn(here);
        else
            plan(tile, _role.getGameLayer().getTileMap().middleOf(tile));
    }
    if (_path.empty()) return rest(false);
    walk(seconds);
    return false;
}

// In its middle, unless that lies behind: nobody steps back for it.
void RoleMover::stopOn(TileCoord tile)
{
    const Vec2 middle = _role.getGameLayer().getTileMap().middleOf(tile);
    const float left = middle.x - _role.x();
    // Ahead means on the same side as the next corner: 10 to the right with the corner 30 to the
    // right gives 300, so it walks on to the middle. With the middle 10 to the left the product is
    // negative and it halts at once.
    const bool ahead = !_path.empty() && left * (_path.back().x - _role.x()) > 0;
    _path.clear();
    if (ahead) _path.push_back(middle);
    _end = tile;
    _role.foothold().take(tile);
}

// --- To a place

// The next one of its road, if that isn't behind it. Each walks beside the others of its wave.
std::optional<Vec2> RoleMover::corner() const
{
    WalkMap& map = _role.getGameLayer().getTileMap();
    RoleSprite::Road& road = _role.road();
    const auto& corners = map.road(road.line);
    if (!_goal.road || road.corner >= corners.size()) return {};
    const Vec2 at = corners[road.corner];
    const float aside = 1.5f * map.tileSize().height;
    // The lane is fixed at the first corner and kept for the whole road, at most one and a half
    // tile heights to either side.
    if (!road.lane) road.lane = std::clamp(_role.y() - at.y, -aside, aside);
    const Vec2 own = at + Vec2{0, *road.lane};
    // Where the lane leaves walkable ground, the corner itself serves.
    return map.isValidPosition(own) ? own : at;
}

// A free one beside it where somebody stands there. Whoever storms a headquarters goes right in.
Vec2 RoleMover::placeToStand()
{
    const WalkMap& map = _role.getGameLayer().getTileMap();
    const TileCoord tile = map.tileAt(*_goal.place);
    _role.foothold().leave();
    return _goal.road || map.isFree(tile) ? *_goal.place : map.freePlaceNear(tile, _role.getTile());
}

bool RoleMover::go(double seconds)
{
    if (!_goal.place) return rest(true);
    // Near enough is a wait and not an arrival: the goal stays open.
    if (_goal.range && length(*_goal.place - _role.position()) < *_goal.range) return rest(false);
    // Each stretch begins with an empty path. Corners on which it already stands are skipped, then
    // it heads for the next one, or for the final place when none is left.
    if (_path.empty()) {
        while (corner() == _role.position()) ++_role.road().corner;
        const Vec2 to = corner().value_or(placeToStand());
        if (to == _role.position()) return rest(true);
        plan(_role.getGameLayer().getTileMap().tileAt(to), to);
        // Without a way it gives up and reports arrival, unless the goal has a waiting time: then
        // it stands until that is over and plans again.
        if (_path.empty()) return rest(!_goal.block_wait);
    }
    walk(seconds);
    if (!_path.empty()) return false;
    // The corner just reached is still the current one here, so having none means that this was
    // the final place.
    if (!corner()) return rest(true);
    ++_role.road().corner;
    return false;
}

// --- Steps

void RoleMover::plan(TileCoord tile, Vec2 to)
{
    const double now = _role.getGameLayer().time();
    _planAgain = now + betweenPlans;
    _path.clear();
    _end = tile;
    if (to == _role.position()) return;
    _path = _role.getGameLayer().getTileMap().findWay(_role.position(), to);
    // Turned round so that walk can take the next corner cheaply off the end.
    std::ranges::reverse(_path);
    if (!_path.empty())
        _role.foothold().take(tile);
    else if (_goal.block_wait)
        _blockedUntil = now + *_goal.block_wait;
}

// Nobody turns around for one, nor takes his eyes off an enemy who is close.
bool RoleMover::isStepAside(Vec2 way, float tile) const
{
    // With tiles 40 wide, a step of 30 sideways and 100 up doesn't turn it, but 30 sideways and 10
    // up does. When it goes after somebody, anything under 80 sideways is a step aside.
    return std::abs(way.x) < (_goal.whom.given() ? 2 * tile : std::min(tile, std::abs(way.y)));
}

void RoleMover::walk(double seconds)
{
    _role.setMoving(true);
    _role.show("run");
    const float tile = _role.getGameLayer().getTileMap().tileSize().width;
    auto left = static_cast<float>(_role.getRoleData().getMovSpd() * seconds) * tile;
    // What is left after a corner goes into the next stretch: with 10 to go and a corner 4 away, 6
    // remain. The division is sound because distance is greater than left, and so above zero.
    while (!_path.empty()) {
        const Vec2 way = _path.back() - _role.position();
        const float distance = length(way);
        if (_role.mayTurn() && !isStepAside(way, tile)) _role.changeDirectionTo(_path.back());
        if (distance > left) {
            _role.setPosition(_role.position() + way * (left / distance));
            return;
        }
        left -= distance;
        _role.setPosition(_path.back());
        _path.pop_back();
    }
}

bool RoleMover::rest(bool there)
{
    _role.setMoving(false);
    _role.show("idle");
    return there;
}

void RoleMover::interrupt()
{
    // The goal remains, so the next update plans afresh from wherever the figure is then.
    _path.clear();
    _role.setMoving(false);
}
