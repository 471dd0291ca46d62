#pragma once

#include "game/common/Purchase.hpp"

#include <nlohmann/json.hpp>

#include <functional>
#include <string>

// Settings of this device, in "local_config.json". The most precious of them is the queue of
// purchase receipts that the server has not confirmed yet: they are paid for, so the file is always
// replaced whole, belongs to its owner alone, and one that cannot be read is set aside and not
// written over.
class LocalConfig
{
public:
    LocalConfig();

    const nlohmann::json& values() const { return values_; }
    // Takes the values over and writes the file. Tells whether it is safely stored.
    bool update(const nlohmann::json& values);

    // Receipts wait as {proto_id, parameter: {sid, receipt, id}, player_id, record_time}, each of
    // them once.
    static constexpr int diamondReceipt = 1; // the only kind of request that is sent again
    bool insert_ReSendProto(const nlohmann::json& entry);
    // Tells whether it was still waiting.
    bool remove_ReSendProto(const nlohmann::json& entry);

    // Has the server look at every waiting receipt of this player again, or says that nothing can
    // be bought yet.
    void re_send_proto();
    using Validate = std::function<void(const Purchase& order, const std::string& receipt)>;
    void setValidation(Validate validate) { validate_ = std::move(validate); }

private:
    void load();
    bool save() const;
    nlohmann::json& queue();

    nlohmann::json values_ = nlohmann::json::object();
    Validate validate_;
};
