#pragma once

#include <cstdint>
#include <string>

// Numbers as screens show them: by groups of three digits. There are three manners, and layouts
// have been measured with each of them.

// A blank after every group, the last one included: "1 234 ". Nothing for numbers below 0.
std::string setStringFormat(std::int64_t number);

// A blank between groups. The characters are counted, whatever they are: "-123" becomes "- 123".
std::string addStringSpace(std::string text);
std::string addStringSpace(std::int64_t number);

// A separator between groups, but none beyond the millions: "1234 567 890". Below 0 nothing is
// grouped.
std::string getnumformat(std::int64_t number, const std::string& separator = " ");
