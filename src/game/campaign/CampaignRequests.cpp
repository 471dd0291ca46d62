// What the client asks the server about the campaign, the hell dungeon and the endless challenge.

#include "game/net/Ask.hpp"
#include "game/player/PlayerInfo.hpp"

void PublicApi::sendCityList(int type, int chapter_id, Then<const pb::CityListResponse&> then)
{
    const auto fill = [=](pb::CityListRequest& request) {
        request.set_type(type);
        request.set_chapter_id(chapter_id);
    };
    ask(api::CityList, fill, then);
}

void PublicApi::sendUnlockCity(int city_id, int star_cost, Then<const pb::UnlockCityResponse&> then)
{
    const auto fill = [=](pb::UnlockCityRequest& request) {
        request.set_city_id(city_id);
        request.set_star_cost(star_cost);
    };
    ask(api::UnlockCity, fill, then);
}

void PublicApi::sendFloorList(int city_id, Then<const pb::FloorListResponse&> then,
                              bool flag_fast_go)
{
    const auto fill = [=](pb::FloorListRequest& request) {
        request.set_city_id(city_id);
        request.set_flag_fast_go(flag_fast_go);
    };
    ask(api::FloorList, fill, then);
}

void PublicApi::SendSweepRequest(const pb::SectionSweepRequest& request,
                                 Then<const pb::SectionSweepResponse&> then)
{
    const auto take = [then](const pb::SectionSweepResponse& reply) {
        if (!agreed(reply)) return;
        app.GameSession->getPlayerInfo().updatePlayerInfo(reply.player_info());
        then(reply);
    };
    app.Proto->send(api::SectionSweep, request, {engine::forever, take});
}

void PublicApi::sendEnergyLack()
{
    ask(api::EnergyLack, [](const pb::CommonResponse&) {});
}

void PublicApi::Send_HeavenEndless(Then<const pb::HeavenEndlessResponse&> then)
{
    ask(api::HeavenEndless, then);
}

void PublicApi::Send_HeavenEndlessBuyTimes(
    Then<const pb::HeavenEndlessBuyChallengeTimeResponse&> then)
{
    constexpr int price = 20;
    const auto fill = [](pb::HeavenEndlessBuyChallengeTimeRequest& request) {
        request.set_num(1);
        request.set_cash(price);
    };
    ask(api::HeavenEndlessBuyChallengeTime, fill, then);
}

void PublicApi::Send_HeavenEndlessRevive(int count, int cash,
                                         Then<const pb::HeavenEndlessReviveResponse&> then)
{
    const auto fill = [=](pb::HeavenEndlessReviveRequest& request) {
        request.set_count(count);
        request.set_cash(cash);
    };
    ask(api::HeavenEndlessRevive, fill, then);
}

void PublicApi::Send_HeavenEndlessReward(Then<const pb::HeavenEndlessRewardResponse&> then)
{
    ask(api::HeavenEndlessReward, then);
}
