#pragma once

#include "engine/Timers.hpp"
#include "game/common/Purchase.hpp"

#include <nlohmann/json.hpp>

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

class Screen;

// Settings of this device, in "local_config.json". The most precious of them is the queue of what
// the server has not confirmed yet: receipts of purchases, which are paid for, and the reports of
// fights. So the file is always replaced whole, belongs to its owner alone, has a second copy, and
// one that cannot be read is set aside and not written over.
class LocalConfig
{
public:
    LocalConfig();
    ~LocalConfig();
    LocalConfig(const LocalConfig&) = delete;

    const nlohmann::json& values() const { return values_; }
    // Takes the values over and writes the file. Tells whether it is safely stored.
    bool update(const nlohmann::json& values);

    // Receipts wait as {proto_id, parameter: {sid, receipt, id}, player_id, create_time,
    // record_time}, each of them once.
    static constexpr int diamondReceipt = 1; // the `proto_id` of receipts
    bool insert_ReSendProto(const nlohmann::json& entry);
    // Keeps a place on the disk for the receipt that is about to be paid for. False if there is
    // none.
    bool makeRoom();
    // Tells whether it was still waiting.
    bool remove_ReSendProto(const nlohmann::json& entry);

    // Has the server look at every waiting receipt of this player again, or says that nothing can
    // be bought yet.
    void re_send_proto();
    using Validate = std::function<void(const Purchase& order, const std::string& receipt)>;
    void setValidation(Validate validate) { validate_ = std::move(validate); }

    // The report of a player's last fight, until the server has decided on it. It waits in the same
    // queue, as {proto_id, parameter: {path, report}, player_id, create_time, record_time}. The
    // server knows one fight of each player, so a newer report takes the place of the one before.
    struct Report
    {
        std::string path; // of the operation
        std::string message;
    };
    static constexpr int fightReport = 2;
    void keepReport(std::int64_t player, const Report& report);
    void removeReport(const std::string& message);
    std::optional<Report> reportOf(std::int64_t player);

private:
    void load();
    bool save();
    nlohmann::json::array_t& queue();
    void watchDisk();

    nlohmann::json values_ = nlohmann::json::object();
    Validate validate_;
    engine::TimerHandle diskWatch_;
    std::weak_ptr<Screen> warning_;
    bool toldOfFullDisk_ = false;
};
