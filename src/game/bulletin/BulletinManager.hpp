#pragma once

#include "BroadCastRecords.pb.h"
#include "engine/Timers.hpp"
#include "game/common/PublicApi.hpp"

#include <optional>
#include <string>
#include <vector>

namespace pb {
class BroadCastResponse;
}

// One line for the marquee, ready to be shown.
struct BulletinMessage
{
    int id = 0;
    int type = 0; // 1 from the game, else about a player
    int priority = 0;
    int time = 0;    // of the server's reply; 0 for what happened here
    std::string str; // in mark-up
    float posY = 5;
};

// What everybody shall hear: news of the server and feats of players wait here until the marquee
// has shown them, the most urgent first.
class BulletinManager
{
public:
    ~BulletinManager() { poll_.cancel(); }

    // Asks the server now and then, until the scene is left.
    void starSendBulletin();
    void bulletinCloseScene();
    void setMessage(const pb::BroadCastResponse& reply);

    // A feat of this player. With `show` the marquee starts at once.
    void addMessage(int id, pb::ParametersPB parameters, bool show = true);
    void addMessageNoLoad(int id, pb::ParametersPB parameters)
    {
        addMessage(id, std::move(parameters), false);
    }
    // The same if the value is one that is worth telling, as often as the definition names it.
    void addIfReached(int id, int value, const pb::ParametersPB& parameters);

    void loadUIBox();
    std::optional<BulletinMessage> getFirstGongGao();

private:
    void ask();
    void queue(int id, int type, int priority, int time, const pb::ParametersPB& parameters);

    std::vector<BulletinMessage> bulletinList;
    engine::TimerHandle poll_;
};

namespace PublicApi {

void Send_Bulletin_List(Then<const pb::BroadCastResponse&> then);

} // namespace PublicApi
