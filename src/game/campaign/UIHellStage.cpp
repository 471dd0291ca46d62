/*
 * Shows one city of hell as a list of floors and, for the chosen floor, a list of roads, with what
 * the chosen road costs and drops. loadData() keeps the server's answer as plain flags, picks a
 * place and builds the floors; choosing a floor rebuilds its roads and then chooses a road, which
 * fills in the details. presentFloor_ and presentRoad_ are the state that the buttons, fight() and
 * sweep() go by. After a sweep or on a new day the floors are asked for again, while the chosen
 * place stays.
 */
#include "game/campaign/UIHellStage.hpp"

#include "Bag.pb.h"
#include "Fight.pb.h"
#include "Player.pb.h"
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "engine/Slider.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/account/Rewards.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/campaign/Sweep.hpp"
#include "game/campaign/UIHellTroupe.hpp"
#include "game/common/PublicApi.hpp"
#include "game/heroes/HeroRequests.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/Looks.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"
#include "game/shop/UIShopFastBuy.hpp"

#include <fmt/format.h>

#include <cstdlib>
#include <limits>

static constexpr int token = 30001; // one more challenge in hell
static constexpr int dropSlots = 5;
static constexpr float fightBeside = 1063; // with the sweep's button to its left
static constexpr float fightAlone = 846;
static constexpr Color fresh{63, 143, 43, 255};
static constexpr Color done{216, 40, 48, 255};

UIHellStage::UIHellStage(int section)
    : Screen("StageHellDetailUI.ExportJson"),
      floorList_(get<ListView>("floorScrollView")),
      roadList_(get<ListView>("stageScroll")),
      floorItem_(takeTemplate<Widget>("floorItem")),
      roadItem_(takeTemplate<Widget>("road")),
      section_(section),
      newDay_(*this, [this](const Then<bool>& answered) { askAnew(answered); })
{
    joinHandle(floorList_, get<Widget>("slidertop"));
    get<Button>("Btnexit").onTap([this] { exit(); });
    get<Button>("btnfight").onTap([this] { fight(); });
    get<Button>("btnsaodang").onTap([this] { sweep(); });
    get<Button>("btnaddfight").onTap([this] { showAddChance(); });
}

void UIHellStage::show()
{
    setChallengetimes();
    Screen::show();
}

// --- The city

void UIHellStage::keep(const pb::FloorListResponse& reply)
{
    // The chosen place isn't touched here, so a caller that doesn't follow with findPlace() relies
    // on the new floors still having that position.
    floors_.clear();
    for (const pb::FloorItemPB& item : reply.floors()) {
        Floor& floor = floors_.emplace_back();
        floor.reached = item.can_play() == 1;
        floor.finished = item.is_finish() == 1;
        for (const pb::SectionItemPB& road : item.sections())
            floor.roads.push_back(
                {road.define_section().section_id(), road.can_play() == 1, road.is_played() == 1});
    }
}

// The last road that is open before the first that isn't, or the one nearest to what was asked for.
void UIHellStage::findPlace()
{
    presentFloor_ = presentRoad_ = 0;
    // Once false this stays false, on later floors too. With three open roads on the first floor
    // and one on the second, the last place taken is presentFloor_ 1, presentRoad_ 0.
    bool reached = true;
    int nearest = std::numeric_limits<int>::max();
    for (int i = 0; i < static_cast<int>(floors_.size()); ++i) {
        const Floor& one = floors_[static_cast<std::size_t>(i)];
        reached = reached && one.reached;
        for (int k = 0; k < static_cast<int>(one.roads.size()); ++k) {
            const Road& way = one.roads[static_cast<std::size_t>(k)];
            reached = reached && way.open;
            const int away = std::abs(way.section - section_);
            // When a section is asked for, a road has to be strictly nearer to be taken, so of two
            // equally far the earlier stays: for 12 among 10, 11 and 13 the distances are 2, 1 and
            // 1, and 11 wins. Whether the road is open doesn't count then.
            if (section_ ? away >= nearest : !reached) continue;
            nearest = away;
            presentFloor_ = i;
            presentRoad_ = k;
        }
    }
}

void UIHellStage::loadData(const pb::FloorListResponse& reply)
{
    cityId = reply.city_id();
    keep(reply);
    findPlace();
    const PlayerCityInfo city = app.PveManager->loadHellSection(cityId);
    get<Label>("labelTitle").setText(city.name);
    get<Label>("introLabel").setText(city.remark);
    setFloorSroll();
    // This keeps the road that findPlace() chose, unlike a tap on a floor, which starts at its
    // first road. The floor must exist and have a road by now, for floor() and road() throw
    // otherwise.
    chooseFloor(presentFloor_);
    floorList_.arrange();
    floorList_.setOffset(floorList_.offsetToShow(floorList_.item(presentFloor_)));
    setChallengetimes();
}

void UIHellStage::setFloorSroll()
{
    floorList_.clear();
    for (int i = 0; i < static_cast<int>(floors_.size()); ++i) {
        auto& item = floorList_.push(copy(*floorItem_));
        auto& button = item.get<Button>("btnFloor");
        button.setTitle(fmt::format("第{}层", i + 1));
        button.onTap([this, i] {
            // The road chosen before may not exist on this floor, and road() throws beyond the
            // last one.
            presentRoad_ = 0;
            chooseFloor(i);
        });
        item.get("lockimg").setVisible(!floors_[static_cast<std::size_t>(i)].reached);
    }
}

void UIHellStage::chooseFloor(int number)
{
    presentFloor_ = number;
    for (int i = 0; i < floorList_.count(); ++i)
        floorList_.item(i).get<Button>("btnFloor").setBright(i == number);
    setRoadSroll();
    chooseRoad(presentRoad_);
}

// High, low, high: the roads run up and down.
void UIHellStage::setRoadSroll()
{
    constexpr float low = -26;
    roadList_.clear();
    for (int i = 0; i < static_cast<int>(floor().roads.size()); ++i) {
        const Road& way = floor().roads[static_cast<std::size_t>(i)];
        auto& item = roadList_.push(copy(*roadItem_));
        auto& place = item.get<Widget>("roadPlace");
        const bool isLow = i % 2 == 1;
        if (isLow) place.setPosition(place.x(), place.y() + low);
        item.get("wayDown").setVisible(isLow);
        // The first road has no way leading to it; the second shows wayDown, the third wayUp, and
        // so on in turn.
        item.get("wayUp").setVisible(!isLow && i > 0);
        item.get<Label>("btnLabel").setText(fmt::format("第{}路", i + 1));
        item.get("btnlock").setVisible(!way.open);
        auto& button = item.get<Button>("btnRoad");
        if (!way.open) button.setLook(Look::grey);
        // A locked road can be chosen as well, to see what it costs and drops; setRoadPlayInfo()
        // then keeps the fight button off.
        button.onTap([this, i] { chooseRoad(i); });
    }
}

void UIHellStage::chooseRoad(int number)
{
    presentRoad_ = number;
    for (int i = 0; i < roadList_.count(); ++i)
        roadList_.item(i).get("btnLightBG").setVisible(i == number);
    setRoadPlayInfo();
    if (const auto* const stage = app.PveManager->loadUniqueSection(road().section))
        showScetionInfo(*stage);
}

// --- The road

void UIHellStage::setRoadPlayInfo()
{
    get<Label>("presentStateLabel")
        .setText(fmt::format("当前位于：第{}层第{}路", presentFloor_ + 1, presentRoad_ + 1));
    auto& state = get<Label>("fightstate");
    state.setText(road().played ? "今日已挑战" : "今日未挑战");
    state.setColor(road().played ? done : fresh);
    auto& begin = get<Button>("btnfight");
    auto& clean = get<Button>("btnsaodang");
    const bool ready = road().open && !road().played;
    PublicApi::setButtonState(begin, ready);
    // On a tap sweep() asks whyNoSweep() again and shows the reason that greys the button here.
    clean.setLook(whyNoSweep().empty() ? Look::plain : Look::grey);
    clean.setVisible(floor().reached);
    begin.setPosition(floor().reached ? fightBeside : fightAlone, begin.y());
}

void UIHellStage::showScetionInfo(const PlayerSectionInfo& stage)
{
    get<Label>("eneryCostLabel").setText(std::to_string(stage.energyRequire));
    const std::vector<RewardRow> rewards = stage.getDisplayRewardItems();
    for (int i = 0; i < dropSlots; ++i) {
        auto& cell = get<Widget>(fmt::format("item0{}", i + 1));
        const auto slot = static_cast<std::size_t>(i);
        // With three rewards item01 to item03 are filled and the other two hidden; a sixth reward
        // wouldn't be shown.
        cell.setVisible(slot < rewards.size());
        if (slot < rewards.size()) showGoods(cell, Goods::of(rewards[slot]));
    }
}

// --- Challenges

void UIHellStage::setChallengetimes()
{
    get<Label>("fightcount")
        .setText(std::to_string(app.PveManager->getChallengeTimes().value_or(0)));
}

void UIHellStage::showAddChance()
{
    // This serves both ways: it is called at once for a token in the bag, or handed to the
    // purchase window together with the kind of goods to offer.
    const auto use = [this](int item, Then<> used) {
        const auto take = [this, used](const pb::BagItemUseResponse& reply) {
            if (!agreed(reply)) return;
            setChallengetimes();
            used();
        };
        PublicApi::fastUse(item, 1, Consts::BagItemScene::Hell, {this, take});
    };
    if (app.GameSession->getPlayerInfo().getItemList().contains(token))
        use(token, {});
    else
        addFastBuy(*this, {.type = Consts::FastGoodsTypeDefine::TYPE_TOKEN, .use = use});
}

// Who fell in hell has to rest, so the line-up asks how everybody is.
void UIHellStage::fight()
{
    // Unknown counts as none here, so before a list of cities has come a tap leads to
    // showAddChance() too.
    if (app.PveManager->getChallengeTimes().value_or(0) <= 0) return showAddChance();
    openOver(
        *this, make<UIHellTroupe>(road().section),
        [](auto then) { PublicApi::sendSlaveList(then); }, &UIHellTroupe::loadData);
}

std::string UIHellStage::whyNoSweep() const
{
    // Being out of challenges isn't among the reasons, so the button isn't greyed for it; sweep()
    // checks that itself.
    if (!floor().finished) return "通关本层后可以扫荡";
    return road().played ? "本关挑战次数已用完" : "";
}

void UIHellStage::sweep()
{
    if (const std::string why = whyNoSweep(); !why.empty())
        return PublicApi::setErrorNoticeMessage(why);
    if (app.PveManager->getChallengeTimes().value_or(0) <= 0)
        return PublicApi::setErrorNoticeMessage("挑战次数不足，请补充");
    // `again` stays empty, so whyNotAgain() tells the result window that the road's tries are used
    // up.
    if (const auto* const stage = app.PveManager->loadUniqueSection(road().section))
        sweepStage(*this, *stage, 1,
                   {.swept = [this] { setAfterSweepShow(); },
                    // The campaign's pet comes along: none can be placed for hell.
                    .changePet = [this] { openWay(*this, doors::lineUp); }});
}

void UIHellStage::setAfterSweepShow()
{
    const auto take = [this](const pb::FloorListResponse& reply) {
        if (!agreed(reply)) return;
        keep(reply);
        setRoadPlayInfo();
        setChallengetimes();
    };
    // The lists aren't built anew: setRoadPlayInfo() updates the chosen road, and the others are
    // read from the new flags when they are chosen.
    app.PveManager->loadHellFloor(cityId, {this, take});
}

void UIHellStage::askAnew(const Then<bool>& answered)
{
    const auto take = [this, answered](const pb::CityListResponse& reply) {
        if (agreed(reply)) setAfterSweepShow();
        answered(agreed(reply));
    };
    // The list of cities comes first, as it brings the number of challenges that
    // setAfterSweepShow() then shows. `answered` reports on that list alone, not on the floors.
    app.PveManager->loadHellChapter(app.PveManager->loadHellSection(cityId).chapter_id,
                                    {this, take});
}
