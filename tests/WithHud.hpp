#pragma once

#include "game/Huds.hpp"
#include "game/battle/BattleHud.hpp"

#include <gtest/gtest.h>

// While such a test runs, every fight gets this HUD in the place of its own.
template <class Hud>
class WithHud : public testing::Test
{
protected:
    WithHud()
    {
        for (auto& [name, makeHud] : huds()) makeHud = [] { return engine::make<Hud>(); };
    }
    ~WithHud() override { huds() = own_; }

private:
    const std::map<std::string_view, std::function<std::shared_ptr<BattleHud>()>> own_ = huds();
};
