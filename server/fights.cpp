#include "server/fights.hpp"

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
    for (const auto& place : lineUp.formation())
        for (const auto& hero : player.info().slavelist())
            if (std::to_string(hero.cardinfo().card_type()) == place.id())
                company.push_back(fighter(hero.cardinfo()));
    company.push_back(fighter(player.info().maincard().cardinfo()));
    return company;
}

} // namespace server
