#pragma once

#include "engine/Then.hpp"
#include "engine/Widget.hpp"
#include "game/common/Rewards.hpp"
#include "game/player/FightCard.hpp"
#include "game/player/ItemInfo.hpp"
#include "game/player/LineUp.hpp"

#include <nlohmann/json_fwd.hpp>

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace engine {
class Sprite;
}
namespace pb {
class ActivityInfoResponse;
class ArenaEndFightRequest;
class ArenaEndFightResponse;
class ArenaPlayerPB;
class ArenaStartFightResponse;
class BagItemUseResponse;
class BroadCastResponse;
class CityListResponse;
class CommonResponse;
class DrawLotteryResponse;
class EndFightRequest;
class EndFightResponse;
class EquipStrengthenResponse;
class ExploitRankListResponse;
class FloorListResponse;
class GoddessInfoResponse;
class GoddessAutoResponse;
class GoddessListResponse;
class GoddessLoveListResponse;
class GoddessLoveResponse;
class HeavenEndlessBuyChallengeTimeResponse;
class HeavenEndlessEndFightRequest;
class HeavenEndlessEndFightResponse;
class HeavenEndlessResponse;
class HeavenEndlessReviveResponse;
class HeavenEndlessRewardResponse;
class HeavenEndlessStartFightResponse;
class PetSummonResponse;
class PlayerBagInfoResponse;
class PlayerChapterInfoResponse;
class PlayerCityPlayerResponse;
class PlayerInfoExtResponse;
class PlayerInfoResponse;
class ProductPurchaseResponse;
class QuestTaskItemPB;
class QuickPurchaseListResponse;
class RewardLoginResponse;
class RewardResponse;
class RuneAutoWearResponse;
class RuneListResponse;
class RuneResponse;
class ScoreRedeemResponse;
class SectionSweepResponse;
class SellBagItemResponse;
class ShowMailResponse;
class SlaveFormationResponse;
class SlaveListResponse;
class StartFightResponse;
class StorePurchaseResponse;
class UnlockCityResponse;
class WorldBossListResponse;
class WorldBossStartFightResponse;
class cdkeyResponse;
} // namespace pb
class SkillData;
class arenaPlayerPB;
struct Party;
struct Purchase;
struct ScoreGoods;

// Whether the server did what it was asked for.
template <class Response>
bool agreed(const Response& reply)
{
    return reply.response().result() == 1;
}

// What every screen may ask for: the requests to the server and the small things that screens
// share. Declared here as a whole; each feature defines its own part in its own folder, the
// requests in its *Requests.cpp.
//
// Whoever waits for an answer hears of every one, a refusal too, and hears of it once. By then the
// player's records hold all that it changes: money, goods, heroes, pets. A screen only redraws, and
// shows what was won (see rewardLines). It is told whether the server agreed, or gets the reply and
// asks `agreed(reply)` where there is more in it. Why not, the player has already been told.
class PublicApi
{
    template <class... Arguments>
    using Then = engine::Then<Arguments...>;

public:
    // One line that floats over the screen for two seconds: a text, or the code of an error. "#RED"
    // is for what went wrong, any other colour for good news.
    void setErrorNoticeMessage(const std::string& text, const std::string& color = "#RED",
                               bool isCode = false);
    void hiddenErrorNoticeMessage();

    // A button that can't be pressed is grey all over.
    void setButtonState(engine::Widget& button, bool enabled);

    // --- What the player gets. Kinds are Consts::RewardType's. Equipment comes with the id of the
    // very piece. Whole lists of rewards: see common/Rewards.hpp; how to show one:
    // pieces/Goods.hpp.
    void addRewardData(int kind, int id, int count, const std::string& sid = {});
    std::string getRewardName(int kind, int id) const;
    void setRewardMessageById(int kind, int id, int count);
    // Lines of the same name are added up.
    void setRewardMessage(const std::vector<RewardLine>& lines);
    // Uses items and gives what is in them. The scene is one of Consts::BagItemScene's.
    void fastUse(int item, int num, std::optional<int> scene,
                 Then<const pb::BagItemUseResponse&> then, bool showReward = true);
    void Send_cdkey(const std::string& code, Then<const pb::cdkeyResponse&> then);

    // --- What screens draw with
    GoodsIcon getItemIcon(int item, const std::string& icon) const;
    std::optional<GoodsIcon> getItemIconByIdAndType(int id, int kind) const;
    std::string levelMessage(int level, const std::string& feature) const;
    std::vector<float> getPageNumPosition(int pages,
                                          float spacing = 45) const; // of the dots below pages
    std::shared_ptr<engine::Sprite> getUnlockPic() const;            // lies over what is locked
    void makeImageGray(engine::Widget& widget, bool gray) const;
    void makeImageShadow(engine::Widget& widget, bool on) const;
    void setGrayButton(engine::Node& node, bool gray) const;

    // --- The player
    void Send_Player_Login(Then<bool> then = {});
    void Send_Player_Info(Then<bool> then = {});
    void Send_Player_Info_Player(Then<bool> then = {});
    void Send_Player_Info_Bag(Then<bool> then = {});
    void Send_Player_Info_Chapter(Then<bool> then = {});
    // All three at once.
    void Send_Player_Info_Ext(Then<bool> then = {});
    void Send_UserRegisterToken(std::int64_t user, const std::string& old_token,
                                const std::string& new_token, Then<bool> then = {});
    // Without a step, asks how far the player is. If there is nothing new to tell, `then` hears a
    // yes at once.
    void Send_Player_Tutorial(std::optional<int> step, Then<bool> then = {});
    void send_Player_Guide(int guide, Then<bool> then = {});
    void getCityPlayer(Then<const pb::PlayerCityPlayerResponse&> then);

    // --- The bag
    void Send_Bag_Item(Then<bool> then);
    void Send_Bag_Equip(Then<bool> then);
    void Send_skill_Bag(Then<bool> then);
    void Send_Bag_Card(Then<bool> then);
    void Send_Strength_Card(Then<bool> then);
    void sellItem(int item, int num, Then<const pb::SellBagItemResponse&> then);
    void sellEquip(const std::string& sid, Then<const pb::SellBagItemResponse&> then);
    void useExperience(int item, int num, int card_type, Then<bool> then);

    // --- What heroes wear, see CardInfo::getWornByType. A sid is that of the very piece.
    void Send_Quest_eqpDetile(int card_type, Then<bool> then);
    void wearEquip(int card_type, const std::string& sid, Then<bool> then);
    void takeOffEquip(int card_type, const std::string& sid, Then<bool> then);
    // Strengthens a worn piece by one level, with luck, or on and on as long as there is something
    // to pay with.
    void strengthenEquip(int card_type, const std::string& sid, bool onAndOn,
                         Then<const pb::EquipStrengthenResponse&> then);

    // --- Quests. The types are those of pb::DefineQuestItem.
    void Send_Quest_List(int type, Then<bool> then = {});
    void Send_Quest_Detail(int quest_id, Then<bool> then);
    void Send_Quest_Accept(int quest_id, Then<bool> then);
    void Send_Quest_Reward(int quest_id, Then<bool> then);
    void Send_Quit_Quest(int quest_id, Then<bool> then);
    // For diamonds: finishes a quest at once, or unlocks it.
    void Send_Quest_Do(int quest_id, int cash, Then<bool> then);
    void Send_Quest_Unlock(int quest_id, int unlock_cash, Then<bool> then);
    // Tells how much of a quest's task was done, where only the client can see it.
    void Send_Task_Do(const pb::QuestTaskItemPB& task, int quest_id, int num, Then<bool> then);

    // --- Pets
    void Send_quest_PetList(Then<bool> then = {});
    // Moods as they are now, and what the next level of each skill takes.
    void Send_Quest_PetDetail(Then<bool> then = {});
    void Send_quest_PetMoodRecovery(int pet, Then<bool> then = {});
    void feedPet(int pet, int food, int num, Then<bool> then);
    // Materials by their item ids. A reply without a pet's star says that none came.
    void summonPet(const std::map<int, int>& materials, Then<const pb::PetSummonResponse&> then);
    void upgradePetSkill(int pet, const SkillData& skill, Then<bool> then);

    // --- Skills. Another price than the one sent counts as a no.
    struct SkillStep
    {
        std::string payType; // "coin" or "cash"
        std::string card_id;
        int card_type = 0;
        std::string skill_id;
        int index = 0;
        int cost = 0;
    };
    void Send_Skill_List(Then<bool> then);
    void Send_Skill_Detail(const std::string& card, int card_type, Then<bool> then);
    void Send_Skill_Unlock(const SkillStep& step, Then<bool> then);
    void Send_Skill_Upgrade(const SkillStep& step, int level, Then<bool> then);

    // --- Stars
    struct StarStep
    {
        int pay = 0; // see StarManager::PayType
        int card_type = 0;
        int star = 0;
        int cost = 0;
        int probability = 0;
        std::vector<ItemInfo> items; // the souls that are used up
    };
    void Send_CardStar_List(Then<bool> then);
    void Send_CardStar_Upgrade(const StarStep& step, Then<bool> then);
    void Send_CardStar_SoulCompose(int item, int pay_type, int total, int spend, Then<bool> then);

    // --- Line-ups. The status is one of Consts::GETORSAVETRP, the type one of Consts::TROPTYPE.
    void sendTroupList(int status, int type, const LineUp& lineUp, Then<bool> then);
    void Send_gList(const nlohmann::json& lineUp);
    // Who shall hear of every line-up that is fetched or saved, whichever screen does it. There is
    // one place for it; it is free again when that screen has gone.
    void setCallBack(Then<> then) { troupListener_ = std::move(then); }
    void sendSlaveList(Then<const pb::SlaveListResponse&> then);

    // --- The campaign. Chapters and cities are asked for through PveManager, which knows most of
    // them already.
    void sendCityList(int type, int chapter_id, Then<const pb::CityListResponse&> then);
    void sendUnlockCity(int city_id, int star_cost, Then<bool> then);
    void sendFloorList(int city_id, Then<const pb::FloorListResponse&> then,
                       bool flag_fast_go = false);
    // Has the server play a stage. The line-up comes along, as it would into a fight there.
    void SendSweepRequest(int section, int num, Then<const pb::SectionSweepResponse&> then);
    void sendEnergyLack(); // a stage was too much for the player's energy

    // --- Fights against waves. Stages ask for them and report them, see battle/Stage.
    void sendStartFight(int section, const Party& party, Then<const pb::StartFightResponse&> then);
    void sendEndFight(const pb::EndFightRequest& report, Then<const pb::EndFightResponse&> then);
    void Send_HeavenEndlessStartFight(const Party& party,
                                      Then<const pb::HeavenEndlessStartFightResponse&> then);
    void Send_HeavenEndlessEndFight(const pb::HeavenEndlessEndFightRequest& report,
                                    Then<const pb::HeavenEndlessEndFightResponse&> then);

    // --- The endless challenge
    void Send_HeavenEndless(Then<const pb::HeavenEndlessResponse&> then);
    void Send_HeavenEndlessBuyTimes(Then<const pb::HeavenEndlessBuyChallengeTimeResponse&> then);
    void Send_HeavenEndlessRevive(int count, int cash, Then<bool> then);
    void Send_HeavenEndlessReward(Then<const pb::HeavenEndlessRewardResponse&> then);

    // --- The arena
    void sendPlayersInfo(Then<bool> then);
    void sendRanklistPlayersInfo(Then<bool> then);
    void sendArenaBattleStart(const arenaPlayerPB& opponent, const arenaPlayerPB& player,
                              Then<const pb::ArenaStartFightResponse&> then);
    void setArenaBattleReqPlayer(pb::ArenaPlayerPB& entry, const arenaPlayerPB& player) const;
    // Fights between players that begin elsewhere are made known here as well.
    void receiveArenaBattleInfo(const pb::ArenaStartFightResponse& fight);
    void sendArenaEndFight(const pb::ArenaEndFightRequest& request, bool isWin,
                           Then<const pb::ArenaEndFightResponse&> then);
    // Ends the wait for the next challenge, for as many diamonds as the arena has said.
    void resetArenaTime(Then<bool> then);
    void senderTOGetScoreLists(Then<bool> then);
    void senderToBuyScoreGoods(const ScoreGoods& item, int num,
                               Then<const pb::ScoreRedeemResponse&> then);

    // --- The world boss. An id is that of its appearance.
    struct WorldBossReport
    {
        std::vector<FightCard> cards;
        int play_second = 0;
        int exploit = 0;   // gained in this fight
        int timestamp = 0; // of its end
        std::string verify;
        int decrease_hp = 0;
    };
    void getWorldBossInfo(Then<const pb::WorldBossListResponse&> then);
    void WorldBossStart(const std::vector<FightCard>& cards, int id,
                        Then<const pb::WorldBossStartFightResponse&> then);
    // The fight is the one that the server agreed to.
    void WorldBossEnd(const pb::WorldBossStartFightResponse& fight, const WorldBossReport& report,
                      Then<bool> then = {});
    // The bravest come first.
    void getWorldBossRank(int id, Then<const pb::ExploitRankListResponse&> then);

    // --- Goddesses. An id is that of her row, with the level in front.
    void getGoddessList(Then<bool> then);
    void getGoddessInfo(int id, int type, Then<bool> then);
    void summonGoddess(int id, Then<bool> then);
    void autoGoddess(int id, int cost_cash, Then<bool> then);
    void formGoddess(int id, int type, Then<bool> then);
    void goddessLoveList(Then<const pb::GoddessLoveListResponse&> then);
    void addGoddessLove(int type, int item_id, Then<bool> then);

    // --- Runes. The type is that of the goddess who wears one, if any.
    void getRuneList(Then<bool> then);
    void upgradeRune(const std::string& sid, std::optional<int> type, Then<bool> then);
    void autoPiece(const std::string& sid, std::optional<int> type, int cost_cash, Then<bool> then);
    void resolveRune(const std::string& sid, Then<bool> then);
    void wearRune(int type, const std::vector<std::string>& on, const std::vector<std::string>& off,
                  Then<bool> then);
    void autoWearRune(int type, Then<bool> then);

    // What a contest has won the player: one of pb::RewardRequest's types.
    void getReward(int type, Then<const pb::RewardResponse&> then);

    // --- Mail. Id 0 stands for every mail.
    void getMailInfo(Then<const pb::ShowMailResponse&> then);
    void readMail(int mail_id, Then<bool> then);
    void deleteMail(int mail_id, Then<bool> then);
    void getMailReward(int id, Then<const pb::RewardResponse&> then);

    // --- The shop. Each of its shelves takes the place of the one before, see shopMain.
    void sendShopMain(Then<bool> then); // what is on offer
    void sendShopEquip(Then<bool> then);
    void sendShopItem(Then<bool> then);
    void sendShopSkillBook(Then<bool> then);
    void sendShopVIPGift(Then<bool> then);
    // All goods of one of Consts::FastGoodsTypeDefine, for who lacks them right now.
    void sendToFastBuy(int type, Then<const pb::QuickPurchaseListResponse&> then);
    // The price is for all of them together.
    void sendToBuyGoods(int id, int num, int cash, Then<const pb::StorePurchaseResponse&> then,
                        bool is_fast_buy = false);

    // --- Diamonds for money
    void sendToRechargeDiamond(Then<bool> then);
    // Opens an order for a pack at this many yuan. The store may be paid once there is a yes.
    void sendToPurchaseDiamond(int id, int rmb_num, Then<const pb::ProductPurchaseResponse&> then);
    // Has the server look at the store's receipt for an order. It is kept on this device until the
    // server has decided; that of another player waits until he is back, and `then` hears nothing.
    void sendToPurchaseValidate(const Purchase& order, const std::string& receipt,
                                Then<bool> then = {});

    // --- Activities, draws and bulletins
    void getActivityInfo(int type, Then<const pb::ActivityInfoResponse&> then);
    void sendActivityReward(int type, int value, Then<const pb::RewardLoginResponse&> then);
    void Send_Quest_Lottery(Then<bool> then);
    // From the pool for coins or the one for tickets. 0 times is the free draw.
    void drawLottery(bool forCoins, int times, Then<const pb::DrawLotteryResponse&> then);
    void Send_Bulletin_List(Then<const pb::BroadCastResponse&> then);

private:
    void fetchEquipment();

    Then<> troupListener_;
    bool fetchesEquipment_ = false;
};
