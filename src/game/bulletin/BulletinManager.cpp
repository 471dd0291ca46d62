/*
 * Turns bulletins into lines of text and keeps them for the marquee. They come from the server,
 * asked every 30 seconds, or from addMessage for the player's own feats; both ways lead through
 * queue, which fills the gaps in the definition's text and appends to bulletinList. loadUIBox then
 * finds or makes the BulletinMessageBox of the current scene, and the box takes the lines out with
 * getFirstGongGao. While poll_ is not active, lines are still collected but no box is started.
 */
#include "game/bulletin/BulletinManager.hpp"

#include "engine/Loop.hpp"
#include "game/bulletin/BulletinMessageBox.hpp"
#include "game/common/PublicApi.hpp"
#include "game/net/Ask.hpp"
#include "game/player/GameData.hpp"
#include "rules/Bulletins.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <map>

using namespace engine;

static constexpr double pollSeconds = 30;
static constexpr int boxTag = 100002;
static constexpr Vec2 boxPlace{156, 560};

// What goes into the gaps of each line, in order.
static const std::map<int, std::vector<const char*>> BulletinList{
    {bulletin::closing, {"remain_time"}},
    {bulletin::activityBegins, {"activity_name"}},
    {bulletin::activityEnds, {"activity_name"}},
    {bulletin::equipStrengthened, {"nickname", "equip_name", "level"}},
    {bulletin::levelReached, {"nickname", "level"}},
    {bulletin::starRisen, {"nickname", "star", "card_name"}},
    {bulletin::winsInARow, {"nickname", "times"}},
    {bulletin::skillUpgraded, {"nickname", "skill_name", "level"}},
    {bulletin::skillUnlocked, {"nickname", "skill_name"}},
    {bulletin::allStars, {"nickname", "type", "section_name"}},
    {bulletin::chapterDone, {"nickname", "type", "chapter_name"}},
    {bulletin::itemDrawn, {"nickname", "item_name", "num"}},
    {bulletin::equipDrawn, {"nickname", "equip_name"}},
    {bulletin::itemUsed, {"nickname", "item_name"}},
    {bulletin::arenaRank, {"nickname", "rank"}},
    {bulletin::bossRank, {"nickname", "rank"}},
    {bulletin::bossFound, {"nickname"}},
    {bulletin::bossComes, {}},
    {bulletin::bossLeaves, {}}};

static std::string timeText(int seconds)
{
    // Odd seconds are dropped: 5400 gives 1 hour 30 minutes, 7200 just 2 hours, and 59 gives 0
    // minutes.
    const int hours = seconds / 3600;
    const int minutes = seconds % 3600 / 60;
    if (hours == 0) return fmt::format("{}分钟", minutes);
    return minutes ? fmt::format("{}小时{}分钟", hours, minutes) : fmt::format("{}小时", hours);
}

static std::string stageName(int type)
{
    static const std::map<int, const char*> names{{1, "普通副本"}, {2, "精英副本"},
                                                  {3, "地狱副本"}, {4, "竞技场"},
                                                  {5, "世界Boss"}, {6, "天堂副本"}};
    const auto name = names.find(type);
    return name == names.end() ? "" : name->second;
}

// Names come from players: nothing in them may look like mark-up.
static std::string harmless(std::string text)
{
    // The '|' marks a gap in the definitions, '<' and '/' belong to tags: "a|b</c>" comes out as
    // "abc>".
    std::erase_if(text,
                  [](char letter) { return letter == '|' || letter == '<' || letter == '/'; });
    return text;
}

static std::string valueOf(const pb::ParametersPB& parameters, const std::string& name)
{
    if (name == "remain_time") return timeText(parameters.remain_time());
    if (name == "type") return stageName(parameters.type());
    // The other names are looked up as fields of ParametersPB, so each name in BulletinList has to
    // be one, of type string or int32.
    const auto* const field = parameters.GetDescriptor()->FindFieldByName(name);
    const auto* const reflection = parameters.GetReflection();
    if (field->cpp_type() == google::protobuf::FieldDescriptor::CPPTYPE_STRING)
        return harmless(reflection->GetString(parameters, field));
    return std::to_string(reflection->GetInt32(parameters, field));
}

void BulletinManager::starSendBulletin()
{
    if (poll_.active()) return;
    ask();
    poll_ = loop().timers.start(nullptr, pollSeconds, Tick([this] { ask(); }));
}

void PublicApi::Send_Bulletin_List(Then<const pb::BroadCastResponse&> then)
{
    ask(api::BroadCast, nothing, nothing, then);
}

void BulletinManager::ask()
{
    const auto take = [](const pb::BroadCastResponse& reply) {
        // An answer that isn't agreed to still starts the box, for lines that wait from before.
        if (agreed(reply)) return app.BulletinManager->setMessage(reply);
        fmt::print("网络无返回\n");
        app.BulletinManager->loadUIBox();
    };
    PublicApi::Send_Bulletin_List({forever, take});
}

static BulletinMessageBox* shownBox()
{
    const Scene* const scene = loop().scenes.current();
    return scene ? dynamic_cast<BulletinMessageBox*>(scene->childByTag(boxTag)) : nullptr;
}

void BulletinManager::bulletinCloseScene()
{
    // Lines not yet taken stay in bulletinList for the next time. The one on its way was taken out
    // already and doesn't come back.
    poll_.cancel();
    if (BulletinMessageBox* const box = shownBox()) box->closeRunAction();
}

void BulletinManager::setMessage(const pb::BroadCastResponse& reply)
{
    // The lines of one reply share its timestamp, so those of equal priority are shown in the
    // order in which they stand there.
    for (const pb::BroadCastPB& one : reply.broadcast_list())
        queue(one.id(), one.type(), one.priority(), reply.timestamp(), one.parameter_list());
    loadUIBox();
}

void BulletinManager::addMessage(int id, pb::ParametersPB parameters, bool show)
{
    const define::BroadCast* const row = app.GameData->broadCasts.find(id);
    // An id without a definition gets zeros here, but queue drops it, so they are never stored.
    // Time 0 puts a feat ahead of lines with the same priority and a later time.
    queue(id, row ? row->type : 0, row ? row->priority : 0, 0, parameters);
    if (show) loadUIBox();
}

void BulletinManager::addIfReached(int id, int value, const pb::ParametersPB& parameters)
{
    const define::BroadCast* const row = app.GameData->broadCasts.find(id);
    if (!row) return;
    // With the parameters {10, 20, 20} a value of 20 adds the line twice, 10 once and 15 not at
    // all.
    for (auto times = std::ranges::count(row->parameter, value); times > 0; --times)
        addMessage(id, parameters);
}

void BulletinManager::queue(int id, int type, int priority, int time,
                            const pb::ParametersPB& parameters)
{
    const define::BroadCast* const row = app.GameData->broadCasts.find(id);
    const auto names = BulletinList.find(id);
    if (!row || names == BulletinList.end()) {
        fmt::print("nobody knows how bulletin {} reads\n", id);
        return;
    }
    BulletinMessage message{id, type, priority, time,
                            type == 1 ? "<white>【系统公告】 </>" : "<white>【玩家公告】 </>"};
    // Cut at the gaps first, so that nothing that is put in can open another.
    std::size_t from = 0;
    // With the content "A|B|C" and the values x and y this builds "AxByC". If the gaps run out
    // first, the remaining names go unused; a gap too many stays in the text as '|'.
    for (const char* const name : names->second) {
        const std::size_t gap = row->content.find('|', from);
        if (gap == std::string::npos) break;
        message.str += row->content.substr(from, gap - from) + valueOf(parameters, name);
        from = gap + 1;
    }
    message.str += row->content.substr(from);
    const bool onlyType = names->second.size() == 1 && std::string_view(names->second[0]) == "type";
    if (!onlyType) message.posY = -12;
    bulletinList.push_back(std::move(message));
}

std::optional<BulletinMessage> BulletinManager::getFirstGongGao()
{
    const auto urgency = [](const BulletinMessage& one) {
        return std::pair(one.priority, one.time);
    };
    // The smallest pair wins: priority first, then time, and among equals the one queued first. Of
    // (2, 0), (1, 500) and (1, 0) the last is taken. An empty list gives no message.
    const auto first = std::ranges::min_element(bulletinList, {}, urgency);
    if (first == bulletinList.end()) return {};
    BulletinMessage message = std::move(*first);
    bulletinList.erase(first);
    return message;
}

// Only the city has a marquee. What happens in a fight is told there.
void BulletinManager::loadUIBox()
{
    Scene* const scene = loop().scenes.current();
    if (bulletinList.empty() || !scene || !poll_.active()) return;
    BulletinMessageBox* box = shownBox();
    if (!box) {
        box = &scene->add(make<BulletinMessageBox>(), 0, boxTag);
        box->setPosition(boxPlace);
    }
    // A box that runs already just goes on, and fetches the new line itself when its turn comes.
    box->starRunAction();
}
