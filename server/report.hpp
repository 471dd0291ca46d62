#pragma once

#include "server/Account.pb.h"
#include "server/Refusal.hpp"

#include <cstdint>

namespace server {

// A device whose answer was lost tells the end of a fight again. The fight counts once, and the
// second time the same is answered.
template <class Request, class Response, class Take>
void takeOnce(Player& player, const Request& report, Response& reply, Take take)
{
    const auto& last = player.last_report();
    if (!last.verify().empty() && last.verify() == report.verify()) {
        reply.ParseFromString(last.reply());
        return;
    }
    take();
    player.mutable_last_report()->set_verify(report.verify());
    player.mutable_last_report()->set_reply(reply.SerializeAsString());
}

// Nobody has fought for longer than since the fight began. Two seconds are lost in rounding.
inline void requireTrueTime(int playSecond, std::int64_t started, std::int64_t now)
{
    require(playSecond >= 0 && playSecond <= now - started + 2, 4013);
}

} // namespace server
