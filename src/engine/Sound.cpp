/*
 * Plays one piece of music and many effects through SDL_mixer. playMusic() loads a piece into
 * next_ and fades out playing_; update(), called once a frame, starts next_ when the mixer has no
 * music left. Effects are kept in effects_ and sound on mixer channels, and channels_ holds for
 * each channel the number that playEffect() gave out. ready() opens the speakers, and without them
 * the rest keeps its state but leaves the mixer alone.
 */
#include "engine/Sound.hpp"

#include "engine/Guard.hpp"

#include <SDL_mixer.h>
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {

// A battle sounds some twenty effects at once; beyond this many, further ones are lost in the
// noise.
static constexpr int firstChannels = 16;
static constexpr int mostChannels = 64;
// So many equal ones are heard at a time. When twenty monsters fall to one blow, their cries would
// add up to a roar.
static constexpr std::size_t mostEqual = 3;
// Music that ends at once clicks.
static constexpr int fadeMilliseconds = 200;

Sound::~Sound()
{
    // Chunks and music must be freed while the mixer is open; left to the members' own
    // destructors, they would go after Mix_CloseAudio().
    if (speakers_ != Speakers::open) return;
    Mix_HaltChannel(-1);
    Mix_HaltMusic();
    playing_ = next_ = nullptr;
    effects_.clear();
    Mix_CloseAudio();
}

// The speakers are opened with the first sound, so that what makes none needs none.
bool Sound::ready()
{
    // Opening is tried once: after a failure later calls return false at once.
    if (speakers_ != Speakers::untried) return speakers_ == Speakers::open;
    const bool open = Mix_OpenAudio(44'100, MIX_DEFAULT_FORMAT, 2, 1'024) == 0;
    speakers_ = open ? Speakers::open : Speakers::none;
    if (open) channels_.resize(static_cast<std::size_t>(Mix_AllocateChannels(firstChannels)));
    return open;
}

// --- Music

void Sound::playMusic(const std::string& path, bool loop)
{
    if (path.empty() || (loop && looping_ && path == music_)) return;
    const auto place = files_.locate(path);
    if (place.empty()) return complain(fmt::format("{}: no such music", path));
    // Without speakers nothing is loaded, but music_ and looping_ are still set, so music()
    // answers the same. A broken file returns before fadeOut(), and the old music plays on.
    if (ready()) {
        Mix_Music* const music = Mix_LoadMUS(place.c_str());
        if (!music) return complain(fmt::format("{}: {}", path, Mix_GetError()));
        fadeOut();
        next_.reset(music, Mix_FreeMusic);
    }
    music_ = path;
    looping_ = loop;
    update();
}

void Sound::stopMusic()
{
    fadeOut();
    next_ = nullptr;
    music_.clear();
    looping_ = false;
}

// What isn't heard can't fade.
void Sound::fadeOut()
{
    if (!playing_ || Mix_FadingMusic() == MIX_FADING_OUT) return;
    if (hushed_ || !Mix_FadeOutMusic(fadeMilliseconds)) Mix_HaltMusic();
}

void Sound::update()
{
    // Music that is fading still counts as playing, so next_ waits. The old piece is freed by the
    // assignment below, when it no longer sounds.
    if (!next_ || Mix_PlayingMusic()) return;
    playing_ = std::exchange(next_, nullptr);
    // Here 1 means once, whereas Mix_PlayChannel() counts repeats and takes 0 for once.
    if (Mix_PlayMusic(playing_.get(), looping_ ? -1 : 1) != 0)
        return complain(fmt::format("{}: {}", music_, Mix_GetError()));
    applyMusicState();
}

void Sound::setMusicOn(bool on)
{
    musicOn_ = on;
    applyMusicState();
}

void Sound::applyMusicState()
{
    if (!playing_) return;
    // Volume 0 instead of a pause lets the piece run on while music is off.
    Mix_VolumeMusic(musicOn_ ? MIX_MAX_VOLUME : 0);
    if (hushed_)
        Mix_PauseMusic();
    else
        Mix_ResumeMusic();
}

// --- Effects

std::shared_ptr<Mix_Chunk> Sound::load(const std::string& path)
{
    // The map holds each chunk until the destructor, so none is freed under a channel that plays
    // it. A failed load leaves an empty entry, and the next call tries again.
    auto& effect = effects_[path];
    if (effect) return effect;
    effect.reset(Mix_LoadWAV(files_.locate(path).c_str()), Mix_FreeChunk);
    if (!effect) complain(fmt::format("{}: {}", path, Mix_GetError()));
    return effect;
}

void Sound::preload(const std::string& path)
{
    if (!path.empty() && files_.exists(path) && ready()) load(path);
}

// The latest are heard. Of the oldest not much is left, or it began in the same moment.
static void makeRoom(const Mix_Chunk* effect, const std::vector<int>& channels)
{
    std::vector<int> equal;
    for (int channel = 0; channel < static_cast<int>(channels.size()); ++channel)
        if (Mix_Playing(channel) && Mix_GetChunk(channel) == effect) equal.push_back(channel);
    if (equal.size() < mostEqual) return;
    const auto begun = [&channels](int channel) {
        return channels[static_cast<std::size_t>(channel)];
    };
    // Numbers only grow, so the smallest is the oldest: of 5, 9 and 12, the channel with 5 is
    // halted.
    Mix_HaltChannel(*std::ranges::min_element(equal, {}, begun));
}

int Sound::playEffect(const std::string& path, bool loop)
{
    if (path.empty() || !effectsOn_) return 0;
    if (!files_.exists(path)) {
        complain(fmt::format("{}: no such sound", path));
        return 0;
    }
    lastEffect_ = path;
    // A silent machine still gives a fresh number, though effectPlaying() is false for it.
    if (!ready()) return ++lastId_;
    const auto effect = load(path);
    if (!effect) return 0;
    if (!loop) makeRoom(effect.get(), channels_);
    const int times = loop ? -1 : 0;
    int channel = Mix_PlayChannel(-1, effect.get(), times);
    // Only when no channel is free does their count double, 16 to 32 to 64; after that the effect
    // is dropped.
    if (channel < 0 && channels_.size() < mostChannels) {
        channels_.resize(
            static_cast<std::size_t>(Mix_AllocateChannels(static_cast<int>(channels_.size()) * 2)));
        channel = Mix_PlayChannel(-1, effect.get(), times);
    }
    if (channel < 0) return 0;
    // Started in the background, an effect waits until hush(false).
    if (hushed_) Mix_Pause(channel);
    channels_[static_cast<std::size_t>(channel)] = ++lastId_;
    return lastId_;
}

int Sound::channelOf(int effect) const
{
    const auto found = std::find(channels_.begin(), channels_.end(), effect);
    const int channel = static_cast<int>(found - channels_.begin());
    // Unused channels hold 0, hence effect > 0. A channel keeps its number after its sound has
    // ended, so Mix_Playing() decides.
    return effect > 0 && found != channels_.end() && Mix_Playing(channel) ? channel : -1;
}

void Sound::stopEffect(int effect)
{
    // -1 must not get through: Mix_HaltChannel() takes it for all channels.
    if (const int channel = channelOf(effect); channel >= 0) Mix_HaltChannel(channel);
}

void Sound::stopEffects()
{
    if (speakers_ == Speakers::open) Mix_HaltChannel(-1);
}

bool Sound::effectPlaying(int effect) const
{
    return channelOf(effect) >= 0;
}

void Sound::setEffectsOn(bool on)
{
    effectsOn_ = on;
    if (!on) stopEffects();
}

void Sound::hush(bool quiet)
{
    hushed_ = quiet;
    applyMusicState();
    if (speakers_ != Speakers::open) return;
    if (quiet)
        Mix_Pause(-1);
    else
        Mix_Resume(-1);
}

} // namespace engine
