/*
 * Runs the loading steps from a timer, one per call, and moves the start screen's bar after each.
 * The constructor appends `done` as the last step, so that it runs under the same catch as the
 * others. next_ both picks the step and yields the percentage. The nodes are looked up by name
 * anew each time and may be missing, since a step can replace the scene.
 */
#include "game/boot/Loader.hpp"

#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/ProgressBar.hpp"

#include <fmt/format.h>

#include <algorithm>

using namespace engine;

// How far the light and the point stand ahead of the bar's end.
static constexpr float lightAhead = 25;
static constexpr float pointAhead = 10;

template <class T = Node>
static T* part(const char* name)
{
    Scene* const scene = loop().scenes.current();
    return scene ? scene->find<T>(name) : nullptr;
}

Loader::Loader(std::vector<App::Step> steps, std::function<void()> done,
               std::function<void()> failed)
    : steps_(std::move(steps)),
      failed_(std::move(failed))
{
    steps_.push_back({"its first scene", std::move(done)});
    if (Node* const button = part("MainLayerPlayButton")) button->setVisible(false);
    for (const char* const name :
         {"MainLayerLoadingBarBackground", "MainLayerClippingNode", "MainLayerLoadingPercentage"})
        if (Node* const one = part(name)) one->setVisible(true);
    frames_ = loop().timers.start(nullptr, 0, Tick([this] { step(); }));
}

Loader::~Loader()
{
    frames_.cancel();
}

void Loader::step()
{
    if (next_ == steps_.size()) {
        frames_.cancel();
        return;
    }
    const App::Step& current = steps_[next_];
    try {
        current.run();
    } catch (const std::exception&) {
        fmt::print("the game can't be loaded without {}\n", current.what);
        reportFailure();
        // Stopped before failed_ is called; next_ stays where it is, so a live timer would run the
        // same step again.
        frames_.cancel();
        if (auto* const label = part<Label>("MainLayerLoadingPercentage"))
            label->setText("加载失败，请重新启动游戏");
        if (failed_) failed_();
        return;
    }
    ++next_;
    const std::size_t count = steps_.size() - 1; // the end is seen by itself
    // Rounded up: of 3 steps the first gives (100 + 2) / 3 = 34 and the third 100. After `done` it
    // would be 134, hence the min.
    show(static_cast<int>(std::min<std::size_t>(100, (next_ * 100 + count - 1) / count)));
}

void Loader::show(int percent) const
{
    auto* const bar = part<ProgressBar>("MainLayerLoadingBar");
    if (!bar) return;
    bar->setPercent(static_cast<float>(percent - 2));
    const float end = bar->size().width * static_cast<float>(percent) / 100;
    // The light's x is its left edge, so half its width comes off to set its middle 25 past the
    // end.
    if (Node* const light = bar->find("MainLayerLoadingBarLight"))
        light->setPosition(end - light->size().width / 2 + lightAhead, light->y());
    if (Node* const point = bar->find("MainLayerLoadingBarPoint"))
        point->setPosition(end + pointAhead, point->y());
    if (auto* const label = part<Label>("MainLayerLoadingPercentage"))
        label->setText(fmt::format("{}%", percent));
}
