#include "game/account/LocalConfig.hpp"

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/common/Build.hpp"
#include "game/overlay/Toasts.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <array>

using engine::loop;
using nlohmann::json;

static constexpr const char* fileName = "local_config.json";

LocalConfig::LocalConfig()
{
    load();
    update({{"last_server_id", 5}, {"last_server_name", build::defaultServerName}});
}

void LocalConfig::load()
{
    const auto text = loop().files.readWritten(fileName);
    if (!text) return;
    json stored = json::parse(*text, nullptr, false);
    if (stored.is_object()) {
        values_ = std::move(stored);
        return;
    }
    const auto path = loop().files.writable() / fileName;
    const auto aside = path.string() + ".broken-" + std::to_string(loop().clock().seconds());
    std::error_code error;
    std::filesystem::rename(path, aside, error);
    fmt::print("{} can't be read and was kept as {}\n", path.string(), aside);
}

bool LocalConfig::save() const
{
    // Texts in here come from stores and players: what is not proper UTF-8 must not stop the rest.
    const std::string text = values_.dump(4, ' ', false, json::error_handler_t::replace);
    if (loop().files.write(fileName, text, true)) return true;
    fmt::print("{} can't be written\n", (loop().files.writable() / fileName).string());
    return false;
}

bool LocalConfig::update(const json& values)
{
    values_.update(values);
    values_["_config_file_path"] = (loop().files.writable() / fileName).string();
    return save();
}

json& LocalConfig::queue()
{
    json& queue = values_["ReSendProto"];
    if (!queue.is_array()) queue = json::array();
    return queue;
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

// Whether two entries are about the same receipt, whenever they were made.
static bool same(const json& queued, const json& other)
{
    return field(queued, "proto_id") == field(other, "proto_id") &&
           std::ranges::all_of(std::array{"sid", "receipt", "id"}, [&](const char* name) {
               return parameter(queued, name) == parameter(other, name);
           });
}

bool LocalConfig::insert_ReSendProto(const json& entry)
{
    const auto isThis = [&entry](const json& queued) { return same(queued, entry); };
    if (std::ranges::any_of(queue(), isThis)) return true;
    queue().push_back(entry);
    fmt::print("{} receipts wait to be confirmed\n", queue().size());
    return save();
}

bool LocalConfig::remove_ReSendProto(const json& entry)
{
    const std::size_t before = queue().size();
    json left = json::array();
    for (const json& queued : queue())
        if (!same(queued, entry)) left.push_back(queued);
    queue() = std::move(left);
    save();
    return queue().size() < before;
}

void LocalConfig::re_send_proto()
{
    // An answer may change the queue while it is gone through.
    for (const json& entry : json(queue())) {
        if (field(entry, "proto_id") != diamondReceipt) continue;
        // The server would refuse another player's, and it would be lost.
        const std::int64_t me = app.GameSession ? app.GameSession->getPlayerID() : 0;
        const json owner = field(entry, "player_id");
        if (!owner.is_null() && owner != me) continue;
        if (!app.canRecharge) {
            PublicApi::setErrorNoticeMessage("尚未开启充值", "#WHEAT");
            continue;
        }
        if (validate_)
            validate_({parameter(entry, "sid"), parameter(entry, "id"), me},
                      parameter(entry, "receipt"));
    }
}
