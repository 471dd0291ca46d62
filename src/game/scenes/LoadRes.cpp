/*
 * Turns a table into items that each wait a frame, run under a guard and then count, the last one
 * removing the screen and calling `finished_`. An item with a picture looks again frame by frame
 * until the picture is no longer being read. `total_` has to be set before the first item counts,
 * since the percentage and the end both depend on it.
 */
#include "game/scenes/LoadRes.hpp"

#include "engine/Guard.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/ProgressBar.hpp"

#include <cmath>

static constexpr float lightAhead = 25;

LoadRes::LoadRes(const std::string& layout) : Screen(layout)
{
    setVisible(false);
    get("guangying").setVisible(false);
}

void LoadRes::LoadResource(const ResourceTable& table, std::function<void()> finished)
{
    finished_ = std::move(finished);
    loaded_ = 0;
    total_ = static_cast<int>(table.image.size() + table.audio.size() + table.effect.size() +
                              table.armature.size());
    // One empty item stands in for an empty table; without it `count` would not run and `finished`
    // would not be called.
    if (total_ == 0) {
        total_ = 1;
        start([] {});
    }
    for (const std::string& path : table.image)
        start([path] { loop().pictures.preload(path); }, path);
    for (std::size_t i = 0; i < table.audio.size(); ++i) start([] {}); // read while it plays
    for (const std::string& path : table.effect) start([path] { loop().sound.preload(path); });
    for (const auto& one : table.armature) start([one] { loop().armatures.load(one.json); });
}

void LoadRes::start(std::function<void()> item, const std::string& picture)
{
    afterFrames(1, [this, item = std::move(item), picture] {
        guard(item);
        countWhenRead(picture);
    });
}

void LoadRes::countWhenRead(const std::string& picture)
{
    if (loop().pictures.reading(picture))
        afterFrames(1, [this, picture] { countWhenRead(picture); });
    else
        count();
}

void LoadRes::count()
{
    // Of 3 items the first gives 33.3, shown as 34% because it is rounded up; the third gives 100.
    const float percent = 100 * static_cast<float>(++loaded_) / static_cast<float>(total_);
    get<Label>("LOAD_NUM").setText(std::to_string(static_cast<int>(std::ceil(percent))) + "%");
    auto& bar = get<ProgressBar>("LOAD_BAR");
    bar.setPercent(percent);
    Node& light = get("guangying");
    light.setVisible(true);
    light.setPosition(bar.size().width * percent / 100 - light.size().width / 2 + lightAhead,
                      light.y());
    if (loaded_ < total_) return;
    remove();
    finished_();
}
