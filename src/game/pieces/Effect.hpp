#pragma once

#include "engine/Geometry.hpp"
#include "engine/Then.hpp"

#include <memory>
#include <optional>
#include <string>

namespace engine {
class Armature;
} // namespace engine

// The animations that several screens share. Each is put on the node it is given and goes when it
// has played; `then` hears of that.
class Effect
{
    using Node = engine::Node;
    using Then = engine::Then<>;

public:
    // --- The city
    void addHeroLevelUp(Node& hero, int level);
    // Clouds draw over the running scene while a heavy screen is built below them. `then` runs when
    // nothing is to be seen any more, or when everything is again.
    void addBattleSceneEffect(Then then);
    void removeBattleSceneEffect(Then then = {});

    // --- Battles
    // Counts on from `count` to `target`, which stays until the next call. The speed is 1 for
    // single steps.
    void comboNumber(int count, int target, Node& parent, float speed);
    // The glow of a world boss that has been found out, for whoever keeps it.
    std::shared_ptr<engine::Armature> getMoHuaAni();
    // The player's hero faces the boss. Small bosses are not introduced: `then` runs at once.
    void bossShowAnimation(std::optional<int> boss, Node& parent, Then then);
    // Who defends hears what else there is to do.
    void stratCountina(Node& parent, Then then, bool defends = false);
    void setXuanYunEffect(Node& battle, Then then);    // everybody is stunned
    void setJieXuanYunEffect(Node& battle, Then then); // and free again

    // --- Banners of the world boss
    void palyBossFinded_animation(Node& parent);
    void palyBosskilled_animation(Node& parent);
    void otherPalyBoss_animation(Node& parent, Then then);
    void playWorldBossTimeOutAnimation(Node& parent, Then then);
    void playWorldBossRunAwayAnimation(Node& parent, Then then);

    // --- Log-in. These stay with what they are on.
    void setLoginEffect(Node& parent);
    void setLoginStartBtnEffect(Node& button);

    // Lets go of an effect's pictures.
    void removeResoure(const std::string& sheet, const std::string& texture);
};
