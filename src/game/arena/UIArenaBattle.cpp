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
#include "game/player/PlayerInfo.hpp"
#include "game/player/Portraits.hpp"
#include "game/role/Skill.hpp"
#include "game/scenes/Opening.hpp"

#include <fmt/format.h>

#include <algorithm>

static constexpr int mercenaries = 4;
static constexpr int skillSlots = 4;
static constexpr Color fallen{125, 125, 125, 255};

UIArenaBattle::UIArenaBattle() : BattleHud("Arena_FightingUI.ExportJson")
{
    for (const char* const side : {"Mercenary0", "Mercenary1"})
        for (int place = 1; place <= mercenaries; ++place)
            get(fmt::format("{}{}", side, place)).setVisible(false);
}

void UIArenaBattle::enter(BattleScene& fight)
{
    BattleHud::enter(fight);
    showPlayers();
    showMain(get<Widget>("MyHero"), *fight.getHero());
    for (int place = 1; place <= mercenaries; ++place)
        if (RoleSprite* const servant = fight.getServant(place))
            showMercenary(get<Widget>(fmt::format("Mercenary0{}", place)), *servant);
    setSkills();
}

// --- Who fights

void UIArenaBattle::showPlayers()
{
    for (const arenaPlayerPB& player : app.GameSession->getArenaBattleStart().players) {
        const bool mine = player.player_id == app.GameSession->getPlayerID();
        auto& part = get<Widget>(mine ? "MyHero" : "Rival");
        part.get<Label>("HeroName").setText(player.nickname);
        part.get<Label>("heroVIPLevel").setText(fmt::format("VIP.{}", player.vip));
    }
}

void UIArenaBattle::showMain(Widget& part, RoleSprite& hero)
{
    const RoleData& data = hero.getRoleData();
    auto& portrait = part.get<Image>("HeroIcon");
    portrait.setPicture(loop().pictures.file(roundIconOf(*data.row)));
    showJob(part.get<Image>("HeroType"), data.getOccupation());
    part.get<Label>("HeroLevel").setText(std::to_string(data.getLevel()));
    parts_.push_back({hero, &portrait, &part.get<ProgressBar>("MainHeroBlodBar")});
}

void UIArenaBattle::showMercenary(Widget& part, RoleSprite& mercenary)
{
    const RoleData& data = mercenary.getRoleData();
    part.setVisible(true);
    auto& portrait = part.get<Image>("HeroCard");
    portrait.setPicture(loop().pictures.file(thumbnailOf(*data.row, 'm')));
    showJob(part.get<Image>("HeroType"), data.getOccupation());
    part.get<Label>("HeroLevel").setText(std::to_string(data.getLevel()));
    part.get<Label>("HeroName").setText(data.row->card_name);
    parts_.push_back({mercenary, &portrait, &part.get<ProgressBar>("BoldBar")});
}

void UIArenaBattle::onSpawn(RoleSprite& opponent)
{
    if (opponent.getRoleData().row->lead_type == Consts::LeadType::Main)
        return showMain(get<Widget>("Rival"), opponent);
    if (opponents_ < mercenaries)
        showMercenary(get<Widget>(fmt::format("Mercenary1{}", ++opponents_)), opponent);
}

// --- Skills

// The buttons only show the skills: the hero casts them by himself.
void UIArenaBattle::setSkills()
{
    const auto& skills = app.GameSession->getMainRole().active_skills;
    for (std::size_t i = 0; i < std::min<std::size_t>(skills.size(), skillSlots); ++i) {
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
    for (const Part& part : parts_) {
        const RoleSprite* const role = part.role.living();
        part.blood->setPercent(role ? role->getCurrentHP() : 0, role ? role->getBaseHP() : 1);
        if (!role) part.portrait->setTint(fallen);
    }
    for (std::size_t i = 0; i < skills_.size(); ++i)
        if (const auto skill = fight().getHero()->activeSkill(static_cast<int>(i) + 1))
            skills_[i]->showWait(skill->readyAt() - fight().time());
}

void UIArenaBattle::showArenaResult(bool won, const pb::ArenaEndFightResponse& reply)
{
    constexpr int fighters = 2;
    if (reply.player_size() < fighters) return BattleHud::showArenaResult(won, reply); // leaves
    openOver(*this, make<pvpBattleresult>(fight(), won, reply));
}
