#pragma once

#include "game/battle/Stage.hpp"

#include <functional>
#include <string>

// Under this key the section that is on the level editor's screen stands among the others.
inline constexpr const char* testSection = "__1000000__test";

// One fight of a series, as its lines in the result file tell of it.
struct TestRun
{
    int number = 1; // in its series
    int batch = 0;  // entries of the batch that have begun; 0 without one
    int requested = 1;
    int speed = 5;
    std::string stage_id;
    std::string my_base;
    std::string enemy_base;
    std::string enemy_army;
    std::string rout;
    int hero = 0; // role id
    int level = 1;
    std::string slaves; // empty if none go along
};

// A designer's try of a stage. No server hears of it; it leads back to the editor.
class TestStage : public Stage
{
public:
    // `ended` hears what went wrong with the result, or nothing. Without it none is written.
    using Ended = std::function<void(const std::string& problem)>;
    TestStage(Party party, TestRun run, Ended ended);

    std::string music() const override { return ""; }
    void enter(BattleScene& scene) override;
    void onReady() override;
    void update(double seconds) override;
    void report(const Outcome& outcome) override;
    bool showsStars() const override { return false; }
    bool endless() const override;
    void leadOut() const override;
    void leftAlone() override {} // a series may take all night
    // Nobody stops a series, but a try in the older editor may never end by itself.
    bool mayPause() const override;

private:
    void showPlaces();
    std::string resultOf(const Outcome& outcome) const;

    TestRun _run;
    Ended _ended;
    int _ticks = 0;
};
