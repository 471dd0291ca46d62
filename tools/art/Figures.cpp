#include "Figures.hpp"

#include "Names.hpp"

#include <fmt/format.h>

#include <algorithm>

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
          worn_(common_["worn"].contains(look.value("weapon", "")))
    {}

    // `stem` is the armature's files' without what tells them apart; its last part is its name.
    void addArmature(const std::string& stem, const std::string& rig)
    {
        const std::string name = stem.substr(stem.rfind('/') + 1);
        const double size = double(common_["size"]) * size_;
        const bool armed = look_.contains("weapon") && !worn_;
        json pictures{{name + "_body.png", body(size)}};
        if (armed) pictures[name + "_weapon.png"] = icon("weapon", size * 0.56);
        const std::string own = look_.contains("shot") ? "shot" : armed ? "weapon" : "body";
        pictures[name + "_shot.png"] = icon(own.c_str(), 46 * size_);
        pictures[name + "_strike.png"] = icon(own.c_str(), 92);
        workshop_.addSheet(stem + "_main1.plist", {{"pictures", pictures}});

        json figure = armature(recipe_["rigs"], rig, name, size_);
        for (json& bone : figure["bones"]) {
            if (bone["name"] == "weapon" && !armed) bone.erase("picture");
            if (bone["name"] == "shadow" || bone["name"] == "ring") bone["scale"] = {size_, size_};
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
        addPortrait(folder_ + name_ + "_icon_yuan.png", 100, "medal");
        addPortrait("hero/small/" + name_ + ".png", look_.contains("sky") ? 200 : 100);
        workshop_.addPicture("hero/half/" + name_ + ".png", body(256));
        workshop_.addPicture("hero/vertical/" + name_ + ".png",
                             look_.contains("sky") ? atHome() : standing());
    }

    void addPetPictures()
    {
        json grey = body(256);
        grey["icon"] = std::string(look_["body"]) + " 0 0 0.8";
        addPortrait("pet/icon/tt_90" + name_.substr(6) + ".png", 100);
        workshop_.addPicture("pet/pet_half/" + name_ + "_card.png", body(256));
        workshop_.addPicture("pet/pet_unlock/" + name_ + "_card.png", grey);
    }

    void addForm() { addPortrait("hero/goddess_form/" + name_ + "_goddess.png", 130, "medal"); }

private:
    json icon(const char* part, double size) const
    {
        const std::string code = look_.at(part);
        bool mirror = false;
        for (const json& one : common_["mirrored"]) mirror |= code == one;
        return {{"icon", code}, {"tight", size}, {"mirror", mirror}};
    }

    // Who wears a hat or glasses has them on in all pictures.
    json body(double size) const
    {
        json picture = icon("body", size);
        if (look_.contains("tint")) picture["tint"] = look_["tint"];
        if (worn_)
            picture["wears"] = {look_["weapon"], common_["worn"][std::string(look_["weapon"])]};
        return picture;
    }

    void addPortrait(const std::string& file, int size, const char* style = "portrait")
    {
        json picture = body(1);
        picture.erase("tight");
        picture.update({{"box", style}, {"size", size}, {"scale", 0.82}});
        if (look_.contains("sky")) picture["fill"] = look_["sky"];
        workshop_.addPicture(file, picture);
    }

    // The whole card: the figure before a light, with what it fights with.
    json standing() const
    {
        json figure = body(1);
        figure.erase("tight");
        figure.update({{"at", {130, 190}}, {"size", 220}});
        json layers{{{"box", "card"}},
                    {{"rays", "#ffffff50"}, {"at", {130, 170}}, {"radius", 120}},
                    {{"glow", "#fffbe0"}, {"at", {130, 170}}, {"radius", 150}},
                    {{"glow", "#00000070"}, {"at", {130, 302}}, {"radius", 110}, {"flat", 0.16}},
                    figure};
        if (look_.contains("weapon") && !worn_) {
            json weapon = icon("weapon", 1);
            weapon.erase("tight");
            weapon.update({{"at", {62, 262}}, {"size", 92}});
            layers.push_back(weapon);
        }
        return {{"size", {260, 340}}, {"layers", layers}};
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
        json figure = body(1);
        figure.erase("tight");
        figure.update({{"at", {195, 258}}, {"size", 320}, {"edge", {"#ffffffc0", 4}}});
        json badge = icon("weapon", 1);
        badge.erase("tight");
        badge.update({{"at", {318, 76}}, {"size", 84}});
        return {{"size", {390, 510}},
                {"layers",
                 {{{"box", "card"}, {"fill", look_.at("sky")}, {"radius", 30}},
                  {{"rays", "#ffffff48"}, {"at", {195, 240}}, {"radius", 190}, {"count", 16}},
                  {{"glow", "#fffbe0d0"}, {"at", {195, 240}}, {"radius", 180}},
                  thing(0, 66, 92, 64, -14),
                  thing(1, 62, 236, 50, 10),
                  thing(2, 330, 214, 52, 12),
                  {{"glow", "#00000060"}, {"at", {195, 414}}, {"radius", 150}, {"flat", 0.16}},
                  figure,
                  badge,
                  thing(0, 62, 436, 74, -8),
                  thing(1, 126, 462, 56, 6),
                  thing(2, 270, 462, 56, -6),
                  thing(0, 330, 436, 74, 8)}}};
    }

    Workshop& workshop_;
    const json& recipe_;
    const json& common_;
    std::string name_;
    std::string folder_;
    const json& look_;
    double size_;
    bool worn_;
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
