/*
 * Remembers what the server said about chapters, so that opening the map again needs no new
 * request, and starts the fights of the campaign. Each answer is stored with the player's level at
 * that time and is good until the level rises; those of hell are good only for the day as well.
 * loadChapterData() replaces everything at once, the load methods answer from memory or ask, and
 * changes to the tries left are written into all stored hell chapters.
 */
#include "game/campaign/PveManager.hpp"

#include "engine/Loop.hpp"
#include "game/battle/StartBattle.hpp"
#include "game/campaign/CampaignRequests.hpp"
#include "game/campaign/CampaignStage.hpp"
#include "game/campaign/EndlessStage.hpp"
#include "game/common/Find.hpp"
#include "game/net/Ask.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"

void PveManager::loadChapterData(const pb::PlayerChapterPB& chapters)
{
    // Stars and tries may have changed since the player was here last, or it is another player.
    chapters_.clear();
    hell_.clear();
    challengeTimes_.reset();
    // The new id is stored and the old one compared in one step. The same player keeps the
    // chapters last selected, another one starts from the normal ones.
    if (const auto player = app.GameSession->getPlayerInfo().player_id;
        std::exchange(player_, player) != player) {
        selectedChapters.clear();
        selectedType = Consts::ChapterType::NORMAL;
    }
    const auto take = [this](int type, const pb::PlayerChapterInfoPB& chain) {
        for (const pb::PlayerChapterDetailPB& detail : chain.chapters()) {
            // Put together like an answer to a request for this one chapter, so that loadChapter()
            // can hand it out without asking.
            pb::SectionListResponse known;
            known.mutable_response()->set_result(1);
            known.set_type(type);
            known.set_current_chapter_id(chain.current_chapter_id());
            known.set_chapter_id(detail.chapter_id());
            known.set_current_section_id(detail.current_section_id());
            known.set_previous_chapter_id(detail.previous_chapter_id());
            known.set_next_chapter_id(detail.next_chapter_id());
            *known.mutable_chapter_item() = detail.chapter_item();
            *known.mutable_lists() = detail.lists();
            // The key is read from the detail, as the answer itself is moved away here.
            chapters_[detail.chapter_id()] = asOfNow(std::move(known));
            app.PlayerStageManager->updateAndGetChapter(detail);
        }
    };
    take(Consts::ChapterType::NORMAL, chapters.normal());
    take(Consts::ChapterType::ELITE, chapters.elite());
}

template <class Reply>
PveManager::Known<Reply> PveManager::asOfNow(Reply reply)
{
    return {std::move(reply), app.GameSession->getPlayerInfo().level};
}

template <class Reply>
bool PveManager::judgeIfReloadOnlineData(const Known<Reply>& chapter)
{
    // An answer stored at level 30 is old at 31, and fresh as long as the level is 30.
    return app.GameSession->getPlayerInfo().level > chapter.level;
}

void PveManager::loadChapter(int id, int kind, Then<const pb::SectionListResponse&> then,
                             bool fastGo)
{
    // From memory, the callback runs before this returns; otherwise it runs when the server has
    // answered.
    if (const auto* const known = findIn(chapters_, id); known && !judgeIfReloadOnlineData(*known))
        return then(known->reply);
    const auto fill = [=](pb::SectionListRequest& request) {
        request.set_type(kind);
        // Without an id the server chooses the chapter.
        if (id) request.set_chapter_id(id);
        request.set_flag_fast_go(fastGo);
    };
    const auto change = [this](const pb::SectionListResponse& reply) {
        // Stored under the id in the answer, not the one asked for, which is 0 when the current
        // chapter was wanted.
        chapters_[reply.chapter_id()] = asOfNow(reply);
        app.PlayerStageManager->updateAndGetChapter(reply);
    };
    ask(api::ListStages, fill, change, then);
}

void PveManager::loadCurrentChapter(int kind, Then<const pb::SectionListResponse&> then,
                                    bool fastGo)
{
    constexpr int current = 0; // no chapter has this number
    // As nothing is stored under 0, this asks the server each time.
    loadChapter(current, kind, std::move(then), fastGo);
}

void PveManager::reflashChapterDta(int id, int kind, bool fastGo)
{
    // Must come first, or loadChapter() would find the old answer and ask for nothing.
    forgetChapter(id);
    loadChapter(id, kind, {}, fastGo);
}

void PveManager::loadSection(int section, Then<const pb::SectionDetailResponse&> then)
{
    const auto fill = [section](pb::SectionDetailRequest& request) {
        request.set_section_id(section);
    };
    const auto change = [section](const pb::SectionDetailResponse& reply) {
        // Looked up when the answer arrives, and skipped if the client doesn't know the section or
        // the answer brings no details.
        PlayerSectionInfo* const known = app.PlayerStageManager->getSectionByID(section);
        if (known && reply.has_section_item()) known->update(reply.section_item());
    };
    ask(api::GetSectionDetail, fill, change, then);
}

PlayerSectionInfo* PveManager::loadUniqueSection(int section) const
{
    return app.PlayerStageManager->getSectionByID(section);
}

// --- Fights

void PveManager::startFight(int section, Then<bool> then)
{
    app.GameSession->setStagePlayMode(Consts::StagePlayStyle::PVE);
    // The return type is spelled out because the two branches make different classes.
    const auto make = [section]() -> std::unique_ptr<Stage> {
        if (section == Consts::moon_section_id) return std::make_unique<EndlessStage>();
        return std::make_unique<CampaignStage>(section);
    };
    startBattle(make, std::move(then));
}

void PveManager::startHellFight(int section, const LineUp& lineUp, Then<bool> then)
{
    app.GameSession->setStagePlayMode(Consts::StagePlayStyle::HELL);
    const auto make = [section, &lineUp] {
        return std::make_unique<CampaignStage>(section, Party::ofHell(lineUp));
    };
    startBattle(make, std::move(then));
}

// --- Hell

// By the server's calendar, whose days the challenges belong to.
static int today()
{
    return app.GameSession->serverDate().day;
}

void PveManager::loadHellChapter(int id, Then<const pb::CityListResponse&> then)
{
    const bool current = hellDay_ == today();
    const auto* const known = findIn(hell_, id);
    // A chapter stored yesterday is asked for again even at the same level, since its tries were
    // yesterday's.
    if (known && current && !judgeIfReloadOnlineData(*known)) return then(known->reply);
    PublicApi::sendCityList(Consts::ChapterType::HELL, id, std::move(then));
}

void PveManager::takeHellChapter(const pb::CityListResponse& reply)
{
    hellDay_ = today();
    hell_[reply.chapter_id()] = asOfNow(reply);
    // Comes after the chapter is stored. The tries are shared by all of hell, so the newest count
    // also goes into the chapters stored earlier.
    updateChallengeTimes(reply.challenge_times());
}

void PveManager::unlockHellCity(int city, int starCost, Then<bool> then)
{
    PublicApi::sendUnlockCity(city, starCost, std::move(then));
}

void PveManager::loadHellFloor(int city, Then<const pb::FloorListResponse&> then, bool fastGo)
{
    PublicApi::sendFloorList(city, std::move(then), fastGo);
}

void PveManager::updateChallengeTimes(int times)
{
    challengeTimes_ = times;
    // Each stored answer has its own copy of the count. Left alone, a chapter shown from memory
    // would tell an old one.
    for (auto& [id, chapter] : hell_) chapter.reply.set_challenge_times(times);
}

void PveManager::addChallengeTimes(int num)
{
    // Until the server has told the count there is nothing to add to, and it stays unknown. With 5
    // known, -1 leaves 4 everywhere.
    if (challengeTimes_) updateChallengeTimes(*challengeTimes_ + num);
}

PlayerPetInfo* PveManager::getSweepPet(int section) const
{
    const PlayerSectionInfo* const stage = loadUniqueSection(section);
    // Hell has a formation of its own, whose pet comes first. Without one there, or for a section
    // that isn't known, it is the main pet.
    if (stage && stage->type == Consts::ChapterType::HELL)
        if (const auto pet = app.GameSession->getFormationData().getHellFormation().pet_id)
            return app.GameSession->getPetInfo().getPet(*pet);
    return app.GameSession->getMainPet();
}
