#pragma once

#include <string>
#include <vector>

// Makes names for new heroes and for passers-by in the city: a family name and a given name.
class RandName
{
public:
    RandName() { load_names(); }

    // Empty when the game came without names.
    std::string rand();

private:
    void load_names();

    std::vector<std::string> familyNames_;
    std::vector<std::string> firstNames_;
};
