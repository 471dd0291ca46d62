// What the client asks the server about the draws.

#include "game/net/Ask.hpp"
#include "game/player/Lottery.hpp"

void PublicApi::Send_Quest_Lottery(Then<> then)
{
    ask(api::LotListQuest, [then](const pb::LotteryListResponse& reply) {
        if (agreed(reply)) app.GameSession->getLottery().setList(reply);
        then();
    });
}
