#include "game/common/RandName.hpp"

#include "engine/Loop.hpp"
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

std::string RandName::rand()
{
    const auto draw = [this](const std::vector<std::string>& names) {
        if (names.empty()) return std::string();
        return names[std::uniform_int_distribution<std::size_t>(0, names.size() - 1)(random_)];
    };
    const std::string family = draw(familyNames_);
    return family + draw(firstNames_);
}
