#pragma once

#include "game/player/PlayerSectionInfo.hpp"
#include "rules/definitions/Chapter.hpp"

#include <vector>

namespace pb {
class PlayerChapterDetailPB;
class SectionListResponse;
} // namespace pb

// A chapter with its stages and the player's progress in it. As with the stages there is one for
// each.
class PlayerChapterInfo : public define::Chapter
{
public:
    define::Table<PlayerSectionInfo*> sectionList{};
    std::vector<int> sectionIdList{}; // in the order they were added, until someone asks for them
    int is_played = 0;
    int can_play = 0;
    int is_finish = 0;
    int page = 0; // of the chapter map

    // The chapter without stages and progress.
    static PlayerChapterInfo& create(const define::Key& id);
    void update(const pb::SectionListResponse& reply);
    void update(const pb::PlayerChapterDetailPB& reply);

    // From the first to the last.
    const std::vector<int>& getSectionIds();
    void addSection(PlayerSectionInfo& section);
    PlayerSectionInfo* getSection(const define::Key& id) const;

private:
    template <class Reply>
    void take(const Reply& reply);
};
