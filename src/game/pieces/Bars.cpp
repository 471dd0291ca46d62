/*
 * Animates progress bars, either once to a given percentage or as experience that runs through
 * several levels. ExperienceBar takes its state from show; grow then adds to coming_, and step
 * works that off one level at a time, each finished run starting the next. A coming_ above 0 also
 * means that a run is under way.
 */
#include "game/pieces/Bars.hpp"

#include "game/App.hpp"
#include "game/pieces/NumberText.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

using namespace engine;

static constexpr double fillSeconds = 0.4;
static constexpr int growTag = 1;

void showBar(Widget& bar, const std::string& text, double percent)
{
    bar.get<Label>("bar_label").setText(text);
    auto& fill = bar.get<ProgressBar>("bar");
    // A run that is still going would pull the same bar towards its old goal.
    fill.stopActions(growTag);
    fill.run(easeOut(progressTo(fillSeconds, static_cast<float>(std::clamp(percent, 0., 100.))), 2),
             growTag);
}

ExperienceBar::ExperienceBar(Widget& bar, Label* level)
    : widget_(bar),
      bar_(bar.get<ProgressBar>("bar")),
      levelLabel_(level)
{}

ExperienceBar::~ExperienceBar()
{
    // The bar lives on, and the run's last action would call into this object after its end.
    bar_.stopActions(growTag);
}

void ExperienceBar::show(int role, int level, int exp)
{
    bar_.stopActions(growTag);
    role_ = role;
    level_ = level;
    exp_ = exp;
    coming_ = 0;
    // The whole is kept at 1 or more, even where a level's maximum is 0.
    bar_.setPercent(exp_, std::max(app.GameSession->getCurrentLevelMaxExp(role_, level_), 1));
    write();
}

void ExperienceBar::grow(int gained)
{
    const bool running = coming_ > 0;
    coming_ += gained;
    // A run under way picks up the larger coming_ at its next step, so a second one must not
    // start.
    if (!running) step();
}

// As far as this level reaches, then the next one. At the last there is nothing to gain.
void ExperienceBar::step()
{
    const int whole = app.GameSession->getCurrentLevelMaxExp(role_, level_);
    // With 80 of 100 and 50 to come, this step takes 20. The level rises, and the next step has
    // the other 30.
    const int now = std::min(coming_, whole - exp_);
    if (now <= 0 || level_ >= Consts::MaxLevel) {
        coming_ = 0;
        return;
    }
    const auto arrive = [this, now, whole] {
        coming_ -= now;
        exp_ += now;
        if (exp_ == whole) {
            ++level_;
            exp_ = 0;
            // Before write, which fills the bar again if the new level is the last.
            bar_.setPercent(0);
        }
        write();
        step();
    };
    const auto percent = 100 * static_cast<float>(exp_ + now) / static_cast<float>(whole);
    bar_.run(sequence(progressTo(fillSeconds, percent), call(arrive)), growTag);
}

void ExperienceBar::write()
{
    const bool atLast = level_ >= Consts::MaxLevel;
    const int whole = app.GameSession->getCurrentLevelMaxExp(role_, level_);
    widget_.get<Label>("bar_label")
        .setText(atLast ? "" : addStringSpace(exp_) + "/" + addStringSpace(whole));
    if (atLast) bar_.setPercent(100);
    if (levelLabel_) levelLabel_->setText(std::to_string(level_));
}
