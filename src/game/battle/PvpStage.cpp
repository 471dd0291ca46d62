#include "game/battle/PvpStage.hpp"

#include "game/battle/BattleScene.hpp"
#include "game/role/MonsterSprite.hpp"

#include <utility>

void PvpStage::setOpponents(std::vector<Opponent> opponents)
{
    define::Waves waves;
    for (const Opponent& opponent : opponents) {
        Wave wave;
        wave.type = opponent.type;
        wave.monster_id = opponent.card.getID();
        wave.location = opponent.where;
        waves.push_back(wave);
    }
    _opponents = std::move(opponents);
    setWaves(std::move(waves));
}

std::shared_ptr<RoleSprite> PvpStage::makeMonster(const Wave&, int number)
{
    const CardInfo& card = _opponents.at(static_cast<std::size_t>(number - 1)).card;
    const auto hero =
        engine::make<MonsterSprite>(scene(), RoleData(card), Consts::AIType::PVPMonster);
    hero->learn(card);
    _figures.push_back(hero);
    return hero;
}

std::vector<const RoleSprite*> PvpStage::ours() const
{
    std::vector<const RoleSprite*> all{scene().getHero()};
    for (int place = 1; place <= 4; ++place)
        if (const RoleSprite* const servant = scene().getServant(place)) all.push_back(servant);
    return all;
}

std::vector<const RoleSprite*> PvpStage::theirs() const
{
    std::vector<const RoleSprite*> all;
    for (const auto& figure : _figures) all.push_back(figure.get());
    return all;
}
