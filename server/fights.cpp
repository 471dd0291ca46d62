/*
 * Builds the company that represents a player and settles a fight that was left without a report.
 * comeHome decides whether the fight is called off or merely marked as left; callOff then returns
 * what that kind of fight had cost. Both work on the single fight stored with the player, and on
 * called_off, which remembers the start of the last called-off fight that used up a try.
 */
#include "server/fights.hpp"

#include "rules/Arena.hpp"
#include "rules/Camp.hpp"
#include "rules/Moon.hpp"
#include "rules/Tower.hpp"
#include "rules/WorldBoss.hpp"
#include "server/Time.hpp"
#include "server/moon.hpp"

#include <algorithm>
#include <string>

namespace server {

static pb::FightCardPB fighter(const pb::CardPB& hero)
{
    pb::FightCardPB card;
    card.set_card_type(hero.card_type());
    card.set_star(hero.star());
    card.set_level(hero.level());
    card.set_exp(hero.exp());
    card.set_id(hero.id());
    *card.mutable_card_equip() = hero.card_equip();
    return card;
}

std::vector<pb::FightCardPB> companyOf(const Player& player, const pb::FormationPB& lineUp)
{
    std::vector<pb::FightCardPB> company;
    // The order of the line-up is kept. Places are compared as text, and one that matches no
    // mercenary is skipped.
    for (const auto& place : lineUp.formation())
        for (const auto& hero : player.info().slavelist())
            if (std::to_string(hero.cardinfo().card_type()) == place.id())
                company.push_back(fighter(hero.cardinfo()));
    company.push_back(fighter(player.info().maincard().cardinfo()));
    return company;
}

static bool usesUpATry(const Definitions& rules, int section)
{
    const auto* const stage = rules.sections.find(section);
    return section == arena::section || section == moon::section || section == tower::section ||
           (stage && stage->type == pb::DefineChapterItem::HELL);
}

static void callOff(const Definitions& rules, Player& player, std::int64_t now)
{
    const Fight& fight = player.fight();
    const auto giveBack = [&](auto& counters) {
        // The counter belongs to today, so a try used yesterday isn't taken off it.
        if (fight.started() >= startOfDay(now))
            counters.set_fights(std::max(0, counters.fights() - 1));
    };
    switch (fight.section_id()) {
    case arena::section:
        giveBack(*player.mutable_arena());
        player.mutable_arena()->clear_opponent();
        break;
    case camp::section: player.mutable_camp()->mutable_today()->set_fighting(false); break;
    case moon::section:
        giveBack(*player.mutable_moon());
        callOffNight(player, now);
        break;
    case tower::section:
        giveBack(*player.mutable_tower());
        player.mutable_tower()->clear_foe();
        break;
    default:
        const auto* const stage = rules.sections.find(fight.section_id());
        if (!stage) break; // it is gone since the last update
        // The full price returns, unlike after a defeat, which keeps one point.
        player.mutable_info()->set_energy(player.info().energy() + stage->energyRequire);
        if (stage->type == pb::DefineChapterItem::HELL) giveBack(*player.mutable_hell());
    }
    // This comes last because fight refers into the player and is read until here.
    player.clear_fight();
}

void comeHome(const Definitions& rules, Player& player, std::int64_t now)
{
    if (!player.has_fight() || player.fight().section_id() == worldboss::section) return;
    if (player.fight().left()) return;
    const bool counts = usesUpATry(rules, player.fight().section_id());
    const std::int64_t began = player.fight().started();
    // If a fight begun this morning was called off, a second one begun today stays lost.
    const bool again = counts && startOfDay(player.called_off()) == startOfDay(began);
    if (again || player.fight().ticket() == player.ticket()) {
        // The fight stays stored, so its report can still be matched.
        player.mutable_fight()->set_left(true);
        return;
    }
    if (counts) player.set_called_off(began);
    callOff(rules, player, now);
}

} // namespace server
