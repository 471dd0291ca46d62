#pragma once

#include "game/common/PublicApi.hpp"

#include <string>
#include <vector>

// One line of what the player has got.
struct RewardLine
{
    std::string name;
    int count = 0;
};

namespace PublicApi {

// One line that floats over the screen for two seconds: a text, or the code of an error. "#RED" is
// for what went wrong, any other colour for good news.
void setErrorNoticeMessage(const std::string& text, const std::string& color = "#RED",
                           bool isCode = false);
void hiddenErrorNoticeMessage();

// The box of what the player has just got. Lines of the same name are added up.
void setRewardMessage(const std::vector<RewardLine>& lines);
bool showsReward();
// What would lie below the box waits until it has gone. Without one it comes at once.
void afterRewardMessage(engine::Then<> then);

} // namespace PublicApi
