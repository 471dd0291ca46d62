#pragma once

#include <string>

// What this device remembers of the player: the account, and the game server that was chosen last.
// The password lies in the protected store.
namespace AccountUserDefaults {

std::string username();
std::string password();
void setAccount(const std::string& name, const std::string& password);

inline constexpr int noServer = -1;
int serverid();
std::string servername();
void setServer(int id, const std::string& name);

} // namespace AccountUserDefaults
