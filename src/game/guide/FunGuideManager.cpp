/*
 * Runs the short guides that introduce features, loaded by name from featureGuides.json. Two marks
 * decide what may still appear: isDone closes a guide at its first step, and isShown keeps a step
 * from coming twice. toGuide() asks refusal(), marks the step, lays it over its host and hands it
 * a callback for the following step. Step 1 is also reported to the server, and its agreement sets
 * isDone.
 */
#include "game/guide/FunGuideManager.hpp"

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/common/Find.hpp"
#include "game/common/PublicApi.hpp"
#include "game/guide/UIGuide.hpp"
#include "game/player/PlayerInfo.hpp"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <algorithm>

using namespace engine;

static constexpr const char* unknown = "没有该功能的数据";
static constexpr const char* tooEarly = "玩家等级小于引导等级";

FunGuideManager::FunGuideManager()
{
    for (const auto& [name, row] : loop().layouts.document("featureGuides.json").items()) {
        Guide& guide = FunGuideList[name];
        guide.id = row.at("id");
        // Without a level the guide starts at 0; a missing id or list of steps throws instead.
        guide.level = row.value("level", 0);
        for (const auto& step : row.at("steps")) guide.steps.push_back({readGuideStep(step)});
    }
}

// Why a step isn't shown, if it isn't.
const char* FunGuideManager::refusal(const Guide& guide, int step) const
{
    constexpr const char* done = "执行过了";
    // Steps count from 1: step 3 is steps[2] and needs steps[1] shown first. Step 0 wraps to a
    // huge index and is refused like one past the end. isDone is tested for step 1 alone, because
    // it may be set while the guide still runs and must not cut off step 2.
    const auto index = static_cast<std::size_t>(step - 1);
    if (step == 1 && guide.isDone) return done;
    if (index >= guide.steps.size() || guide.steps[index].isShown) return done;
    if (step > 1 && !guide.steps[index - 1].isShown) return "前一项引导还没有执行";
    return guide.level > app.GameSession->getPlayerInfo().level ? tooEarly : nullptr;
}

bool FunGuideManager::toGuide(std::string_view feature, int step, const GuidePlace& place)
{
    if (!app.isCanFunFuide || isDoNowHand()) return false;
    const auto found = FunGuideList.find(feature);
    const char* const why = found == FunGuideList.end() ? unknown : refusal(found->second, step);
    if (why) {
        fmt::print("{} {}: {}\n", feature, step, why);
        return false;
    }
    nowDoFunName = feature;
    Step& shown = found->second.steps[static_cast<std::size_t>(step - 1)];
    // refusal() lets the following step through only once this one is marked.
    shown.isShown = true;
    // Only the position is replaced; the width and height from the file stay.
    if (place.pos) shown.pos.x = place.pos->x, shown.pos.y = place.pos->y;
    if (place.upOrDown != 0) shown.upOrDown = place.upOrDown;

    Node& host = place.Layer ? *place.Layer : *loop().scenes.current();
    if (UIGuide* const before = UIGuide::on(host)) before->exit();
    // The name is copied, because feature is only a view and may be gone when the callback runs.
    const auto next = [&host, name = found->first, step] {
        return funGuides().toGuide(name, step + 1, {.Layer = &host});
    };
    host.add(make<UIGuide>(shown, next), UIGuide::guideOrder, UIGuide::guideTag)
        .setStays(shown.btn_states);
    if (step == 1) send(feature);
    return true;
}

// A guide that has begun doesn't begin again, whether or not the player saw it to its end.
void FunGuideManager::send(std::string_view feature)
{
    const auto role = app.GameSession->getPlayerID();
    // The role is remembered so that an answer arriving after a change of role doesn't mark the
    // guide for the new one.
    const auto heard = [name = std::string(feature), role](bool agreed) {
        if (!agreed)
            fmt::print("网络无返回！！！\n");
        else if (role == app.GameSession->getPlayerID())
            funGuides().setStatesByName(name, true);
    };
    PublicApi::send_Player_Guide(FunGuideList.find(feature)->second.id, {forever, heard});
}

bool FunGuideManager::getStatesByName(std::string_view feature) const
{
    if (!app.isCanFunFuide) return true;
    const auto guide = FunGuideList.find(feature);
    if (guide == FunGuideList.end()) return true;
    // A guide of level 10 counts as settled for a player of level 9; from level 10 on, isDone
    // alone decides.
    return guide->second.isDone || guide->second.level > app.GameSession->getPlayerInfo().level;
}

void FunGuideManager::setStatesByName(std::string_view feature, bool isDone)
{
    const auto guide = FunGuideList.find(feature);
    if (guide == FunGuideList.end())
        fmt::print("没有改功能的数据\n");
    else
        guide->second.isDone = isDone;
}

void FunGuideManager::setStatesById(int id, bool isDone)
{
    for (auto& [name, guide] : FunGuideList)
        if (guide.id == id) guide.isDone = isDone;
}

void FunGuideManager::setStatesByQuest()
{
    const auto guide = FunGuideList.find(nowDoFunName);
    if (guide == FunGuideList.end()) return;
    // Both marks are needed: isDone stops only step 1, and a later step could still follow one
    // already shown.
    guide->second.isDone = true;
    for (Step& step : guide->second.steps) step.isShown = true;
}
