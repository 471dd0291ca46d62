#pragma once

#include <string_view>

namespace rules {

// A mobile number of the mainland: 1, then one of 3, 4, 5, 7 and 8, then nine more digits.
inline bool isCellphone(std::string_view text)
{
    constexpr std::size_t length = 11;
    constexpr std::string_view digits = "0123456789";
    return text.size() == length && text[0] == '1' &&
           std::string_view("34578").find(text[1]) != std::string_view::npos &&
           text.find_first_not_of(digits) == std::string_view::npos;
}

} // namespace rules
