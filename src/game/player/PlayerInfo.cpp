/*
 * Takes the server's records into the client's model and tells the parts that depend on them. A
 * full record begins the role and then fills profile, heroes, pets, activities and guides, in an
 * order that matters; smaller replies change a single card, skill or pet. New levels and skills of
 * heroes are passed on to SlaveManager too. The sorted lists are built at each call from the
 * heroes owned and the game's tables, and point into both.
 */
#include "game/player/PlayerInfo.hpp"

#include "PlayerRecords.pb.h"
#include "game/App.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/SlaveManager.hpp"
#include "game/player/StarManager.hpp"
#include "game/player/Troupe.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <tuple>

// Mercenaries have card types from here to there.
static constexpr int firstMercenary = 1000;
// Belongs to the range itself. Only getNilCardListSort() checks this end; setProgress() takes
// everything from firstMercenary up as a mercenary.
static constexpr int lastMercenary = 2000;

void PlayerInfo::setPlayerInfo(const pb::PlayerInfo& message)
{
    // Comes before any filling, so that nothing reset for a new role can wipe out the data of this
    // message.
    app.GameSession->beginRole(message.player_id());
    updatePlayerInfo(message);
    if (message.has_maincard()) setMainCard(CardInfo(message.maincard().cardinfo()));
    setCardList(message.slavelist());
    // Called once the main hero and the mercenaries are both in place.
    app.SlaveManager->setSlave();
    PetInfo& pets = app.GameSession->getPetInfo();
    pets.setOwnPetList(message.petlist());
    // Looked up after setOwnPetList(), or a pet that came with this same message would not be
    // found. An id of 0 stands for no pet, and null is then passed on.
    const PlayerPetInfo* fighting = nullptr;
    if (message.normal_def_pet_id() != 0) fighting = pets.getPet(message.normal_def_pet_id());
    app.GameSession->setPVEFightPet(fighting);
    // Must follow setMainCard(), because the marks for level gifts are worked out from the main
    // hero's level.
    updateActivityData(message.activity());
    tutorialStep = message.tutorialstep();
    fmt::print("data.tutorialStep:{}\n", tutorialStep);
    guideRecord.assign(message.guiderecord().begin(), message.guiderecord().end());
    app.GameSession->playerCame();
}

void PlayerInfo::updatePlayerInfo(const pb::PlayerInfo& message)
{
    user_id = message.user_id();
    player_id = message.player_id();
    coin = message.coin();
    cash = message.cash();
    level = message.level();
    exp = message.exp();
    nickname = message.nickname();
    energy = message.energy();
    package_limit = message.package_limit();
    energy_update_time = message.energy_update_time();
    default_max_energy = message.default_max_energy();
    recover_energy_next_time = message.recover_energy_next_time();
    vip = message.vip();
    have_new_mail = message.have_new_mail();
    accumulatedRecharge = message.accumulatedrecharge();
    create_time = message.create_time();
    updateEnergyPush();
}

void PlayerInfo::setMainCard(CardInfo card)
{
    mainCard = std::move(card);
    fmt::print("{} setMainCard\n", mainCard.star);
}

void PlayerInfo::setMainCardInfo(int star, int to, int experience)
{
    // A star of 0 marks a main card that has not come yet. Progress alone cannot make one, so it
    // is dropped.
    if (!mainCard.star) {
        fmt::print("|maincard尚未初始化|\n");
        return;
    }
    // Kept before setProgress() overwrites it, as a rise could not be told afterwards. A reply
    // that repeats the level, or lowers it, reports no rise.
    const int before = mainCard.level;
    mainCard.setProgress(star, to, experience);
    app.SlaveManager->setSlaveCardInfo(mainCard);
    updateCompleteActivity(); // levels bring gifts
    if (to > before) app.GameSession->levelRisen(to);
}

void PlayerInfo::addSlaveCard(const pb::CardPB& card)
{
    // Replaces the record whole, including one that setSlaveCardInfo() began without a card type.
    // The assignment yields the entry in the map, so known refers to that and not to the
    // temporary.
    CardInfo& known = slaveList[card.card_type()] = CardInfo(card);
    app.SlaveManager->setSlaveCardInfo(known);
}

void PlayerInfo::setSlaveCardInfo(int card_type, int star, int to, int experience)
{
    // Unlike for the main hero, progress of an unknown mercenary is kept in a new record. It has
    // no card type, so getSlaveCard() hides it until addSlaveCard() brings the card.
    const auto [known, added] = slaveList.try_emplace(card_type);
    if (added) fmt::print("|slavecard{}尚未初始化|\n", card_type);
    known->second.setProgress(star, to, experience);
    app.SlaveManager->setSlaveCardInfo(known->second);
}

void PlayerInfo::setProgress(int card_type, int star, int to, int experience)
{
    // Type 1003 goes to the mercenaries and 2 to the main hero, whose own card type is not
    // compared; 0 changes nothing.
    if (card_type >= firstMercenary)
        setSlaveCardInfo(card_type, star, to, experience);
    else if (card_type != 0)
        setMainCardInfo(star, to, experience);
}

void PlayerInfo::setSlaveCardUpStar(int card_type, int soul_capcity, int soul_slot)
{
    fmt::print("cardtype = {}\n", card_type);
    if (CardInfo* const card = cardOf(card_type)) card->star_upgrade = {soul_capcity, soul_slot};
}

void PlayerInfo::updateSkillInfo(int card_type, const pb::SkillPB& skill)
{
    CardInfo* const card = cardOf(card_type);
    // An unknown card and an index for which the card has no slot both end in null, and the
    // message is dropped.
    std::shared_ptr<SkillData>* const slot = card ? card->slot(skill.index()) : nullptr;
    if (!slot) return;
    (*slot)->update(skill);
    app.SlaveManager->updateSkillInfo(card_type, **slot);
}

const CardInfo* PlayerInfo::getSlaveCard(int card_type) const
{
    const auto known = slaveList.find(card_type);
    return known != slaveList.end() && known->second.card_type ? &known->second : nullptr;
}

CardInfo* PlayerInfo::getSlaveCard(int card_type)
{
    // The lookup with its check of the card type is written once, in the const version; the cast
    // gives back the write access that this non-const object has anyway.
    return const_cast<CardInfo*>(std::as_const(*this).getSlaveCard(card_type));
}

CardInfo* PlayerInfo::cardOf(int card_type)
{
    // The star is tested first, so that a main card not yet filled is never handed out.
    return mainCard.star && mainCard.card_type == card_type ? &mainCard : getSlaveCard(card_type);
}

std::vector<const CardInfo*> PlayerInfo::getSlaveListSort() const
{
    std::vector<const CardInfo*> cards;
    for (const auto& [type, card] : slaveList)
        if (card.card_type) cards.push_back(&card);
    std::ranges::sort(cards, {}, [](const CardInfo* card) {
        // The highest star comes first, then the highest level. This sort is not stable, but
        // card_type differs for each hero and so settles every tie.
        return std::tuple(-card->star, -card->level, card->define.role_type, card->card_type);
    });
    return cards;
}

std::vector<MissingHero> PlayerInfo::getNilCardListSort() const
{
    std::map<int, MissingHero> missing; // by card type
    for (const auto& [key, row] : app.GameData->cards) {
        const bool mercenary = row.card_type >= firstMercenary && row.card_type <= lastMercenary;
        if (!mercenary || getSlaveCard(row.card_type)) continue;
        MissingHero& hero = missing[row.card_type];
        // A card type has rows for several stars, and the lowest is kept: rows with 3, 1 and 2
        // stars leave the one with 1.
        if (!hero.row || row.star < hero.row->star) hero.row = &row;
    }
    const StarManager& stars = app.GameSession->getStarManager();
    std::vector<MissingHero> heroes;
    for (auto& [type, hero] : missing) {
        // Read while hero.row is still the row with the fewest stars, as it may be replaced below.
        if (hero.row->decompose_setting) hero.soul_item = hero.row->decompose_setting->item_id;
        const define::Item* const soul = app.GameData->items.find(hero.soul_item);
        if (soul && soul->compose_setting) {
            // With a total of 0, canJoin() would hold without a single soul, so the default of 64
            // stays instead.
            if (soul->compose_setting->soul_num > 0)
                hero.soul_total = soul->compose_setting->soul_num;
            // Some heroes arrive with more stars than one.
            if (const auto* const row = app.GameData->cards.find(soul->compose_setting->product_id))
                hero.row = row;
        }
        const StarManager::Debri* const held = stars.getDebriList(hero.soul_item);
        hero.soul_num = held ? held->item.num : 0;
        heroes.push_back(hero);
    }
    std::ranges::sort(heroes, {}, [](const MissingHero& hero) {
        // The number of souls held decides and not the share: 30 of 80 comes before 20 of 30.
        // After that the higher star leads.
        return std::tuple(-hero.soul_num, -hero.row->star, hero.row->role_type,
                          hero.row->card_type);
    });
    return heroes;
}

MissingHero PlayerInfo::getNilCard(int card_type) const
{
    for (const MissingHero& hero : getNilCardListSort())
        if (hero.row->card_type == card_type) return hero;
    // Heroes already owned are not on the list, so asking for one of them throws as well.
    throw engine::Error(fmt::format("no hero can be won as {}", card_type));
}

void PlayerInfo::logFilling(const char* what)
{
    fmt::print("初始化{}列表\n", what);
}

void PlayerInfo::dropMissingFromTroupes()
{
    app.GameSession->getTroupe().updateListDate();
}

void PlayerInfo::addPet(const pb::PetPB& pet)
{
    app.GameSession->getPetInfo().addPet(pet);
}

void PlayerInfo::setPetInfo(int pet_id, int to, int experience, int mood)
{
    // Creates the pet if it is unknown, which is why the id is written again below. The bare id is
    // needed here; a row key with its star, which getPet() accepts, would make a second entry.
    PlayerPetInfo& pet = app.GameSession->getPetInfo().ownPetList[pet_id];
    pet.pet_id = pet_id;
    pet.level = to;
    pet.exp = experience;
    pet.setMood(mood);
}
