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

// Whether the keyboard comes onto the screen, over the game.
constexpr bool onPhone(Device device)
{
    return device == Device::android || device == Device::iphone || device == Device::ipad;
}

} // namespace engine
