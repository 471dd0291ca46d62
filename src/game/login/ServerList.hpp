#pragma once

#include "game/login/LoginScreen.hpp"
#include "game/login/RoleEntry.hpp"

#include <string>
#include <vector>

namespace pb {
class DefineServerItem;
class ServerListResponse;
} // namespace pb

// All game servers to choose from, with the one played last and the emptiest in front.
class ServerList : public LoginScreen
{
public:
    ServerList();

private:
    void onEnter() override;
    void show(const pb::ServerListResponse& reply);
    void offer(Label& label, const pb::DefineServerItem& server);
    void choose(Label& label, int server);
    void start();

    std::vector<Label*> labels_;
    int chosen_ = 0;
    std::string chosenName_;
    RoleEntry entry_;
};
