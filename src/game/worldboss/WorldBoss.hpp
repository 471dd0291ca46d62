#pragma once

#include "WorldBoss.pb.h"
#include "game/pieces/Countdown.hpp"
#include "game/scenes/Screen.hpp"

// The door to the hunt for the world's boss: when he comes or how long he stays, what the bravest
// get for him, and who comes after him.
class WorldBoss : public Screen
{
public:
    WorldBoss();

    // Keeps the list and shows it.
    void getWorldBoss_Rank(const pb::WorldBossListResponse& reply);
    void exit() override;

private:
    // The boss who is there or comes next; none if the server names none.
    const pb::WorldBossPB* current() const;
    bool isWorldBossOn() const;
    void uichange();
    void showBoss(int slot);
    void setWorldBossPrice(Widget& slot, int boss, bool locked);
    void getOnlineWorldBossInfo(Then<bool> answered);
    void startFight();

    pb::WorldBossListResponse bosses_;
    Countdown countdown_;
};

void openWorldBoss(Screen& opener);
