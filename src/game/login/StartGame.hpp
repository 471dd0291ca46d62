#pragma once

#include "game/login/LoginScreen.hpp"
#include "game/login/RoleEntry.hpp"

namespace pb {
class NetworkLoginResponse;
}

// The last stop before the game: shows the game server that was played last, and the way in.
class StartGame : public LoginScreen
{
public:
    StartGame();

    // Remembers the account that the server has let in, and comes here. An account that it does not
    // know has to be made first.
    static void enter(const pb::NetworkLoginResponse& reply, const std::string& name,
                      const std::string& password);
    // The same without leaving the scene.
    static bool accept(const pb::NetworkLoginResponse& reply, const std::string& name,
                       const std::string& password);

    void updateUI();

private:
    void start();

    RoleEntry entry_;
};
