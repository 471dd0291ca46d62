#pragma once

#include "QuestRecords.pb.h"
#include "rules/definitions/Definitions.hpp"
#include "server/Account.pb.h"
#include "server/Refusal.hpp"

#include <cstdlib>
#include <utility>

namespace server {

// What a player owns, and how it changes hands. Whatever can't be paid refuses the request.
class Belongings
{
public:
    Belongings(const Definitions& rules, Player& player) : rules_(rules), player_(player) {}

    void payCoin(int coins);
    void payCash(int cash);
    // In coins or in diamonds, whichever the request offers, and nothing but the price.
    template <class Request>
    void pay(const Request& request, int coins, int cash)
    {
        require(request.has_spend_coin() != request.has_spend_cash(), 1001);
        if (request.has_spend_coin()) {
            require(request.spend_coin() == coins, 1001);
            payCoin(coins);
        } else {
            require(request.spend_cash() == cash, 1001);
            payCash(cash);
        }
    }

    int count(int item) const;
    void take(int item, int num);
    void take(const std::vector<define::ItemCost>& items);

    bool hasRoomFor(int type, int id, int num) const;
    template <class Rewards>
    void requireRoomFor(const Rewards& rewards) const
    {
        for (const auto& reward : rewards)
            require(hasRoomFor(reward.type, reward.id, reward.num), 6603);
    }

    // What finds no room refuses the request, so it can be fetched later. Returns the line as it
    // goes to the client, with the sid of what was made.
    pb::DefineRewardItem give(int type, int id, int num);
    template <class Rewards, class Lines>
    void give(const Rewards& rewards, Lines* lines)
    {
        for (const auto& reward : rewards) *lines->Add() = give(reward.type, reward.id, reward.num);
    }
    // For what can't wait. The line tells how much found room.
    pb::DefineRewardItem giveWhatFits(int type, int id, int num);

    pb::RuneInfo& addRune(int id, int star);

    std::string newSid() { return std::to_string(1000 + number()); }
    pb::PlayerBagPB bag() const;

private:
    int number()
    {
        player_.set_last_sid(player_.last_sid() + 1);
        return player_.last_sid();
    }
    pb::PlayerEquipPB& addEquipment(int id);

    const Definitions& rules_;
    Player& player_;
};

} // namespace server
