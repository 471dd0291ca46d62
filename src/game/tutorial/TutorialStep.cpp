/*
 * Reads the tutorial's document into one flat list, in the order of the file. readTutorial goes
 * through the groups, has readStep turn each row into a step, stamps it with its group and finally
 * links the steps that name no successor. Only guide_id is required of a row.
 */
#include "game/tutorial/TutorialStep.hpp"

#include "engine/Loop.hpp"

#include <nlohmann/json.hpp>

using namespace engine;
using nlohmann::json;

static Size readSize(const json& pair)
{
    return {pair.at(0), pair.at(1)};
}

static TutorialStep readStep(const json& row)
{
    TutorialStep step;
    step.guide_id = row.at("guide_id");
    step.next_guide_id = row.value("next_guide_id", "");
    if (const auto pos = row.find("pos"); pos != row.end()) step.pos = Vec2{pos->at(0), pos->at(1)};
    step.sign = row.value("sign", "");
    if (const auto size = row.find("size"); size != row.end()) step.size = readSize(*size);
    // Without a size of its own the touch area is that of the target, so size has to be read
    // before.
    const auto touch = row.find("touch_size");
    step.touch_size = touch == row.end() ? step.size : readSize(*touch);
    if (const auto lit = row.find("lit"); lit != row.end())
        step.lit = Rect{lit->at(0), lit->at(1), lit->at(2), lit->at(3)};
    step.hole = row.value("hole", "common_guide_di.png");
    step.frame = row.value("frame", "common_guide_kuang.png");
    // A missing key stays empty, which differs from 0: UINewHandGuide shares touches for 0 and
    // swallows them when there is no value.
    if (const auto mode = row.find("isSwallowTouches"); mode != row.end())
        step.isSwallowTouches = mode->get<int>();
    step.des = row.value("des", step.des);
    if (const auto pos = row.find("des_pos"); pos != row.end())
        step.des_pos = Vec2{pos->at(0), pos->at(1)};
    step.isAddBtn = row.value("isAddBtn", false);
    step.building = row.value("building", "");
    step.MainScene_doFunGuide = row.value("MainScene_doFunGuide", false);
    step.Stage_doNewGuide = row.value("Stage_doNewGuide", 0);
    step.isQuest = row.value("isQuest", 0);
    step.quest_id = row.value("quest_id", 0);
    // Whoever gives this list must give both ids, or at() throws.
    if (const auto list = row.find("next_guide_list"); list != row.end())
        step.next_guide_list = {list->at("inProcess"), list->at("canRewarded")};
    return step;
}

std::vector<TutorialStep> readTutorial()
{
    std::vector<TutorialStep> steps;
    int group = 0;
    for (const json& rows : loop().layouts.document("ui/tutorial.json")) {
        // Groups count from 1, and an empty one uses up its number too.
        ++group;
        for (const json& row : rows) {
            steps.push_back(readStep(row));
            steps.back().new_id = group;
        }
    }
    // Most steps are followed by the one below them.
    for (std::size_t i = 0; i + 1 < steps.size(); ++i)
        if (steps[i].next_guide_id.empty()) steps[i].next_guide_id = steps[i + 1].guide_id;
    // These links cross groups as well: the last step of one leads to the first of the next. The
    // very last step has no successor unless its row names one.
    return steps;
}
