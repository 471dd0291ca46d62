#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// How a section's row describes its battlefield. The row keeps packed texts; they are read and
// written here and nowhere else. A flaw in one of them is thrown as a define::Flaw.
namespace define {

struct Section;

// A rectangle of the map in points, by its lower left corner: "x,y,width,height".
struct Area
{
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    static Area parse(std::string_view text);
    std::string text() const;
};

// What one side defends: "model|name|area|icons|hp".
struct Headquarters
{
    std::string model; // nobody reads these two
    std::string name;
    Area location;
    int icons = 0; // hearts that its bar is made of
    int hp = 0;

    static Headquarters parse(std::string_view text);
    std::string text() const;
};

// Monsters of one kind that come together:
// "type|delay|monster=amount|interval|location|line|corner".
struct Wave
{
    enum class Type
    {
        Immediately = 1,            // with the start of the fight
        PrevEnemiesDied,            // when the wave before it is gone
        PrevEnemiesProduced,        // when all of that has come
        PrevEnemiesDiedAndProduced, // on whichever of the two is first
    };

    Type type = Type::Immediately;
    double delay = 0;   // seconds after that
    int monster_id = 0; // its card
    int amount = 1;
    double interval = 0;          // seconds from one to the next; 0 for all at once
    std::optional<Area> location; // the enemy's headquarters, if there is none
    int enemyLineIndex = 1;       // the road they take, and the corner they begin at
    int enemyLinePos = 0;

    static Wave parse(std::string_view text);
    std::string text() const;
};

// All that come, joined by "&".
struct Waves : std::vector<Wave>
{
    static Waves parse(std::string_view text);
    std::string text() const;
};

// A line of the story around a fight: "when|number|speaker|"text"".
struct DialogLine
{
    static constexpr int afterVictory = 3; // all others are spoken before the fight

    int dialog_env = 0;
    int dialog_order = 0;        // they are spoken as they are written, whatever this says
    std::string dialog_rolename; // "main", or "hero_" and a model's number
    std::string dialog_info;

    static DialogLine parse(std::string_view text);
};

struct Dialog : std::vector<DialogLine>
{
    static Dialog parse(std::string_view text);
    Dialog spoken(bool afterVictory) const;
};

struct StagePlan
{
    Headquarters hero;
    Headquarters enemy;
    Area heroBirth;
    Waves waves;
    Dialog dialog;

    static StagePlan read(const Section&);
};

} // namespace define
