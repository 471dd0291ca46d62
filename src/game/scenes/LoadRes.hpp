#pragma once

#include "game/scenes/LoadResourceScene.hpp"
#include "game/scenes/Screen.hpp"

#include <functional>
#include <memory>
#include <string>

// Loads a handful of pictures, sounds and figures at once, where the few frames that this takes are
// not seen. What is missing is said on the console and counts as well. For a scene's worth of them
// see LoadResourceScene.
class LoadRes : public Screen
{
public:
    // The layout has the bar, which stays unseen unless somebody shows it.
    static std::shared_ptr<LoadRes> create(const std::string& layout)
    {
        return make<LoadRes>(layout);
    }
    explicit LoadRes(const std::string& layout);

    // Takes the images, music, sound effects and armatures of the table.
    void LoadResource(const ResourceTable& table, std::function<void()> finished);

private:
    void start(std::function<void()> item, const std::string& picture = {});
    void countWhenRead(const std::string& picture);
    void count();

    std::function<void()> finished_;
    int total_ = 0;
    int loaded_ = 0;
};
