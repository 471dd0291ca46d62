#pragma once

#include "engine/Label.hpp"
#include "engine/ProgressBar.hpp"

#include <string>

// Fills a copy of the fragment "bar", which runs to where it belongs.
void showBar(engine::Widget& bar, const std::string& text, double percent);

// The level and the experience of a hero. What a fight brings runs up before the player's eyes,
// through as many levels as it is worth. At the last level it is full and has no numbers.
class ExperienceBar
{
public:
    // The fragment "bar" and the label that says the level, if there is one. They outlive this.
    explicit ExperienceBar(engine::Widget& bar, engine::Label* level = nullptr);
    ~ExperienceBar();
    ExperienceBar(const ExperienceBar&) = delete;

    void show(int role, int level, int exp);
    void grow(int gained);

private:
    void step();
    void write();

    engine::Widget& widget_;
    engine::ProgressBar& bar_;
    engine::Label* levelLabel_;
    int role_ = 0;
    int level_ = 0;
    int exp_ = 0;
    int coming_ = 0; // experience that has yet to run in
};
