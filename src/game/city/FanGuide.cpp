/*
 * Plays the introduction of the city's fans of buttons as a chain of timed steps.
 * doNewHandBtnGuide() dresses the buttons up, with golden pictures and signs for the levels, and
 * starts unfold() at the first fan. unfold() shows one fan and schedules itself for the next; past
 * the last one finish() undoes the dressing and reports the arrival to the tutorial.
 */
#include "game/city/FanGuide.hpp"

#include "engine/Button.hpp"
#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"
#include "game/city/CityDoors.hpp"
#include "game/city/MainScene.hpp"
#include "game/common/Consts.hpp"
#include "game/guide/Guides.hpp"

#include <fmt/format.h>

#include <vector>

struct Fan
{
    const char* building;
    std::vector<const char*> buttons;
    double readable; // seconds once all of it is there
};
// The order is that of the introduction, for the fans as for the buttons inside them. setGolden()
// also goes by this table, so a button listed here has to exist among the doors.
static const std::vector<Fan> fans{
    {"main_operation_icon", {"main_troup_icon", "main_skill_icon", "main_star_icon"}, 1},
    {"main_PVP_icon",
     {"main_arena_icon", "main_JY_icon", "main_TT_icon", "main_Hell_icon", "main_guild_icon"},
     3},
    {"main_WB_icon", {"main_WB_icon"}, 1}};

static constexpr struct
{
    const char* button;
    int level;
} levels[]{{"main_arena_icon", Consts::LevelToOpenSystem::arena},
           {"main_JY_icon", Consts::LevelToOpenSystem::elite_dungeon},
           {"main_TT_icon", 25},
           {"main_Hell_icon", 20},
           {"main_guild_icon", 20},
           {"main_WB_icon", Consts::LevelToOpenSystem::world_boss}};

// While they are introduced the buttons are golden.
static void setGolden(const CityDoors& doors, bool golden)
{
    for (const Fan& fan : fans)
        for (const char* const key : fan.buttons) {
            Button& button = *doors.fanButton(key);
            // The picture follows from the button's name: one named "main_arena_icon" gets
            // "main_arena_icon2.png" while golden and "main_arena_icon.png" afterwards.
            button.setPictures(loop().pictures.frame(button.name() + (golden ? "2.png" : ".png")));
        }
}

static void showLevels(const CityDoors& doors)
{
    for (const auto& [key, level] : levels) {
        Button& button = *doors.fanButton(key);
        const Vec2 place{button.size().width / 2 - 5, 133};
        // Both pictures go to the same place, the background first and the number after it.
        for (const std::string& picture :
             {std::string("main_icon_level_bg.png"), fmt::format("main_icon_lv{}.png", level)})
            button.add(make<Sprite>(loop().pictures.frame(picture))).setPosition(place);
    }
}

static void finish(MainScene& city)
{
    city.unVisibleBtn();
    setGolden(city.doors(), false);
    // Takes off the two pictures from showLevels(), and with them any other child that the button
    // has.
    for (const auto& one : levels) city.doors().fanButton(one.button)->removeAllChildren();
    TOGUIDEBYTOUCH(GuidePhase::arrived);
}

static void unfold(MainScene& city, std::size_t number)
{
    city.unVisibleBtn();
    if (number == fans.size()) return finish(city);
    const Fan& fan = fans[number];
    // The fan is captured by reference, which holds because the table is static and outlives the
    // timers.
    city.doors().showIconShining(fan.building, [&city, &fan, number] {
        double wait = 0;
        for (const char* const key : fan.buttons) {
            // One button starts when the one before it is done. With five of them they start at 0,
            // 1, 2, 3 and 4 times popInSeconds, and the next fan follows after 5 times that plus
            // the 3 seconds for reading.
            city.after(wait, [&city, key] { CityDoors::popIn(*city.doors().fanButton(key)); });
            wait += CityDoors::popInSeconds;
        }
        city.after(wait + fan.readable, [&city, number] { unfold(city, number + 1); });
    });
}

void doNewHandBtnGuide(MainScene& city)
{
    TOGUIDEBYTOUCH(GuidePhase::tapped);
    setGolden(city.doors(), true);
    showLevels(city.doors());
    unfold(city, 0);
}
