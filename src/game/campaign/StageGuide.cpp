/*
 * Walks a new player over a row of the campaign's map by labelling its places one after another.
 * The tutorial is told of the tap first, then the row's first chapter is loaded, and once it is
 * there timers put up the labels and let the buttons swell. A last timer takes the labels down
 * again and tells the tutorial that the tour is over. The texts live in a static table, so the
 * timers can refer to them after the call has returned.
 */
#include "game/campaign/StageGuide.hpp"

#include "engine/Actions.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/campaign/UIStageSelect.hpp"
#include "game/guide/Guides.hpp"

#include <array>
#include <string>
#include <vector>

struct Introduced
{
    int place; // from 1 on
    const char* label;
};
struct RowGuide
{
    int type;
    std::vector<Introduced> places;
};
// The order is that of `kind`: doNewHandStageGuide() takes the row at kind - 1, so kind 3 reads
// the third one.
static const std::array rowGuides{
    RowGuide{
        Consts::ChapterType::NORMAL,
        {{1, "守塔关卡"}, {3, "Bonus关卡"}, {7, "守塔关卡"}, {10, "冲塔关卡"}, {19, "BOSS关卡"}}},
    RowGuide{Consts::ChapterType::HEAVEN,
             {{1, "天门大战玩法"},
              {2, "PVP冲塔玩法"},
              {3, "女神后宫"},
              {4, "福利领取"},
              {5, "摇钱树"},
              {6, "守卫女神玩法"}}},
    RowGuide{Consts::ChapterType::HELL,
             {{1, "无尽杂兵推土机模式"},
              {2, "无尽杂兵+突击兵模式"},
              {3, "无尽守塔模式"},
              {4, "无尽BOSS+杂兵模式"},
              {5, "无尽生命门冲塔模式"},
              {6, "无尽BOSS守塔模式"}}}};

static constexpr int labelTag = 1;
static constexpr double pace = 0.4;     // from one place to the next
static constexpr double readable = 1.6; // after the last one has come

// Its label lies over everything that belongs to the place, such as what it costs.
static void introduce(Button& button, const std::string& text)
{
    constexpr double half = 0.2;
    constexpr float larger = 1.2f;
    constexpr std::size_t shortText = 15;
    auto& label = button.parent()->add(make<Image>(loop().pictures.frame("main_icon_level_bg.png")),
                                       1, labelTag);
    // size() counts bytes, and in UTF-8 a Chinese character takes three: "守塔关卡" has 12 and gets
    // the narrow label, "PVP冲塔玩法" has 15 and gets the wide one.
    label.setSize({text.size() < shortText ? 200.f : 260.f, 46});
    const Size size = button.size();
    label.setPosition(button.position() + Vec2{65 - size.width / 2, 100 - size.height / 2});
    TextStyle style = loop().layouts.style("white");
    style.font = Consts::FangzhengFont;
    style.size = 20;
    style.color = {23, 251, 254, 255};
    auto& words = label.add(make<Label>(text, style));
    words.setPosition(label.size().width / 2, label.size().height / 2);
    button.stopActions();
    button.run(sequence(scaleTo(half, larger), scaleTo(half, 1)));
}

static void introduceAll(UIStageSelect& map, const std::vector<Introduced>& places)
{
    double start = 0;
    for (const auto& [place, label] : places) {
        map.after(start, [&map, place = place, label = label] {
            introduce(map.getCurrentPage().button(place - 1), label);
        });
        start += pace;
    }
    // With five places the labels come at 0, 0.4, 0.8, 1.2 and 1.6, so `start` ends at 2.0 and
    // this runs at 2.0 - 0.4 + 1.6 = 3.2.
    map.after(start - pace + readable, [&map, &places] {
        for (const Introduced& one : places)
            map.getCurrentPage().button(one.place - 1).parent()->removeChild(labelTag);
        TOGUIDEBYTOUCH(GuidePhase::arrived);
    });
}

void doNewHandStageGuide(UIStageSelect& map, int kind)
{
    TOGUIDEBYTOUCH(GuidePhase::tapped);
    const RowGuide& row = rowGuides.at(static_cast<std::size_t>(kind - 1));
    const int first = app.PlayerStageManager->getFirstChapterOfType(row.type)->chapter_id;
    map.loadData(first, row.type, {&map, [&map, &row](bool there) {
                                       if (there) introduceAll(map, row.places);
                                   }});
}
