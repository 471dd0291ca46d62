/*
 * Checks the server's behaviour towards ordinary clients: accounts, sessions, role names,
 * malformed requests and updates. Each case builds a server::Server over an empty folder and sends
 * requests through Device, comparing the error code that it keeps from the last answer. The first
 * case opens the folder a second time to see what was saved, and the last one also goes through
 * server::Host over HTTP.
 */
#include "Device.hpp"
#include "engine/Files.hpp"
#include "rules/Api.hpp"
#include "server/Host.hpp"

#include <gmock/gmock.h>
#include <httplib.h>

#include <filesystem>
#include <fstream>

using namespace testing;

namespace {

struct GameServer : Test
{
    // The members are set before this body runs, so the folder's name is known here. Leftovers of
    // an earlier process with the same id would otherwise look like existing accounts.
    GameServer() { std::filesystem::remove_all(folder); }
    ~GameServer() override { std::filesystem::remove_all(folder); }

    server::Settings settings()
    {
        // Static, so the rules are read once for all tests, while clock and folder belong to the
        // fixture at hand.
        static const auto rules = server::readRules(engine::builtResources());
        return {
            .rules = rules, .clock = [this] { return now; }, .folder = folder, .passwordCost = 16};
    }

    std::int64_t now = 1'600'000'000;
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("gameserver-" + std::to_string(::getpid()));
};

} // namespace

TEST_F(GameServer, TakesAPlayerFromRegistrationToTheCityAndKnowsItAfterARestart)
{
    pb::ApiRequest session;
    {
        server::Server server(settings());
        Device device(server);
        EXPECT_EQ(device.registerAccount("mistral", "pillows"), 0);
        EXPECT_EQ(device.logIn("mistral", "pillows").is_reg(), 1);
        EXPECT_EQ(device.ask(api::ListRole).lists_size(), 0);
        const auto role = device.createRole("小满");
        EXPECT_EQ(role.playerinfo().maincard().cardinfo().card_type(), 4);
        EXPECT_EQ(device.ask(api::PlayerInfo).player().nickname(), "小满");
        // The session is copied out before the device and its server are gone. Given to a new
        // device, it must be accepted without another log-in.
        session = device.session;
    }
    server::Server server(settings());
    Device device(server);
    device.session = session;
    EXPECT_EQ(device.ask(api::PlayerInfo).player().nickname(), "小满");
    EXPECT_EQ(device.error, 0);
}

TEST_F(GameServer, RefusesAccountsAndPasswordsThatWontDo)
{
    server::Server server(settings());
    Device device(server);
    ASSERT_EQ(device.registerAccount("mistral", "pillows"), 0);
    EXPECT_EQ(device.registerAccount("mistral", "blanket"), 2012);
    EXPECT_EQ(device.registerAccount("mis tral", "pillows"), 2007);
    EXPECT_EQ(device.registerAccount("zephyr", "short"), 2011);
    // Asks for the account with the very password that was refused, so an account saved before the
    // check would show up here.
    EXPECT_EQ(device.logIn("zephyr", "short").is_reg(), 0)
        << "a refused registration left an account";

    EXPECT_FALSE(device.logIn("mistral", "blanket").has_ticket());
    EXPECT_EQ(device.error, 2023);
}

TEST_F(GameServer, KeepsNoPasswordInClear)
{
    {
        server::Server server(settings());
        Device(server).registerAccount("mistral", "pillows-in-clear");
    }
    // By now the server is closed and its files are written.
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        std::ifstream stream(file.path(), std::ios::binary);
        const std::string bytes{std::istreambuf_iterator<char>(stream), {}};
        EXPECT_THAT(bytes, Not(HasSubstr("pillows-in-clear"))) << file.path();
    }
}

TEST_F(GameServer, ALogInThrowsTheOtherDeviceOut)
{
    server::Server server(settings());
    Device first(server), second(server);
    first.registerAccount("mistral", "pillows");
    first.logIn("mistral", "pillows");
    first.createRole("小满");
    second.logIn("mistral", "pillows");
    // The first device has done nothing wrong and still holds its old token. It gets 1014, while
    // an invented token or a missing ticket gets 1013.
    first.ask(api::PlayerInfo);
    EXPECT_EQ(first.error, 1014);

    second.session.set_access_token("guessed");
    second.ask(api::ListRole);
    EXPECT_EQ(second.error, 1013);
    second.session.clear_ticket();
    second.ask(api::ListRole);
    EXPECT_EQ(second.error, 1013);
}

TEST_F(GameServer, NamesAreUniqueOnEachGameServer)
{
    server::Server server(settings());
    Device first(server), second(server);
    for (auto* device : {&first, &second}) {
        const std::string name = device == &first ? "mistral" : "zephyr";
        device->registerAccount(name, "pillows");
        device->logIn(name, "pillows");
    }
    first.createRole("小满");
    second.createRole("小满");
    EXPECT_EQ(second.error, 2019);
    // The same name is accepted on game server 2, so names are compared within one game server
    // only.
    second.createRole("小满", 2);
    EXPECT_EQ(second.error, 0);
    // Too short and too long are both 2007, forbidden signs 2008. The last row shows that a space
    // will do.
    for (const auto& [name, error] : std::vector<std::pair<std::string, int>>{
             {"兔", 2007}, {"名字太长了的一只兔子哦", 2007}, {"a|b<c", 2008}, {"good name", 0}}) {
        second.createRole(name);
        EXPECT_EQ(second.error, error) << name;
    }
}

TEST_F(GameServer, SurvivesNonsense)
{
    server::Server server(settings());
    for (const std::string& body :
         {std::string(), std::string("\xff\xff\xff\xff\xff"),
          std::string("\x0a\xff\xff\xff\xff\x0f"), std::string(100, '\0')})
        for (const auto path : {api::HotUpdate.path, api::SnsLogin.path, api::LoginRole.path,
                                api::PlayerInfo.path, api::GoddessForm.path}) {
            const auto answer = server.handle(std::string(path), body);
            pb::CommonResponse reply;
            // An answer that doesn't parse would leave the client without even an error code.
            EXPECT_TRUE(reply.ParseFromString(answer.body)) << path;
        }
    EXPECT_EQ(server.handle("/player/../players.sqlite", "").status, 404);
}

TEST_F(GameServer, OffersTheUpdatesThatAClientLacks)
{
    std::filesystem::create_directories(folder / "updates");
    // The files are there before the server starts, and each holds its own name as content, which
    // the downloads below are compared with.
    for (const char* name : {"5.zip", "6.zip", "10.zip", "notes.txt"})
        std::ofstream(folder / "updates" / name) << name;
    server::Server server(settings());
    Device device(server);
    pb::HotUpdateRequest request;
    request.set_resources_version(5);
    const auto reply = device.ask(api::HotUpdate, request);
    // Version 5 is what the client has, so it isn't offered. 10 comes after 6 because the names
    // are ordered as numbers, and the highest becomes the new version.
    EXPECT_THAT(reply.file_list(), ElementsAre("6.zip", "10.zip"));
    EXPECT_EQ(reply.resources_version(), 10);

    server::Host host(server, 0);
    httplib::Client client("127.0.0.1", host.port());
    EXPECT_EQ(client.Get("/hotupdate/device_pc/6.zip")->body, "6.zip");
    EXPECT_EQ(client.Get("/hotupdate/device_mobile/version.html")->body, "10");
    // This path leads out of the updates to the players' database and must find nothing.
    EXPECT_EQ(client.Get("/hotupdate/device_pc/../../players.sqlite")->status, 404);
    const auto posted = client.Post(std::string(api::Notice.path), "", "application/octet-stream");
    pb::GetNoticeResponse notice;
    EXPECT_TRUE(notice.ParseFromString(posted->body));
    EXPECT_NE(notice.text1(), "");
}
