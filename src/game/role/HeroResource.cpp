/*
 * Maps a hero's model number to the extra armatures that the hero needs in a battle. The table is
 * built on the first call and then only read. Callers get a reference into it, so nothing is
 * copied.
 */
#include "game/role/HeroResource.hpp"

#include <map>

const std::vector<std::string_view>& HeroResource::effective(int model)
{
    // The views point at string literals and the map is static, so both the returned list and its
    // paths stay valid until the program ends.
    static const std::map<int, std::vector<std::string_view>> armatures{
        {3, {"bullet/hero_003/hero_003_skill_1"}},
        {5,
         {"bullet/hero_005/hero_005_attack_1_1", "bullet/hero_005/hero_005_attack_1_2",
          "bullet/hero_005/hero_005_attack_1_3"}},
        {8,
         {"bullet/hero_008/hero_008_skill2", "bullet/hero_008/hero_008_skill3",
          "bullet/hero_008/hero_008_skill4"}},
        {14, {"bullet/hero_014/hero_014_skill_2"}},
        {15,
         {"bullet/hero_015/hero_015_attack_1_2", "bullet/hero_015/hero_015_attack_1_3",
          "bullet/hero_015/hero_015_skill_1"}},
        {20, {"bullet/hero_020/hero_020_attack_1_1"}},
        {21, {"bullet/hero_021/hero_021_skill_1"}},
        {44,
         {"bullet/hero_044/hero_044_hit", "bullet/hero_044/hero_044_skill2",
          "bullet/hero_044/hero_044_skill3", "bullet/hero_044/hero_044_skill4"}},
        {45,
         {"bullet/hero_045/hero_045_skill1", "bullet/hero_045/hero_045_skill2",
          "bullet/hero_045/hero_045_skill3", "bullet/hero_045/hero_045_skill4",
          "bullet/hero_045/hero_045_attack1", "bullet/hero_045/hero_045_attack2"}},
        {47, {"effect/goldencoin/goldencoin"}},
        {48, {"effect/goldencoin/goldencoin"}},
        {49, {"effect/goldencoin/goldencoin"}},
    };
    // Models without a row share this empty list, so that a reference can be returned for them too
    // and callers need no null check.
    static const std::vector<std::string_view> none;
    const auto found = armatures.find(model);
    return found == armatures.end() ? none : found->second;
}
