#include "game/Huds.hpp"

#include "game/battle/BattleHud.hpp"

std::map<std::string_view, std::function<std::shared_ptr<BattleHud>()>>& huds()
{
    static std::map<std::string_view, std::function<std::shared_ptr<BattleHud>()>> all{};
    return all;
}
