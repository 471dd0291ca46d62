/*
 * Keeps the account and the chosen server in the loop's key-value stores, with the password apart
 * from the rest in `secrets`.
 */
#include "game/login/AccountUserDefaults.hpp"

#include "engine/Loop.hpp"

using engine::loop;

namespace AccountUserDefaults {

std::string username()
{
    return loop().settings.text("username");
}
std::string password()
{
    return loop().secrets.text("password");
}

void setAccount(const std::string& name, const std::string& password)
{
    loop().settings.set("username", name);
    loop().secrets.set("password", password);
}

int serverid()
{
    // noServer is handed along as the fallback, so callers compare with it and not with 0.
    return loop().settings.number("serverid", noServer);
}
std::string servername()
{
    return loop().settings.text("servername");
}

void setServer(int id, const std::string& name)
{
    loop().settings.set("serverid", id);
    loop().settings.set("servername", name);
}

} // namespace AccountUserDefaults
