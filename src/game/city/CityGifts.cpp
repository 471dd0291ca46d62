/*
 * Decides what the gift corner of the city shows: one present button, or the activity buttons in
 * its place. updateLBType makes that choice from the bag and records it in lb_type, which the tap
 * handlers and hasOpenedNewcomers read later. It runs once at the end of construction and again
 * when a new day has brought fresh player data. Glow and red point are children of their button,
 * told apart by tag, so hiding a button hides them too.
 */
#include "game/city/CityGifts.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/city/MainScene.hpp"
#include "game/city/Shaking.hpp"
#include "game/common/Find.hpp"
#include "game/guide/Guides.hpp"
#include "game/player/PlayerInfo.hpp"
#include "rules/Activities.hpp"
#include "rules/Goods.hpp"

#include <fmt/format.h>

#include <utility>

// Used both to look into the bag and to tell the gift pack screen what to open, so the two must
// stay the same item.
static constexpr int newcomerGift = 70002;

// Children of one button are found again by these numbers, so they must differ from each other.
static constexpr int redPointTag = 1;
static constexpr int glowTag = 2;

CityGifts::CityGifts(MainScene& city, Screen& ui)
    : city_(city),
      lb_btn(ui.get<Button>("libao_btn")),
      yyhd_btn(ui.get<Button>("yyhd_btn")),
      sclb_btn(ui.get<Button>("sclb_btn")),
      yygl_btn(ui.get<Button>("yygl_btn")),
      caption_(ui.get<Image>("Image_libao_name")),
      yyglPlace_(yygl_btn.position()),
      newDay_(city, [this](Then<bool> answered) {
          // The choice is renewed before the answer is passed on, so whoever waits for it already
          // finds the right buttons. On a failed request the buttons stay as they were.
          PublicApi::Send_Player_Info_Player({&city_, [this, answered](bool yes) {
                                                  if (yes) updateLBType();
                                                  answered(yes);
                                              }});
      })
{
    // Every tap folds the fans of the doors first, then acts.
    const auto onPress = [this](Button& button, auto act) {
        button.onTap([this, act] {
            city_.unVisibleBtn();
            act();
        });
    };
    onPress(lb_btn, [this] { openPresent(); });
    onPress(yyhd_btn, [this] { openActivities(); });
    onPress(sclb_btn, [this] { city_.enter(doors::activities, {.page = "sc"}); });
    onPress(yygl_btn, [this] { city_.enter(doors::activities, {.page = "yy"}); });
    setBtnGuang(yyhd_btn, false);
    setBtnGuang(sclb_btn, true);
    setBtnGuang(yygl_btn, true);
    constexpr double rest = 10;
    sclb_btn.run(getShake(rest));
    // The second button starts 5 seconds after the first, half of the rest of 10, so the two don't
    // shake together.
    yygl_btn.after(rest / 2, [this] { yygl_btn.run(getShake(rest)); });
    updateLBType();
}

void CityGifts::openPresent()
{
    TOGUIDEBYTOUCH(GuidePhase::tapped);
    // Noted before the screen opens, since lb_type may have changed by the time hasOpenedNewcomers
    // is asked.
    opensNewcomers_ = lb_type == newcomer;
    city_.enter(doors::giftPack,
                {.target = lb_type == activation ? item::activationGift : newcomerGift});
}

// On the page where something waits.
void CityGifts::openActivities()
{
    const CompleteActivity& waiting = app.player().getCompleteActivity();
    // If both wait, "dl" wins over "tj"; if neither does, no page is named.
    city_.enter(doors::activities, {.page = waiting.dljl.any()   ? "dl"
                                            : waiting.tjhf.any() ? "tj"
                                                                 : ""});
}

bool CityGifts::hasOpenedNewcomers()
{
    // Asking clears the note whatever the answer is, so one opening is reported once at most. It
    // counts only if no present is shown any more.
    return std::exchange(opensNewcomers_, false) && lb_type == none;
}

bool CityGifts::updateLBType()
{
    const auto has = [](int item) { return app.player().getItemList().contains(item); };
    // With both presents in the bag, the activation gift comes first.
    if (has(item::activationGift)) return showPresent(activation);
    if (has(newcomerGift)) return showPresent(newcomer);
    if (isDoNowHand()) // which is about to bring it
        showPresent(newcomer);
    else
        showActivities();
    // False even when the newcomer's present is shown ahead of time, because it isn't in the bag
    // yet.
    return false;
}

bool CityGifts::showPresent(Kind kind)
{
    lb_type = kind;
    const char* const name = kind == activation ? "jh" : "xs";
    lb_btn.setPictures(loop().pictures.frame(fmt::format("main_icon_{}.png", name)));
    caption_.setPicture(loop().pictures.frame(fmt::format("zhucheng_libao_{}.png", name)));
    for (Node* const node : std::initializer_list<Node*>{&yyhd_btn, &sclb_btn, &yygl_btn})
        node->setVisible(false);
    lb_btn.setVisible(true);
    caption_.setVisible(true);
    return true;
}

void CityGifts::showActivities()
{
    lb_type = none;
    // An activity without progress data, or with an empty list, counts as still open; only a
    // leading 0 ends it.
    const auto isOver = [](int type) {
        const ActivityProgress* const one = findIn(app.player().getActivityData(), type);
        return one && !one->complete.empty() && one->complete.front() == 0;
    };
    using namespace Consts::PlatformType;
    const bool partner = app.PlatformType == Kesh || app.PlatformType == Tumo;
    lb_btn.setVisible(false);
    caption_.setVisible(false);
    yyhd_btn.setVisible(true);
    sclb_btn.setVisible(!isOver(activity::firstRecharge));
    yygl_btn.setVisible(!isOver(activity::rechargePack) && !partner);
    // Must follow the two setVisible calls above: if the first button is gone, the second moves
    // into its place, otherwise back to the place noted at construction.
    yygl_btn.setPosition(sclb_btn.visible() ? yyglPlace_ : sclb_btn.position());
    const CompleteActivity& waiting = app.player().getCompleteActivity();
    setRedPoint(yyhd_btn, waiting.dljl.any() || waiting.tjhf.any());
}

// --- What catches the eye. It belongs to the button, and is hidden with it.

void CityGifts::setBtnGuang(Button& button, bool withRedPoint)
{
    auto& glow = button.add(make<Sprite>(loop().pictures.frame("iconp.png")), -1, glowTag);
    glow.setPosition(button.size().width / 2, button.size().height / 2);
    glow.setBlendAdditive(true);
    glow.setOpacity(0);
    // Each of the three loops lasts 3 seconds (0.5 + 0.5 + 2, 1 + 1 + 1, 1 + 2), so light, size
    // and turn stay in step.
    glow.run(repeatForever(sequence(fadeIn(0.5), fadeOut(0.5), delay(2))));
    glow.run(repeatForever(sequence(scaleTo(1, 1.2f), scaleTo(1, 1), delay(1))));
    glow.run(repeatForever(sequence(rotateBy(1, 45), delay(2))));
    if (withRedPoint) setRedPoint(button, true);
}

void CityGifts::setRedPoint(Button& button, bool on)
{
    // The point is made on the first call and afterwards only shown or hidden, so repeated calls
    // don't pile up children.
    Node* point = button.childByTag(redPointTag);
    if (!point) {
        point = &button.add(make<Image>(loop().pictures.frame("common_hd.png")), 1, redPointTag);
        point->setScale(0.8f);
        constexpr Vec2 corner{40, 35};
        point->setPosition(Vec2{button.size().width / 2, button.size().height / 2} + corner);
    }
    point->setVisible(on);
}
