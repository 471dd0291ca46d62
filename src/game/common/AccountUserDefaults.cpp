#include "game/common/AccountUserDefaults.hpp"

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
    if (!isGuest(name)) return;
    loop().settings.set("guest", name);
    loop().secrets.set(name, password);
}

bool isGuest(const std::string& account)
{
    return account.starts_with(guestPrefix);
}

std::string guest()
{
    return loop().settings.text("guest");
}
std::string guestPassword(const std::string& name)
{
    return isGuest(name) ? loop().secrets.text(name) : "";
}

void forgetGuest(const std::string& name)
{
    if (!isGuest(name)) return;
    loop().secrets.remove(name);
    if (guest() == name) loop().settings.remove("guest");
    if (username() == name) setAccount("", "");
}

int serverid()
{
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
