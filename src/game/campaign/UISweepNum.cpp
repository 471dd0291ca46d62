/*
 * Lets the player pick a number of sweeps and checks each raise before it happens. mayRaise tests
 * tries, energy and the pet's mood for the new total; start and changePet both close the box and
 * then hand over to the caller's callbacks.
 */
#include "game/campaign/UISweepNum.hpp"

#include "engine/Button.hpp"
#include "game/App.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/campaign/Sweep.hpp"
#include "game/campaign/UIStageDetailNotice.hpp"
#include "game/guide/Guides.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/PlayerPetInfo.hpp"
#include "rules/Limits.hpp"

#include <fmt/format.h>

// As remain_ this switches off the check of tries, here and in start.
static constexpr int noLimit = -1;

static void refuse(const std::string& why)
{
    PublicApi::setErrorNoticeMessage(why);
}

UISweepNum::UISweepNum(PlayerSectionInfo& stage, int remain, std::function<void(int)> sweep,
                       std::function<void()> changePet)
    : Screen("StageSweepUI.ExportJson"),
      stage_(stage),
      remain_(remain),
      sweep_(std::move(sweep)),
      changePet_(std::move(changePet)),
      count_(get<Widget>("SweepCount"))
{
    get<Label>("juanCount").setText(fmt::format("x{}", sweepTickets()));
    count_.setRange(1, sweepTickets());
    count_.onRaise([this](int next) { return mayRaise(next); });
    if (remain == 1) get<Button>("plus").setBright(false);
    get<Button>("btnStartSweep").onTap([this] { start(); });
    get<Button>("Btnexit").onTap([this] { exit(); });
}

// The first check that fails tells its reason and stops the raise. Costs grow with the whole
// number: at 6 energy a sweep, going from 4 to 5 needs 30, not 6 more.
bool UISweepNum::mayRaise(int next)
{
    if (remain_ != noLimit && next > remain_) {
        refuse(fmt::format("今日挑战次数剩余{}次", remain_));
        return false;
    }
    if (stage_.energyRequire * next >= limit::energy) {
        refuse("消耗体力已超过体力上限");
        return false;
    }
    if (app.GameSession->getPlayerInfo().energy < stage_.energyRequire * next) {
        refuse("体力不足");
        openShortage(*this, Shortage::noEnergy);
        return false;
    }
    const PlayerPetInfo* const pet = app.PveManager->getSweepPet(stage_.section_id);
    // Without a pet for this stage mood costs nothing, so nothing is left to check.
    if (!pet) return true;
    if (moodForSweep(*pet, next) > Consts::petItemMaxMood) {
        refuse("消耗心情已超过宠物心情上限");
        return false;
    }
    if (pet->mood < moodForSweep(*pet, next)) {
        refuse("宠物心情不足");
        openShortage(*this, Shortage::noMood, pet->pet_id, [this] { changePet(); });
        return false;
    }
    return true;
}

void UISweepNum::start()
{
    const int num = count_.number();
    // Catches what no raise has tested: with 0 tries left even a single sweep is refused, and the
    // box stays open.
    if (remain_ != noLimit && num > remain_)
        return refuse(fmt::format("今日挑战次数剩余{}次", remain_));
    // A local copy outlives the members, which may go with the box.
    const auto sweep = sweep_;
    exit();
    sweep(num);
}

void UISweepNum::changePet()
{
    const auto change = changePet_;
    exit();
    change();
}
