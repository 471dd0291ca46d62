/*
 * Reads the recipes of songs and effects, turns each into a job that makes one track and writes it
 * to a file, and lets several threads work through the jobs. The list of jobs and the recipes are
 * complete before the first thread starts and are only read after that; the threads share just a
 * counter and a flag for failure. A recipe that fails is reported and the rest are still made, but
 * the program then ends with 1.
 */
#include "Song.hpp"

#include <fmt/format.h>

#include <atomic>
#include <bit>
#include <filesystem>
#include <fstream>
#include <functional>
#include <lame/lame.h>
#include <memory>
#include <thread>

namespace fs = std::filesystem;
using nlohmann::json;

static void saveMp3(const Track& track, const fs::path& path)
{
    // Closes the coder on every way out, also when the settings are refused below.
    const std::unique_ptr<lame_global_flags, decltype(&lame_close)> coder(lame_init(), lame_close);
    lame_set_in_samplerate(coder.get(), rate);
    lame_set_num_channels(coder.get(), 2);
    lame_set_brate(coder.get(), 96);
    lame_set_quality(coder.get(), 7);
    if (lame_init_params(coder.get()) < 0) throw std::runtime_error("no MP3 can be written");
    std::vector<float> left(track.size()), right(track.size());
    for (std::size_t i = 0; i < track.size(); ++i) {
        left[i] = track.left(i);
        right[i] = track.right(i);
    }
    std::vector<unsigned char> data(track.size() * 5 / 4 + 20000);
    int size = lame_encode_buffer_ieee_float(coder.get(), left.data(), right.data(),
                                             static_cast<int>(track.size()), data.data(),
                                             static_cast<int>(data.size()));
    // The coder still holds back some samples; they go right behind the bytes already written.
    size +=
        lame_encode_flush(coder.get(), data.data() + size, static_cast<int>(data.size()) - size);
    // The first frame tells players how much silence the coder has added, so that they leave it
    // out.
    lame_get_lametag_frame(coder.get(), data.data(), data.size());
    // Written only now, because the tag has to replace the first frame in the buffer after the
    // flush, when the whole length is known.
    std::ofstream(path, std::ios::binary).write(reinterpret_cast<const char*>(data.data()), size);
}

static void saveWav(const Track& track, const fs::path& path)
{
    // Numbers go out byte by byte as they lie in memory, and WAV wants the lowest byte first.
    static_assert(std::endian::native == std::endian::little);
    std::ofstream file(path, std::ios::binary);
    // The type of the argument decides how many bytes are written, so each header field needs its
    // exact width.
    const auto write = [&file](auto value) {
        file.write(reinterpret_cast<const char*>(&value), sizeof value);
    };
    const auto size = static_cast<std::uint32_t>(track.size() * 2);
    file << "RIFF";
    // Counts all that follows this field: 36 bytes of header and the samples. One second has 64000
    // bytes of samples, so 64036 stands here.
    write(size + 36);
    file << "WAVEfmt ";
    write(std::uint32_t{16});
    write(std::uint16_t{1}); // plain samples
    write(std::uint16_t{1}); // one channel
    write(std::uint32_t{rate});
    write(std::uint32_t{rate * 2});
    write(std::uint16_t{2});
    write(std::uint16_t{16});
    file << "data";
    write(size);
    // The mean of both ears drops the panning. A sample within -1 to 1 stays within 32000, below
    // the 32767 that 16 bits can hold.
    for (std::size_t i = 0; i < track.size(); ++i)
        write(static_cast<std::int16_t>((track.left(i) + track.right(i)) / 2 * 32000));
}

static void save(const Track& track, const fs::path& path)
{
    fs::create_directories(path.parent_path());
    // Other endings than exactly .mp3 get WAV data.
    if (path.extension() == ".mp3")
        saveMp3(track, path);
    else
        saveWav(track, path);
}

static json readJson(const fs::path& path)
{
    std::ifstream file(path);
    try {
        // The last argument lets recipes contain comments. A file that can't be opened fails here
        // as well, as empty input, and so gets its path into the message.
        return json::parse(file, nullptr, true, true);
    } catch (const std::exception& error) {
        throw std::runtime_error(fmt::format("{}: {}", path.string(), error.what()));
    }
}

// Makes the game's music and sounds: make-sound RECIPES TARGET.
int main(int count, char** arguments)
try {
    if (count != 3) {
        fmt::print(stderr, "usage: make-sound RECIPES TARGET\n");
        return 2;
    }
    const fs::path recipes = arguments[1], target = fs::path(arguments[2]) / "audio";
    const json music = readJson(recipes / "music.json"),
               effects = readJson(recipes / "effects.json");
    std::vector<std::function<void()>> jobs;
    for (const auto& [file, recipe] : music.at("songs").items())
        jobs.push_back([&, path = target / file, song = &recipe] {
            save(playSong(*song, music.at("beats")), path);
        });
    for (const json& kind : effects)
        for (const auto& [file, recipe] : kind.at("sounds").items())
            jobs.push_back(
                [path = target / file, effect = &recipe, loudness = kind.at("loudness")] {
                    save(playEffect(*effect, loudness), path);
                });

    std::atomic<std::size_t> next = 0;
    std::atomic<bool> failed = false;
    const auto work = [&] {
        // Taking a number and raising the counter is one step, so no job is done twice.
        for (std::size_t job = next++; job < jobs.size(); job = next++) {
            // An exception that left the thread would end the whole program; the catch around main
            // doesn't reach here.
            try {
                jobs[job]();
            } catch (const std::exception& error) {
                fmt::print(stderr, "make-sound: {}\n", error.what());
                failed = true;
            }
        }
    };
    {
        // Leaving this block waits for all the threads, so failed is final when it is read below.
        std::vector<std::jthread> workers;
        for (unsigned i = 0; i < std::thread::hardware_concurrency(); ++i)
            workers.emplace_back(work);
    }
    return failed ? 1 : 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "make-sound: {}\n", error.what());
    return 1;
}
