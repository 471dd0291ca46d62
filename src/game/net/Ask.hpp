#pragma once

// What every request wrapper is made of. Only their .cpp files include this: the table is heavy.

#include "game/App.hpp"
#include "rules/Api.hpp"

#include <string>
#include <utility>

// Whether the server did what it was asked for.
template <class Response>
bool agreed(const Response& reply)
{
    return reply.response().result() == 1;
}

// Takes a price off the player's money ("coin" or "cash") once the server has named the same one.
// If it has not, nothing is taken, and what was bought does not count.
bool charge(const std::string& payType, int price, int named);

// Sends a request that was filled by `fill`, and hands every answer to `take`.
template <class Request, class Response, class Fill, class Take>
void ask(const api::Entry<Request, Response>& entry, Fill&& fill, Take&& take)
{
    Request request = app.Proto->buildRequest(entry);
    fill(request);
    app.Proto->send(entry, request, {engine::forever, std::forward<Take>(take)});
}

// The same for a request that says nothing but who asks.
template <class Request, class Response, class Take>
void ask(const api::Entry<Request, Response>& entry, Take&& take)
{
    ask(
        entry, [](Request&) {}, std::forward<Take>(take));
}
