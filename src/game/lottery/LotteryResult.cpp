/*
 * Shows the prizes of a draw one after the other on a single panel. open() drops what has no
 * definition, keeps the rest and shows the first prize; each further tap shows the next through
 * initReward(), and the tap after the last one hides the panel. clickTimes_ counts the prizes
 * shown and is thereby also the index of the next. Heroes get their own part of the panel from
 * presentHero(), while pets, equipment and items share the other part.
 */
#include "game/lottery/LotteryResult.hpp"

#include "engine/Actions.hpp"
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/common/Sounds.hpp"
#include "game/guide/Guides.hpp"
#include "game/pieces/Congratulations.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/player/GameData.hpp"
#include "game/player/Portraits.hpp"

using namespace engine;
using Kind = pb::DefineItemPB;

// By the quality of equipment.
static constexpr Color reachColor[]{{107, 61, 28, 255},  {107, 61, 28, 255},  {63, 143, 43, 255},
                                    {47, 111, 192, 255}, {134, 69, 192, 255}, {216, 100, 23, 255}};

// The second of two quick taps on the draw would send the prize away unseen.
static constexpr double arrivalSeconds = 0.4;

// As it is when it comes.
static const define::Pet* petOf(const pb::DeltaItemPB& reward)
{
    return app.GameData->pets.find(define::Pet::key(1, reward.item_id()));
}

LotteryResult::LotteryResult(Widget& panel) : panel_(panel)
{
    panel.onTap([this] {
        if (arriving_) return;
        TOGUIDEBYTOUCH(GuidePhase::tapped);
        tap();
        // Only the tap that hides the panel reports an arrival. With three prizes the first two
        // taps show the second and the third, and the third tap closes.
        if (!panel_.visible()) TOGUIDEBYTOUCH(GuidePhase::arrived);
    });
    panel.get<Button>("Button_next_award").onTap([this] { tap(); });
}

void LotteryResult::open(std::vector<pb::DeltaItemPB> rewards)
{
    // What has no definition can't be shown.
    std::erase_if(rewards, [](const pb::DeltaItemPB& one) {
        // Later steps use get() and the result of petOf() without a check, so each prize has to be
        // found in the table of its kind here. Whatever is no hero, equipment or pet counts as an
        // item.
        if (one.type() == Kind::TYPE_CARD) return !app.GameData->cards.contains(one.item_id());
        if (one.type() == Kind::TYPE_EQUIP) return !app.GameData->equips.contains(one.item_id());
        if (one.type() == Kind::TYPE_PET) return !petOf(one);
        return !app.GameData->items.contains(one.item_id());
    });
    // With nothing to show the panel stays as it was, and the guide isn't told of an arrival.
    if (rewards.empty()) return;
    rewards_ = std::move(rewards);
    clickTimes_ = 0;
    playEffect("audio/main_receive_item.mp3");
    panel_.setVisible(true);
    arriving_ = true;
    // The panel's own action ends the pause, 0.4 seconds after the prizes came; until then taps on
    // the panel are ignored.
    panel_.run(sequence(delay(arrivalSeconds), call([this] { arriving_ = false; })));
    congratulate(panel_.get("Image_163"), panel_.get("Image_180"));
    initReward();
    TOGUIDEBYTOUCH(GuidePhase::arrived);
}

void LotteryResult::tap()
{
    // With two prizes the count is 1 after open(): the first tap finds 1 < 2 and shows the second
    // prize, the next finds 2 < 2 false and hides the panel.
    if (clickTimes_ < rewards_.size())
        initReward();
    else
        panel_.setVisible(false);
}

// Whoever joins has the stage to himself.
void LotteryResult::presentHero(const define::Card& hero)
{
    constexpr float large = 0.8f;
    auto& portrait = panel_.get<Image>("hero_half");
    portrait.setPicture(loop().pictures.file(
        getHeroIconPath(define::Card::id(hero.star, hero.card_type), heroIconType::half)));
    // The same picture serves every hero. If the last one is still growing, its action has to end
    // before the scale starts from 0 again, or both would set it.
    portrait.stopActions();
    portrait.setScale(0);
    portrait.run(easeBackOut(scaleTo(0.4, large)));
    showJob(panel_.get<Image>("hero_job"), hero.role_type);
    panel_.get<Label>("hero_name").setText(hero.card_name);
    showStars(panel_.get("hero_stars"), hero.star);
    panel_.get<Label>("hero_line").setText(hero.description);
    congratulate(panel_.get("Image_163"), panel_.get("Image_180"));
    playEffect("audio/hero_level_up.mp3");
}

// A weapon is for heroes of one kind, and a soul belongs to one hero.
void LotteryResult::showWhose(const pb::DeltaItemPB& reward)
{
    // Null and 0 mean that there is nothing to tell. Pets, and equipment other than weapons, leave
    // both so, which hides the badge and the stars.
    const define::Card* hero = nullptr;
    int job = 0;
    if (reward.type() == Kind::TYPE_EQUIP) {
        const define::Equip& equip = app.GameData->equips.get(reward.item_id());
        if (equip.type == Consts::EquipType::Weapon) job = equip.role_type;
    } else if (reward.type() == Kind::TYPE_ITEM) {
        // Only an item that can be composed into something has this setting, and find() gives null
        // when the product is no hero, so ordinary materials show no owner.
        const auto& made = app.GameData->items.get(reward.item_id()).compose_setting;
        hero = made ? app.GameData->cards.find(made->product_id) : nullptr;
        if (hero) job = hero->role_type;
    }
    auto& badge = panel_.get<Image>("Image_job");
    // The panel is reused from prize to prize, so visibility is set both ways; otherwise the badge
    // of the last prize would remain.
    badge.setVisible(job != 0);
    if (job) showJob(badge, job);
    auto& stars = panel_.get("award_stars");
    stars.setVisible(hero);
    if (hero) showStars(stars, hero->star);
}

void LotteryResult::initReward()
{
    // Needs a prize that wasn't shown yet. The count rises at once, so the next line already asks
    // whether another one follows: for a single prize 1 < 1 is false and the button is hidden.
    const pb::DeltaItemPB& reward = rewards_[clickTimes_++];
    panel_.get("Button_next_award").setVisible(clickTimes_ < rewards_.size());
    const bool isHero = reward.type() == Kind::TYPE_CARD;
    const bool isPet = reward.type() == Kind::TYPE_PET;
    panel_.get("hero_award").setVisible(isHero);
    panel_.get("Image_award").setVisible(!isHero);
    panel_.get("shine").setTint(
        shineOf(isHero ? app.GameData->cards.get(reward.item_id()).star : 0));
    // A hero uses none of the widgets filled below.
    if (isHero) return presentHero(app.GameData->cards.get(reward.item_id()));
    showWhose(reward);

    auto& cell = panel_.get<Widget>("cell");
    auto& portrait = panel_.get<Widget>("hero");
    auto& name = panel_.get<Label>("text_award_name");
    auto& use = panel_.get<Label>("Label_154");
    cell.setVisible(!isPet);
    portrait.setVisible(isPet);
    if (isPet) {
        showPet(portrait, 1, reward.item_id(), 0);
        name.setText(petOf(reward)->pet_name);
        name.setColor(reachColor[0]);
        use.setText("新宠物来了");
        return;
    }
    const Goods goods = reward.type() == Kind::TYPE_EQUIP
                            ? Goods::equip(reward.item_id())
                            : Goods::item(reward.item_id(), reward.num());
    showGoods(cell, goods);
    name.setText(goods.name);
    // The quality is an index into six colours and has to lie between 0 and 5; 2 gives the green
    // one, 3 the blue.
    name.setColor(reachColor[goods.quality]);
    use.setText(goods.soul ? "可以用于英雄升星" : "可以在背包中找到");
}
