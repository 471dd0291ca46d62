/*
 * Plays the game client against a server process that the tests start, kill and start again. The
 * fixture holds a scratch folder with one part for the server and one for the client, along with
 * the server's process id and port. start() has to come before setup(), because the port is known
 * only once the server has announced it. Both folders outlast a kill and the end of a Client, so a
 * restarted side goes on from what the other run left on disk. Results are read from the client's
 * scenes, the global app state and the files.
 */
#include "engine/Files.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/UIRichText.hpp"
#include "game/scenes/networkconnections.hpp"
#include "rehearsal/Client.hpp"
#include "rehearsal/Fight.hpp"
#include "rehearsal/Zip.hpp"
#include "rules/Api.hpp"

#include <gtest/gtest.h>
#include <httplib.h>

#include <csignal>
#include <fstream>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace engine;
namespace fs = std::filesystem;

namespace {

// The client against the server as players meet it: a program of its own behind HTTP. The client's
// clock is still the test's.
class GameServerProgram : public testing::Test
{
protected:
    GameServerProgram() { fs::remove_all(folder_); }
    ~GameServerProgram() override
    {
        // Zero means that no server runs. Signalling process 0 would hit the test's own process
        // group.
        if (program_) kill();
        fs::remove_all(folder_);
    }

    // On the port that it had before, if any.
    void start(bool closed = false)
    {
        const std::string program = builtResources().parent_path() / "gameserver";
        const std::string port = std::to_string(port_);
        const std::string folder = serverFolder();
        // When not closed, the fourth entry is already null and ends the argument list there.
        const char* const arguments[] = {program.c_str(), port.c_str(), folder.c_str(),
                                         closed ? "closed" : nullptr, nullptr};
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
        posix_spawn_file_actions_addclose(&actions, ends[0]);
        ASSERT_EQ(posix_spawn(&program_, program.c_str(), &actions, nullptr,
                              const_cast<char**>(arguments), environ),
                  0);
        posix_spawn_file_actions_destroy(&actions);
        // The server holds its own copy of the write end. If this one stayed open, the read below
        // would never see the end of the stream should the server exit without a word.
        close(ends[1]);
        std::string greeting; // ends with the port
        // Blocks until the server has printed its line, so that no test talks to it too early. An
        // early exit ends the loop as well and leaves the greeting empty.
        for (char letter = 0; read(ends[0], &letter, 1) == 1 && letter != '\n';) greeting += letter;
        close(ends[0]);
        ASSERT_FALSE(greeting.empty());
        // A line ending in ":8123" gives 8123. Keeping it lets the next start() reuse the port, so
        // clients made earlier still have the right address.
        port_ = std::stoi(greeting.substr(greeting.rfind(':') + 1));
    }

    // As suddenly as a power cut.
    void kill()
    {
        ::kill(program_, SIGKILL);
        // Waiting makes sure that the process is gone before a new one wants its port and files.
        // The id is zeroed so that the destructor doesn't kill a second time.
        waitpid(std::exchange(program_, 0), nullptr, 0);
    }

    // Each call names the same client folder, so a later Client is the same device with its
    // earlier downloads.
    Client::Setup setup() const
    {
        return {.folder = folder_ / "client", .url = "http://127.0.0.1:" + std::to_string(port_)};
    }
    fs::path serverFolder() const { return folder_ / "server"; }

    // Logs in with the same account on another device.
    void logInElsewhere(const std::string& account) const
    {
        pb::NetworkLoginRequest request;
        request.mutable_api()->set_s(1);
        request.mutable_api()->set_snid(1);
        request.set_sessionid("SERVERTEST123");
        request.set_uin(account);
        request.set_password("pillows");
        httplib::Client device("127.0.0.1", port_);
        const auto answer = device.Post(std::string(api::SnsLogin.path),
                                        request.SerializeAsString(), "application/x-protobuf");
        pb::NetworkLoginResponse reply;
        ASSERT_TRUE(answer && reply.ParseFromString(answer->body));
        ASSERT_EQ(reply.response().result(), 1);
    }

private:
    const fs::path folder_ = fs::temp_directory_path() / ("program-" + std::to_string(getpid()));
    pid_t program_ = 0;
    int port_ = 0; // any
};

} // namespace

TEST_F(GameServerProgram, AnUpdateCutShortIsFinishedAtTheNextStart)
{
    const fs::path updates = serverFolder() / "updates";
    fs::create_directories(updates);
    for (const std::string number : {"5", "6", "7"})
        writeZip(updates / (number + ".zip"),
                 {{"resource/new" + number + ".txt", "new"},
                  {"resource/ui/styles.json", R"({"body": {"fontSize": 23}})"}});
    // The whole archive steps aside under a name without .zip, and a broken one takes its place.
    fs::rename(updates / "7.zip", updates / "whole");
    std::ofstream(updates / "7.zip") << "half an arch";
    start();
    {
        Client client(setup());
        EXPECT_EQ(client.scene().name(), "MenuLogin") << "the game starts with what there is";
        EXPECT_TRUE(client.loop().files.exists("new5.txt"));
        EXPECT_TRUE(client.loop().files.exists("new6.txt"));
        EXPECT_FALSE(client.loop().files.exists("new7.txt"));
        EXPECT_EQ(client.loop().layouts.style("body").size, 23)
            << "files that the start screen has read are replaced as well";
    }
    // The server isn't restarted here, so the running one has to offer the mended archive.
    fs::rename(updates / "whole", updates / "7.zip");
    Client client(setup());
    EXPECT_TRUE(client.loop().files.exists("new7.txt"));
    EXPECT_EQ(client.loop().settings.number("resourcesVersion"), 7);
}

TEST_F(GameServerProgram, AnUpdateThatCannotBeLoadedComesAgain)
{
    const std::string name = "defineRune.json", whole = *readFile(builtResources() / name);
    fs::create_directories(serverFolder() / "updates");
    writeZip(serverFolder() / "updates" / "5.zip", {{"resource/" + name, whole}});
    start();
    const Client::Setup device = setup();
    const fs::path updated = device.folder / "hot_update/resource" / name;
    // Starts once to fetch the update and is gone at once. The braces are needed: with parentheses
    // this would declare a variable called device.
    Client{device};
    ASSERT_EQ(readFile(updated), whole);
    // Spoils only the device's copy; the archive on the server stays whole.
    std::ofstream(updated) << whole.substr(1);
    const Client client(device);
    EXPECT_EQ(client.scene().name(), "MenuLogin");
    EXPECT_EQ(readFile(updated), whole);
}

TEST_F(GameServerProgram, KeepsItsFilesPrivateAndTheFolderAsItWas)
{
    fs::create_directories(serverFolder());
    fs::permissions(serverFolder(), fs::perms::all | fs::perms::sticky_bit);
    const fs::path old = serverFolder() / "players.sqlite";
    std::ofstream{old};
    // Mode 0604 lets others read the file before the server first opens it.
    fs::permissions(old, fs::perms::owner_write | fs::perms::owner_read | fs::perms::others_read);
    start();
    Client(setup()).enterCity();
    EXPECT_EQ(fs::status(serverFolder()).permissions(), fs::perms::all | fs::perms::sticky_bit);
    // The mask keeps the bits of group and others: 0604 would leave 0004 and fail, 0600 leaves
    // none.
    for (const auto& file : fs::directory_iterator(serverFolder()))
        EXPECT_EQ(file.status().permissions() & (fs::perms::group_all | fs::perms::others_all),
                  fs::perms::none)
            << file.path();
}

TEST_F(GameServerProgram, ThatDiesIsAskedAgainAfterTenSecondsAndKnowsItsPlayers)
{
    start();
    Client client(setup());
    client.enterCity();
    client.passUntilAnswered(); // what is lost is another story
    kill();
    PublicApi::Send_Player_Info();
    const auto boxed = [&] {
        return client.scene().childByTag(networkconnections::noConnectionTag);
    };
    client.passUntil(boxed);
    const double lost = client.clock().now();
    // The server is back after 8 of the 10 seconds. The box must still stand then, as the client
    // waits out its time rather than noticing the return.
    client.pass(8);
    start();
    EXPECT_TRUE(boxed());
    EXPECT_EQ(client.scene().name(), "MainScene");
    client.passUntilScene("MenuLogin");
    // A little under 10 leaves room for the size of the clock's steps.
    EXPECT_GT(client.clock().now() - lost, 9.9);
    EXPECT_FALSE(boxed());

    client.tap("Button_login");
    client.returnToCity();
}

TEST_F(GameServerProgram, InMaintenanceHasItsNoticeReadOutAtTheLogIn)
{
    start();
    Client client(setup());
    client.enterCity();
    client.passUntilAnswered(); // what is lost is another story
    kill();
    // It takes the same port, so the client's next request reaches the closed server.
    start(true);
    PublicApi::Send_Player_Info();
    client.passUntilScene("MenuLogin");
    const auto notice = [&] {
        return client.scene().childByTag(networkconnections::serverNoticeTag);
    };
    client.passUntil(notice);
    EXPECT_EQ(client.toast(), "");
    client.tap("ne_bg");
    client.pass(0.1);
    EXPECT_FALSE(notice()) << "it lies over the log-in";
}

TEST_F(GameServerProgram, ThrowsTheFirstDeviceOutWhenASecondLogsIn)
{
    start();
    Client client(setup());
    client.enterCity("mistral");
    logInElsewhere("mistral");
    // The first device learns of the other log-in through a request of its own, so one is sent.
    PublicApi::Send_Player_Info();
    client.passUntil([&] { return !client.toast().empty(); });
    EXPECT_EQ(client.toast(), "您的账号在其他设备登录");
    EXPECT_EQ(client.scene().name(), "MainScene") << "there is time to read why";
    client.pass(2.1);
    EXPECT_EQ(client.scene().name(), "MenuLogin");
}

// The report waits on the device until it is answered. What the defeat gives back is there then.
TEST_F(GameServerProgram, ThatDiesDuringAFightStillHearsHowItEnded)
{
    start();
    Client client(setup());
    client.enterCity();
    const auto energy = [] { return app.GameSession->getPlayerInfo().energy; };
    const int before = energy();
    app.PveManager->startFight(10101);
    {
        Fight fight(client);
        // The fight doesn't begin until the talk before it has been tapped away.
        while (!fight.scene().getFightState()) {
            client.pass(0.5);
            while (client.scene().find("nextBtn")) client.tap("nextBtn");
        }
        // More than one point must be gone, or the last check would hold without any report. With
        // 100 before, the fight shows less than 99, and the reported defeat brings it back to
        // exactly 99.
        EXPECT_LT(energy(), before - 1);
        // The server has to die before the hero does, so that the report of the defeat finds
        // nobody to take it.
        kill();
        fight.hero().setDamage(fight.hero().getCurrentHP(), false);
        fight.hero().handleEvent(Events::Dead({}));
        client.pass(5);
    }
    start();
    client.passUntilScene("MenuLogin");
    client.tap("Button_login");
    client.returnToCity();
    EXPECT_EQ(energy(), before - 1);
}
