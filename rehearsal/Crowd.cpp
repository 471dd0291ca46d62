/*
 * Puts a game server under load and prints how long its answers took. crowd() gives each visitor a
 * turn once a second and runs frames of the loop in between, during which the answers come in. A
 * visitor goes through his steps one request at a time, and only an accepted answer takes him to
 * the next. All visitors write into the same Answers, which are sorted and summed up at the end.
 */
#include "rehearsal/Crowd.hpp"

#include "engine/Loop.hpp"
#include "mox/HttpSender.hpp"
#include "rules/Api.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <memory>
#include <thread>
#include <vector>

using namespace engine;

namespace {

using Watch = std::chrono::steady_clock;

// Refused answers have their time in seconds too, so refused is never greater than the number of
// times. A request still open at the end is in neither.
struct Answers
{
    std::vector<double> seconds;
    int refused = 0; // or lost
};

// A player on a device of his own. He registers, logs in, makes a role, and then looks around.
class Visitor
{
public:
    // The name holds the clock's seconds modulo a million, given ticks of a nanosecond, so that a
    // later run doesn't meet its own old accounts: second 1700000123 and number 7 make v123_7. The
    // answers must outlive the visitor.
    Visitor(const std::string& url, int number, Answers& answers)
        : url_(url),
          name_(fmt::format("v{}_{}",
                            std::chrono::system_clock::now().time_since_epoch().count() /
                                1'000'000'000 % 1'000'000,
                            number)),
          answers_(answers)
    {
        session_.set_s(1);
        session_.set_snid(1);
    }

    // What he does next, unless he still waits for an answer.
    void act()
    {
        // A turn that comes too early is dropped and not made up for, so a slow server is asked
        // less often.
        if (waits_) return;
        switch (step_) {
        case 0: return registerAccount();
        case 1: return logIn();
        case 2: return createRole();
        default: return lookAround();
        }
    }

private:
    void registerAccount()
    {
        pb::UserRegisterRequest request;
        request.set_sessionid(device);
        request.set_user_name(name_);
        request.set_password(password);
        ask(api::UserRegister, request, [](const auto&) {});
    }

    void logIn()
    {
        pb::NetworkLoginRequest request;
        request.set_sessionid(device);
        request.set_uin(name_);
        request.set_password(password);
        ask(api::SnsLogin, request, [this](const pb::NetworkLoginResponse& reply) {
            // ask() copies the session into every request, so from here on each one carries these
            // two.
            session_.set_ticket(reply.ticket());
            session_.set_access_token(reply.access_token());
        });
    }

    void createRole()
    {
        pb::PlayerRegisterRequest request;
        request.set_server_id(1);
        request.set_nickname(name_);
        request.set_card_type(4);
        ask(api::RegisterRole, request, [this](const pb::PlayerLoginResponse& reply) {
            session_.set_player_id(static_cast<int>(reply.playerinfo().player_id()));
        });
    }

    void lookAround()
    {
        const auto ignore = [](const auto&) {};
        // The first step to come here is 3, so he begins with the arena list, goes on with the
        // broadcast at 4 and reaches the player info at 5.
        switch (step_ % 5) {
        case 0: return ask(api::PlayerInfo, {}, ignore);
        case 1: return ask(api::PlayerBagInfo, {}, ignore);
        case 2: return ask(api::ShowMail, {}, ignore);
        case 3: return ask(api::ArenaPlayerList, {}, ignore);
        default: return ask(api::BroadCast, {}, ignore);
        }
    }

    // Request is deduced from the entry, which lets lookAround() pass empty braces for an empty
    // request.
    template <class Request, class Response, class Take>
    void ask(const api::Entry<Request, Response>& entry, Request request, Take take)
    {
        *request.mutable_api() = session_;
        // Set before sending, so that the answer, however soon it comes, is what clears it.
        waits_ = true;
        const auto asked = Watch::now();
        const auto repeat =
            entry.repeat == api::Repeat::no ? Native::Repeat::harmful : Native::Repeat::harmless;
        sender_.SendProtoBuf(url_ + std::string(entry.path), request.SerializeAsString(), repeat,
                             {forever, [=, this](int status, const std::string& body) {
                                  Response reply;
                                  waits_ = false;
                                  answers_.seconds.push_back(
                                      std::chrono::duration<double>(Watch::now() - asked).count());
                                  // Returning here leaves step_ as it is, and the same request is
                                  // made again on his next turn.
                                  if (status != 200 || !reply.ParseFromString(body) ||
                                      !reply.response().result()) {
                                      ++answers_.refused;
                                      return;
                                  }
                                  // What the reply brings is stored before the step moves on,
                                  // because the next request relies on it.
                                  take(reply);
                                  ++step_;
                              }});
    }

    static constexpr const char* device = "REHEARSAL0123";
    static constexpr const char* password = "pillows";

    const std::string url_, name_;
    Answers& answers_;
    HttpSender sender_;
    pb::ApiRequest session_;
    bool waits_ = false;
    int step_ = 0;
};

} // namespace

void crowd(const std::string& url, int players, int seconds)
{
    // Declared before the visitors, as are the answers, so that both are still there when the
    // visitors go.
    Loop loop(std::make_unique<SystemClock>());
    Answers answers;
    std::vector<std::unique_ptr<Visitor>> visitors;
    for (int number = 0; number < players; ++number)
        visitors.push_back(std::make_unique<Visitor>(url, number, answers));

    // Everybody has his own moment in each second.
    const auto start = Watch::now();
    for (int turn = 0; turn < players * seconds; ++turn) {
        // Counted from the start and not from the turn before, so delays don't add up. With 50
        // players, turn 75 is due after 1.5 seconds and belongs to visitor 25.
        const auto moment = start + std::chrono::duration<double>(1.0 * turn / players);
        while (Watch::now() < moment) {
            loop.frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        visitors[static_cast<std::size_t>(turn % players)]->act();
    }
    // At least one second. Whatever comes later is not counted.
    for (int i = 0; i < 1000; ++i) { // for the last answers
        loop.frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }

    auto& all = answers.seconds;
    std::ranges::sort(all);
    // Takes a share of the sorted times as an index: of 200 answers, 0.95 gives index 189 and 1
    // the slowest, 199. Without answers it says 0, as size() - 1 would wrap around.
    const auto within = [&all](double share) {
        return all.empty() ? 0 : all[static_cast<std::size_t>(share * (all.size() - 1))] * 1000;
    };
    fmt::print("{} answers, {} refused or lost; half within {:.0f} ms, 95 % within {:.0f} ms, "
               "all within {:.0f} ms\n",
               all.size(), answers.refused, within(0.5), within(0.95), within(1));
}
