#pragma once

#include "engine/Node.hpp"

// The bar over a figure's head. The hit points belong to the figure; this only shows them.
class LifeBar : public engine::Node
{
public:
    // Its own side's bars are green.
    explicit LifeBar(bool ours) : ours_(ours) {}

    void setPercent(float percent) { percent_ = percent; }

protected:
    void draw(engine::Painter& painter) override;

private:
    bool ours_;
    float percent_ = 100;
};
