#pragma once

#include <string>

// What is heard when a pet strikes the whole field.
inline constexpr const char* PETHURTAUDIO = "audio/goddess_hit.mp3";

void playMusic(const std::string& path, bool loop);
void playEffect(const std::string& path);

// The player's switch for the music. The device remembers it.
bool getIsSound();
void setIsSound(bool on);
