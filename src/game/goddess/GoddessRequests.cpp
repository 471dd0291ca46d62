// What the client asks the server about goddesses and the runes they wear.

#include "game/goddess/GoddessRequests.hpp"

#include "game/account/Rewards.hpp"
#include "game/net/Ask.hpp"
#include "game/player/Belongings.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"

#include <array>

// --- Goddesses

void PublicApi::getGoddessList(Then<bool> then)
{
    // One reply refreshes goddesses, materials, runes and pieces together. Energy is optional in
    // it, and the player's value is left alone when it is absent.
    const auto change = [](const pb::GoddessListResponse& reply) {
        app.player().setGoddessList(reply.goddessinfo());
        app.player().setMaterialList(reply.materialinfo());
        app.player().setRuneList(reply.runeinfo());
        app.player().setRunePieceList(reply.pieceinfo());
        if (reply.has_energy()) app.player().setRuneEnergy(reply.energy());
    };
    ask(api::GoddessList, nothing, change, then);
}

// All that is done for a goddess costs materials.
static void askFor(const api::Entry<pb::GoddessInfoRequest, pb::GoddessInfoResponse>& entry, int id,
                   std::optional<int> type, const engine::Then<bool>& then,
                   const std::function<void(GoddessInfo&)>& change = {})
{
    // Both callbacks copy what they need, since the reply arrives after this function has
    // returned.
    const auto fill = [=](pb::GoddessInfoRequest& request) {
        request.set_id(id);
        // Left unset when there is no type, so the server can tell that from a type of 0.
        if (type) request.set_type(*type);
    };
    const auto take = [=](const pb::GoddessInfoResponse& reply) {
        app.player().setMaterialList(reply.materialinfo());
        // The last digit of an id is the goddess's type and the digits before it are the level: 32
        // means type 2 at level 3.
        GoddessInfo* const goddess = app.player().getGoddess(id % 10);
        // The materials are taken even if the player has no such goddess or no change was given.
        if (change && goddess) change(*goddess);
    };
    ask(entry, fill, take, then);
}

void PublicApi::getGoddessInfo(int id, int type, Then<bool> then)
{
    // No change is passed, so only the materials are updated from this reply.
    askFor(api::GoddessInfo, id, type, then);
}

void PublicApi::summonGoddess(int id, Then<bool> then)
{
    // Serves the first call and later level rises alike. Id 32 sets level 3 in both cases, but
    // state and form are set only if she was not yet unlocked; otherwise a rise would throw her
    // form back to 1.
    const auto rise = [id](GoddessInfo& goddess) {
        goddess.level = id / 10;
        if (goddess.states == pb::GoddessInfo::Unlock) return;
        goddess.states = pb::GoddessInfo::Unlock;
        goddess.form = 1;
    };
    // A goddess may bring a rune.
    const auto lookForRunes = [then](bool risen) {
        // A failed summons is reported at once, without asking for runes.
        if (!risen) return then(false);
        // The runes' own outcome is ignored: the summons has succeeded, so the caller hears true
        // either way, but only after the rune list has been answered.
        PublicApi::getRuneList({engine::forever, [then](bool) { then(true); }});
    };
    // The step in between is bound to engine::forever and not to a screen; the caller's receiver
    // travels inside it.
    askFor(api::GoddessSummon, id, {}, {engine::forever, lookForRunes}, rise);
}

void PublicApi::formGoddess(int id, int type, Then<bool> then)
{
    // The form is counted up here, not read from the reply, so the change must run once per
    // success.
    askFor(api::GoddessForm, id, type, then, [](GoddessInfo& goddess) { ++goddess.form; });
}

void PublicApi::autoGoddess(int id, int cost_cash, Then<bool> then)
{
    const auto fill = [=](pb::GoddessAutoRequest& request) {
        request.set_id(id);
        request.set_cost_cash(cost_cash);
    };
    const auto change = [id](const pb::GoddessAutoResponse& reply) {
        // The amount taken off is the one the server reports, not the cost_cash that was sent.
        app.player().delPlayerCash(reply.cost_cash());
        app.player().setMaterialList(reply.materialinfo());
        GoddessInfo* const goddess = app.player().getGoddess(id % 10);
        // Only Lack moves on to Lock. A goddess already waiting or unlocked keeps her state when
        // materials are bought for her next step.
        if (goddess && goddess->states == pb::GoddessInfo::Lack)
            goddess->states = pb::GoddessInfo::Lock; // nothing is missing any more
    };
    ask(api::GoddessAuto, fill, change, then);
}

void PublicApi::goddessLoveList(Then<const pb::GoddessLoveListResponse&> then)
{
    // Nothing is stored with the player; the caller gets the reply itself and reads it there.
    ask(api::GoddessLoveList, nothing, nothing, then);
}

void PublicApi::addGoddessLove(int type, int item_id, Then<bool> then)
{
    const auto fill = [=](pb::GoddessLoveRequest& request) {
        request.set_type(type);
        request.set_item_id(item_id);
    };
    const auto change = [item_id](const pb::GoddessLoveResponse& reply) {
        // The gift is taken from the belongings here, one per request, while her new love comes
        // with the goddess list in the reply.
        spendItem(item_id, 1);
        app.player().setGoddessList(reply.goddessinfo());
    };
    ask(api::GoddessLove, fill, change, then);
}

// --- Runes

void PublicApi::getRuneList(Then<bool> then)
{
    // Unlike the goddess list, this reply's energy is taken without asking whether it is there.
    const auto change = [](const pb::RuneListResponse& reply) {
        app.player().setRuneList(reply.runeinfo());
        app.player().setRunePieceList(reply.pieceinfo());
        app.player().setRuneEnergy(reply.energy());
    };
    ask(api::RuneList, nothing, change, then);
}

// The rune counterpart of the askFor above, chosen by the type of the entry. Pieces and energy are
// stored before the caller's change runs, and that change is called unchecked, so it must not be
// empty.
static void askFor(const api::Entry<pb::RuneRequest, pb::RuneResponse>& entry,
                   const std::string& sid, std::optional<int> type, const engine::Then<bool>& then,
                   const std::function<void(const pb::RuneResponse&)>& change)
{
    // Borrows its arguments, which holds only as long as ask fills the request before returning;
    // take, needed for the later reply, copies.
    const auto fill = [&](pb::RuneRequest& request) {
        request.set_sid(sid);
        if (type) request.set_type(*type);
    };
    const auto take = [change](const pb::RuneResponse& reply) {
        app.player().setRunePieceList(reply.pieceinfo());
        app.player().setRuneEnergy(reply.energy());
        change(reply);
    };
    ask(entry, fill, take, then);
}

static int upgradePrice(int star, int level)
{
    const auto* const levels = app.GameData->runeUpgrades.find(star);
    const define::RuneUpgrade* const step = levels ? levels->find(level) : nullptr;
    // A star or level without a row costs 0 instead of failing.
    return step ? step->upgrade_coin : 0;
}

void PublicApi::upgradeRune(const std::string& sid, std::optional<int> type, Then<bool> then)
{
    const auto change = [type](const pb::RuneResponse& reply) {
        const pb::RuneInfo& rune = reply.runeinfo();
        // The reply carries the rune after its rise, but the price belongs to the level it left: a
        // rune that comes back at 5 is charged by the row of 4.
        app.player().delPlayerCoin(upgradePrice(rune.star(), rune.level() - 1));
        // A worn rune is updated on its goddess. Without a type, or when she is not found, it goes
        // to the bag's list as a list of one.
        GoddessInfo* const goddess = type ? app.player().getGoddess(*type) : nullptr;
        if (goddess)
            goddess->updateRune(rune);
        else
            app.player().setRuneList(std::array{rune});
    };
    askFor(api::RuneUpgrade, sid, type, then, change);
}

void PublicApi::resolveRune(const std::string& sid, Then<bool> then)
{
    // The sid is copied for the reply. The pieces and energy gained are already stored by askFor
    // when the rune is removed.
    askFor(api::RuneResolve, sid, {}, then,
           [sid](const pb::RuneResponse&) { app.player().removeRune(sid); });
}

void PublicApi::autoPiece(const std::string& sid, std::optional<int> type, int cost_cash,
                          Then<bool> then)
{
    const auto fill = [&](pb::PieceAutoRequest& request) {
        request.set_sid(sid);
        request.set_cost_cash(cost_cash);
        if (type) request.set_type(*type);
    };
    const auto change = [cost_cash](const pb::PieceAutoResponse& reply) {
        app.player().setRunePieceList(reply.pieceinfo());
        // Here the amount taken off is the one that was sent, so the caller must pass the price it
        // showed.
        app.player().delPlayerCash(cost_cash);
    };
    ask(api::PieceAuto, fill, change, then);
}

// Runes move between the bag and a goddess. One that is not where it should be stays where it is.
static void putOn(GoddessInfo& goddess, const std::string& sid)
{
    // Added only if the removal yielded a rune, so an unknown sid neither fails nor creates a
    // second copy.
    if (const auto rune = app.player().removeRune(sid)) goddess.addRune(*rune);
}
static void takeOff(GoddessInfo& goddess, const std::string& sid)
{
    if (const auto rune = goddess.removeRune(sid)) app.player().addRune(*rune);
}

void PublicApi::wearRune(int type, const std::vector<std::string>& on,
                         const std::vector<std::string>& off, Then<bool> then)
{
    const auto fill = [&](pb::RuneWearRequest& request) {
        request.set_type(type);
        for (const std::string& sid : on) request.add_rune_sid_on(sid);
        for (const std::string& sid : off) request.add_rune_sid_off(sid);
    };
    // The lists are copied for the reply. Moves happen only on the player's data after the
    // server's answer, and not at all if the goddess is missing.
    const auto change = [=](const pb::CommonResponse&) {
        GoddessInfo* const goddess = app.player().getGoddess(type);
        if (!goddess) return;
        for (const std::string& sid : on) putOn(*goddess, sid);
        for (const std::string& sid : off) takeOff(*goddess, sid);
    };
    ask(api::RuneWear, fill, change, then);
}

void PublicApi::autoWearRune(int type, Then<bool> then)
{
    const auto fill = [type](pb::RuneAutoWearRequest& request) { request.set_type(type); };
    const auto change = [type](const pb::RuneAutoWearResponse& reply) {
        GoddessInfo* const goddess = app.player().getGoddess(type);
        if (!goddess) return;
        // All her runes go back to the bag first, because putOn takes only from there: one she
        // wore before and is to keep would otherwise not be found.
        for (const auto& [sid, rune] : goddess->removeAllRune()) app.player().addRune(rune);
        for (const std::string& sid : reply.rune_sid_on()) putOn(*goddess, sid);
    };
    ask(api::RuneAutoWear, fill, change, then);
}
