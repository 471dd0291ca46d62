#pragma once

#include <string>
#include <string_view>

namespace engine::SHA1 {

// The digest in lower-case hexadecimal digits.
std::string encode(std::string_view text);

} // namespace engine::SHA1
