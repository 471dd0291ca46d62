/*
 * Moves a node along two dying sine waves, by a tween whose step puts the new displacement on the
 * node's position and takes the previous one off.
 */
#include "engine/Shake.hpp"

#include <cmath>
#include <numbers>

namespace engine {

// Two waves that never meet look like chance, and leave the game's luck alone.
static Vec2 shaken(Vec2 strength, float seconds, float way)
{
    constexpr float across = 13 * 2 * std::numbers::pi_v<float>;
    constexpr float upward = 17 * 2 * std::numbers::pi_v<float>;
    const float calm = 1 - way;
    return {strength.x * calm * std::sin(across * seconds * way),
            strength.y * calm * std::sin(upward * seconds * way)};
}

TweenAction shake(double seconds, Vec2 strength)
{
    return std::make_unique<Tween>(seconds, [seconds, strength](Node&) -> Tween::Step {
        return [seconds = static_cast<float>(seconds), strength, done = Vec2{}](Node& node,
                                                                                float way) mutable {
            const Vec2 now = shaken(strength, seconds, way);
            // Adding only the difference leaves room for other movements of the node. At `way` 1
            // the displacement is zero, so nothing of it remains.
            node.setPosition(node.position() + now - done);
            done = now;
        };
    });
}

} // namespace engine
