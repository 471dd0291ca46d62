/*
 * Takes the player from the wish to fight into the running battle. startBattle makes the stage and
 * checks its HUD, map and skills before it lets the stage ask; on agreement load shows the loading
 * scene, and enter then puts the battle in its place. The stage is shared by the callbacks between
 * these steps, which keep it alive.
 */
#include "game/battle/StartBattle.hpp"

#include "engine/Guard.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/Huds.hpp"
#include "game/battle/BattleResources.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/bulletin/BulletinManager.hpp"
#include "game/common/PublicApi.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/player/GameData.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <set>
#include <string>
#include <vector>

using namespace engine;

// A map that can't be read, or a place beyond its edge, has to be found before the player pays.
static void checkGround(const Stage& stage)
{
    const auto map = make<WalkMap>(stage.section().getMap());
    const Rect ground{0, 0, map->size().width, map->size().height};
    std::vector<define::Area> places{stage.plan().hero.location, stage.plan().enemy.location,
                                     stage.plan().heroBirth};
    for (const Wave& wave : stage.plan().waves)
        if (wave.location) places.push_back(*wave.location);
    // Only the middle of a place has to lie on the map; its edges may stick out.
    for (const define::Area& place : places)
        if (!ground.contains(rectOf(place).middle()))
            throw Error(fmt::format("stage {}: {} is not on its map", stage.section().getID(),
                                    place.text()));
}

// The results are thrown away: the lookups are made for their exceptions, so that a missing skill
// or effect shows up now and not in mid-fight.
static void checkSkill(const std::string& id)
{
    for (const auto& [level, skill] : app.GameData->skills.get(id))
        for (const define::SkillEffect& effect : skill.effects)
            app.GameData->effects.get(effect.effect_id);
}

// Refuses figures with unknown skills: they would only stand there and be beaten.
static void checkSkills(const Stage& stage)
{
    // Monsters and the party's cards are looked up by card id in the same table; the set has each
    // id checked once.
    std::set<int> roles;
    for (const Wave& wave : stage.plan().waves) roles.insert(wave.monster_id);
    for (const FightCard& card : stage.party().cards)
        roles.insert(define::Card::id(card.star, card.card_type));
    for (const int id : roles) {
        const define::Card& role = app.GameData->cards.get(id);
        if (!role.normal_attack.empty()) checkSkill(role.normal_attack);
        std::ranges::for_each(role.active_skills, checkSkill);
        std::ranges::for_each(role.auto_skills, checkSkill);
    }
}

// If building the scene throws, guard keeps the exception in and `scene` stays null. Otherwise the
// scene takes its place in the loop before it starts.
static void enter(const std::shared_ptr<Stage>& stage)
{
    std::shared_ptr<BattleScene> scene;
    guard([&] { scene = make<BattleScene>(stage, huds().at(stage->hud())()); });
    if (!scene) return stage->leadOut(); // nobody can stay where it was loaded
    loop().scenes.replace(scene);
    scene->start();
    stage->keepReport();
}

static void load(const std::shared_ptr<Stage>& stage)
{
    PublicApi::hiddenErrorNoticeMessage();
    app.BulletinManager->bulletinCloseScene();
    const auto loaded = [stage] { enter(stage); };
    loop().scenes.replace(
        LoadResourceScene::create(Consts::SceneType::Battle, battleResources(*stage), loaded));
}

void startBattle(const std::function<std::unique_ptr<Stage>()>& makeStage, Then<bool> then)
{
    std::shared_ptr<Stage> stage;
    std::string reason = "这一关正在修路，暂时进不去";
    try {
        // makeStage has to throw rather than return null, since its result is used at once. It is
        // moved to `stage` only after the last check, so a null `stage` below means that something
        // was refused.
        std::shared_ptr<Stage> made = makeStage();
        if (!huds().contains(made->hud()))
            throw Error(fmt::format("nobody has the HUD {}", made->hud()));
        checkGround(*made);
        checkSkills(*made);
        stage = std::move(made);
    } catch (const std::exception& error) {
        if (app.MapEditor)
            reason = error.what(); // whoever made the stage can mend it
        else
            reportFailure();
    }
    if (!stage) {
        PublicApi::setErrorNoticeMessage(reason);
        return then(false);
    }
    stage->ask({forever, [stage, then](bool agreed) {
                    then(agreed);
                    if (agreed) load(stage);
                }});
}
