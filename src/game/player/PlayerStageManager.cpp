/*
 * Builds the tree of chapters and stages from the definitions, then finds chapters and stages in
 * it by their keys. The tree lives in the session, and lookups start there. Server replies are led
 * by chapter type and id to the chapter they speak of, which takes in the progress itself.
 */
#include "game/player/PlayerStageManager.hpp"

#include "Fight.pb.h"
#include "PlayerRecords.pb.h"
#include "engine/Guard.hpp"
#include "game/App.hpp"
#include "game/GameSession.hpp"
#include "game/player/GameData.hpp"

#include <fmt/format.h>

void PlayerStageManager::init(ChapterData& chapterData)
{
    // All chapters have to be filed before the first stage, because each stage looks for its
    // chapter. That search goes through getChapter, so chapterData must be the session's own
    // table.
    for (const auto& [id, row] : app.GameData->getChaptersDefine())
        chapterData[row.type][id] = &PlayerChapterInfo::create(id);
    for (const auto& [id, row] : app.GameData->getStagesDefine()) {
        PlayerSectionInfo& section = PlayerSectionInfo::create(id);
        // A stage that names an undefined chapter is reported instead of being filed, so
        // getSection will not find it.
        if (PlayerChapterInfo* const chapter = getChapter(section.type, section.chapter_id))
            chapter->addSection(section);
        else
            engine::complain(fmt::format("stage {}: there is no chapter {} of type {}", id,
                                         section.chapter_id, section.type));
    }
}

PlayerChapterInfo* PlayerStageManager::getChapter(const define::Key& type,
                                                  const define::Key& id) const
{
    // An unknown type ends the search before the id is tried. The inner table holds pointers, so
    // find gives a pointer to one, which may be followed only when it is not null.
    const auto* const chapters = app.GameSession->getChapterData().find(type);
    PlayerChapterInfo* const* const chapter = chapters ? chapters->find(id) : nullptr;
    return chapter ? *chapter : nullptr;
}

PlayerChapterInfo* PlayerStageManager::getFirstChapterOfType(int type) const
{
    if (const auto* const chapters = app.GameSession->getChapterData().find(type))
        for (const auto& [id, chapter] : *chapters)
            if (chapter->prev_id == 0) return chapter;
    return nullptr;
}

PlayerSectionInfo* PlayerStageManager::getSection(const define::Key& type,
                                                  const define::Key& chapter,
                                                  const define::Key& section) const
{
    const PlayerChapterInfo* const found = getChapter(type, chapter);
    return found ? found->getSection(section) : nullptr;
}

PlayerSectionInfo* PlayerStageManager::getSectionByID(const define::Key& section) const
{
    // This row only tells the type and chapter of the stage; what is returned comes from the
    // session's tree.
    const PlayerSectionInfo* const row = app.GameData->sections.find(section);
    return row ? getSection(row->type, row->chapter_id, section) : nullptr;
}

// Both kinds of reply name their chapter in the same field.
template <class Reply>
static PlayerChapterInfo* update(const PlayerStageManager& stages, const Reply& reply)
{
    // A reply without a chapter item changes nothing and gives nothing.
    if (!reply.has_chapter_item()) return nullptr;
    const pb::DefineChapterItem& row = reply.chapter_item().define_chapter();
    PlayerChapterInfo* const chapter = stages.getChapter(row.type(), row.chapter_id());
    if (chapter) chapter->update(reply);
    return chapter;
}

PlayerChapterInfo* PlayerStageManager::updateAndGetChapter(const pb::SectionListResponse& reply)
{
    return update(*this, reply);
}

PlayerChapterInfo* PlayerStageManager::updateAndGetChapter(const pb::PlayerChapterDetailPB& chapter)
{
    return update(*this, chapter);
}

PlayerChapterInfo*
PlayerStageManager::updateAndGetHellChapter(const pb::CityListResponse& reply) const
{
    return getChapter(reply.type(), reply.chapter_id());
}
