#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace define {

// A value of a role as its table gives it: a number, or a range "a|b" from which a whole number is
// drawn anew each time a battle asks. A row may also leave it out, which is not the same as 0.
class Range
{
public:
    Range() = default;
    Range(double number) : low_(number), high_(number), given_(true) {}
    Range(double low, double high) : low_(low), high_(high), given_(true) {}

    bool given() const { return given_; }
    double low() const { return low_; }
    double high() const { return high_; }
    // For all who don't draw. 0 where nothing is given.
    operator double() const { return low_; }

    static Range parse(std::string_view text);
    std::string text() const;

private:
    double low_ = 0;
    double high_ = 0;
    bool given_ = false;
};

// How far a skill reaches along one axis, in tiles ahead of its caster: "1,5" is from one to five,
// "3" is from three behind to three ahead.
struct Reach
{
    double from = 0;
    double to = 0;

    bool covers(double distance) const { return from <= distance && distance <= to; }

    static Reach parse(std::string_view text);
    std::string text() const;
};

// How many of which: goods or pieces by their ids, as in "130001|3&130002|1".
struct Amount
{
    int id = 0;
    int num = 0;
};
struct Amounts : std::vector<Amount>
{
    static Amounts parse(std::string_view text);
    std::string text() const;
};

// A line of what the player gets.
struct Reward
{
    int type = 0; // pb::DefineRewardItem::Type
    int id = 0;   // of what the type says; nothing for coins and the like
    int num = 0;
    std::string name;
    int chance = 100; // in percent, where not everybody gets it

    static void columns(auto& row, auto&& column)
    {
        column("type", row.type);
        column("id", row.id, 0);
        column("num", row.num, 1);
        column("name", row.name);
        column("chance", row.chance, 100);
    }
};

} // namespace define
