/*
 * Fills chapters with the server's progress and ties them to their stages. Both update() overloads
 * run through take(), which finds each stage by its id, or creates and adds it, and then lets the
 * stage read its own part of the reply. A chapter holds only pointers to its stages.
 */
#include "game/player/PlayerChapterInfo.hpp"

#include "Fight.pb.h"
#include "PlayerRecords.pb.h"
#include "game/App.hpp"
#include "game/player/GameData.hpp"

#include <algorithm>

PlayerChapterInfo& PlayerChapterInfo::create(const define::Key& id)
{
    PlayerChapterInfo& chapter = app.GameData->chapters[id];
    // The new object is made from the define::Chapter part alone, which keeps the row's data and
    // puts stages, flags and page back to their defaults.
    chapter = PlayerChapterInfo{static_cast<const define::Chapter&>(chapter)};
    return chapter;
}

void PlayerChapterInfo::update(const pb::SectionListResponse& reply)
{
    take(reply);
}

void PlayerChapterInfo::update(const pb::PlayerChapterDetailPB& reply)
{
    take(reply);
}

// Both kinds of reply have the same two fields.
template <class Reply>
void PlayerChapterInfo::take(const Reply& reply)
{
    // Without a chapter item the whole reply is ignored, its stages included.
    if (!reply.has_chapter_item()) return;
    const pb::ChapterItemPB& chapter = reply.chapter_item();
    is_played = chapter.is_played();
    can_play = chapter.can_play();
    is_finish = chapter.is_finish();
    for (const pb::SectionItemPB& source : reply.lists()) {
        const int id = source.define_section().section_id();
        PlayerSectionInfo* section = getSection(id);
        if (!section) {
            section = &PlayerSectionInfo::create(id);
            section->section_id = id; // the server may know stages that we don't
            addSection(*section);
        }
        section->update(source);
    }
}

const std::vector<int>& PlayerChapterInfo::getSectionIds()
{
    // Sorts the member itself, so a stage added later stands at the end until the next call.
    std::ranges::sort(sectionIdList);
    return sectionIdList;
}

void PlayerChapterInfo::addSection(PlayerSectionInfo& section)
{
    // An id must not be added twice, or sectionIdList would name it twice; take() asks
    // getSection() first.
    sectionList[section.section_id] = &section;
    sectionIdList.push_back(section.section_id);
}

PlayerSectionInfo* PlayerChapterInfo::getSection(const define::Key& id) const
{
    PlayerSectionInfo* const* const section = sectionList.find(id);
    return section ? *section : nullptr;
}
