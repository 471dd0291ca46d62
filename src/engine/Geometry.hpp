#pragma once

#include <cmath>
#include <cstdint>
#include <numbers>

namespace engine {

struct Vec2
{
    float x = 0;
    float y = 0;

    friend constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
    friend constexpr Vec2 operator*(Vec2 a, float factor) { return {a.x * factor, a.y * factor}; }
    friend constexpr bool operator==(Vec2, Vec2) = default;
};

inline float length(Vec2 v) { return std::hypot(v.x, v.y); }

struct Size
{
    float width = 0;
    float height = 0;

    friend constexpr bool operator==(Size, Size) = default;
};

// A rectangle by its lower left corner; in pictures, whose rows run downwards, by the upper left one.
struct Rect
{
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    constexpr bool contains(Vec2 p) const
    {
        return p.x >= x && p.x <= x + width && p.y >= y && p.y <= y + height;
    }
    constexpr Vec2 middle() const { return {x + width / 2, y + height / 2}; }
    friend constexpr bool operator==(const Rect&, const Rect&) = default;
};

struct Color
{
    std::uint8_t r = 255;
    std::uint8_t g = 255;
    std::uint8_t b = 255;
    std::uint8_t a = 255;

    friend constexpr bool operator==(Color, Color) = default;
};

inline constexpr Color white{};
inline constexpr Color black{0, 0, 0, 255};

// From a parent's space to a node's and back: (x, y) becomes (a x + c y + x0, b x + d y + y0).
struct Affine
{
    float a = 1, b = 0, c = 0, d = 1, x0 = 0, y0 = 0;

    constexpr Vec2 operator()(Vec2 p) const
    {
        return {a * p.x + c * p.y + x0, b * p.x + d * p.y + y0};
    }

    // First `inner`, then this one.
    constexpr Affine operator*(const Affine& inner) const
    {
        return {a * inner.a + c * inner.b,
                b * inner.a + d * inner.b,
                a * inner.c + c * inner.d,
                b * inner.c + d * inner.d,
                a * inner.x0 + c * inner.y0 + x0,
                b * inner.x0 + d * inner.y0 + y0};
    }

    // A node scaled to nothing has no way back; every point is then far outside of it.
    constexpr Affine inverse() const
    {
        const float determinant = a * d - b * c;
        if (determinant == 0) return {0, 0, 0, 0, -1e9f, -1e9f};
        const float k = 1 / determinant;
        return {d * k,  -b * k, -c * k, a * k, (c * y0 - d * x0) * k, (b * x0 - a * y0) * k};
    }
};

inline constexpr float radiansPerDegree = std::numbers::pi_v<float> / 180;

} // namespace engine
