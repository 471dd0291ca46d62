#pragma once

#include "engine/Then.hpp"
#include "engine/Widget.hpp"
#include "game/common/Rewards.hpp"
#include "game/player/FightCard.hpp"
#include "game/player/ItemInfo.hpp"
#include "game/player/LineUp.hpp"

#include <nlohmann/json_fwd.hpp>

#include <cstdint>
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
class ExploitRankListResponse;
class FloorListResponse;
class GoddessInfoResponse;
class GoddessAutoResponse;
class GoddessListResponse;
class GoddessLoveListResponse;
class GoddessLoveResponse;
class HeavenEndlessBuyChallengeTimeResponse;
class HeavenEndlessResponse;
class HeavenEndlessReviveResponse;
class HeavenEndlessRewardResponse;
class PieceAutoResponse;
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
class SectionSweepRequest;
class SectionSweepResponse;
class ShowMailResponse;
class SlaveFormationResponse;
class SlaveListResponse;
class StorePurchaseResponse;
class UnlockCityResponse;
class WorldBossListResponse;
class WorldBossStartFightResponse;
class cdkeyResponse;
} // namespace pb
class arenaPlayerPB;
struct Purchase;
struct ScoreGoods;

// What every screen may ask for: the requests to the server, which also keep the player's records,
// and the small things that screens share. Declared here as a whole; each feature defines its own
// part in its own folder.
//
// What waits for a reply as a plain `Then<>` hears of every answer and reads the records. What
// takes the reply itself hears only of those that the server agreed to, unless it says otherwise.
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
    // very piece, or the bag is asked for it.
    void addRewardData(int kind, int id, int count, const std::string& sid = {});
    std::string getRewardName(int kind, int id) const;
    void setRewardMessageById(int kind, int id, int count);
    // Lines of the same name are added up.
    void setRewardMessage(const std::vector<RewardLine>& lines);
    // Uses items and gives what is in them. The scene is one of Consts::BagItemScene's.
    void fastUse(int item, int num, std::optional<int> scene,
                 Then<const pb::BagItemUseResponse&> then, bool showReward = true);
    // `then` hears of a no as well.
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
    void Send_Player_Login(Then<> then = {});
    void Send_Player_Info(Then<> then = {});
    void Send_Player_Info_Player(Then<const pb::PlayerInfoResponse&> then = {});
    void Send_Player_Info_Bag(Then<const pb::PlayerBagInfoResponse&> then = {});
    void Send_Player_Info_Chapter(Then<const pb::PlayerChapterInfoResponse&> then = {});
    // All three at once.
    void Send_Player_Info_Ext(Then<const pb::PlayerInfoExtResponse&> then = {});
    void Send_UserRegisterToken(std::int64_t user, const std::string& old_token,
                                const std::string& new_token, Then<> then = {});
    // Without a step, asks how far the player is. `then` hears only of a yes, or at once if there
    // is nothing new to tell.
    void Send_Player_Tutorial(std::optional<int> step, Then<> then = {});
    void send_Player_Guide(int guide, Then<> then = {}); // only of a yes
    void getCityPlayer(Then<const pb::PlayerCityPlayerResponse&> then);

    // --- The bag
    void Send_Bag_Item(Then<> then);
    void Send_Bag_Equip(Then<> then);
    void Send_skill_Bag(Then<> then);
    void Send_Bag_Card(Then<> then);
    void Send_Strength_Card(Then<> then);
    void Send_Quest_eqpDetile(int card_type, Then<> then);
    void useExperience(int item, int num, int card_type, Then<const pb::CommonResponse&> then);

    // --- Quests. The types are those of pb::DefineQuestItem.
    void Send_Quest_List(int type, Then<> then = {});
    void Send_Quest_Detail(int quest_id, Then<> then);
    void Send_Quest_Accept(int quest_id, Then<> then);
    void Send_Quest_Reward(int quest_id, Then<> then);
    void Send_Quit_Quest(int quest_id, Then<> then);
    // For diamonds: finishes a quest at once, or unlocks it.
    void Send_Quest_Do(int quest_id, int cash, Then<> then);
    void Send_Quest_Unlock(int quest_id, int unlock_cash, Then<> then);
    // Tells how much of a quest's task was done, where only the client can see it.
    void Send_Task_Do(const pb::QuestTaskItemPB& task, int quest_id, int num, Then<> then);

    // --- Pets and line-ups
    void Send_quest_PetList(Then<> then = {});
    void Send_Quest_PetDetail(Then<> then = {});
    void Send_quest_PetMoodRecovery(int pet, Then<> then = {});
    void Send_gList(const nlohmann::json& lineUp);

    // --- Skills. `then` hears nothing if the server names another price.
    struct SkillStep
    {
        std::string payType; // "coin" or "cash"
        std::string card_id;
        int card_type = 0;
        std::string skill_id;
        int index = 0;
        int cost = 0;
    };
    void Send_Skill_List(Then<> then);
    void Send_Skill_Detail(const std::string& card, int card_type, Then<> then);
    void Send_Skill_Unlock(const SkillStep& step, Then<> then);
    void Send_Skill_Upgrade(const SkillStep& step, int level, Then<> then);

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
    void Send_CardStar_List(Then<> then); // only of a yes
    void Send_CardStar_Upgrade(const StarStep& step, Then<> then);
    void Send_CardStar_SoulCompose(int item, int pay_type, int total, int spend, Then<> then);

    // From here on whoever waits hears of every answer, a no as well, unless it says otherwise.

    // --- Line-ups. The status is one of Consts::GETORSAVETRP, the type one of Consts::TROPTYPE.
    void sendTroupList(int status, int type, const LineUp& lineUp,
                       Then<const pb::SlaveFormationResponse&> then);
    // Who shall hear of every line-up that is fetched or saved, whichever screen does it. There is
    // one place for it; it is free again when that screen has gone.
    void setCallBack(Then<> then) { troupListener_ = std::move(then); }
    void sendSlaveList(Then<const pb::SlaveListResponse&> then);

    // --- The campaign
    void sendCityList(int type, int chapter_id, Then<const pb::CityListResponse&> then);
    void sendUnlockCity(int city_id, int star_cost, Then<const pb::UnlockCityResponse&> then);
    void sendFloorList(int city_id, Then<const pb::FloorListResponse&> then,
                       bool flag_fast_go = false);
    void SendSweepRequest(const pb::SectionSweepRequest& request,
                          Then<const pb::SectionSweepResponse&> then); // only of a yes
    void sendEnergyLack(); // a stage was too much for the player's energy

    // --- The endless challenge
    void Send_HeavenEndless(Then<const pb::HeavenEndlessResponse&> then);
    void Send_HeavenEndlessBuyTimes(Then<const pb::HeavenEndlessBuyChallengeTimeResponse&> then);
    void Send_HeavenEndlessRevive(int count, int cash,
                                  Then<const pb::HeavenEndlessReviveResponse&> then);
    void Send_HeavenEndlessReward(Then<const pb::HeavenEndlessRewardResponse&> then);

    // --- The arena
    void sendPlayersInfo(Then<> then);
    void sendRanklistPlayersInfo(Then<> then);
    void sendArenaBattleStart(const arenaPlayerPB& opponent, const arenaPlayerPB& player,
                              Then<const pb::ArenaStartFightResponse&> then);
    void setArenaBattleReqPlayer(pb::ArenaPlayerPB& entry, const arenaPlayerPB& player) const;
    // Fights between players that begin elsewhere are made known here as well.
    void receiveArenaBattleInfo(const pb::ArenaStartFightResponse& fight);
    void sendArenaEndFight(const pb::ArenaEndFightRequest& request, bool isWin,
                           Then<const pb::ArenaEndFightResponse&> then); // only of a yes
    void senderTOGetScoreLists(Then<> then);
    // The score that it costs is the screens' to take. `then` hears only of a yes.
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
    void getWorldBossInfo(Then<const pb::WorldBossListResponse&> then); // a no names none
    void WorldBossStart(const std::vector<FightCard>& cards, int id,
                        Then<const pb::WorldBossStartFightResponse&> then);
    // The fight is the one that the server agreed to.
    void WorldBossEnd(const pb::WorldBossStartFightResponse& fight, const WorldBossReport& report,
                      Then<> then = {});
    // The bravest come first. `then` hears only of a yes.
    void getWorldBossRank(int id, Then<const pb::ExploitRankListResponse&> then);

    // --- Goddesses. An id is that of her row, with the level in front.
    void getGoddessList(Then<const pb::GoddessListResponse&> then);
    void getGoddessInfo(int id, int type, Then<const pb::GoddessInfoResponse&> then);
    void summonGoddess(int id, Then<const pb::GoddessInfoResponse&> then);
    void autoGoddess(int id, int cost_cash, Then<const pb::GoddessAutoResponse&> then);
    void formGoddess(int id, int type, Then<const pb::GoddessInfoResponse&> then);
    void goddessLoveList(Then<const pb::GoddessLoveListResponse&> then);
    void addGoddessLove(int type, int item_id, Then<const pb::GoddessLoveResponse&> then);

    // --- Runes. The type is that of the goddess who wears one, if any.
    void getRuneList(Then<const pb::RuneListResponse&> then);
    void upgradeRune(const std::string& sid, std::optional<int> type,
                     Then<const pb::RuneResponse&> then);
    void autoPiece(const std::string& sid, std::optional<int> type, int cost_cash,
                   Then<const pb::PieceAutoResponse&> then);
    void resolveRune(const std::string& sid, Then<const pb::RuneResponse&> then);
    void wearRune(int type, const std::vector<std::string>& on, const std::vector<std::string>& off,
                  Then<const pb::CommonResponse&> then);
    void autoWearRune(int type, Then<const pb::RuneAutoWearResponse&> then);

    // --- Mail. Id 0 stands for every mail.
    void getMailInfo(Then<const pb::ShowMailResponse&> then);
    void readMail(int mail_id, Then<const pb::CommonResponse&> then);
    void deleteMail(int mail_id, Then<const pb::CommonResponse&> then);
    void getMailReward(int id, Then<const pb::RewardResponse&> then);

    // --- The shop. Each of its shelves takes the place of the one before, see shopMain.
    void sendShopMain(Then<> then); // what is on offer
    void sendShopEquip(Then<> then);
    void sendShopItem(Then<> then);
    void sendShopSkillBook(Then<> then);
    void sendShopVIPGift(Then<> then);
    // All goods of one of Consts::FastGoodsTypeDefine, for who lacks them right now.
    void sendToFastBuy(int type, Then<const pb::QuickPurchaseListResponse&> then);
    // The price is for all of them together. `then` hears only of a yes.
    void sendToBuyGoods(int id, int num, int cash, Then<const pb::StorePurchaseResponse&> then,
                        bool is_fast_buy = false);

    // --- Diamonds for money
    void sendToRechargeDiamond(Then<> then);
    // Opens an order for a pack at this many yuan. The store may be paid once there is a yes.
    void sendToPurchaseDiamond(int id, int rmb_num, Then<const pb::ProductPurchaseResponse&> then);
    // Has the server look at the store's receipt for an order. It is kept on this device until the
    // server has decided; that of another player waits until he is back, and `then` hears nothing.
    void sendToPurchaseValidate(const Purchase& order, const std::string& receipt,
                                Then<const pb::CommonResponse&> then = {});

    // --- Activities, draws and bulletins
    void getActivityInfo(int type, Then<const pb::ActivityInfoResponse&> then);
    void sendActivityReward(int type, int value, Then<const pb::RewardLoginResponse&> then);
    void Send_Quest_Lottery(Then<> then);
    void Send_Bulletin_List(Then<const pb::BroadCastResponse&> then);

private:
    void fetchEquipment();

    Then<> troupListener_;
    bool fetchesEquipment_ = false;
};
