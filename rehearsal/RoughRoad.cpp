/*
 * Carries requests to the server as a bad network would. For each one carry() draws a fate and a
 * delay, lets the server handle it if it arrives, and notes whether the device may now lack
 * something that the server has. quiet() tells when the last answer must have come.
 */
#include "rehearsal/RoughRoad.hpp"

#include "engine/Loop.hpp"
#include "rules/Api.hpp"
#include "rules/Errors.hpp"

#include <fmt/format.h>

using engine::LocalSender;
using engine::Native;

namespace {

struct Fate
{
    const char* text;
    bool arrives;
    int status = 200; // of the answer
    bool refused = false;
};
constexpr Fate good{"is answered", true};
constexpr Fate underRepair{"finds the server under repair", true, 200, true};
// Each is as likely as the others. The first still succeeds, only late.
constexpr Fate bad[]{
    {"is answered", true},
    {"gets lost", false, Native::noConnection},
    {"arrives, but its answer gets lost", true, Native::noConnection},
    {"meets an overloaded server", false, 503},
    {"is refused", true, 200, true},
};
constexpr int refusals[]{1001, 1013, 1014, 2002, 4103, 7115};
constexpr double longestDelay = 25; // by then everybody has lost patience

} // namespace

RoughRoad::RoughRoad(server::Server& server, std::mt19937& luck, Tell tell)
    : server_(server),
      luck_(luck),
      tell_(std::move(tell))
{}

double RoughRoad::draw(double below)
{
    return std::uniform_real_distribution<>(0, below)(luck_);
}

LocalSender::Reply RoughRoad::carry(const std::string& path, const std::string& request)
{
    const auto oneOf = [this](const auto& all) {
        // Cutting off the fraction gives the index: 3.7 out of five fates picks number 3, the
        // overloaded server.
        return all[static_cast<std::size_t>(draw(std::size(all)))];
    };
    const bool rough = draw(1) < roughness_;
    // Repair goes before every other fate, though a rough road can still delay its answer.
    const Fate fate = maintenance_ ? underRepair : rough ? oneOf(bad) : good;
    const int error = maintenance_ ? error::underMaintenance : fate.refused ? oneOf(refusals) : 0;

    LocalSender::Reply reply{fate.status, {}, rough ? draw(longestDelay) : 0};
    if (fate.arrives) {
        // Set for this one request and taken back right after, so that the next starts without it.
        server_.trouble.error = error;
        std::string body = server_.handle(path, request).body;
        server_.trouble.error = 0;
        if (fate.status == 200)
            reply.body = std::move(body);
        else
            lostAnswers_ = true;
    }
    // What came with a payment is not on the device before its records are, nor a rune that a
    // goddess has just brought.
    const bool records = path == api::PlayerInfo.path || path == api::PlayerBagInfo.path ||
                         path == api::RuneList.path;
    // Here even a request that never arrived counts, as the device goes without the records.
    if (records && (error || fate.status != 200)) lostAnswers_ = true;
    // An answer due at 125 isn't forgotten when a later request is answered by 112.
    lastArrival_ = std::max(lastArrival_, engine::loop().clock().now() + reply.delay);
    tell_(fmt::format("{} {}{}{}", path, fate.text, error ? fmt::format(" ({})", error) : "",
                      rough ? fmt::format(" after {:.1f} s", reply.delay) : ""));
    return reply;
}

bool RoughRoad::quiet() const
{
    constexpr double aFewFrames = 0.1;
    return engine::loop().clock().now() > lastArrival_ + aFewFrames;
}
