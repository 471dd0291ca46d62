/*
 * Reads a style from JSON and flies small pictures by it. Each frame, advance moves the particles,
 * drops those whose life is over and lets emit add new ones; draw then works out scale and colour
 * from the share of life gone by. Positions are in the node's space, but for a trail they are in
 * its parent's, and emit and draw must agree on that.
 */
#include "engine/Particles.hpp"

#include "engine/Loop.hpp"
#include "engine/Painter.hpp"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <algorithm>

namespace engine {

using nlohmann::json;

// A single number stands for both ends, so 5 means 5 to 5. A list that is too short throws, which
// load catches.
static Range range(const json& from, const char* key, Range otherwise)
{
    const auto found = from.find(key);
    if (found == from.end()) return otherwise;
    return found->is_number() ? Range{*found, *found} : Range{found->at(0), found->at(1)};
}

static ParticleStyle read(const json& from)
{
    // Sheets come first, so that the picture's name below can be found among their frames.
    for (const json& sheet : from.value("sheets", json::array())) loop().pictures.loadSheet(sheet);
    ParticleStyle style;
    if (from.contains("picture")) style.picture = loop().pictures.any(from.at("picture"));
    style.additive = from.value("additive", false);
    style.trail = from.value("trail", false);
    style.rate = from.value("rate", 0.f);
    style.burst = from.value("burst", 0);
    style.duration = from.value("duration", 0.f);
    style.life = range(from, "life", style.life);
    // Area and gravity borrow the pair as width and height, or x and y; one number sets both.
    const Range area = range(from, "area", {});
    style.area = {area.from, area.to};
    style.angle = range(from, "angle", style.angle);
    style.speed = range(from, "speed", {});
    const Range gravity = range(from, "gravity", {});
    style.gravity = {gravity.from, gravity.to};
    style.scale = range(from, "scale", style.scale);
    style.spin = range(from, "spin", {});
    // Only the first and the last colour count. A single one stays the same for the whole life.
    const json colors = from.value("colors", json::array({"#ffffff", "#ffffff00"}));
    style.first = parseColor(colors.at(0));
    style.last = parseColor(colors.back());
    return style;
}

ParticleStyle ParticleStyle::load(const std::string& file)
{
    try {
        const auto text = loop().files.read(file);
        if (!text) throw Error("no such particles");
        return read(json::parse(*text));
    } catch (const std::exception& error) {
        complain(fmt::format("{}: {}", file, error.what()));
        // The default style has neither rate, burst nor picture, so a bad file gives an emitter
        // that shows nothing and is over at once.
        return {};
    }
}

Particles::Particles(ParticleStyle style) : style_(std::move(style))
{
    everyFrame([this](double seconds) { advance(static_cast<float>(seconds)); });
    restart();
}

// The copy takes the style but not the particles in flight, and begins anew with its own burst. It
// needs its own frame handler, as that holds this.
Particles::Particles(const Particles& other)
    : Node(other),
      style_(other.style_),
      removesItself_(other.removesItself_)
{
    everyFrame([this](double seconds) { advance(static_cast<float>(seconds)); });
    restart();
}

std::shared_ptr<Node> Particles::clone() const
{
    return std::shared_ptr<Particles>(new Particles(*this));
}

// Particles already flying are left to finish; the new burst joins them.
void Particles::restart()
{
    age_ = due_ = 0;
    stopped_ = false;
    for (int i = 0; i < style_.burst; ++i) emit();
}

float Particles::any(Range range)
{
    // The ends may come in either order: 90 to -90 works like -90 to 90.
    const auto [low, high] = std::minmax(range.from, range.to);
    return std::uniform_real_distribution<float>(0, 1)(random_) * (high - low) + low;
}

void Particles::emit()
{
    const float angle = any(style_.angle) * radiansPerDegree;
    const float speed = any(style_.speed);
    Vec2 at{any({-style_.area.width / 2, style_.area.width / 2}),
            any({-style_.area.height / 2, style_.area.height / 2})};
    // Moved out of the node's space at birth, so that later moves of the node no longer carry it
    // along.
    if (style_.trail) at = transform()(at);
    // At 90 degrees and speed 50 it sets out straight up, as 0, 50. The least life of 0.01 keeps
    // draw from dividing by zero.
    particles_.push_back({at,
                          {std::cos(angle) * speed, std::sin(angle) * speed},
                          0,
                          any(style_.spin),
                          std::max(0.01f, any(style_.life)),
                          0});
}

bool Particles::over() const
{
    // With a rate and no duration only stop can end it; a mere burst is over when its last
    // particle is gone.
    const bool done =
        stopped_ || style_.rate <= 0 || (style_.duration > 0 && age_ >= style_.duration);
    return done && particles_.empty();
}

void Particles::advance(float seconds)
{
    for (Particle& one : particles_) {
        one.age += seconds;
        one.speed = one.speed + style_.gravity * seconds;
        one.at = one.at + one.speed * seconds;
        one.rotation += one.spin * seconds;
    }
    // Comes before the new ones are added, so each of these is drawn once at age 0, and no age
    // drawn reaches its life.
    std::erase_if(particles_, [](const Particle& one) { return one.age >= one.life; });

    // After a long frame only those that would still fly set out.
    const float time =
        style_.duration > 0 ? std::clamp(style_.duration - age_, 0.f, seconds) : seconds;
    age_ += seconds;
    if (!stopped_ && style_.rate > 0) {
        // The longest life caps the time: at rate 40 and life up to 1, a frame of 5 seconds adds
        // 40, not 200. The fraction left in due_ carries over, so at 60 frames a second the first
        // adds none (0.67) and the second one (1.33).
        due_ += std::min(time, std::max(style_.life.from, style_.life.to)) * style_.rate;
        for (; due_ >= 1; due_ -= 1) emit();
    }
    // Stands last, so nothing here touches the node after it is removed.
    if (removesItself_ && over()) remove();
}

static Color between(Color from, Color to, float way)
{
    // The difference is taken as int because it may be negative: 255 to 0 at 0.25 gives 191.
    const auto part = [way](int a, int b) {
        return static_cast<std::uint8_t>(static_cast<float>(a) + static_cast<float>(b - a) * way);
    };
    return {part(from.r, to.r), part(from.g, to.g), part(from.b, to.b), part(from.a, to.a)};
}

void Particles::draw(Painter& painter)
{
    if (style_.picture.area.width <= 0) return;
    // Saved before the blend and the inverse are set, so that one leave at the end undoes both.
    const auto outside = painter.state();
    if (style_.additive) painter.setBlend(Painter::Blend::additive);
    // A trail's positions have been through transform() already; the inverse keeps it from
    // counting twice.
    if (style_.trail) painter.enter(transform().inverse(), 1);
    const Size size = style_.picture.size();
    for (const Particle& one : particles_) {
        const float way = one.age / one.life;
        const float scale = style_.scale.from + (style_.scale.to - style_.scale.from) * way;
        // The matrix below turns counterclockwise for a positive angle, so the minus makes a
        // positive spin turn clockwise.
        const float angle = -one.rotation * radiansPerDegree;
        const float cosine = std::cos(angle) * scale;
        const float sine = std::sin(angle) * scale;
        const auto before = painter.enter({cosine, sine, -sine, cosine, one.at.x, one.at.y}, 1);
        painter.picture(style_.picture,
                        {-size.width / 2, -size.height / 2, size.width, size.height},
                        between(style_.first, style_.last, way));
        painter.leave(before);
    }
    painter.leave(outside);
}

} // namespace engine
