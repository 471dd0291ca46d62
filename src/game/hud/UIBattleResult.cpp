/*
 * Builds the screen that follows a finished fight and lets the player choose where to go next. The
 * constructor fills in the layout from the fight's stage and from _result; show() comes after it,
 * flying the finished panel in and starting the effects. Victory and defeat part ways throughout:
 * _result.reply is read only after a victory, while a defeat makes do with the local cards and
 * offers ways to grow stronger. The button to the next stage, where it is shown, starts disabled,
 * and only an answer to askForNext() opens it.
 */
#include "game/hud/UIBattleResult.hpp"

#include "Fight.pb.h"
#include "engine/Armature.hpp"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"
#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/common/PublicApi.hpp"
#include "game/common/Sounds.hpp"
#include "game/guide/Guides.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Gates.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/Looks.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <utility>

static constexpr int heroPlaces = 5;
// The pet's cell is hero_6, numbered on after the five of the heroes, so showGain() can serve
// both.
static constexpr int petPlace = 6;
static constexpr int lootPlaces = 5;

UIBattleResult::UIBattleResult(BattleScene& fight, FightResult result)
    : Screen("BattleResult.ExportJson"),
      _fight(fight),
      _result(std::move(result))
{
    showFighters();
    showPet();
    get<Label>("lacking").setText(_result.won ? _result.lacking : "");
    if (_result.won)
        showLoot();
    else
        setFailureUIShow();
    setButtons();
}

// Only great fights are rated.
bool UIBattleResult::showsStars() const
{
    const int kind = _fight.getStage().section().getDrawType();
    return kind == Consts::StageDrawType::PRIMARY || kind == Consts::StageDrawType::BOSS;
}

// --- What the fight has brought

std::vector<UIBattleResult::Fighter> UIBattleResult::fighters() const
{
    std::vector<Fighter> all;
    const auto add = [&all](int type, int star, int level, int gained) {
        all.push_back({type, define::Card::id(star, type), level, gained});
    };
    // The gained experience stands only in the reply. After a defeat the heroes come from
    // _result.cards instead, with a gain of 0 that is shown as +0.
    if (_result.won)
        for (const pb::FightCardPB& card : _result.reply->join_cards())
            add(card.card_type(), card.star(), card.level(), card.delta_xp());
    else
        for (const FightCard& card : _result.cards) add(card.card_type, card.star, card.level, 0);
    // Brings both sources into the same order. The sort is not stable, so fighters of equal
    // card_type may come out either way round.
    std::ranges::sort(all, {}, &Fighter::card_type);
    return all;
}

// Turns on the cell hero_N and writes the gain into txt_exp_N inside it. The caller fills the rest
// of the cell it gets back.
static Widget& showGain(Node& place, int number, int gained)
{
    auto& cell = place.get<Widget>(fmt::format("hero_{}", number));
    cell.setVisible(true);
    cell.get<Label>(fmt::format("txt_exp_{}", number)).setText(fmt::format("+{}", gained));
    return cell;
}

void UIBattleResult::showFighters()
{
    int place = 0;
    // A sixth fighter is left out; without the limit he would land in the pet's cell.
    for (const Fighter& fighter : fighters())
        if (++place <= heroPlaces)
            showHero(showGain(*this, place, fighter.delta_xp), fighter.role, fighter.level);
}

void UIBattleResult::showPet()
{
    const Party& party = _fight.getStage().party();
    // Has to come before party.pet is followed below.
    if (!party.petFights) return;
    const int gained = _result.won ? _result.reply->join_pet().delta_xp() : 0;
    ::showPet(showGain(*this, petPlace, gained), party.pet->star, party.pet->pet_id,
              party.pet->level);
}

void UIBattleResult::showLoot()
{
    get<Label>("gold_label").setText(setStringFormat(_result.reply->coinreward()));
    const auto& waves = _result.reply->rewards();
    // Only the first enemy of the first wave is looked at, and both lists are checked before they
    // are indexed. Without any loot the coins still show.
    if (waves.empty() || waves[0].enemy_rewards().empty()) return;
    int place = 0;
    for (const pb::DefineRewardItem& loot : waves[0].enemy_rewards(0).reward_list()) {
        if (++place > lootPlaces) return;
        auto& cell = get<Widget>(fmt::format("loot_{}", place));
        const Goods goods = Goods::reward(loot.type(), std::atoi(loot.id().c_str()), loot.num());
        showGoods(cell, goods);
        cell.get<Label>(fmt::format("lootname_{}", place)).setText(goods.name);
        cell.setVisible(true);
    }
}

// What makes heroes stronger. Ways that are still closed to the player come last.
void UIBattleResult::setFailureUIShow()
{
    using namespace Consts::BackToMainScene;
    struct Way
    {
        const char* button;
        Value opens;
        Gate gate;
    };
    std::array ways{Way{"equipBtn", EQUIPSTRENGTHEN, gates::strengthening},
                    Way{"skillBtn", SKILLSTRENGTHEN, gates::skillUnlock},
                    Way{"heroBtn", HEROSTRENGTHEN, gates::stars},
                    Way{"petBtn", PETSTRENGTHEN, gates::pets}};
    // The places are noted in the layout's order before the ways are sorted, and then dealt out
    // from the front. If only skillBtn and petBtn are closed, the order becomes equipBtn, heroBtn,
    // skillBtn, petBtn, so heroBtn moves to where skillBtn was. The partition is stable to keep
    // the order within the open and the closed ones.
    std::array<Vec2, ways.size()> places;
    std::ranges::transform(ways, places.begin(),
                           [this](const Way& way) { return get(way.button).position(); });
    std::ranges::stable_partition(ways, &Gate::isOpen, &Way::gate);
    get("Image_get").setVisible(false);
    get("faild_zi").setVisible(true);
    get("Panel_6").setVisible(!_fight.getStage().lendsHeroes());
    for (std::size_t i = 0; i < ways.size(); ++i) {
        const Way& way = ways[i];
        auto& button = get<Button>(way.button);
        button.setPosition(places[i]);
        button.setLook(way.gate.isOpen() ? Look::plain : Look::grey);
        // The handler keeps its own copy of the way, since the array is gone by the time of the
        // tap. The gate is asked again then, so a grey button still reacts.
        button.onTap([this, way] {
            if (way.gate.passes()) _fight.leave(way.opens);
        });
        button.setVisible(!isDoNowHand()); // a new player is led back to the fight
    }
    if (isDoNowHand()) get<Label>("advice").setText("没关系，再来一次！它们会在原地等你");
}

// --- Where to go from here

void UIBattleResult::setButtons()
{
    const PlayerSectionInfo& section = _fight.getStage().section();
    const bool campaign =
        section.type == Consts::ChapterType::NORMAL || section.type == Consts::ChapterType::ELITE;
    auto& back = get<Button>("btn_back");
    auto& again = get<Button>("btn_again");
    auto& next = get<Button>("btn_next");
    back.onTap([this] { _fight.leave(); });
    again.onTap([this, id = section.getID()] { _fight.leaveFor(id); });
    // With lent heroes only the back button remains, moved to where the again button was. This
    // returns before the reply is read or the next stage is asked for.
    if (_fight.getStage().lendsHeroes()) { // nobody is logged in yet
        again.setVisible(false);
        next.setVisible(false);
        back.setTitle("继续");
        back.setPosition(again.position());
        return;
    }
    // Only the titles change here; the handlers set above stay as they are.
    if (!_result.won || !campaign) {
        again.setTitle("返回");
        back.setTitle("地图");
    }
    // After a defeat the again button is the only one left. Everything below may therefore rely on
    // the reply.
    if (!_result.won) {
        back.setVisible(false);
        next.setVisible(false);
        return;
    }
    if (campaign && _result.reply->remain_number() == 0) PublicApi::setButtonState(again, false);
    // No next stage is offered here, so the two remaining buttons are spread out over the row.
    if (section.type == Consts::ChapterType::HEAVEN) {
        next.setVisible(false);
        back.setPosition(500, back.y());
        again.setPosition(845, again.y());
        return;
    }
    const std::optional<int> following = nextSection();
    PublicApi::setButtonState(next, false); // until the server has said that it is open
    // Where nothing follows, nothing is asked and the button stays disabled.
    if (following) askForNext(*following);
}

// Asks whether the stage can be entered and leaves the button to getNextSectionInfo(). A refusal
// normally ends the matter, but while isDoNowHand() holds it is asked again after three seconds,
// and so on until an answer is agreed to.
void UIBattleResult::askForNext(int next)
{
    constexpr double patience = 3;
    const auto answered = [this, next](const pb::SectionDetailResponse& reply) {
        if (agreed(reply))
            getNextSectionInfo(next, reply);
        else if (isDoNowHand()) // which points at that button, and at no other
            after(patience, [this, next] { askForNext(next); });
    };
    app.PveManager->loadSection(next, {this, answered});
}

// After the last road of a floor in hell comes the first of the next, and after a chapter's last
// stage the first of the next chapter.
std::optional<int> UIBattleResult::nextSection() const
{
    const PlayerSectionInfo& section = _fight.getStage().section();
    // Within a chapter or floor the ids run on by one, so the next id is tried first and the jump
    // to another chapter or floor is made only if no such stage exists.
    const int next = section.getID() + 1;
    if (app.GameData->sections.contains(next)) return next;
    if (section.type != Consts::ChapterType::HELL) {
        const int chapter = app.GameData->chapters.get(section.chapter_id).next_id;
        // A next_id of 0 means that no chapter follows. A chapter that getChapter() doesn't find,
        // or one without stages, also gives no next stage.
        PlayerChapterInfo* const opened =
            chapter ? app.PlayerStageManager->getChapter(section.type, chapter) : nullptr;
        if (!opened || opened->getSectionIds().empty()) return {};
        return opened->getSectionIds().front();
    }
    const int below = define::Section::hellId(section.floor_id + 1, 1);
    return app.GameData->sections.contains(below) ? std::optional(below) : std::nullopt;
}

void UIBattleResult::getNextSectionInfo(int next, const pb::SectionDetailResponse& reply)
{
    auto& button = get<Button>("btn_next");
    // Enabled even if the stage is locked, because the tap has to arrive for the reason to be
    // told.
    PublicApi::setButtonState(button, true);
    if (reply.section_item().can_play()) {
        button.onTap([this, next] { _fight.leaveFor(next); });
        return;
    }
    // Locked, but it says why.
    PublicApi::makeImageGray(button, true);
    button.onTap([next] {
        // Level and requirement are compared at the tap. If the stage needs level 20, a player of
        // level 18 is told that number; from level 20 on the notice speaks of unmet conditions in
        // general.
        const int level = app.GameData->sections.get(next).getLvRequire();
        const bool grown = app.GameSession->getPlayerInfo().level >= level;
        PublicApi::setErrorNoticeMessage(grown ? "关卡开启条件不足。"
                                               : fmt::format("{}级解锁下一关", level));
    });
}

// --- How it comes

// Whoever was still casting skills taps where the buttons are now.
static void keepTapsAway(Node& screen)
{
    // The panel needs 0.3 + 0.1 seconds to arrive, so its buttons have been in place for about 0.6
    // seconds when the cover goes.
    constexpr double seconds = 1;
    auto& cover = screen.add(make<Widget>(), 1000);
    cover.setSize(design);
    cover.setTouchEnabled(true);
    cover.after(seconds, [&cover] { cover.remove(); });
}

void UIBattleResult::show()
{
    Screen::show();
    keepTapsAway(*this);
    auto& panel = get("panel");
    // The layout's own position is where the panel must end, so it is read before the panel is
    // moved. The panel drops from 625 above, overshoots by 125 below and by a fifth in size, and
    // settles in the last 0.1 seconds.
    const Vec2 home = panel.position();
    panel.setScale(0);
    panel.setPosition(home + Vec2{0, 625});
    panel.run(spawn(sequence(moveTo(0.3, home - Vec2{0, 125}), moveTo(0.1, home)),
                    sequence(scaleTo(0.3, 1.2f), scaleTo(0.1, 1))));
    // The tutorial lets the player see his stars. Whoever has lost goes his own way.
    constexpr double admired = 2.5;
    if (_result.won) after(admired, [] { TOGUIDEBYTOUCH(GuidePhase::arrived); });
    if (_result.won) return setEndAnimation();
    stopMusic();
    playEffect("audio/battle_pve_shibai.mp3");
}

void UIBattleResult::setEndAnimation()
{
    struct Part
    {
        const char* movement;
        Vec2 place;
        float scale;
        int order;
        double after;
        // Holds for the parts below that name no speed.
        float speed = 1;
    };
    const bool rated = showsStars();
    // The last part gives way to the stars: they land at heights between 651 and 680, so it stands
    // at 550 instead of 635 when the fight is rated.
    const Part parts[]{
        {"yanhua", {112, 352}, 1.4f, 100, 1},
        {"yanhua", {1218, 572}, 1, 100, 2},
        {"yanhua", {1233, 300}, 1.4f, 100, 3},
        {"yanhua", {98, 542}, 0.9f, 100, 4},
        {"beiguang", {670, 660}, 0.8f, -1, 0, 0.5f}, // behind the paper
        {"xunhuan_xingxing", {670, 574}, 1, 102, 0},
        {"baokai_xingxing", {670, 660}, 1, 103, 0.5},
        {"shengli_wenzi", {670, 630}, 1, 100, 0.5, 0.8f},
        {"shengli", rated ? Vec2{667, 550} : Vec2{670, 635}, 0.7f, 101, 0.5, 0.8f},
    };
    loop().armatures.load("effect/shengli/shengli.ExportJson");
    auto& panel = get("panel");
    for (const Part& part : parts) {
        auto& armature = panel.add(make<Armature>("shengli"), part.order);
        armature.setPosition(part.place);
        armature.setScale(part.scale);
        armature.setSpeed(part.speed);
        // Hidden until its delay is over, so that it doesn't stand there before its movement
        // starts. The call takes a copy of the part, because the array ends with this method.
        armature.setVisible(false);
        armature.run(sequence(delay(part.after), engine::show(),
                              call([&armature, part] { armature.play(part.movement); })));
    }
    if (rated) starMoveAni();
}

void UIBattleResult::starMoveAni()
{
    struct Star
    {
        Vec2 from;
        Vec2 to;
        float rotation;
        float scale;
    };
    static constexpr Star stars[]{{{550, 650}, {536, 651}, -15, 1.65f},
                                  {{670, 690}, {663, 680}, 0, 1.8f},
                                  {{776, 640}, {790, 651}, 15, 1.65f}};
    constexpr double flight = 2;
    double wait = 0;
    // Three stars fly in whatever the result; with 2 stars won, the third gets the other picture
    // and no sound. They start at 0, 0.5 and 1 seconds, and the last one lands after 3.
    for (int i = 0; i < 3; ++i, wait += 0.5) {
        const bool won = i < _result.stars;
        auto& star =
            get("panel").add(make<Sprite>(loop().pictures.frame(won ? "common_zhandou-xxbg-02.png"
                                                                    : "common_zhandou-xx-03.png")),
                             105);
        star.setPosition(stars[i].from);
        star.setRotation(stars[i].rotation);
        star.setScale(0);
        star.run(sequence(delay(wait), spawn(easeElasticInOut(moveTo(flight, stars[i].to)),
                                             easeElasticInOut(scaleTo(flight, stars[i].scale)))));
        // Sounds halfway through the flight, at 1, 1.5 and 2 seconds, when the elastic easing
        // moves the star fastest.
        if (won) after(wait + flight / 2, [] { playEffect("audio/battle_pve_star.mp3"); });
    }
}
