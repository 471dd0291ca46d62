#pragma once

#include "game/scenes/Screen.hpp"

#include <functional>
#include <memory>
#include <string>

// How much there is of something, and how much there can be: an icon, two numbers, a bar and a
// button that gets more.
class dataBar : public Screen
{
public:
    // Both pictures are frames of loaded sheets.
    static std::shared_ptr<dataBar> create(const std::string& icon, const std::string& bar,
                                           std::function<void()> add);
    dataBar(const std::string& icon, const std::string& bar, std::function<void()> add);

    void setAddEnable(bool enabled);
    void setBtnVisible(bool visible);
    // Without its bar it shows only what there is.
    void setPBVisible(bool visible);

    void setNowNumber(int value);
    void setMaxNumber(int value);
    void addNowNumber(int amount) { setNowNumber(now_ + amount); }
    void delNowNumber(int amount) { setNowNumber(now_ - amount); }
    void addMaxNumber(int amount) { setMaxNumber(max_ + amount); }
    void delMaxNumber(int amount) { setMaxNumber(max_ - amount); }

    void update();

private:
    int now_ = 0;
    int max_ = 0;
    bool showsBar_ = true;
};
