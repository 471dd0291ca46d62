#pragma once

#include "Fight.pb.h"
#include "PlayerRecords.pb.h"
#include "engine/Then.hpp"
#include "game/common/Consts.hpp"
#include "game/player/PlayerCityInfo.hpp"
#include "game/player/PlayerSectionInfo.hpp"

#include <map>
#include <optional>

struct LineUp;
class PlayerPetInfo;

// What the client knows of the campaign's chapters from the server, so that it need not ask again
// for each. A known chapter is told at once, within the call; the level that the player has reached
// since may have opened more, and then the server is asked again.
class PveManager
{
    template <class... Arguments>
    using Then = engine::Then<Arguments...>;

public:
    // --- The campaign. A kind is one of Consts::ChapterType.

    // All normal and elite chapters, as every visit to the city brings them.
    void loadChapterData(const pb::PlayerChapterPB& chapters);
    // `fastGo` marks the search for where an item drops.
    void loadChapter(int id, int kind, Then<const pb::SectionListResponse&> then,
                     bool fastGo = false);
    // The one that the player has got to. Which one that is, only the server knows.
    void loadCurrentChapter(int kind, Then<const pb::SectionListResponse&> then,
                            bool fastGo = false);
    // Asks again, whatever is known.
    void reflashChapterDta(int id, int kind, bool fastGo = false);
    // What is known of a chapter no longer holds.
    void forgetChapter(int id) { chapters_.erase(id); }

    // A stage, with the tries that are left today.
    void loadSection(int section, Then<const pb::SectionDetailResponse&> then);
    // A stage with the player's progress. Nothing if there is none.
    PlayerSectionInfo* loadUniqueSection(int section) const;

    // The chapter of each type that the map showed last, and the type, until another player comes.
    std::map<int, int> selectedChapters;
    int selectedType = Consts::ChapterType::NORMAL;

    // --- Fights. The player goes with the campaign's line-up, into the endless challenge too, or
    // with one of its own into hell.
    // `then` hears whether there will be a fight, see startBattle.
    void startFight(int section, Then<bool> then = {});
    void startHellFight(int section, const LineUp& lineUp, Then<bool> then = {});

    // --- Hell
    void loadHellChapter(int id, Then<const pb::CityListResponse&> then);
    void takeHellChapter(const pb::CityListResponse& reply);
    void refreshHell() { hell_.clear(); }
    void unlockHellCity(int city, int starCost, Then<bool> then);
    void loadHellFloor(int city, Then<const pb::FloorListResponse&> then, bool fastGo = false);
    PlayerCityInfo loadHellSection(int city) const { return PlayerCityInfo(city); }

    // The fights that are left in hell today, the same for all of its chapters. Nothing until a
    // list of cities has come.
    std::optional<int> getChallengeTimes() const { return challengeTimes_; }
    void updateChallengeTimes(int times);
    void addChallengeTimes(int num);

    // The pet that comes along when a stage is swept: the line-up's for hell, or else the
    // campaign's.
    PlayerPetInfo* getSweepPet(int section) const;

private:
    // A chapter, and the level that the player had when the server told it.
    template <class Reply>
    struct Known
    {
        Reply reply;
        int level = 0;
    };
    template <class Reply>
    static Known<Reply> asOfNow(Reply reply);
    template <class Reply>
    static bool judgeIfReloadOnlineData(const Known<Reply>& chapter);

    std::int64_t player_ = 0;                                // whose chapters these are
    std::map<int, Known<pb::SectionListResponse>> chapters_; // by their ids
    std::map<int, Known<pb::CityListResponse>> hell_;
    int hellDay_ = 0; // of the month, when a list of cities came last: each has its own challenges
    std::optional<int> challengeTimes_;
};
