#pragma once

#include "server/Account.pb.h"

namespace server {

// One of the nine. She exists for the player before she has come, too.
pb::GoddessInfo& goddessOf(Player& player, int type);

} // namespace server
