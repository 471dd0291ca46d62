#pragma once

#include "engine/Files.hpp"
#include "engine/Geometry.hpp"
#include "engine/Pictures.hpp"

#include <nlohmann/json_fwd.hpp>

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace engine {

// How a bone stands: in its parent, or, within a movement, apart from its rest.
struct Pose
{
    Vec2 at;
    float rotation = 0;
    Vec2 scale{1, 1};
    float opacity = 1;
};

// A moving figure as its file describes it. Figures that stand on the same rig share its movements.
struct ArmatureData
{
    struct Bone
    {
        std::string name;
        int parent = -1; // comes before it
        Pose rest;
        Vec2 anchor{0.5f, 0.5f};
        Picture picture;
    };

    enum class Ease
    {
        none,
        in,
        out,
        inOut,
        step
    };

    struct Key
    {
        float frame = 0;
        Pose pose;
        Ease ease = Ease::none;         // on the way to the next key
        std::optional<Picture> picture; // in place of the bone's own
    };

    struct Event
    {
        float frame;
        int bone;
        std::string text;
    };

    struct Movement
    {
        std::string name;
        float frames = 1;
        bool loop = false;
        float speed = 1;
        std::vector<std::vector<Key>> keys; // of each bone
        std::vector<Event> events;          // in the order in which they happen
    };

    std::string name;
    std::string file;        // for messages
    std::vector<Bone> bones; // in drawing order
    std::shared_ptr<const std::vector<Movement>> movements;

    int boneIndex(const std::string& wanted) const; // -1 if there is none
};

// Every figure that can be put on the screen, by name. What a file gets wrong is said once, and the
// rest of it is used.
class Armatures
{
public:
    Armatures(const Files& files, Pictures& pictures) : files_(files), pictures_(pictures) {}

    // Makes the figures of a file known, and loads its sheets. Once is enough; again is harmless.
    void load(const std::string& file);
    void forget(const std::string& file);
    void releaseAll();
    bool has(const std::string& name) const { return armatures_.contains(name); }
    // Without such a figure, one without bones that does every movement at once.
    std::shared_ptr<const ArmatureData> get(const std::string& name) const;

private:
    using Figures = std::vector<std::shared_ptr<const ArmatureData>>;

    Figures read(const std::string& file);
    std::shared_ptr<const ArmatureData> readArmature(const nlohmann::json& from,
                                                     const std::string& file, const Figures& rigs);
    Picture picture(const std::string& name, const std::string& file) const;
    ArmatureData::Bone readBone(const nlohmann::json& from, const ArmatureData& armature) const;
    ArmatureData::Movement readMovement(const nlohmann::json& from,
                                        const ArmatureData& armature) const;
    void readKeys(const nlohmann::json& from, int bone, const ArmatureData& armature,
                  ArmatureData::Movement& movement) const;

    const Files& files_;
    Pictures& pictures_;
    std::map<std::string, Figures> read_; // by file
    std::map<std::string, std::shared_ptr<const ArmatureData>> armatures_;
};

} // namespace engine
