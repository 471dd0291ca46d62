/*
 * Turns the JSON file of the opening battle into a BattleGuideScript. The player, line-up and
 * result go through protobuf's own JSON reader, while waves and steps are picked out by hand.
 * Required keys are read with at, which throws when they are missing; optional ones fall back to a
 * default.
 */
#include "game/tutorial/BattleGuideScript.hpp"

#include "engine/Guard.hpp"
#include "engine/Loop.hpp"

#include <fmt/format.h>
#include <google/protobuf/util/json_util.h>
#include <nlohmann/json.hpp>

using namespace engine;
using nlohmann::json;

static constexpr const char* fileName = "openingBattle.json";

static void readMessage(const json& source, google::protobuf::Message& message)
{
    // Protobuf parses text, so the part already parsed is written out again. Field names and types
    // are checked here, and a mismatch is thrown with the file's name.
    const auto status = google::protobuf::util::JsonStringToMessage(source.dump(), &message);
    if (!status.ok()) throw Error(fmt::format("{}: {}", fileName, status.ToString()));
}

static Vec2 pointOf(const json& pair)
{
    return {pair.at(0).get<float>(), pair.at(1).get<float>()};
}

static Size sizeOf(const json& pair)
{
    return {pair.at(0).get<float>(), pair.at(1).get<float>()};
}

static BattleGuideStep stepOf(const json& source)
{
    BattleGuideStep step;
    step.id = source.at("id");
    // A step that doesn't say gets none: touches only end it.
    step.isSwallowTouches = static_cast<BattleGuideStep::Touches>(
        source.value<int>("isSwallowTouches", BattleGuideStep::none));
    if (source.contains("pos")) step.pos = pointOf(source["pos"]);
    if (source.contains("size")) step.size = sizeOf(source["size"]);
    step.des = source.value("des", step.des);
    step.isAddBtn = source.value("isAddBtn", false);
    step.toNextGuide = source.value("toNextGuide", false);
    // Three cases: 0 lets the fight go on, 1 stops it, and without the key the step leaves it as
    // it is.
    if (source.contains("isPause")) step.isPause = source["isPause"] != 0;
    for (const json& frame : source.value("moreKuang", json::array()))
        step.moreKuang.push_back(
            {pointOf(frame.at("pos")), sizeOf(frame.at("size")), frame.value("img", "")});
    return step;
}

BattleGuideScript BattleGuideScript::read()
{
    const json source = json::parse(loop().files.read(fileName).value_or(""));
    BattleGuideScript script;
    readMessage(source.at("player"), script.player);
    readMessage(source.at("trplist"), script.trplist);
    readMessage(source.at("result"), script.result);
    // JSON keys are text, so "3" becomes 3; a key that doesn't start with a number makes std::stoi
    // throw.
    for (const auto& [cleared, step] : source.at("waves").items())
        script.waves[std::stoi(cleared)] = step;
    // The order of the file is kept, because getNextGuideID and isCanMove go by a step's index.
    for (const json& step : source.at("guidebattleList"))
        script.guidebattleList.push_back(stepOf(step));
    return script;
}
