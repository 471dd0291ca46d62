/*
 * Turns a hero's card into seven numbers and writes them into a block of labels and bars.
 * attributesOf brings three differently built sources, the hero's own totals, its equipment and
 * its next star, into one HeroAttributes. Two tables, bars and rates, tie each number to its
 * widgets by a pointer to member, and the sums as well as both drawing functions run over these
 * tables. A number that stood in neither table would be neither added up nor shown.
 */
#include "game/pieces/Attributes.hpp"

#include "engine/Label.hpp"
#include "engine/ProgressBar.hpp"
#include "game/common/Consts.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/player/CardInfo.hpp"

#include <fmt/format.h>

#include <cmath>

using namespace engine;

// One of the bars, and how full it is.
struct Bar
{
    const char* label;
    const char* bonus;
    const char* bar;
    // Names the field rather than holding a value, so one row serves the hero's own numbers and
    // the additions alike.
    double HeroAttributes::*value;
    // Gets the rounded down total of own value and addition, and gives the bar's fill in percent.
    double (*percent)(double value);
};
static constexpr Bar bars[]{{"BitmapLabel_atk", "equip_add_1", "debri_pb_fg_1",
                             &HeroAttributes::atk, Consts::AttPercent::one_atk},
                            {"BitmapLabel_def", "equip_add_2", "debri_pb_fg_2",
                             &HeroAttributes::def, Consts::AttPercent::one_def},
                            {"BitmapLabel_hp", "equip_add_3", "debri_pb_fg_3", &HeroAttributes::hp,
                             Consts::AttPercent::one_hp}};

// One of the rates, which are kept in hundredths of a percent.
struct Rate
{
    const char* label;
    const char* bonus;
    double HeroAttributes::*value;
};
static constexpr Rate rates[]{{"BitmapLabel_cs", "BitmapLabel_cs_e", &HeroAttributes::crt},
                              {"BitmapLabel_rcs", "BitmapLabel_rcs_e", &HeroAttributes::tgs},
                              {"BitmapLabel_avo", "BitmapLabel_avo_e", &HeroAttributes::avo},
                              {"BitmapLabel_hit", "BitmapLabel_hit_e", &HeroAttributes::hit}};

// A template because the sources are different types that share the names of defence and rates.
// Their names for health and attack differ, as in end_hp and endHp, so the caller passes those in.
template <class Values>
static HeroAttributes attributesOf(const CardInfo& card, const Values& values, double health,
                                   double physical, double magical)
{
    // The card's role decides which attack counts: a magic hero shows the magical one, all others
    // the physical one.
    const bool magic = card.define.role_type == Consts::Occupation::Magic;
    return {.hp = health,
            .atk = magic ? magical : physical,
            .def = values.endDef,
            .crt = values.base_cs,
            .hit = values.base_hit,
            .tgs = values.base_tgs,
            .avo = values.base_avo};
}

HeroAttributes ownAttributes(const CardInfo& card)
{
    const AttributeTotals own = card.getSlavesAttibutesValues();
    return attributesOf(card, own, own.end_hp, own.end_pa, own.end_ma);
}

HeroAttributes wornAttributes(const CardInfo& card)
{
    const EquipBonus worn = card.getEquipAttributeValues();
    return attributesOf(card, worn, worn.endHp, worn.endPa, worn.endMa);
}

HeroAttributes ownAndWornAttributes(const CardInfo& card)
{
    // Starts from the hero's own numbers and adds the equipment's field by field, through the
    // tables.
    HeroAttributes all = ownAttributes(card);
    const HeroAttributes worn = wornAttributes(card);
    for (const Bar& row : bars) all.*row.value += worn.*row.value;
    for (const Rate& row : rates) all.*row.value += worn.*row.value;
    return all;
}

HeroAttributes nextStarAttributes(const CardInfo& card)
{
    const StarBonus gain = card.getUpStarAttributeValues();
    HeroAttributes added = attributesOf(card, gain, gain.endHp, gain.endPa, gain.endMa);
    // Halving brings the sum back to the scale of one value: 30 and 30 arrive as 60 and leave as
    // 30.
    added.def /= 2; // armour and magic resistance were added up
    return added;
}

static std::int64_t whole(double value)
{
    // Rounds down, not towards zero: 2.9 gives 2, and -0.5 gives -1.
    return static_cast<std::int64_t>(std::floor(value));
}

static std::string shortest(double value)
{
    // Up to 14 significant digits without trailing zeros, which hides the noise of binary
    // fractions: 0.1 + 0.2 is written as 0.3.
    return fmt::format("{:.14g}", value);
}

static std::string bonusText(double value, bool grouped)
{
    // Nothing is written for a zero. A grouped bonus is cut to a whole number, so 0.4 vanishes
    // there, while the plain form writes +0.4.
    if (value == 0 || (grouped && whole(value) == 0)) return "";
    return "+" + (grouped ? addStringSpace(whole(value)) : shortest(value));
}

void showAttributes(Widget& block, const HeroAttributes& own, const HeroAttributes& added,
                    AttackBonus attack)
{
    for (const Bar& row : bars) {
        const double value = own.*row.value;
        const double more = added.*row.value;
        // Defence and health are grouped whatever the caller asks; only the attack follows the
        // parameter.
        const bool grouped = row.value != &HeroAttributes::atk || attack == AttackBonus::grouped;
        block.get<Label>(row.label).setText(addStringSpace(whole(value)));
        block.get<Label>(row.bonus).setText(bonusText(more, grouped));
        // The bar rounds after adding, the labels before: 10.6 and 5.6 are written as 10 and +5,
        // but the bar is filled for 16.
        block.get<ProgressBar>(row.bar).setPercent(
            static_cast<float>(row.percent(std::floor(value + more))));
    }
    for (const Rate& row : rates) {
        const double more = added.*row.value;
        // Dividing by 100 gives percent. The own rate has one decimal, the bonus keeps its digits:
        // 1234 becomes 12.3% here and +12.34% below.
        block.get<Label>(row.label).setText(fmt::format("{:.1f}%", own.*row.value / 100));
        block.get<Label>(row.bonus).setText(more == 0 ? ""
                                                      : fmt::format("+{}%", shortest(more / 100)));
    }
}

void showUnknownAttributes(Widget& block)
{
    for (const Bar& row : bars) {
        block.get<Label>(row.label).setText("???");
        // Cleared as well, so that no bonus stays from a hero that the block showed before.
        block.get<Label>(row.bonus).setText("");
        block.get<ProgressBar>(row.bar).setPercent(100);
    }
    for (const Rate& row : rates) {
        block.get<Label>(row.label).setText("??%");
        block.get<Label>(row.bonus).setText("");
    }
}
