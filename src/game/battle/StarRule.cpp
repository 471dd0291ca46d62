/*
 * Decides by draw type and win type what the stars of a stage depend on, and words those rules for
 * the player. starDemands takes the list that starRulesOf returns and keeps its order.
 */
#include "game/battle/StarRule.hpp"

#include "game/common/Consts.hpp"

#include <fmt/format.h>
#include <fmt/ranges.h>

std::vector<StarRule> starRulesOf(const PlayerSectionInfo& section)
{
    const bool storms = section.getWinType() == Consts::StageWinType::Attack;
    switch (section.getDrawType()) {
    case Consts::StageDrawType::PRIMARY:
        if (storms) return {StarRule::time, StarRule::health};
        return {StarRule::base};
    case Consts::StageDrawType::BOSS: return {StarRule::base, StarRule::time};
    default: return {};
    }
}

// With an empty list only the heading is left.
std::string starDemands(const PlayerSectionInfo& section, const std::vector<StarRule>& rules)
{
    std::vector<std::string> demands;
    for (const StarRule rule : rules) switch (rule) {
        case StarRule::base: demands.emplace_back("己方主城毫发无伤"); break;
        case StarRule::time:
            // Half of the stage's playing time: 180 seconds give 90.
            demands.push_back(fmt::format("在{}秒内获胜", section.getPlaySecond() / 2));
            break;
        case StarRule::health: demands.emplace_back("主角生命高于九成"); break;
        }
    return fmt::format("三星条件：{}", fmt::join(demands, "，"));
}
