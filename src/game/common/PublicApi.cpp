#include "game/common/PublicApi.hpp"

#include <fmt/format.h>

void PublicApi::setErrorNoticeMessage(const std::string& text, const std::string&, bool)
{
    fmt::print("{}\n", text);
}
