/*
 * Drives the game server from the outside. Most cases build a server::Server over a scratch folder
 * and send it requests through Device, which keeps a session and the last error code, or over
 * loopback HTTP through server::Host. A restart is played by ending one Server's scope and opening
 * the next on the same folder, so what the second knows can only come from disk. The Database
 * cases go a layer lower: they write rows, damage the SQLite file or its copy, and check what
 * readAll still gives back.
 */
#include "engine/Files.hpp"
#include "rules/Api.hpp"
#include "server/Host.hpp"
#include "tests/Device.hpp"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <httplib.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <netinet/in.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

using namespace testing;

namespace {

// The folder carries the process id, so that test processes running side by side don't share it.
// It is wiped before a test as well as after, because a process that died may have left one under
// the same number.
struct GameServer : Test
{
    GameServer() { std::filesystem::remove_all(folder); }
    ~GameServer() override { std::filesystem::remove_all(folder); }

    // Every call names the same folder, which is what lets a second server in one test find the
    // records of the first. The clock holds a pointer to the fixture, so no server may outlive the
    // test. The rules are read once and shared by all tests of the process.
    server::Settings settings()
    {
        static const auto rules = server::readRules(engine::builtResources());
        return {
            .rules = rules, .clock = [this] { return now; }, .folder = folder, .passwordCost = 16};
    }

    // Time stands still for these servers, since no test moves it. Whatever happens after a while
    // has to be brought about by calls, as with keepHouse() below.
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
    // The first server is gone by now. The device gets the old session back and doesn't log in
    // again, so the ticket itself must have outlived the restart, not only the account and its
    // role.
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
    // The name is taken whatever the password, hence 2012. A space in the name gives 2007, and a
    // password of five letters 2011.
    EXPECT_EQ(device.registerAccount("mistral", "blanket"), 2012);
    EXPECT_EQ(device.registerAccount("mis tral", "pillows"), 2007);
    EXPECT_EQ(device.registerAccount("zephyr", "short"), 2011);
    EXPECT_EQ(device.logIn("zephyr", "short").is_reg(), 0)
        << "a refused registration left an account";

    EXPECT_FALSE(device.logIn("mistral", "blanket").has_ticket());
    EXPECT_EQ(device.error, 2023);

    // The same request is sent before and after a good log-in. Before it, the device has only
    // tried a wrong password, so naming the account must not be enough to bind a number to it.
    pb::BindCellphoneNumRequest phone;
    phone.set_session_id(sessionId);
    phone.set_user_name("mistral");
    phone.set_cellphone_number("13800000001");
    device.ask(api::BindCellphoneNum, phone);
    EXPECT_EQ(device.error, 1013) << "who knows a name is not its owner";
    device.logIn("mistral", "pillows");
    // The order of the rows matters. Ten digits, and eleven that begin with 12, are refused with
    // 1001 and bind nothing. The third is bound, and the fourth, though well formed, then meets an
    // account that has its number already.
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
    // The server has been closed before this, so its files are complete. Every regular file in the
    // folder is searched, not just the database, because a journal or a copy would give the
    // password away as well.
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
    // A second log-in to the same account replaces the first one's session. The first device is
    // told so with 1014, which differs from the 1013 for a token that was never right, so a client
    // can tell the two apart.
    second.logIn("mistral", "pillows");
    first.ask(api::PlayerInfo);
    EXPECT_EQ(first.error, 1014);

    second.session.set_access_token("guessed");
    second.ask(api::ListRole);
    EXPECT_EQ(second.error, 1013);
    // The guessed token is still in the session here. Leaving the ticket out altogether must end
    // in the same refusal as a wrong token.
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
    // The name is taken on the game server that createRole picks by default, but free on number 2.
    // The failed attempt leaves no role behind, so the same device can go on trying names below.
    second.createRole("小满");
    EXPECT_EQ(second.error, 2019);
    second.createRole("小满", 2);
    EXPECT_EQ(second.error, 0);
    // One character is too short and eleven are too long, both 2007, while forbidden signs give
    // 2008. A space is allowed in a role's name, though not in an account's.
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
            // handle() is called directly, without HTTP in between. Whatever the body, the answer
            // must still parse as a CommonResponse, so that a client gets an error it can read.
            const auto answer = server.handle(std::string(path), body);
            pb::CommonResponse reply;
            EXPECT_TRUE(reply.ParseFromString(answer.body)) << path;
        }
    // Were the path joined to a folder as it stands, it would climb out to the players' database.
    EXPECT_EQ(server.handle("/player/../players.sqlite", "").status, 404);
}

TEST_F(GameServer, StartsAgainWhateverItWasTold)
{
    // These bytes are not valid UTF-8, which protobuf text has to be. Stored unchecked in a
    // record, they could keep it from being read at the next start, so they are sent wherever a
    // client may send text.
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

        // The partner comes in through SnsLogin and never registers. Its odd uin is accepted, so
        // the account made from it is among those that the next server has to load.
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
    // The fork comes before any server exists, so the child shares neither threads nor an open
    // database with its parent.
    const pid_t child = fork();
    if (child == 0) {
        server::Server server(settings());
        Device device(server);
        for (int number = 1000;; ++number) {
            device.registerAccount("player" + std::to_string(number), "pillows");
            // The number goes into the pipe only after registerAccount has returned, so each
            // number read stands for an account that was answered. _exit skips the destructors and
            // the test framework, which belong to the parent.
            if (write(answered[1], &number, sizeof number) < 0) _exit(1);
        }
    }
    int last = 0;
    while (last < 1100) ASSERT_EQ(read(answered[0], &last, sizeof last), sizeof last);
    // SIGKILL can't be caught, so nothing in the child gets to flush or close its files. Waiting
    // for it makes sure that it has let go of the database before the next server opens it.
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    // As long as the parent keeps its own writing end open, the pipe never reports its end and the
    // loop below would wait for ever.
    close(answered[1]);
    // Reads on to the last number the child reported. At the end of the pipe read() returns 0 and
    // leaves that number in place.
    while (read(answered[0], &last, sizeof last) > 0) {
    }
    close(answered[0]);

    server::Server server(settings());
    Device device(server);
    // The child may have died between an account and its report. Such an account may or may not be
    // there, so the check stops at the last reported number.
    for (int number = 1000; number <= last; ++number)
        EXPECT_EQ(device.logIn("player" + std::to_string(number), "pillows").is_reg(), 1) << number;
}

TEST(Database, WritesAllOrNothing)
{
    server::Database database({});
    database.run("create table things (id integer primary key, record blob)");
    // The exception must come out of together() and take the write with it. The second call then
    // shows that the failed one left no transaction open that would get in the way.
    EXPECT_ANY_THROW(database.together([&] {
        database.write("things", 1, "half");
        throw std::runtime_error("the disk is full");
    }));
    EXPECT_THAT(database.readAll("things"), IsEmpty());
    database.together([&] { database.write("things", 2, "whole"); });
    EXPECT_THAT(database.readAll("things"), ElementsAre(Pair(2, "whole")));
}

TEST(Database, GivesNobodyWhatIsSomebodyElses)
{
    server::Database database({});
    database.run("create table things (id integer primary key, record blob)");
    database.write("things", 1, "mine");
    database.write("things", 2, "yours");
    // The id changes behind the back of write(), while the record's bytes stay whole. readAll must
    // notice that the record was made for number 2, and lists row 3 with nothing in it instead of
    // handing over "yours".
    database.run("update things set id = 3 where id = 2"); // a wrong bit in its number
    EXPECT_THAT(database.readAll("things"), ElementsAre(Pair(1, "mine"), Pair(3, "")));
}

// A player's database goes through several versions of the server, and back when one disappoints.
TEST_F(GameServer, SharesItsRecordsWithOlderServers)
{
    // Rebuilds by hand what is stored: the record, a marker, and a SHA-1 over the record and,
    // where given, its number.
    const auto sealed = [](const std::string& record, const std::string& number = "") {
        return record + "\xC2\x3E\x28" + server::sha1(record + number);
    };
    // Goes around Database::write, which would add a seal of its own. The bytes are spelled as a
    // hex literal because they aren't text that SQL could quote. They are taken as unsigned so
    // that 0xC2 becomes "c2" and not a negative number.
    const auto insert = [](server::Database& database, int id, const std::string& saved) {
        std::string digits;
        for (const unsigned char byte : saved) digits += fmt::format("{:02x}", byte);
        database.run(fmt::format("insert into things values ({}, x'{}')", id, digits));
    };
    std::filesystem::create_directories(folder);
    const auto path = folder / "players.sqlite";
    server::Database database(path);
    database.run("create table things (id integer primary key, record blob)");
    insert(database, 1, "without a seal");
    insert(database, 2, sealed("without a number"));
    // Here the number goes into the hash but isn't stored beside it. In rows 4 and 5 it is part of
    // the record, padded to twenty digits, and the seal covers it.
    insert(database, 3, sealed("with its number in the seal", "3"));
    const std::string four = "\xCA\x3E\x14"
                             "00000000000000000004"; // as an unknown field
    insert(database, 4, sealed("of a newer server, changed" + four));
    // The seal fits, but the number inside is 4 and the row is 5. That has to be enough to hold
    // the record back.
    insert(database, 5, sealed("somebody else's" + four));
    EXPECT_THAT(database.readAll("things"),
                ElementsAre(Pair(1, "without a seal"), Pair(2, "without a number"),
                            Pair(3, "with its number in the seal"),
                            Pair(4, "of a newer server, changed"), Pair(5, "")));
    database.write("things", 4, "new");
    // The file is read past SQLite in the next line, so the new record has to be written back to
    // it first. What lands there must have the same form as row 4 above.
    database.writeBack();
    EXPECT_THAT(*engine::readFile(path), HasSubstr(sealed("new" + four)));
}

// Whichever page is damaged, and however: what is on it comes from the copy, all else is as new.
TEST_F(GameServer, ADamagedPageCostsNobodyHisRecord)
{
    std::filesystem::create_directories(folder);
    const auto path = folder / "players.sqlite", copy = folder / "players.sqlite.copy";
    constexpr int players = 20;
    // The letter tells the versions apart. Ids divisible by 3 get 9000 bytes, more than two pages,
    // so that their records spill over onto pages of their own, while the others share pages.
    const auto record = [](int id, char version) {
        return std::string(static_cast<std::size_t>(id % 3 ? 900 : 9000), version);
    };
    const auto writeAll = [&](server::Database& database, char version) {
        database.together([&] {
            for (int id = 1; id <= players; ++id) database.write("things", id, record(id, version));
        });
    };
    {
        server::Database database(path);
        database.run("create table things (id integer primary key, record blob)");
        writeAll(database, 'o');
        while (!database.copySome()) continue;
        // The copy is finished and kept while all records are still 'o'. Only then is 'n' written,
        // so a record that comes back as 'o' must have come from the copy.
        database.keepCopy();
        writeAll(database, 'n');
    }
    const std::string whole = *engine::readFile(path), old = *engine::readFile(copy);
    constexpr std::size_t pageSize = 4096;
    // What a server leaves that was killed while it mended: "there was only one page before".
    std::string journal = "\xd9\xd5\x05\xf9\x20\xa1\x63\xd7";
    // Each number goes in as four bytes, the highest first: 4096 becomes 00 00 10 00. The rest is
    // filled with zeros up to two pages.
    for (const int number : {0, 0, 1, 512, 4096})
        for (const int shift : {24, 16, 8, 0}) journal += static_cast<char>(number >> shift);
    journal.resize(2 * pageSize);
    int yesterdays = 0; // cases in which everything comes from the copy
    // Each case starts from a new folder, since opening the database mends its files and would
    // spoil the next case. A record may be new or old, but must be entirely one of them, and none
    // may be missing.
    const auto check = [&](const std::string& damaged, const std::string& how) {
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
        std::ofstream(path, std::ios::binary) << damaged;
        std::ofstream(copy, std::ios::binary) << old;
        std::ofstream(folder / "players.sqlite.mending-journal", std::ios::binary) << journal;
        server::Database database(path);
        const auto records = database.readAll("things");
        ASSERT_EQ(records.size(), players) << how;
        int newest = 0;
        for (const auto& [id, text] : records) {
            const bool isNew = text == record(static_cast<int>(id), 'n');
            newest += isNew;
            EXPECT_TRUE(isNew || text == record(static_cast<int>(id), 'o')) << how << ", " << id;
        }
        yesterdays += newest == 0;
    };
    for (std::size_t page = 0; page < whole.size() / pageSize; ++page) {
        const std::size_t from = page * pageSize;
        std::string zeros = whole, bit = whole, noise = whole;
        zeros.replace(from, pageSize, pageSize, '\0');
        bit[from + 5] ^= 0x10;
        // Touches 200 bytes spread over the page. The last is at 199 * 19 = 3781, so the noise
        // never reaches the next page.
        for (std::size_t i = 0; i < 200; ++i) noise[from + i * 19] ^= static_cast<char>(i * 7 + 1);
        const std::string where = "page " + std::to_string(page + 1);
        check(zeros, where + " is empty");
        check(bit, where + " has a wrong bit");
        check(noise, where + " is noise");
    }
    // Every page is damaged in three ways, so three cases are what a single page can cost. The
    // shortened files below aren't counted here, and may come from the copy entirely.
    EXPECT_LE(yesterdays, 3) << "only one page leads to all others";
    for (const std::size_t left : {whole.size() / 2, 3 * pageSize, pageSize, std::size_t{100}})
        check(whole.substr(0, left), fmt::format("only {} bytes are left", left));
}

TEST_F(GameServer, ADamagedPageWaitsForACopyThatCannotBeOpened)
{
    {
        server::Server server(settings());
        Device(server).registerAccount("mistral", "pillows");
        for (int second = 0; second < 60; ++second) server.keepHouse();
    }
    const auto path = folder / "players.sqlite", copy = folder / "players.sqlite.copy";
    constexpr std::size_t pageSize = 4096;
    // Empties the second page and leaves the first as it was.
    const std::string damaged = engine::readFile(path)->replace(pageSize, pageSize, pageSize, '\0');
    std::ofstream(path, std::ios::binary) << damaged;
    std::filesystem::rename(copy, folder / "elsewhere");
    // A directory under the copy's name is there but can't be opened as a database. The server
    // must then refuse to start and leave the damaged file as it is, byte for byte, because
    // mending without the copy would lose what the copy still holds.
    std::filesystem::create_directory(copy);
    EXPECT_ANY_THROW(server::Server{settings()});
    EXPECT_EQ(engine::readFile(path), damaged);
    std::filesystem::remove(copy);
    std::filesystem::rename(folder / "elsewhere", copy);
    server::Server server(settings());
    EXPECT_EQ(Device(server).logIn("mistral", "pillows").is_reg(), 1);
}

TEST_F(GameServer, TheFileAloneHoldsWhatWasWrittenAMinuteAgo)
{
    server::Server server(settings());
    Device(server).registerAccount("mistral", "pillows");
    for (int second = 0; second < 60; ++second) server.keepHouse();
    // The server is still running, so nothing here is owed to an orderly shutdown. Sixty calls of
    // keepHouse() must have brought the account into both files.
    EXPECT_THAT(*engine::readFile(folder / "players.sqlite"), HasSubstr("mistral"));
    EXPECT_THAT(*engine::readFile(folder / "players.sqlite.copy"), HasSubstr("mistral"));
}

TEST_F(GameServer, ACopyThatFindsNoRoomTakesNoneAndEndsNothing)
{
    std::filesystem::create_directories(folder);
    const auto path = folder / "players.sqlite", fresh = folder / "players.sqlite.copying";
    constexpr std::size_t size = 3 << 20;
    {
        server::Database database(path);
        database.run("create table things (id integer primary key, record blob)");
        database.write("things", 1, std::string(size, 'x'));
        database.writeBack();
        // By default this signal ends the process when a file grows past its limit. Ignored, it
        // lets the write fail with an error, much as on a full disk.
        std::signal(SIGXFSZ, SIG_IGN);
        rlimit before{};
        getrlimit(RLIMIT_FSIZE, &before);
        // Half of the record's 3 MiB is too little for the copy. Only the soft limit is lowered,
        // so it can be raised again, and that happens right after, as it holds for every file the
        // process writes.
        const rlimit full{size / 2, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
        EXPECT_ANY_THROW(while (!database.copySome()) continue);
        setrlimit(RLIMIT_FSIZE, &before);
        EXPECT_FALSE(std::filesystem::exists(fresh)) << "the players need what is left";
    }
    server::Database database(path);
    // The open database keeps working on files that no longer have a name. The first try to copy
    // throws, and the next call returns false instead of failing again.
    std::filesystem::remove_all(folder); // so that no new file can be made
    EXPECT_ANY_THROW(database.copySome());
    EXPECT_FALSE(database.copySome()) << "it is tried again tomorrow";
}

TEST_F(GameServer, AnswersManyAtOnceAndNoNonsense)
{
    server::Server server(settings());
    // Port 0 lets the system choose a free one, and host.port() tells which.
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
        // The threads are joined at the end of this block, so the count below is final. Each has a
        // client of its own. The one that gets the name adds 1, the other seven nothing.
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
    // The server may answer 413 or hang up before the whole body has come. Either is a refusal.
    EXPECT_TRUE(!tooLong || tooLong->status == 413);
    server.trouble.unreachable = true;
    EXPECT_FALSE(post("")) << "no answer at all, as without a network";
    server.trouble.unreachable = false;
    EXPECT_TRUE(post(""));
}

// Twenty send their requests letter by letter, and never come to an end.
TEST_F(GameServer, SlowSendersHoldNobodyUp)
{
    server::Server server(settings());
    server::Host host(server, 0);
    std::atomic<bool> answered = false;
    // The port is taken by value before the thread starts, all else by reference.
    std::jthread slow([&, port = host.port()] {
        std::vector<int> sockets;
        for (int i = 0; i < 20; ++i) {
            sockets.push_back(::socket(AF_INET, SOCK_STREAM, 0));
            sockaddr_in address{};
            address.sin_family = AF_INET;
            address.sin_port = htons(static_cast<std::uint16_t>(port));
            address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
            ASSERT_EQ(
                ::connect(sockets.back(), reinterpret_cast<sockaddr*>(&address), sizeof address),
                0);
        }
        const std::string request = "POST /player/notice.php HTTP/1.1\r\nX: ";
        for (std::size_t sent = 0; !answered; ++sent) {
            // After the 37 letters of the request come x's without end. They belong to a header
            // line that is never finished, so the server can't start on an answer.
            const char letter = sent < request.size() ? request[sent] : 'x';
            // Without MSG_NOSIGNAL, a connection that the server has closed would end the whole
            // test with SIGPIPE.
            for (const int socket : sockets) ::send(socket, &letter, 1, MSG_NOSIGNAL);
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        }
        for (const int socket : sockets) ::close(socket);
    });
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    httplib::Client client("127.0.0.1", host.port());
    client.set_read_timeout(60);
    EXPECT_TRUE(client.Post(std::string(api::Notice.path), "", "application/octet-stream"));
    // The destructor of the slow thread waits for it, and only this flag ends its loop. The check
    // above is therefore an EXPECT, which goes on to this line even when it fails.
    answered = true;
}

TEST_F(GameServer, TakesNothingFromStrangersAndNothingHuge)
{
    server::Server server(settings());
    server::Host host(server, 0);
    EXPECT_ANY_THROW(server::Host(server, host.port())) << "a port belongs to one server";
    const std::string path(api::Notice.path);
    // 0 stands for no answer at all, so a broken connection can be compared like a status.
    const auto statusOf = [](const httplib::Result& answer) { return answer ? answer->status : 0; };
    httplib::Client client("127.0.0.1", host.port());
    const auto post = [&](const httplib::Headers& headers) {
        return statusOf(client.Post(path, headers, "", "application/octet-stream"));
    };
    EXPECT_EQ(post({}), 200);
    EXPECT_EQ(post({{"Origin", "http://elsewhere.example"}}), 403);
    EXPECT_EQ(post({{"Content-Encoding", "gzip"}}), 415);
    EXPECT_EQ(post({{"Range", "bytes=0-,0-,0-"}}), 416);

    std::size_t sent = 0; // in chunks, which don't say how many will come
    // The client calls this again and again, 64 KiB at a time. The stop at 64 MiB is there only so
    // that the test ends if the server takes everything.
    const auto endless = [&sent](std::size_t, httplib::DataSink& sink) {
        const std::string chunk(1 << 16, 'x');
        sent += chunk.size();
        if (sent > (64 << 20)) sink.done();
        return sink.write(chunk.data(), chunk.size());
    };
    EXPECT_NE(statusOf(client.Post(path, endless, "application/octet-stream")), 200);
    EXPECT_LT(sent, 32 << 20) << "the server hangs up";
}

TEST_F(GameServer, ADamagedRecordIsLeftOutAndKept)
{
    {
        server::Server server(settings());
        Device first(server), second(server);
        first.registerAccount("mistral", "pillows");
        second.registerAccount("sirocco", "pillows");
    }
    const auto database = folder / "players.sqlite";
    const auto bytes = [&] {
        std::ifstream file(database, std::ios::binary);
        return std::string(std::istreambuf_iterator<char>(file), {});
    };
    std::string damaged = bytes(); // and could still be read
    const auto name = damaged.find("sirocco");
    ASSERT_NE(name, damaged.npos);
    // The new name is as long as the old one, so the pages keep their layout and SQLite reads the
    // row without complaint. Only the record's seal can tell.
    damaged.replace(name, 7, "sirocca");
    std::ofstream(database, std::ios::binary) << damaged;

    {
        server::Server server(settings());
        Device device(server);
        EXPECT_EQ(device.logIn("mistral", "pillows").is_reg(), 1);
        EXPECT_EQ(device.logIn("sirocca", "pillows").is_reg(), 0);
        EXPECT_EQ(device.registerAccount("boreas", "pillows"), 0);
        // The record left out still holds its number. A new account must get the one after it, or
        // two players would share an id.
        EXPECT_EQ(device.logIn("boreas", "pillows").user_id(), 1003);
    }
    EXPECT_THAT(bytes(), HasSubstr("sirocca")) << "it may be mended";
}

TEST_F(GameServer, OffersTheUpdatesThatAClientLacks)
{
    std::filesystem::create_directories(folder / "updates");
    // Each file contains its own name, so a download shows which one was sent. The text file must
    // not count as an update.
    for (const char* name : {"5.zip", "6.zip", "10.zip", "notes.txt"})
        std::ofstream(folder / "updates" / name) << name;
    server::Server server(settings());
    Device device(server);
    pb::HotUpdateRequest request;
    request.set_resources_version(5);
    const auto reply = device.ask(api::HotUpdate, request);
    // The client has 5, so 6 and 10 are left, in the order of their numbers. Sorted as text, 10
    // would come first.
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
