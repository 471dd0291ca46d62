/*
 * Sorts the looks of items, runes, skills, effects and some heroes into pictures for the
 * interface. Entries for the common sheet gather in one object, which goes to the workshop in a
 * single call at the end, while the dimmed variants and the effect marks are handed over at once
 * as pictures of their own. What belongs in the sheet must therefore be entered before that last
 * call.
 */
#include "Icons.hpp"

static json dimmed(const std::string& icon)
{
    return icon + " 0 0.1 0.75";
}

void addIcons(Workshop& workshop, const json& looks)
{
    json icons = json::object();
    using Add = std::function<void(const std::string& name, const std::string& icon)>;
    const auto each = [&looks](const char* kind, const Add& add) {
        // A kind that the tables lack is passed over; looking it up in a const object without this
        // test would be undefined.
        if (!looks.contains(kind)) return;
        for (const auto& [name, look] : looks[kind].items()) add(name, look["body"]);
    };
    each("item", [&](const std::string& name, const std::string& icon) {
        icons[name] = icon;
        workshop.addPicture("canjuan_unlock/" + name, dimmed(icon), 90);
    });
    each("rune", [&](const std::string& name, const std::string& icon) {
        icons[name] = {
            {"box", "rune"}, {"icon", icon}, {"scale", 0.56}, {"size", 200}}; // seen large
    });
    each("skill", [&](const std::string& name, const std::string& icon) {
        icons[name] = {{"box", "spell"}, {"icon", icon}, {"scale", 0.66}};
        icons["yuan_" + name] = {{"box", "medal"}, {"icon", icon}, {"scale", 0.58}, {"size", 104}};
        // "fire.png" becomes "fire" and so "fire_unlock.png"; a name without a dot stays whole, as
        // substr then takes everything.
        const std::string stem = name.substr(0, name.rfind('.'));
        workshop.addPicture("icon/skill_unlock/" + stem + "_unlock.png",
                            {{"box", "spell"},
                             {"fill", {"#c9c9c2", "#8d8d86"}},
                             {"icon", dimmed(icon)},
                             {"scale", 0.66}},
                            90);
    });
    each("effect", [&](const std::string& name, const std::string& icon) {
        workshop.addPicture("effect/buff/" + name + ".png", icon, 56);
    });
    // A model without a look is left out of the sheet.
    for (const std::string model : {"008", "044", "045"}) // rank lists show players by occupation
        if (looks.contains("hero") && looks["hero"].contains(model))
            icons["hero_" + model + "_thumbnail_m.png"] = {{"box", "portrait"},
                                                           {"icon", looks["hero"][model]["body"]},
                                                           {"scale", 0.84},
                                                           {"size", 100}};
    workshop.addSheet("ui/icons.plist", {{"size", 90}, {"pictures", icons}});
}
