/*
 * Sweeps a stage for a number of rounds at once. Energy and then the pet's mood are checked here,
 * and what is lacking opens a shortage window instead of sending a request. When the server
 * agrees, the opener is brought up to date before the result window opens over it, which is also
 * told why another sweep is impossible, if it is.
 */
#include "game/campaign/Sweep.hpp"

#include "Fight.pb.h"
#include "game/App.hpp"
#include "game/campaign/CampaignRequests.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/campaign/UIStageDetailNotice.hpp"
#include "game/campaign/UISweepResult.hpp"
#include "game/common/PublicApi.hpp"
#include "game/guide/Guides.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/PlayerPetInfo.hpp"
#include "game/scenes/Opening.hpp"
#include "rules/Goods.hpp"

int sweepTickets()
{
    const auto& items = app.GameSession->getPlayerInfo().getItemList();
    const auto found = items.find(item::sweepTicket);
    return found == items.end() ? 0 : found->second.num;
}

int moodForSweep(const PlayerPetInfo& pet, int num)
{
    // A pet that costs 2 a fight needs petMinMood + 6 for three rounds; without a definition the
    // rounds cost nothing.
    return Consts::petMinMood + (pet.define ? pet.define->fight_mood_cost : 0) * num;
}

// Why it can't be swept once more, or nothing.
static std::string whyNotAgain(const pb::SectionSweepResponse& reply, const Sweep& how)
{
    if (!how.again) return "本关挑战次数已用完";
    if (sweepTickets() == 0) return "扫荡券不足";
    return reply.remain_number() == 0 ? "本关挑战次数已用完" : "";
}

void sweepStage(Screen& opener, const PlayerSectionInfo& stage, int num, const Sweep& how)
{
    if (app.GameSession->getPlayerInfo().energy < stage.energyRequire * num)
        return openShortage(opener, Shortage::noEnergy);
    const PlayerPetInfo* const pet = app.PveManager->getSweepPet(stage.section_id);
    if (pet && pet->mood < moodForSweep(*pet, num))
        return openShortage(opener, Shortage::noMood, pet->pet_id, how.changePet);
    // `how` is copied, since the answer may come after the caller's Sweep is gone.
    const auto take = [&opener, how](const pb::SectionSweepResponse& reply) {
        if (!agreed(reply)) return;
        if (how.swept) how.swept();
        auto& results =
            openOver(opener, make<UISweepResult>(reply, whyNotAgain(reply, how), how.again));
        QuestGuideDo(sweepGuide, 3, results);
    };
    PublicApi::SendSweepRequest(stage.section_id, num, {&opener, take});
}
