/*
 * Draws a duel that the player only watches. On entry it builds a table for each side from the
 * start record, keyed by role id, with the widgets that belong to each hero. The player's own
 * heroes are matched to their places at once, the opponents as they spawn. From then on each
 * update reads health and cooldowns from the fight and writes them to those widgets.
 */
#include "game/arena/UIArenaBattle.hpp"

#include "Arena.pb.h"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/ProgressBar.hpp"
#include "game/App.hpp"
#include "game/arena/arenaBattleStart.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/hud/pvpBattleresult.hpp"
#include "game/pieces/Effect.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/TimeText.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/Portraits.hpp"
#include "game/role/Skill.hpp"
#include "game/scenes/Opening.hpp"

#include <fmt/format.h>

#include <algorithm>

static constexpr int mercenaries = 4;
static constexpr int shownSkills = 4;
static constexpr Color fallen{125, 125, 125, 255};

UIArenaBattle::UIArenaBattle() : BattleHud("Arena_FightingUI.ExportJson")
{
    // All eight slots start hidden, and showSide() brings back those that get a mercenary.
    for (const char* const side : {"Mercenary0", "Mercenary1"})
        for (int place = 1; place <= mercenaries; ++place)
            get(fmt::format("{}{}", side, place)).setVisible(false);
}

void UIArenaBattle::enter(BattleScene& fight)
{
    BattleHud::enter(fight);
    for (const arenaPlayerPB& player : app.GameSession->getArenaBattleStart().players)
        if (player.player_id == app.GameSession->getPlayerID())
            ours_ = showSide(player, "MyHero", "Mercenary0");
        else
            theirs_ = showSide(player, "Rival", "Mercenary1");
    // The places have to exist by now, because meet() ignores a hero it finds no place for. The
    // opponents follow through onSpawn().
    meet(ours_, *fight.getHero());
    for (int place = 1; place <= mercenaries; ++place)
        if (RoleSprite* const servant = fight.getServant(place)) meet(ours_, *servant);
    // update() goes through skills_, so the slots are made first. Calling it here fills the clock
    // and the bars right away.
    setSkills();
    update(fight.getStage().timeLeft());
}

// --- Who fights

static void showHero(Widget& part, const define::Card& role, int level)
{
    showJob(part.get<Image>("HeroType"), role.role_type);
    part.get<Label>("HeroLevel").setText(std::to_string(level));
}

UIArenaBattle::Side UIArenaBattle::showSide(const arenaPlayerPB& player, const char* main,
                                            const char* mercenary)
{
    Side side;
    const arenaPlayerPB::Cards cards = player.getMianCardAndMercenaryCards();
    auto& part = get<Widget>(main);
    part.get<Label>("HeroName").setText(player.nickname);
    part.get<Label>("heroVIPLevel").setText(fmt::format("VIP.{}", player.vip));
    if (cards.main) {
        // This must be the same id that meet() gets from the role, or the main hero's bar would
        // never be tied to him.
        const int id = define::Card::id(cards.main->star, cards.main->card_type);
        const define::Card& role = app.GameData->cards.get(id);
        showHero(part, role, cards.main->level);
        auto& portrait = part.get<Image>("HeroIcon");
        portrait.setPicture(loop().pictures.file(roundIconOf(role)));
        side[id] = {&portrait, &part.get<ProgressBar>("MainHeroBlodBar")};
    }
    int place = 0;
    for (const auto& [id, card] : cards.mercenaries) {
        // A fifth mercenary gets neither a slot nor a place in the table, so the updates pass him
        // by.
        if (place == mercenaries) break;
        // Raised before use, so numbers start at 1: the player's first is Mercenary01, the rival's
        // first Mercenary11.
        auto& slot = get<Widget>(fmt::format("{}{}", mercenary, ++place));
        const define::Card& role = app.GameData->cards.get(id);
        showHero(slot, role, card.level);
        slot.get<Label>("HeroName").setText(role.card_name);
        auto& portrait = slot.get<Image>("HeroCard");
        portrait.setPicture(loop().pictures.file(thumbnailOf(role, 'm')));
        side[id] = {&portrait, &slot.get<ProgressBar>("BoldBar")};
        slot.setVisible(true);
    }
    return side;
}

void UIArenaBattle::meet(Side& side, RoleSprite& hero)
{
    const auto place = side.find(hero.getRoleData().getRoleID());
    if (place != side.end()) place->second.hero = hero;
}

void UIArenaBattle::onSpawn(RoleSprite& opponent)
{
    meet(theirs_, opponent);
}

// --- Skills

// The buttons only show the skills: the hero casts them by himself.
void UIArenaBattle::setSkills()
{
    const auto& skills = app.GameSession->getMainRole().active_skills;
    // Index 0 belongs to Panel_skill_1 and to the hero's skill slot 1. With fewer than four skills
    // the other panels stay as the layout has them.
    for (std::size_t i = 0; i < std::min<std::size_t>(skills.size(), shownSkills); ++i) {
        const define::Skill* const row = skills[i]->getDefineByID();
        skills_.push_back(
            std::make_unique<SkillSlot>(get<Widget>(fmt::format("Panel_skill_{}", i + 1))));
        skills_.back()->setSkill(skills[i]->skillIconPath(), row ? row->cd.value_or(0) : 0,
                                 skills[i]->is_unlocked == 1);
    }
}

// --- The fight

void UIArenaBattle::countDown(Then<> then)
{
    app.Effect->stratCountina(*this, std::move(then));
}

void UIArenaBattle::update(double timeLeft)
{
    get<Label>("CountDownTime").setText(fightText(timeLeft));
    for (const Side* const side : {&ours_, &theirs_})
        for (const auto& [id, place] : *side) {
            // Somebody who hasn't come yet must not be taken for fallen: further down, a missing
            // living hero means that he is dead.
            if (!place.hero.given()) continue;
            const RoleSprite* const hero = place.hero.living();
            // A fallen hero shows 0 of 1, an empty bar whose full value still isn't zero.
            place.blood->setPercent(hero ? hero->getCurrentHP() : 0, hero ? hero->getBaseHP() : 1);
            if (!hero) place.portrait->setTint(fallen);
        }
    const RoleSprite& hero = *fight().getHero();
    for (std::size_t i = 0; i < skills_.size(); ++i) {
        // Ready at 14 with the clock at 12 gives a wait of 2. Once the skill is ready, the
        // difference is zero or less.
        if (const auto skill = hero.activeSkill(static_cast<int>(i) + 1))
            skills_[i]->showWait(skill->readyAt() - fight().time());
        skills_[i]->setCaster(!hero.isDead());
    }
}

void UIArenaBattle::showArenaResult(bool won, const pb::ArenaEndFightResponse& reply)
{
    constexpr int fighters = 2;
    // With fewer than two entries in the reply, the base class takes over and no result window
    // opens.
    if (reply.player_size() < fighters) return BattleHud::showArenaResult(won, reply); // leaves
    openOver(*this, make<pvpBattleresult>(fight(), won, reply));
}
