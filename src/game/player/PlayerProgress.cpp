// How the player grows, earns and spends, and who goes into a fight.

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/Push.hpp"
#include "game/player/SlaveManager.hpp"
#include "mox/Mox.hpp"
#include "rules/Activities.hpp"
#include "rules/Limits.hpp"

#include <fmt/format.h>

#include <algorithm>

// Works out how many levels the experience buys and what is left, without touching the card. The
// experience must include what the card already had, as both callers see to. If two levels cost
// 100 and 150, then 270 gives 2 levels and 20 left over.
PlayerInfo::Growth PlayerInfo::addCardLevelForExp(int role, int experience, int from) const
{
    Growth growth;
    if (from >= limit::heroLevel) return growth;
    growth.exp = experience;
    while (true) {
        const int needed = app.GameSession->getCurrentLevelMaxExp(role, from + growth.levels);
        // A cost of 0 or less ends the count; otherwise it would give levels for nothing up to the
        // limit.
        if (needed <= 0 || growth.exp < needed) return growth;
        growth.exp -= needed;
        // At the highest level there is nothing more to save for, so the rest is dropped.
        if (from + ++growth.levels == limit::heroLevel) {
            growth.exp = 0;
            return growth;
        }
    }
}

void PlayerInfo::addMainCardEXP(int experience)
{
    fmt::print("addMainCardEXP {}\n", experience);
    const Growth growth =
        addCardLevelForExp(mainCard.getID(), mainCard.exp + experience, mainCard.level);
    mainCard.exp = growth.exp;
    // Needed here as well, because addMainCardLevel returns at once when no level was gained.
    app.SlaveManager->setSlaveCardInfo(mainCard);
    addMainCardLevel(growth.levels);
}

void PlayerInfo::addMainCardLevel(int levels)
{
    if (levels < 1) return;
    fmt::print("addMainCardLevel {}\n", levels);
    const int before = mainCard.level;
    mainCard.level = std::min(mainCard.level + levels, Consts::MaxLevel);
    level = mainCard.level;
    app.SlaveManager->setSlaveCardInfo(mainCard);
    updateCompleteActivity(); // levels bring gifts
    // Compared with the level before, so a card that was already at the cap does not report a
    // rise.
    if (mainCard.level > before) app.GameSession->levelRisen(mainCard.level);
}

void PlayerInfo::addMainCardStar()
{
    addSlaveCardStar(mainCard.card_type);
}

void PlayerInfo::addSlaveCardEXP(int card_type, int experience)
{
    CardInfo* const card = getSlaveCard(card_type);
    if (!card) return;
    fmt::print("{} addSlaveCardEXP {}\n", card_type, experience);
    const Growth growth = addCardLevelForExp(card->getID(), card->exp + experience, card->level);
    card->exp = growth.exp;
    // Called even for 0 levels: the new experience reaches SlaveManager only through the call in
    // there.
    addSlaveCardLevel(card_type, growth.levels);
}

void PlayerInfo::addSlaveCardLevel(int card_type, int levels)
{
    CardInfo* const card = getSlaveCard(card_type);
    if (!card) return;
    card->level += levels;
    app.SlaveManager->setSlaveCardInfo(*card);
}

void PlayerInfo::addSlaveCardStar(int card_type)
{
    // Must find the main card too, since addMainCardStar comes through here with its type.
    CardInfo* const card = cardOf(card_type);
    if (!card) return;
    card->setProgress(card->star + 1, card->level, card->exp);
    app.SlaveManager->setSlaveCardInfo(*card);
}

// Takes all or nothing: 50 out of 30 is refused and leaves 30, while 30 out of 30 leaves 0.
static bool spend(int& from, int num)
{
    if (from < num) return false;
    from -= num;
    return true;
}

bool PlayerInfo::delPlayerCoin(int num)
{
    return spend(coin, num);
}

bool PlayerInfo::delPlayerCash(int num)
{
    if (!spend(cash, num)) return false;
    // Comes after the cash is taken, so a refused payment does not count as spent.
    setActivityValue(activity::spent, num);
    return true;
}

bool PlayerInfo::addPlayerEnergy(int num)
{
    // Refuses only when energy is already full. Otherwise the gift is accepted and cut at the
    // limit: were that 100, 90 and 20 more would make 100.
    if (energy >= limit::energy) return false;
    energy = std::min(energy + num, limit::energy);
    updateEnergyPush();
    return true;
}

void PlayerInfo::updateEnergyPush() const
{
    constexpr const char* key = "PowerRecovery";
    const int missing = default_max_energy - energy;
    // Counted to default_max_energy, not to the limit that addPlayerEnergy uses, so a player above
    // it waits for nothing. Below it, the first point needs the time left and the others
    // secondsPerEnergy each: 4 missing points add three times that.
    if (missing <= 0)
        push::cancel(key);
    else
        push::plan(key, limit::secondsPerEnergy * (missing - 1) + recover_energy_next_time);
}

static FightCard fightCard(const CardInfo& card)
{
    return {card.card_type, card.star, card.level, card.exp, card.id};
}

std::vector<FightCard> PlayerInfo::mercenaries(const LineUp& lineUp) const
{
    std::vector<FightCard> cards;
    // Keeps the order of the line-up. A type without a card is passed over, so the result can be
    // shorter than the line-up.
    for (const int type : lineUp.inOrder())
        if (const CardInfo* const card = getSlaveCard(type)) cards.push_back(fightCard(*card));
    return cards;
}

std::map<int, FightCard> PlayerInfo::makeFightCards() const
{
    // The main card is there even when no line-up has been stored.
    std::map<int, FightCard> cards{{mainCard.card_type, fightCard(mainCard)}};
    for (const int type : app.GameSession->getPVEslaves().value_or(std::vector<int>()))
        if (const CardInfo* const card = getSlaveCard(type)) cards[type] = fightCard(*card);
    return cards;
}

std::pair<std::vector<FightCard>, std::optional<int>> PlayerInfo::makeArenaFightCards() const
{
    const LineUp lineUp = app.GameSession->getFormationData().getContestFormation();
    std::vector<FightCard> cards = mercenaries(lineUp);
    // The main card goes last, behind the mercenaries.
    cards.push_back(fightCard(mainCard));
    return {std::move(cards), lineUp.pet_id};
}

HellCards PlayerInfo::makeHellFightCards(const LineUp& lineUp) const
{
    HellCards cards{mercenaries(lineUp), fightCard(mainCard)};
    // Everyone starts at full health. The total has to be worked out first, because the current
    // value is copied from it.
    const auto fill = [](FightCard& card) {
        card.total_hp = static_cast<int>(
            app.GameData->getRoleTotalHp(define::Card::id(card.star, card.card_type), card.level));
        card.current_hp = card.total_hp;
    };
    std::ranges::for_each(cards.slaveCards, fill);
    fill(cards.mainCard);
    return cards;
}

void PlayerInfo::setPlayerExtDataRilv(int kind) const
{
    const engine::Settings& settings = engine::loop().settings;
    const auto text = [](auto number) { return std::to_string(number); };
    // The values are told apart by their position alone, so their order matters.
    engine::mox().RData->setPlayerExtDataRilv(
        {text(kind), text(player_id), nickname, text(level), text(create_time),
         text(mainCard.level_up_time), text(cash), text(vip), text(settings.number("serverid")),
         settings.text("servername"), "无"});
}
