#pragma once

#include "rehearsal/Client.hpp"
#include "rehearsal/RoughRoad.hpp"

#include <cstdint>
#include <functional>
#include <memory>
#include <random>
#include <string>
#include <vector>

// Plays without any idea of the game: it taps, drags and types at random on whatever is shown,
// leaves and comes back, logs in elsewhere, all on a rough road to the server. The same walk goes
// the same way every time.
class Monkey
{
public:
    struct Walk
    {
        std::uint32_t seed = 1;
        int steps = 2000;
        // Begun with, and again and again: one of screenPaths(), or else any of those whose names
        // begin like this. Without one it is at home in the city.
        std::string screen = {};
    };
    // In place of a screen: a device that has never seen the game, with all that leads a new
    // player. Now and then he does what he is told.
    static constexpr const char* firstStart = "FirstStart";

    using Tell = std::function<void(const std::string&)>;

    // Every step is told before it is taken.
    Monkey(Walk walk, Tell tell);

    // Plays until something is found that must never be, and says what: an error, a screen from
    // which nothing leads on, or belongings that differ from the server's. Nothing after all steps.
    std::string play();

private:
    struct Trick;

    bool isNewcomer() const { return walk_.screen == firstStart; }
    void begin();
    void openScreen();
    void watchFight();
    void beLed();
    void step();
    void tapWidget();
    void tapAnywhere();
    void drag();
    void pinch();
    void write();
    void pressKey();
    void wait();
    void leave();
    void rest();
    void letPass(double seconds, double frame);
    void enterCity();
    void registerNewcomer();
    void startAgain();
    void changeRoad();
    void useOtherDevice();

    std::string findFault();
    std::string checkBalance();
    void findWayOn();
    void tryEverything();
    void haveGoodDay();

    template <class List>
    const auto& oneOf(const List& list)
    {
        return list[static_cast<std::size_t>(between(0, static_cast<int>(std::size(list)) - 1))];
    }
    int between(int low, int high) { return std::uniform_int_distribution<>(low, high)(luck_); }
    engine::Vec2 somewhere();
    engine::Vec2 somewhereOn(const engine::Node& node);
    void tap(engine::Vec2 at, double seconds);
    void tell(const std::string& what);

    const Walk walk_;
    const Tell tell_;
    std::mt19937 luck_;
    Client client_;
    RoughRoad road_;
    int step_ = 0;
    bool registered_ = false; // the newcomer has an account
    int failuresBefore_ = 0;
    std::weak_ptr<const void> city_; // that the player stands in
    std::string deadEnd_;            // where no way on was found
};
