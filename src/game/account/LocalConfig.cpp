#include "game/account/LocalConfig.hpp"

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/common/Build.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/GameScene.hpp"
#include "game/scenes/networkconnections.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <array>

using engine::loop;
using nlohmann::json;

static constexpr const char* fileName = "local_config.json";
static constexpr const char* roomFile = "local_config.room";

LocalConfig::LocalConfig()
{
    load();
    update({{"last_server_id", 5}, {"last_server_name", build::defaultServerName}});
    diskWatch_ = loop().timers.start(nullptr, 1, engine::Tick([this] { watchDisk(); }));
}

LocalConfig::~LocalConfig()
{
    diskWatch_.cancel();
}

// Whoever plays on should know that his account, or his fight, may be gone tomorrow. A fight isn't
// disturbed by it. He has been told once he has closed the box: its scene may go before that.
void LocalConfig::watchDisk()
{
    if (loop().files.writeRest() || toldOfFullDisk_ || !warning_.expired()) return;
    auto* const scene = dynamic_cast<GameScene*>(loop().scenes.current());
    if (!scene || scene->name() == "BattleScene" || scene->name() == "LoadResourceScene") return;
    const auto box =
        networkconnections::tips("存不下来了", "磁盘满了，或者不能写入。现在可以接着玩，可是充值、"
                                               "战斗、新账号和改过的设置都还没有存下来。请腾出一点"
                                               "空间，再退出游戏，不然下次就找不到了。");
    box->get<engine::Widget>("Panel_36").onTap([this, &box = *box] {
        toldOfFullDisk_ = true;
        box.exit();
    });
    warning_ = box;
    scene->add(box, GameScene::boxOrder);
}

// Texts in here come from stores and players: what is not proper UTF-8 must not stop the rest.
static std::string textOf(const json& values)
{
    return values.dump(4, ' ', false, json::error_handler_t::replace);
}

// One wrong letter in a receipt would still make a proper file, so the file knows its checksum.
// Older games write over it and leave the checksum as it was, but never end with a new line.
static constexpr const char* seal = "_seal";
static std::string sealOf(json values)
{
    values.erase(seal);
    std::uint64_t sum = 14695981039346656037u; // FNV-1a
    for (const char byte : textOf(values))
        sum = (sum ^ static_cast<unsigned char>(byte)) * 1099511628211u;
    return fmt::format("{:016x}", sum);
}

void LocalConfig::load()
{
    const auto makesSense = [](const std::string& text) {
        const json stored = json::parse(text, nullptr, false);
        const bool isSealed = stored.contains(seal) && text.ends_with('\n');
        return stored.is_object() && (!isSealed || stored[seal] == sealOf(stored));
    };
    if (const auto text = loop().files.readSound(fileName, makesSense))
        values_ = json::parse(*text);
}

bool LocalConfig::save()
{
    values_[seal] = sealOf(values_);
    const std::string text = textOf(values_) + '\n';
    const auto write = [&text] { return loop().files.writeTwice(fileName, text); };
    if (write()) return true;
    std::error_code none;
    if (std::filesystem::remove(loop().files.writable() / roomFile, none) && write()) return true;
    fmt::print("{} can't be written\n", (loop().files.writable() / fileName).string());
    return false;
}

bool LocalConfig::makeRoom()
{
    constexpr std::size_t longestReceipt = 64 << 10;
    const std::string room(2 * (textOf(values_).size() + longestReceipt), ' ');
    return save() && loop().files.write(roomFile, room);
}

bool LocalConfig::update(const json& values)
{
    values_.update(values);
    values_["_config_file_path"] = (loop().files.writable() / fileName).string();
    return save();
}

json::array_t& LocalConfig::queue()
{
    json& queue = values_["ReSendProto"];
    if (!queue.is_array()) queue = json::array();
    return queue.get_ref<json::array_t&>();
}

// The file may hold anything: an entry that makes no sense must not keep the others waiting.
static json field(const json& from, const char* name)
{
    return from.is_object() ? from.value(name, json()) : json();
}

// Orders were kept as numbers once.
static std::string parameter(const json& entry, const char* name)
{
    const json value = field(field(entry, "parameter"), name);
    if (value.is_null()) return {};
    return value.is_string() ? value.get<std::string>() : value.dump();
}

// Numbers of players begin anew on each server, so what belongs to one names the second in which he
// was made as well. Entries of older games don't.
static int created()
{
    return app.GameSession ? app.GameSession->getPlayerInfo().create_time : 0;
}
static json ownerOf(std::int64_t player)
{
    return {{"player_id", player}, {"create_time", created()}};
}
static bool isOwner(const json& entry, const json& owner)
{
    const auto agrees = [&](const char* name) {
        const json mine = field(entry, name), theirs = field(owner, name);
        return mine.is_null() || theirs.is_null() || mine == theirs;
    };
    return agrees("player_id") && agrees("create_time");
}

// Whether two entries are about the same receipt, whenever they were made.
static bool same(const json& queued, const json& other)
{
    return field(queued, "proto_id") == field(other, "proto_id") && isOwner(queued, other) &&
           std::ranges::all_of(std::array{"sid", "receipt", "id"}, [&](const char* name) {
               return parameter(queued, name) == parameter(other, name);
           });
}

bool LocalConfig::insert_ReSendProto(const json& entry)
{
    const auto isThis = [&entry](const json& queued) { return same(queued, entry); };
    if (std::ranges::any_of(queue(), isThis)) return true;
    queue().push_back(entry);
    fmt::print("{} receipts and reports wait to be confirmed\n", queue().size());
    return save();
}

bool LocalConfig::remove_ReSendProto(const json& entry)
{
    const auto isThis = [&entry](const json& queued) { return same(queued, entry); };
    const bool waited = std::erase_if(queue(), isThis) > 0;
    save();
    return waited;
}

void LocalConfig::re_send_proto()
{
    // An answer may change the queue while it is gone through.
    for (const json& entry : json(queue())) {
        if (field(entry, "proto_id") != diamondReceipt) continue;
        // The server would refuse another player's, and it would be lost.
        const std::int64_t me = app.GameSession ? app.GameSession->getPlayerID() : 0;
        if (!isOwner(entry, ownerOf(me))) continue;
        if (!app.canRecharge) {
            PublicApi::setErrorNoticeMessage("尚未开启充值", "#WHEAT");
            continue;
        }
        if (validate_)
            validate_({parameter(entry, "sid"), parameter(entry, "id"), me, created()},
                      parameter(entry, "receipt"));
    }
}

// --- Reports of fights

// Messages are bytes, and the file is text.
static std::string toHex(const std::string& bytes)
{
    std::string text;
    for (const char byte : bytes) text += fmt::format("{:02x}", static_cast<unsigned char>(byte));
    return text;
}

static std::string fromHex(const std::string& text)
{
    std::string bytes;
    for (std::size_t i = 0; i + 1 < text.size(); i += 2)
        bytes += static_cast<char>(std::strtol(text.substr(i, 2).c_str(), nullptr, 16));
    return bytes;
}

static bool isReport(const json& entry)
{
    return field(entry, "proto_id") == LocalConfig::fightReport;
}
static bool isReportOf(const json& entry, std::int64_t player)
{
    return isReport(entry) && isOwner(entry, ownerOf(player));
}

void LocalConfig::keepReport(std::int64_t player, const Report& report)
{
    std::erase_if(queue(), [player](const json& entry) { return isReportOf(entry, player); });
    queue().push_back({{"proto_id", fightReport},
                       {"parameter", {{"path", report.path}, {"report", toHex(report.message)}}},
                       {"player_id", player},
                       {"create_time", created()},
                       {"record_time", loop().clock().seconds()}});
    save();
}

void LocalConfig::removeReport(const std::string& message)
{
    const std::string text = toHex(message);
    std::erase_if(queue(), [&text](const json& entry) {
        return isReport(entry) && parameter(entry, "report") == text;
    });
    save();
}

std::optional<LocalConfig::Report> LocalConfig::reportOf(std::int64_t player)
{
    for (const json& entry : queue())
        if (isReportOf(entry, player))
            return Report{parameter(entry, "path"), fromHex(parameter(entry, "report"))};
    return {};
}
