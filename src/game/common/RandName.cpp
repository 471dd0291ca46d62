/*
 * Reads two lists of names, divided by "|", at construction, and joins one random entry of each. A
 * file that can't be read counts as empty text.
 */
#include "game/common/RandName.hpp"

#include "engine/Loop.hpp"
#include "game/common/Random.hpp"
#include "game/common/Utils.hpp"

static std::vector<std::string> namesOf(const char* file)
{
    return split(engine::loop().files.read(file).value_or(""), "|");
}

void RandName::load_names()
{
    familyNames_ = namesOf("familyname.txt");
    firstNames_ = namesOf("firstname.txt");
}

static std::string drawn(const std::vector<std::string>& names)
{
    if (names.empty()) return {};
    // Both ends can be drawn, hence the minus 1: ten names give 0 to 9.
    return names[static_cast<std::size_t>(Random::between(0, static_cast<int>(names.size()) - 1))];
}

std::string RandName::rand()
{
    return drawn(familyNames_) + drawn(firstNames_);
}
