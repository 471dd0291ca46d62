/*
 * Expands short recipes into one recipe for each picture. spreadNames goes over them twice: first
 * the braces in names are resolved, then "each" and "frames" become a picture for each part or
 * moment. Texts are put in by writing the JSON out, replacing and reading it again, so the result
 * of a replacement must still be valid JSON. Apart from that, a text can be split into its emoji.
 */
#include "Names.hpp"

#include <sstream>

std::string replaced(std::string text, const std::string& what, const std::string& with)
{
    // The search goes on behind what was put in, so `with` may contain `what` without being
    // replaced again. `what` must not be empty, as that is found everywhere.
    for (size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += with.size())
        text.replace(at, what.size(), with);
    return text;
}

// "a_{1,2}.png" is two names; "#" after that, and as a text of their picture, is what the braces
// had.
static void spreadBraces(json& result, const std::string& name, const json& picture)
{
    const size_t open = name.find('{'), close = name.find('}');
    if (open == std::string::npos || close == std::string::npos) {
        result[name] = picture;
        return;
    }
    // With "each" or "frames" the "#" in the name belongs to the second pass and has to stay.
    const bool more =
        picture.is_object() && (picture.contains("each") || picture.contains("frames"));
    const std::string rest = name.substr(close + 1);
    std::istringstream parts(name.substr(open + 1, close - open - 1));
    // Further braces in the rest are resolved by the recursion; "{}" has no parts and gives no
    // picture.
    for (std::string part; std::getline(parts, part, ',');)
        spreadBraces(result,
                     name.substr(0, open) + part + (more ? rest : replaced(rest, "#", part)),
                     json::parse(replaced(picture.dump(), "\"#\"", '"' + part + '"')));
}

// What changes in a moving picture, at one moment of it: "size": [20, 60] grows, and so does a
// place whose numbers are pairs.
static json moment(const json& layer, double share)
{
    const auto between = [share](const json& value) {
        return value.is_array() && value.size() == 2 && value[0].is_number()
                   ? json(double(value[0]) + (double(value[1]) - double(value[0])) * share)
                   : value;
    };
    json result = layer;
    for (auto& [key, value] : result.items()) {
        // A plain place such as [10, 20] looks like a range, so here only its parts are looked at:
        // halfway, [[0, 100], 50] becomes [50, 50]. Under another key two numbers are always read
        // as a range.
        if (key != "at")
            value = between(value);
        else
            for (json& part : value) part = between(part);
    }
    return result;
}

json momentOf(const json& picture, double share)
{
    json result = picture;
    for (json& layer : result["layers"]) layer = moment(layer, share);
    return result;
}

json spreadNames(const json& pictures)
{
    json single = json::object(), result = json::object();
    for (const auto& [name, picture] : pictures.items()) spreadBraces(single, name, picture);
    for (const auto& [name, picture] : single.items()) {
        if (!picture.is_object() || !(picture.contains("each") || picture.contains("frames"))) {
            result[name] = picture;
            continue;
        }
        json common = picture;
        common.erase("each");
        common.erase("frames");
        // "frames" goes before "each". The shares include both ends: 8 frames run from 0 in steps
        // of a seventh to 1.
        if (picture.contains("frames")) {
            const int count = picture["frames"];
            for (int i = 0; i < count; ++i)
                result[replaced(name, "#", std::to_string(i))] =
                    momentOf(common, i / (count - 1.0));
            continue;
        }
        for (const auto& [part, change] : picture["each"].items()) {
            json one = common;
            if (change.is_object())
                one.update(change);
            else
                one["icon"] = change;
            std::string text = one.dump();
            // Only a text that is "$icon" as a whole is found, since the quotes are part of the
            // search; the value brings its own. These keys then served as input for the layers and
            // are dropped below.
            for (const auto& [key, value] : one.items()) // layers may name what differs: "$icon"
                if (value.is_string()) text = replaced(text, "\"$" + key + '"', value.dump());
            one = json::parse(text);
            if (one.contains("layers")) one.erase("icon"), one.erase("text");
            result[replaced(name, "#", part)] = one;
        }
    }
    return result;
}

std::vector<std::string> splitEmoji(const std::string& text)
{
    std::vector<std::string> result;
    const std::string joiner = "\u200d", mark = "\ufe0f";
    bool joined = false;
    // The first byte tells how many bytes a letter has. A joiner or colour mark is added to the
    // letter before it, and so is whatever follows a joiner, so several code points can make one
    // entry.
    for (size_t i = 0; i < text.size();) {
        const auto first = static_cast<unsigned char>(text[i]);
        const std::string letter = text.substr(i, first < 0x80   ? 1
                                                  : first < 0xe0 ? 2
                                                  : first < 0xf0 ? 3
                                                                 : 4);
        i += letter.size();
        if (!result.empty() && (joined || letter == joiner || letter == mark))
            result.back() += letter;
        else
            result.push_back(letter);
        joined = letter == joiner;
    }
    return result;
}
