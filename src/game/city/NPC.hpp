#pragma once

#include "engine/Armature.hpp"

#include <functional>
#include <string>

namespace define {
struct SceneNpc;
}

// Somebody who lives in the city. A ring lies around whom the player turns to.
class NPC : public engine::Armature
{
public:
    // The id is that of the definition.
    NPC(int id, const define::SceneNpc& person);

    const int id;
    const std::string personName;

    void setFocus(bool focus) { ring_.setVisible(focus); }

private:
    engine::Armature& ring_;
};

// The files of an armature that definitions name: "hero_012".
std::string figureFile(const std::string& model);

// The ring on the ground around a figure. With a picture, it is of another colour.
std::shared_ptr<engine::Armature> makeRing(const char* picture = nullptr);
