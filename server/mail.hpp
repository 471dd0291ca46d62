#pragma once

#include "server/Account.pb.h"

#include <cstdint>

namespace server {

// Puts a mail into the player's box.
void sendMail(Player& player, pb::MailInfo mail, std::int64_t now);

} // namespace server
