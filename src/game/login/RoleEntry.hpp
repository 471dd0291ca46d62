#pragma once

#include "game/login/LoginScreen.hpp"

#include <functional>
#include <memory>
#include <string>

// The way from a chosen game server into the city: finds the account's role there, enters it and
// loads the city. Without a role the player makes one first.
class RoleEntry
{
public:
    // Only one entry at a time: a second press while one is under way changes nothing.
    void enter(LoginScreen& from, int server, const std::string& serverName, bool reportRole);

    // Shows the city once it is loaded.
    static void openCity(std::function<void()> then = {});

private:
    void login(LoginScreen& from, std::int64_t player);

    bool underWay_ = false;
    bool reportRole_ = false;
};
