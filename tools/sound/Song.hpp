#pragma once

#include "Synth.hpp"

#include <nlohmann/json.hpp>

// Plays a piece of music from its recipe.
//
//   {"tempo": 96, "key": "D", "chords": "1 6 4 5", "tune": "3 5 6 5 | 1' - 6 5", "lead": "flute",
//   "beat": "walk"}
//
// Tunes are written in numbers: 1 to 7 are the steps of the key, "'" lifts a note by an octave and
// "," lowers it, "-" holds it for another beat, "_" after a note halves it, 0 is a rest. Bars have
// four beats; each has one chord and one beat of the drums, from lists that start again when they
// end. "parts" follow each other; each takes from the song what it doesn't say itself.
Track playSong(const nlohmann::json& recipe, const nlohmann::json& beats);

// Makes a short sound out of sweeps: {"wave": "sine", "from": 800, "to": 200, "seconds": 0.2, "at":
// 0, "volume": 0.5} and of notes of instruments: {"note": "bell", "pitch": 880, "at": 0.1}.
Track playEffect(const nlohmann::json& layers, double loudness);
