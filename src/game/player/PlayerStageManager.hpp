#pragma once

#include "game/player/PlayerChapterInfo.hpp"

namespace pb {
class CityListResponse;
class PlayerChapterDetailPB;
class SectionListResponse;
} // namespace pb

// The chapters of the campaign by their types, then by their ids: what the player has done of it.
using ChapterData = define::Table<define::Table<PlayerChapterInfo*>>;

// Finds its way in the campaign, and writes what the server says about the player's progress to it.
// The tree itself is the session's.
class PlayerStageManager
{
public:
    // Files every chapter, and every stage in its chapter, without progress.
    void init(ChapterData& chapterData);

    PlayerChapterInfo* getChapter(const define::Key& type, const define::Key& id) const;
    // Where the chain of a type's chapters begins.
    PlayerChapterInfo* getFirstChapterOfType(int type) const;
    PlayerSectionInfo* getSection(const define::Key& type, const define::Key& chapter,
                                  const define::Key& section) const;
    PlayerSectionInfo* getSectionByID(const define::Key& section) const;

    // The chapter that a reply is about, with the progress it tells. Nothing if we have no such
    // chapter.
    PlayerChapterInfo* updateAndGetChapter(const pb::SectionListResponse& reply);
    PlayerChapterInfo* updateAndGetChapter(const pb::PlayerChapterDetailPB& chapter);
    // A list of cities tells nothing about its chapter.
    PlayerChapterInfo* updateAndGetHellChapter(const pb::CityListResponse& reply) const;
};
