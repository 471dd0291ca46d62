/*
 * Turns JSON files into figures and keeps them by name. `load` has `read` parse a file, which
 * loads its sheets, reads the file it uses for rigs and then builds each figure, bones before
 * movements, since keys are looked up by bone. An error thrown while a figure is read costs that
 * figure alone; one outside them ends the reading, and those already built are kept. Figures are
 * shared and constant, so one on the screen keeps its data after it is forgotten.
 */
#include "engine/Armatures.hpp"

#include "engine/Guard.hpp"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <algorithm>

namespace engine {

using nlohmann::json;
using Ease = ArmatureData::Ease;

int ArmatureData::boneIndex(const std::string& wanted) const
{
    const auto found = std::find_if(bones.begin(), bones.end(),
                                    [&](const Bone& bone) { return bone.name == wanted; });
    return found == bones.end() ? -1 : static_cast<int>(found - bones.begin());
}

static Vec2 point(const json& from, const char* key, Vec2 otherwise)
{
    const auto found = from.find(key);
    return found == from.end() ? otherwise : Vec2{found->at(0), found->at(1)};
}

// What a key leaves out means no change from the rest: no offset, no turn, scale and opacity 1.
static Pose readPose(const json& from)
{
    return {point(from, "at", {}), from.value("rotation", 0.f), point(from, "scale", {1, 1}),
            from.value("opacity", 1.f)};
}

static Ease readEase(const json& from)
{
    static const std::map<std::string, Ease> eases{{"", Ease::none},
                                                   {"in", Ease::in},
                                                   {"out", Ease::out},
                                                   {"inout", Ease::inOut},
                                                   {"step", Ease::step}};
    const std::string name = from.value("ease", "");
    const auto found = eases.find(name);
    if (found == eases.end()) throw Error(fmt::format("'{}' is no way to ease", name));
    return found->second;
}

Picture Armatures::picture(const std::string& name, const std::string& file) const
{
    // No name means no picture, without a complaint; on a key this hides the bone while the key
    // holds.
    if (name.empty()) return {};
    if (pictures_.hasFrame(name)) return pictures_.frame(name);
    complain(fmt::format("{}: no loaded sheet has the picture '{}'", file, name));
    return Pictures::standIn();
}

ArmatureData::Bone Armatures::readBone(const json& from, const ArmatureData& armature) const
{
    ArmatureData::Bone bone{from.at("name"), -1, readPose(from),
                            point(from, "anchor", {0.5f, 0.5f}),
                            picture(from.value("picture", ""), armature.file)};
    // The bone itself isn't in the list yet, so a parent has to come earlier and cycles can't
    // arise. `Armature::placed` relies on this order.
    if (const std::string parent = from.value("parent", ""); !parent.empty()) {
        bone.parent = armature.boneIndex(parent);
        if (bone.parent < 0)
            throw Error(fmt::format("bone '{}': no bone '{}' before it", bone.name, parent));
    }
    return bone;
}

void Armatures::readKeys(const json& from, int bone, const ArmatureData& armature,
                         ArmatureData::Movement& movement) const
{
    auto& keys = movement.keys[static_cast<std::size_t>(bone)];
    for (const json& one : from) {
        ArmatureData::Key key{one.at("frame"), readPose(one), readEase(one), {}};
        // Two keys on the same frame are allowed and make a sudden change, as the later one counts
        // from that frame on.
        if (!keys.empty() && key.frame < keys.back().frame)
            throw Error(fmt::format("movement '{}': the keys of bone '{}' are out of order",
                                    movement.name,
                                    armature.bones[static_cast<std::size_t>(bone)].name));
        // A picture stays until the next one comes.
        if (one.contains("picture"))
            key.picture = picture(one.at("picture"), armature.file);
        else if (!keys.empty())
            key.picture = keys.back().picture;
        keys.push_back(key);
        // A key past the end has its event moved to the last frame, 35 of 30 becoming 30, or the
        // movement would end before it is told.
        if (const std::string text = one.value("event", ""); !text.empty())
            movement.events.push_back({std::min(key.frame, movement.frames), bone, text});
    }
}

ArmatureData::Movement Armatures::readMovement(const json& from, const ArmatureData& armature) const
{
    ArmatureData::Movement movement;
    movement.name = from.at("name");
    // At least one frame, so that each round of a loop uses up time and `Armature::advance` comes
    // to an end. It is set before the keys are read, as their events are limited by it.
    movement.frames = std::max(1.f, from.value("frames", 1.f));
    movement.loop = from.value("loop", false);
    movement.speed = from.value("speed", 1.f);
    movement.keys.resize(armature.bones.size());
    // Held in a variable because `items` only refers to the object, and a temporary would be gone
    // during the loop.
    const json allKeys = from.value("keys", json::object());
    for (const auto& [name, keys] : allKeys.items()) {
        const int bone = armature.boneIndex(name);
        if (bone < 0) throw Error(fmt::format("movement '{}': no bone '{}'", movement.name, name));
        readKeys(keys, bone, armature, movement);
    }
    // Events were gathered bone by bone, but `Armature` walks them by frame. On one frame the
    // earlier bone goes first, and those of one bone keep the file's order.
    std::stable_sort(movement.events.begin(), movement.events.end(),
                     [](const auto& a, const auto& b) {
                         return std::pair(a.frame, a.bone) < std::pair(b.frame, b.bone);
                     });
    return movement;
}

std::shared_ptr<const ArmatureData>
Armatures::readArmature(const json& from, const std::string& file, const Figures& rigs)
{
    auto armature = std::make_shared<ArmatureData>();
    // The rig is copied with its bones, while its movements are shared by pointer; what follows
    // replaces parts of the copy and leaves the rig alone.
    if (const std::string name = from.value("rig", ""); !name.empty()) {
        const auto rig = std::find_if(rigs.begin(), rigs.end(),
                                      [&](const auto& one) { return one->name == name; });
        if (rig == rigs.end()) throw Error(fmt::format("no rig '{}'", name));
        *armature = **rig;
    }
    armature->name = from.at("name");
    armature->file = file;
    if (from.contains("bones")) {
        armature->bones.clear();
        for (const json& bone : from.at("bones"))
            armature->bones.push_back(readBone(bone, *armature));
    }
    // Without a rig the list is made even if the file has none, since `Armature` reads it without
    // asking for null.
    if (from.contains("movements") || !armature->movements) {
        std::vector<ArmatureData::Movement> movements;
        for (const json& movement : from.value("movements", json::array()))
            movements.push_back(readMovement(movement, *armature));
        armature->movements =
            std::make_shared<const std::vector<ArmatureData::Movement>>(std::move(movements));
    }
    const json pictures = from.value("pictures", json::object());
    for (const auto& [name, frame] : pictures.items()) {
        const int bone = armature->boneIndex(name);
        if (bone < 0) throw Error(fmt::format("a picture for '{}', which is no bone", name));
        armature->bones[static_cast<std::size_t>(bone)].picture = picture(frame, file);
    }
    return armature;
}

Armatures::Figures Armatures::read(const std::string& file)
{
    if (const auto known = read_.find(file); known != read_.end()) return known->second;
    // The entry is there before the used file is read, so files that use each other find a list
    // instead of reading on forever. The reference stays good meanwhile, as a map doesn't move its
    // entries.
    Figures& figures = read_[file]; // also if it fails: one complaint is enough
    const auto text = files_.read(file);
    if (!text) {
        complain(fmt::format("{}: no such armature file", file));
        return figures;
    }
    try {
        const json from = json::parse(*text);
        for (const json& sheet : from.value("sheets", json::array())) pictures_.loadSheet(sheet);
        const std::string use = from.value("use", "");
        const Figures rigs = use.empty() ? Figures{} : read(use);
        for (const json& armature : from.at("armatures")) {
            try {
                figures.push_back(readArmature(armature, file, rigs));
            } catch (const std::exception& error) {
                complain(
                    fmt::format("{}: '{}': {}", file, armature.value("name", "?"), error.what()));
            }
        }
    } catch (const std::exception& error) {
        complain(fmt::format("{}: {}", file, error.what()));
    }
    return figures;
}

void Armatures::load(const std::string& file)
{
    // A figure of the same name from another file is replaced.
    for (const auto& armature : read(file)) armatures_[armature->name] = armature;
}

void Armatures::forget(const std::string& file)
{
    const auto read = read_.find(file);
    if (read == read_.end()) return;
    // The name may belong to another file's figure by now, and that one is kept.
    for (const auto& armature : read->second)
        if (const auto known = armatures_.find(armature->name);
            known != armatures_.end() && known->second == armature)
            armatures_.erase(known);
    read_.erase(read);
}

void Armatures::releaseAll()
{
    read_.clear();
    armatures_.clear();
}

std::shared_ptr<const ArmatureData> Armatures::get(const std::string& name) const
{
    if (const auto found = armatures_.find(name); found != armatures_.end()) return found->second;
    complain(fmt::format("{}: no loaded file has this armature", name));
    // There are no bones to draw, and the list of movements is empty rather than null, so playing
    // on it comes straight to its end.
    auto nothing = std::make_shared<ArmatureData>();
    nothing->name = name;
    nothing->movements = std::make_shared<const std::vector<ArmatureData::Movement>>();
    return nothing;
}

} // namespace engine
