#pragma once

#include <string>

// What is heard when a pet strikes the whole field.
inline constexpr const char* PETHURTAUDIO = "audio/effectaudio/904_full_screen_attack.wav";

void playMusic(const std::string& path, bool loop);
void playCityMusic();
void stopMusic();
void playEffect(const std::string& path);

// The player's switch for all that is heard. The device remembers it.
bool getIsSound();
void setIsSound(bool on);
