// What the client asks the server about goddesses and the runes they wear.

#include "game/net/Ask.hpp"
#include "game/player/PlayerInfo.hpp"

static PlayerInfo& player()
{
    return app.GameSession->getPlayerInfo();
}

// --- Goddesses

void PublicApi::getGoddessList(Then<const pb::GoddessListResponse&> then)
{
    ask(api::GoddessList, [then](const pb::GoddessListResponse& reply) {
        if (agreed(reply)) {
            player().setGoddessList(reply.goddessinfo());
            player().setMaterialList(reply.materialinfo());
            player().setRuneList(reply.runeinfo());
            player().setRunePieceList(reply.pieceinfo());
        }
        then(reply);
    });
}

// All that is done for a goddess costs materials.
static void askFor(const api::Entry<pb::GoddessInfoRequest, pb::GoddessInfoResponse>& entry, int id,
                   std::optional<int> type,
                   const engine::Then<const pb::GoddessInfoResponse&>& then)
{
    const auto fill = [=](pb::GoddessInfoRequest& request) {
        request.set_id(id);
        if (type) request.set_type(*type);
    };
    ask(entry, fill, [then](const pb::GoddessInfoResponse& reply) {
        if (agreed(reply)) player().setMaterialList(reply.materialinfo());
        then(reply);
    });
}

void PublicApi::getGoddessInfo(int id, int type, Then<const pb::GoddessInfoResponse&> then)
{
    askFor(api::GoddessInfo, id, type, then);
}
void PublicApi::summonGoddess(int id, Then<const pb::GoddessInfoResponse&> then)
{
    askFor(api::GoddessSummon, id, {}, then);
}
void PublicApi::formGoddess(int id, int type, Then<const pb::GoddessInfoResponse&> then)
{
    askFor(api::GoddessForm, id, type, then);
}

void PublicApi::autoGoddess(int id, int cost_cash, Then<const pb::GoddessAutoResponse&> then)
{
    const auto fill = [=](pb::GoddessAutoRequest& request) {
        request.set_id(id);
        request.set_cost_cash(cost_cash);
    };
    ask(api::GoddessAuto, fill, [then](const pb::GoddessAutoResponse& reply) {
        if (agreed(reply)) {
            player().delPlayerCash(reply.cost_cash());
            player().setMaterialList(reply.materialinfo());
        }
        then(reply);
    });
}

void PublicApi::goddessLoveList(Then<const pb::GoddessLoveListResponse&> then)
{
    ask(api::GoddessLoveList, then);
}

void PublicApi::addGoddessLove(int type, int item_id, Then<const pb::GoddessLoveResponse&> then)
{
    const auto fill = [=](pb::GoddessLoveRequest& request) {
        request.set_type(type);
        request.set_item_id(item_id);
    };
    ask(api::GoddessLove, fill, [then](const pb::GoddessLoveResponse& reply) {
        if (agreed(reply)) player().setGoddessList(reply.goddessinfo());
        then(reply);
    });
}

// --- Runes

void PublicApi::getRuneList(Then<const pb::RuneListResponse&> then)
{
    ask(api::RuneList, [then](const pb::RuneListResponse& reply) {
        if (agreed(reply)) {
            player().setRuneList(reply.runeinfo());
            player().setRunePieceList(reply.pieceinfo());
            player().setRuneEnergy(reply.energy());
        }
        then(reply);
    });
}

static void askFor(const api::Entry<pb::RuneRequest, pb::RuneResponse>& entry,
                   const std::string& sid, std::optional<int> type,
                   const engine::Then<const pb::RuneResponse&>& then)
{
    const auto fill = [&](pb::RuneRequest& request) {
        request.set_sid(sid);
        if (type) request.set_type(*type);
    };
    ask(entry, fill, [then](const pb::RuneResponse& reply) {
        if (agreed(reply)) {
            player().setRunePieceList(reply.pieceinfo());
            player().setRuneEnergy(reply.energy());
        }
        then(reply);
    });
}

void PublicApi::upgradeRune(const std::string& sid, std::optional<int> type,
                            Then<const pb::RuneResponse&> then)
{
    askFor(api::RuneUpgrade, sid, type, then);
}
void PublicApi::resolveRune(const std::string& sid, Then<const pb::RuneResponse&> then)
{
    askFor(api::RuneResolve, sid, {}, then);
}

void PublicApi::autoPiece(const std::string& sid, std::optional<int> type, int cost_cash,
                          Then<const pb::PieceAutoResponse&> then)
{
    const auto fill = [&](pb::PieceAutoRequest& request) {
        request.set_sid(sid);
        request.set_cost_cash(cost_cash);
        if (type) request.set_type(*type);
    };
    ask(api::PieceAuto, fill, [then, cost_cash](const pb::PieceAutoResponse& reply) {
        if (agreed(reply)) {
            player().setRunePieceList(reply.pieceinfo());
            player().delPlayerCash(cost_cash);
        }
        then(reply);
    });
}

// Runes move between the bag and a goddess. One that is not where it should be stays where it is.
static void putOn(GoddessInfo& goddess, const std::string& sid)
{
    if (const auto rune = player().removeRune(sid)) goddess.addRune(*rune);
}
static void takeOff(GoddessInfo& goddess, const std::string& sid)
{
    if (const auto rune = goddess.removeRune(sid)) player().addRune(*rune);
}

void PublicApi::wearRune(int type, const std::vector<std::string>& on,
                         const std::vector<std::string>& off, Then<const pb::CommonResponse&> then)
{
    const auto fill = [&](pb::RuneWearRequest& request) {
        request.set_type(type);
        for (const std::string& sid : on) request.add_rune_sid_on(sid);
        for (const std::string& sid : off) request.add_rune_sid_off(sid);
    };
    ask(api::RuneWear, fill, [=](const pb::CommonResponse& reply) {
        GoddessInfo* const goddess = player().getGoddess(type);
        if (agreed(reply) && goddess) {
            for (const std::string& sid : on) putOn(*goddess, sid);
            for (const std::string& sid : off) takeOff(*goddess, sid);
        }
        then(reply);
    });
}

void PublicApi::autoWearRune(int type, Then<const pb::RuneAutoWearResponse&> then)
{
    const auto fill = [type](pb::RuneAutoWearRequest& request) { request.set_type(type); };
    ask(api::RuneAutoWear, fill, [then, type](const pb::RuneAutoWearResponse& reply) {
        GoddessInfo* const goddess = player().getGoddess(type);
        if (agreed(reply) && goddess) {
            for (const auto& [sid, rune] : goddess->removeAllRune()) player().addRune(rune);
            for (const std::string& sid : reply.rune_sid_on()) putOn(*goddess, sid);
        }
        then(reply);
    });
}
