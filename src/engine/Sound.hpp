#pragma once

#include "engine/Files.hpp"

#include <map>
#include <memory>
#include <string>
#include <vector>

struct Mix_Chunk;
struct _Mix_Music;

namespace engine {

// One piece of music at a time and any number of effects over it. A file that is missing or broken
// is said once and changes nothing else; a machine without speakers is silent, and the game the
// same.
class Sound
{
public:
    explicit Sound(const Files& files) : files_(files) {}
    ~Sound();
    Sound(const Sound&) = delete;

    // Takes the place of the music before, which fades away first; no name changes nothing, and
    // music that plays again and again goes on when it is asked for once more. Started while the
    // music is switched off, it is heard once that is over.
    void playMusic(const std::string& path, bool loop);
    void stopMusic();
    // The file that plays or waits, or nothing.
    const std::string& music() const { return music_; }

    // Reads an effect now, so that it is there when it is first heard.
    void preload(const std::string& path);
    // Gives a number to stop it by, 0 if nothing was started.
    int playEffect(const std::string& path, bool loop = false);
    void stopEffect(int effect);
    void stopEffects();
    bool effectPlaying(int effect) const;
    // The effect started last, for tests to look at.
    const std::string& lastEffect() const { return lastEffect_; }

    // What is switched off goes on silently (music) or isn't started at all (effects).
    void setMusicOn(bool on);
    void setEffectsOn(bool on);

    // Once a frame: begins what waits for other music to fade.
    void update();
    // The game has gone to the background, or is back.
    void hush(bool quiet);

private:
    bool ready();
    void fadeOut();
    void applyMusicState();
    std::shared_ptr<Mix_Chunk> load(const std::string& path);
    int channelOf(int effect) const;

    const Files& files_;
    enum class Speakers
    {
        untried,
        open,
        none
    } speakers_ = Speakers::untried;
    std::shared_ptr<_Mix_Music> playing_;
    std::shared_ptr<_Mix_Music> next_;
    std::string music_;
    std::string lastEffect_;
    std::map<std::string, std::shared_ptr<Mix_Chunk>> effects_;
    std::vector<int> channels_; // the effect that each was last used for
    int lastId_ = 0;
    bool looping_ = false;
    bool musicOn_ = true;
    bool effectsOn_ = true;
    bool hushed_ = false;
};

} // namespace engine
