#pragma once

#include "rules/Errors.hpp"
#include "server/Account.pb.h"
#include "server/Refusal.hpp"
#include "server/activity.hpp"
#include "server/heroes.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <exception>
#include <vector>

namespace server {

// How others meet a player: the mercenaries of a line-up as they are dressed, then the main hero.
std::vector<pb::FightCardPB> companyOf(const Player& player, const pb::FormationPB& lineUp);

// The player asks for his records, as everybody does who comes to the city. Whoever has left a
// fight has paid for it. But if the session that began one has ended since, and nobody has told how
// it went, it never took place: the energy and the try come back. Of fights that use up a try, that
// holds for one of each day's, or whoever has a second device would never lose. The hunt for the
// world's boss costs neither and stays as it is.
void comeHome(const Definitions& rules, Player& player, std::int64_t now);

// A new day brings new tries. Those that were bought are used last, and outlast the day.
template <class Counters>
void renewTries(Counters& counters, int left)
{
    counters.set_bought(std::min(counters.bought(), left));
    counters.clear_fights();
}

// What all kinds of fights have in common: the server remembers who went along, and believes no
// report of another company, or of more time than has passed.

template <class Heroes>
void beginFight(Player& player, int section, const Heroes& heroes, int pet, std::int64_t now)
{
    Fight& fight = *player.mutable_fight();
    fight.Clear();
    fight.set_section_id(section);
    fight.set_started(static_cast<int>(now));
    fight.set_ticket(player.ticket());
    fight.set_pet(pet);
    for (const auto& hero : heroes) {
        heroOf(player, hero.card_type()); // nobody lends any
        require(!std::ranges::count(fight.heroes(), hero.card_type()), 1001);
        fight.add_heroes(hero.card_type());
    }
}

// The device's clock doesn't count, which may be wrong. A report may have waited on the device
// until the player came back; but after a week nobody remembers the fight.
template <class Heroes>
bool isSameFight(const Player& player, int section, const Heroes& heroes, int pet, int played,
                 std::int64_t now)
{
    constexpr int rounding = 2; // both clocks are told in whole seconds
    constexpr int longestWait = 7 * 24 * 60 * 60;
    const Fight& fight = player.fight();
    const auto same = [](const auto& hero, int type) { return hero.card_type() == type; };
    const std::int64_t passed = now - fight.started(); // below 0 if the clock was set back since
    return fight.section_id() == section && fight.pet() == pet &&
           std::ranges::equal(heroes, fight.heroes(), same) && played >= 0 &&
           (passed < 0 || played <= passed + rounding) && passed <= longestWait;
}

// Loading belongs to a fight, but not the night that its report may have waited on the device.
inline constexpr int loadingSeconds = 60;

// When the fight under way was over.
inline std::int64_t endOfFight(const Player& player, int played, std::int64_t now)
{
    return std::min<std::int64_t>(now, player.fight().started() + played + loadingSeconds);
}

// A report whose answer was lost comes again. It is told the same once more, and counts no second
// time. What can't be counted now never will be, so the refusal tells the device to keep it no
// longer: no other fight would begin there.
template <class Report, class Reply, class Function>
void answerOnce(Player& player, const Report& report, Reply& reply, Function&& end)
{
    if (!report.verify().empty() && player.told().verify() == report.verify()) {
        reply.ParsePartialFromString(player.told().reply());
        return;
    }
    constexpr int unknownFight = 4012;
    try {
        end();
    } catch (const Refusal& refusal) {
        refuse(refusal.error < error::firstAboutFights ? unknownFight : refusal.error);
    } catch (const std::exception& failure) { // a stage that is gone, say
        fmt::print(stderr, "{}\n", failure.what());
        refuse(unknownFight);
    }
    auto& fight = *player.mutable_fight();
    fight.set_silence(std::min(fight.silence(), report.play_second() + loadingSeconds));
    countFight(player);
    player.clear_fight();
    player.mutable_told()->set_verify(report.verify());
    player.mutable_told()->set_reply(reply.SerializePartialAsString());
}

} // namespace server
