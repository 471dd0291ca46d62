/*
 * Mixes notes into stereo samples and brings the result to a wanted loudness. To play a note, its
 * instrument is looked up by name, its voice is asked for a value at each sample, and that value,
 * faded in and out, is added to the track. The track is treated as a ring: notes and echoes that
 * pass the end go on at the beginning. Voices get the time since their note began and hold no
 * state but the noise generator, so notes can be added in whatever order.
 */
#include "Synth.hpp"

#include <algorithm>
#include <cmath>
#include <ebur128.h>
#include <functional>
#include <map>
#include <memory>
#include <numbers>
#include <random>
#include <stdexcept>

using std::numbers::pi;

Track::Track(double seconds)
    : left_(static_cast<std::size_t>(seconds * rate)),
      right_(static_cast<std::size_t>(seconds * rate))
{}

void Track::add(std::size_t at, double value, double pan)
{
    at %= left_.size();
    // The two ears share the value: pan 0 gives each a half, pan 0.5 a quarter to the left and
    // three quarters to the right.
    left_[at] += static_cast<float>(value * (1 - pan) / 2);
    right_[at] += static_cast<float>(value * (1 + pan) / 2);
}

void Track::echo(double amount)
{
    // Two walls at different distances, each throwing some of it back to the other ear.
    const std::size_t near = rate * 23 / 100;
    const std::size_t far = rate * 37 / 100;
    // Echoes are taken from copies of the dry sound; read from the track itself, they would be
    // echoed again and again.
    const auto dryLeft = left_;
    const auto dryRight = right_;
    for (std::size_t i = 0; i < left_.size(); ++i) {
        // The size is added before the delay is taken off, so that the unsigned number can't drop
        // below zero; the remainder of the delay covers tracks shorter than it. The near echo
        // crosses to the other ear, the far one stays in its own.
        const std::size_t one = (i + left_.size() - near % left_.size()) % left_.size();
        const std::size_t two = (i + left_.size() - far % left_.size()) % left_.size();
        left_[i] += static_cast<float>(amount) * (dryRight[one] + 0.6f * dryLeft[two]);
        right_[i] += static_cast<float>(amount) * (dryLeft[one] + 0.6f * dryRight[two]);
    }
}

void Track::level(double loudness)
{
    constexpr std::size_t step = rate / 10;
    // ebur128_destroy wants the address of the pointer, so it can't be the deleter itself.
    const auto destroy = [](ebur128_state* state) { ebur128_destroy(&state); };
    const std::unique_ptr<ebur128_state, decltype(destroy)> ear(
        ebur128_init(2, rate, EBUR128_MODE_M), destroy);
    // Silence measures as minus infinity; this floor keeps the factor finite, and zeros stay
    // zeros.
    double loudest = -70;
    // It hears a sound once that has gone by: half a second of silence follows.
    for (std::size_t at = 0; at < size() + 5 * step; at += step) {
        std::vector<float> both;
        // The meter takes left and right by turns, and past the end of the track it gets zeros.
        for (std::size_t i = at; i < at + step; ++i)
            for (const auto* const side : {&left_, &right_})
                both.push_back(i < size() ? (*side)[i] : 0);
        ebur128_add_frames_float(ear.get(), both.data(), step);
        double now = 0;
        ebur128_loudness_momentary(ear.get(), &now);
        loudest = std::max(loudest, now);
    }
    // Decibels to a factor: from -24 to -18 is 6 dB, about twice the amplitude. Peaks beyond 1 are
    // cut off, so a track with sharp ones can end up quieter than asked.
    const auto factor = static_cast<float>(std::pow(10, (loudness - loudest) / 20));
    for (auto* const side : {&left_, &right_})
        for (float& value : *side) value = std::clamp(value * factor, -1.f, 1.f);
}

namespace {

// Takes whole turns, not radians, so pitch times time can be passed as it is.
double sine(double turns)
{
    return std::sin(2 * pi * turns);
}
double triangle(double turns)
{
    // Goes from -1 at a whole turn to 1 at half a turn and back.
    return 4 * std::abs(turns - std::floor(turns + 0.5)) - 1;
}

// What an instrument sounds like at a moment of a note, before it fades in and out.
using Voice = std::function<double(double time, const Note& note)>;

struct Instrument
{
    Voice voice;
    // Seconds to full loudness. Neither this nor the release may be 0, as play divides by both.
    double attack;
    double release; // how long it rings after its length
};

double noise()
{
    thread_local std::minstd_rand random(7);
    return static_cast<double>(random()) / static_cast<double>(std::minstd_rand::max()) * 2 - 1;
}

// A string that is plucked: its overtones die sooner than the tone itself.
double pluck(double time, const Note& note)
{
    double value = 0;
    for (int overtone = 1; overtone <= 7; ++overtone)
        value += sine(note.pitch * overtone * time) / overtone *
                 std::exp(-time * (1.6 + 1.7 * overtone));
    return value;
}

// The swing that makes the overtones dies at 5 a second, the tone at 2.6, so a bright stroke ends
// in a plain tone.
double bell(double time, const Note& note)
{
    // Swinging further than a seventh of a turn, it would ring at other pitches than the note's.
    return sine(note.pitch * time + 0.14 * std::exp(-time * 5) * sine(note.pitch * 3.5 * time)) *
           std::exp(-time * 2.6);
}

double flute(double time, const Note& note)
{
    // The vibrato grows during the first third of a second. It shifts the turns rather than
    // scaling the pitch, or it would widen as time goes on; the pitch sways by about 1.6 percent.
    const double vibrato = 0.0025 * std::min(time * 3, 1.0) * sine(5.2 * time);
    const double turns = note.pitch * time + note.pitch * vibrato / 5.2;
    return 0.8 * sine(turns) + 0.16 * sine(2 * turns) + 0.05 * sine(3 * turns) + 0.02 * noise();
}

double fiddle(double time, const Note& note)
{
    // Overtones are multiples of these turns, so they all follow the vibrato together.
    const double turns =
        note.pitch * time + note.pitch * 0.003 * std::min(time * 2.5, 1.0) * sine(5.6 * time) / 5.6;
    double value = 0;
    for (int overtone = 1; overtone <= 6; ++overtone)
        value += sine(turns * overtone) / std::pow(overtone, 1.4);
    return 0.55 * value;
}

double pad(double time, const Note& note)
{
    // Two tones slightly apart drift in and out of step, at 250 Hz once a second; the sine lies an
    // octave below.
    return 0.5 * (triangle(note.pitch * 1.002 * time) + triangle(note.pitch * 0.998 * time)) +
           0.2 * sine(note.pitch * time / 2);
}

double bass(double time, const Note& note)
{
    return (triangle(note.pitch * time) + 0.4 * sine(note.pitch * time)) * std::exp(-time * 1.8);
}

double kick(double time, const Note&)
{
    // The extra turns come quickly at first, so the pitch drops from about 112 Hz to 50.
    return 1.5 * sine(50 * time + 2.2 * (1 - std::exp(-time * 28))) * std::exp(-time * 9);
}
double snare(double time, const Note&)
{
    return (0.8 * noise() + 0.5 * sine(185 * time)) * std::exp(-time * 17);
}
double hat(double time, const Note&)
{
    return 0.5 * noise() * std::exp(-time * 60);
}
double shaker(double time, const Note&)
{
    return 0.4 * noise() * std::min(time * 60, 1.0) * std::exp(-time * 32);
}
double wood(double time, const Note&)
{
    return sine(820 * time) * std::exp(-time * 45) + 0.5 * sine(1290 * time) * std::exp(-time * 60);
}

double gong(double time, const Note&)
{
    double value = 0;
    // These pitches are no multiples of one another, which sounds like metal; all sway together
    // three times a second.
    for (const double pitch : {131.0, 187.0, 263.0, 341.0, 489.0})
        value += sine(pitch * time + 0.3 * sine(3 * time));
    return 0.3 * value * std::exp(-time * 1.4);
}

const std::map<std::string, Instrument, std::less<>> instruments{
    {"pluck", {pluck, 0.002, 1.2}}, {"bell", {bell, 0.002, 1.4}},
    {"flute", {flute, 0.05, 0.12}}, {"fiddle", {fiddle, 0.06, 0.1}},
    {"pad", {pad, 0.3, 0.5}},       {"bass", {bass, 0.005, 0.1}},
    {"kick", {kick, 0.001, 0.4}},   {"snare", {snare, 0.001, 0.3}},
    {"hat", {hat, 0.001, 0.1}},     {"shaker", {shaker, 0.001, 0.2}},
    {"wood", {wood, 0.001, 0.15}},  {"gong", {gong, 0.004, 3}}};

} // namespace

void play(Track& track, const Note& note)
{
    const auto found = instruments.find(note.instrument);
    if (found == instruments.end())
        throw std::runtime_error("there is no instrument " + note.instrument);
    const Instrument& instrument = found->second;
    const auto start = static_cast<std::size_t>(note.start * rate);
    const auto samples = static_cast<std::size_t>((note.length + instrument.release) * rate);
    for (std::size_t i = 0; i < samples; ++i) {
        const double time = static_cast<double>(i) / rate;
        double loudness = std::min(time / instrument.attack, 1.0);
        // The fade is squared: halfway through the release a quarter is left. It reaches zero just
        // where the samples end, so there is no click.
        if (time > note.length)
            loudness *= std::pow(1 - (time - note.length) / instrument.release, 2);
        track.add(start + i, note.volume * loudness * instrument.voice(time, note), note.pan);
    }
}
