#pragma once

#include "server/Account.pb.h"

#include <string>

namespace server {

class Server;

// A new account of the game's own. Refused if the name is taken or the password won't do.
Account& addAccount(Server& server, const std::string& name, const std::string& password);

} // namespace server
