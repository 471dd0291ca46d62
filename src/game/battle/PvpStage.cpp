/*
 * Turns players' cards into waves, one for each card, and finds the card again when its wave is
 * spawned. The wave's number is the only link between the two, so setOpponents() and call() must
 * keep _opponents in the same order as the waves that they hand to Stage. The figures made are
 * kept in _figures, which is why theirs() can still list the fallen.
 */
#include "game/battle/PvpStage.hpp"

#include "FightRecords.pb.h"
#include "game/battle/BattleScene.hpp"
#include "game/battle/LifeBars.hpp"
#include "game/role/MonsterSprite.hpp"

#include <utility>

PvpStage::Opponents PvpStage::near(const define::Area& headquarters,
                                   const std::vector<pb::FightCardPB>& troupe)
{
    constexpr float above = 50;
    const define::Area where{headquarters.x, headquarters.y + above, 35, 88};
    Opponents opponents;
    for (const pb::FightCardPB& card : troupe) opponents.push_back({CardInfo(card), where});
    return opponents;
}

static define::Waves wavesOf(const auto& opponents)
{
    define::Waves waves;
    for (const auto& opponent : opponents) {
        Wave wave;
        wave.monster_id = opponent.card.getID();
        wave.location = opponent.where;
        wave.delay = opponent.delay;
        waves.push_back(wave);
    }
    return waves;
}

void PvpStage::setOpponents(Opponents opponents)
{
    // The waves have to be built before the opponents are moved away in the next step.
    setWaves(wavesOf(opponents));
    _opponents = std::move(opponents);
}

void PvpStage::call(const Opponents& opponents)
{
    _opponents.insert(_opponents.end(), opponents.begin(), opponents.end());
    callWaves(wavesOf(opponents));
}

std::shared_ptr<RoleSprite> PvpStage::makeMonster(const Wave&, int number)
{
    // Waves are numbered from 1, so wave 1 takes the opponent at index 0. A number beyond the list
    // throws.
    const CardInfo& card = _opponents.at(static_cast<std::size_t>(number - 1)).card;
    const auto hero =
        engine::make<MonsterSprite>(scene(), RoleData(card), Consts::AIType::PVPMonster);
    if (card.define.lead_type == Consts::LeadType::Main) showOwner(*hero, opponentName());
    _figures.push_back(hero);
    return hero;
}

std::vector<const RoleSprite*> PvpStage::ours() const
{
    std::vector<const RoleSprite*> all{scene().getHero()};
    // Places without a mercenary are skipped, so the list may be shorter than five.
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
