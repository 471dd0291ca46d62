#pragma once

#include "engine/Then.hpp"

// What every screen may ask the server for. Each room declares its own requests in this namespace,
// in its *Requests.hpp.
//
// A request's `Then` is called once, with every answer and with a refusal too. By then the
// player's records hold all that it changes: money, goods, heroes, pets. A screen only redraws, and
// shows what was won (see rewardLines). It is told whether the server agreed, or gets the reply and
// asks `agreed(reply)` where there is more in it. Why not, the player has already been told.
namespace PublicApi {

template <class... Arguments>
using Then = engine::Then<Arguments...>;

} // namespace PublicApi

// Whether the server did what it was asked for.
template <class Response>
bool agreed(const Response& reply)
{
    return reply.response().result() == 1;
}
