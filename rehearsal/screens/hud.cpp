#include "Arena.pb.h"
#include "Fight.pb.h"
#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/battle/CampaignStage.hpp"
#include "game/battle/EndlessStage.hpp"
#include "game/common/Random.hpp"
#include "game/hud/UIBattle.hpp"
#include "game/hud/UIBattleResult.hpp"
#include "game/hud/UIDialog.hpp"
#include "game/hud/pvpBattleresult.hpp"
#include "game/player/GameData.hpp"
#include "game/player/LineUp.hpp"
#include "rehearsal/screens/Features.hpp"

// A fight of a player who has come some way, with four mercenaries and their pet.
template <class Kind, class... Arguments>
static BattleScene& fight(Client& client, Arguments... arguments)
{
    client.enterCity(player()
                         .withLevel(40)
                         .withHero(1003, 3, 38)
                         .withHero(1004, 2, 30)
                         .withHero(1005, 4, 40)
                         .withHero(1006, 1, 12)
                         .withPet(9001));
    app.GameSession->setPVEFightCards(
        {.pet_id = 9001, .slave_type = {{1003, 1}, {1004, 2}, {1005, 3}, {1006, 4}}});
    Random::seed(1);
    const auto scene = make<BattleScene>(std::make_shared<Kind>(arguments...), make<UIBattle>());
    client.loop().scenes.replace(scene);
    client.pass(0.1);
    return *scene;
}

// Some seconds into it.
template <class Kind, class... Arguments>
static ScreenPath after(const char* name, double seconds, Arguments... arguments)
{
    return {name, [=](Client& client) {
                BattleScene& scene = fight<Kind>(client, arguments...);
                if (UIDialog* const story = scene.hud().find<UIDialog>("")) story->remove();
                scene.hud().countDown({&scene, [] {}});
                client.pass(seconds);
            }};
}

std::vector<ScreenPath> hudScreens()
{
    return {};
}
