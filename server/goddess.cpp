/*
 * Answers requests about a player's goddesses and the runes they wear. Calling a goddess, or
 * raising her level, costs toys and brings a rune; runes move between the player's loose ones and
 * a goddess, grow with pieces and coins, or are broken up into pieces and energy. Her state gates
 * the rest: forms, love and wearing runes go through summonedGoddess, which refuses until summon
 * has set Unlock. Handlers change the Player in place and fill the reply from it afterwards, with
 * costs read from the server's definitions.
 */
#include "server/goddess.hpp"

#include "rules/Api.hpp"
#include "rules/Goddess.hpp"
#include "rules/Tasks.hpp"
#include "server/Belongings.hpp"
#include "server/Features.hpp"
#include "server/Server.hpp"
#include "server/quest.hpp"

#include <algorithm>
#include <array>
#include <cmath>
#include <set>

namespace server {

namespace {

constexpr int goddesses = 9;

} // namespace

// Fills the list up to nine entries in order of type, so the goddess of type t sits at index t - 1
// and no search is needed. An empty list gets types 1 to 9 at level 1; a full one is left alone.
// Removing or reordering entries would break that index. A type outside 1 to 9 is refused with
// 9403.
pb::GoddessInfo& goddessOf(Player& player, int type)
{
    require(type >= 1 && type <= goddesses, 9403);
    auto& all = *player.mutable_goddesses();
    for (int next = all.size() + 1; next <= goddesses; ++next) {
        auto& goddess = *all.Add();
        goddess.set_type(next);
        goddess.set_level(1);
    }
    return *player.mutable_goddesses(type - 1);
}

namespace {

// The key takes the level first and then the type. Both are plain numbers, so a swap would compile
// and look up a different row.
const define::Goddess& rowOf(const Definitions& rules, int level, int type)
{
    return rules.goddesses.get(define::Goddess::key(level, type));
}

// True for an empty list as well: a row without toys costs nothing.
bool holds(const Belongings& belongings, const define::Amounts& toys)
{
    return std::ranges::all_of(
        toys, [&](const auto& toy) { return belongings.count(toy.id) >= toy.num; });
}

void takeToys(Belongings belongings, const define::Amounts& toys)
{
    // The whole list is checked before the first toy is taken, so a shortage of the last one does
    // not cost the others.
    require(holds(belongings, toys), 9401);
    for (const auto& toy : toys) belongings.take(toy.id, toy.num);
}

// The gate for whatever needs a goddess who is already there. A bad type and one not yet called
// give the same refusal, 9403.
pb::GoddessInfo& summonedGoddess(Player& player, int type)
{
    auto& goddess = goddessOf(player, type);
    require(goddess.states() == pb::GoddessInfo::Unlock, 9403);
    return goddess;
}

// The requests name a goddess and a level in one number: 42 is the second at level 4.
struct Name
{
    // The last digit is the type, so this form has room for nine goddesses and no more. An id such
    // as 40 gives type 0, which goddessOf refuses.
    explicit Name(int id) : type(id % 10), level(id / 10) {}
    int type;
    int level;
};

// Walks the definitions and not the player's items, so toys that the player lacks are listed too,
// with a count of 0.
void listToys(const Definitions& rules, const Player& player, auto* list)
{
    for (const auto& [id, item] : rules.items) {
        if (item.type != pb::DefineItemPB::TYPE_TOY) continue;
        auto& toy = *list->Add();
        toy.set_id(item.item_id);
        const auto held = player.items().find(item.item_id);
        toy.set_num(held == player.items().end() ? 0 : held->second);
    }
}

void listPieces(const Player& player, auto* list)
{
    // Pieces are stored by star alone. A star without an entry is reported as 0, so the client
    // gets a full row of stars.
    for (int star = 1; star <= goddess::highestRune; ++star) {
        auto& piece = *list->Add();
        piece.set_star(star);
        const auto held = player.rune_pieces().find(star);
        piece.set_num(held == player.rune_pieces().end() ? 0 : held->second);
    }
}

void listGoddesses(const Definitions& rules, Player& player, auto* list)
{
    const Belongings belongings(rules, player);
    for (int type = 1; type <= goddesses; ++type) {
        auto& goddess = *list->Add();
        // This copies the stored goddess into the reply. The states set below belong to that copy;
        // the player's record keeps its own, which summon changes.
        goddess = goddessOf(player, type);
        // One who has not come is shown as Lock if the toys for level 1 are all held, and as Lack
        // if some are missing.
        if (goddess.states() != pb::GoddessInfo::Unlock)
            goddess.set_states(holds(belongings, rowOf(rules, 1, type).material)
                                   ? pb::GoddessInfo::Lock
                                   : pb::GoddessInfo::Lack);
    }
}

// Counts the opening levels that have been reached. If slots opened at levels 1, 10 and 20, level
// 12 would give 2.
int runeSlots(int level)
{
    return static_cast<int>(
        std::ranges::count_if(goddess::slotOpens, [&](int at) { return at <= level; }));
}

// A goddess brings another rune with every level. The more slots she has, the finer it is.
void bringRune(const Definitions& rules, Player& player, Name name)
{
    // The remainder keeps the number between 1 and the count of runes, so the choice wraps round
    // and is the same for every player. With 10 runes, goddess 2 at level 4 gives 14 % 10 + 1 = 5.
    const int rune = (5 * name.type + name.level) % static_cast<int>(rules.runes.size()) + 1;
    // The star follows the slots open at the new level, capped at the highest star there is.
    Belongings(rules, player).addRune(rune, std::min(runeSlots(name.level), goddess::highestRune));
}

// The same request calls a goddess and, once she is there, raises her level.
void summon(const Definitions& rules, Player& player, Name name)
{
    auto& goddess = goddessOf(player, name.type);
    const bool isThere = goddess.states() == pb::GoddessInfo::Unlock;
    // A stored goddess starts at level 1 before she has come, so the first call must name level 1
    // and the next one level 2. Naming the current level again, or skipping one, is refused with
    // 9401.
    require(name.level == goddess.level() + isThere, 9401);
    takeToys({rules, player}, rowOf(rules, name.level, name.type).material);
    goddess.set_level(name.level);
    bringRune(rules, player, name);
    // What follows belongs to the first call: her state, her first form and the task. A later call
    // ends here with the new level and rune.
    if (isThere) return;
    goddess.set_states(pb::GoddessInfo::Unlock);
    goddess.set_form(1);
    countTask(rules, player, task::callGoddess, name.type, 1);
}

// Buys the toys that are missing for a level.
int buyToys(const Definitions& rules, Player& player, Name name)
{
    Belongings belongings(rules, player);
    int price = 0;
    for (const auto& toy : rowOf(rules, name.level, name.type).material) {
        // Toys already held lower the price. With 5 needed and 3 held, 2 are bought; with 7 held,
        // the result is 0 and nothing is given.
        const int missing = std::max(0, toy.num - belongings.count(toy.id));
        price += missing * rules.items.get(toy.id).buy_cash;
        if (missing) belongings.give(pb::DefineRewardItem::PROP, toy.id, missing);
    }
    // One payment covers the whole list. The toys stay with the player: raising the level is still
    // up to summon.
    belongings.payCash(price);
    return price;
}

// Gives an iterator into the list that was passed, so it must be used before that list changes. An
// unknown sid is refused with 9434.
auto findRune(auto& runes, const std::string& sid)
{
    const auto rune = std::ranges::find(runes, sid, &pb::RuneInfo::sid);
    require(rune != runes.end(), 9434);
    return rune;
}

// Moves a rune by copying it to the end of the other list and then erasing it. The copy has to
// come first, as the iterator is no good after the erase.
void handOver(auto& from, auto& to, const std::string& sid)
{
    const auto rune = findRune(from, sid);
    *to.Add() = *rune;
    from.erase(rune);
}

void wear(Player& player, const pb::RuneWearRequest& request)
{
    auto& goddess = summonedGoddess(player, request.type());
    auto& worn = *goddess.mutable_rune_info();
    auto& free = *player.mutable_runes();
    // Runes come off before others go on, and the slots are counted at the end. So a goddess with
    // 3 of 3 slots filled can swap one rune in a single request.
    for (const auto& sid : request.rune_sid_off()) handOver(worn, free, sid);
    for (const auto& sid : request.rune_sid_on()) handOver(free, worn, sid);
    require(worn.size() <= runeSlots(goddess.level()), 9434);
}

// Puts on the best runes that the player has.
void wearBest(Player& player, int type, pb::RuneAutoWearResponse& reply)
{
    // Everything she wears goes back among the loose runes first, so that old and new ones compete
    // on equal terms.
    auto& goddess = summonedGoddess(player, type);
    auto& worn = *goddess.mutable_rune_info();
    auto& free = *player.mutable_runes();
    while (!worn.empty()) handOver(worn, free, std::string(worn[0].sid()));
    require(!free.empty(), 9434);
    // The ranking works on copies, because handOver takes runes out of the free list while the
    // loop below runs.
    std::vector<pb::RuneInfo> best(free.begin(), free.end());
    // Star counts before level: star 4 at level 1 beats star 3 at level 5. Equal runes keep their
    // order in the list, where those just taken off stand at the end.
    std::ranges::stable_sort(best, std::ranges::greater(),
                             [](const auto& rune) { return std::pair(rune.star(), rune.level()); });
    // With fewer runes than slots, all of them are worn; otherwise the tail of the ranking stays
    // behind.
    best.resize(std::min<std::size_t>(best.size(), runeSlots(goddess.level())));
    for (const auto& rune : best) {
        handOver(free, worn, rune.sid());
        reply.add_rune_sid_on(rune.sid());
    }
}

// A rune that the player has, on a goddess or not.
pb::RuneInfo& runeOf(Player& player, const std::string& sid, int type)
{
    // Type 0 means the loose runes. Any other type means those worn by that goddess, who must have
    // been called.
    auto& runes =
        type ? *summonedGoddess(player, type).mutable_rune_info() : *player.mutable_runes();
    return *findRune(runes, sid);
}

void upgrade(const Definitions& rules, Player& player, pb::RuneInfo& rune)
{
    require(rune.level() < goddess::highestRune, 7105);
    // The row is found by star and then by the present level, so it holds the cost of leaving that
    // level.
    const auto& step = rules.runeUpgrades.get(rune.star()).get(rune.level());
    auto& pieces = *player.mutable_rune_pieces();
    for (const auto& piece : step.upgrade_piece) {
        require(pieces[piece.id] >= piece.num, 7002);
        pieces[piece.id] -= piece.num;
    }
    Belongings(rules, player).payCoin(step.upgrade_coin);
    rune.set_level(rune.level() + 1);
}

void buyPieces(const Definitions& rules, Player& player, const pb::PieceAutoRequest& request)
{
    const auto& rune = runeOf(player, request.sid(), request.type());
    auto& pieces = *player.mutable_rune_pieces();
    double price = 0;
    // The same row that upgrade charges, so what is bought here is just what that step still
    // lacks.
    for (const auto& piece : rules.runeUpgrades.get(rune.star()).get(rune.level()).upgrade_piece) {
        const int missing = std::max(0, piece.num - pieces[piece.id]);
        // A piece's id is its star, and its price stands in the level 0 row of that star.
        price += missing * rules.runeUpgrades.get(piece.id).get(0).piece_cash;
        pieces[piece.id] += missing;
    }
    // Piece prices can have fractions while the request carries a whole number, so a gap below 1
    // is accepted. For 3 pieces at 1.5 the sum is 4.5, and both 4 and 5 pass. The requested amount
    // is then charged.
    require(std::abs(price - request.cost_cash()) < 1, 1001);
    Belongings(rules, player).payCash(request.cost_cash());
}

// Looks among the loose runes alone, so a worn one is refused with 9434 until it is taken off.
void resolve(const Definitions& rules, Player& player, const std::string& sid)
{
    const auto rune = findRune(*player.mutable_runes(), sid);
    const auto& row = rules.runeUpgrades.get(rune->star()).get(rune->level());
    for (const auto& piece : row.decompose_piece)
        (*player.mutable_rune_pieces())[piece.id] += piece.num;
    player.set_rune_energy(player.rune_energy() + row.decompose_energy);
    // Erased last: the pieces and energy above do not touch the list of runes, so the iterator
    // still holds here.
    player.mutable_runes()->erase(rune);
}

void love(const Definitions& rules, Player& player, const pb::GoddessLoveRequest& request,
          pb::GoddessLoveResponse& reply)
{
    auto& goddess = summonedGoddess(player, request.type());
    const auto& gift = rules.items.get(request.item_id());
    require(gift.type == pb::DefineItemPB::TYPE_LOVE, 9406);
    // Checked before the gift is taken, so none is spent on a goddess whose love is full.
    require(goddess.love() < goddess::mostLove, 9407);
    Belongings(rules, player).take(gift.item_id, 1);
    // Love stops at the cap and the rest of the gift is lost: with a cap of 100, a gift of 20 at
    // 95 adds 5.
    goddess.set_love(
        std::min(goddess::mostLove, goddess.love() + gift.use_setting.at(0).effect_value));
    *reply.add_goddessinfo() = goddess;
}

void answerRunes(Server& server)
{
    // A reference to the server's own definitions. The handlers capture it and run long after this
    // function has returned, so a local copy here would not do.
    const auto& rules = server.rules;

    server.on(api::RuneList,
              [](Player& player, const pb::CommonRequest&, pb::RuneListResponse& reply) {
                  *reply.mutable_runeinfo() = player.runes();
                  listPieces(player, reply.mutable_pieceinfo());
                  reply.set_energy(player.rune_energy());
              });
    server.on(api::RuneWear, [](Player& player, const pb::RuneWearRequest& request,
                                pb::CommonResponse&) { wear(player, request); });
    server.on(api::RuneAutoWear,
              [](Player& player, const pb::RuneAutoWearRequest& request,
                 pb::RuneAutoWearResponse& reply) { wearBest(player, request.type(), reply); });
    server.on(api::RuneUpgrade,
              [&](Player& player, const pb::RuneRequest& request, pb::RuneResponse& reply) {
                  // The reference stays good through upgrade, which changes the rune but not the
                  // list it is in. So the reply below shows the new level.
                  auto& rune = runeOf(player, request.sid(), request.type());
                  upgrade(rules, player, rune);
                  *reply.mutable_runeinfo() = rune;
                  listPieces(player, reply.mutable_pieceinfo());
                  reply.set_energy(player.rune_energy());
              });
    server.on(api::RuneResolve,
              [&](Player& player, const pb::RuneRequest& request, pb::RuneResponse& reply) {
                  resolve(rules, player, request.sid());
                  listPieces(player, reply.mutable_pieceinfo());
                  reply.set_energy(player.rune_energy());
              });
    server.on(api::PieceAuto, [&](Player& player, const pb::PieceAutoRequest& request,
                                  pb::PieceAutoResponse& reply) {
        buyPieces(rules, player, request);
        listPieces(player, reply.mutable_pieceinfo());
        reply.set_cost_cash(request.cost_cash());
    });
}

} // namespace

void answerGoddesses(Server& server)
{
    const auto& rules = server.rules;
    answerRunes(server);

    server.on(api::GoddessList,
              [&](Player& player, const pb::CommonRequest&, pb::GoddessListResponse& reply) {
                  listGoddesses(rules, player, reply.mutable_goddessinfo());
                  listToys(rules, player, reply.mutable_materialinfo());
                  *reply.mutable_runeinfo() = player.runes();
                  listPieces(player, reply.mutable_pieceinfo());
                  reply.set_energy(player.rune_energy());
              });
    server.on(api::GoddessInfo,
              [&](Player& player, const pb::GoddessInfoRequest&, pb::GoddessInfoResponse& reply) {
                  listToys(rules, player, reply.mutable_materialinfo());
              });
    server.on(api::GoddessSummon, [&](Player& player, const pb::GoddessInfoRequest& request,
                                      pb::GoddessInfoResponse& reply) {
        summon(rules, player, Name(request.id()));
        listToys(rules, player, reply.mutable_materialinfo());
    });
    server.on(api::GoddessForm, [&](Player& player, const pb::GoddessInfoRequest& request,
                                    pb::GoddessInfoResponse& reply) {
        const Name name(request.id());
        // Just the type in the id matters here; the cost row comes from the level she has now.
        auto& goddess = summonedGoddess(player, name.type);
        const auto& forms = rowOf(rules, goddess.level(), name.type).form_material;
        // The request names the form it starts from, so a repeated one no longer matches and is
        // refused. With three costs listed, forms 1 to 3 can be left and form 4 is the last.
        require(request.type() == goddess.form() &&
                    goddess.form() <= static_cast<int>(forms.size()),
                9401);
        // Forms count from 1 and the list from 0: form 1 pays with entry 0.
        takeToys({rules, player}, forms[goddess.form() - 1]);
        goddess.set_form(goddess.form() + 1);
        listToys(rules, player, reply.mutable_materialinfo());
    });
    server.on(api::GoddessAuto, [&](Player& player, const pb::GoddessAutoRequest& request,
                                    pb::GoddessAutoResponse& reply) {
        const int price = buyToys(rules, player, Name(request.id()));
        // Toy prices are whole numbers, so the sum has to match exactly, unlike the one for rune
        // pieces.
        require(price == request.cost_cash(), 1001);
        reply.set_cost_cash(price);
        listToys(rules, player, reply.mutable_materialinfo());
    });

    server.on(api::GoddessLoveList,
              [&](Player& player, const pb::CommonRequest&, pb::GoddessLoveListResponse& reply) {
                  // Held by value, so the loop does not lean on the temporary Belongings.
                  const auto bag = Belongings(rules, player).bag();
                  for (const auto& stack : bag.item().lists())
                      if (stack.bag_item_type() == pb::DefineItemPB::TYPE_LOVE)
                          *reply.add_itemlist() = stack;
              });
    server.on(api::GoddessLove,
              [&](Player& player, const pb::GoddessLoveRequest& request,
                  pb::GoddessLoveResponse& reply) { love(rules, player, request, reply); });
}

} // namespace server
