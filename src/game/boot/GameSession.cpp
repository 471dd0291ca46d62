/*
 * Writes the log-in values the session holds into a request's header, leaving out ticket and token
 * while they are unset, and resets them at log-out.
 */
#include "game/boot/GameSession.hpp"

#include "ApiRecords.pb.h"

GameSession::GameSession() = default;
GameSession::~GameSession() = default;

void GameSession::buildApiRequest(pb::ApiRequest& header) const
{
    header.set_v("0.00.01");
    header.set_s(_s);
    header.set_snid(_snid);
    if (_ticket) header.set_ticket(*_ticket);
    if (_access_token) header.set_access_token(*_access_token);
}

void GameSession::clear()
{
    _ticket.reset();
    _access_token.reset();
    _server_id.reset();
    _snid = 1;
    _s = 1;
}
