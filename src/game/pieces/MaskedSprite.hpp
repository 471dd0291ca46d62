#pragma once

#include "engine/Clipper.hpp"

#include <string>

// A picture in the middle of the screen that shows only where its mask is.
class MaskedSprite : public engine::Clipper
{
public:
    MaskedSprite(const std::string& image, const std::string& mask);
};
