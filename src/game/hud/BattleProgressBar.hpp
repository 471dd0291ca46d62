#pragma once

#include "engine/Node.hpp"

class BattleScene;

// The whole field as a strip, with a mark for everybody on it, so that the player sees what comes
// from beyond the screen's edge.
class BattleProgressBar : public engine::Node
{
public:
    BattleProgressBar(BattleScene& fight, engine::Size size);

protected:
    void draw(engine::Painter& painter) override;

private:
    BattleScene& _fight;
};
