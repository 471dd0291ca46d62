// What the client asks the server about the player, the bag and pets. A reply's yes reaches the
// records first, then whoever waits.

#include "game/battle/PveManager.hpp"
#include "game/net/Ask.hpp"
#include "game/player/Bags.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/Troupe.hpp"

using engine::Then;

// This and player() look the record up at each call, so a reply that arrives later writes to the
// one that is current then.
static GameSession& session()
{
    return *app.GameSession;
}
static PlayerInfo& player()
{
    return app.GameSession->getPlayerInfo();
}

// --- The player

void PublicApi::Send_Player_Login(Then<> then)
{
    const auto fill = [](pb::PlayerLoginRequest& request) {
        // Without a server id, 0 is sent.
        request.set_server_id(session().getServerID().value_or(0));
        request.set_player_id(session().getPlayerID());
    };
    ask(api::LoginRole, fill, [then](const pb::PlayerLoginResponse&) { then(); });
}

void PublicApi::Send_Player_Info(Then<> then)
{
    ask(api::PlayerInfo, [then](const pb::PlayerInfoResponse& reply) {
        if (agreed(reply)) player().updatePlayerInfo(reply.player());
        // Runs after a refusal too, with the old record still in place, so being called is no
        // proof of success.
        then();
    });
}

// The whole player, from either of the replies that tell it.
static void takePlayer(const pb::PlayerInfo& message, const auto& reply)
{
    player().setPlayerInfo(message);
    // A reply without a formation leaves the present one as it is.
    if (reply.has_player_formation())
        session().getFormationData().setFormation(reply.player_formation());
}

// Sends the same request as Send_Player_Info, but takes the whole player with the formation, and
// calls then only after a yes.
void PublicApi::Send_Player_Info_Player(Then<const pb::PlayerInfoResponse&> then)
{
    ask(api::PlayerInfo, [then](const pb::PlayerInfoResponse& reply) {
        if (!agreed(reply)) return;
        takePlayer(reply.player(), reply);
        session().setLastHeroLevel(reply.player().level());
        then(reply);
    });
}

// Only ever from a server that agreed.
static void takeBag(const pb::PlayerBagPB& bag)
{
    session().getItemBag().itemNum = bag.item().cell_num();
    player().setItemList(bag.item().lists());
    session().getEquipBag().equipNum = bag.equipment().cell_num();
    // This message has no result of its own for the equipment, so the status is set by hand;
    // Send_Bag_Equip copies it from its reply.
    session().getEquipBag().status = 1;
    player().setEquipList(bag.equipment().lists());
    session().getSkillBag().itemNum = bag.skill_book().cell_num();
    session().getSkillBag().setList(bag.skill_book().lists());
}

void PublicApi::Send_Player_Info_Bag(Then<const pb::PlayerBagInfoResponse&> then)
{
    ask(api::PlayerBagInfo, [then](const pb::PlayerBagInfoResponse& reply) {
        if (!agreed(reply)) return;
        takeBag(reply.player_bag());
        then(reply);
    });
}

void PublicApi::Send_Player_Info_Chapter(Then<const pb::PlayerChapterInfoResponse&> then)
{
    ask(api::PlayerChapterInfo, [then](const pb::PlayerChapterInfoResponse& reply) {
        if (!agreed(reply)) return;
        // Loaded before then runs, so the caller already finds the new chapters.
        app.PveManager->loadChapterData(reply.player_chapter());
        then(reply);
    });
}

void PublicApi::Send_Player_Info_Ext(Then<const pb::PlayerInfoExtResponse&> then)
{
    // One reply brings player, bag and perhaps chapters. The bag follows the player because
    // takeBag writes items and equipment into the record that takePlayer has just set.
    ask(api::PlayerInfoExt, [then](const pb::PlayerInfoExtResponse& reply) {
        if (!agreed(reply)) return;
        takePlayer(reply.player_info(), reply);
        takeBag(reply.player_bag());
        // The last hero level is set only when chapters come along; without them it keeps its old
        // value.
        if (reply.has_player_chapter()) {
            session().setLastHeroLevel(reply.player_info().level());
            app.PveManager->loadChapterData(reply.player_chapter());
        }
        then(reply);
    });
}

void PublicApi::Send_UserRegisterToken(std::int64_t user, const std::string& old_token,
                                       const std::string& new_token, Then<> then)
{
    // Holds the arguments by reference, so it is good only while this call runs. The reply's
    // handler, which comes later, has its own copy of then.
    const auto fill = [&](pb::UserRegisterTokenRequest& request) {
        request.set_user_id(user);
        request.set_old_devicetoken(old_token);
        request.set_new_devicetoken(new_token);
    };
    ask(api::UserRegisterToken, fill, [then](const pb::CommonResponse&) { then(); });
}

// With a step this reports progress, without one it asks for it. Progress only moves forward: if 5
// is recorded, 3 or 5 sends nothing and calls then at once, while 6 is recorded and sent.
void PublicApi::Send_Player_Tutorial(std::optional<int> step, Then<> then)
{
    if (step && *step <= player().tutorialStep) return then();
    // The step is done, whether or not the server hears of it now.
    if (step) player().tutorialStep = *step;
    const auto fill = [step](pb::PlayerTutorialRequest& request) {
        // Left unset for a question, which keeps it apart from a report of step 0.
        if (step) request.set_tutorialstep(*step);
    };
    ask(api::PlayerTutorial, fill, [then, step](const pb::PlayerTutorialResponse& reply) {
        if (!agreed(reply)) return;
        // Only a question takes the server's step. After a report the record already holds the new
        // one, and perhaps a later one by now.
        if (!step) player().tutorialStep = reply.tutorialstep();
        then();
    });
}

void PublicApi::send_Player_Guide(int guide, Then<> then)
{
    ask(
        api::PlayerGuide, [guide](pb::PlayerGuideRequest& request) { request.set_guideid(guide); },
        [then](const pb::PlayerGuideResponse& reply) {
            // A refusal ends here without a word to the caller.
            if (agreed(reply)) then();
        });
}

void PublicApi::getCityPlayer(Then<const pb::PlayerCityPlayerResponse&> then)
{
    // A constant, so the lambda below can use it without capturing it.
    constexpr int crowd = 15;
    ask(
        api::PlayerCityPlayer,
        [](pb::PlayerCityPlayerRequest& request) { request.set_request_player_num(crowd); },
        [then](const pb::PlayerCityPlayerResponse& reply) {
            if (agreed(reply)) then(reply);
        });
}

// --- The bag

void PublicApi::Send_Bag_Item(Then<> then)
{
    ask(api::ItemRequest, [then](const pb::BagItemListResponse& reply) {
        // A refusal leaves the old count and list together, and the caller still goes on. The
        // other bag requests below do the same.
        if (agreed(reply)) {
            session().getItemBag().itemNum = reply.cellnum();
            player().setItemList(reply.itemlist());
        }
        then();
    });
}

void PublicApi::Send_Bag_Equip(Then<> then)
{
    ask(api::EqpRequest, [then](const pb::BagEquipListResponse& reply) {
        EquipBag& bag = session().getEquipBag();
        // Stored before the check, so the bag shows a refusal as well, while its count and list
        // stay as they were.
        bag.status = reply.response().result();
        if (agreed(reply)) {
            bag.equipNum = reply.cellnum();
            bag.setList(reply.equiplist());
        }
        then();
    });
}

void PublicApi::Send_skill_Bag(Then<> then)
{
    ask(api::SkillRequest, [then](const pb::BagSkillbookListResponse& reply) {
        if (agreed(reply)) {
            session().getSkillBag().itemNum = reply.cellnum();
            session().getSkillBag().setList(reply.itemlist());
        }
        then();
    });
}

void PublicApi::Send_Bag_Card(Then<> then)
{
    ask(api::CardRequest, [then](const pb::BagCardListResponse& reply) {
        if (agreed(reply)) {
            // Must be a reference: the writes below would be lost in a copy.
            cardBag& bag = session().getcardBag();
            bag.cardNum = reply.cellnum();
            bag.mainCard = reply.maincard().cardinfo();
            bag.setListOwn(reply.ownnpccardlist());
            bag.setListNul(reply.nullnpccardlist());
        }
        then();
    });
}

void PublicApi::Send_Strength_Card(Then<> then)
{
    ask(api::EqpIntensify, [then](const pb::CardEquipListResponse& reply) {
        // Replaces the details of one card and leaves the lists from Send_Bag_Card alone.
        if (agreed(reply)) session().getcardBag().setCardInfo(reply.card_info());
        then();
    });
}

void PublicApi::Send_Quest_eqpDetile(int card_type, Then<> then)
{
    ask(
        api::EqpDetaile,
        [card_type](pb::CardEquipDetailRequest& request) { request.set_card_type(card_type); },
        [then](const pb::CardEquipDetailResponse& reply) {
            if (agreed(reply)) session().getcardBag().setCardEquip(reply.wear_equip());
            then();
        });
}

// Changes no records, not even after a yes: the items used and the experience gained are left to
// whoever waits. A refusal does not reach then.
void PublicApi::useExperience(int item, int num, int card_type,
                              Then<const pb::CommonResponse&> then)
{
    const auto fill = [=](pb::ExperienceUseRequest& request) {
        request.set_item_id(item);
        request.set_num(num);
        request.set_card_type(card_type);
    };
    ask(api::ExperienceUse, fill, [then](const pb::CommonResponse& reply) {
        if (agreed(reply)) then(reply);
    });
}

// --- Pets and line-ups

void PublicApi::Send_quest_PetList(Then<> then)
{
    ask(api::PetAndItemList, [then](const pb::PetListResponse& reply) {
        if (agreed(reply)) {
            PetInfo& pets = session().getPetInfo();
            // An empty list of own pets is ignored and the pets known so far stay. The list after
            // it is replaced even by an empty one, and the items follow the first rule.
            if (!reply.ownpetlist().empty()) pets.setOwnPetList(reply.ownpetlist());
            pets.setNullPetList(reply.nullpetlist());
            if (!reply.itemlist().empty()) session().getItemBag().setPetItemList(reply.itemlist());
            pets.summon_total = reply.summon_total();
        }
        then();
    });
}

void PublicApi::Send_Quest_PetDetail(Then<> then)
{
    // Only the arrival of the reply matters; nothing in it is read.
    ask(api::PetDetaile, [then](const pb::PetDetailListResponse&) { then(); });
}

void PublicApi::Send_quest_PetMoodRecovery(int pet, Then<> then)
{
    ask(
        api::PetMoodRecovery,
        [pet](pb::PetMoodRecoveryRequest& request) { request.set_pet_id(pet); },
        [then](const pb::PetMoodRecoveryResponse&) { then(); });
}

// Sends nothing: the line-up goes straight into the troupe.
void PublicApi::Send_gList(const nlohmann::json& lineUp)
{
    session().getTroupe().setGongjiList(lineUp);
}

// --- Prices

bool charge(const std::string& payType, int price, int named)
{
    // Compared before any money moves: a price of 100 against a named 90 returns false and takes
    // nothing.
    if (price != named) return false;
    // Whatever is not "coin" is paid in cash, which also counts towards the spending activity.
    if (payType == "coin")
        player().delPlayerCoin(price);
    else
        player().delPlayerCash(price);
    return true;
}
