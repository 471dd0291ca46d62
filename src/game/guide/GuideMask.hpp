#pragma once

#include "engine/Clipper.hpp"
#include "engine/Image.hpp"
#include "game/common/Consts.hpp"

// Dims the whole screen but for a hole. The hole has the shape of a picture, stretched to its size.
class GuideMask : public engine::Clipper
{
public:
    explicit GuideMask(const engine::Rect& hole, const char* shape = "common_guide_di.png",
                       engine::Color dim = Consts::colorLayer);
};

// The bright frame around a target, a little larger than it, which fades and comes again.
std::shared_ptr<engine::Image> guideFrame(const engine::Rect& target,
                                          const char* picture = "common_guide_kuang.png");
