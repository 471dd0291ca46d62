/*
 * Runs a server and four clients as processes of their own, ends them at random, and then holds
 * what the devices show and what the players noted against what the server has kept. The
 * constructor lays out a new folder and starts everybody, kill() does the rounds, and settle()
 * comes last, since it ends the clients and the server. A check that fails clears fine_ and lets
 * the run go on; that flag is the result and decides whether the folder stays.
 */
#include "rehearsal/Survival.hpp"

#include "engine/Files.hpp"
#include "game/App.hpp"
#include "game/account/LocalConfig.hpp"
#include "game/player/PlayerInfo.hpp"
#include "rehearsal/Client.hpp"
#include "rehearsal/Program.hpp"
#include "rehearsal/Survivor.hpp"
#include "rehearsal/Zip.hpp"
#include "rules/Api.hpp"
#include "server/Server.hpp"

#include <fmt/format.h>

#include <chrono>
#include <ctime>
#include <memory>
#include <random>
#include <thread>
#include <unistd.h>
#include <vector>

namespace fs = std::filesystem;

namespace {

constexpr int players = 4; // every other one fights

// An update of many files, which all say the same.
void writeUpdate(const fs::path& folder, const std::string& number)
{
    // The archive grows under another name and gets its own by a rename within the folder, so
    // nobody finds a half written one under a name that ends in .zip.
    const fs::path part = folder / "new";
    std::vector<Entry> files;
    // Survivor::checkUpdate() compares season/0.txt to season/99.txt, so both loops have to count
    // to the same number.
    for (int file = 0; file < 100; ++file)
        files.push_back({fmt::format("resource/season/{}.txt", file), number});
    writeZip(part, files);
    fs::rename(part, folder / (number + ".zip"));
}

class Survival
{
public:
    // A process id may come again, so whatever an earlier run left under this name goes first. The
    // server starts before the clients, because url() needs the port that startServer() reads.
    explicit Survival(std::uint32_t seed) : luck_(seed)
    {
        fs::remove_all(folder_);
        fs::create_directories(updates());
        writeUpdate(updates(), "5");
        startServer();
        for (int player = 0; player < players; ++player) start(player);
    }
    ~Survival()
    {
        clients_.clear();
        server_.reset();
        if (fine_) fs::remove_all(folder_);
    }

    // Each round lets them play and then ends one of them. draw(6) gives 0 to 5: 0 to 3 are
    // clients, 4 and 5 both mean the server, which so dies in about a third of the rounds.
    void kill(int times)
    {
        for (int i = 0; i < times; ++i) {
            if (i == times / 2) writeUpdate(updates(), "6");
            letThemPlay();
            const int victim = draw(players + players / 2);
            if (victim >= players) {
                server_->kill();
                letThemPlay(); // without it
                // This has its place between the kill and the new start, because it opens the
                // server's folder itself.
                feedThem();
                startServer();
            } else {
                check(!clients_[victim]->hasCrashed(), fmt::format("client {} crashed", victim));
                start(victim);
            }
        }
    }

    // The clients have to go first, because logIn() opens their devices in this process. It needs
    // a living server, so that one is killed after the last login, and its folder is read after
    // that.
    bool settle()
    {
        for (auto& client : clients_) client.reset();
        std::vector<Owned> owned;
        for (int player = 0; player < players; ++player) owned.push_back(logIn(player));
        server_->kill();
        const server::Server server(records());
        for (int player = 0; player < players; ++player)
            if (const auto id = owned[player].player; server.players.has(id))
                compare(player, owned[player], server.players.all().at(id));
            else
                check(false, fmt::format("the server doesn't know player {}", id));
        if (!fine_) fmt::print("everything is kept in {}\n", folder_.string());
        return fine_;
    }

private:
    // What a device shows its player.
    struct Owned
    {
        std::int64_t player = 0;
        int coins = 0, diamonds = 0, goods = 0;
        std::size_t waiting = 0; // and was never settled
    };

    fs::path serverFolder() const { return folder_ / "server"; }
    server::Settings records() const
    {
        return {.rules = server::readRules(engine::builtResources()),
                .clock = [] { return std::time(nullptr); },
                .folder = serverFolder()};
    }
    fs::path updates() const { return serverFolder() / "updates"; }
    fs::path device(int player) const { return folder_ / fmt::format("player-{}", player); }
    std::string url() const { return fmt::format("http://127.0.0.1:{}", port_); }
    int draw(int below) { return std::uniform_int_distribution(0, below - 1)(luck_); }

    void check(bool holds, const std::string& otherwise)
    {
        if (holds) return;
        fine_ = false;
        fmt::print("{}\n", otherwise);
    }

    // The fighters have energy for twenty fights, and then for none.
    void feedThem() const
    {
        constexpr int plenty = 10'000;
        server::Server server(records());
        for (const auto& [id, player] : server.players.all())
            server.players.edit(id).mutable_info()->set_energy(plenty);
        server.handle(std::string(api::Notice.path), ""); // any request has it kept
    }

    void startServer()
    {
        // At first port 0 lets the system choose one. Later starts ask for the same port again,
        // because clients that still run go on using the old address.
        server_ = std::make_unique<Program>(
            "gameserver", std::vector{std::to_string(port_), serverFolder().string()});
        const std::string greeting = server_->line(); // ends with the port
        if (greeting.empty()) throw engine::Error("the server doesn't start again");
        port_ = std::stoi(greeting.substr(greeting.rfind(':') + 1));
    }

    void start(int player)
    {
        clients_[player] = std::make_unique<Program>(
            "rehearse", std::vector<std::string>{"--survivor", device(player), url(),
                                                 player % 2 ? "fights" : "shops"});
    }

    // The size of all notes in bytes. Notes are appended, so growth means that somebody has done
    // something; a file that isn't there yet counts as nothing.
    std::size_t deeds() const
    {
        std::size_t size = 0;
        std::error_code none;
        for (int player = 0; player < players; ++player)
            if (const auto file = fs::file_size(device(player).string() + ".deeds", none); !none)
                size += file;
        return size;
    }

    // Until something has been done, or for a while: a slow machine has slow players.
    void letThemPlay()
    {
        using namespace std::chrono_literals;
        // Up to 59 bytes more than now: "begun fight" takes 12 with its line end, so this is
        // anything from no line to about five.
        const std::size_t enough = deeds() + static_cast<std::size_t>(draw(60));
        // At most 200 times 20 ms, which is four seconds, even if nobody gets anything done.
        for (int i = 0; i < 200 && deeds() < enough; ++i) std::this_thread::sleep_for(20ms);
        std::this_thread::sleep_for(1ms * draw(100));
    }

    // Goes to the city once more, where everything that has waited is settled.
    Owned logIn(int player)
    {
        Client client({.folder = device(player), .url = url()});
        app.canRecharge = true;
        if (client.scene().name() == "MenuLogin") client.tap("Button_guest_login");
        client.passUntilScene("LoginConfirm");
        client.tap("Button_login");
        client.passUntilScene("StartGame");
        client.tap("Button_start_game");
        client.passUntil([&] { return client.scene().name() != "StartGame"; });
        if (client.scene().name() == "MenuCharacterSelection") client.tap("startGame");
        client.passUntilScene("MainScene");
        const auto waiting = [] {
            const auto& settings = app.LocalConfig->values();
            return settings.contains("ReSendProto") ? settings["ReSendProto"].size() : 0;
        };
        // Up to ten seconds for the list to empty. What is left then is returned, and fails in
        // compare().
        for (int tenth = 0; tenth < 100 && waiting(); ++tenth) client.pass(0.1);
        client.pass(3); // the records come after the last answer
        const PlayerInfo& me = app.GameSession->getPlayerInfo();
        return {me.player_id, me.coin, me.cash, me.itemNum(survivor::goods), waiting()};
    }

    void compare(int player, const Owned& owned, const server::Player& record)
    {
        constexpr int coinsAtFirst = 2000, coinsForWin = 360, coinsForGoods = 40;
        constexpr int diamonds = 6800 + 1000, price = 2;
        const auto count = [](const auto& all, int id) {
            const auto found = all.find(id);
            return found == all.end() ? 0 : found->second;
        };
        const auto deeds = Deeds(device(player)).count();
        const auto noted = [&deeds](const std::string& line) {
            const auto found = deeds.find(line);
            return found == deeds.end() ? 0 : found->second;
        };
        // A kill between the two notes leaves a deed begun but not sure, and it may have counted
        // or not. With 7 sure and 9 begun, 7 to 9 are right, 6 means that one was lost, and 10
        // that one came twice.
        const auto between = [&](const std::string& deed, int times) {
            const int sure = noted("sure " + deed), begun = noted("begun " + deed);
            fmt::print("player {}: {} {} times; sure of {}, tried {}\n", player, deed, times, sure,
                       begun);
            check(sure <= times && times <= begun, "  which can't be");
        };
        const int packs = count(record.packs(), survivor::pack);
        const int bought = count(record.bought(), survivor::goods);
        const int goods = count(record.items(), survivor::goods);
        if (player % 2) {
            // 3800 coins are 1800 more than at first, so five wins; 3810 also give five, but the
            // remainder of 10 fails below.
            const int won = record.info().coin() - coinsAtFirst;
            between(Deeds::fight, won / coinsForWin);
            check(won % coinsForWin == 0, fmt::format("  {} coins from nowhere", won));
        } else {
            // What he bought and no longer has, he sold. One pack, 5 bought and 3 left make 2
            // sold, 2000 + 2 * 40 = 2080 coins and 7800 - 5 * 2 = 7790 diamonds.
            between(Deeds::pay, packs);
            between(Deeds::buy, bought);
            between(Deeds::sell, bought - goods);
            check(record.info().coin() == coinsAtFirst + (bought - goods) * coinsForGoods,
                  fmt::format("  {} coins can't be", record.info().coin()));
            check(record.info().cash() == packs * diamonds - bought * price,
                  fmt::format("  {} diamonds can't be", record.info().cash()));
        }
        check(owned.coins == record.info().coin() && owned.diamonds == record.info().cash() &&
                  owned.goods == goods,
              "  the device shows something else");
        check(owned.waiting == 0, "  something still waits on the device");
        check(!noted("half an update"), "  half an update was there");
        // A restart must not make him another guest, so whatever id he noted has to be the one he
        // has now.
        for (const auto& [line, times] : deeds)
            if (line.starts_with("player "))
                check(line == fmt::format("player {}", owned.player),
                      fmt::format("  he was {} once", line));
    }

    const fs::path folder_ = fs::temp_directory_path() / fmt::format("survival-{}", getpid());
    std::mt19937 luck_;
    int port_ = 0; // any, and then always the same
    std::unique_ptr<Program> server_;
    // An int doesn't turn into a unique_ptr, so the braces give a size: four empty pointers for
    // start() to fill.
    std::vector<std::unique_ptr<Program>> clients_{players};
    bool fine_ = true;
};

} // namespace

bool survives(std::uint32_t seed, int kills)
{
    Survival survival(seed);
    survival.kill(kills);
    return survival.settle();
}
