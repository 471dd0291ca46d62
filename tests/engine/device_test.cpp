/*
 * Checks what the game keeps on a device and how it sounds, with several runs of the game on one
 * folder. Each call of start is a new run: a loop that writes to the test's folder and reads from
 * it. Destroying a loop ends the run, which is why loops sit in inner scopes or vanish at the end
 * of a statement before the next one starts. Tests then damage, replace or lock the files between
 * runs, or turn to music and effects on a sound driver that needs no speakers.
 */
#include "engine/Loop.hpp"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <string>
#include <unistd.h>
#include <vector>

using namespace engine;
namespace fs = std::filesystem;

namespace {

// A device whose memory lasts over several runs of the game.
class DeviceTest : public testing::Test
{
protected:
    DeviceTest() : folder_(fs::path(testing::TempDir()) / ("device" + std::to_string(getpid())))
    {
        fs::remove_all(folder_);
    }
    ~DeviceTest() override { fs::remove_all(folder_); }

    // The folder is both written to and searched, so a run finds what the one before it has left.
    std::unique_ptr<Loop> start()
    {
        auto loop = std::make_unique<Loop>(std::make_unique<ManualClock>());
        loop->files.setWritable(folder_);
        loop->files.searchLast(folder_);
        return loop;
    }

    // A second of silence.
    void addSound(const std::string& name)
    {
        // Puts the lowest byte first, as WAV wants it: 44'100 is 0xAC44 and becomes 44 AC 00 00.
        const auto number = [](std::uint32_t value, int size) {
            std::string text;
            for (int i = 0; i < size; ++i) text += static_cast<char>(value >> (8 * i));
            return text;
        };
        // 44'100 samples of two bytes are 88'200 bytes. As the sound lasts one second, the same
        // number serves below as the bytes per second.
        const std::uint32_t length = 44'100 * 2;
        // The first size counts what follows it: 4 bytes for "WAVE", 24 for the format and 8 for
        // the head of the data make 36, and then come the samples.
        const std::string head = "RIFF" + number(length + 36, 4) + "WAVEfmt " + number(16, 4) +
                                 number(1, 2) + number(1, 2) + number(44'100, 4) +
                                 number(length, 4) + number(2, 2) + number(16, 2) + "data" +
                                 number(length, 4);
        std::ofstream(folder_ / name, std::ios::binary) << head << std::string(length, '\0');
    }

    fs::path folder_;
};

} // namespace

TEST_F(DeviceTest, RemembersSettingsWithTheirDefaults)
{
    {
        const auto loop = start();
        EXPECT_EQ(loop->settings.number("serverid", -1), -1);
        loop->settings.set("serverid", 12);
        loop->settings.set("servername", "风云");
        // Not valid UTF-8. It must not keep the other settings from being stored.
        loop->settings.set("odd", "\xff");
        loop->settings.set("sound", false);
    }
    const auto loop = start();
    EXPECT_EQ(loop->settings.number("serverid", -1), 12);
    EXPECT_EQ(loop->settings.text("serverid"), "12");
    EXPECT_EQ(loop->settings.text("servername"), "风云");
    EXPECT_EQ(loop->settings.number("servername", 7), 7) << "no number: as if it weren't there";
    EXPECT_FALSE(loop->settings.flag("sound", true));
}

TEST_F(DeviceTest, KeepsSecretsFromWhoeverReadsTheFileAlone)
{
    // The loop is gone at the end of this statement, so the file is read after that run has ended.
    start()->secrets.set("password", "Ab12cd34");
    const auto file = folder_ / "secrets.bin";
    EXPECT_EQ(readFile(file)->find("Ab12"), std::string::npos);
    EXPECT_EQ(fs::status(file).permissions(), fs::perms::owner_read | fs::perms::owner_write);
    EXPECT_EQ(start()->secrets.text("password"), "Ab12cd34");
}

// One wrong bit, a file cut short, or one that has gone.
TEST_F(DeviceTest, KeepsSecretsAsLongAsOneCopyOfEachFileIsSound)
{
    // 0 flips one bit in the middle, 1 cuts the file in half and 2 leaves it away. Returns the
    // text as damaged, so that it can be looked for later.
    const auto damage = [this](const std::string& name, int how) {
        std::string text = *readFile(folder_ / name);
        if (how == 0) text[text.size() / 2] ^= 1;
        if (how == 1) text.resize(text.size() / 2);
        fs::remove(folder_ / name);
        if (how < 2) std::ofstream(folder_ / name, std::ios::binary) << text;
        return text;
    };
    start()->secrets.set("password", "Ab12cd34");
    // No case hits a file together with its own copy. The last two damage one of each pair, so the
    // run has to mix an original with a copy.
    const std::vector<std::string> cases[] = {{"secrets.bin"},
                                              {"secrets.key"},
                                              {"secrets.bin.copy"},
                                              {"secrets.key.copy"},
                                              {"secrets.bin", "secrets.key"},
                                              {"secrets.bin", "secrets.key.copy"}};
    for (const auto& files : cases)
        for (const int how : {0, 1, 2}) {
            for (const auto& name : files) damage(name, how);
            const auto loop = start();
            EXPECT_EQ(loop->secrets.text("password", "none"), "Ab12cd34") << files[0] << how;
            loop->secrets.set("sound", "on"); // by then both are whole again
        }

    const std::string changed = damage("secrets.bin", 0);
    // Now both copies are bad and the secret is lost: the default comes back. The damaged bytes
    // must still turn up in a file set aside as broken.
    damage("secrets.bin.copy", 0);
    const auto loop = start();
    EXPECT_EQ(loop->secrets.text("password", "none"), "none");
    loop->secrets.set("password", "newer");
    EXPECT_TRUE(loop->files.writeRest());
    EXPECT_TRUE(std::ranges::any_of(fs::directory_iterator(folder_), [&](const auto& file) {
        return file.path().string().find("broken") != std::string::npos &&
               readFile(file.path()) == changed;
    })) << "nothing is written over it";
}

// As after a start as root.
TEST_F(DeviceTest, LeavesAloneWhatBelongsToAnotherUser)
{
    if (::geteuid() != 0) GTEST_SKIP() << "only root can be another user";
    start()->secrets.set("password", "Ab12cd34");
    // Others may now create files in the folder, but those written above stay root's and can't be
    // read by them.
    fs::permissions(folder_, fs::perms::all);
    const auto key = readFile(folder_ / "secrets.key"), secrets = readFile(folder_ / "secrets.bin");
    constexpr uid_t nobody = 65534;
    ASSERT_EQ(::seteuid(nobody), 0);
    {
        const auto loop = start();
        EXPECT_EQ(loop->secrets.text("password", "none"), "none");
        loop->secrets.set("password", "newer");
        EXPECT_EQ(loop->secrets.text("password"), "newer");
        EXPECT_FALSE(loop->files.writeRest());
    }
    // Back to root before the files are compared, as only their owner may read them.
    ASSERT_EQ(::seteuid(0), 0);
    EXPECT_EQ(readFile(folder_ / "secrets.key"), key);
    EXPECT_EQ(readFile(folder_ / "secrets.bin"), secrets);
}

TEST_F(DeviceTest, WritesOverNothingThatItCannotRead)
{
    // A folder by this name can't be read as a file. It is moved aside under a new name, and the
    // next run finds the new settings in its place.
    fs::create_directories(folder_ / "settings.json"); // stands for any such file
    start()->settings.set("sound", false);
    EXPECT_TRUE(fs::exists(folder_ / "settings.json.broken-1"));
    EXPECT_FALSE(start()->settings.flag("sound", true));
}

TEST_F(DeviceTest, StoresWhatADiskHasRefusedOnceThereIsRoom)
{
    auto loop = start();
    const fs::path full = folder_ / "full";
    // A plain file where a folder should be makes each write below it fail, even for root.
    std::ofstream(full) << "no folder";
    loop->files.setWritable(full);
    loop->secrets.set("password", "Ab12cd34");
    EXPECT_FALSE(loop->files.writeRest());
    fs::remove(full);
    EXPECT_TRUE(loop->files.writeRest());
    // Ends the old run first. With the assignment alone, the new loop would be made while the old
    // one still lived.
    loop.reset();
    loop = start();
    loop->files.setWritable(full);
    EXPECT_EQ(loop->secrets.text("password"), "Ab12cd34");
}

TEST_F(DeviceTest, OnlyOneWindowMayWriteToAFolder)
{
    const auto loop = start();
    EXPECT_TRUE(loop->files.claimWritable());
    EXPECT_FALSE(loop->files.claimWritable());
}

TEST_F(DeviceTest, PlaysOnePieceOfMusicAndManyEffects)
{
    // Set before the loop is made, so that the sound finds it whenever it opens the device.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    const auto loop = start();
    Sound& sound = loop->sound;
    for (const char* name : {"city.wav", "battle.wav", "hit.wav"}) addSound(name);
    std::ofstream(folder_ / "broken.wav") << "noise";

    sound.playMusic("city.wav", true);
    sound.playMusic("missing.wav", true);
    sound.playMusic("broken.wav", true);
    sound.playMusic("", false);
    EXPECT_EQ(sound.music(), "city.wav") << "what can't be played replaces nothing";
    sound.playMusic("battle.wav", false);
    EXPECT_EQ(sound.music(), "battle.wav");

    std::vector<int> effects;
    for (int i = 0; i < 40; ++i) effects.push_back(sound.playEffect("hit.wav", true));
    sound.stopEffect(effects[20]);
    // Stopping an effect twice must do no harm.
    sound.stopEffect(effects[20]);
    EXPECT_FALSE(sound.effectPlaying(effects[20]));
    // Repeating effects don't push each other out: the first still plays after 39 more.
    EXPECT_TRUE(sound.effectPlaying(effects[0]) && sound.effectPlaying(effects[39]));
    sound.setEffectsOn(false);
    EXPECT_FALSE(sound.effectPlaying(effects[0]));
    EXPECT_EQ(sound.playEffect("hit.wav"), 0);

    sound.setEffectsOn(true);
    // These play once, and of the same sound only three are heard together, the newest among them.
    for (int& cry : effects) cry = sound.playEffect("hit.wav");
    EXPECT_EQ(std::ranges::count_if(effects, [&](int cry) { return sound.effectPlaying(cry); }), 3)
        << "forty at once would be a roar";
    EXPECT_TRUE(sound.effectPlaying(effects.back()));
}

TEST_F(DeviceTest, IsSilentWithoutSpeakers)
{
    setenv("SDL_AUDIODRIVER", "none such", 1);
    const auto loop = start();
    addSound("city.wav");
    loop->sound.playMusic("city.wav", true);
    loop->sound.stopEffect(loop->sound.playEffect("city.wav"));
    loop->sound.setMusicOn(false);
    // The music is remembered by name even though it can't be heard.
    EXPECT_EQ(loop->sound.music(), "city.wav");
    // The environment lasts as long as the process, so later tests would otherwise have no driver.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
}
