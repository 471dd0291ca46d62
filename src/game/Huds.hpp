#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string_view>

class BattleHud;

// What lies over a fight, by the name of its class. Stages say which one they want.
std::map<std::string_view, std::function<std::shared_ptr<BattleHud>()>>& huds();
