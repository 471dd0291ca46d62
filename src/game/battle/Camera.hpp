#pragma once

#include "engine/Node.hpp"
#include "engine/Then.hpp"

#include <optional>

// Decides which part of the battlefield is seen. It moves the view, never the figures.
class Camera
{
public:
    // The ground is all that there is to see. What lies to the left of the map and below it, and as
    // much on the other sides, only shows when the earth shakes.
    Camera(engine::Node& view, engine::Rect ground);

    // A point of the map that should be in the middle, as far as the map reaches.
    void setCenter(engine::Vec2 point) { _center = point; }
    // Goes there by itself, from where it looks now. Whoever follows somebody meanwhile goes on
    // with that.
    void setViewMove(double seconds, engine::Vec2 point, engine::Then<> then);
    // Once a frame, also in a pause.
    void update(double seconds);

    // A new shake takes the place of the one that runs.
    void shake(double seconds);
    // Comes close to an area, and goes back to where it was. It may turn round on the way; then
    // nobody hears that it would have arrived.
    void focusArea(engine::Rect area, double seconds, engine::Then<> then);
    void unFocusArea(engine::Then<> then);

private:
    engine::Vec2 onMap(engine::Vec2 point) const;
    engine::Vec2 followed() const;
    void goOn(double seconds);

    engine::Node& _view;
    engine::Node& _tremor; // shakes unseen; the view goes along as far as there is ground
    const engine::Rect _ground;
    engine::Vec2 _center;
    struct Way
    {
        engine::Vec2 from;
        engine::Vec2 to;
        double duration;
        engine::Then<> then;
        double passed = 0;
    };
    std::optional<Way> _way;

    engine::Rect _focusedArea;
    bool _focused = false;
    double _focus_duration = 1;
    double _closeness = 0; // from 0 to 1
    std::optional<engine::Then<>> _arrived;
};
