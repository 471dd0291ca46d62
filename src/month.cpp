/*
 * Prints the heading, then forks a process for each of three players, who live through the same
 * days side by side and write their rows to the same screen. In each process a Resident plays on a
 * Client and hands over evening after evening; an evening becomes a row and feeds Pace, whose
 * verdict follows as the last line of the run. The parent returns once they have all ended.
 */
#include "month.hpp"

#include "bench/Silence.hpp"
#include "rehearsal/Resident.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <sys/wait.h>
#include <unistd.h>

namespace {

// The name is also that of the player's folder of records. Minutes count for each sitting: two of
// 30 make the hour of the second player.
const Resident::Habits players[] = {
    {.name = "quarter", .hours = {21}, .minutes = 15},
    {.name = "hour", .hours = {12, 21}, .minutes = 30},
    {.name = "pays", .hours = {12, 21}, .minutes = 30, .pays = true}};

// Goes on to be seen while all else that is printed is not.
struct Table
{
    std::FILE* const screen = fdopen(dup(STDOUT_FILENO), "w");

    void print(const std::string& text)
    {
        std::fputs(text.c_str(), screen);
        // Row by row, so that the rows of three processes mix as whole lines.
        std::fflush(screen);
    }
};

// The same widths as in the rows, but with > because fmt sets text to the left and numbers to the
// right. The last column of a row, its trouble, has no heading.
constexpr const char* head =
    "{:8} {:>3} {:>5} {:>6} {:>6} {:>5} {:>6} {:>5} {:>7} {:>7} {:>7} {:>5} {:>7} {:>8} {:>8}\n";

void print(Table& table, const std::string& name, const Resident::Evening& day)
{
    table.print(fmt::format(
        "{:8} {:3} {:5} {:6} {:6} {:5} {:6} {:5} {:7} {:7} {:7} {:5} {:7} {:8} {:8} {}\n", name,
        day.day, day.level, day.quests, day.stages, day.defeats, day.skills, day.books, day.missing,
        day.helpers, day.friends, day.stars, day.clothes, day.coins, day.diamonds, day.trouble));
}

// What the month is measured by: for how long nothing moved on that was not complete yet, and
// whether there was still something to be won at its end.
class Pace
{
public:
    void follow(const Resident::Evening& day)
    {
        constexpr int allSkills = 60;
        if (day.isOver && !over_) over_ = day.day;
        // Counts the evenings in a row without a change. A change starts again from 0, and what is
        // complete leaves the count as it is. Quests of 4, 4, 4 and 7 give 0, 1, 2 and 0, so the
        // longest is 2.
        const auto wait = [](Pause& pause, int now, bool complete) {
            pause.now = now == pause.last || complete ? pause.now + !complete : 0;
            pause.last = now;
            pause.longest = std::max(pause.longest, pause.now);
        };
        wait(story_, day.quests, day.isOver);
        wait(skills_, day.skills, day.skills == allSkills);
        grown_.push_back(day.skills + day.helpers + day.friends + day.stars + day.clothes);
    }
    std::string text() const
    {
        constexpr std::size_t lately = 3;
        // After 30 evenings this is the sum of the 27th, at index 26, so the difference covers the
        // last three. With three evenings or fewer it counts from nothing.
        const int before = grown_.size() > lately ? grown_[grown_.size() - 1 - lately] : 0;
        const std::string end = over_ ? fmt::format("over on day {}", over_) : "not over";
        return fmt::format("the story is {}, and stood still for {} days at most, skills for {}; "
                           "{} steps in the last three days",
                           end, story_.longest, skills_.longest, grown_.back() - before);
    }

private:
    struct Pause
    {
        int last = 0, now = 0, longest = 0;
    };
    Pause story_, skills_;
    int over_ = 0;
    std::vector<int> grown_; // all that he raises, evening by evening
};

// What somebody who has just been given some money can do with it in one evening.
void splurge(Table& table, const std::filesystem::path& record)
{
    constexpr int diamonds = 1200;
    if (!std::filesystem::exists(record)) return;
    Client client(player().withRecord(record).withDiamonds(diamonds));
    const int before = client.player().info().level();
    const int after = Resident(client, {}).splurge();
    table.print(fmt::format("{} diamonds lead from level {} to {} in an evening\n", diamonds,
                            before, after));
}

void live(const Resident::Habits& habits, const std::filesystem::path& folder, int days)
{
    // Has to come before Silence, as it needs a copy of the output that can still be seen.
    Table table;
    const Silence silence;
    // An empty folder stays empty: joined with the name it would become a folder in the working
    // directory.
    const std::filesystem::path records = folder.empty() ? folder : folder / habits.name;
    {
        Client client;
        client.enterCity();
        Pace pace;
        Resident(client, habits, records).live(days, [&](const Resident::Evening& day) {
            print(table, habits.name, day);
            pace.follow(day);
        });
        table.print(fmt::format("{}: {}\n", habits.name, pace.text()));
    }
    if (!habits.pays && !folder.empty()) splurge(table, records / "17.player");
}

} // namespace

void playMonth(const std::vector<std::string>& asked)
{
    const std::filesystem::path folder = asked.empty() ? "" : asked[0];
    const int days = asked.size() > 1 ? std::stoi(asked[1]) : 30;
    fmt::print(
        "Of the story: quests, stages, and defeats on the way. Of the main hero: levels of\n"
        "his six skills, the books he has had, and those that the next step lacks. Levels of his\n"
        "mercenaries' skills; pets, with levels of goddesses and runes. Of his company: stars,\n"
        "and steps of strength.\n");
    fmt::print(head, "", "day", "level", "quests", "stages", "lost", "skills", "books", "missing",
               "helpers", "friends", "stars", "clothes", "coins", "diamonds");
    // What is left in the buffer would be copied by each fork and printed again when the child
    // exits.
    std::fflush(stdout);
    for (const Resident::Habits& habits : players)
        if (fork() == 0) {
            live(habits, folder, days);
            // Without this the child would go on with the loop and fork players of its own.
            std::exit(0);
        }
    while (wait(nullptr) > 0) {
    }
}
