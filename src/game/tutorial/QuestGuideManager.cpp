/*
 * Turns the state of a quest into a guide and leads the player through its steps. updateTAsk looks
 * up the guide in the quest's row and begins it with step 1, and isCanDoGuide takes the later ones
 * as screens ask for them. Both go through DoGuideByType, which points a hand at a place, walks to
 * a building or a person, or opens a screen. nowGuide_ holds the guide and nowDoId the last step
 * done, and a later step is taken only straight after the one before it.
 */
#include "game/tutorial/QuestGuideManager.hpp"

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/common/Find.hpp"
#include "game/common/Utils.hpp"
#include "game/guide/UIGuide.hpp"
#include "game/player/GameData.hpp"
#include "game/quest/QuestWays.hpp"
#include "game/tutorial/FunGuideManager.hpp"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <cstdlib>

using namespace engine;

QuestGuideManager::QuestGuideManager()
{
    for (const auto& [id, rows] : loop().layouts.document("questGuides.json").items()) {
        std::vector<Step>& steps = QuestGuideList[std::atoi(id.c_str())];
        // A row without a name takes that of the guide's first step. Merely having "pos" makes a
        // step a place, which DoGuideByType tries before a building or a page.
        for (const auto& row : rows)
            steps.push_back({readGuideStep(row),
                             row.value("name", steps.empty() ? "" : steps.front().name),
                             row.value("building", ""), row.contains("pos"),
                             row.value("isfun", false), row.value("buy_type", 0)});
    }
}

// --- What a quest says: "1=108|3&2=101|10301", by its state the guide and what it leads to.

std::optional<QuestGuideManager::Event> QuestGuideManager::getQuestEvent(int quest, QuestStep state)
{
    const define::Quest* const row = app.GameData->quests.find(quest);
    if (!row) return {};
    std::optional<Event> event;
    for (const std::string& entry : split(row->quest_event, "&")) {
        const auto sides = split(entry, "=");
        // Entries for other states are passed over, and the last that fits wins. For
        // "1=108|3&2=101|10301" and state 2 this gives guide 101 with the target "10301"; an entry
        // without "|" leaves the target empty.
        if (sides.size() < 2 || sides[0] != std::to_string(static_cast<int>(state))) continue;
        const auto ids = split(sides[1], "|");
        if (!ids.empty()) event = {std::atoi(ids[0].c_str()), ids.size() > 1 ? ids[1] : ""};
    }
    return event;
}

// --- Going on

void QuestGuideManager::updateTAsk(int quest, QuestStep state)
{
    nowQuestId = quest;
    states = state;
    const auto event = getQuestEvent(quest, state);
    const auto* const steps = event ? findIn(QuestGuideList, event->guide) : nullptr;
    if (!steps) return;
    nowGuide_ = *event;
    // Back to 0 before step 1, since a step is counted only if it follows directly on nowDoId.
    nowDoId = 0;
    DoGuideByType(steps->front(), 1, nullptr);
}

// Step 1 is refused here because updateTAsk begins it. In a guide of three, step 2 needs nowDoId
// 1, raises it to 2 and gives true; step 3 raises it to 3, which is the end, so it goes back to 0
// and the answer is false.
bool QuestGuideManager::isCanDoGuide(int id, int step, Node& host,
                                     const std::optional<Rect>& target)
{
    const auto* const steps = findIn(QuestGuideList, id);
    if (nowGuide_.guide != id || nowDoId != step - 1 || !steps) return false;
    const int count = static_cast<int>(steps->size());
    if (step > count || step < 2) return false;
    // A copy, so that the place handed in by the screen counts for this showing only and the list
    // keeps its own.
    Step now = (*steps)[static_cast<std::size_t>(step - 1)];
    if (target) now.pos = *target;
    DoGuideByType(now, step, &host);
    if (nowDoId >= count) nowDoId = 0;
    return nowDoId > 0;
}

void QuestGuideManager::DoGuideByType(const Step& step, int index, Node* host)
{
    const bool ofPet = nowGuide_.guide == 125 || nowGuide_.guide == 126;
    // A feature that hasn't explained itself ends the guide: with nowDoId at 0, isCanDoGuide
    // refuses every later step. Guides 125 and 126 ask under "Pet_Des" whatever their step is
    // called.
    if (step.isfun && !getStatesByName(ofPet ? "Pet_Des" : step.name)) {
        fmt::print("让步功能引导\n");
        nowDoId = 0;
        return;
    }
    const auto ways = questWays();
    if (step.isPlace) {
        toQuestGuide(step, host ? *host : *loop().scenes.current());
    } else if (!ways) {
        // Nothing is counted here, so nowDoId stays and the same step can be asked for again.
        return;
    } else if (!step.building.empty()) {
        // The step counts only when the way calls back, not when the hero is sent off, hence the
        // return past the count at the end.
        return ways->getBuildingPosition(step.building, step.name,
                                         [index] { questGuides().setNowGuideDataNowDoId(index); });
    } else if (step.name == "NPC") {
        // Neither of these counts the step; nowDoId stays as it was.
        return states == QuestStep::inProgress
                   ? ways->progressQuest(nowQuestId)
                   : ways->moveToNPC(std::atoi(nowGuide_.target.c_str()));
    } else {
        intoPage(step);
    }
    setNowGuideDataNowDoId(index);
}

void QuestGuideManager::setNowGuideDataNowDoId(int step)
{
    // Moves on by one at most: with nowDoId at 0, a 1 is taken and a 2 is ignored.
    if (nowDoId == step - 1) nowDoId = step;
}

std::string QuestGuideManager::getIdById(int guide) const
{
    // The target can still be had after the last step, because the end of a guide resets nowDoId
    // and leaves nowGuide_ alone.
    return nowGuide_.guide == guide ? nowGuide_.target : "";
}

void QuestGuideManager::updateNowGuideByFunName(std::string_view entered)
{
    const auto* const steps = findIn(QuestGuideList, nowGuide_.guide);
    // A guide of one step survives whatever was entered, a longer one only the name of its first
    // step. An empty name ends both.
    const bool onTheWay = steps && (steps->size() == 1 || steps->front().name == entered);
    if (entered.empty() || !onTheWay) nowDoId = 0;
}

void QuestGuideManager::updateNowGuideByLayer(const Node& host)
{
    // A hand on the screen itself or on the whole scene means that the guide still goes on.
    if (UIGuide::on(host) || UIGuide::on(*loop().scenes.current())) return;
    nowDoId = 0;
    funGuides().setStatesByQuest();
}

// --- Where it leads

void QuestGuideManager::intoPage(const Step& step)
{
    struct Page
    {
        Door screen;
        const char* part = "";
    };
    constexpr Page map{doors::map, "guide"};
    static const std::map<std::string_view, Page> pages{
        {"PVE", map},
        {"GoddessWake", map}, // her palace is a place of the map
        {"WearRune", map},
        {"sweep", {doors::map, "sweep"}},
        {"bag", {doors::bag}},
        {"equip", {doors::equipment}},
        {"main_lottery_icon", {doors::lottery}},
        {"troup", {doors::lineUp}},
        {"star", {doors::stars}},
        {"main_skill_icon", {doors::skills}},
        {"main_pet_icon", {doors::pets}},
        {"worldboss", {doors::worldBoss}},
        {"arena", {doors::arena}},
        {"task", {doors::bounties}},
    };
    // DoGuideByType comes here only when there are ways, so they aren't checked again.
    const auto ways = questWays();
    // This one is about the first of its kind, whatever it names.
    const int target = nowQuestId == 10005 ? 1 : std::atoi(nowGuide_.target.c_str());
    // A name in the table goes before buy_type. With neither, nothing opens, yet the caller counts
    // the step.
    if (const Page* const page = findIn(pages, step.name))
        ways->toPage(page->screen, {.page = page->part, .target = target});
    else if (step.buy_type != 0)
        ways->toGoods(step.buy_type, target);
}

// --- The hand

void QuestGuideManager::toQuestGuide(const GuideStep& step, Node& host)
{
    // The caller counts the step even when no hand is drawn.
    if (isDoNowHand()) return; // one hand is enough
    UIGuide* guide = UIGuide::on(host);
    // Only a step that swallows touches is handed to the constructor, so it gets a UIGuide of its
    // own. Other steps move the one that is there.
    if (step.isSwallowTouches || !guide) {
        if (guide) guide->exit(); // two holes in two masks would let nothing through
        guide = &host.add(step.isSwallowTouches ? make<UIGuide>(step) : make<UIGuide>(),
                          UIGuide::guideOrder, UIGuide::guideTag);
    }
    guide->pointAt(step.pos, step.side());
    guide->setStays(step.btn_states);
}
