/*
 * Shows what is looked for and lists the ways to more of it. openFastGo() builds the screen and
 * hands openOver() a question to be answered first: getSectionInfoFromServer() queues the
 * chapters, and askOn() works through them one request at a time, each reply starting the next.
 * When the queues are empty the ways are worked out and put into rows. Tapping a row's button
 * closes the screens down to the city and runs the way's function there.
 */
#include "game/city/FastGo.hpp"

#include "ItemRecords.pb.h"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/city/ItemWays.hpp"
#include "game/city/MainScene.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/Looks.hpp"
#include "game/player/Belongings.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <array>

namespace ChapterType = Consts::ChapterType;

static constexpr Size rowSize{776, 95};

// --- What it is about

static Goods experience()
{
    // With 300 points of the 500 that level 10 needs, the text speaks of 200 points and level 11.
    // At the highest level, or with more points than needed, nothing is missing, and it names 0
    // points and the level he has.
    const CardInfo& hero = app.player().getMainCard();
    const bool atLast = hero.level >= Consts::MaxLevel;
    const int missing =
        atLast ? 0 : std::max(app.GameSession->getCurrentLevelMaxExp() - hero.exp, 0);
    const int next = missing > 0 ? hero.level + 1 : hero.level;
    return {.name = "经验",
            .description = fmt::format("勇士，经验是你阅历的代表。再获取{}点经验即可升级到{}级。",
                                       missing, next),
            .icon = "fg_xp.png",
            .count = hero.exp};
}

FastGo::FastGo(const Goods& what, const char* title)
    : Screen("FastGo.ExportJson"),
      rows_(get<ScrollView>("ListView_way_list"), takeTemplate<Widget>("Image_way_background"), 1,
            rowSize)
{
    get<Button>("Button_close").onTap([this] { exit(); });
    get<Image>("Image_title").setPicture(loop().pictures.frame(title));
    showFrame(get<Image>("Image_item_frame"), what);
    showIcon(get<Image>("Image_item"), what);
    get<Label>("Label_item_name").setText(what.name);
    get<Label>("Label_item_num").setText(std::to_string(what.count));
    get<Label>("Label_item_information").setText(what.description);
}

// --- How far the player is

void FastGo::getSectionInfoFromServer(Then<bool> done)
{
    done_ = std::move(done);
    // The queue is taken from its end, so this is the order of asking turned round: normal
    // chapters come first, then elite, hell and heaven. The pointers lead into GameData's
    // chapters, which therefore have to stay in place until the last reply.
    static constexpr std::array types{ChapterType::HEAVEN, ChapterType::HELL, ChapterType::ELITE,
                                      ChapterType::NORMAL};
    for (const int type : types)
        for (const auto& [id, chapter] : app.GameData->chapters)
            if (chapter.type == type) chapters_.push_back(&chapter);
    askOn();
}

// What a chapter or a city refuses to tell is passed over.
void FastGo::askOn()
{
    // The cities of a chapter of hell come before the next chapter. If 3 and 7 can be played
    // there, the floors of 7 are asked for, then those of 3, and then the chain goes on.
    if (!cities_.empty()) {
        const int city = cities_.back();
        cities_.pop_back();
        // What the reply says isn't used here; its coming is what moves the chain on.
        const auto next = [this](const pb::FloorListResponse&) { askOn(); };
        return app.PveManager->loadHellFloor(city, {this, next}, true);
    }
    // The answer is true however the single requests went, since this is only reached once nothing
    // is left to ask for.
    if (chapters_.empty()) return done_(true);
    const PlayerChapterInfo& chapter = *chapters_.back();
    chapters_.pop_back();
    if (chapter.type == ChapterType::HELL) {
        const auto next = [this](const pb::CityListResponse& reply) {
            for (const pb::CityItemPB& city : reply.cities())
                if (city.can_play() == 1) cities_.push_back(city.city().city_id());
            askOn();
        };
        return app.PveManager->loadHellChapter(chapter.chapter_id, {this, next});
    }
    const auto next = [this](const pb::SectionListResponse&) { askOn(); };
    app.PveManager->loadChapter(chapter.chapter_id, chapter.type, {this, next}, true);
}

// --- The ways

static void showWay(Widget& row, const ItemWay& way)
{
    row.get<Image>("Image_icon").setPicture(loop().pictures.frame(way.icon));
    // The number decides on the layout: a stage has one and fills the first panel, while a way
    // without one fills the second, which has labels of its own for text and name.
    const bool stage = !way.number.empty();
    row.get("Panel_info_1").setVisible(stage);
    row.get("Panel_info_2").setVisible(!stage);
    auto& text = row.get<Label>(stage ? "Label_text" : "Label_way");
    text.setText(way.text);
    text.setColor(way.color);
    row.get<Label>("Label_num").setText(way.number);
    row.get<Label>(stage ? "Label_name" : "Label_activity").setText(way.name);
    // A way without a function is still shown, but its button is turned off.
    PublicApi::setButtonState(row.get<Button>("Button_go"), way.go != nullptr);
}

// What drops everywhere has hundreds.
void FastGo::updateWayList(const std::vector<ItemWay>& ways)
{
    get("Label_no_way").setVisible(ways.empty());
    // The list is captured by value, because the caller's is a temporary and the rows may be
    // filled after it has gone.
    rows_.build(static_cast<int>(ways.size()), [this, ways](Widget& row, int index) {
        const ItemWay& way = ways.at(static_cast<std::size_t>(index));
        showWay(row, way);
        row.get<Button>("Button_go").onTap([this, way] { go(way); });
    });
}

// Every screen on the way to the city closes as if the player had closed it.
void FastGo::go(const ItemWay& way)
{
    // The function is copied into the callback instead of being read through this screen, which is
    // among those being closed. The city is looked up only afterwards, and if another scene is
    // running by then nothing happens.
    exitDownTo(Ground::city, [go = way.go] {
        if (MainScene* const city = MainScene::running()) go(*city);
    });
}

void openFastGo(Screen& opener, const Errand& errand)
{
    const int item = errand.target;
    // A target of 0 stands for experience; the same test picks the title and, further down, the
    // list of ways.
    const Goods what = item ? Goods::item(item, held(item)) : experience();
    const auto navigator = make<FastGo>(what, !item       ? "fg_get_experience.png"
                                              : what.soul ? "fg_get_fragment.png"
                                                          : "fg_get_item.png");
    Opening how;
    how.hidesOpener = false;
    how.ask = [asking = navigator.get(), item](Then<bool> answered) {
        asking->getSectionInfoFromServer({asking, [=](bool known) {
                                              // The list is worked out after the chain of requests
                                              // has ended and before the question is answered, so
                                              // the rows are in place when openOver() hears of it.
                                              asking->updateWayList(item ? getWays(item)
                                                                         : getExperienceWays());
                                              answered(known);
                                          }});
    };
    openOver(opener, navigator, how);
}
