#include "game/common/Sounds.hpp"

#include "engine/Loop.hpp"

using engine::loop;

static constexpr const char* musicSwitch = "isSound";

void playMusic(const std::string& path, bool loopIt)
{
    loop().sound.setMusicOn(getIsSound());
    loop().sound.playMusic(path, loopIt);
}

void playEffect(const std::string& path)
{
    loop().sound.playEffect(path);
}

bool getIsSound()
{
    return loop().settings.flag(musicSwitch, true);
}

void setIsSound(bool on)
{
    loop().settings.set(musicSwitch, on);
    loop().sound.setMusicOn(on);
}
