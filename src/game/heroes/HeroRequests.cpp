// What the client asks the server about heroes: who fights, their skills and their stars.

#include "game/heroes/HeroRequests.hpp"

#include "game/account/Rewards.hpp"
#include "game/bulletin/BulletinManager.hpp"
#include "game/common/PublicApi.hpp"
#include "game/net/Ask.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/SkillManager.hpp"
#include "game/player/StarManager.hpp"
#include "rules/Bulletins.hpp"

using engine::Then;

// --- Line-ups

static void keep(int type, const LineUp& lineUp)
{
    // Heroes' line-ups are stored apart for hell and for the arena, and every other type shares
    // the normal one. sendTroupList comes here only after the server has agreed to a save.
    FormationData& lineUps = app.GameSession->getFormationData();
    switch (type) {
    case Consts::TROPTYPE::HELL: return lineUps.saveHellFormation(lineUp);
    case Consts::TROPTYPE::PVP: return lineUps.saveArenaFormation(lineUp);
    default: return lineUps.saveNormalFormation(lineUp);
    }
}

// Serves both for reading a line-up and for saving one, as status says. The answer is handled
// alike but for the last step, which only a save takes.
void PublicApi::sendTroupList(int status, int type, const LineUp& lineUp, Then<bool> then)
{
    // Borrows the arguments by reference, so it may run only while this call lasts. The handler of
    // the reply runs later and therefore has copies.
    const auto fill = [&](pb::SlaveFormationRequest& request) {
        request.set_status(status);
        request.set_type(type);
        if (lineUp.pet_id) request.set_pet_id(*lineUp.pet_id);
        // inOrder gives card types, and slave_type maps each to its position. The server takes the
        // card type as text, so 1204 goes out as "1204".
        for (const int card_type : lineUp.inOrder()) {
            pb::SlaveFormationPB& entry = *request.add_slaveformationlist();
            entry.set_position(lineUp.slave_type.at(card_type));
            entry.set_id(std::to_string(card_type));
        }
    };
    ask(api::TroupList, fill, [=](const pb::SlaveFormationResponse& reply) {
        // A refused save changes nothing here, and the line-up kept before stays in force.
        if (agreed(reply)) {
            app.GameSession->getFormationData().setDefensePower(reply.defense_power());
            if (type == Consts::TROPTYPE::PVP)
                app.GameSession->setArenaDefensePower(reply.defense_power());
            if (status == Consts::GETORSAVETRP::SAVE) keep(type, lineUp);
        }
        tell(then, reply);
        // A copy: the listener may replace itself while it runs.
        const engine::Then<> listener = app.GameSession->troupListener;
        // Runs after the caller was told, and also when the server refused, so the listener can't
        // take its call as a sign of success.
        listener();
    });
}

void PublicApi::setCallBack(Then<> then)
{
    // There is room for one listener, so a new one takes the place of the last.
    app.GameSession->troupListener = std::move(then);
}

void PublicApi::sendSlaveList(Then<const pb::SlaveListResponse&> then)
{
    // Nothing is stored here: the caller gets the whole reply and must take from it what it needs.
    ask(api::SlaveList, nothing, nothing, then);
}

// --- Skills

void PublicApi::Send_Skill_List(Then<bool> then)
{
    const auto change = [](const pb::CardSkillListResponse& reply) {
        app.GameSession->getSkillManager().setSkillList(reply);
    };
    ask(api::CardSkillList, nothing, change, then);
}

void PublicApi::Send_Skill_Detail(const std::string& card, int card_type, Then<bool> then)
{
    const auto fill = [&](pb::CardSkillDetailRequest& request) {
        request.set_card_id(card);
        request.set_card_type(card_type);
    };
    ask(api::CardSkillDetail, fill, [then](const pb::CardSkillDetailResponse& reply) {
        // Stored without asking whether the server agreed, so setSkillDetail has to deal with
        // refusals as well.
        app.GameSession->getSkillManager().setSkillDetail(reply);
        // The flag is set here only if nobody waits for the answer. A waiting caller has to set it
        // itself when it is done.
        if (!then.awaited()) app.GameSession->getSkillManager().setCanSkillUnlock(true);
        tell(then, reply);
    });
}

// A template, because unlocking and upgrading have request types of their own with the same
// setters. A payType other than coin or cash sends no price at all.
template <class Request>
static void fillSkill(Request& request, const PublicApi::SkillStep& step)
{
    request.set_card_id(step.card_id);
    request.set_card_type(step.card_type);
    request.set_skill_id(step.skill_id);
    request.set_index(step.index);
    if (step.payType == "coin") request.set_spend_coin(step.cost);
    if (step.payType == "cash") request.set_spend_cash(step.cost);
}

// Gives charge both the price the client reckoned with and what the reply says was spent. A step
// with another payType has nothing to charge and counts as paid.
template <class Reply>
static bool pay(const Reply& reply, const PublicApi::SkillStep& step)
{
    if (step.payType == "coin") return charge("coin", step.cost, reply.spend_coin());
    if (step.payType == "cash") return charge("cash", step.cost, reply.spend_cash());
    return true;
}

// Tells everybody of a skill that is worth it.
static void announceSkill(const std::string& id, int level, int bulletin)
{
    // Looked up first by skill and then by level, and a skill or level missing from the tables is
    // passed over in silence. The level is the one just reached, not the one before.
    const auto* const levels = app.GameData->skills.find(id);
    const define::Skill* const row = levels ? levels->find(level) : nullptr;
    if (!row || row->system_broadcast != bulletin::announced) return;
    pb::ParametersPB parameters;
    parameters.set_nickname(app.GameSession->getPlayerInfo().nickname);
    parameters.set_skill_name(row->cname);
    parameters.set_level(level);
    // An unlock is always at level 1, so it is announced without a threshold, while an upgrade
    // goes through addIfReached with its level.
    if (bulletin == bulletin::skillUnlocked)
        app.BulletinManager->addMessage(bulletin, parameters);
    else
        app.BulletinManager->addIfReached(bulletin, level, parameters);
}

// Books are gone whatever the price was, and the skill is learnt.
template <class Reply>
static void takeSkill(const Reply& reply, const PublicApi::SkillStep& step, int level)
{
    spendItems(reply.delta_items());
    // Built anew rather than taken from the reply, so level must already be the new one.
    // is_unlocked is set for upgrades too, since this entry is what updateSkillInfo gets.
    pb::SkillPB skill;
    skill.set_skill_id(step.skill_id);
    skill.set_index(step.index);
    skill.set_level(level);
    skill.set_is_unlocked(1);
    app.GameSession->getPlayerInfo().updateSkillInfo(step.card_type, skill);
}

// What follows an unlock or an upgrade that the server has answered.
template <class Reply>
static void finishSkill(const Reply& reply, const PublicApi::SkillStep& step, int level,
                        int bulletin, const Then<bool>& then)
{
    // Agreement and payment are judged apart. If the server agrees but pay fails, the skill is
    // still learnt and the items are gone, yet nothing is announced and the caller hears false.
    // After a refusal pay isn't called at all.
    if (agreed(reply)) takeSkill(reply, step, level);
    const bool done = agreed(reply) && pay(reply, step);
    if (done) announceSkill(step.skill_id, level, bulletin);
    // With nobody left to go on, the next screen must not wait.
    if (!done || !then.awaited()) app.GameSession->getSkillManager().setCanSkillUnlock(true);
    // Comes last, so that the caller finds the skill, the money and the flag already settled when
    // it goes on.
    then(done);
}

void PublicApi::Send_Skill_Unlock(const SkillStep& step, Then<bool> then)
{
    ask(
        api::SkillUnlock, [&step](pb::SkillUnlockRequest& request) { fillSkill(request, step); },
        [then, step](const pb::SkillUnlockResponse& reply) {
            // The manager sees the raw reply before finishSkill, even a refusal. A skill starts at
            // level 1 once unlocked.
            app.GameSession->getSkillManager().skillUnlockResult(reply);
            finishSkill(reply, step, 1, bulletin::skillUnlocked, then);
        });
}

void PublicApi::Send_Skill_Upgrade(const SkillStep& step, int level, Then<bool> then)
{
    const auto fill = [&](pb::SkillUpgradeRequest& request) {
        fillSkill(request, step);
        // The request carries the level before the upgrade and finishSkill gets the one after it:
        // sending 4 makes the skill 5.
        request.set_level(level);
    };
    ask(api::SkillUpgrade, fill, [then, step, level](const pb::SkillUpgradeResponse& reply) {
        app.GameSession->getSkillManager().skillUpgradeResult(reply);
        finishSkill(reply, step, level + 1, bulletin::skillUpgraded, then);
    });
}

// --- Stars

// Tells everybody of a hero with a star that is worth it.
static void announceStar(const CardInfo& hero)
{
    // Reads the star from the hero itself, so it must run after cardStarUpgrade has dealt with the
    // reply.
    pb::ParametersPB parameters;
    parameters.set_nickname(app.GameSession->getPlayerInfo().nickname);
    parameters.set_star(hero.star);
    parameters.set_card_name(hero.define.card_name);
    app.BulletinManager->addIfReached(bulletin::starRisen, hero.star, parameters);
}

void PublicApi::Send_CardStar_Upgrade(const StarStep& step, Then<bool> then)
{
    const auto fill = [&step](pb::CardStarUpgradeRequest& request) {
        request.set_card_type(step.card_type);
        request.set_star(step.star);
        // At most one price is set, and with any other way to pay neither is.
        if (step.pay == StarManager::Coin) request.set_spend_coin(step.cost);
        if (step.pay == StarManager::Cash) request.set_spend_cash(step.cost);
        request.set_probability(step.probability);
        // Each soul goes out with its number and its bag details, not just its id.
        for (const ItemInfo& soul : step.items) {
            pb::PlayerItemPB& item = *request.add_item();
            item.set_item_id(soul.item_id);
            item.set_num(soul.num);
            item.set_can_sell(soul.can_sell);
            item.set_bag_item_type(soul.bag_item_type);
        }
    };
    ask(api::CardStarUpgrade, fill, [then, step](const pb::CardStarUpgradeResponse& reply) {
        StarManager& stars = app.GameSession->getStarManager();
        // Judged by the price and items that were sent, before spendItems below deals with those
        // in the reply. The result waits in same until setCardStarUpgrade takes both results
        // together.
        const bool same =
            stars.judgementCardUpStar(step.pay, step.card_type, step.cost, step.items, reply);
        const bool risen = stars.cardStarUpgrade(step.card_type, reply);
        // Depends on agreement and not on risen: the items of an attempt that the server accepts
        // are spent even if no star comes of it.
        if (agreed(reply)) spendItems(reply.item());
        stars.setCardStarUpgrade(same, risen);
        // The card is used without a check, so risen may be true only for a hero the player has.
        if (risen) announceStar(*app.GameSession->getPlayerInfo().cardOf(step.card_type));
        if (!then.awaited()) stars.setCanUpStar(true);
        // Tells of the reply and not of risen, which the caller has to get from the StarManager.
        tell(then, reply);
    });
}

void PublicApi::Send_CardStar_SoulCompose(int item, int pay_type, int total, int spend,
                                          Then<bool> then)
{
    // Built by hand instead of through ask, because the handler needs the request again:
    // setSoulCompose takes what was asked along with the answer. The handler holds its own copy,
    // since this one ends with the call.
    pb::SoulComposeRequest request = app.Proto->buildRequest(api::CardSoulCompose);
    request.set_item_id(item);
    // The cast checks nothing, so pay_type must be one of the values of PAYTYPE.
    request.set_pay_type(static_cast<pb::SoulComposeRequest::PAYTYPE>(pay_type));
    request.set_total(total);
    request.set_spend(spend);
    const auto take = [then, request](const pb::SoulComposeResponse& reply) {
        app.GameSession->getStarManager().setSoulCompose(request, reply);
        tell(then, reply);
    };
    app.Proto->send(api::CardSoulCompose, request, {engine::forever, take});
}
