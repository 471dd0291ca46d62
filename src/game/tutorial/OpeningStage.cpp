#include "game/tutorial/OpeningStage.hpp"

#include "Fight.pb.h"
#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/common/Sounds.hpp"
#include "game/guide/Guides.hpp"
#include "game/tutorial/BattleGuideManager.hpp"

void OpeningStage::enter(BattleScene& scene)
{
    Stage::enter(scene);
    TOBATTLEGUIDEBYID("battle_test", &scene);
}

// The guide calls the heroes when it has told the player what he sees.
void OpeningStage::onReady()
{
    TOBATTLEGUIDEBYID("battle_ui_1");
}

void OpeningStage::update(double seconds)
{
    Stage::update(seconds);
    if (app.BattleGuideManager->isCanSkillDo() && scene().getHero()->canUseSkill())
        TOBATTLEGUIDEBYID("main_skill_1");
}

// Nobody begins with a defeat: the blow that would fell the hero does nothing.
bool OpeningStage::hitBuilding(RoleSprite& target, RoleSprite& attacker, int damage)
{
    const RoleSprite* const hero = scene().getHero();
    return (&target == hero && damage >= hero->getCurrentHP()) ||
           Stage::hitBuilding(target, attacker, damage);
}

void OpeningStage::onMonsterDied(RoleSprite& monster)
{
    const int before = clearedWaves();
    Stage::onMonsterDied(monster);
    const auto& waves = app.BattleGuideManager->script().waves;
    const auto step = waves.find(clearedWaves());
    if (clearedWaves() != before && step != waves.end()) TOBATTLEGUIDEBYID(step->second);
}

// The dragon comes for the hero, or whoever stays away from the middle would never meet it.
std::optional<engine::Vec2> OpeningStage::laneGoal() const
{
    return scene().getHero()->position();
}

bool OpeningStage::followsHero() const
{
    return app.BattleGuideManager->isCanMove();
}

// --- The end

void OpeningStage::report(const Outcome& outcome)
{
    constexpr int learnt = 100;
    const auto reply =
        std::make_shared<pb::EndFightResponse>(app.BattleGuideManager->script().result);
    for (const FightCard& card : fighters()) {
        pb::FightCardPB& entry = *reply->add_join_cards();
        card.copyTo(entry);
        entry.set_delta_xp(learnt);
    }
    reply->mutable_join_pet()->set_delta_xp(learnt);
    _result = {.won = outcome.won, .stars = 3, .cards = fighters(), .reply = reply};
    scene().pause(true);
    TOBATTLEGUIDEBYID(); // whatever was just being told
    if (outcome.won && !_plan.dialog.spoken(true).empty())
        TOBATTLEGUIDEBYID("cy_dialog_4");
    else
        showResult();
}

void OpeningStage::startCreateDialog()
{
    scene().speak(_plan.dialog.spoken(true), {&scene(), [this] { showResult(); }});
}

void OpeningStage::showResult()
{
    constexpr double admired = 3; // until all stars have fallen
    if (_result.won) playMusic("audio/battle_pve_shengli.mp3", false);
    scene().hud().showResult(_result);
    scene().after(admired, [] { TOBATTLEGUIDEBYID("battle_result"); });
}

void OpeningStage::leadOut() const
{
    app.BattleGuideManager->guideBattleEnd();
}
