#pragma once

#include "rules/definitions/Values.hpp"

#include <string>
#include <vector>

namespace define {

// A goddess at one level, and what it takes to get there.
struct Goddess
{
    std::string name;
    std::string description;
    int model = 0; // number of her pictures
    Amounts material;
    std::vector<Amounts> form_material; // for each of her further forms

    std::string xz;   // her profile: star sign,
    std::string xx;   // blood group,
    std::string nl;   // age,
    std::string sr;   // birthday
    std::string sgtz; // and figure

    static std::string key(int level, int type)
    {
        return std::to_string(level).append(std::to_string(type));
    }

    static void columns(auto& row, auto&& column)
    {
        column("name", row.name);
        column("description", row.description);
        column("model", row.model);
        column("material", row.material);
        column("form_material", row.form_material);
        column("xz", row.xz);
        column("xx", row.xx);
        column("nl", row.nl);
        column("sr", row.sr);
        column("sgtz", row.sgtz);
    }
};

} // namespace define
