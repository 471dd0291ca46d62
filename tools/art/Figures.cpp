#include "Figures.hpp"

#include "Names.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

// All rigs it stands on, the plainest first; movements of the same name replace each other.
static json wholeRig(const json& rigs, const std::string& name)
{
    const json& own = rigs.at(name);
    if (!own.contains("on")) return own;
    json rig = wholeRig(rigs, own["on"]);
    json& movements = rig["movements"];
    for (const json& movement : own["movements"]) {
        const auto same = std::ranges::find_if(
            movements, [&](const json& one) { return one["name"] == movement["name"]; });
        if (same == movements.end())
            movements.push_back(movement);
        else
            *same = movement;
    }
    return rig;
}

static void stretch(json& from, double size)
{
    if (!from.contains("at")) return;
    for (json& part : from["at"]) part = double(part) * size;
}

json armature(const json& rigs, const std::string& rig, const std::string& name, double size)
{
    json figure = json::parse(replaced(wholeRig(rigs, rig).dump(), "$", name));
    figure["name"] = name;
    for (json& bone : figure["bones"]) stretch(bone, size);
    for (json& movement : figure["movements"]) {
        for (auto& [bone, keys] : movement["keys"].items())
            for (json& key : keys) stretch(key, size);
        for (const json& bone : figure.value("hidden", json::array()))
            if (!movement["keys"].contains(bone))
                movement["keys"][std::string(bone)] = {{{"frame", 0}, {"opacity", 0}}};
    }
    figure.erase("hidden");
    return figure;
}

namespace {

// What somebody needs besides his picture to stand on his own feet and to hold his weapon. Whoever
// has no colour for them has none: most animals have legs of their own.
struct Build
{
    json dress = json::object(); // for all of his pictures
    bool cut = false;            // flat, at the waist
    std::string foot, hand;
};

// In the recipe's lists the longest part of a picture's name that fits counts.
json listed(const json& list, const std::string& code)
{
    json found;
    size_t longest = 0;
    for (const auto& [part, value] : list.items())
        if (code.find(part) != std::string::npos && part.size() >= longest)
            found = value, longest = part.size();
    return found;
}

Build buildOf(const Artist& artist, const json& common, const std::string& code)
{
    const Color dark{0.1, 0.05, 0.15, 1};
    const auto shoe = [&](const Color& of) { return colorText(of.mixed(dark, 0.4)); };
    const auto torso = [](const char* kind, const json& color) {
        json dress;
        dress["torso"][kind] = color;
        return dress;
    };
    const std::string skin = listed(common["skins"], code);
    if (const json cloth = listed(common["heads"], code); !cloth.is_null())
        return {torso("cloth", cloth), true, shoe(parseColor(cloth)), skin};
    if (const json fur = listed(common["beasts"], code); !fur.is_null())
        return {torso("fur", fur), false, shoe(parseColor(fur)), fur};
    const Canvas bare = artist.emoji(code);
    if (const json dress = listed(common["things"], code); !dress.is_null())
        return {dress, false, shoe(bare.mean(0.3, 0.5, 0.7, 0.9)), ""};
    const bool wide = !listed(common["busts"], code).is_null();
    if (!wide && bare.mean(0, 0.97, 1, 0.99).alpha < 0.75) return {};
    return {json::object(), true, shoe(bare.mean(0.3, 0.86, 0.7, 0.98)), skin};
}

// What is made for one model, whose number names its files.
class Figure
{
public:
    Figure(Workshop& workshop, const json& recipe, const std::string& model, const json& look)
        : workshop_(workshop),
          recipe_(recipe),
          common_(recipe.at("figure")),
          name_("hero_" + model),
          folder_("hero/" + model + "/"),
          look_(look),
          size_(look.value("size", 1.0)),
          worn_(common_["worn"].contains(look.value("weapon", ""))),
          build_(buildOf(workshop.artist(), common_, look.at("body"))),
          grip_(listed(common_["grips"], look.value("weapon", "")))
    {
        if (model.starts_with("90") && build_.dress.contains("torso") &&
            build_.dress["torso"].contains("fur"))
            build_.dress["torso"]["collar"] = "#e0483a"; // pets belong to somebody
    }

    // `stem` is the armature's files' without what tells them apart; its last part is its name.
    void addArmature(const std::string& stem, const std::string& rig)
    {
        const std::string name = stem.substr(stem.rfind('/') + 1);
        const double size = double(common_["size"]) * size_;
        const bool armed = look_.contains("weapon") && !worn_;
        const bool walks = rig != "building" && !build_.foot.empty();
        const bool holds = armed && !build_.hand.empty() && !grip_.is_null();
        json torso = body(walks ? size - lift * size_ : size);
        torso["hem"] = walks && build_.cut;
        json pictures{{name + "_body.png", torso}};
        if (walks) pictures[name + "_foot.png"] = limb(boot, 30 * size_, build_.foot);
        if (holds) pictures[name + "_hand.png"] = limb(fist, 21 * size_, build_.hand);
        if (armed) pictures[name + "_weapon.png"] = weapon(size * 0.56);
        const std::string own = look_.contains("shot") ? "shot" : armed ? "weapon" : "body";
        pictures[name + "_shot.png"] = icon(own.c_str(), 46 * size_);
        pictures[name + "_strike.png"] = icon(own.c_str(), 92);
        workshop_.addSheet(stem + "_main1.plist", {{"pictures", pictures}});

        json figure = armature(recipe_["rigs"], rig, name, size_);
        for (json& bone : figure["bones"]) {
            const std::string part = bone["name"];
            if ((part == "weapon" && !armed) || (part == "hand" && !holds) ||
                (part.ends_with("_foot") && !walks))
                bone.erase("picture");
            if (part == "weapon" && !grip_.is_null()) bone["anchor"] = {grip_[0], grip_[1]};
            if (part == "torso" && walks) bone["at"] = {0, lift * size_};
            if (part == "shadow" || part == "ring") bone["scale"] = {size_, size_};
        }
        const json file{{"sheets", {"hero/common.plist", stem + "_main1.plist"}},
                        {"armatures",
                         {figure, armature(recipe_["rigs"], "shot", name + "_shot"),
                          armature(recipe_["rigs"], "strike", name + "_strike"),
                          armature(recipe_["rigs"], "wave", name + "_wave")}}};
        workshop_.addText(stem + ".ExportJson", file.dump());
        workshop_.addText(stem + "_main.ExportJson", file.dump());
    }

    void addPortraits()
    {
        addPortrait(folder_ + name_ + "_thumbnail_s.png", 72);
        addPortrait(folder_ + name_ + "_thumbnail_m.png", 100);
        addPortrait(folder_ + name_ + "_thumbnail_l.png", 140);
        addPortrait(folder_ + name_ + "_icon.png", 100);
        addMedal(folder_ + name_ + "_icon_yuan.png", 100);
        addPortrait("hero/small/" + name_ + ".png", look_.contains("sky") ? 200 : 150);
        workshop_.addPicture("hero/half/" + name_ + ".png", body(384));
        workshop_.addPicture("hero/vertical/" + name_ + ".png",
                             look_.contains("sky") ? atHome() : standing(340));
        if (!look_.contains("sky"))
            workshop_.addPicture("hero/tall/" + name_ + ".png", standing(452));
    }

    void addPetPictures()
    {
        json card = body(256);
        if (card.contains("torso")) card["torso"]["feet"] = true;
        json grey = card;
        grey["icon"] = std::string(look_["body"]) + " 0 0 0.8";
        addPortrait("pet/icon/tt_90" + name_.substr(6) + ".png", 150);
        workshop_.addPicture("pet/pet_half/" + name_ + "_card.png", card);
        workshop_.addPicture("pet/pet_unlock/" + name_ + "_card.png", grey);
    }

    // One of her looks, to lie in a frame.
    void addForm()
    {
        workshop_.addPicture("hero/goddess_form/" + name_ + "_goddess.png",
                             {{"size", 140},
                              {"layers",
                               {{{"box", "flat"}, {"radius", 10}, {"fill", look_.at("sky")}},
                                {{"rays", "#ffffff48"}, {"count", 10}, {"radius", 66}},
                                inside(body(1), {70, 74}, 112)}}});
    }

    // Who isn't known yet: her shape, and the thing she is known by.
    void addSecret()
    {
        json shape = inside(body(1), {100, 98}, 176);
        shape.update({{"shape", "#c77fae"}, {"edge", {"#fff6fb", 4}}});
        json sign = inside(icon("weapon", 1), {152, 152}, 78);
        sign["edge"] = {"#ffffff", 3};
        workshop_.addPicture("hero/secret/" + name_ + ".png",
                             {{"size", 200},
                              {"layers",
                               {{{"glow", "#ff9cc070"}, {"radius", 100}},
                                shape,
                                {{"text", "?"}, {"at", {100, 84}}, {"size", 80}},
                                sign}}});
    }

private:
    // How high its feet hold a torso.
    static constexpr double lift = 13;

    json icon(const char* part, double size) const
    {
        const std::string code = look_.at(part);
        bool mirror = false;
        for (const json& one : common_["mirrored"]) mirror |= one == code;
        return {{"icon", code}, {"tight", size}, {"mirror", mirror}};
    }

    json weapon(double size) const
    {
        json picture = icon("weapon", size);
        if (!grip_.is_null()) picture["lean"] = grip_[2];
        return picture;
    }

    // Who wears a hat or glasses has them on in all pictures.
    json body(double size) const
    {
        json picture = icon("body", size);
        if (look_.contains("tint")) picture["tint"] = look_["tint"];
        picture.update(build_.dress);
        if (worn_)
            picture["wears"].push_back(
                json::array({look_["weapon"], common_["worn"][std::string(look_["weapon"])]}));
        return picture;
    }

    static constexpr const char* boot = "M 13 8 L 27 8 C 30 14 31 20 31 27 C 31 30 29 31 27 31 L 6 "
                                        "31 C 0 31 0 24 5 21 C 10 18 12 15 13 8 Z";
    static constexpr const char* fist =
        "M 16 2 C 24 2 30 8 30 16 C 30 24 24 30 16 30 C 8 30 2 24 2 16 C 2 8 8 2 16 2 Z";

    static json limb(const char* path, double size, const std::string& color)
    {
        const Color own = parseColor(color);
        return {
            {"size", std::ceil(size)},
            {"unit", 32},
            {"path", path},
            {"strokes", json::array({json::array({colorText(own.mixed({0, 0, 0, 1}, 0.35)), 2})})},
            {"fill", {colorText(own.mixed({1, 1, 1, 1}, 0.25)), color}}};
    }

    // A hero's rarity shows in the colour behind him.
    std::string ground(const char* otherwise) const
    {
        return look_.contains("rank") ? fmt::format("rank_{}", look_["rank"].get<int>())
                                      : otherwise;
    }

    void addPortrait(const std::string& file, int size)
    {
        json figure = inside(body(1), {size * 0.5, size * 0.53}, size * 0.8);
        if (!build_.cut) figure.erase("torso"); // an animal's face is enough
        json back{{"box", ground("portrait")}};
        if (look_.contains("sky")) back["fill"] = look_["sky"];
        workshop_.addPicture(
            file,
            {{"size", size},
             {"layers",
              {back, {{"rays", "#ffffff48"}, {"count", 10}, {"radius", size * 0.46}}, figure}}});
    }

    void addMedal(const std::string& file, int size)
    {
        json picture = body(1);
        picture.erase("tight");
        if (!build_.cut) picture.erase("torso");
        picture.update({{"box", "medal"}, {"size", size}, {"scale", 0.82}});
        if (look_.contains("sky")) picture["fill"] = look_["sky"];
        workshop_.addPicture(file, picture);
    }

    // One layer of a larger picture.
    static json inside(json picture, const std::pair<double, double>& at, double size)
    {
        picture.erase("tight");
        picture.update({{"at", at}, {"size", size}});
        return picture;
    }

    // Somebody of whom there is no more than a bust, on his own feet as in a fight.
    void addOnFeet(json& layers, double x, double ground) const
    {
        constexpr double size = 212, shoe = 70, ankle = 31;
        const Canvas bust = workshop_.artist().paint(body(size), 0);
        const double high = size * bust.height() / std::max(bust.width(), bust.height());
        for (const double side : {32, -32}) {
            json foot{{"path", boot}, {"at", {x + side, ground - shoe / 2 - side / 10}}};
            foot.update(limb(boot, shoe, build_.foot));
            layers.push_back(foot);
        }
        json torso = inside(body(1), {x, ground - ankle - high / 2}, size);
        torso["hem"] = true;
        layers.push_back(torso);
    }

    // The whole card: the figure before a light, with what it fights with.
    json standing(int height) const
    {
        const double y = height / 2.0;
        json layers{
            {{"box", ground("card")}, {"radius", 20}},
            {{"rays", "#ffffff60"}, {"at", {130, y}}, {"radius", 124}},
            {{"glow", "#fffbe0"}, {"at", {130, y}}, {"radius", 124}},
            {{"glow", "#00000070"}, {"at", {130, y + 132}}, {"radius", 110}, {"flat", 0.16}}};
        if (build_.cut && !build_.foot.empty())
            addOnFeet(layers, 130, y + 138);
        else
            layers.push_back(inside(body(1), {130, y + 20}, 220));
        if (look_.contains("weapon") && !worn_)
            layers.push_back(inside(weapon(1), {62, y + 92}, 92));
        return {{"size", {260, height}}, {"layers", layers}};
    }

    // Who has a sky of her own is shown below it, among the things she likes. These cards are seen
    // large.
    json atHome() const
    {
        const auto around = splitEmoji(look_.at("around"));
        const auto thing = [&](std::size_t which, double x, double y, double size, double turn) {
            return json{{"icon", around.at(which % around.size())},
                        {"at", {x, y}},
                        {"size", size},
                        {"turn", turn},
                        {"alpha", 0.9}};
        };
        json figure = inside(body(1), {195, 258}, 320);
        figure["edge"] = {"#ffffffc0", 4};
        return {{"size", {390, 510}},
                {"layers",
                 {{{"box", "card"}, {"fill", look_.at("sky")}, {"radius", 30}},
                  {{"rays", "#ffffff48"}, {"at", {195, 240}}, {"radius", 190}, {"count", 16}},
                  {{"glow", "#fffbe0d0"}, {"at", {195, 240}}, {"radius", 180}},
                  thing(0, 66, 92, 64, -14),
                  thing(1, 62, 236, 50, 10),
                  thing(2, 330, 214, 52, 12),
                  thing(0, 54, 394, 66, -8),
                  thing(0, 336, 394, 66, 8),
                  {{"glow", "#00000060"}, {"at", {195, 414}}, {"radius", 150}, {"flat", 0.16}},
                  figure,
                  inside(icon("weapon", 1), {318, 76}, 84)}}};
    }

    Workshop& workshop_;
    const json& recipe_;
    const json& common_;
    std::string name_;
    std::string folder_;
    const json& look_;
    double size_;
    bool worn_;
    Build build_;
    json grip_;
};

} // namespace

static void addGoddess(Workshop& workshop, const json& recipe, int type, json look)
{
    if (look.contains("badge")) look["weapon"] = look["badge"];
    look["size"] = 1.5; // she stands where a headquarters would
    Figure figure(workshop, recipe, std::to_string(950 + type), look);
    figure.addArmature(fmt::format("goddess/{0}/goddess_{0}", type), "goddess");
    figure.addPortraits();
    figure.addForm();
    figure.addSecret();
}

void addFigures(Workshop& workshop, const json& recipe, const json& heroes, const json& goddesses)
{
    for (const auto& [model, look] : heroes.items()) {
        Figure figure(workshop, recipe, model, look);
        const bool pet = model.starts_with("90");
        const char* const usual = pet ? "pet" : look.contains("shot") ? "shooter" : "fighter";
        figure.addArmature(fmt::format("hero/{0}/hero_{0}", model), look.value("rig", usual));
        figure.addPortraits();
        if (pet) figure.addPetPictures();
    }
    for (const auto& [type, look] : goddesses.items())
        addGoddess(workshop, recipe, std::stoi(type), look);
}
