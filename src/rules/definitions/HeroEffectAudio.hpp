#pragma once

#include <string>

namespace define {

// The sound of a hero's movement, and the frame it is heard on.
struct HeroEffectAudio
{
    int frameNum = 0;
    std::string music;

    static void columns(auto& row, auto&& column)
    {
        column("frameNum", row.frameNum);
        column("music", row.music);
    }
};

} // namespace define
