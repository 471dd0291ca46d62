#include "engine/Pictures.hpp"

#include "engine/Display.hpp"
#include "engine/Guard.hpp"
#include "engine/Loop.hpp"
#include "engine/Texture.hpp"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <algorithm>

namespace engine {

Rect Picture::within(Size room) const
{
    // Slices fill the room; an empty area does too, which avoids dividing by zero.
    if (slices.any() || area.width <= 0 || area.height <= 0) return {0, 0, room.width, room.height};
    // The tighter direction decides: 50 by 50 in a room of 200 by 100 scales by 2 and stands at x
    // 50.
    const float scale = std::min(room.width / area.width, room.height / area.height);
    const Size shown{area.width * scale, area.height * scale};
    return {(room.width - shown.width) / 2, (room.height - shown.height) / 2, shown.width,
            shown.height};
}

std::shared_ptr<Texture> Pictures::texture(const std::string& path)
{
    auto& texture = textures_[path];
    if (!texture) {
        const auto place = files_.locate(path);
        if (place.empty()) throw Error(fmt::format("{}: no such picture", path));
        texture = std::make_shared<Texture>(place);
    }
    return texture;
}

Picture Pictures::file(const std::string& path)
{
    try {
        const auto texture = this->texture(path);
        return {texture, {0, 0, texture->size().width, texture->size().height}, {}};
    } catch (const Error& error) {
        // The failed lookup has already made an entry for this path; without it the next call
        // starts afresh.
        textures_.erase(path);
        complain(error.what());
        return standIn();
    }
}

Picture Pictures::frame(const std::string& name)
{
    if (const auto found = frames_.find(name); found != frames_.end()) return found->second;
    complain(fmt::format("{}: no loaded sheet has this picture", name));
    return standIn();
}

Picture Pictures::any(const std::string& name)
{
    // Asks first, since frame would complain about a name that is only a file. A frame hides a
    // file of the same name.
    return hasFrame(name) ? frame(name) : file(name);
}

void Pictures::loadSheet(const std::string& path)
{
    if (sheets_.contains(path)) return;
    const auto text = files_.read(path);
    if (!text) return complain(fmt::format("{}: no such sheet", path));
    try {
        const auto sheet = nlohmann::json::parse(*text);
        // Up to and with the last slash: "ui/main.json" gives "ui/". Without a slash, npos + 1
        // wraps to 0 and the folder is empty.
        const std::string folder = path.substr(0, path.rfind('/') + 1);
        const auto texture = this->texture(folder + sheet.at("image").get<std::string>());
        // Entered before the frames and the further sheets are read, so sheets that name each
        // other do not load forever. After a failure further down, forgetSheet can still remove
        // the frames added so far.
        auto& names = sheets_[path];
        for (const auto& [name, area] : sheet.at("frames").items()) {
            Picture picture{texture, {area.at(0), area.at(1), area.at(2), area.at(3)}, {}};
            if (const auto slices = sheet.find("slices"); slices != sheet.end())
                if (const auto in = slices->find(name); in != slices->end())
                    picture.slices = {in->at(0), in->at(1), in->at(2), in->at(3)};
            // A frame of the same name from an earlier sheet is replaced.
            frames_[name] = picture;
            names.push_back(name);
        }
        for (const auto& more : sheet.value("more", nlohmann::json::array()))
            loadSheet(folder + more.get<std::string>());
    } catch (const std::exception& error) {
        complain(fmt::format("{}: {}", path, error.what()));
    }
}

// Sheets brought in through "more" have entries of their own and stay. The texture stays in the
// cache until forget or releaseAll.
void Pictures::forgetSheet(const std::string& path)
{
    const auto sheet = sheets_.find(path);
    if (sheet == sheets_.end()) return;
    for (const std::string& name : sheet->second) frames_.erase(name);
    sheets_.erase(sheet);
}

void Pictures::preload(const std::string& path)
{
    const Picture picture = file(path);
    if (picture.texture && loop().display) picture.texture->readAhead();
}

bool Pictures::reading(const std::string& path) const
{
    const auto found = textures_.find(path);
    return found != textures_.end() && found->second->reading();
}

// The sheets go as well, as loadSheet skips every path still listed there.
void Pictures::releaseAll()
{
    frames_.clear();
    sheets_.clear();
    textures_.clear();
}

void Pictures::forget(const std::string& path)
{
    textures_.erase(path);
}

} // namespace engine
