#pragma once

// What every request wrapper is made of. Only their .cpp files include this: the table is heavy.

#include "game/App.hpp"
#include "rules/Api.hpp"

#include <string>
#include <utility>

// Takes a price off the player's money ("coin" or "cash") once the server has named the same one.
// If it has not, nothing is taken, and what was bought does not count.
bool charge(const std::string& payType, int price, int named);

// Tells whoever waits for an answer, in the form they wait for.
template <class Response>
void tell(const engine::Then<bool>& then, const Response& reply)
{
    then(agreed(reply));
}
template <class Response>
void tell(const engine::Then<const Response&>& then, const Response& reply)
{
    then(reply);
}

// A request that says nothing but who asks, or an answer that changes no records.
inline constexpr auto nothing = [](const auto&) {};

// Sends a request that was filled by `fill`, and hands every answer to `take`.
template <class Request, class Response, class Fill, class Take>
void ask(const api::Entry<Request, Response>& entry, Fill&& fill, Take&& take)
{
    Request request = app.Proto->buildRequest(entry);
    fill(request);
    app.Proto->send(entry, request, {engine::forever, std::forward<Take>(take)});
}

// What nearly every wrapper does. If the server agrees, `change` writes to the player's records
// what that changes. Then whoever waits is told, also of a refusal.
template <class Request, class Response, class Change, class Answer>
void send(const api::Entry<Request, Response>& entry, const Request& request, Change change,
          const engine::Then<Answer>& then)
{
    const auto take = [change = std::move(change), then](const Response& reply) {
        if (agreed(reply)) change(reply);
        tell(then, reply);
    };
    app.Proto->send(entry, request, {engine::forever, take});
}
template <class Request, class Response, class Fill, class Change, class Answer>
void ask(const api::Entry<Request, Response>& entry, Fill&& fill, Change change,
         const engine::Then<Answer>& then)
{
    Request request = app.Proto->buildRequest(entry);
    fill(request);
    send(entry, request, std::move(change), then);
}

// Asks for records as a whole. What is done meanwhile, such as a purchase, may be in them already
// or not yet, and its price would be taken twice or never: then they are asked for once more.
template <class Request, class Response, class Fill, class Take>
void askForAll(const api::Entry<Request, Response>& entry, Fill fill, Take take,
               const engine::Then<bool>& then)
{
    app.Proto->onceQuiet([&entry, fill, take, then] {
        const int changes = app.Proto->changes();
        ask(entry, fill, [&entry, fill, take, then, changes](const Response& reply) {
            if (agreed(reply) && app.Proto->changes() != changes)
                return askForAll(entry, fill, take, then);
            if (agreed(reply)) take(reply);
            tell(then, reply);
        });
    });
}
