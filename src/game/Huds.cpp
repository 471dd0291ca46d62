/*
 * Maps the name of a battle overlay to a function that makes a new one, so that a fight can choose
 * its overlay by text.
 */
#include "game/Huds.hpp"

#include "game/arena/UIArenaBattle.hpp"
#include "game/camp/HeavenGateBattle.hpp"
#include "game/hud/UIBattle.hpp"
#include "game/tower/HeavenRushTowerBattle.hpp"
#include "game/worldboss/UIWBBattle.hpp"

std::map<std::string_view, std::function<std::shared_ptr<BattleHud>()>>& huds()
{
    // Built on the first call; callers share this one map and can change it.
    static std::map<std::string_view, std::function<std::shared_ptr<BattleHud>()>> all{
        {"UIBattle", [] { return engine::make<UIBattle>(); }},
        {"UIArenaBattle", [] { return engine::make<UIArenaBattle>(); }},
        {"UIWBBattle", [] { return engine::make<UIWBBattle>(); }},
        {"HeavenRushTowerBattle", [] { return engine::make<HeavenRushTowerBattle>(); }},
        {"HeavenGateBattle", [] { return engine::make<HeavenGateBattle>(); }},
    };
    return all;
}
