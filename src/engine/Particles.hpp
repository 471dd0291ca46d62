#pragma once

#include "engine/Node.hpp"
#include "engine/Pictures.hpp"

#include <random>
#include <string>
#include <vector>

namespace engine {

// From the one to the other: any value between them, or, over a life, the first and the last.
struct Range
{
    float from = 0;
    float to = 0;
};

// How a kind of particles behaves, from a file in JSON:
//
//   {"sheets": ["effect/sparks.plist"], "picture": "spark.png", "additive": true,
//    "rate": 40, "burst": 0, "duration": 2, "life": [0.5, 1], "area": [20, 0], "angle": [60, 120],
//    "speed": [50, 100], "gravity": [0, -90], "scale": [1, 0.2], "spin": [-90, 90],
//    "colors": ["#ffffff", "#ff880000"], "trail": false}
//
// Each second `rate` of them set out, and `burst` at once at the beginning; without `duration` they
// never stop. They start within `area` around the node, at an angle counted upwards from the right.
// `scale` and `colors` go from the first to the last over each one's life. A trail stays behind
// where the node was.
struct ParticleStyle
{
    static ParticleStyle load(const std::string& file);

    Picture picture;
    bool additive = false;
    bool trail = false;
    float rate = 0;
    int burst = 0;
    float duration = 0;
    Range life{1, 1};
    Size area;
    Range angle{0, 360};
    Range speed;
    Vec2 gravity;
    Range scale{1, 1};
    Range spin;
    Color first;
    Color last;
};

// Sparks, leaves, snow: many small pictures that fly and fade.
class Particles : public Node
{
public:
    explicit Particles(const std::string& file) : Particles(ParticleStyle::load(file)) {}
    explicit Particles(ParticleStyle style);

    // No new ones set out; those that fly end their lives.
    void stop() { stopped_ = true; }
    void restart();
    // Takes itself away after the last one.
    void removeWhenOver() { removesItself_ = true; }

    std::size_t count() const { return particles_.size(); }
    bool over() const;

protected:
    Particles(const Particles& other);
    std::shared_ptr<Node> clone() const override;
    void draw(Painter& painter) override;

private:
    struct Particle
    {
        Vec2 at;
        Vec2 speed;
        float rotation;
        float spin;
        float life;
        float age;
    };

    void advance(float seconds);
    void emit();
    float any(Range range);

    ParticleStyle style_;
    std::vector<Particle> particles_;
    std::minstd_rand random_;
    float age_ = 0;
    float due_ = 0; // of the next ones, a fraction
    bool stopped_ = false;
    bool removesItself_ = false;
};

} // namespace engine
