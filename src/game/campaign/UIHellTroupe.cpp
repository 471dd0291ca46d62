/*
 * Lets the player put together the line-up for a fight in hell. trpList is a copy of the saved
 * line-up: taps change the copy, and leaving or fighting sends it to the server if it differs.
 * loadData() has to come first, as it brings the times at which heroes fell, by which resting ones
 * are dropped or held back. Whoever isn't in the line-up stands in candidates_, whose order the
 * grid's cells share, and a timer counts down their rests once a second.
 */
#include "game/campaign/UIHellTroupe.hpp"

#include "Player.pb.h"
#include "engine/Button.hpp"
#include "engine/Loop.hpp"
#include "engine/ScrollView.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/campaign/UIStageDetailNotice.hpp"
#include "game/heroes/HeroRequests.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/LineUpGroup.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/pieces/Paging.hpp"
#include "game/pieces/TimeText.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "rules/definitions/Card.hpp"

#include <algorithm>
#include <tuple>

static constexpr int gridRows = 2;
static constexpr Size step{168, 172};

UIHellTroupe::UIHellTroupe(int section)
    : Screen("UIHellTroupe.ExportJson"),
      section_id(section),
      trpList(app.GameSession->getFormationData().getHellFormation()),
      grid_(get<ScrollView>("hero_grid"), takeTemplate<Widget>("slave_tx"), gridRows, step)
{
    get<Button>("returnBtn").onTap([this] { exit(); });
    get<Button>("fightBtn").onTap([this] { fight(); });
    onPlaceTap(
        get<Widget>("line_up"), [this](int place) { takeOut(place); }, true);
    addScrollArrows(get<ScrollView>("hero_grid"), get<Widget>("btn_perv"), get<Widget>("btn_next"));
}

void UIHellTroupe::exit()
{
    saveTrpListToOnline();
    Screen::exit();
}

void UIHellTroupe::loadData(const pb::SlaveListResponse& reply)
{
    for (const pb::SlaveCardPB& slave : reply.slave_list())
        timeList[slave.cardinfo().card_type()] = slave.cardinfo().hell_dead_time();
    // The times must be in timeList by now. Whoever is dropped here makes trpList differ from the
    // saved line-up, so exit() saves it even if nothing was tapped.
    normalise();
    showCandidates();
    redraw();
    every(1, [this] { setTime(); });
}

int UIHellTroupe::secondsLeft(int card_type) const
{
    const auto fell = timeList.find(card_type);
    // A hero without an entry, or with 0 for the time, isn't resting.
    if (fell == timeList.end() || fell->second == 0) return 0;
    const auto passed = static_cast<int>(app.GameSession->serverTime()) - fell->second;
    // With a rest of 3600 seconds, a fall 600 seconds ago leaves 3000; one 4000 seconds ago gives
    // -400, which counts as 0.
    return std::max(Consts::slaveRebornTime - passed, 0);
}

// --- Who there is

void UIHellTroupe::normalise()
{
    std::erase_if(trpList.slave_type, [this](const auto& member) {
        return !app.GameSession->getPlayerInfo().getSlaveCard(member.first) ||
               secondsLeft(member.first) > 0;
    });
    if (trpList.pet_id && !app.GameSession->getPetInfo().getPet(*trpList.pet_id))
        trpList.pet_id.reset();
}

// Pets first, then the best heroes.
void UIHellTroupe::showCandidates()
{
    candidates_.clear();
    for (const auto& [id, pet] : app.GameSession->getPetInfo().getPetList())
        if (trpList.pet_id != id) candidates_.push_back({id, true});
    std::vector<const CardInfo*> heroes;
    for (const auto& [type, card] : app.GameSession->getSlaves())
        if (!trpList.slave_type.contains(type)) heroes.push_back(&card);
    std::ranges::stable_sort(heroes, [](const CardInfo* one, const CardInfo* other) {
        // The star outweighs the level: star 5 at level 1 comes before star 4 at level 60. Equal
        // ones keep the order of getSlaves().
        return std::tie(one->star, one->level) > std::tie(other->star, other->level);
    });
    for (const CardInfo* const hero : heroes) candidates_.push_back({hero->card_type, false});
    // candidates_ has to be complete before this, because fill() ends in setTime(), which reads
    // it. The builder holds its own copy, whose indices stay those of this build when choose()
    // erases from candidates_.
    grid_.build(static_cast<int>(candidates_.size()),
                [this, all = candidates_](Widget& cell, int index) {
                    fill(cell, all.at(static_cast<std::size_t>(index)));
                });
}

void UIHellTroupe::fill(Widget& cell, const Candidate& one)
{
    auto& portrait = cell.get<Widget>("portrait");
    if (one.isPet) {
        const PlayerPetInfo& pet = *app.GameSession->getPetInfo().getPet(one.id);
        showPet(portrait, pet.star, pet.pet_id, pet.level);
    } else {
        const CardInfo& hero = app.GameSession->getSlaves().at(one.id);
        showHero(portrait, define::Card::id(hero.star, hero.card_type), hero.level);
    }
    cell.setTouchEnabled(true);
    cell.onTap([this, one] { choose(one); });
    cell.get<Button>("btn_att").onTap(
        [this, one] { openWay(*this, one.isPet ? doors::pet : doors::hero, {.target = one.id}); });
    // So that a new cell shows its rest at once and not at the next tick.
    setTime();
}

// Fallen heroes rest for a while; at zero they are ready again.
void UIHellTroupe::setTime()
{
    for (int i = 0; i < grid_.count(); ++i) {
        const Candidate& one = candidates_.at(static_cast<std::size_t>(i));
        const int left = one.isPet ? 0 : secondsLeft(one.id);
        auto& cell = grid_.cell(i);
        cell.get("rest").setVisible(left > 0);
        cell.get<Label>("rest_time").setText(hoursText(left));
    }
}

// --- Who comes along

void UIHellTroupe::choose(const Candidate& one)
{
    const auto refuse = [](const char* why) { PublicApi::setErrorNoticeMessage(why); };
    if (one.isPet) return refuse("地狱副本宠物不能上阵");
    // No message is needed: the cell itself shows the rest and the time left.
    if (secondsLeft(one.id) > 0) return;
    const int place = freePlace(trpList);
    if (place == 0) return refuse("佣兵阵型已满，不可以继续添加了");
    trpList.slave_type[one.id] = place;
    const auto gone = std::ranges::find(candidates_, one);
    // The third candidate has index 2 in both the grid and candidates_. Both must lose it
    // together, or setTime() would write the rests of others into the cells behind it.
    grid_.remove(grid_.cell(static_cast<int>(gone - candidates_.begin())));
    candidates_.erase(gone);
    redraw();
}

void UIHellTroupe::takeOut(int place)
{
    const LineUp before = trpList;
    ::takeOut(trpList, place);
    // If nobody left, there is nothing to draw. Otherwise the whole list is built anew, so that a
    // hero returns to the sorted position; a pet taken out is refused by choose() from then on.
    if (trpList == before) return;
    showCandidates();
    redraw();
}

void UIHellTroupe::redraw()
{
    showLineUp(get<Widget>("line_up"), trpList);
    get<Label>("power").setText(getnumformat(lineUpPower(trpList)));
    setTime();
}

// --- Off to the fight

void UIHellTroupe::saveTrpListToOnline() const
{
    if (trpList == app.GameSession->getFormationData().getHellFormation()) return;
    PublicApi::sendTroupList(Consts::GETORSAVETRP::SAVE, Consts::TROPTYPE::HELL, trpList, {});
}

void UIHellTroupe::fight()
{
    const PlayerSectionInfo* const stage = app.PveManager->loadUniqueSection(section_id);
    if (!stage) return;
    if (app.GameSession->getPlayerInfo().energy < stage->energyRequire)
        return openShortage(*this, Shortage::noEnergy);
    const PlayerPetInfo* const pet =
        trpList.pet_id ? app.GameSession->getPetInfo().getPet(*trpList.pet_id) : nullptr;
    if (pet && pet->mood < Consts::petMinMood)
        return openShortage(*this, Shortage::noMood, pet->pet_id);
    // The fight gets trpList itself and doesn't wait for the save to be answered.
    saveTrpListToOnline();
    app.PveManager->startHellFight(section_id, trpList);
}
