/*
 * Flattens the server's normal and elite chains of chapters into one map by chapter id, and passes
 * each chapter on to the player's stage manager.
 */
#include "game/battle/PveManager.hpp"

#include "game/App.hpp"
#include "game/player/PlayerStageManager.hpp"

void PveManager::loadChapterData(const pb::PlayerChapterPB& chapters)
{
    const auto take = [this](int type, const pb::PlayerChapterInfoPB& chain) {
        for (const pb::PlayerChapterDetailPB& detail : chain.chapters()) {
            // An entry with the same id is replaced; chapters that a later message leaves out stay
            // in the cache.
            _cache[detail.chapter_id()] = {type, chain.current_chapter_id(), detail};
            app.PlayerStageManager->updateAndGetChapter(detail);
        }
    };
    take(Consts::ChapterType::NORMAL, chapters.normal());
    take(Consts::ChapterType::ELITE, chapters.elite());
}

const PveManager::Chapter* PveManager::getChapter(int id) const
{
    const auto known = _cache.find(id);
    return known == _cache.end() ? nullptr : &known->second;
}
