/*
 * Draws the map of stages, moves the player between chapters and rows, and opens what he presses.
 * Each change of chapter goes through loadData, whose reply leads by way of drawSections or
 * drawCities to draw. Only draw sets _chapter_type, chapter_id and level_, so until a reply is
 * accepted they tell what was last drawn, and a failed request can go back to it. openMap is the
 * way in: it works out where to go and loads that chapter as part of opening the screen.
 */
#include "game/campaign/UIStageSelect.hpp"

#include "Fight.pb.h"
#include "engine/Fonts.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/campaign/Places.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/campaign/UIHellStage.hpp"
#include "game/campaign/UIStageDetail.hpp"
#include "game/campaign/UIStageLocked.hpp"
#include "game/campaign/UIStageUnlock.hpp"
#include "game/common/PublicApi.hpp"
#include "game/common/Sounds.hpp"
#include "game/guide/Guides.hpp"
#include "game/guide/UIGuide.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pet/PetRequests.hpp"
#include "game/pieces/Effect.hpp"
#include "game/pieces/Gates.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/Portraits.hpp"
#include "game/scenes/Opening.hpp"
#include "rules/definitions/StagePlan.hpp"

#include <fmt/format.h>

#include <algorithm>

using namespace Consts::ChapterType;
namespace DrawType = Consts::StageDrawType;

// The rows of the map, from heaven down to hell, and where the slider stands for them.
struct Row
{
    int type;
    float knob;
    const char* picture;
};
static constexpr std::array rows{Row{HEAVEN, 227, "ss_pve-x-1-l.png"},
                                 Row{NORMAL, 150, "ss_pve-x-2-l.png"},
                                 Row{HELL, 84, "ss_pve-x-3-l.png"}};
// Lower than hell's own 84, so the knob can be dragged a little past it. showStep puts it back.
static constexpr float lowestKnob = 75;
static constexpr float heavenFrom = 180; // above it the slider means heaven
// From here up to 180 the slider means the normal row, below it hell.
static constexpr float normalFrom = 111;

static constexpr int tipTag = 1;

// Normal and elite share step 2. Which of the two is meant has to come from side_ or
// _chapter_type.
static int stepOf(int type)
{
    return type == HEAVEN ? 1 : type == HELL ? 3 : 2;
}

// Steps count from 1 and the array from 0. A step outside 1 to 3 makes at() throw.
static const Row& rowOf(int step)
{
    return rows.at(static_cast<std::size_t>(step - 1));
}

UIStageSelect::UIStageSelect()
    : Screen("StageSelectUI.ExportJson"),
      header_(*this),
      _chapter_type(NORMAL),
      newDay_(*this,
              [this](const Then<bool>& answered) { loadData(chapter_id, _chapter_type, answered); })
{
    addRows();
    addSlider();
    get<Button>("btn_back").onTap([this] {
        TOGUIDEBYTOUCH(GuidePhase::tapped);
        exit();
    });
    get<Button>("btn_info").onTap([this] { openChapterInfo(*this, _chapter_type); });
    get<Button>("btn_playmode").onTap([this] { switchElite(); });
    get<Button>("btn_prev").onTap([this] {
        travel(getCurrentPage().chapter().prev_id, _chapter_type);
    });
    get<Button>("btn_next").onTap([this] {
        travel(getCurrentPage().chapter().next_id, _chapter_type);
    });
    auto& legend = get<Widget>("stageThumbnailList");
    legend.onTap([&legend] { legend.setVisible(false); });
}

void UIStageSelect::addRows()
{
    auto& panel = get<Widget>("panel_pageview");
    // The four views are built at once and stay hidden until draw shows the one for _chapter_type.
    for (const int type : {NORMAL, ELITE, HELL, HEAVEN}) {
        auto& view = panel.add(make<PageView>(panel.size()));
        view.setVisible(false);
        _chapters_pageview[type] = &view;
        PlayerChapterInfo* chapter = app.PlayerStageManager->getFirstChapterOfType(type);
        while (chapter) {
            // Taken before the push, so it is the index the new page is about to get. draw and
            // loadData find a chapter's page by it.
            chapter->page = view.count();
            view.push(make<ChapterPage>(*chapter));
            chapter = chapter->next_id ? app.PlayerStageManager->getChapter(type, chapter->next_id)
                                       : nullptr;
        }
        view.onTurn([this] { pageTurned(); });
        view.onScroll([this] {
            // The tip stands beside one place on the map and would point at nothing once the map
            // moves under it.
            removeChild(tipTag);
            // The hand stays at its place on the map.
            if (UIGuide* const guide = UIGuide::on(*this))
                guide->setPosition(getCurrentPage().x(), 0);
        });
    }
}

// This goes by the page in view, which after a swipe may not be the chapter in chapter_id.
// pageTurned compares the two.
ChapterPage& UIStageSelect::getCurrentPage() const
{
    const PageView& view = *_chapters_pageview.at(_chapter_type);
    return dynamic_cast<ChapterPage&>(view.item(view.currentPage()));
}

// A sweep may have brought the player to a level that opens more.
void UIStageSelect::show()
{
    Screen::show();
    // level_ is the player's level at the last drawing. The same chapter is loaded again, and draw
    // brings level_ up to date.
    if (level_ != app.GameSession->getPlayerInfo().level) loadData(chapter_id, _chapter_type);
}

void UIStageSelect::exit()
{
    const auto leave = [this] {
        app.GameSession->setEnterMainScentype(Consts::BackToMainScene::Back);
        playCityMusic();
        app.Effect->removeBattleSceneEffect();
        Screen::exit();
    };
    // selectedType is what destinationOf falls back on, so the next map opens on the normal row
    // unless the errand says otherwise.
    if (isDoNowHand()) app.PveManager->selectedType = NORMAL;
    app.Effect->addBattleSceneEffect({this, leave});
}

// --- From chapter to chapter

void UIStageSelect::travel(int chapter, int type)
{
    // The bool is ignored on purpose: loadData also answers for a chapter that failed or was
    // overtaken, and the effect has to go in those cases too. introduce has to wait until then,
    // since it reads firstIsOpen_ and the buttons of the chapter just drawn.
    const auto arrive = [this](bool) {
        app.Effect->removeBattleSceneEffect();
        introduce();
    };
    app.Effect->addBattleSceneEffect({this, [=, this] {
                                          loadData(chapter, type, {this, arrive});
                                      }});
}

// A swipe has ended, perhaps where it began. A chapter that is still on its way would take the
// player from where he is by now.
void UIStageSelect::pageTurned()
{
    const int there = getCurrentPage().chapter().chapter_id;
    // While a request is on its way even the chapter already drawn is asked for again. That raises
    // asked_, and the older reply no longer draws.
    if (there != chapter_id || asking_) loadData(there, _chapter_type);
}

void UIStageSelect::switchElite()
{
    if (!gates::eliteStages.isOpen())
        return PublicApi::setErrorNoticeMessage(
            fmt::format("精英副本{}级开启，赶快升级吧，亲！", gates::eliteStages.level));
    // A normal chapter and its elite twin have neighbouring ids, the elite one higher: normal 7
    // leads to elite 8, and 8 - 1 leads back. refreshTwin relies on the same numbering.
    if (_chapter_type == ELITE)
        travel(chapter_id - 1, NORMAL);
    else
        travel(chapter_id + 1, ELITE);
}

int UIStageSelect::chapterOnSamePage(int type) const
{
    const PageView& view = *_chapters_pageview.at(type);
    // Rows are matched by the index of the page: from the third normal page the way leads to the
    // third of hell. A row with too few pages gives 0, and loadData then chooses a chapter itself.
    const int page = _chapters_pageview.at(_chapter_type)->currentPage();
    if (page >= view.count()) return 0;
    return dynamic_cast<ChapterPage&>(view.item(page)).chapter().chapter_id;
}

void UIStageSelect::hardshipshow(int step)
{
    // rowOf knows step 2 as normal only. side_ brings a player who comes from heaven or hell back
    // to elite if he was there last.
    const int type = step == stepOf(side_) ? side_ : rowOf(step).type;
    // The slider was let go in its own row. Loading the present chapter again ends in showStep,
    // which puts the knob back in place.
    if (step == stepOf(_chapter_type)) return loadData(chapter_id, _chapter_type);
    travel(chapterOnSamePage(type), type);
}

static const char* guideOf(int type)
{
    // Normal and elite have no such guide, and isToExplain takes nullptr to mean that there is
    // nothing to explain.
    return type == HEAVEN ? "Heaven" : type == HELL ? "Hell" : nullptr;
}

// Whoever can't go there yet hears of it when he can.
bool UIStageSelect::isToExplain() const
{
    const char* const guide = guideOf(_chapter_type);
    return guide && firstIsOpen_ && !getStatesByName(guide);
}

void UIStageSelect::introduce()
{
    if (!isToExplain()) return;
    const Rect first = placeOn(*this, getCurrentPage().button(0));
    toGuide(guideOf(_chapter_type), 1,
            {.Layer = this, .pos = Vec2{first.x + first.width / 2, first.y}});
}

// --- Loading and drawing

// Normal and elite stages open each other.
void UIStageSelect::refreshTwin(int chapter, int type) const
{
    // The twin is asked for without a callback, so nothing is drawn from its reply. conditionsOf
    // looks up a twin's stars among the stored stages.
    if (type == NORMAL && gates::eliteStages.isOpen())
        app.PveManager->loadChapter(chapter + 1, ELITE, {});
    if (type == ELITE) app.PveManager->loadChapter(chapter - 1, NORMAL, {});
}

void UIStageSelect::loadData(int chapter, int type, Then<bool> after)
{
    // Of two that are on their way, the later one counts.
    const int asked = ++asked_;
    asking_ = true;
    // Both kinds of reply end here, and drawIt is what differs. With requests 4 and 5 on their
    // way, the reply to 4 finds asked_ at 5 and draws nothing, but whoever asked still hears
    // whether the chapter came.
    const auto finish = [=, this](const auto& reply, auto drawIt) {
        PlayerChapterInfo* const there =
            agreed(reply) ? app.PlayerStageManager->getChapter(type, reply.chapter_id()) : nullptr;
        if (asked == asked_) {
            asking_ = false;
            // If the chapter didn't come, the view turns back to the one last drawn, because a
            // swipe may have left it on another page. A chapter_id of 0 means there is none to go
            // back to.
            if (there)
                drawIt(*there);
            else if (chapter_id)
                _chapters_pageview.at(_chapter_type)
                    ->setPage(app.PlayerStageManager->getChapter(_chapter_type, chapter_id)->page);
            // Needed after a failure as well: the knob may have been dragged to a row that was not
            // reached.
            showStep();
        }
        after(there != nullptr);
    };
    if (type == HELL) {
        // Hell takes 0 to mean its first chapter, while the other rows ask for the current one.
        if (!chapter) chapter = app.PlayerStageManager->getFirstChapterOfType(HELL)->chapter_id;
        const auto take = [=, this](const pb::CityListResponse& reply) {
            finish(reply, [&](PlayerChapterInfo& there) { drawCities(there, reply); });
        };
        return app.PveManager->loadHellChapter(chapter, {this, take});
    }
    const auto take = [=, this](const pb::SectionListResponse& reply) {
        finish(reply, [this](PlayerChapterInfo& there) { drawSections(there); });
    };
    // Which chapter this will be is known only from the reply. That is why finish looks it up by
    // reply.chapter_id(), and why no twin can be asked for here.
    if (!chapter) return app.PveManager->loadCurrentChapter(type, {this, take});
    refreshTwin(chapter, type);
    app.PveManager->loadChapter(chapter, type, {this, take});
}

static MapPlace::Kind kindOf(const PlayerSectionInfo& stage, bool isLast)
{
    // Mini and bonus are tested first, so a last stage of such a kind does not become the boss.
    // Heaven has no boss place.
    if (stage.drawType == DrawType::MINI) return MapPlace::Kind::mini;
    if (stage.drawType == DrawType::BONUS) return MapPlace::Kind::bonus;
    return isLast && stage.type != HEAVEN ? MapPlace::Kind::boss : MapPlace::Kind::main;
}

static bool leads(const define::Card& monster)
{
    using namespace Consts::AIType;
    // A card without a monster type counts as 0. The test is a range, so whatever Consts::AIType
    // numbers between these two counts as a leader as well.
    const int type = monster.extra_monster ? monster.extra_monster->mst_type.value_or(0) : 0;
    return type >= PassiveBoss && type <= PVEMonster;
}

// How many letters of its name are the stage's as well. A single one is chance.
static std::ptrdiff_t namesakes(const define::Card& monster, const std::string& stage)
{
    // These two are so common in Chinese that sharing them says nothing about a name.
    const std::u32string common = U"的不";
    const std::u32string letters = decode(stage);
    // A monster 火焰龙 on a stage 火焰山 shares two letters and gives 2; on 火山 it shares one and gives
    // 0. A letter that stands twice in the monster's name counts twice.
    const auto shared = std::ranges::count_if(decode(monster.card_name), [&](char32_t letter) {
        return letters.find(letter) != letters.npos && common.find(letter) == common.npos;
    });
    return shared > 1 ? shared : 0;
}

// The portrait on a stage's button: who gave it its name, or else who leads them, or else the first
// monster to come.
static std::string faceOf(const define::Section& stage, MapPlace::Kind kind)
{
    if (kind != MapPlace::Kind::main && kind != MapPlace::Kind::boss) return {};
    // Pairs are compared by their first member and then by the second. (2, false) beats (0, true),
    // which beats (0, false), so a shared name outweighs any rank.
    const auto weight = [&stage](const define::Card& monster) {
        return std::pair(namesakes(monster, stage.section_name), leads(monster));
    };
    const define::Card* chosen = nullptr;
    for (const define::Wave& wave : define::Waves::parse(stage.enemySetting)) {
        const define::Card* const monster = app.GameData->cards.find(wave.monster_id);
        // Only a greater weight replaces the choice, so among equals the monster of the earliest
        // wave stays. Waves whose monster has no card are passed over.
        if (monster && (!chosen || weight(*monster) > weight(*chosen))) chosen = monster;
    }
    return chosen ? roundIconOf(*chosen) : "";
}

void UIStageSelect::drawSections(PlayerChapterInfo& chapter)
{
    const std::vector<int> ids = chapter.getSectionIds();
    std::vector<MapPlace> places;
    for (const int id : ids) {
        const PlayerSectionInfo& stage = *chapter.getSection(id);
        MapPlace place{.name = stage.section_name, .kind = kindOf(stage, id == ids.back())};
        place.open = stage.can_play == 1;
        if (chapter.type != HEAVEN) place.star = stage.star;
        place.face = faceOf(stage, place.kind);
        // The last two digits of the id: 10203 shows 3.
        if (place.kind == MapPlace::Kind::mini && chapter.type != HEAVEN) place.number = id % 100;
        if (chapter.type == HEAVEN && place.face.empty() && place.kind == MapPlace::Kind::main)
            place.face = fmt::format("ui/stage/door_{}.png", id); // heaven's have no monsters
        places.push_back(std::move(place));
    }
    // places has one entry for each id, in the same order, so the index of the button pressed
    // finds its stage in ids. ids is copied, because the presses come long after this call.
    draw(chapter, places, [this, &chapter, ids](int index, Button& button, Press press) {
        pressSection(*chapter.getSection(ids.at(static_cast<std::size_t>(index))), button, press);
    });
}

void UIStageSelect::drawCities(PlayerChapterInfo& chapter, const pb::CityListResponse& reply)
{
    std::vector<MapPlace> places;
    for (const pb::CityItemPB& item : reply.cities()) {
        const PlayerCityInfo city = app.PveManager->loadHellSection(item.city().city_id());
        places.push_back(
            {.name = city.name, .open = item.can_play() == 1, .price = city.unlockStar});
    }
    // The cities are copied out of the reply, as the buttons may be pressed long after it has been
    // dealt with.
    const auto pressed = [this, cities = reply.cities()](int index, Button& button, Press press) {
        const pb::CityItemPB& item = cities.at(index);
        pressCity(item.city().city_id(), item.can_play() == 1, button, press);
    };
    draw(chapter, places, pressed, reply.stars());
}

void UIStageSelect::draw(PlayerChapterInfo& chapter, const std::vector<MapPlace>& places,
                         const ChapterPage::Pressed& pressed, int hellStars)
{
    removeChild(tipTag);
    // isToExplain reads this: a row is explained only once its first place is open.
    firstIsOpen_ = !places.empty() && places.front().open;
    // PveManager keeps the row here and the row's chapter below, and destinationOf reads both when
    // the map is opened again.
    _chapter_type = app.PveManager->selectedType = chapter.type;
    // Heaven and hell leave side_ alone, so that the middle row can be found again on the side
    // last seen.
    if (chapter.type == NORMAL || chapter.type == ELITE) side_ = chapter.type;
    chapter_id = chapter.chapter_id;
    level_ = app.GameSession->getPlayerInfo().level;
    app.PveManager->selectedChapters[_chapter_type] = chapter_id;
    for (const auto& [type, view] : _chapters_pageview) view->setVisible(type == _chapter_type);
    PageView& view = *_chapters_pageview.at(_chapter_type);
    // swallowPageView may have taken away the pages behind the first. They have to be back before
    // setPage can turn to one of them.
    if (chapter.page >= view.count()) swallowPageView(false);
    // chapter_id is already the new one here and asking_ is down, so a call of pageTurned for this
    // turn would ask for nothing.
    if (view.currentPage() != chapter.page) view.setPage(chapter.page);
    getCurrentPage().draw(places, pressed);
    header_.updateStageSelect(chapter, hellStars);
    constexpr double untilSettled = 0.3;
    after(untilSettled, [this] { showNeighbours(); });
}

// A swipe brings them into view before it ends.
void UIStageSelect::showNeighbours()
{
    const PageView& view = *_chapters_pageview.at(_chapter_type);
    for (const int page : {view.currentPage() - 1, view.currentPage() + 1})
        if (page >= 0 && page < view.count()) dynamic_cast<ChapterPage&>(view.item(page)).showMap();
}

// --- The slider between the rows

void UIStageSelect::showStep()
{
    // Goes by the row last drawn, not by where the knob is. The arrows vanish at the ends, which
    // keeps the steps of addSlider's buttons within 1 to 3.
    const int step = stepOf(_chapter_type);
    auto& knob = get<Image>("sliderTop");
    knob.setPosition(knob.x(), rowOf(step).knob);
    knob.setPicture(loop().pictures.frame(rowOf(step).picture));
    get("Btn_up").setVisible(step > 1);
    get("Btn_down").setVisible(step < 3);
}

void UIStageSelect::addSlider()
{
    // Steps count downwards from heaven, so up is -1. The row is read at the tap, since it changes
    // after the buttons are set up.
    const auto go = [this](int way) {
        return [this, way] { hardshipshow(stepOf(_chapter_type) + way); };
    };
    get<Button>("Btn_up").onTap(go(-1));
    get<Button>("Btn_down").onTap(go(1));
    auto& knob = get<Image>("sliderTop");
    knob.onPress([this, &knob](Press press, const Touch& touch) {
        if (press == Press::began) return;
        const float height =
            std::clamp(knob.parent()->fromScreen(touch.at).y, lowestKnob, rows.front().knob);
        // Both borders belong to the middle row: 180 and 111 mean step 2, 181 is heaven and 110
        // hell.
        const int step = height > heavenFrom ? 1 : height >= normalFrom ? 2 : 3;
        knob.setPosition(knob.x(), height);
        knob.setPicture(loop().pictures.frame(rowOf(step).picture));
        // While the knob is dragged only its picture changes. The row is loaded once the press is
        // over, however it ends.
        if (press != Press::moved) hardshipshow(step);
    });
}

// --- Stages

// The stage that has to be won first: the one before it, perhaps in the chapter before.
static const PlayerSectionInfo* stageBefore(const PlayerSectionInfo& stage)
{
    const auto chapterOf = [&stage](int id) {
        return id ? app.PlayerStageManager->getChapter(stage.type, id) : nullptr;
    };
    PlayerChapterInfo* const chapter = chapterOf(stage.chapter_id);
    if (!chapter) return nullptr;
    const std::vector<int>& ids = chapter->getSectionIds();
    const auto place = std::ranges::find(ids, stage.section_id);
    // Of the ids 101, 102 and 103, stage 102 gives 101. Stage 101 is first and gives the last
    // stage of the chapter before, or nullptr if there is none.
    if (place != ids.begin()) return chapter->getSection(place[-1]);
    PlayerChapterInfo* const before = chapterOf(chapter->prev_id);
    if (!before || before->getSectionIds().empty()) return nullptr;
    return before->getSection(before->getSectionIds().back());
}

// What the player still lacks for a locked stage.
static std::vector<std::string> conditionsOf(const PlayerSectionInfo& stage)
{
    std::vector<std::string> lines;
    // An elite stage also needs the level that opens elite stages at all, and the higher of the
    // two is the one named.
    const int level =
        stage.type == ELITE ? std::max(stage.lvRequire, gates::eliteStages.level) : stage.lvRequire;
    if (app.GameSession->getPlayerInfo().level < level)
        lines.push_back(fmt::format("解锁条件：主角{}级", level));
    if (stage.type == ELITE) {
        const auto* const twin = app.PlayerStageManager->getSectionByID(stage.twin_id);
        // Elite asks for three stars in the normal twin, while a normal stage below asks only that
        // the one before it be finished.
        if (twin && twin->star < 3)
            lines.push_back(fmt::format("普通-{}三星通关", twin->section_name));
    } else if (stage.type == NORMAL) {
        const PlayerSectionInfo* const before = stageBefore(stage);
        if (before && !before->is_finish)
            lines.push_back(
                fmt::format("先通关：{} {}", stageNumber(*before), before->section_name));
    }
    // can_play may be refused for a reason not tested here; for heaven's stages, say, only the
    // level is. The window then still has a line to show.
    if (lines.empty()) lines.emplace_back("关卡开启条件不足。");
    return lines;
}

// What a locked stage asks for stays in view until the player goes on.
void UIStageSelect::pressSection(PlayerSectionInfo& stage, Button& button, Press press)
{
    constexpr int withLegend = 10101;
    constexpr double longPress = 0.5;
    if (press == Press::moved) return;
    // Once the finger is lifted the timer must not fire any more, or a short tap would set the
    // flag late.
    longPress_.cancel();
    // Returns ahead of removeChild, so the tip put up when the press began outlives the lifting of
    // the finger.
    if (press == Press::ended && stage.can_play != 1) return;
    removeChild(tipTag);
    if (press == Press::began) {
        long_press_flag = false;
        longPress_ = after(longPress, [this] { long_press_flag = true; });
        if (stage.can_play == 1) return;
        add(make<UIStageLocked>(conditionsOf(stage), stage.getDisplayRewardItems()), 1, tipTag)
            .changeBackgroud(button);
    }
    if (press != Press::ended) return;
    // A press shorter than half a second opens the stage. A longer one opens nothing, except that
    // on stage 10101 it brings up the legend, which goes when it is tapped.
    if (!long_press_flag)
        openSection(stage);
    else if (stage.section_id == withLegend)
        get("stageThumbnailList").setVisible(true);
}

void UIStageSelect::openSection(PlayerSectionInfo& stage, bool toSweep)
{
    // The id is tried first as a stage with a screen of its own, then the stage's floor as part of
    // a city. Only a stage that is neither gets the detail window.
    if (const auto door = ownScreen(stage.section_id)) return openWay(*this, *door);
    if (const define::Floor* const floor = app.GameData->floors.find(stage.floor_id))
        return openCity(floor->city_id, stage.section_id);
    TOGUIDEBYTOUCH(GuidePhase::tapped);
    // The player has followed the hand, so the pages taken away for it come back.
    if (isDoNowHand()) swallowPageView(false);
    const auto detail = make<UIStageDetail>(stage);
    Opening how;
    if (toSweep)
        how.shown = [screen = detail.get()] {
            TOQUESTGUIDE(screen->get(screen->maySweep() ? "btn_clean" : "btn_begin"), *screen, 1);
        };
    openOver(
        *this, detail,
        [id = stage.section_id](auto then) { app.PveManager->loadSection(id, then); },
        &UIStageDetail::loadStage, how);
}

// --- Cities of hell

void UIStageSelect::pressCity(int id, bool open, Button& button, Press press)
{
    if (press == Press::moved) return;
    const PlayerCityInfo city = app.PveManager->loadHellSection(id);
    // A city can be closed for two reasons. Below the level, a press only shows the tip. With the
    // level reached, letting go leads to UIStageUnlock instead.
    const bool grown = app.GameSession->getPlayerInfo().level >= city.lvRequire;
    // What there is to look forward to stays in view until the player goes on.
    if (press == Press::ended && !open && !grown) return;
    removeChild(tipTag);
    if (open) {
        if (press == Press::ended) openCity(id);
        return;
    }
    constexpr float price = 36;
    if (press == Press::began)
        add(make<UIStageLocked>(std::vector{fmt::format("解锁等级：主角{}级", city.lvRequire)},
                                city.getDisplayRewardItems()),
            1, tipTag)
            .changeBackgroud(button, city.unlockStar ? price : 0);
    // Only a closed city whose level is reached gets here. Once it is unlocked the chapter is
    // loaded again, so that the city is drawn as open.
    if (press == Press::ended)
        openOver(*this, make<UIStageUnlock>(city, [this] { loadData(chapter_id, HELL); }),
                 {.hidesOpener = false});
}

void UIStageSelect::openCity(int city, int section)
{
    openOver(
        *this, make<UIHellStage>(section),
        [city](auto then) { app.PveManager->loadHellFloor(city, then); }, &UIHellStage::loadData);
}

// --- Guides

void UIStageSelect::swallowPageView(bool swallow)
{
    // Only the normal row is touched. Taking out index 1 again and again keeps the order, and
    // pushing the pages back in that order makes each chapter's page index true again. Calling it
    // twice the same way does no harm: there is nothing left to move.
    PageView& view = *_chapters_pageview.at(NORMAL);
    if (swallow) {
        while (view.count() > 1) swallowed_.push_back(view.removeItem(1));
    } else {
        for (const auto& page : swallowed_) view.push(page);
        swallowed_.clear();
    }
}

void UIStageSelect::pointAt(const PlayerSectionInfo* stage)
{
    // With a single page left the player cannot swipe away from the place the hand points at.
    if (isDoNowHand()) {
        TOGUIDEBYTOUCH(GuidePhase::arrived);
        return swallowPageView(true);
    }
    if (isToExplain()) return introduce(); // that is first
    const ChapterPage& page = getCurrentPage();
    int place = page.furthest();
    if (stage && stage->type != HELL) { // hell's roads lie within its cities
        const std::vector<int>& ids = page.chapter().getSectionIds();
        // A stage that is not in this chapter gives ids.size(), and the smaller furthest() then
        // wins. With furthest() at 4, a wanted place 2 gives 2 and a wanted place 6 gives 4.
        const auto wanted = std::ranges::find(ids, stage->section_id) - ids.begin();
        place = std::min(place, static_cast<int>(wanted)); // what lies before it comes first
    }
    TOQUESTGUIDE(page.button(place), *this);
}

// --- The way in

struct Destination
{
    // 0 leaves the choice of the chapter to loadData.
    int chapter = 0;
    int type = NORMAL;
    PlayerSectionInfo* stage = nullptr; // to be opened as well
};

static Destination destinationOf(const Errand& errand)
{
    int target = errand.target;
    namespace Way = Consts::BackToMainScene;
    // Read before the next lines reset it, so a way on to the next stage is followed once and not
    // again at the next opening.
    if (app.GameSession->getEnterMainScentype() == Way::NextSection)
        target = app.GameSession->getNextSectionId().value_or(0);
    app.GameSession->setEnterMainScentype(Way::MainScenEnterStage);
    app.GameSession->setPVEEnterStageType(Consts::PVEEnterStageType::MAINSCENE);
    // One number serves for both: it is looked up as a stage first and then as a city. Only when
    // neither is found do the errand's page and the remembered place count.
    if (auto* const stage = app.PlayerStageManager->getSectionByID(target))
        return {stage->chapter_id, stage->type, stage};
    if (const define::City* const city = app.GameData->cities.find(target))
        return {city->chapter_id, city->type};

    static const std::map<std::string, int> pages{
        {"elite", ELITE}, {"heaven", HEAVEN}, {"hell", HELL}};
    const auto page = pages.find(errand.page);
    // Pages missing from the table, "guide" and "sweep" among them, mean the row last drawn.
    const int type = page == pages.end() ? app.PveManager->selectedType : page->second;
    const auto& selected = app.PveManager->selectedChapters;
    if (const auto last = selected.find(type); last != selected.end()) return {last->second, type};
    // For a row not drawn before, normal starts at chapter 1, and the others pass 0 on to
    // loadData.
    return {type == NORMAL ? 1 : 0, type};
}

void openMap(Screen& city, const Errand& errand)
{
    const Destination to = destinationOf(errand);
    const auto map = make<UIStageSelect>();
    Opening how;
    // The answer is handed on in either case, so that openOver learns of a failure too.
    how.ask = [to, screen = map.get()](Then<bool> answered) {
        const auto loaded = [answered](bool yes) {
            if (!yes) playCityMusic(); // out of a fight, the city has waited for the map's
            answered(yes);
        };
        // A pet that was too tired to fight may have rested since.
        if (app.pets().ownPetNum) PublicApi::Send_Quest_PetDetail();
        screen->loadData(to.chapter, to.type, {screen, loaded});
    };
    how.shown = [to, screen = map.get(), page = errand.page] {
        playMusic("audio/battle_daditu.mp3", true);
        // A guide only points at the stage and leaves the tap to the player. Any other errand with
        // a stage opens it at once, and "sweep" has the hand go on to the button there.
        if (page == "guide")
            screen->pointAt(to.stage);
        else if (to.stage)
            screen->openSection(*to.stage, page == "sweep");
        else
            screen->introduce();
    };
    openOver(city, map, how);
}
