#pragma once

#include "game/login/LoginScreen.hpp"

#include <functional>

namespace pb {
class PlayerInfo;
}

// The way from a chosen game server into the city: finds the account's role there, enters it and
// loads the city. Without a role the player makes one first.
class RoleEntry
{
public:
    // Only one entry at a time: a second press while one is under way changes nothing.
    // With `report`, the usage statistics hear of the role.
    void enter(LoginScreen& from, int server, bool report);

    // A role has been let in.
    static void openCity(std::function<void()> arrived = {});

private:
    void login(LoginScreen& from, const pb::PlayerInfo& role, bool report);
    static void arrive(bool report);

    bool underWay_ = false;
};
