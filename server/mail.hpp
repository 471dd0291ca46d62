#pragma once

#include "server/Account.pb.h"

#include <cstdint>

struct Definitions;

namespace server {

pb::MailInfo letter(const char* title, const char* content);
// Puts something into a letter: one of pb::DefineRewardItem's types.
void enclose(pb::MailInfo& mail, int type, int id, int num);

// Puts a mail into the player's box.
void sendMail(Player& player, pb::MailInfo mail, std::int64_t now);

// For what the player has won, drawn or paid for: what finds no room in the bag waits in a letter.
// The line tells how much found room.
pb::DefineRewardItem giveOrSend(const Definitions& rules, Player& player, int type, int id,
                                int num);

// What somebody finds there who has just come to town.
void sendWelcome(Player& player, std::int64_t now);

} // namespace server
