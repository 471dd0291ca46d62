/*
 * Fills the shared stage records and lists their rewards. create clears the progress, update takes
 * the server's progress and then its definition, and the reward list is built from what the
 * definition holds at that moment.
 */
#include "game/player/PlayerSectionInfo.hpp"

#include "FightRecords.pb.h"
#include "engine/Guard.hpp"
#include "game/App.hpp"
#include "game/player/GameData.hpp"
#include "rules/definitions/Columns.hpp"

#include <fmt/format.h>

#include <algorithm>

PlayerSectionInfo& PlayerSectionInfo::create(const define::Key& id)
{
    PlayerSectionInfo& section = app.GameData->sections[id];
    section.is_play = section.can_play = section.is_finish = section.star = 0;
    return section;
}

void PlayerSectionInfo::update(const pb::SectionItemPB& source)
{
    is_play = source.is_played();
    can_play = source.can_play();
    is_finish = source.is_finish();
    star = source.star();
    // The progress is already stored, so a flawed definition is reported without losing it.
    try {
        define::update(*this, source.define_section());
    } catch (const define::Flaw& flaw) {
        engine::complain(fmt::format("the server's stage {}: {}", section_id, flaw.what()));
    }
}

std::vector<RewardRow> PlayerSectionInfo::getDisplayRewardItems() const
{
    std::vector<RewardRow> rows;
    for (const define::Reward& reward : displayReward) {
        const auto row = app.GameData->findRewardRow(reward.type, reward.id);
        if (!row) continue;
        const auto same = std::ranges::find(rows, row->id, &RewardRow::id);
        // A repeated id replaces the earlier row in its place: 7, 9, 7 gives 7, 9.
        if (same == rows.end())
            rows.push_back(*row);
        else
            *same = *row;
    }
    return rows;
}
