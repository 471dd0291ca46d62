/*
 * Reads and writes the remembered account, the device's guest, a renaming under way and the chosen
 * server. Passwords go only to the protected store, while names and the server are in the plain
 * settings too or alone.
 */
#include "game/common/AccountUserDefaults.hpp"

#include "engine/Loop.hpp"

using engine::loop;

namespace AccountUserDefaults {

// The name stands beside its password as well, where one write stores both, and counts there. The
// settings know it in case the protected store is damaged.
std::string username()
{
    // Asks whether the entry exists, not whether it has text, so a name that was emptied there
    // still counts.
    if (loop().secrets.has("username")) return loop().secrets.text("username");
    return loop().settings.text("username");
}
std::string password()
{
    return loop().secrets.text("password");
}

void setAccount(const std::string& name, const std::string& password)
{
    engine::Settings::Values secrets{{"username", name}, {"password", password}};
    engine::Settings::Values settings{{"username", name}};
    // A guest is also kept under its own name: "guest_7" gets an entry "guest_7" with its
    // password, which stays when another account overwrites the first two.
    if (isGuest(name)) {
        secrets[name] = password;
        settings["guest"] = name;
    }
    loop().secrets.set(secrets); // first: a guest without his password is lost
    loop().settings.set(settings);
}

bool isGuest(const std::string& account)
{
    return account.starts_with(guestPrefix);
}

std::string guest()
{
    // The name in the settings counts only if its password is there. Otherwise the protected store
    // is searched for a key with the guest prefix, and failing that the name is returned without a
    // usable password.
    const std::string named = loop().settings.text("guest");
    if (!guestPassword(named).empty()) return named;
    const std::string kept = loop().secrets.keyWith(guestPrefix);
    return kept.empty() ? named : kept;
}
std::string guestPassword(const std::string& name)
{
    return isGuest(name) ? loop().secrets.text(name) : "";
}

void forgetGuest(const std::string& name)
{
    if (!isGuest(name)) return;
    // Clears the current account only if it is this guest; somebody else who is logged in stays.
    if (username() == name) setAccount("", "");
    loop().secrets.remove(name);
    if (loop().settings.text("guest") == name) loop().settings.remove("guest");
}

void setBinding(const std::string& guest, const Binding& binding)
{
    loop().secrets.set({{"binding guest", guest},
                        {"binding name", binding.name},
                        {"binding password", binding.password}});
}
std::optional<Binding> bindingOf(const std::string& guest)
{
    // There is room for one binding, so it is given only to the guest it was written for. A
    // forgotten one matches nobody, as an empty name lacks the prefix.
    if (!isGuest(guest) || loop().secrets.text("binding guest") != guest) return {};
    return Binding{loop().secrets.text("binding name"), loop().secrets.text("binding password")};
}
void forgetBinding()
{
    setBinding("", {});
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
