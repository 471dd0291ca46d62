#include "month.hpp"

#include "bench/Silence.hpp"
#include "rehearsal/Resident.hpp"

#include <fmt/format.h>

#include <cstdio>
#include <filesystem>
#include <sys/wait.h>
#include <unistd.h>

namespace {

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
        std::fflush(screen);
    }
};

constexpr const char* head =
    "{:8} {:>3} {:>5} {:>6} {:>6} {:>5} {:>6} {:>5} {:>7} {:>5} {:>7} {:>8} {:>8}\n";

void print(Table& table, const std::string& name, const Resident::Evening& day)
{
    table.print(fmt::format("{:8} {:3} {:5} {:6} {:6} {:5} {:6} {:5} {:7} {:5} {:7} {:8} {:8} {}\n",
                            name, day.day, day.level, day.quests, day.stages, day.defeats,
                            day.skills, day.books, day.missing, day.stars, day.clothes, day.coins,
                            day.diamonds, day.trouble));
}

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
    Table table;
    const Silence silence;
    const std::filesystem::path records = folder.empty() ? folder : folder / habits.name;
    {
        Client client;
        client.enterCity();
        Resident(client, habits, records).live(days, [&](const Resident::Evening& day) {
            print(table, habits.name, day);
        });
    }
    if (!habits.pays && !folder.empty()) splurge(table, records / "17.player");
}

} // namespace

void playMonth(const std::vector<std::string>& asked)
{
    const std::filesystem::path folder = asked.empty() ? "" : asked[0];
    const int days = asked.size() > 1 ? std::stoi(asked[1]) : 30;
    fmt::print("Of the story: quests, stages, and defeats on the way. Of the main hero: levels of\n"
               "his six skills, the books he has had, and those that the next step lacks. Of his\n"
               "company: stars, and steps of strength.\n");
    fmt::print(head, "", "day", "level", "quests", "stages", "lost", "skills", "books", "missing",
               "stars", "clothes", "coins", "diamonds");
    std::fflush(stdout);
    for (const Resident::Habits& habits : players)
        if (fork() == 0) {
            live(habits, folder, days);
            std::exit(0);
        }
    while (wait(nullptr) > 0) {
    }
}
