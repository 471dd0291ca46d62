/*
 * Works out scale and position of the view from a centre that is set or travelled to and an area
 * that is focused on. Each update moves the centre, then the closeness, then blends the two and
 * places the view; whoever waits for the focus to arrive is told last.
 */
#include "game/battle/Camera.hpp"

#include "engine/Loop.hpp"
#include "engine/Shake.hpp"

#include <algorithm>
#include <utility>

using namespace engine;

static constexpr float closest = 2;
static constexpr Vec2 violence{20, 30};

Camera::Camera(Node& view, Rect ground)
    : _view(view),
      _tremor(view.add(make<Node>())),
      _ground(ground)
{}

// The middle of a screen that doesn't look beyond an area.
static Vec2 within(const Rect& area, Vec2 point)
{
    // For an area narrower than the view the upper bound would fall below the lower one. The max
    // makes them equal, and the view then begins at the area's left or lower edge.
    const auto hold = [](float value, float view, float from, float size) {
        return std::clamp(value, from + view / 2,
                          std::max(from + view / 2, from + size - view / 2));
    };
    return {hold(point.x, design.width, area.x, area.width),
            hold(point.y, design.height, area.y, area.height)};
}

Vec2 Camera::onMap(Vec2 point) const
{
    // The ground has the same margin on both sides of the map: with x -100 and width 1400, the map
    // is 1200 wide.
    return within({0, 0, _ground.width + 2 * _ground.x, _ground.height + 2 * _ground.y}, point);
}

Vec2 Camera::followed() const
{
    return within(_ground, onMap(_center) + _tremor.position());
}

void Camera::setViewMove(double seconds, Vec2 point, Then<> then)
{
    _way = {onMap(_center), onMap(point), seconds, std::move(then)};
}

void Camera::goOn(double seconds)
{
    if (!_way) return;
    _way->passed += seconds;
    const auto part = static_cast<float>(std::min(_way->passed / _way->duration, 1.0));
    _center = _way->from * (1 - part) + _way->to * part;
    if (part < 1) return;
    // Taken out before the call, so that the callback can set a new way without losing it.
    const Way arrived = *std::exchange(_way, {});
    arrived.then();
}

void Camera::update(double seconds)
{
    goOn(seconds);
    const double step = seconds / _focus_duration;
    _closeness = std::clamp(_closeness + (_focused ? step : -step), 0.0, 1.0);
    // Starts and ends gently: a closeness of 0.25 gives about 0.16, and 0.5 gives 0.5.
    const auto way = static_cast<float>(_closeness * _closeness * (3 - 2 * _closeness));
    const float full =
        std::min({design.width / _focusedArea.width, design.height / _focusedArea.height, closest});
    const float scale = way > 0 ? 1 + (full - 1) * way : 1;
    const Vec2 middle = followed() * (1 - way) + _focusedArea.middle() * way;
    _view.setScale(scale);
    _view.setPosition(design.width / 2 - middle.x * scale, design.height / 2 - middle.y * scale);
    if (_arrived && _closeness == (_focused ? 1 : 0)) (*std::exchange(_arrived, {}))();
}

void Camera::shake(double seconds)
{
    _tremor.stopActions();
    // The old shake may have been stopped away from the middle, and its offset must not stay.
    _tremor.setPosition(0, 0);
    _tremor.run(engine::shake(seconds, violence));
}

void Camera::focusArea(Rect area, double seconds, Then<> then)
{
    _focusedArea = area;
    _focus_duration = seconds;
    _focused = true;
    _arrived = std::move(then);
}

void Camera::unFocusArea(Then<> then)
{
    _focused = false;
    _arrived = std::move(then);
}
