#pragma once

#include <string>
#include <vector>

// Sound in the making: both ears, at one rate for the whole game.
constexpr int rate = 32000;

class Track
{
public:
    explicit Track(double seconds);

    double seconds() const { return static_cast<double>(left_.size()) / rate; }
    std::size_t size() const { return left_.size(); }
    float left(std::size_t at) const { return left_[at]; }
    float right(std::size_t at) const { return right_[at]; }

    // Adds one sample; what would ring on past the end goes on at the beginning, so that music can
    // loop.
    void add(std::size_t at, double value, double pan);
    // A room around it.
    void echo(double amount);
    // As loud to the ear as others of its kind, in LUFS where it is loudest.
    void level(double loudness);

private:
    std::vector<float> left_;
    std::vector<float> right_;
};

// One note of an instrument: "pluck", "bell", "flute", "pad", "bass", "fiddle", or a drum: "kick",
// "snare", "hat", "shaker", "wood", "gong".
struct Note
{
    std::string instrument;
    double start = 0; // seconds
    double length = 0.5;
    double pitch = 440; // Hz
    double volume = 0.3;
    double pan = 0; // -1 is left
};
void play(Track& track, const Note& note);
