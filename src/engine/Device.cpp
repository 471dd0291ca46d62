/*
 * Maps the platform name that SDL reports to a kind of device, telling tablets from phones on iOS
 * alone; unknown names give other.
 */
#include "engine/Device.hpp"

#include <SDL_platform.h>
#include <SDL_system.h>

#include <string>

namespace engine {

Device thisDevice()
{
    const std::string platform = SDL_GetPlatform();
    if (platform == "Windows") return Device::windows;
    if (platform == "Android") return Device::android;
    if (platform == "iOS") return SDL_IsTablet() ? Device::ipad : Device::iphone;
    return Device::other;
}

} // namespace engine
