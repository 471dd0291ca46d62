/*
 * Loses, cuts off or delays the messages that begin and end a fight, and checks that what the
 * fight costs and earns is counted once. A table describes each kind of fight by how it starts,
 * which message reports its end, and what to read from the server's records; the parameterised
 * tests run through it. Evenings closes and opens the game before a server that lives on, so that
 * reports kept on the device can be sent later. BreakingRoad puts a real HTTP connection between
 * both. Elsewhere a LocalSender takes each message to the server and decides what comes back.
 */
#include "game/App.hpp"
#include "game/account/LocalConfig.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/battle/StartBattle.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/common/AccountUserDefaults.hpp"
#include "game/common/Random.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/LoginScene.hpp"
#include "rehearsal/Balance.hpp"
#include "rehearsal/Fight.hpp"
#include "rehearsal/LocalSender.hpp"
#include "rules/Api.hpp"
#include "rules/Tasks.hpp"
#include "tests/WithHud.hpp"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <httplib.h>

#include <atomic>
#include <csignal>
#include <sys/resource.h>
#include <thread>

// Fights whose messages have a hard way.
namespace {

// The line-up for hell names this hero, so fighter() has to own it.
constexpr int mercenary = 1003;

// One way to fight. The functions are plain pointers, so the entries of the table can't capture
// anything and get what they need from their argument or from the app.
struct Kind
{
    const char* what;
    const api::Operation& end;
    void (*start)(Client&);
    // What the server has given for it.
    int (*worth)(const server::Player&);
    // What it has cost: energy, or a try.
    int (*spent)(const server::Player&);
};

// Needs the game's data, so it is called when a fight starts and not while the table is being
// built.
int firstRoad()
{
    return define::Section::hellId(app.GameData->floors.begin()->second.floor_id, 1);
}

// Turned round, so that spending makes the number grow like a count of tries does: from 100 energy
// down to 94 it goes from -100 up to -94.
int hunger(const server::Player& player)
{
    return -player.info().energy();
}

// Counts the duels that are fought.
constexpr int duelQuest = 10025;
// This is 1 once the quest has noted a duel and 0 before. The quest must be there for at(), which
// is why fighter() begins with it.
int duels(const server::Player& player)
{
    return player.quests().at(duelQuest).done().contains(task::duel);
}

// The campaign has to stay first: tests that do a part for one kind alone recognise it by the
// address of this first entry. Where two things are spent, the second is weighted with 1000, so
// that a fight noted without its energy, or the other way round, still changes the sum. The camps
// and the world boss cost nothing, and their number stays 0.
const Kind kinds[]{
    {"campaign", api::EndFight, [](Client&) { app.PveManager->startFight(10101); },
     [](const server::Player& player) { return player.info().coin(); }, hunger},
    {"hell", api::EndFight,
     [](Client&) {
         app.PveManager->startHellFight(firstRoad(),
                                        {.pet_id = {}, .slave_type = {{mercenary, 1}}});
     },
     [](const server::Player& player) { return player.info().coin(); },
     [](const server::Player& player) { return hunger(player) + 1000 * player.hell().fights(); }},
    {"a night", api::HeavenEndlessEndFight,
     [](Client&) { app.PveManager->startFight(Consts::moon_section_id); },
     [](const server::Player& player) { return player.moon().waves(); },
     [](const server::Player& player) { return player.moon().fights(); }},
    {"a duel", api::ArenaEndFight, meetOpponent,
     [](const server::Player& player) { return player.arena().score(); },
     [](const server::Player& player) { return player.arena().fights() + 1000 * duels(player); }},
    {"the tower", api::HeavenRushTowerEndFight, [](Client& client) { meetOnTower(client, 0); },
     [](const server::Player& player) { return player.tower().history_size(); },
     [](const server::Player& player) { return player.tower().fights(); }},
    {"the camps", api::HeavenGateEndFight, [](Client& client) { meetCamp(client, false); },
     [](const server::Player& player) { return player.camp().damage().scores_size(); },
     [](const server::Player&) { return 0; }},
    {"the world boss", api::WorldBossEndFight, meetWorldBoss,
     [](const server::Player& player) { return player.boss().exploit(); },
     [](const server::Player&) { return 0; }},
};

class FightFlow : public WithHud<BattleHud>
{
protected:
    // With bad luck a hunt for the world boss earns nothing.
    FightFlow() { Random::seed(1); }

    // Strong enough to earn something in each kind of fight, and with the stages, the hero and the
    // quest that the table relies on.
    static SamplePlayer fighter()
    {
        return player()
            .withLevel(40)
            .withStar(6)
            .withClothes(40)
            .withHero(mercenary, 6, 40)
            .withStage(10119)
            .withQuest(duelQuest, QuestState::INPROCESS);
    }
};

// What holds for each of them.
class EveryFight : public FightFlow, public testing::WithParamInterface<std::size_t>
{
protected:
    const Kind& kind = kinds[GetParam()];
    // As a member it lives as long as the test and names the kind in each failure. It reads kind,
    // which therefore has to be declared before it.
    const testing::ScopedTrace trace{__FILE__, __LINE__, kind.what};
};
// The parameter is an index into the table, here 0 to 6, so a new entry is tested without a change
// here.
INSTANTIATE_TEST_SUITE_P(, EveryFight, testing::Range<std::size_t>(0, std::size(kinds)));

// A server on the network, which tells the time by the client's clock and breaks off when it has
// done what it was asked.
class BreakingRoad
{
public:
    BreakingRoad()
    {
        http_.Post(".*", [this](const httplib::Request& request, httplib::Response& response) {
            constexpr const char* type = "application/x-protobuf";
            // The server does its work before the connection breaks: what it has booked stands,
            // though the client never hears of it. This runs on the thread of the HTTP server.
            const server::Answer answer = server.handle(request.path, request.body);
            const api::Operation* const at = breaksAt;
            if (!at || at->path != request.path) return response.set_content(answer.body, type);
            // Forgotten at once, so that the next message of the same kind gets its answer.
            breaksAt = nullptr;
            // One byte is promised and none is delivered; the false makes the server break off in
            // the middle of the answer.
            response.set_content_provider(1, type, [](auto, auto, auto&) { return false; });
        });
        http_.set_keep_alive_max_count(1); // as the real one
        port_ = http_.bind_to_any_port("127.0.0.1");
        // The port is bound before the thread begins, so it is known to setup(). The constructor
        // then waits until the server runs, so that requests and a stop() find it running.
        thread_ = std::thread([this] { http_.listen_after_bind(); });
        while (!http_.is_running()) std::this_thread::yield();
    }
    ~BreakingRoad()
    {
        http_.stop();
        // A thread that is still joinable when it is destroyed ends the whole program, so it is
        // stopped and awaited first.
        thread_.join();
    }

    // Messages take the way through the address, while the pointer lets the test look at the
    // server's records directly. The road has to outlive the client made from this.
    Client::Setup setup()
    {
        return {
            .folder = {}, .server = &server, .url = "http://127.0.0.1:" + std::to_string(port_)};
    }

    // Atomic, like breaksAt below, because the test's thread sets it and the HTTP thread reads it.
    std::atomic<std::int64_t> now = 1'600'000'000;
    std::atomic<const api::Operation*> breaksAt = nullptr;
    server::Server server{{.rules = server::readRules(builtResources()),
                           .clock = [this] { return now.load(); },
                           .folder = {},
                           .passwordCost = 16}};

private:
    httplib::Server http_;
    int port_ = 0;
    std::thread thread_;
};

} // namespace

TEST_P(EveryFight, AReportIsToldUntilItIsAnsweredAndCountsOnce)
{
    Client client(fighter());
    std::vector<int> worth; // after each report
    // Each message reaches the server, but the answer to the first report is replaced by a missing
    // connection. From the client's side this looks as if the report had never arrived, so it has
    // to tell it again.
    client.device().Native = std::make_unique<engine::LocalSender>(
        [&](const std::string& path, const std::string& request) {
            server::Answer answer = client.server().handle(path, request);
            if (path != kind.end.path)
                return engine::LocalSender::Reply{answer.status, std::move(answer.body)};
            // Noted after the server has dealt with the report, so the first entry already holds
            // the reward.
            worth.push_back(kind.worth(client.player()));
            const bool lost = worth.size() == 1;
            return engine::LocalSender::Reply{lost ? engine::Native::noConnection : 200,
                                              std::move(answer.body)};
        });
    kind.start(client);
    const int before = kind.worth(client.player());
    client.passUntilScene("BattleScene");
    // The report that is lost takes the fight away in the frame in which it is decided.
    while (client.scene().name() == "BattleScene") client.pass(1);
    client.passUntilScene("MenuLogin");
    // An ASSERT, as both entries are read below. The first report raises the worth, say from 100
    // to 160, and the repeated one must leave it at 160.
    ASSERT_EQ(worth.size(), 2u);
    EXPECT_GT(worth[0], before);
    EXPECT_EQ(worth[0], worth[1]);
}

namespace {

// While it lives, no file can grow.
class NoRoom
{
public:
    // The limit holds for the whole process, so an object of this kind should live no longer than
    // the one call that is to fail.
    explicit NoRoom(bool isSo)
    {
        ::getrlimit(RLIMIT_FSIZE, &before_);
        // The old limit is read before this return, because the destructor sets it again in both
        // cases.
        if (!isSo) return;
        // Writing beyond the limit raises this signal, which would end the process; ignored, it
        // lets the write fail with an error instead.
        std::signal(SIGXFSZ, SIG_IGN);
        // Just the soft limit goes down. A lowered hard limit couldn't be raised again without
        // privileges.
        const rlimit none{.rlim_cur = 0, .rlim_max = before_.rlim_max};
        ::setrlimit(RLIMIT_FSIZE, &none);
    }
    ~NoRoom() { ::setrlimit(RLIMIT_FSIZE, &before_); }

private:
    rlimit before_{};
};

// A device that is started again and again, before a server that lives on.
class Evenings
{
public:
    explicit Evenings(bool onDisk = false)
        : server({.rules = server::readRules(builtResources()),
                  .clock = [this] { return now_; },
                  .folder = onDisk ? folder_ / "server" : std::filesystem::path(),
                  .passwordCost = 16})
    {}
    ~Evenings() { std::filesystem::remove_all(folder_); }

    // The player sits down, some time after he has closed the game.
    Client& start(double later = 0)
    {
        // The old client has to be gone before the new one is made, since both would use the one
        // global app and the same folder. References to the old one are dead from here on.
        client.reset();
        now_ += static_cast<std::int64_t>(later);
        client = std::make_unique<Client>(Client::Setup{.folder = folder_, .server = &server});
        // A new client begins with a clock of its own, which is moved up to the evening's time. If
        // it is ahead already, it stays: time is never turned back.
        client->clock().advance(
            static_cast<double>(std::max<std::int64_t>(0, now_ - client->clock().seconds())));
        // From now on the client's clock leads, and the server, which asks for now_, follows it
        // frame by frame.
        client->loop().eachFrame([this] { now_ = engine::loop().clock().seconds(); });
        return *client;
    }
    // No report reaches the server from now on, or none of its answers comes back.
    void loseReports(const api::Operation& end, bool answersOnly)
    {
        // The loss lasts until the next start(), which makes a client with a new device. The count
        // lets a test wait for the moment in which a report was lost.
        reports = 0;
        client->device().Native = std::make_unique<engine::LocalSender>(
            [this, &end, answersOnly](const std::string& path, const std::string& request) {
                const bool lost = path == end.path;
                reports += lost;
                server::Answer answer;
                // A report that is lost on its way never reaches the server; with answersOnly it
                // is booked there, and just the answer is dropped.
                if (!lost || answersOnly) answer = server.handle(path, request);
                return engine::LocalSender::Reply{lost ? engine::Native::noConnection : 200,
                                                  std::move(answer.body)};
            });
    }
    static std::size_t waiting() { return app.LocalConfig->values()["ReSendProto"].size(); }

private:
    std::int64_t now_ = 1'600'000'000;
    const std::filesystem::path folder_ =
        std::filesystem::temp_directory_path() / ("evenings-" + std::to_string(getpid()));

public:
    int reports = 0;
    server::Server server;
    // Declared after the server, so it is destroyed before the server that it points to.
    std::unique_ptr<Client> client;
};

} // namespace

TEST_P(EveryFight, AReportWaitsOnTheDeviceUntilThePlayerIsBackAndCountsOnce)
{
    constexpr double aNight = 8 * 3600;
    for (const bool answersOnly : {false, true}) {
        if (answersOnly && &kind != kinds) continue; // the server deals with all alike
        Evenings evenings;
        evenings.start().enterCity(fighter());
        evenings.loseReports(kind.end, answersOnly);
        kind.start(*evenings.client);
        const int before = kind.worth(evenings.client->player());
        evenings.client->passUntilScene("BattleScene");
        while (evenings.reports == 0) evenings.client->pass(1);

        const bool stays = kind.end.path != api::WorldBossEndFight.path;
        // Most reports have to last for 8 * 3600 = 28,800 seconds, the one about the world boss
        // for a minute.
        evenings.start(stays ? aNight : 60);
        // The report was read back from the folder by a new client, and it is sent on the way to
        // the city, after which nothing may wait any longer.
        EXPECT_EQ(evenings.waiting(), 1u);
        evenings.client->returnToCity();
        const int worth = kind.worth(evenings.client->player());
        EXPECT_GT(worth, before);
        EXPECT_EQ(evenings.waiting(), 0u);
        if (&kind != kinds) continue;
        // Coming back once more must change nothing, which shows that the report was really
        // forgotten on the device.
        evenings.start().returnToCity();
        EXPECT_EQ(kind.worth(evenings.client->player()), worth);
    }
}

TEST_P(EveryFight, AFightCostsWhatItCostsOnceItsFieldWasSeen)
{
    struct End
    {
        const char* what;
        const char* scene; // up to which the player comes
        bool takesPlace;
        bool leaves = false;
        bool getsHome = false;
    };
    constexpr End ends[]{{"the answer to its start is lost", "MenuLogin", false},
                         {"the game dies while it loads", "LoadResourceScene", false},
                         {"the game dies during the fight", "BattleScene", true},
                         {"the player leaves", "BattleScene", true, true, true},
                         {"the game dies on the way home", "BattleScene", true, true}};
    for (const End& end : ends) {
        SCOPED_TRACE(end.what);
        Evenings evenings;
        evenings.start().enterCity(fighter());
        Client& client = *evenings.client;
        const int before = kind.spent(client.player());
        // Compared as a std::string, since two pointers to characters would be compared by their
        // address.
        const bool losesStart = end.scene == std::string("MenuLogin");
        client.device().Native = std::make_unique<engine::LocalSender>(
            [&](const std::string& path, const std::string& request) {
                server::Answer answer = evenings.server.handle(path, request);
                // Without its first letter the name fits paths that spell it with a capital and
                // those that don't.
                const bool lost = losesStart && path.ends_with("tartFight.php");
                return engine::LocalSender::Reply{lost ? engine::Native::noConnection : 200,
                                                  std::move(answer.body)};
            });
        kind.start(client);
        if (losesStart) PublicApi::Send_Player_Info(); // as the city does now and then
        client.passUntilScene(end.scene);
        // Read when the player has come as far as the scene in question. For the camps and the
        // world boss it is false throughout.
        const bool costs = kind.spent(client.player()) > before;
        if (end.leaves) {
            dynamic_cast<BattleScene&>(client.scene()).leave();
            if (end.getsHome) {
                client.passUntilScene("MainScene");
                EXPECT_EQ(evenings.waiting(), 0u);
            }
        }

        // This destroys the client that the reference above stands for, so the new one is reached
        // through evenings.
        evenings.start().returnToCity();
        EXPECT_EQ(evenings.waiting(), 0u);
        const int spent = kind.spent(evenings.client->player());
        // Once the field was seen, the price stays as it was then, even if the game dies. Before
        // that, the number has to be back at exactly what it was.
        if (end.takesPlace)
            EXPECT_EQ(spent > before, costs);
        else
            EXPECT_EQ(spent, before);
    }
}

// The server's disk is full when it is told, and has room again when the records are asked for.
TEST_F(FightFlow, AVictoryWaitsUntilTheServerHasRoomForIt)
{
    // The server needs a folder here, because a full disk can be felt only by one that writes
    // files.
    Evenings evenings(true);
    evenings.start().enterCity(fighter());
    evenings.loseReports(api::EndFight, false);
    app.PveManager->startFight(10101);
    evenings.client->passUntilScene("BattleScene");
    // The victory is reported without a fight, as it is just the report that matters.
    dynamic_cast<BattleScene&>(evenings.client->scene()).getStage().report({.won = true});
    evenings.client->pass(0.1);

    Client& client = evenings.start();
    const int coins = evenings.server.players.all().begin()->second.info().coin();
    bool full = true;
    client.device().Native = std::make_unique<engine::LocalSender>(
        [&](const std::string& path, const std::string& request) {
            // The exchange is reached for reports alone, so the first report finds the disk full
            // and later ones don't.
            const bool fails = path == api::EndFight.path && std::exchange(full, false);
            const NoRoom noRoom(fails);
            server::Answer answer = evenings.server.handle(path, request);
            // The server's own status is passed on, so the client learns of a refusal here and not
            // of a lost connection.
            return engine::LocalSender::Reply{answer.status, std::move(answer.body)};
        });
    client.passUntilScene("LoginConfirm");
    client.tap("Button_login");
    client.passUntilScene("StartGame");
    client.tap("Button_start_game");
    client.passUntil(
        [&] { return evenings.waiting() == 0 || client.scene().name() == "MainScene"; });
    EXPECT_GT(client.player().info().coin(), coins);
}

TEST_F(FightFlow, AReportThatCountsNoMoreIsForgottenAndNobodyHearsOfIt)
{
    Evenings evenings;
    evenings.start().enterCity(fighter());
    const auto report = [&] {
        evenings.loseReports(api::EndFight, false);
        app.PveManager->startFight(10101);
        evenings.client->passUntilScene("BattleScene");
        dynamic_cast<BattleScene&>(evenings.client->scene()).getStage().report({.won = true});
        evenings.client->pass(0.1);
    };
    report();
    evenings.start().loop().scenes.replace(createLoginScene());
    evenings.client->passUntilScene("MenuLogin");
    evenings.client->enterCity("somebody", "别人");
    // Another account on the same device must neither send the report nor throw it away.
    EXPECT_EQ(evenings.waiting(), 1u) << "it isn't his";

    constexpr double tenDays = 10 * 24 * 3600;
    Client& client = evenings.start(tenDays);
    AccountUserDefaults::setAccount(SamplePlayer::account, SamplePlayer::password);
    client.loop().scenes.replace(createFirstScene());
    const int coins = evenings.server.players.all().begin()->second.info().coin();
    std::string told;
    // Asked in each frame, because a toast that comes and goes on the way to the city would be
    // missed by a look at the end.
    client.loop().eachFrame([&] { told += client.toast(); });
    client.returnToCity();
    EXPECT_EQ(told, "");
    EXPECT_EQ(evenings.waiting(), 0u);
    EXPECT_EQ(client.player().info().coin(), coins);
}

// A connection that has served before may break while a message is on it, and who carries it can't
// tell whether it has arrived.
TEST_F(FightFlow, OnABrokenConnectionNothingIsPaidOrWonTwice)
{
    BreakingRoad road;
    Client client(road.setup());
    client.loop().eachFrame([&] { road.now = client.clock().seconds(); });
    client.enterCity(fighter());
    // Refers to the server's own record, so each later look shows what has been booked by then.
    const server::Player& me = client.player();
    const PlayerSectionInfo& stage = app.GameData->sections.get(10101);
    const int energy = me.info().energy();

    road.breaksAt = &api::StartFight;
    app.PveManager->startFight(10101);
    client.passUntilScene("MenuLogin");
    // The start was booked before the connection broke. Had the message been sent a second time
    // unnoticed, the energy might be gone twice.
    EXPECT_EQ(me.info().energy(), energy - stage.getEnergyRequire());

    client.loop().scenes.replace(createFirstScene());
    client.returnToCity();
    const int coins = me.info().coin();
    app.PveManager->startFight(10101);
    {
        Fight fight(client);
        // Set after the fight has begun, so that the report is what meets the break.
        road.breaksAt = &api::EndFight;
        EXPECT_TRUE(fight.play().won);
    }
    client.passUntilScene("MenuLogin");
    EXPECT_EQ(me.info().coin(), coins + stage.coinReward);
    client.loop().scenes.replace(createFirstScene());
    client.returnToCity();
    EXPECT_EQ(differenceOf(app.GameSession->getPlayerInfo(), road.server), "");
}

TEST_F(FightFlow, AfterANightAwayAnotherOneCanBegin)
{
    Client client(fighter());
    for (const bool reporting : {false, true}) {
        app.PveManager->startFight(10101);
        Fight fight(client);
        fight.pass(5);
        client.server().trouble.delay = 5;
        // In the first round the player goes away in the middle of the fight, in the second while
        // the answer to his report is still on its way.
        if (reporting) fight.play();
        client.loop().enterBackground();
        client.clock().advance(9 * 60 * 60);
        client.loop().enterForeground();
        client.server().trouble.delay = 0;
        client.passUntilScene("LoginConfirm");
        // Six seconds are longer than the delay of five, so an answer from before the night has
        // had its time to turn up and do no harm.
        client.pass(6);
        client.returnToCity();
        EXPECT_EQ(differenceOf(app.GameSession->getPlayerInfo(), client.server()), "");
    }
}

TEST_F(FightFlow, WhoeverFindsNoBattlefieldIsTakenHome)
{
    // A stage whose data is in order and which fails only when the scene enters it, later than the
    // checks that refuse a fight beforehand.
    struct Nowhere : Stage
    {
        Nowhere() : Stage(10101) {}
        void enter(BattleScene&) override { throw engine::Error("the ground has gone"); }
    };
    Client client(fighter());
    startBattle([] { return std::make_unique<Nowhere>(); }, {});
    client.passUntilScene("LoadResourceScene");
    client.passUntilScene("MainScene");
}
