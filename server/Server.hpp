#pragma once

#include "ApiRecords.pb.h"
#include "BroadCastRecords.pb.h"
#include "rules/Entry.hpp"
#include "rules/definitions/Definitions.hpp"
#include "server/Account.pb.h"
#include "server/Refusal.hpp"
#include "server/Secrets.hpp"
#include "server/Store.hpp"

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <random>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace server {

// What the sender gets. A status of -1 stands for a connection that never came about.
struct Answer
{
    int status = 200;
    std::string body = {};
    double delay = 0; // seconds until it arrives
};

// What goes wrong, for tests to switch on and off. An error is answered to every request but that
// for the notice, which says why.
struct Trouble
{
    bool unreachable = false;
    int status = 200;
    int error = 0;
    double delay = 0;
    std::function<void(std::string& reply)> forge = {}; // changes what is sent back
};

// The definitions that lie in a folder. Several servers may share them.
std::shared_ptr<const Definitions> readRules(const std::filesystem::path& resources);

struct Settings
{
    std::shared_ptr<const Definitions> rules;
    std::function<std::int64_t()> clock;
    std::filesystem::path folder; // for accounts and updates; none keeps everything in memory
    unsigned passwordCost = 1 << 14;
};

// The game server in small: it plays the part of the real one for people who build the client and
// for tests. It keeps the players, knows the rules, believes nothing that a client claims, and
// answers the operations that the client needs to be played through.
class Server
{
public:
    explicit Server(Settings settings);

    // Says how an operation is answered. The first argument of the function tells who may ask:
    //     (Player&, const Request&, Response&)   whoever has entered a role
    //     (Account&, const Request&, Response&)  whoever has logged in
    //     (const Request&, Response&)            everybody
    template <class Request, class Response, class Function>
    void on(const api::Entry<Request, Response>& entry, Function function)
    {
        answer(entry.path, [this, function](const std::string& body, int error) {
            Request request;
            Response reply;
            error = attempt(error, [&] {
                require(request.ParseFromString(body), 1001);
                if constexpr (std::is_invocable_v<Function, Player&, const Request&, Response&>)
                    function(player(request.api()), request, reply);
                else if constexpr (std::is_invocable_v<Function, Account&, const Request&,
                                                       Response&>)
                    function(account(request.api()), request, reply);
                else
                    function(request, reply);
            });
            if (error) reply.Clear();
            reply.mutable_response()->set_result(error ? 0 : 1);
            if (error) reply.mutable_response()->set_error(error);
            return reply.SerializePartialAsString();
        });
    }

    // Answers one request, wherever it comes from.
    Answer handle(const std::string& path, const std::string& body);

    // What has to be done now and then, whoever plays. To be called every second.
    void keepHouse();

    // Whose session a request belongs to; refused when there is none.
    Account& account(const pb::ApiRequest& session);
    Player& player(const pb::ApiRequest& session);

    // Logs an account in: its earlier session ends.
    void open(Account& account, int snid);

    // Does long work for a request while others are served. Accounts and players that the request
    // has looked up before must be looked up again.
    template <class Work>
    auto meanwhile(Work work)
    {
        struct Gap
        {
            explicit Gap(std::mutex& lock) : held(lock) { held.unlock(); }
            ~Gap() { held.lock(); }
            std::mutex& held;
        } const gap(one_);
        return work();
    }

    std::int64_t now() const { return settings_.clock(); }
    // Where the archives lie that clients update themselves from; nowhere without a folder.
    std::filesystem::path updates() const
    {
        return settings_.folder.empty() ? "" : settings_.folder / "updates";
    }

    // True in so many of a hundred cases.
    bool lucky(double percent)
    {
        return std::uniform_real_distribution<>(0, 100)(random) < percent;
    }

    // For the marquee of every city, in the order they happened. A restart forgets them.
    std::vector<pb::BroadCastPB> announcements;

    const Definitions& rules;
    Trouble trouble;
    Passwords passwords;
    std::mt19937 random; // the same luck every time, until it is seeded

private:
    using Handler = std::function<std::string(const std::string& body, int error)>;

    void answer(std::string_view path, Handler handler);
    // Does the work of a request, unless it is refused beforehand. The result is the error code.
    int attempt(int error, const std::function<void()>& work);
    void save();

    Settings settings_;
    Database database_;
    std::map<std::string, Handler, std::less<>> handlers_;
    std::mutex one_;  // request at a time
    int seconds_ = 0; // that it has run

public:
    Table<Account> accounts;
    Table<Player> players;
};

} // namespace server
