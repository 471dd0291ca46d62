#include "game/role/RoleMover.hpp"

#include "game/role/RoleSprite.hpp"
#include "game/role/WalkMap.hpp"

#include <algorithm>

using namespace engine;

static constexpr float armsLength = 48; // between two who fight
static constexpr double betweenPlans = 0.25;

// The next corner of the road, or the place itself once the road is behind it.
std::optional<Vec2> RoleMover::whereTo() const
{
    if (_goal.whom.given()) {
        const RoleSprite* const whom = _goal.whom.living();
        if (!whom) return {};
        const bool onTheLeft = _role.x() < whom->x();
        return Vec2{whom->x() + (onTheLeft ? -armsLength : armsLength), whom->y()};
    }
    if (_goal.road) {
        const auto& road = _role.getGameLayer().getTileMap().road(_role.road().line);
        if (_role.road().corner < road.size()) return road[_role.road().corner];
    }
    return _goal.place;
}

bool RoleMover::plan(Vec2 to)
{
    const double now = _role.getGameLayer().time();
    _planAgain = now + betweenPlans;
    _planned = to;
    _path = _role.getGameLayer().getTileMap().findWay(_role.position(), to);
    std::ranges::reverse(_path);
    return !_path.empty();
}

bool RoleMover::update(double seconds)
{
    const std::optional<Vec2> to = whereTo();
    if (!to || _role.getRoleData().getMovSpd() <= 0) return rest(true);
    const double now = _role.getGameLayer().time();
    const float distance = length(*to - _role.position());
    if (now < _blockedUntil || (_goal.range && distance < *_goal.range)) return rest(false);
    if (distance < 1) return arrive(*to);

    WalkMap& map = _role.getGameLayer().getTileMap();
    const bool moved = map.tileAt(*to) != map.tileAt(_planned);
    if ((moved || _path.empty()) && now >= _planAgain && !plan(*to)) {
        // Whoever stands there may go on; a wall doesn't.
        if (map.isTaken(map.tileAt(*to))) return rest(!_goal.whom.given());
        if (!_goal.block_wait) return rest(true);
        _blockedUntil = now + *_goal.block_wait;
    }
    if (_path.empty()) return rest(false);
    walk(seconds);
    return false;
}

// The road goes on until its end.
bool RoleMover::arrive(Vec2 at)
{
    if (!_goal.road || _goal.place == at) return rest(true);
    ++_role.road().corner;
    _planAgain = 0;
    return false;
}

void RoleMover::walk(double seconds)
{
    _role.setMoving(true);
    _role.show("run");
    const float tile = _role.getGameLayer().getTileMap().tileSize().width;
    auto left = static_cast<float>(_role.getRoleData().getMovSpd() * seconds) * tile;
    while (!_path.empty()) {
        const Vec2 way = _path.back() - _role.position();
        const float distance = length(way);
        if (_role.mayTurn()) _role.changeDirectionTo(_path.back());
        if (distance > left) {
            _role.setPosition(_role.position() + way * (left / distance));
            return;
        }
        left -= distance;
        _role.setPosition(_path.back());
        _path.pop_back();
    }
}

bool RoleMover::rest(bool over)
{
    _role.setMoving(false);
    _role.show("idle");
    return over;
}

void RoleMover::interrupt()
{
    _path.clear();
    _role.setMoving(false);
}
