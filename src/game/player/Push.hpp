#pragma once

#include <string>

// Messages that the device shows while the game sleeps: energy is full, the pet is happy again.
// Only Apple's devices have them; elsewhere nothing happens.
namespace push {

void cancel(const std::string& key);
// Replaces one that was planned before.
void plan(const std::string& key, double seconds);

} // namespace push
