#pragma once

#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Node.hpp"
#include "engine/ProgressBar.hpp"

// How much of a headquarters is left, over its roof.
class EntryBar : public engine::Node
{
public:
    explicit EntryBar(int max);

    void setHp(int hp);

private:
    const int max_;
    engine::ProgressBar& bar_;
    engine::Image& plate_; // behind numbers that are wider than the bar
    engine::Label& text_;
};
