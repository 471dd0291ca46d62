#pragma once

#include "PlayerRecords.pb.h"

#include <map>

// What the client knows of the campaign's chapters from the server, so that it need not ask again
// for each.
class PveManager
{
public:
    struct Chapter
    {
        int type = 0; // see Consts::ChapterType
        int current_chapter_id = 0;
        pb::PlayerChapterDetailPB detail;
    };

    void loadChapterData(const pb::PlayerChapterPB& chapters);
    // Nothing for a chapter that has to be asked for.
    const Chapter* getChapter(int id) const;

private:
    std::map<int, Chapter> _cache;
};
