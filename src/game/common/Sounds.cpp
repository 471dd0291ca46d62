/*
 * Plays music and effects through the loop's sound, under one stored switch that counts as on by
 * default. The switch is passed on to the sound when it changes and before music starts; playing
 * an effect does not read it.
 */
#include "game/common/Sounds.hpp"

#include "engine/Loop.hpp"

using engine::loop;

static constexpr const char* soundSwitch = "isSound";

static void applySwitch()
{
    loop().sound.setMusicOn(getIsSound());
    loop().sound.setEffectsOn(getIsSound());
}

void playMusic(const std::string& path, bool loopIt)
{
    applySwitch();
    loop().sound.playMusic(path, loopIt);
}

void playCityMusic()
{
    playMusic("audio/battle_zhucheng.mp3", true);
}

void stopMusic()
{
    loop().sound.stopMusic();
}

void playEffect(const std::string& path)
{
    loop().sound.playEffect(path);
}

bool getIsSound()
{
    return loop().settings.flag(soundSwitch, true);
}

void setIsSound(bool on)
{
    loop().settings.set(soundSwitch, on);
    applySwitch();
}
