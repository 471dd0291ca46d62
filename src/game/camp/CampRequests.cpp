// What the client asks the server about the camps' battle. The fights are CampStage's.

#include "game/camp/CampRequests.hpp"

#include "game/net/Ask.hpp"
#include "game/player/PlayerInfo.hpp"

static constexpr int rankedPlayers = 10;

void PublicApi::askForCamp(Then<const pb::HeavenGateIsHaveCampResponse&> then)
{
    // No field of the request is set, and nothing is done with the answer before `then` gets it.
    ask(api::HeavenGateIsHaveCamp, nothing, nothing, then);
}

void PublicApi::signUpForCamp(int camp_type, Then<bool> then)
{
    const auto fill = [camp_type](pb::HeavenGateSignUpRequest& request) {
        request.set_camp_type(camp_type);
    };
    ask(api::HeavenGateSignUp, fill, nothing, then);
}

void PublicApi::prepareCampFight(Then<const pb::HeavenGateFightPrepareResponse&> then)
{
    ask(api::HeavenGateFightPrepare, nothing, nothing, then);
}

void PublicApi::getCampRanking(Then<const pb::HeavenGatePersonalRankingListResponse&> then)
{
    const auto fill = [](pb::HeavenGatePersonalRankingListRequest& request) {
        // Ranks count from 1 here, so rankedPlayers is both the last rank and the number of
        // players asked for: 1 to 10.
        request.set_from_ranking(1);
        request.set_to_ranking(rankedPlayers);
    };
    ask(api::HeavenGatePersonalRankingList, fill, nothing, then);
}

// The answers name no price: what was sent has been paid.
static void buy(const auto& entry, int cash, const engine::Then<bool>& then)
{
    // Generic, since the two purchases have requests of different types that share set_cash.
    const auto fill = [cash](auto& request) { request.set_cash(cash); };
    // The answer isn't read: the sum that was sent comes off the player's cash. It is copied into
    // the lambda, which can then outlive this call.
    const auto pay = [cash](const auto&) { app.GameSession->getPlayerInfo().delPlayerCash(cash); };
    ask(entry, fill, pay, then);
}

void PublicApi::buyCampAuto(int cash, Then<bool> then)
{
    buy(api::HeavenGateAuto, cash, then);
}

void PublicApi::speedUpCamp(int cash, Then<bool> then)
{
    buy(api::HeavenGateSpeedUp, cash, then);
}
