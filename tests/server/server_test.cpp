#include "tests/Device.hpp"
#include "engine/Files.hpp"
#include "rules/Api.hpp"
#include "server/Host.hpp"

#include <gmock/gmock.h>
#include <httplib.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

using namespace testing;

namespace {

struct GameServer : Test
{
    GameServer() { std::filesystem::remove_all(folder); }
    ~GameServer() override { std::filesystem::remove_all(folder); }

    server::Settings settings()
    {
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
    EXPECT_EQ(device.logIn("zephyr", "short").is_reg(), 0)
        << "a refused registration left an account";

    EXPECT_FALSE(device.logIn("mistral", "blanket").has_ticket());
    EXPECT_EQ(device.error, 2023);

    pb::BindCellphoneNumRequest phone;
    phone.set_session_id(sessionId);
    phone.set_user_name("mistral");
    phone.set_cellphone_number("13800000001");
    device.ask(api::BindCellphoneNum, phone);
    EXPECT_EQ(device.error, 1013) << "who knows a name is not its owner";
    device.logIn("mistral", "pillows");
    for (const auto& [number, error] :
         std::vector<std::pair<std::string, int>>{{"1380000000", 1001},
                                                  {"12800000001", 1001},
                                                  {"13800000001", 0},
                                                  {"13800000002", 2018}}) {
        phone.set_cellphone_number(number);
        device.ask(api::BindCellphoneNum, phone);
        EXPECT_EQ(device.error, error) << number;
    }
}

TEST_F(GameServer, KeepsNoPasswordInClear)
{
    {
        server::Server server(settings());
        Device(server).registerAccount("mistral", "pillows-in-clear");
    }
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        if (!file.is_regular_file()) continue;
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
    second.createRole("小满", 2);
    EXPECT_EQ(second.error, 0);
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
            EXPECT_TRUE(reply.ParseFromString(answer.body)) << path;
        }
    EXPECT_EQ(server.handle("/player/../players.sqlite", "").status, 404);
}

TEST_F(GameServer, StartsAgainWhateverItWasTold)
{
    const std::string noText = "\xff\xfe\x80";
    {
        server::Server server(settings());
        Device device(server), partner(server);
        device.registerAccount("mistral", "pillows");
        const auto id = device.logIn("mistral", "pillows").user_id();
        device.createRole("good name", 99);
        EXPECT_EQ(device.error, 2015) << "on a game server that there isn't";
        device.createRole("good" + noText);
        EXPECT_EQ(device.error, 2008);
        pb::UserRegisterTokenRequest token;
        token.set_user_id(static_cast<int>(id));
        token.set_new_devicetoken(noText);
        device.ask(api::UserRegisterToken, token);

        partner.session.set_s(0);
        partner.session.set_snid(18);
        pb::NetworkLoginRequest request;
        request.set_uin(noText);
        request.set_sessionid("token");
        EXPECT_EQ(partner.ask(api::SnsLogin, request).is_reg(), 1);
    }
    server::Server server(settings());
    EXPECT_EQ(Device(server).logIn("mistral", "pillows").is_reg(), 1);
}

// A second process is the server, and dies as it would in a power cut.
TEST_F(GameServer, KeepsWhatItHasAnsweredWhenItIsKilled)
{
    int answered[2];
    ASSERT_EQ(pipe(answered), 0);
    const pid_t child = fork();
    if (child == 0) {
        server::Server server(settings());
        Device device(server);
        for (int number = 1000;; ++number) {
            device.registerAccount("player" + std::to_string(number), "pillows");
            if (write(answered[1], &number, sizeof number) < 0) _exit(1);
        }
    }
    int last = 0;
    while (last < 1100) ASSERT_EQ(read(answered[0], &last, sizeof last), sizeof last);
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    close(answered[1]);
    while (read(answered[0], &last, sizeof last) > 0) {
    }
    close(answered[0]);

    server::Server server(settings());
    Device device(server);
    for (int number = 1000; number <= last; ++number)
        EXPECT_EQ(device.logIn("player" + std::to_string(number), "pillows").is_reg(), 1) << number;
}

TEST(Database, WritesAllOrNothing)
{
    server::Database database({});
    database.run("create table things (id integer primary key, record blob)");
    EXPECT_ANY_THROW(database.together([&] {
        database.write("things", 1, "half");
        throw std::runtime_error("the disk is full");
    }));
    EXPECT_THAT(database.readAll("things"), IsEmpty());
    database.together([&] { database.write("things", 2, "whole"); });
    EXPECT_THAT(database.readAll("things"), ElementsAre(Pair(2, "whole")));
}

TEST_F(GameServer, AnswersManyAtOnceAndNoNonsense)
{
    server::Server server(settings());
    server::Host host(server, 0);
    const auto post = [&](const std::string& body) {
        httplib::Client client("127.0.0.1", host.port());
        return client.Post(std::string(api::UserRegister.path), body, "application/octet-stream");
    };
    pb::UserRegisterRequest request;
    request.set_sessionid(sessionId);
    request.set_user_name("mistral");
    request.set_password("pillows");
    std::atomic<int> registered = 0;
    {
        std::vector<std::jthread> clients;
        for (int client = 0; client < 8; ++client)
            clients.emplace_back([&] {
                pb::UserLoginResponse reply;
                reply.ParseFromString(post(request.SerializeAsString())->body);
                registered += reply.response().result();
            });
    }
    EXPECT_EQ(registered, 1) << "a name belongs to whoever was first";

    const auto tooLong = post(std::string(2 << 20, 'x'));
    EXPECT_TRUE(!tooLong || tooLong->status == 413);
    server.trouble.unreachable = true;
    EXPECT_FALSE(post("")) << "no answer at all, as without a network";
    server.trouble.unreachable = false;
    EXPECT_TRUE(post(""));
}

TEST_F(GameServer, OffersTheUpdatesThatAClientLacks)
{
    std::filesystem::create_directories(folder / "updates");
    for (const char* name : {"5.zip", "6.zip", "10.zip", "notes.txt"})
        std::ofstream(folder / "updates" / name) << name;
    server::Server server(settings());
    Device device(server);
    pb::HotUpdateRequest request;
    request.set_resources_version(5);
    const auto reply = device.ask(api::HotUpdate, request);
    EXPECT_THAT(reply.file_list(), ElementsAre("6.zip", "10.zip"));
    EXPECT_EQ(reply.resources_version(), 10);

    server::Host host(server, 0);
    httplib::Client client("127.0.0.1", host.port());
    EXPECT_EQ(client.Get("/hotupdate/device_pc/6.zip")->body, "6.zip");
    EXPECT_EQ(client.Get("/hotupdate/device_mobile/version.html")->body, "10");
    EXPECT_EQ(client.Get("/hotupdate/device_pc/../../players.sqlite")->status, 404);
    const auto posted = client.Post(std::string(api::Notice.path), "", "application/octet-stream");
    pb::GetNoticeResponse notice;
    EXPECT_TRUE(notice.ParseFromString(posted->body));
    EXPECT_NE(notice.text1(), "");
}
