/*
 * Turns JSON recipes into finished tracks: songs from tunes and chords written as numbers, effects
 * from layers of sweeps and notes. A song is cut into parts, each filled up from the song, and
 * their bars give the length of the track. Then part after part adds its lead, bass, pad, harp and
 * drums to that one track through play, knowing only the second at which it starts. Loudness is
 * set last in both cases, as it is measured on the whole mix.
 */
#include "Song.hpp"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>
#include <random>
#include <sstream>

using nlohmann::json;

namespace {

constexpr int beatsPerBar = 4;
constexpr double musicLoudness = -18; // low enough for all that is heard over it

double keyPitch(const std::string& key)
{
    // A letter's place in this string is its distance from C in semitones: G is at 7, which gives
    // 261.63 * 2^(7/12), about 392 Hz. Only the first character of the key counts.
    static constexpr std::string_view names = "C D EF G A B";
    const std::size_t step = names.find(key.at(0));
    if (step == std::string_view::npos) throw std::runtime_error("there is no key " + key);
    return 261.63 * std::exp2(static_cast<double>(step) / 12);
}

// Steps of the major scale, as far up and down as needed.
double pitchOf(double key, int step)
{
    static constexpr int scale[]{0, 2, 4, 5, 7, 9, 11};
    // Rounding down, not toward zero, keeps the index within 0 to 6 below the key too: step -1
    // gives octave -1 and index 5, so 9 - 12 is three semitones under the key.
    const int octave = static_cast<int>(std::floor((step - 1) / 7.0));
    return key * std::exp2((scale[step - 1 - octave * 7] + 12 * octave) / 12.0);
}

struct Sung
{
    int step; // 0 is a rest
    double start;
    double beats;
};

std::vector<Sung> readTune(const std::string& text)
{
    std::vector<Sung> tune;
    double at = 0;
    std::istringstream words(text);
    for (std::string word; words >> word;) {
        if (word == "|") {
            // Beats are counted from the start of the tune, so a bar line must fall on a multiple
            // of four. What follows the last line isn't checked.
            if (std::fmod(at, beatsPerBar) > 0.01)
                throw std::runtime_error("a bar without four beats in: " + text);
            continue;
        }
        if (word == "-") {
            tune.back().beats += 1;
            at += 1;
            continue;
        }
        int step = word[0] - '0';
        double beats = 1;
        // Marks add up: 1'' is step 15, and 5__ lasts a quarter of a beat.
        for (const char mark : word.substr(1)) {
            if (mark == '\'') step += 7;
            if (mark == ',') step -= 7;
            if (mark == '_') beats /= 2;
        }
        tune.push_back({word[0] == '0' ? 0 : step, at, beats});
        at += beats;
    }
    return tune;
}

std::vector<int> readChords(const std::string& text)
{
    std::vector<int> chords;
    std::istringstream words(text);
    for (int chord = 0; words >> chord;) chords.push_back(chord);
    return chords;
}

std::vector<std::string> readWords(const std::string& text)
{
    std::istringstream words(text);
    return {std::istream_iterator<std::string>(words), {}};
}

// A part of a song, with what it doesn't say itself taken from the song.
struct Part
{
    json recipe;
    std::vector<Sung> tune;
    int bars;
};

std::vector<Part> readParts(const json& song)
{
    std::vector<Part> parts;
    // A song without parts gets a single empty one, which then takes everything from the song.
    for (const json& own : song.value("parts", json::array({json::object()}))) {
        json recipe = song;
        recipe.update(own);
        const auto tune = readTune(recipe.at("tune"));
        const double beats = tune.back().start + tune.back().beats;
        // A bar that is begun counts as a whole one: 17 beats make 5 bars. The 0.01 keeps a
        // rounding error from adding an empty bar after 16.
        parts.push_back({recipe, tune, static_cast<int>(std::ceil(beats / beatsPerBar - 0.01))});
    }
    return parts;
}

// Where the hits of a line fall that divides a bar evenly.
double hitAt(std::size_t hit, std::size_t hits, double bar)
{
    return static_cast<double>(hit) * bar / static_cast<double>(hits);
}

void drum(Track& track, const json& beat, double start, double bar)
{
    // Each line is divided by its own number of characters, so one drum may have 8 to the bar and
    // another 16. Drum voices don't read the pitch, so 1 just fills the place.
    for (const auto& [name, line] : beat.items()) {
        const std::string hits = line;
        for (std::size_t i = 0; i < hits.size(); ++i)
            if (hits[i] != '.')
                play(track,
                     {name, start + hitAt(i, hits.size(), bar), 0.05, 1,
                      hits[i] == 'X' ? 0.4 : 0.22, name == "hat" || name == "shaker" ? 0.4 : 0});
    }
}

void playPart(Track& track, const Part& part, double start, double beat, double key,
              const json& beats)
{
    const json& recipe = part.recipe;
    const std::string lead = recipe.value("lead", "flute");
    // Notes stop after 0.92 of their time, which sets repeated ones apart.
    for (const Sung& note : part.tune)
        if (note.step)
            play(track, {lead, start + note.start * beat, note.beats * beat * 0.92,
                         pitchOf(key, note.step), 0.34, 0.1});

    const double bar = beatsPerBar * beat;
    const auto chords = readChords(recipe.at("chords"));
    const auto drums = readWords(recipe.value("beat", "none"));
    const std::string harp = recipe.value("harp", "pluck");
    const std::string pattern =
        recipe.value("pattern", "1 3 5 3 8 5 3 5"); // eight to a bar, from the chord's root
    const auto steps = readChords(pattern);
    for (std::size_t i = 0; i < static_cast<std::size_t>(part.bars); ++i, start += bar) {
        const int root = chords[i % chords.size()];
        // Seven steps are an octave, so the bass plays the root two octaves down and then, on the
        // third beat, the fifth above that.
        play(track, {"bass", start, beat * 1.8, pitchOf(key, root - 14), 0.42});
        play(track, {"bass", start + 2 * beat, beat * 1.6, pitchOf(key, root - 10), 0.32});
        // Every other step of the scale makes a chord that fits the key: chord 6 becomes steps -1,
        // 1 and 3, in C the notes A, C and E.
        for (const int third : {0, 2, 4})
            play(track,
                 {"pad", start, bar, pitchOf(key, root - 7 + third), 0.045, third * 0.3 - 0.6});
        // A 0 in the pattern is a gap. Pattern steps count from 1, hence the - 1 below: step 1 is
        // the root itself, an octave down.
        for (std::size_t hit = 0; hit < steps.size(); ++hit)
            if (steps[hit])
                play(track, {harp, start + hitAt(hit, steps.size(), bar), beat / 2,
                             pitchOf(key, root - 7 + steps[hit] - 1), 0.13, hit % 2 ? 0.5 : -0.5});
        drum(track, beats.at(drums[i % drums.size()]), start, bar);
    }
}

} // namespace

Track playSong(const json& recipe, const json& beats)
{
    // Tempo, key and echo are read from the song alone, so a part can't change them. At tempo 96 a
    // beat is 0.625 s.
    const double beat = 60 / recipe.at("tempo").get<double>();
    const double key = keyPitch(recipe.value("key", "C"));
    const auto parts = readParts(recipe);
    int bars = 0;
    for (const Part& part : parts) bars += part.bars;
    Track track(bars * beatsPerBar * beat);
    double start = 0;
    for (const Part& part : parts) {
        playPart(track, part, start, beat, key, beats);
        start += part.bars * beatsPerBar * beat;
    }
    // The echo adds sound of its own, so it must come before the loudness is measured.
    track.echo(recipe.value("echo", 0.16));
    track.level(musicLoudness);
    return track;
}

static double waveAt(const std::string& wave, double turns)
{
    // One generator per thread, which runs on from effect to effect instead of starting again.
    thread_local std::minstd_rand random(11);
    if (wave == "noise")
        return static_cast<double>(random()) / static_cast<double>(std::minstd_rand::max()) * 2 - 1;
    if (wave == "saw") return 2 * (turns - std::floor(turns + 0.5));
    if (wave == "square") return turns - std::floor(turns) < 0.5 ? 0.7 : -0.7;
    return std::sin(2 * std::numbers::pi * turns);
}

Track playEffect(const json& layers, double loudness)
{
    double length = 0;
    // Leaves time for a note to ring after its length, as the track would fold the rest onto its
    // beginning.
    for (const json& layer : layers)
        length = std::max(length, layer.value("at", 0.0) + layer.value("seconds", 0.2) +
                                      (layer.contains("note") ? 1.2 : 0.02));
    Track track(length);
    for (const json& layer : layers) {
        const double at = layer.value("at", 0.0);
        const double seconds = layer.value("seconds", 0.2);
        const double volume = layer.value("volume", 0.5);
        if (layer.contains("note")) {
            play(track, {layer.at("note"), at, seconds, layer.value("pitch", 440.0), volume});
            continue;
        }
        const double from = layer.value("from", 440.0);
        const double to = layer.value("to", from);
        const std::string wave = layer.value("wave", "sine");
        double turns = 0;
        double smooth = 0;
        for (std::size_t i = 0; i < static_cast<std::size_t>(seconds * rate); ++i) {
            const double part = static_cast<double>(i) / (seconds * rate);
            // Equal times cover equal intervals: from 800 to 200 the sweep is at 400 halfway, not
            // at 500.
            const double pitch = from * std::pow(to / from, part);
            // Turns are summed up sample by sample because the pitch changes; pitch times time
            // would jump ahead of it.
            turns += pitch / rate;
            double value = waveAt(wave, turns);
            // Noise has no pitch of its own: it is made duller down to that.
            if (wave == "noise") {
                // The lower the pitch, the slower the smoothing follows: 800 Hz gives a share of
                // 0.15 and a gain of about 3.5. From about 5333 Hz the share is 1 and the noise
                // stays as it is.
                const double share = std::min(1.0, pitch * 6 / rate);
                smooth += (value - smooth) * share;
                value = smooth * std::sqrt((2 - share) / share); // as loud as it was
            }
            // Rises during the first thirtieth of the layer and has fallen to about a third by its
            // middle.
            const double swell = std::min(part * 30, 1.0) * std::pow(1 - part, 1.6);
            track.add(static_cast<std::size_t>(at * rate) + i, volume * swell * value, 0);
        }
    }
    track.level(loudness);
    return track;
}
