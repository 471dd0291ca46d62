#pragma once

#include <string_view>
#include <vector>

// The armatures that some heroes bring to a battle besides their own: bullets and what skills leave
// behind. By the number of the hero's model; paths without an extension.
namespace HeroResource {

const std::vector<std::string_view>& effective(int model);

} // namespace HeroResource
