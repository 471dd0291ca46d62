#pragma once

#include <string>
#include <vector>

class EquipInfo;
namespace engine {
class Label;
}

// One of the one or two numbers that a piece of equipment is there for.
struct EquipValue
{
    std::string caption;
    double value = 0;
    double next = 0;   // what one more level adds
    bool rate = false; // kept in hundredths of a percent

    // As short as it can be written: 12.5 or 1.5%.
    std::string text() const { return write(value); }
    std::string nextText() const { return next == 0 ? "" : "+" + write(next); }

private:
    std::string write(double number) const;
};

std::vector<EquipValue> equipValues(const EquipInfo& piece);

// From which level on a hero may wear it. A label says so in red to those of a lower one.
int neededLevel(const EquipInfo& piece);
void showNeededLevel(engine::Label& label, const EquipInfo& piece, int level);
