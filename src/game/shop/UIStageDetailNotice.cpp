/*
 * Tells the player what has run short and offers a way to get more. openShortage picks the text by
 * the Shortage and opens the notice. Its sell button closes it and opens the strip for quick
 * buying over the same opener. For a pet's mood, the strip uses food through feed, which asks for
 * the pet's state before it spends any.
 */
#include "game/shop/UIStageDetailNotice.hpp"

#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/campaign/CampaignRequests.hpp"
#include "game/common/PublicApi.hpp"
#include "game/net/Ask.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pet/PetRequests.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"
#include "game/shop/UIShopFastBuy.hpp"

#include <fmt/format.h>

struct Notice
{
    const char* message;
    const char* sell;
    const char* other;
    int goods; // see Consts::FastGoodsTypeDefine
};
// noticeOf uses the value of a Shortage as an index without a check, so the rows must keep the
// order of its values.
static constexpr Notice notices[]{
    {"亲，能量不够！", "增加能量", "取消", Consts::FastGoodsTypeDefine::TYPE_ENERGY},
    {"亲，宠物不愿意上战场哦！给它增加心情吧！", "增加心情", "换宠物",
     Consts::FastGoodsTypeDefine::TYPE_14},
    {"亲，扫荡券不够了！", "快速补充", "取消", Consts::FastGoodsTypeDefine::TYPE_SWEEP}};

static const Notice& noticeOf(Shortage shortage)
{
    return notices[static_cast<int>(shortage)];
}

UIStageDetailNotice::UIStageDetailNotice(Shortage shortage, std::function<void()> sell,
                                         std::function<void()> changePet)
    : Screen("StageEnergyUI.ExportJson")
{
    const Notice& notice = noticeOf(shortage);
    get<Label>("notice").setText(notice.message);
    get<Button>("btnAddEnergy").setTitle(notice.sell);
    get<Button>("btnNoEnergyExit").setTitle(notice.other);
    const auto leaveFor = [this](std::function<void()> next) {
        return [this, next] {
            // exit() may destroy the button and this handler with it, so the next step is copied
            // to the stack first. An empty one means that the button just closes the notice.
            const auto after = next;
            exit();
            if (after) after();
        };
    };
    get<Button>("btnAddEnergy").onTap(leaveFor(std::move(sell)));
    get<Button>("btnNoEnergyExit").onTap(leaveFor(std::move(changePet)));
}

static void say(const std::string& text)
{
    PublicApi::setErrorNoticeMessage(text, "#WHEAT");
}

// The pet's mood is asked for first: it may have recovered meanwhile.
static void feed(int id, int food, Then<> used)
{
    // Looked up anew each time, because the replies come later and the pet may be gone by then.
    // The lambdas below copy what they capture for the same reason.
    const auto pet = [id] { return app.GameSession->getPetInfo().getPet(id); };
    const auto fed = [=](bool agreed) {
        if (!agreed || !pet()) return;
        say(fmt::format("使用{}成功，宠物当前心情{}/{}", app.GameData->items.get(food).name,
                        pet()->mood, Consts::petItemMaxMood));
        // Reached only after a successful feeding. A refusal, a missing pet or a full mood leaves
        // the caller without this call.
        used();
    };
    const auto offer = [=](bool agreed) {
        if (!agreed || !pet()) return;
        if (pet()->mood < Consts::petItemMaxMood)
            PublicApi::feedPet(id, food, 1, {engine::forever, fed});
        else
            say("宠物的心情很好，时刻准备出击！");
    };
    PublicApi::Send_Quest_PetDetail({engine::forever, offer});
}

// Only the food needs to know the pet. Sweep tickets get an empty function, so the strip has no
// way to use them.
static FastBuy::Use useOf(Shortage shortage, int pet)
{
    if (shortage == Shortage::noEnergy) return useEnergy;
    if (shortage == Shortage::noSweep) return {};
    return [pet](int food, Then<> used) { feed(pet, food, used); };
}

void openShortage(Screen& opener, Shortage shortage, int pet, std::function<void()> changePet)
{
    if (shortage == Shortage::noEnergy) PublicApi::sendEnergyLack();
    // Bound to the opener and not to the notice, which has already been left when this runs.
    const Then<> sell{
        &opener, [&opener, shortage, pet] {
            addFastBuy(opener, {.type = noticeOf(shortage).goods, .use = useOf(shortage, pet)});
        }};
    openOver(opener, make<UIStageDetailNotice>(shortage, sell, std::move(changePet)),
             {.hidesOpener = false});
}
