#pragma once

#include "engine/Node.hpp"

// Decides which part of the battlefield is seen. It moves the view, never the figures.
class Camera
{
public:
    Camera(engine::Node& view, engine::Size map) : _view(view), _map(map) {}

    // A point of the map that should be in the middle, as far as the map reaches.
    void setCenter(engine::Vec2 point);
    engine::Vec2 getCenterOfScreen() const { return _center; }
    void shake(double /*seconds*/) {}
    void startCloseUp(engine::Vec2 /*middle*/) {}
    void endCloseUp() {}

private:
    engine::Node& _view;
    engine::Size _map;
    engine::Vec2 _center;
};
