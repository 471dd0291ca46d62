/*
 * Runs the HUD of fights on stages, the endless challenge among them. enter() builds the parts
 * that the stage calls for and sets what stays fixed; until then _skills, _bosses and _goddess are
 * null, so update(), onSpawn() and the like must come after it. From then on update() passes the
 * tick to the parts, and the other calls report single events such as a spawn, lost hit points or
 * the result. _troupe, _ahead and _bonus belong to certain stages and stay empty elsewhere, which
 * their users allow for.
 */
#include "game/hud/UIBattle.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/ProgressBar.hpp"
#include "engine/Sprite.hpp"
#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/common/Sounds.hpp"
#include "game/guide/Guides.hpp"
#include "game/hud/BattleProgressBar.hpp"
#include "game/hud/Towers.hpp"
#include "game/hud/UIBattleResult.hpp"
#include "game/hud/UIBonusShowLayer.hpp"
#include "game/hud/UIDialog.hpp"
#include "game/hud/UIMoonBattleResult.hpp"
#include "game/pieces/Effect.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/TimeText.hpp"
#include "game/scenes/Opening.hpp"
#include "game/scenes/UIRichText.hpp"

#include <algorithm>
#include <utility>

static constexpr float titleMargin = 26;
static constexpr int dialogOrder = 2000;
static constexpr float titleRoom = 520; // up to the clock

UIBattle::UIBattle()
    : BattleHud("QuestBattleUILayer.ExportJson"),
      _calls(get("slaves_skill_layer").add(make<UIBattleSkillLayer>()))
{}

void UIBattle::enter(BattleScene& fight)
{
    BattleHud::enter(fight);
    const Stage& stage = fight.getStage();
    _skills = std::make_unique<SkillButtons>(get<Widget>("skill_panel"), fight);
    _bosses = std::make_unique<BossBars>(*this, fight);
    auto& strip = get("progress_bar");
    strip.add(make<BattleProgressBar>(fight, strip.size()));
    _goddess = std::make_unique<GoddessCalls>(strip, fight);
    // Only an attack has a goal to walk to. Elsewhere _ahead stays null, and update() leaves the
    // arrow out.
    if (stage.section().getWinType() == Consts::StageWinType::Attack) {
        _ahead = &add(make<Sprite>(loop().pictures.frame("qb_goddess_go1.png")));
        _ahead->setPosition(1240, 525);
        // Sets its visibility at once, so that it doesn't show before the first tick although the
        // goal is in view.
        pointAhead();
    }
    setBatleSceneMask();
    setchapterInfo();
    setTowers();
    setPause();
    setBattleType();
    // An entry that starts with less than its maximum makes its picture jolt right away, as after
    // a blow.
    setHeroEntryHp(stage.heroEntry().hp(), stage.heroEntry().maxHp());
    setMonsterEntryHp(stage.monsterEntry().hp(), stage.monsterEntry().maxHp());
    showTime(stage.timeLeft());
    if (stage.section().getDrawType() == Consts::StageDrawType::BONUS) showBonusItem();
    // Has to follow setPause(), which may show "btn_pause"; the endless challenge hides that
    // button again.
    if (stage.endless()) setMoonBattleUI();
}

// --- What never changes

// Hell and every elite chapter have a light of their own.
void UIBattle::setBatleSceneMask()
{
    const PlayerSectionInfo& section = fight().getStage().section();
    const bool hell = section.type == Consts::ChapterType::HELL;
    // Hell is asked about first and gets its blue mask whatever the second check would say.
    if (!hell && section.ifActiontialOrMordern()) return;
    // The order of -1 puts the mask beneath the widgets instead of over them.
    auto& mask = add(
        make<Image>(loop().pictures.file(hell ? "ui/stage/blueMask.png" : "ui/stage/redMask.png")),
        -1);
    mask.setAnchor({0, 0});
}

void UIBattle::setchapterInfo()
{
    auto& back = get("chapterbg");
    // The text is given twice the room, 1040, to spread out in, and is then shrunk to fit.
    auto& title =
        back.add(make<UIRichText>(fight().getStage().title(), 24, Size{2 * titleRoom, 30}));
    const float width = title.end().x;
    // A title 650 long is scaled by 0.8 to 520, and its background becomes 520 + 52 = 572 wide.
    // One of 260 keeps its size on a background of 312; short titles are not enlarged.
    const float scale = std::min(1.f, titleRoom / width);
    back.setSize({scale * width + 2 * titleMargin, back.size().height});
    title.setAnchor({0, 0.5f});
    title.setScale(scale);
    title.setPosition(titleMargin, back.size().height / 2);
}

// Only what is fought for is shown. Where a goddess stands, it is she.
void UIBattle::setTowers()
{
    // A bonus stage shows neither tower; otherwise exactly one is visible.
    const PlayerSectionInfo& section = fight().getStage().section();
    const bool attack = section.getWinType() == Consts::StageWinType::Attack;
    const bool bonus = section.getDrawType() == Consts::StageDrawType::BONUS;
    get("my_tower").setVisible(!attack && !bonus);
    get("enemy_tower").setVisible(attack && !bonus);
    // The goddess replaces the picture of the tower that is fought for: the enemy's in an attack,
    // the player's own in a defence.
    if (section.goddess_id)
        get<Image>(attack ? "img_enemy_tower" : "img_my_tower")
            .setPicture(loop().pictures.frame("qb_godde_lt.png"));
}

void UIBattle::setPause()
{
    auto& question = get<Widget>("pauseimg");
    auto& pause = get<Button>("btn_pause");
    auto& endlessPause = get<Button>("img_pause");
    const bool mayPause = fight().getStage().mayPause();
    // Two buttons lead to the same question. This one has a further condition, while the endless
    // one depends on the stage alone.
    pause.setVisible(mayPause && !isDoNowHand());
    endlessPause.setVisible(mayPause);
    // A tap only brings up the question and doesn't stop the fight; that happens in "BtnExit".
    for (Button* const button : {&pause, &endlessPause})
        button->onTap([&question] { question.setVisible(true); });
    get<Button>("BtnCancel").onTap([&question] { question.setVisible(false); });
    get<Button>("BtnExit").onTap([this] {
        fight().pause(true); // or it could still be won on the way out
        fight().leave();
    });
}

void UIBattle::setMoonBattleUI()
{
    constexpr float lower = 54;
    // The title and the ordinary pause button make room for the troupe's panel, which is built
    // last.
    for (const char* const name : {"chapterbg", "btn_pause"}) get(name).setVisible(false);
    get("below_title").setPosition(0, -lower);
    get<Label>("pause_text").setText("现在离开，今晚的波数都不算，\n花掉的也不退");
    _troupe = std::make_unique<TroupePanel>(*this, fight());
}

void UIBattle::showBonusItem()
{
    float x = 900;
    // The counters stand at x 900, 1020 and 1140. Their models are what addShowBonusItem()
    // compares with, so an item of another model is not counted.
    for (const int model : {47, 48, 49}) {
        _bonus.push_back(&add(make<UIBonusShowLayer>(model)));
        _bonus.back()->setPosition(x, 656 - _bonus.back()->size().height / 2);
        x += 120;
    }
}

// --- The start

struct BattleType
{
    const char* picture;
    bool storms; // with more noise
};

// The draw type is asked before the win type: a boss stage gets the boss's picture even if it is
// won by attacking.
static BattleType battleTypeOf(const PlayerSectionInfo& section)
{
    switch (section.getDrawType()) {
    case Consts::StageDrawType::BONUS: return {"qb_bonus.png", false};
    case Consts::StageDrawType::BOSS: return {"qb_BOSS.png", true};
    default: break;
    }
    return section.getWinType() == Consts::StageWinType::Attack
               ? BattleType{"qb_rush.png", true}
               : BattleType{"qb_defend.png", false};
}

void UIBattle::setBattleType()
{
    const BattleType type = battleTypeOf(fight().getStage().section());
    get<Image>("Image_74").setPicture(loop().pictures.frame(type.picture));
    if (!type.storms) return;
    const auto slide = [this](const char* name, Vec2 from, Vec2 to) {
        auto& band = get(name);
        band.setVisible(true);
        band.setPosition(from);
        // One second across, then back to the start in no time, without end.
        band.run(repeatForever(sequence(moveTo(1, to), moveTo(0, from))));
    };
    // The two bands run in opposite directions, the upper one to the left and the lower one to the
    // right.
    slide("battle_type_band_1", {1334, 210}, {-500, 210});
    slide("battle_type_band_2", {-500, 35}, {1334, 35});
}

void UIBattle::speak(const define::Dialog& lines, Then<> then)
{
    const Stage& stage = fight().getStage();
    auto& dialog = add(make<UIDialog>(lines, stage.playerName(), std::move(then)), dialogOrder);
    // Where the stage lends heroes, the dialog keeps the title name that it has by itself.
    if (!stage.lendsHeroes()) dialog.setTitleName(stage.section().getName());
}

void UIBattle::countDown(Then<> then)
{
    app.Effect->stratCountina(*this, std::move(then));
}

void UIBattle::showBattleType()
{
    const bool attack = fight().getStage().section().getWinType() == Consts::StageWinType::Attack;
    auto& banner = get("txt_battle_type");
    banner.setVisible(true);
    // An attack leaves its banner up for three seconds, a defence for two; the sound belongs to
    // the attack alone.
    banner.run(sequence(delay(attack ? 3 : 2), engine::hide()));
    if (attack) playEffect("audio/rush.mp3");
}

// --- How it stands

void UIBattle::update(double timeLeft)
{
    // The first tick calls the heroes.
    if (!std::exchange(_called, true)) showBattleType();
    _skills->update();
    _bosses->update();
    // Null outside the endless challenge.
    if (_troupe) _troupe->update();
    if (_ahead) pointAhead();
    showTime(timeLeft);
}

void UIBattle::pointAhead()
{
    // The arrow shows while the origin of the monsters' entry is off screen, and goes as soon as
    // that point comes into view.
    const Vec2 goal = fight().getMonsterEntry()->toScreen({});
    _ahead->setVisible(!Rect{0, 0, design.width, design.height}.contains(goal));
}

// Stages of pure defence have no time limit.
void UIBattle::showTime(double timeLeft)
{
    const PlayerSectionInfo& section = fight().getStage().section();
    const int kind = section.getDrawType();
    // Both conditions are needed: an attack keeps its clock whatever its draw type, and so does a
    // defence of another type than these two.
    const bool endless =
        section.getWinType() != Consts::StageWinType::Attack &&
        (kind == Consts::StageDrawType::MINI || kind == Consts::StageDrawType::PRIMARY);
    get("timebg").setVisible(!endless);
    // The text is set even where the clock is hidden, which does no harm.
    get<Label>("txt_time").setText(fightText(timeLeft));
}

void UIBattle::setHeroEntryHp(int hp, int max)
{
    // Nothing is remembered between calls: each hands the names of the widgets to a temporary
    // TowerBar. As it jolts the picture whenever hp is below max, this is meant for changes, not
    // for every tick.
    TowerBar{"My_tower_life", "My_tower_hp", "img_my_tower"}.show(*this, hp, max);
}

void UIBattle::setMonsterEntryHp(int hp, int max)
{
    TowerBar{"Energy_tower_life", "label_energyTower_hp", "img_enemy_tower"}.show(*this, hp, max);
}

void UIBattle::setComboNum(int count, RoleSprite& hero)
{
    _combo.setComboNum(count, hero);
}

void UIBattle::showStars(int stars)
{
    // Without stars the whole row goes. The call below needs its leading colons, or the name would
    // be looked up as this method, which takes a single argument.
    auto& row = get("star-bg");
    row.setVisible(stars > 0);
    ::showStars(row, stars, "star_0#");
}

void UIBattle::addShowBonusItem(int model, int count)
{
    // Outside bonus stages the list is empty and nothing happens.
    for (UIBonusShowLayer* const counter : _bonus)
        if (counter->model() == model) counter->addNum(count);
}

void UIBattle::showRevival(int place, int seconds)
{
    // The scene may report revivals in any fight, but only the endless challenge has a panel for
    // them.
    if (_troupe) _troupe->showRevival(place, seconds);
}

void UIBattle::onSpawn(RoleSprite& monster)
{
    // Only noted here; the bar opens in a later update(), once the boss is in view.
    _bosses->onSpawn(monster);
    // This runs for each monster, not once a wave. The bubble that is still attached keeps her
    // from repeating herself.
    _goddess->onWave();
    // The index keeps the entrance to the first of a wave, so several such monsters don't start it
    // one after another. The guide is called when the animation reports back.
    if (monster.getAIType() == Consts::AIType::PVEMonster && monster.wave().index <= 1)
        app.Effect->bossShowAnimation(monster.getRoleData().getRoleID(), *this,
                                      {this, [] { TOBATTLEGUIDEBYID("cy_dialog_3"); }});
    // Monsters of one wave repeat its number, which changes nothing, as the panel keeps the
    // highest.
    if (_troupe) _troupe->onWave(monster.wave().number);
}

void UIBattle::onAutoSkill(RoleSprite& caster)
{
    // Only mercenaries are announced; skills that the hero or a monster casts by themselves pass
    // without a message.
    if (caster.getRoleType() == Consts::RoleType::Slave) _calls.addMessage(caster);
}

void UIBattle::showResult(const FightResult& result)
{
    // The result lies over the HUD and gets the scene as well, so the fight must still exist while
    // it is open.
    openOver(*this, make<UIBattleResult>(fight(), result));
}

void UIBattle::showMoonResult(int waves, int rank)
{
    openOver(*this, make<UIMoonBattleResult>(fight(), waves, rank));
}
