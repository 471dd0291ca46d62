#pragma once

#include "server/Account.pb.h"

#include <string>

namespace server {

class Server;

// A new role of an account on one of the game servers, with all that beginners get.
Player& addRole(Server& server, const Account& account, int server_id, const std::string& nickname,
                int card_type);

} // namespace server
