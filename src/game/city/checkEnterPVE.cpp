/*
 * Leads from the city to the campaign behind a covering effect. The session is told where the
 * player came from before the map is opened, so the map can read it while it is being built.
 */
#include "game/city/checkEnterPVE.hpp"

#include "game/App.hpp"
#include "game/common/Sounds.hpp"
#include "game/pieces/Effect.hpp"

void checkEnterPVE(Screen& opener, std::function<void()> open)
{
    using namespace Consts;
    app.Effect->addBattleSceneEffect(
        {&opener, [open = std::move(open)] {
             GameSession& session = *app.GameSession;
             session.setPVEEnterStageType(PVEEnterStageType::MAINSCENE);
             // The map goes on to the next stage by itself.
             if (session.getEnterMainScentype() != BackToMainScene::NextSection)
                 session.setEnterMainScentype(BackToMainScene::MainScenEnterStage);
             // The map must stand before the clouds are taken away, or the city would show
             // through.
             open();
             app.Effect->removeBattleSceneEffect();
             playMusic("audio/battle_daditu.mp3", true);
         }});
}
