// What the client tells the server about its fights against waves.

#include "game/campaign/FightRequests.hpp"

#include "game/account/Loot.hpp"
#include "game/battle/Party.hpp"
#include "game/bulletin/BulletinManager.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/net/Ask.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/PlayerPetInfo.hpp"
#include "mox/Mox.hpp"
#include "rules/Bulletins.hpp"

// For the statistics of which stages are played, and to the end.
static void note(const char* title, const char* event, int section)
{
    // For section 101 the title ends in 101, and the same number goes along by itself as the last
    // argument.
    const std::string id = std::to_string(section);
    engine::mox().RData->setNEvent(title + id, event, id);
}
static void noteStart(int section)
{
    note("开始战斗_", "start_fight", section);
}
static void noteEnd(int section)
{
    note("结束战斗_", "end_fight", section);
}

// --- The start

static void join(auto& request, const Party& party)
{
    // The request is a template parameter, as both kinds of start carry their cards and pet in the
    // same way.
    for (const FightCard& card : party.cards) card.copyTo(*request.add_join_cards());
    party.addPet(request);
}

// Remembers the pet that goes along: a fight costs it some of its mood.
static void takePetAlong(const Party& party)
{
    // Cleared first, or the pet of an earlier fight would stay on record for a fight without one.
    app.GameSession->setFightPet({});
    if (!party.petFights) return;
    app.GameSession->setFightPet(party.pet->pet_id);
    party.pet->useMood();
}

void PublicApi::sendStartFight(int section, const Party& party,
                               Then<const pb::StartFightResponse&> then)
{
    const auto fill = [&](pb::StartFightRequest& request) {
        request.set_section_id(section);
        join(request, party);
    };
    // Runs only when the answer is there, so it holds its own copy of the party. Until then no
    // energy, mood or challenge is taken from the player.
    const auto change = [section, party](const pb::StartFightResponse&) {
        noteStart(section);
        const PlayerSectionInfo& stage = app.GameData->sections.get(section);
        app.player().energy -= stage.getEnergyRequire();
        app.player().updateEnergyPush();
        takePetAlong(party);
        if (stage.type == Consts::ChapterType::HELL) app.PveManager->addChallengeTimes(-1);
        // Dropped from memory, so that the next look at the chapter asks the server for it afresh.
        app.PveManager->forgetChapter(stage.chapter_id);
    };
    ask(api::StartFight, fill, change, then);
}

void PublicApi::Send_HeavenEndlessStartFight(const Party& party,
                                             Then<const pb::HeavenEndlessStartFightResponse&> then)
{
    const auto fill = [&](pb::HeavenEndlessStartFightRequest& request) {
        request.set_section_id(Consts::moon_section_id);
        join(request, party);
    };
    // Unlike an ordinary start, this one takes no energy, counts no challenge and forgets no
    // chapter.
    const auto change = [party](const pb::HeavenEndlessStartFightResponse&) {
        noteStart(Consts::moon_section_id);
        takePetAlong(party);
    };
    ask(api::HeavenEndlessStartFight, fill, change, then);
}

// --- The end

static void takeLoot(const pb::EndFightResponse& reply)
{
    // The call inside takes a reward list and goes to the loot code, not back to this function.
    for (const pb::FightRoundRewardPB& wave : reply.rewards())
        for (const pb::EnemyRewardPB& enemy : wave.enemy_rewards()) takeLoot(enemy.reward_list());
}

static bool isGreat(const pb::EndFightResponse& reply)
{
    // The type comes as text. What isn't a number turns into 0.
    const int kind = std::atoi(reply.sectionitem().drawtype().c_str());
    return kind == Consts::StageDrawType::PRIMARY || kind == Consts::StageDrawType::BOSS;
}

// All stars of a stage may open its chapter's elite twin.
static void openElite(const pb::EndFightResponse& reply)
{
    if (!reply.isfirstfullstar() || !isGreat(reply)) return;
    if (reply.player_info().level() < Consts::LevelToOpenSystem::elite_dungeon) return;
    // A normal chapter's twin has the next id: chapter 5 has 6, and both are shown as number 3. It
    // is loaded anew, since what is remembered of it may be from before it opened.
    app.PveManager->reflashChapterDta(reply.sectionitem().chapter_id() + 1,
                                      Consts::ChapterType::ELITE);
}

// Everybody hears of a stage's first three stars and of a chapter's end.
static void announce(const pb::EndFightResponse& reply)
{
    const pb::DefineSectionItem& stage = reply.sectionitem();
    // Relies on the order of the chapter types: those numbered above elite are not announced.
    if (stage.type() > Consts::ChapterType::ELITE || !isGreat(reply)) return;
    pb::ParametersPB parameters;
    parameters.set_nickname(app.player().nickname);
    parameters.set_type(stage.type());
    if (reply.isfirstfullstar()) {
        parameters.set_section_name(app.GameData->sections.get(stage.section_id()).getName());
        app.BulletinManager->addMessageNoLoad(bulletin::allStars, parameters);
    }
    const PlayerSectionInfo* const next =
        app.GameData->sections.find(reply.next_section().define_section().section_id());
    // A chapter is done when this first win leads to a stage of another chapter, or to none that
    // the client knows. Both messages can go out for one fight, and the second then still carries
    // the stage's name.
    if (reply.isfirstwin() && (!next || next->chapter_id != stage.chapter_id())) {
        parameters.set_chapter_name(app.GameData->chapters.get(stage.chapter_id()).chapter_name);
        app.BulletinManager->addMessageNoLoad(bulletin::chapterDone, parameters);
    }
}

static void takeEnd(const pb::EndFightRequest& report, const pb::EndFightResponse& reply)
{
    // The player, the cards and the pet are brought up to date after a defeat too. Loot, stars and
    // the next stage come only with a win.
    app.player().updatePlayerInfo(reply.player_info());
    for (const pb::FightCardPB& card : reply.join_cards()) app.player().takeProgress(card);
    // An id of 0 means that no pet went along.
    if (const pb::PetPB& pet = reply.join_pet(); pet.pet_id())
        app.player().setPetInfo(pet.pet_id(), pet.level(), pet.exp(), pet.mood());
    if (!report.win_flag()) return;
    takeLoot(reply);
    PlayerSectionInfo& stage = app.GameData->sections.get(report.section_id());
    stage.is_play = stage.is_finish = 1;
    // A worse repeat doesn't spoil the record: 3 stars before and 2 now leave 3.
    stage.star = std::max(stage.star, report.star());
    const pb::SectionItemPB& next = reply.next_section();
    // Nothing is found after the last stage, and then there is nothing to open.
    if (PlayerSectionInfo* const opened =
            app.GameData->sections.find(next.define_section().section_id()))
        opened->update(next);
    openElite(reply);
    announce(reply);
}

void PublicApi::sendEndFight(const pb::EndFightRequest& report,
                             Then<const pb::EndFightResponse&> then)
{
    // The report is copied, since it is still read when the answer comes.
    const auto change = [report](const pb::EndFightResponse& reply) {
        noteEnd(report.section_id());
        takeEnd(report, reply);
    };
    send(api::EndFight, report, change, then);
}

void PublicApi::Send_HeavenEndlessEndFight(const pb::HeavenEndlessEndFightRequest& report,
                                           Then<const pb::HeavenEndlessEndFightResponse&> then)
{
    // Only the statistics are touched here. What the answer says is left to the caller's own
    // callback.
    const auto change = [](const auto&) { noteEnd(Consts::moon_section_id); };
    send(api::HeavenEndlessEndFight, report, change, then);
}
