/*
 * Works out the numbers a piece of equipment is shown with, and the level needed to wear it.
 * equipValues picks the attributes by the piece's type, reads them from the strengthening row of
 * its level and from the row one level higher, and keeps the difference as what the next level
 * adds. Missing rows give an empty list or a 0, not an error.
 */
#include "game/bag/EquipValues.hpp"

#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/player/EquipInfo.hpp"
#include "game/player/GameData.hpp"

#include <fmt/format.h>

#include <map>

std::string EquipValue::write(double number) const
{
    // Ten significant digits without trailing zeros. A rate of 150 becomes 1.5%, a plain 12.5
    // stays 12.5.
    return rate ? fmt::format("{:.10g}%", number / 100) : fmt::format("{:.10g}", number);
}

// Armour stands for the mean of both defences.
static double valueOf(const define::EquipStrengthen& row, const std::string& name)
{
    const auto read = [&row](const std::string& attribute) {
        const double* const value = row.attributes.find(attribute);
        return value ? *value : 0;
    };
    // An attribute the row lacks counts as 0. With base_arm 30 and base_mr 20, armour is 25.
    return name == "armour" ? (read("base_arm") + read("base_mr")) / 2 : read(name);
}

std::vector<EquipValue> equipValues(const EquipInfo& piece)
{
    struct Shown
    {
        const char* caption;
        const char* attribute;
        bool rate = false;
    };
    namespace Type = Consts::EquipType;
    static const std::map<int, std::vector<Shown>> shown{
        {Type::Weapon, {{"攻", "base_pa"}}},
        {Type::Clothes, {{"血", "base_hp"}}},
        {Type::Shoes, {{"防", "armour"}}},
        {Type::Ring, {{"暴击", "base_cs", true}, {"抗暴", "base_tgs", true}}},
        {Type::Nicklace, {{"闪避", "base_avo", true}, {"命中", "base_hit", true}}}};

    const auto kind = shown.find(piece.getEquipType());
    const define::EquipStrengthen* const now = piece.getDefineStrenthenByID();
    if (kind == shown.end() || !now) return {};
    // The row is found through the piece's level, so a copy is raised by one. Where no higher row
    // exists, next stays 0 and its text empty.
    EquipInfo stronger = piece;
    ++stronger.level;
    const define::EquipStrengthen* const next = stronger.getDefineStrenthenByID();

    std::vector<EquipValue> values;
    for (const auto& [caption, attribute, rate] : kind->second) {
        // A weapon for Magic shows base_ma under the same caption, but only if its row has that
        // attribute.
        const bool magic = piece.getEquipType() == Type::Weapon &&
                           piece.getEquipRoleType() == Consts::Occupation::Magic &&
                           now->attributes.find("base_ma");
        const std::string name = magic ? "base_ma" : attribute;
        const double value = valueOf(*now, name);
        values.push_back({caption, value, next ? valueOf(*next, name) - value : 0, rate});
    }
    return values;
}

int neededLevel(const EquipInfo& piece)
{
    const define::Equip* const row = piece.getDefineByID();
    return row ? row->card_level : 0;
}

void showNeededLevel(engine::Label& label, const EquipInfo& piece, int level)
{
    constexpr engine::Color plain{107, 61, 28, 255}, tooHigh{200, 40, 30, 255};
    const int needed = neededLevel(piece);
    label.setText(fmt::format("{}级可穿", needed));
    // An equal level is enough: with 20 needed, 20 is plain and 19 is red.
    label.setColor(level < needed ? tooHigh : plain);
}
