#pragma once

#include "rehearsal/Household.hpp"
#include "rehearsal/Storyline.hpp"

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

// Somebody who lives with the game day by day. He follows the story for as long as he has time and
// energy, makes the best of what he has won, and comes back the next day. Whatever he hasn't
// mastered yet he fights out; the rest he sweeps or plays with half an eye.
class Resident : public Storyline
{
public:
    struct Habits
    {
        std::string name;
        std::vector<int> hours; // at which he comes, each day
        int minutes = 0;        // that he stays each time
        bool pays = false;
    };
    // How far he was when he went to bed.
    struct Evening
    {
        int day = 0;
        int level = 0;
        bool isOver = false; // the story
        int quests = 0;      // of it, rewarded
        int stages = 0;      // of the story, won
        int defeats = 0;
        int skills = 0;  // of the main hero: levels
        int missing = 0; // books, for the next of them
        int books = 0;   // that he has had so far
        int helpers = 0; // levels of his mercenaries' skills
        int friends = 0; // pets, and levels of goddesses and runes
        int stars = 0;   // of his line-up
        int clothes = 0; // levels of strength, of all that is worn
        int coins = 0;
        int diamonds = 0;
        std::string trouble; // that stopped him
    };
    using Tell = std::function<void(const Evening&)>;

    // His record is saved for each level that he reaches, if there is a folder for it.
    Resident(Client& client, Habits habits, std::filesystem::path records = {});

    void live(int days, const Tell& tell);
    // Spends all his diamonds on growing, without a break. Returns his level after that.
    int splurge();

private:
    struct Over
    {};

    void rest(int energy) override;
    bool fight(int stage, bool again) override;
    Battle battle(int stage, bool again) override;
    void takeHeart() override;
    int practiceStage() const override;

    void enter();
    void leave();
    bool isTired() const;
    void playElite();
    void duel();
    bool maySweep(int stage);
    void save();
    Evening evening() const;

    const Habits habits_;
    const std::filesystem::path records_;
    Household household_;
    Tell tell_;
    std::int64_t born_ = 0; // at the midnight before
    double came_ = 0;
    int days_ = 0;
    int told_ = 0;
    int meals_ = 0;   // paid for today
    int defeats_ = 0; // in the story
    int losses_ = 0;
    int kept_ = 0; // his level when he last looked after his things
    std::uint32_t fights_ = 0;
    bool splurges_ = false;
    std::string trouble_;
};
