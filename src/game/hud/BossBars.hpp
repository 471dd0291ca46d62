#pragma once

#include "engine/Widget.hpp"
#include "game/role/RoleRef.hpp"

#include <array>
#include <memory>
#include <vector>

class BattleScene;

// The hit points of bosses, from the moment they come into view: one large bar, and small ones in
// columns below it. Whoever is off screen is pointed to.
class BossBars
{
public:
    // The widgets are the HUD's, which outlives this.
    BossBars(engine::Widget& hud, BattleScene& fight);

    void onSpawn(RoleSprite& monster);
    void update(); // once a tick

private:
    static constexpr int columns = 6;
    static constexpr int rows = 6;

    struct Boss
    {
        RoleRef role;
        bool large = false;
        engine::Widget* bar = nullptr; // once it has been seen
        int place = -1;                // of a small bar
    };

    void open(Boss& boss);
    engine::Widget* takeLarge() const;
    engine::Widget* takePlace(Boss& boss);
    void close(const Boss& boss);
    void pointTo(const RoleSprite* boss);

    engine::Widget& _hud;
    BattleScene& _fight;
    std::vector<Boss> _bosses; // in the order in which they came
    std::array<engine::Widget*, columns * rows> _places{};
};
