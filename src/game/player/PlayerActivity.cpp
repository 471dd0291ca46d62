// How far the player is in the activities, and which of them have something to give.

#include "ActivityRecords.pb.h"
#include "game/common/Find.hpp"
#include "game/player/PlayerInfo.hpp"
#include "rules/Activities.hpp"

#include <algorithm>
#include <array>

void PlayerInfo::takeActivity(const pb::ActivityPB& message)
{
    // The record is emptied before it is filled because times is appended to; otherwise a second
    // message would list its thresholds twice.
    ActivityProgress& progress = activity[message.type()];
    progress = {};
    progress.type = message.type();
    progress.value = message.value();
    progress.complete.assign(message.complete().begin(), message.complete().end());
    for (const pb::ActivityTimesPB& times : message.times())
        progress.times.push_back({times.value(), times.times(), times.alltimes()});
}

// Works the marks out anew from the activity records and the main hero's level, so it has to run
// after either changes. updateActivityData() and setMainCardInfo() see to that.
void PlayerInfo::updateCompleteActivity()
{
    // Without a record nothing waits, but a record with an empty step list counts as waiting,
    // since nothing says that the first step was taken.
    const auto firstWaits = [this](int type) {
        const ActivityProgress* const one = findIn(activity, type);
        return one && (one->complete.empty() || one->complete.front() != 0);
    };
    // Whether a step that was reached is still to be taken.
    const auto waits = [](const ActivityProgress& one, std::size_t steps, auto reached) {
        // Stops at the shorter of the two lengths, so that neither the server's list nor the
        // client's thresholds are read past their end.
        for (std::size_t i = 0; i < std::min(steps, one.complete.size()); ++i)
            if (one.complete[i] != 0 && reached(i)) return true;
        return false;
    };
    completeActivity = {};
    completeActivity.dljl.lxdl = firstWaits(activity::dailyLogin);
    completeActivity.dljl.vipdl = firstWaits(activity::vipLogin);
    if (const ActivityProgress* const one = findIn(activity, activity::monthlyLogin))
        completeActivity.dljl.ljdl =
            std::ranges::any_of(one->complete, [](int status) { return status != 0; });
    if (const ActivityProgress* const one = findIn(activity, activity::online))
        completeActivity.tjhf.zxlb =
            waits(*one, activity::onlineGifts.size(),
                  [one](std::size_t i) { return one->value >= activity::onlineGifts[i]; });
    // Steps count from 0, so step 0 needs levelsPerGift levels and step 2 three times as many. The
    // main hero's level decides, not the one in the profile.
    const auto levelReached = [this](std::size_t i) {
        return mainCard.level >= activity::levelsPerGift * (static_cast<int>(i) + 1);
    };
    // Before the server has sent a record, the mark depends only on whether the first gift's level
    // is reached.
    const ActivityProgress* const gifts = findIn(activity, activity::level);
    completeActivity.tjhf.cjlb =
        gifts ? waits(*gifts, gifts->complete.size(), levelReached) : levelReached(0);
}

void PlayerInfo::setActivityValue(int type, int amount)
{
    ActivityProgress* const known = findIn(activity, type);
    if (!known) return;
    if (type == activity::recharged || type == activity::spent) known->value += amount;
    if (type != activity::singleRecharge) return;
    // Counts for the highest threshold that was reached.
    ActivityProgress::Times* best = nullptr;
    // The list may be in any order. With thresholds 100, 10 and 50 and an amount of 60, 100 is too
    // high, 10 is taken and then 50 replaces it. An amount below every threshold leaves best null.
    for (ActivityProgress::Times& times : known->times)
        if (times.value > (best ? best->value : 0) && times.value <= amount) best = &times;
    if (best) ++best->allTimes;
}
