#pragma once

#include <optional>
#include <string>

// What this device remembers of the player: the account, and the game server that was chosen last.
// Passwords lie in the protected store.
namespace AccountUserDefaults {

// The account that was used last. Only one that the server has agreed to is written here.
std::string username();
std::string password();
void setAccount(const std::string& name, const std::string& password);

inline constexpr const char* guestPrefix = "guest_";
bool isGuest(const std::string& account);

// The guest of this device. No player knows its password, so it stays, whoever logs in after it,
// until the guest has got an account of its own.
std::string guest();
std::string guestPassword(const std::string& name);
void forgetGuest(const std::string& name);

// What a guest is being renamed to. The server may have done so without its answer getting through.
struct Binding
{
    std::string name;
    std::string password;
};
void setBinding(const std::string& guest, const Binding& binding);
std::optional<Binding> bindingOf(const std::string& guest);
void forgetBinding();

inline constexpr int noServer = -1;
int serverid();
std::string servername();
void setServer(int id, const std::string& name);

} // namespace AccountUserDefaults
