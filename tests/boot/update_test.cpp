/*
 * Feeds archives from a local folder to the resource update and checks what the client can read
 * afterwards. A test writes archives on the server's side, hands their names to initFileList,
 * calls updateFiles and runs frames until the update has ended. A second update over the same
 * folder stands for the next start of the game, as the files and settings left by the first carry
 * over. Two tests also use the unpacker directly, one to stop it halfway and one to give it
 * archives it has to refuse.
 */
#include "engine/Loop.hpp"
#include "game/boot/HotUpdate.hpp"
#include "rehearsal/Zip.hpp"

#include <gmock/gmock.h>

#include <csignal>
#include <fstream>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

using namespace engine;
namespace fs = std::filesystem;
using ::testing::ElementsAre;

namespace {

// A server's folder of archives, on the same disk.
class FolderDownloads : public Downloads
{
public:
    explicit FolderDownloads(fs::path folder) : folder_(std::move(folder)) {}

    void fetch(const std::string& url, const fs::path& file, Then<double>, Then<bool> done) override
    {
        // Noted before the copy, so requests for files that aren't there are listed too.
        asked.push_back(url);
        std::error_code error;
        fs::copy_file(folder_ / url, file, fs::copy_options::overwrite_existing, error);
        // The copy is finished by now, but the answer goes through the loop, so the caller never
        // gets it inside its own call to fetch. A file that is missing comes back as false.
        loop().post([done, found = !error] { done(found); });
    }

    std::vector<std::string> asked;

private:
    fs::path folder_;
};

class ResourceUpdate : public testing::Test
{
protected:
    // Clears the folder first, since a process id can come round again and an earlier run may have
    // left something there.
    ResourceUpdate()
    {
        fs::remove_all(base);
        fs::create_directories(base / "server");
        loop.files.setWritable(base / "client");
        std::ofstream(base / "server" / "version.html") << "7";
    }
    ~ResourceUpdate() override { fs::remove_all(base); }

    // Passes time until the update has ended, or for a minute.
    void run(HotUpdate& update)
    {
        for (int i = 0; i < 60 * 60 && !update.isFinished(); ++i) {
            clock.advance(1 / 60.0);
            loop.frame();
        }
        EXPECT_TRUE(update.isFinished());
    }

    // The process id keeps test programs that run side by side out of each other's folders.
    fs::path base = fs::temp_directory_path() / ("update-" + std::to_string(getpid()));
    std::unique_ptr<ManualClock> ownClock = std::make_unique<ManualClock>();
    // The order of these members matters: the reference is bound while ownClock still holds the
    // clock, and the next line moves it into the loop.
    ManualClock& clock = *ownClock;
    Loop loop{std::move(ownClock)};
    FolderDownloads downloads{base / "server"};
};

} // namespace

TEST_F(ResourceUpdate, CutShortGoesOnAtTheNextStart)
{
    writeZip(base / "server" / "a.zip", {{"resource/a.txt", "new a"}});
    writeZip(base / "server" / "b.zip", {{"resource/b.txt", "new b"}});
    {
        HotUpdate update(downloads, "");
        // a.zip is named twice and c.zip doesn't exist yet; neither makes the list unacceptable.
        ASSERT_TRUE(update.initFileList({"a.zip", "b.zip", "c.zip", "a.zip"}));
        update.updateFiles();
        run(update); // c isn't there yet
    }
    EXPECT_EQ(loop.files.read("a.txt"), "new a")
        << "updated files are found before those that shipped";
    // Archives that have been moved in are struck off, so the list on disk holds just what is
    // still to come.
    EXPECT_EQ(loop.files.readWritten("hot_update/hotUpdateFileList.txt"), "c.zip\n");

    writeZip(base / "server" / "c.zip", {{"resource/c.txt", "new c"}});
    downloads.asked.clear();
    HotUpdate update(downloads, "");
    // No new names: what is fetched now comes from the list that the first update left on disk.
    update.initFileList({});
    update.updateFiles();
    run(update);
    EXPECT_THAT(downloads.asked, ElementsAre("version.html", "c.zip"));
    EXPECT_EQ(loop.files.read("c.txt"), "new c");
    EXPECT_EQ(loop.files.readWritten("hot_update/hotUpdateFileList.txt"), "");
}

TEST_F(ResourceUpdate, GoesOnWithoutAnArchiveAndPutsItBelowTheNewerOnesWhenItComes)
{
    const auto start = [this](const std::vector<std::string>& names) {
        downloads.asked.clear();
        HotUpdate update(downloads, "");
        update.initFileList(names);
        update.updateFiles();
        run(update);
        // The version is asked for as well; without it the checks can name the archives alone.
        std::erase(downloads.asked, "version.html");
    };
    writeZip(base / "server" / "b.zip", {{"resource/tips.txt", "b"}});
    writeZip(base / "server" / "c.zip", {{"resource/tips.txt", "c"}, {"resource/c.txt", "c"}});
    const double before = clock.now();
    start({"a.zip", "b.zip", "c.zip"});
    // The missing a.zip neither holds up the two behind it nor is waited for.
    EXPECT_LT(clock.now() - before, 1) << "nobody waits for what isn't there";
    EXPECT_EQ(loop.files.read("c.txt"), "c");
    start({});
    EXPECT_THAT(downloads.asked, ElementsAre("a.zip")) << "the others are here already";

    writeZip(base / "server" / "a.zip", {{"resource/tips.txt", "a"}, {"resource/a.txt", "a"}});
    start({});
    EXPECT_EQ(loop.files.read("a.txt"), "a");
    // a.zip is unpacked last but was named first, so its tips.txt must not cover the one from
    // c.zip, while its a.txt, which no other archive has, does appear.
    EXPECT_EQ(loop.files.read("tips.txt"), "c");
    start({});
    EXPECT_THAT(downloads.asked, ElementsAre());
}

// The server is away at the next start, so nothing else would bring the rest.
TEST_F(ResourceUpdate, IsMovedInWholeHoweverTheGameEnds)
{
    // So many files that the end can come while most of them are still to be moved.
    constexpr std::size_t many = 2000;
    std::vector<Entry> entries;
    for (std::size_t i = 0; i < many; ++i)
        entries.push_back({"resource/season/" + std::to_string(i), "new"});
    writeZip(base / "a.zip", entries);
    const fs::path folder = base / "client" / "hot_update";
    const fs::path season = folder / "resource/season";
    // Made before the fork, because the parent watches this folder for the first file.
    fs::create_directories(season);
    // The game ends as soon as the first file has come.
    const pid_t game = fork();
    if (game == 0) {
        Unpacker(base / "a.zip", folder).work(60);
        // Leaves without running destructors or exit handlers. The child has a copy of the
        // fixture, whose destructor would delete the folder under the parent.
        _exit(0);
    }
    while (fs::is_empty(season) && waitpid(game, nullptr, WNOHANG) == 0) std::this_thread::yield();
    ::kill(game, SIGKILL);
    // The child must be gone before the folder is looked at. If the loop above has already
    // collected it, this call returns at once.
    waitpid(game, nullptr, 0);

    // Marks the files as belonging to this client, since those of an older one are dropped, as a
    // later test shows.
    loop.settings.set("resourcesVersion", HotUpdate::init_version);
    // Constructing the update is enough to finish the move; no frame is run here.
    const HotUpdate update(downloads, "");
    const auto files = std::distance(fs::directory_iterator(season), fs::directory_iterator());
    EXPECT_EQ(files, many);
}

// Somebody cleans up, or a disk is repaired.
TEST_F(ResourceUpdate, ComesAgainWhenItsFolderHasGone)
{
    writeZip(base / "server" / "a.zip", {{"resource/tips.txt", "updated"}});
    const auto start = [this] {
        HotUpdate update(downloads, "");
        // Names are asked for only below version 7. Once the folder has gone, getVersion has to
        // fall below 7 again, though setVersion stored 7 the last time, or the list would stay
        // empty and nothing would come.
        const bool asks = update.getVersion() < 7;
        update.initFileList(asks ? std::vector<std::string>{"a.zip"} : std::vector<std::string>());
        update.setVersion(7);
        update.updateFiles();
        run(update);
    };
    start();
    fs::remove_all(base / "client" / "hot_update");
    start();
    EXPECT_EQ(loop.files.read("tips.txt"), "updated");

    // Half moved in, and then the half that was there is deleted.
    fs::rename(base / "client/hot_update/resource", base / "client/resource");
    // Leaves the file only under .complete, with no resource folder beside it, as if the move had
    // begun and its result had then been lost.
    fs::create_directories(base / "client/hot_update/.complete");
    fs::rename(base / "client/resource", base / "client/hot_update/.complete/resource");
    start();
    EXPECT_EQ(loop.files.read("tips.txt"), "updated");
}

TEST_F(ResourceUpdate, GivesWayToNewerResourcesThatShipWithTheClient)
{
    writeZip(base / "server" / "a.zip", {{"resource/tips.txt", "updated"}});
    const auto start = [this](const std::vector<std::string>& names) {
        HotUpdate update(downloads, "");
        update.initFileList(names);
        update.updateFiles();
        run(update);
        return update.hasFiles();
    };
    EXPECT_TRUE(start({"a.zip"}));
    EXPECT_TRUE(start({})) << "the same client keeps it";
    // One lower than this client's own number, as if the files had been fetched by its
    // predecessor.
    loop.settings.set("resourcesVersion", HotUpdate::init_version - 1);
    EXPECT_FALSE(start({}));
    // Neither the update nor the client's own resources have this file now, so nothing is found.
    EXPECT_EQ(loop.files.read("tips.txt"), std::nullopt);
}

TEST_F(ResourceUpdate, NewerArchivesReplaceTheFilesOfOlderOnes)
{
    // Sorted as text, 10.zip would come before 9.zip and the old file would win. The order of the
    // list decides.
    writeZip(base / "server" / "9.zip", {{"resource/tips.txt", "old"}});
    writeZip(base / "server" / "10.zip", {{"resource/tips.txt", "new"}});
    HotUpdate update(downloads, "");
    update.initFileList({"9.zip", "10.zip"});
    update.updateFiles();
    run(update);
    EXPECT_EQ(loop.files.read("tips.txt"), "new");
}

TEST_F(ResourceUpdate, WritesNothingOutsideItsFolder)
{
    // Three ways out of the folder: climbing with two dots, an absolute path, and a link to
    // another folder with a file written through it.
    const std::vector<Entry> attacks[]{
        {{"resource/fine.txt", "fine"}, {"../escaped.txt", "out"}},
        {{"/tmp/escaped-absolute.txt", "out"}},
        {{"resource/link", "", "/tmp"}, {"resource/link/escaped.txt", "out"}},
    };
    for (const auto& entries : attacks) {
        fs::create_directories(base / "target");
        writeZip(base / "bad.zip", entries);
        Unpacker unpacker(base / "bad.zip", base / "target");
        EXPECT_EQ(unpacker.work(10), Unpacker::State::failed) << entries.front().name;
        // The first archive begins with a file that would be acceptable alone. It must not stay
        // either, as an archive goes in whole or not at all.
        EXPECT_FALSE(fs::exists(base / "target" / "resource"))
            << "nothing of a refused archive stays";
        EXPECT_FALSE(fs::exists(base / "escaped.txt"));
        EXPECT_FALSE(fs::exists("/tmp/escaped-absolute.txt"));
    }
    // Names with parent folders, a leading slash, another host, a line break or percent escapes
    // are refused. A line break would also split one entry of the list on disk into two.
    for (const char* const name :
         {"../a.zip", "/a.zip", "http://other/a.zip", "a\n.zip", "a%2e%2e.zip", ""})
        EXPECT_FALSE(HotUpdate::harmless(name)) << name;
    // A folder within the name is allowed.
    EXPECT_TRUE(HotUpdate::harmless("2026/update-7.zip"));
}
