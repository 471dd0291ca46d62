// What the client asks the server about the campaign, the hell dungeon and the endless challenge.

#include "game/campaign/CampaignRequests.hpp"

#include "game/account/Loot.hpp"
#include "game/account/Rewards.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/common/PublicApi.hpp"
#include "game/net/Ask.hpp"
#include "game/player/Belongings.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "rules/Goods.hpp"
#include "rules/Moon.hpp"

void PublicApi::sendCityList(int type, int chapter_id, Then<const pb::CityListResponse&> then)
{
    const auto fill = [=](pb::CityListRequest& request) {
        request.set_type(type);
        request.set_chapter_id(chapter_id);
    };
    // The reply goes to takeHellChapter whatever type was asked for; nothing is sorted out here.
    const auto change = [](const pb::CityListResponse& reply) {
        app.PveManager->takeHellChapter(reply);
    };
    ask(api::CityList, fill, change, then);
}

void PublicApi::sendUnlockCity(int city_id, int star_cost, Then<bool> then)
{
    const auto fill = [=](pb::UnlockCityRequest& request) {
        request.set_city_id(city_id);
        request.set_star_cost(star_cost);
    };
    // The stars that it cost are gone from all of hell.
    const auto change = [](const pb::UnlockCityResponse&) { app.PveManager->refreshHell(); };
    ask(api::UnlockCity, fill, change, then);
}

void PublicApi::sendFloorList(int city_id, Then<const pb::FloorListResponse&> then,
                              bool flag_fast_go)
{
    const auto fill = [=](pb::FloorListRequest& request) {
        request.set_city_id(city_id);
        request.set_flag_fast_go(flag_fast_go);
    };
    // Only stages that the client knows already are brought up to date. A road whose id is not
    // found is passed over, not added.
    const auto change = [](const pb::FloorListResponse& reply) {
        for (const pb::FloorItemPB& floor : reply.floors())
            for (const pb::SectionItemPB& road : floor.sections())
                if (auto* const known =
                        app.PlayerStageManager->getSectionByID(road.define_section().section_id()))
                    known->update(road);
    };
    ask(api::FloorList, fill, change, then);
}

// --- Sweeps

// Everybody is well rested.
static void joinSweep(pb::SectionSweepRequest& request, FightCard card)
{
    // Overwrites the health that the card came with: full health for its id and level becomes both
    // total and current, so wounds from earlier fights do not count in a sweep. The card is a
    // copy, and the line-up of the caller stays as it is.
    card.total_hp = static_cast<int>(
        app.GameData->getRoleTotalHp(define::Card::id(card.star, card.card_type), card.level));
    card.current_hp = card.total_hp;
    // A card for which the tables give no health joins as dead.
    card.is_dead = card.total_hp <= 0;
    card.copyTo(*request.add_join_cards());
}

// Builds the request from the line-up that would go into a real fight. Hell has a formation of its
// own, while all other stages share the cards of makeFightCards.
static void fillSweep(pb::SectionSweepRequest& request, int section, int num, bool inHell)
{
    request.set_section_id(section);
    request.set_num(num);
    if (inHell) {
        const LineUp lineUp = app.GameSession->getFormationData().getHellFormation();
        for (const FightCard& card : app.player().makeHellFightCards(lineUp).all())
            joinSweep(request, card);
    } else {
        for (const auto& [type, card] : app.player().makeFightCards()) joinSweep(request, card);
    }
    const PlayerPetInfo* const pet = app.PveManager->getSweepPet(section);
    // The pet is optional. A mood equal to petMinMood is still enough; below that, or without a
    // pet, join_pet is never touched and so stays absent from the request.
    if (!pet || pet->mood < Consts::petMinMood) return;
    request.mutable_join_pet()->set_pet_id(pet->pet_id);
    request.mutable_join_pet()->set_star(pet->star);
    request.mutable_join_pet()->set_pid(pet->pid);
}

// Books what a sweep brought. Loot is taken from each battle, but heroes and pet are set from the
// last one alone: a sweep of 10 battles adds ten rewards and moves each hero forward once, to
// where the last battle left him.
static void takeSweep(const pb::SectionSweepResponse& reply)
{
    app.player().updatePlayerInfo(reply.player_info());
    for (const pb::SectionSweepItem& battle : reply.sweep_list()) takeLoot(battle.reward_list());
    // Without battles there is no last one to read. The player's info is updated by then all the
    // same.
    if (reply.sweep_list().empty()) return;
    const pb::SectionSweepItem& last = *reply.sweep_list().rbegin();
    for (const pb::FightCardPB& card : last.join_cards()) app.player().takeProgress(card);
    // Protobuf gives an id of 0 for a pet that was not sent. Without this test, a sweep without a
    // pet would write empty values for pet 0.
    if (const pb::PetPB& pet = last.join_pet(); pet.pet_id())
        app.player().setPetInfo(pet.pet_id(), pet.level(), pet.exp(), pet.mood());
}

void PublicApi::SendSweepRequest(int section, int num, Then<const pb::SectionSweepResponse&> then)
{
    const PlayerSectionInfo* const stage = app.PveManager->loadUniqueSection(section);
    // A stage that cannot be loaded counts as one outside hell. The answer is found once and
    // captured, so that line-up and payment follow the same rule.
    const bool inHell = stage && stage->type == Consts::ChapterType::HELL;
    const auto fill = [=](pb::SectionSweepRequest& request) {
        fillSweep(request, section, num, inHell);
    };
    // Hell and the rest are paid for differently. In hell the number of challenges comes from the
    // reply and is taken over as it stands; elsewhere the client itself takes off one ticket for
    // each battle asked for, so a num of 10 costs 10 tickets.
    const auto change = [=](const pb::SectionSweepResponse& reply) {
        takeSweep(reply);
        if (inHell)
            app.PveManager->updateChallengeTimes(reply.hell_challenge_times());
        else
            spendItem(item::sweepTicket, num);
    };
    ask(api::SectionSweep, fill, change, then);
}

// --- The endless challenge

void PublicApi::Send_HeavenEndless(Then<const pb::HeavenEndlessResponse&> then)
{
    ask(api::HeavenEndless, nothing, nothing, then);
}

// Buys one challenge at a time. The price sent and the price deducted are the same constant and
// have to stay so, or the player's cash here would drift from what was agreed with the server.
void PublicApi::Send_HeavenEndlessBuyTimes(
    Then<const pb::HeavenEndlessBuyChallengeTimeResponse&> then)
{
    const auto fill = [](pb::HeavenEndlessBuyChallengeTimeRequest& request) {
        request.set_num(1);
        request.set_cash(moon::nightCash);
    };
    const auto change = [](const pb::HeavenEndlessBuyChallengeTimeResponse&) {
        app.player().delPlayerCash(moon::nightCash);
    };
    ask(api::HeavenEndlessBuyChallengeTime, fill, change, then);
}

void PublicApi::Send_HeavenEndlessRevive(int count, int cash, Then<bool> then)
{
    const auto fill = [=](pb::HeavenEndlessReviveRequest& request) {
        request.set_count(count);
        request.set_cash(cash);
    };
    // The server may answer in good order that nobody was revived.
    const auto take = [cash, then](const pb::HeavenEndlessReviveResponse& reply) {
        // Cash may go only if both hold, which is why this request brings its own take and no
        // change. A refusal and a reply with another result both leave the cash alone and answer
        // false.
        const bool revived = agreed(reply) && reply.result() == 1;
        if (revived) app.player().delPlayerCash(cash);
        then(revived);
    };
    ask(api::HeavenEndlessRevive, fill, take);
}

void PublicApi::Send_HeavenEndlessReward(Then<const pb::HeavenEndlessRewardResponse&> then)
{
    // The rewards are credited here. A caller that gets the same reply should only show them, or
    // they would count twice.
    const auto change = [](const pb::HeavenEndlessRewardResponse& reply) {
        takeRewards(reply.reward_list());
    };
    ask(api::HeavenEndlessReward, nothing, change, then);
}
