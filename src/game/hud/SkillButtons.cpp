/*
 * Ties the skill buttons of a panel to the hero's card and the pet, and turns presses into casts.
 * The constructor fills the slots; they are numbered from 1, as in the layout, and stored at
 * number - 1. Cooling down follows the fight's clock, so it stands still whenever that does. The
 * fifth entry stays null where the pet has no button, and whoever goes through the slots must skip
 * it.
 */
#include "game/hud/SkillButtons.hpp"

#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/player/PlayerInfo.hpp"

#include <fmt/format.h>

static constexpr int heroSlots = 4;

SkillButtons::SkillButtons(engine::Widget& panel, BattleScene& fight)
    : _panel(panel),
      _fight(fight),
      _time(fight.time())
{
    const CardInfo& hero = app.GameSession->getPlayerInfo().getMainCard();
    for (std::size_t i = 0; i < heroSlots; ++i) {
        // Designers also try heroes who only have skills that come by themselves.
        const bool active = i < hero.active_skills.size();
        // In the map editor a hero with two active skills gets his third and fourth automatic ones
        // in slots 3 and 4, as the index runs on. Elsewhere such slots are set with an empty
        // skill.
        const auto& skills = active || !app.MapEditor ? hero.active_skills : hero.auto_skills;
        set(static_cast<int>(i) + 1, i < skills.size() ? *skills[i] : SkillData());
    }
    auto* const slot = _panel.find("skill_5");
    if (!slot) return;
    const Stage& stage = fight.getStage();
    const Party& party = stage.party();
    // Hiding the button also leaves its entry null, which is how the other methods know that there
    // is no pet skill to cast.
    slot->setVisible(party.petFights && stage.section().type != Consts::ChapterType::HELL);
    if (slot->visible()) set(petSlot, party.pet->getActiveSkill());
}

void SkillButtons::set(int number, const SkillData& skill)
{
    auto& button = _slots[static_cast<std::size_t>(number - 1)];
    button =
        std::make_unique<SkillSlot>(_panel.get<engine::Widget>(fmt::format("skill_{}", number)));
    const define::Skill* const row = skill.getDefineByID();
    // Designers want to see it again at once.
    const double coolDown = row && !app.MapEditor ? row->cd.value_or(1) : 1;
    button->setSkill(skill.skillIconPath(), coolDown,
                     skill.is_unlocked == 1 && (row || !app.MapEditor));
    button->onCast([this, number] { return cast(number); });
}

bool SkillButtons::cast(int number)
{
    if (!_fight.getFightState() || _fight.is_finish()) return false;
    RoleSprite& hero = *_fight.getHero();
    // The editor skips this check, but the fight must be running even there.
    if (!app.MapEditor && !hero.canUseSkill()) return false;
    return number == petSlot ? _fight.petSkill() : hero.useSkill(number);
}

void SkillButtons::useSkillByIndex(int number)
{
    auto& button = _slots[static_cast<std::size_t>(number - 1)];
    // The pet's skill has to succeed before its button cools down, while the hero's result is
    // ignored below.
    if (!button || (number == petSlot && !_fight.petSkill())) return;
    if (number != petSlot) cast(number);
    button->startCoolDown();
}

void SkillButtons::update()
{
    const double passed = _fight.time() - _time;
    _time += passed;
    for (const auto& button : _slots) {
        if (!button) continue;
        button->update(passed);
        // The hero's death reaches the pet's button too.
        button->setCaster(!_fight.getHero()->isDead());
    }
}
