/*
 * Lets tests talk to a server in the same process as a client would, without a network. Every call
 * goes through ask, which puts the session into the request, has the server handle the bytes and
 * keeps the reply's error. Logging in stores the ticket and token in the session, and entering or
 * creating a role stores the player, so later requests carry them. Log in before what needs an
 * account.
 */
#pragma once

#include "rehearsal/SamplePlayer.hpp"
#include "rules/Api.hpp"
#include "server/Server.hpp"

#include <gtest/gtest.h>

#include <string>

inline constexpr auto sessionId = "SERVERTEST123";

// What every client does with its session, without the rest of the client.
class Device
{
public:
    explicit Device(server::Server& server) : server_(server)
    {
        session.set_s(1);
        session.set_snid(1);
    }

    // The request is a copy, and its api part is overwritten by the session. Partial serializing
    // and parsing let messages pass that lack required fields. The expectations don't stop the
    // test, so a reply comes back even when one fails.
    template <class Request, class Response>
    Response ask(const api::Entry<Request, Response>& entry, Request request = {})
    {
        *request.mutable_api() = session;
        const auto answer =
            server_.handle(std::string(entry.path), request.SerializePartialAsString());
        EXPECT_EQ(answer.status, 200);
        Response reply;
        EXPECT_TRUE(reply.ParsePartialFromString(answer.body));
        // Holds the last call's error only: the next ask overwrites it, with 0 on success.
        error = reply.response().error();
        EXPECT_EQ(reply.response().result(), error ? 0 : 1);
        return reply;
    }

    int registerAccount(const std::string& name, const std::string& password)
    {
        pb::UserRegisterRequest request;
        request.set_sessionid(sessionId);
        request.set_user_name(name);
        request.set_password(password);
        ask(api::UserRegister, request);
        return error;
    }

    pb::NetworkLoginResponse logIn(const std::string& name, const std::string& password)
    {
        pb::NetworkLoginRequest request;
        request.set_sessionid(sessionId);
        request.set_uin(name);
        request.set_password(password);
        const auto reply = ask(api::SnsLogin, request);
        // A reply without them leaves the earlier ticket and token in place.
        if (reply.has_ticket()) session.set_ticket(reply.ticket());
        if (reply.has_access_token()) session.set_access_token(reply.access_token());
        return reply;
    }

    // Enters the sample player.
    void enter(const server::Player& player, const std::string& name = SamplePlayer::account)
    {
        logIn(name, SamplePlayer::password);
        pb::PlayerLoginRequest request;
        request.set_server_id(player.server_id());
        request.set_player_id(player.info().player_id());
        ask(api::LoginRole, request);
        // The player is set whatever the server answered; error then tells how LoginRole went, no
        // longer how the log-in did.
        session.set_player_id(static_cast<int>(player.info().player_id()));
    }

    pb::PlayerLoginResponse createRole(const std::string& nickname, int server_id = 1)
    {
        pb::PlayerRegisterRequest request;
        request.set_server_id(server_id);
        request.set_nickname(nickname);
        request.set_card_type(4);
        const auto reply = ask(api::RegisterRole, request);
        // A refused role leaves the session with its former player.
        if (!error) session.set_player_id(static_cast<int>(reply.playerinfo().player_id()));
        return reply;
    }

    pb::ApiRequest session;
    int error = 0;

private:
    server::Server& server_;
};
