#include "game/battle/Camera.hpp"

#include "engine/Loop.hpp"

#include <algorithm>

using namespace engine;

void Camera::setCenter(Vec2 point)
{
    const auto within = [](float value, float view, float whole) {
        return std::clamp(value, view / 2, std::max(view / 2, whole - view / 2));
    };
    _center = {within(point.x, design.width, _map.width),
               within(point.y, design.height, _map.height)};
    _view.setPosition(design.width / 2 - _center.x, design.height / 2 - _center.y);
}
