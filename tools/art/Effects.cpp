#include "Effects.hpp"

#include "Names.hpp"

#include <fmt/format.h>

#include <algorithm>

namespace {

class Effect
{
public:
    Effect(const json& recipe, std::string name) : recipe_(recipe), name_(std::move(name)) {}

    void addMovement(const std::string& movement, const json& parts)
    {
        json keys = json::object();
        int frames = 1;
        bool loop = false;
        for (const json& part : parts) {
            const json& motion = recipe_.at("motions").at(part.at("motion").get<std::string>());
            const std::string bone = part.value("name", fmt::format("part_{}", bones_.size() + 1));
            bones_.push_back({{"name", bone}, {"at", part.value("at", json{0, 0})}});
            if (part.contains("picture") && part.contains("size")) {
                const json& size = recipe_["pictures"][part["picture"].get<std::string>()]["size"];
                const double scale =
                    part["size"].get<double>() / (size.is_array() ? size[0] : size).get<double>();
                bones_.back()["scale"] = {scale, scale};
            }
            // Drawn larger than it is shown, for effects that the game enlarges.
            if (part.contains("scale")) bones_.back()["scale"] = {part["scale"], part["scale"]};
            if (const json picture = pictureOf(part); !picture.is_null()) {
                pictures_[fmt::format("{}_{}.png", name_, bone)] = picture;
                bones_.back()["picture"] = fmt::format("{}_{}.png", name_, bone);
            }
            keys[bone] = delayed(motion, part.value("delay", 0));
            frames = std::max(frames, motion["frames"].get<int>());
            loop |= motion.value("loop", false);
        }
        movements_.push_back(
            {{"name", movement}, {"frames", frames}, {"loop", loop}, {"keys", keys}});
    }

    // One that is described bone by bone.
    void takeWhole(const json& armature)
    {
        bones_ = armature["bones"];
        movements_ = armature["movements"];
        for (const auto& [name, picture] : armature["pictures"].items()) {
            json word = recipe_.at("words");
            word.update(picture);
            pictures_[name] = word;
        }
    }

    void add(Workshop& workshop, const std::string& path)
    {
        // Each movement shows its own parts only.
        for (json& movement : movements_)
            for (const json& bone : bones_)
                if (const std::string part = bone["name"]; !movement["keys"].contains(part))
                    movement["keys"][part] = {{{"frame", 0}, {"opacity", 0}}};
        workshop.addSheet(path + "0.plist", {{"pictures", pictures_}});
        workshop.addText(
            path + ".ExportJson",
            json{{"sheets", {path + "0.plist"}},
                 {"armatures", {{{"name", name_}, {"bones", bones_}, {"movements", movements_}}}}}
                .dump());
    }

private:
    json pictureOf(const json& part) const
    {
        if (part.contains("icon")) return {{"icon", part["icon"]}, {"tight", part.at("size")}};
        if (part.contains("word")) {
            json word = recipe_.at("words");
            word.update(part);
            word.erase("at"); // that is the bone's place
            return word;
        }
        if (!part.contains("picture")) return nullptr; // the game puts one there
        return recipe_.at("pictures").at(part["picture"].get<std::string>());
    }

    // A loop that begins later in its course: its last round reaches into this one.
    static json delayed(const json& motion, int delay)
    {
        if (delay == 0) return motion["keys"];
        json keys = json::array();
        for (const int start : {delay - motion["frames"].get<int>(), delay})
            for (json key : motion["keys"]) {
                key["frame"] = key["frame"].get<int>() + start;
                keys.push_back(key);
            }
        return keys;
    }

    const json& recipe_;
    std::string name_;
    json bones_ = json::array();
    json movements_ = json::array();
    json pictures_ = json::object();
};

} // namespace

static void addEffect(Workshop& workshop, const json& recipe, const std::string& path,
                      const json& shows)
{
    const std::string name = path.substr(path.rfind('/') + 1);
    Effect effect(recipe, name);
    if (shows.contains("bones"))
        effect.takeWhole(shows);
    else if (shows.is_array())
        effect.addMovement(name, shows);
    else if (shows.contains("motion"))
        effect.addMovement(name, json::array({shows}));
    else
        for (const auto& [movement, parts] : shows.items()) effect.addMovement(movement, parts);
    effect.add(workshop, path);
}

void addEffects(Workshop& workshop, const json& recipe, const json& looks)
{
    const json effects = spreadNames(recipe.at("effects"));
    for (const auto& [path, shows] : effects.items()) addEffect(workshop, recipe, path, shows);

    json marks = recipe["marks"]["icons"];
    for (const auto& [name, look] : looks.items()) marks[name] = look["body"];
    for (const auto& [name, icon] : marks.items()) {
        const bool change = !name.starts_with("hp_") &&
                            (name.ends_with("_increase") || name.ends_with("_decrease"));
        const std::string path = fmt::format("effect/{}/{}", change ? "buff" : name, name);
        if (effects.contains(path)) continue;
        json mark = recipe["marks"];
        mark.erase("icons");
        mark["icon"] = icon;
        addEffect(workshop, recipe, path, mark);
    }
}
