#pragma once

#include "engine/Node.hpp"

// What is seen of a figure's hit points: a bar over its head, and numbers that rise from it. They
// belong to the figure; this only shows them.
class LifeBar : public engine::Node
{
public:
    // Its own side's bars are green.
    explicit LifeBar(bool ours) : ours_(ours) {}

    void setPercent(float percent) { percent_ = percent; }
    // White for damage, larger and yellow for critical hits, green for healing.
    void rise(int amount, bool critical);

protected:
    void draw(engine::Painter& painter) override;

private:
    bool ours_;
    float percent_ = 100;
};
