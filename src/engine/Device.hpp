#pragma once

namespace engine {

// The kinds of devices that the game behaves differently on.
enum class Device
{
    windows,
    android,
    iphone,
    ipad,
    other
};

Device thisDevice();

} // namespace engine
