/*
 * Shows a tower fight between two players: their names, fighters, health and the two castles.
 * enter() fills both sides from the stage and keeps the panel of each fighter in order; update()
 * then matches these panels by position with the stage's fighters. The result screen is opened
 * over it at the end.
 */
#include "game/tower/HeavenRushTowerBattle.hpp"

#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/ProgressBar.hpp"
#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/battle/RecordedParty.hpp"
#include "game/hud/Towers.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/player/Portraits.hpp"
#include "game/scenes/Opening.hpp"
#include "game/tower/HeavenRushTowerBattleResult.hpp"
#include "game/tower/TowerStage.hpp"

#include <fmt/format.h>

void HeavenRushTowerBattle::enter(BattleScene& fight)
{
    // The cast is to a reference, so it throws std::bad_cast if the fight has any other kind of
    // stage.
    const auto& stage = dynamic_cast<const TowerStage&>(fight.getStage());
    attacker_info = fillSide(get<Widget>("Panel_attacker"), stage.attacker());
    defender_info = fillSide(get<Widget>("Panel_defender"), stage.defender());
    setHeroEntryHp(stage.heroEntry().hp(), stage.heroEntry().maxHp());
    setMonsterEntryHp(stage.monsterEntry().hp(), stage.monsterEntry().maxHp());
    PvpHud::enter(fight);
}

HeavenRushTowerBattle::Side
HeavenRushTowerBattle::fillSide(Widget& panel, const pb::HeavenRushTowerPlayerPB& player)
{
    panel.get<Label>("Label_name").setText(player.nickname());
    panel.get<Label>("BitmapLabel_vip_num").setText(fmt::format("VIP{}", player.vip()));
    Side side;
    for (const pb::FightCardPB& card : troupeOf(player)) {
        const define::Card& role =
            app.GameData->cards.get(define::Card::id(card.star(), card.card_type()));
        // The first card is the main one and uses the side's own panel. The others go to
        // Panel_slave_1, Panel_slave_2 and so on: with one panel in side already, the second card
        // gets number 1.
        const bool main = side.empty();
        auto& place = main ? panel : panel.get<Widget>(fmt::format("Panel_slave_{}", side.size()));
        const std::string portrait = main ? roundIconOf(role) : thumbnailOf(role, 'm');
        place.setVisible(true);
        place.get<Image>("Image_portrait").setPicture(loop().pictures.file(portrait));
        place.get<Label>("BitmapLabel_level_num").setText(std::to_string(card.level()));
        // On the main panel Label_name already holds the player's nickname, so only the others
        // show the card's name and job.
        if (!main) {
            place.get<Label>("Label_name").setText(role.card_name);
            showJob(place.get<Image>("Image_type"), role.role_type);
        }
        // The order matters, as showHealth() finds a fighter's panel by its index alone.
        side.push_back(&place);
    }
    return side;
}

static void showHealth(const std::vector<Widget*>& side,
                       const std::vector<const RoleSprite*>& fighters)
{
    constexpr Color fallen{125, 125, 125, 255};
    // Stops at the shorter list, so a panel without a fighter, or a fighter without a panel, is
    // passed over.
    for (std::size_t i = 0; i < std::min(side.size(), fighters.size()); ++i) {
        const RoleSprite& fighter = *fighters[i];
        const int hp = fighter.getCurrentHP();
        side[i]->get<ProgressBar>("ProgressBar_blood").setPercent(hp, fighter.getBaseHP());
        // Tinted anew at each call, so the portrait turns grey at 0 and would turn back if health
        // rose again.
        side[i]->get<Image>("Image_portrait").setTint(hp > 0 ? white : fallen);
    }
}

void HeavenRushTowerBattle::update(double timeLeft)
{
    PvpHud::update(timeLeft);
    const auto& stage = dynamic_cast<const TowerStage&>(fight().getStage());
    showHealth(attacker_info, stage.ours());
    showHealth(defender_info, stage.theirs());
}

// Both castles use the same widget names inside their own panels, so one description serves for
// both.
static constexpr TowerBar castle{"ProgressBar_blood", "Panel_blood_text", "Image_castle"};

void HeavenRushTowerBattle::setHeroEntryHp(int hp, int max)
{
    castle.show(get("Panel_attacker_castle"), hp, max);
}

void HeavenRushTowerBattle::setMonsterEntryHp(int hp, int max)
{
    castle.show(get("Panel_defender_castle"), hp, max);
}

void HeavenRushTowerBattle::showTowerResult(const pb::HeavenRushTowerEndFightRequest& report,
                                            const pb::HeavenRushTowerEndFightResponse& reply)
{
    openOver(*this, make<HeavenRushTowerBattleResult>(fight(), report, reply));
}
