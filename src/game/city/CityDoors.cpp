/*
 * Puts the tappable buildings, icons and fans of buttons on the city map and leads each tap to its
 * screen. Two tables say what there is; the constructor makes the nodes from them and keeps
 * pointers to them. A tap on an icon goes through press, which checks the gate and then either
 * unfolds a fan at once or sends the player walking and enters the screen when the shine has
 * ended. That waiting step is kept in shone_, which also blocks further presses. Marks are renewed
 * every second, and icons fade every frame where screen buttons cover them.
 */
#include "game/city/CityDoors.hpp"

#include "engine/Armature.hpp"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/city/CityMap.hpp"
#include "game/city/MainScene.hpp"
#include "game/city/Shaking.hpp"
#include "game/guide/Guides.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Gates.hpp"
#include "game/pieces/Looks.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/quest/QuestManager.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <array>

using namespace engine;

// --- What there is. Places on the map count from its lower left corner.

struct Building
{
    std::string_view key;
    Vec2 icon;
    Vec2 walk;
    const char* name;
    // Without a screen it unfolds its fan.
    std::optional<Door> screen = {};
    // Null means that the building is open to everybody.
    const Gate* gate = nullptr;
};
static constexpr Building buildings[]{
    {"main_equip_icon", {170, 375}, {280, 227}, "装备建筑物"},
    {"main_lottery_icon", {923, 520}, {710, 395}, "", doors::lottery, &gates::lottery},
    {"main_operation_icon", {620, 720}, {660, 545}, "英雄建筑物"},
    {"main_pet_icon", {2110, 955}, {1950, 815}, "宠物建筑物", doors::pets, &gates::pets},
    {"main_PVP_icon", {800, 835}, {850, 665}, "活动副本建筑物"},
    {"main_task_icon", {1240, 835}, {1165, 685}, "", doors::bounties, &gates::bounties},
    {"main_WB_icon", {1460, 813}, {1320, 585}, "运营活动建筑物"},
};

// One button of a fan. Its building is the key of the icon that unfolds it, and several rows may
// share one.
struct FanButton
{
    std::string_view building;
    std::string_view key;
    const char* picture;
    float x;
    std::optional<Door> screen;
    const char* page = "";
    const Gate* gate = nullptr;
};
// The order of the rows counts: fans_ holds the made buttons by the same index.
static constexpr FanButton fanButtons[]{
    {"main_equip_icon", "main_equip_icon", "equp", 670, doors::equipment},
    {"main_operation_icon", "main_troup_icon", "troup", 512, doors::lineUp},
    {"main_operation_icon", "main_skill_icon", "skill", 652, doors::skills},
    {"main_operation_icon", "main_star_icon", "star", 798, doors::stars},
    {"main_PVP_icon", "main_arena_icon", "arena", 390, doors::arena, "", &gates::arena},
    {"main_WB_icon", "main_WB_icon", "WB", 652, doors::worldBoss, "", &gates::worldBoss},
    {"main_PVP_icon", "main_JY_icon", "jy", 530, doors::map, "elite", &gates::eliteStages},
    {"main_PVP_icon", "main_TT_icon", "tt", 670, doors::map, "heaven", &gates::stages},
    {"main_PVP_icon", "main_Hell_icon", "hell", 810, doors::map, "hell", &gates::stages},
    {"main_PVP_icon", "main_guild_icon", "guild", 960, {}},
};
static constexpr float fanHeight = 60;
static constexpr int fanOrder = 100;

static constexpr Vec2 lottery{930, 429};
static constexpr Vec2 mailbox{730, 640};
static constexpr Vec2 letter{730, 740};
static constexpr int iconOrder = 1243; // over everybody who walks below
static constexpr float iconScale = 0.8f;
static constexpr float mailScale = 0.4f;

// The key has to be in the table, as the result of the search is dereferenced unchecked.
static const Building& building(std::string_view key)
{
    return *std::ranges::find(buildings, key, &Building::key);
}

Vec2 CityDoors::walkPoint(std::string_view key)
{
    return building(key).walk;
}

const char* CityDoors::buildingName(std::string_view key)
{
    return building(key).name;
}

static std::shared_ptr<Armature> makeShine()
{
    loop().armatures.load("effect/tubiaotexiao/tubiaotexiao.ExportJson");
    return make<Armature>("tubiaotexiao");
}

CityDoors::CityDoors(MainScene& city, CityMap& map, const Screen& ui)
    : city_(city),
      map_(map),
      shine_(map.add(makeShine(), iconOrder + 1))
{
    shine_.setVisible(false);
    shine_.onMovement([this](MovementEvent event, const std::string&) {
        // Only the end of the shine matters; the start event would hide it at once.
        if (event == MovementEvent::start) return;
        shine_.setVisible(false);
        // shone_ is emptied before the call, so the step runs once and may itself lead to a new
        // press.
        if (const auto then = std::exchange(shone_, {})) then();
    });
    // The order matters: the bounty mark hangs on an icon's disc, updateMarks needs that mark and
    // the letter, and setBtnHX runs over the icons.
    addBuildings();
    addIcons();
    constexpr Vec2 corner{126, 126};
    reward_ = &map_.get<Node>("main_task_icon")
                   .parent()
                   ->add(make<Image>(loop().pictures.frame("common_hd.png")), 1);
    reward_->setName("bounty_mark");
    reward_->setPosition(corner);
    map_.every(1, [this] { updateMarks(); });
    setFunIcon();
    updateMarks();
    setBtnHX();
    // The node is held by reference and read every frame, so it has to last as long as these calls
    // do.
    map.everyFrame([this, &buttons = ui.get("MainSceneUI")] { clear(buttons); });
}

void CityDoors::addBuildings()
{
    // Sorted by the foot of the picture, not its middle: one 200 high at scale 0.4 and y 640 has
    // its foot at 640 - 200 * 0.4 / 2 = 600.
    const auto addButton = [this](const char* picture, Vec2 place, float scale, auto press) {
        auto& button = map_.add(make<Button>(loop().pictures.frame(picture)));
        button.setScale(scale);
        button.setPosition(place);
        // People who walk behind the building are hidden by it.
        button.setOrder(map_.orderAt({0, place.y - button.size().height * scale / 2}));
        button.onTap(press);
    };
    addButton("main_lottery_build.png", lottery, 1, [this] {
        TOGUIDEBYTOUCH(GuidePhase::tapped);
        press("main_lottery_icon");
    });
    const auto openMail = [this] {
        unVisibleBtn();
        city_.enter(doors::mail);
    };
    addButton("zhucheng_yx.png", mailbox, mailScale, openMail);
    newMail_ = &map_.add(make<Image>(loop().pictures.frame("zhucheng_xf.png")), iconOrder);
    newMail_->setName("new_mail");
    newMail_->setScale(mailScale);
    newMail_->setPosition(letter);
    newMail_->setTouchEnabled(true);
    newMail_->onTap(openMail);
    newMail_->run(getShake(2));
}

void CityDoors::addIcons()
{
    for (const Building& one : buildings) {
        const auto add = [&](Node& below, const std::string& picture, Vec2 place) -> Image& {
            auto& view = below.add(make<Image>(loop().pictures.frame(picture)), iconOrder);
            view.setScale(iconScale);
            view.setPosition(place);
            view.setTouchEnabled(true);
            view.onTap([this, &one] { press(one.key); });
            icons_.push_back(&view);
            return view;
        };
        // Each icon is two images, a disc on the map and the picture lying on it. Only the picture
        // bears the key as its name, so the disc is reached as its parent. Both take taps and both
        // are in icons_.
        Image& disc = add(map_, "main_icon_btn_bg.png", one.icon);
        add(disc, fmt::format("{}.png", one.key), {75, 76}).setName(std::string(one.key));
    }
}

// An icon that comes under the buttons at the edge of the screen fades the more of it they cover.
void CityDoors::clear(const Node& buttons)
{
    constexpr float reach = 45;
    static constexpr std::array around{Vec2{0, 0}, Vec2{-reach, 0}, Vec2{reach, 0}, Vec2{0, -reach},
                                       Vec2{0, reach}};
    for (Image* const icon : icons_) {
        if (icon->parent() != &map_) continue; // it fades with what it lies on
        const Vec2 middle = icon->toScreen({icon->size().width / 2, icon->size().height / 2});
        // Counts covered points out of five, not buttons, so two buttons over the same point count
        // once. Hidden buttons don't count.
        const auto covered = std::ranges::count_if(around, [&](Vec2 way) {
            return std::ranges::any_of(buttons.children(), [&](const auto& button) {
                return button->visible() && button->covers(middle + way);
            });
        });
        // Two covered points of five leave an opacity of 1 - 2/5 = 0.6; with all five the icon
        // can't be seen.
        icon->setOpacity(1 - static_cast<float>(covered) / around.size());
    }
}

void CityDoors::setFunIcon()
{
    for (const FanButton& row : fanButtons) {
        const auto picture = loop().pictures.frame(fmt::format("main_icon_{}.png", row.picture));
        auto& button = city_.add(make<Button>(picture), fanOrder);
        button.setName(fmt::format("main_icon_{}", row.picture));
        button.setPosition(row.x, fanHeight);
        button.setVisible(false);
        button.onTap([this, &row] { pressFan(row); });
        fans_.push_back(&button);
        // Grey, but it still takes taps, and pressFan answers them with a notice.
        if (!row.screen) PublicApi::makeImageGray(button, true);
    }
}

// Turns the row's place in the table into an index of fans_; an unknown key gives null.
Button* CityDoors::fanButton(std::string_view key) const
{
    const auto found = std::ranges::find(fanButtons, key, &FanButton::key);
    return found == std::end(fanButtons) ? nullptr
                                         : fans_[static_cast<std::size_t>(found - fanButtons)];
}

// --- What they do

void CityDoors::press(std::string_view key)
{
    if (shone_) return; // another finger was first, and the city waits for what it has opened
    const Building& one = building(key);
    // Folds any open fan, even if the gate then refuses. The guide hears the key only of a
    // building with a screen of its own, since a fan hasn't entered anything yet.
    unVisibleBtn(one.screen ? key : "");
    if (one.gate && !one.gate->passes()) return;
    if (!one.screen) {
        unfold(key);
        // With no step to wait for, shone_ stays empty and the next press is accepted while the
        // shine still plays.
        showIconShining(key, {});
        return;
    }
    map_.setDestination(one.walk);
    // Busy until the shine ends; the step below must release the city before it enters the screen.
    city_.setBusy(true);
    showIconShining(key, [this, &one] {
        city_.setBusy(false);
        city_.enter(*one.screen);
    });
}

// Shows every button whose row names this building: "main_PVP_icon" brings up five, "main_WB_icon"
// one.
void CityDoors::unfold(std::string_view key)
{
    for (std::size_t i = 0; i < fans_.size(); ++i)
        if (fanButtons[i].building == key) popIn(*fans_[i]);
    TOGUIDEBYTOUCH(GuidePhase::arrived);
}

void CityDoors::popIn(Button& button)
{
    button.setVisible(true);
    // A button tapped open again in the middle of its pop starts afresh from scale 1 instead of
    // running two actions at once.
    button.stopActions();
    button.setScale(1);
    button.run(sequence(scaleTo(popInSeconds / 2, 1.4f), scaleTo(popInSeconds / 2, 1)));
}

void CityDoors::pressFan(const FanButton& row)
{
    TOGUIDEBYTOUCH(GuidePhase::tapped);
    unVisibleBtn(row.key);
    // A missing screen is tested first, because the last branch dereferences it. A row without a
    // gate enters straight away, with its page telling the map which row to open.
    if (!row.screen)
        PublicApi::setErrorNoticeMessage("公会功能即将开放，敬请期待...");
    else if (!row.gate || row.gate->passes())
        city_.enter(*row.screen, {.page = row.page});
}

void CityDoors::unVisibleBtn(std::string_view entered)
{
    for (Button* const button : fans_) button->setVisible(false);
    updateNowGuideByFunName(entered);
}

// However often somebody presses.
void CityDoors::showIconShining(std::string_view key, std::function<void()> then)
{
    // Replaces whatever was waiting, which is why press returns early while a step is pending.
    shone_ = std::move(then);
    shine_.setPosition(building(key).icon);
    shine_.setVisible(true);
    shine_.play("tubiaotexiao", false);
}

const Node& CityDoors::sign(std::string_view key) const
{
    return *map_.get<Node>(key).parent(); // the disc below the picture
}

// The board's sign has a mark while a finished quest waits there for its reward.
void CityDoors::updateMarks()
{
    QuestManager& quests = app.GameSession->getQuest();
    const auto waits = [&quests](int type) {
        return std::ranges::any_of(quests.getQuestList(type), [](const auto& quest) {
            return quest.second.getState() == QuestState::CANREWARD;
        });
    };
    using Type = pb::DefineQuestItem;
    // Both conditions are needed: the board is open to the player, and a daily or period quest can
    // be rewarded.
    reward_->setVisible(gates::bounties.isOpen() &&
                        (waits(Type::TYPE_DAILY) || waits(Type::TYPE_PERIOD)));
    newMail_->setVisible(app.GameSession->getPlayerInfo().have_new_mail);
}

// Can be called again at any time: it stops the old pulse and resets the scale first, so pulses
// don't pile up.
void CityDoors::setBtnHX()
{
    for (Image* const icon : icons_) {
        icon->stopActions();
        icon->setScale(iconScale);
        // While this holds, the icons rest at iconScale; otherwise they swing between 0.78 and
        // 0.82, 0.9 seconds a round.
        if (isDoNowHand()) continue;
        icon->run(
            repeatForever(sequence(scaleTo(0.3, 0.78f), scaleTo(0.3, 0.8f), scaleTo(0.3, 0.82f))));
    }
}
