#pragma once

#include "server/Account.pb.h"

#include <string>

namespace server {

class Server;

// Whether there is a game server of this number to play on.
bool isGameServer(int id);

// A new account of the game's own. Refused if the name is taken or the password won't do.
Account& addAccount(Server& server, const std::string& name, const std::string& password);

} // namespace server
