#pragma once

#include "engine/Widget.hpp"

// A spinner in the middle of the screen that takes every touch while the game waits, those of other
// fingers that are on something already as well. It always goes by `hide`: one that is only made
// invisible would still take them.
class LoadingStatus : public engine::Widget
{
public:
    LoadingStatus();

    // Goes with the next frame.
    void hide();
    // Takes only the spinner out of sight.
    void setVisible(bool visible) { spinner_.setVisible(visible); }

private:
    engine::Node& spinner_;
};
