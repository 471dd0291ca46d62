/*
 * Fills the upper edge of the city from the player's data and turns taps there into screens,
 * purchases or the sound switch. Portrait, role and name are set once at construction; money,
 * energy, level and experience are read anew every second. The same beat drives the energy tab,
 * which slides out while energy recovers and asks the server for fresh data when the time has run
 * out. recovering_ and asking_ carry that state from one second to the next, so that neither the
 * slide nor the request is started twice.
 */
#include "game/city/CityHeader.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/Particles.hpp"
#include "engine/ProgressBar.hpp"
#include "engine/Sprite.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/city/MainScene.hpp"
#include "game/common/Sounds.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/pieces/TimeText.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/Portraits.hpp"
#include "game/player/SlaveManager.hpp"
#include "game/shop/UIShopRechargeConfirmWin.hpp"

#include <fmt/format.h>

#include <algorithm>

// Where the tab with the time until the next energy hides, and where it is seen.
static constexpr float tabIn = 718;
// Both are heights: the tab comes out by moving 21 units down, from 718 to 697.
static constexpr float tabOut = 697;

CityHeader::CityHeader(MainScene& city, Screen& ui) : city_(city), ui_(ui)
{
    showPlayer();
    listen();
    addSparkles();
    updateHeroData();
    // The energy is looked at first, so a tab that has to move starts in the same beat in which
    // the new number appears.
    ui.every(1, [this] {
        updateEnergy();
        updateHeroData();
    });
}

void CityHeader::showPlayer()
{
    const CardInfo& hero = app.player().getMainCard();
    const std::string model = app.SlaveManager->getHeroModelID();
    ui_.get<Image>("hero_header_img")
        .setPicture(loop().pictures.file(fmt::format("hero/{0}/hero_{0}_icon_yuan.png", model)));
    const int role = define::Card::id(hero.star, hero.card_type);
    ui_.get<Image>("hero_header_chara_type")
        .setPicture(loop().pictures.frame(
            fmt::format("common_job_type{}.png", app.SlaveManager->getRoleType(role))));
    ui_.get<Label>("txt_nickname").setText(app.player().nickname);
}

void CityHeader::listen()
{
    // The feature goes to unVisibleBtn as the door that was entered; only the VIP widgets name
    // one, the others pass an empty name.
    const auto onPress = [this](const char* widget, std::function<void()> act,
                                const char* feature = "") {
        ui_.get<Widget>(widget).onTap([this, feature, act = std::move(act)] {
            city_.unVisibleBtn(feature);
            act();
        });
    };
    const auto leadsTo = [this](Door screen) { return [this, screen] { city_.enter(screen); }; };
    // Three widgets lie side by side as one control, so each gets the same handler.
    for (const char* const part : {"hero_header_vip", "hero_header_vip_bg", "hero_header_vip_add"})
        onPress(part, leadsTo(doors::vip), "VIP");
    onPress("hero_header_panel", leadsTo(doors::profile));
    onPress("energy_add", [this] { city_.buy(Consts::FastGoodsTypeDefine::TYPE_ENERGY); });
    onPress("cash_add", [this] { openRecharge(city_); });
    onPress("Button_sound", [this] {
        setIsSound(!getIsSound());
        showMusic();
    });
    ui_.get<Widget>("pb_exp_bg").onTap([this] { tellExperience(); });
    showMusic();
}

void CityHeader::tellExperience()
{
    city_.enter(doors::navigator);
}

void CityHeader::showMusic()
{
    ui_.get<Button>("Button_sound")
        .setPictures(
            loop().pictures.frame(getIsSound() ? "common-sound.png" : "common-sound-off.png"));
}

// Now and then diamonds and the shop catch the light.
void CityHeader::addSparkles()
{
    // The strip is cut into count pictures of the given size, and the first one makes the sprite.
    // Between two rounds it is hidden for 3 seconds.
    const auto sparkle = [this](const char* file, Size each, int count, double seconds, Vec2 at) {
        const auto pictures = cut(loop().pictures.file(file), each, count);
        auto& sprite = ui_.add(make<Sprite>(pictures.front()), 9);
        sprite.setPosition(at);
        sprite.run(
            repeatForever(sequence(show(), showPictures(seconds, pictures), hide(), delay(3))));
    };
    // A widget may lie inside another, so its middle is taken to the screen and back into the
    // coordinates of ui_. The sparkles don't follow if the widget moves later.
    const auto placeOf = [this](const char* widget) {
        const Node& node = ui_.get<Node>(widget);
        return ui_.fromScreen(node.toScreen({node.size().width / 2, node.size().height / 2}));
    };
    sparkle("ui/mainscene_zuanshi.png", {64, 51}, 5, 0.15, placeOf("cash_icon"));
    sparkle("ui/mainscene_shangcheng.png", {138, 130}, 10, 0.09, placeOf("btn_shoucong"));
    ui_.add(make<Particles>("ui/zuanshilizi.plist"), 10).setPosition(placeOf("cash_icon"));
}

// --- What changes

void CityHeader::updateHeroData()
{
    ui_.get<Label>("cash_now_num").setText(addStringSpace(app.player().cash));
    ui_.get<Label>("coin_now_num").setText(addStringSpace(app.player().coin));
    ui_.get<Label>("energy_now_num").setText(addStringSpace(app.player().energy));
    ui_.get<ProgressBar>("energy_pb").setPercent(static_cast<float>(app.player().energy));
    updateHeroMessage();
}

// At the last level there is nothing left to gain, so the numbers and their slash are hidden and
// the bar stays full.
void CityHeader::updateHeroMessage()
{
    const CardInfo& hero = app.player().getMainCard();
    const int whole = app.GameSession->getCurrentLevelMaxExp();
    const bool atLast = hero.level >= Consts::MaxLevel;
    ui_.get<Label>("hero_header_level_num").setText(std::to_string(hero.level));
    ui_.get<Label>("hero_header_vip_num").setText(fmt::format("{}/", app.player().vip));
    ui_.get<Label>("num_exp").setText(addStringSpace(hero.exp));
    ui_.get<Label>("max_exp").setText(addStringSpace(whole));
    for (const char* const part : {"num_exp", "img_slash", "max_exp"})
        ui_.get(part).setVisible(!atLast);
    // 150 of 600 points give 25 percent. A whole of 0 is taken as 1, so nothing is divided by
    // zero.
    ui_.get<ProgressBar>("pb_exp").setPercent(
        atLast ? 100 : 100 * static_cast<float>(hero.exp) / static_cast<float>(std::max(whole, 1)));
}

// Runs once a second. It only reads the time left and doesn't count it down itself.
void CityHeader::updateEnergy()
{
    const bool recovers = app.player().energy < app.player().default_max_energy;
    // Only a change moves the tab. slideTab notes the new state at once, so the next beat doesn't
    // start the slide again.
    if (recovers != recovering_) slideTab(recovers);
    if (!recovers) return;
    const int left = app.player().recover_energy_next_time;
    constexpr int hour = 3600; // only minutes and seconds are shown
    // Whole hours are dropped: 3725 seconds are shown as 125, that is 2 minutes and 5 seconds.
    ui_.get<Label>("hero_tili_time").setText(minutesText(left % hour));
    // While an answer is pending the time may stay at 0 for several beats; asking_ keeps them from
    // sending the request again.
    if (left > 0 || asking_) return;
    asking_ = true;
    // The result isn't looked at: after a failure too asking_ is cleared, and the next beat asks
    // again if the time is still up.
    PublicApi::Send_Player_Info({&ui_, [this](bool) {
                                     asking_ = false;
                                     updateHeroData();
                                 }});
}

void CityHeader::slideTab(bool out)
{
    recovering_ = out;
    for (const char* const part : {"hero_tili_time_bg", "hero_tili_time"}) {
        Node& node = ui_.get<Node>(part);
        // A slide still under way is dropped, or its last step could hide a tab that has just been
        // called out.
        node.stopActions();
        // Visible during both ways, so that the tab is seen going in as well; only the end of the
        // slide hides it.
        node.setVisible(true);
        node.run(sequence(moveTo(1, {node.x(), out ? tabOut : tabIn}),
                          call([&node, out] { node.setVisible(out); })));
    }
}
