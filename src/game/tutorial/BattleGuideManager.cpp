/*
 * Runs the scripted opening battle, from the check whether it is due to the log-in scene that
 * follows it. start lends the session the script's player and line-up and hands over an
 * OpeningStage. During the fight TOBATTLEGUIDEBYID passes step ids to toGuide, which marks a step
 * as shown and gives it to an overlay on the battle scene. The position of _nowGuideID in the
 * script then decides what isCanMove and isCanSkillDo answer.
 */
#include "game/tutorial/BattleGuideManager.hpp"

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/account/LocalConfig.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/battle/StartBattle.hpp"
#include "game/guide/Guides.hpp"
#include "game/guide/UIGuide.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/Troupe.hpp"
#include "game/scenes/LoginScene.hpp"
#include "game/tutorial/OpeningStage.hpp"
#include "game/tutorial/UIBattleGuide.hpp"
#include "mox/Mox.hpp"

#include <algorithm>

using namespace engine;

static constexpr const char* due = "isStartGuideBattle"; // in the settings and in the local config

bool BattleGuideManager::isStartGuideBattle() const
{
    // Two stores must agree that it is due: a missing setting counts as 1, and in the local config
    // the mere presence of the key means played, whatever its value. Losing one of them therefore
    // doesn't bring the battle back.
    return loop().settings.number(due, 1) == 1 && !app.LocalConfig->values().contains(due);
}

void BattleGuideManager::start(Then<bool> then)
{
    if (!isStartGuideBattle()) return then(false);
    // Reading the script anew also clears every isTrue, so that all steps can be shown again. The
    // session gets the lent player and line-up before the stage is built.
    const auto make = [this] {
        _script = BattleGuideScript::read();
        _nowGuideID.clear();
        app.GameSession->getPlayerInfo().setPlayerInfo(_script.player);
        app.GameSession->setPVEFightCards(FormationData::updataData(_script.trplist));
        app.GameSession->setStagePlayMode(Consts::StagePlayStyle::PVE);
        return std::make_unique<OpeningStage>();
    };
    // If the battle doesn't begin, the loan has to be undone before the caller hears of it.
    startBattle(make, {forever, [this, then](bool begins) {
                           if (!begins) sendHeroesHome();
                           then(begins);
                       }});
}

// --- The steps

void BattleGuideManager::toGuide(std::string_view id, Node* scene)
{
    const auto step = std::ranges::find(_script.guidebattleList, id, &BattleGuideStep::id);
    if (step == _script.guidebattleList.end() || step->isTrue) return;
    Node& place = scene ? *scene : *loop().scenes.current();
    // A cast to a reference: a scene that isn't a battle throws std::bad_cast here.
    auto& fight = dynamic_cast<BattleScene&>(place);
    // Once it is decided, only its end is told.
    if (fight.outcome() && id != "cy_dialog_4" && id != "battle_result") return;
    // Set only for a step that is really shown. Repeated, unknown or late ones leave the position
    // as it was.
    _nowGuideID = id;
    step->isTrue = true;
    auto* overlay = dynamic_cast<UIBattleGuide*>(place.childByTag(UIGuide::guideTag));
    if (!overlay)
        overlay = &place.add(make<UIBattleGuide>(fight), GameScene::screenOrder + 1,
                             UIGuide::guideTag); // above the fight's result as well
    overlay->update(&*step);
}

void TOBATTLEGUIDEBYID(std::string_view id, Node* scene)
{
    if (!app.isGuideBattle) return;
    // An empty id shows no step: it gives the current scene's overlay null, and does nothing where
    // there is no overlay.
    if (!id.empty()) return app.BattleGuideManager->toGuide(id, scene);
    auto* const overlay =
        dynamic_cast<UIBattleGuide*>(loop().scenes.current()->childByTag(UIGuide::guideTag));
    if (overlay) overlay->update(nullptr);
}

static std::size_t placeOf(const std::vector<BattleGuideStep>& steps, std::string_view id)
{
    // An id that isn't in the list gives steps.size(), which callers test for.
    const auto step = std::ranges::find(steps, id, &BattleGuideStep::id);
    return static_cast<std::size_t>(step - steps.begin());
}

std::optional<std::string> BattleGuideManager::getNextGuideID(std::string_view id) const
{
    const auto& steps = _script.guidebattleList;
    const std::size_t place = placeOf(steps, id);
    // With five steps, the id at index 2 gives index 3, the one at 4 gives 5 and so nothing, and
    // an unknown id gives index 1.
    const std::size_t next = place == steps.size() ? 1 : place + 1;
    return next < steps.size() ? std::optional(steps[next].id) : std::nullopt;
}

bool BattleGuideManager::isCanMove() const
{
    const auto& steps = _script.guidebattleList;
    const std::size_t now = placeOf(steps, _nowGuideID);
    // Both ends belong to the stretch in which the camera is led. Before the first step
    // _nowGuideID isn't found, and the camera follows the hero.
    return !app.isGuideBattle || now == steps.size() || now < placeOf(steps, "move_to_goddess") ||
           now > placeOf(steps, "move_to_hero");
}

bool BattleGuideManager::isCanSkillDo() const
{
    constexpr float fromTheGate = 5;
    const auto* const fight = dynamic_cast<BattleScene*>(loop().scenes.current());
    return app.isGuideBattle && fight && getNextGuideID(_nowGuideID) == "main_skill_1" &&
           fight->getHero()->x() - fight->getHeroEntry()->x() > fromTheGate;
}

// --- The end

void BattleGuideManager::guideBattleEnd()
{
    constexpr const char* title = "假战斗完成";
    mox().RData->setNEvent(title, "fake_battle_finish", title);
    // Cleared before the scene changes: from here on TOBATTLEGUIDEBYID ignores whatever the ending
    // fight still asks for.
    app.isGuideBattle = false;
    setGuideBattleDefault();
    sendHeroesHome();
    loop().scenes.replace(createLoginScene());
}

// The heroes of the opening battle were lent. They go, and the player's own line-up comes back.
void BattleGuideManager::sendHeroesHome()
{
    app.GameSession->emptyRecords();
    app.GameSession->getTroupe().loadFromFile();
}

void BattleGuideManager::setGuideBattleDefault()
{
    // Writes both places that isStartGuideBattle reads.
    loop().settings.set(due, 0);
    app.LocalConfig->update({{due, 0}});
}
