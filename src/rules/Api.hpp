/*
 * Lists the game server's operations as constants, each of which ties a request type and a
 * response type to a name and a path. Lists and other lookups carry Repeat::yes, the endings of
 * fights carry Repeat::first, and most operations that change something leave that argument out.
 * The array at the end points at the entries as plain Operations, whatever their message types. A
 * new entry has to be added there by hand too, since the compiler doesn't notice one that is left
 * out.
 */
#pragma once

#include "Activity.pb.h"
#include "Api.pb.h"
#include "Arena.pb.h"
#include "Bag.pb.h"
#include "BroadCast.pb.h"
#include "CdKey.pb.h"
#include "Equip.pb.h"
#include "Fight.pb.h"
#include "Goddess.pb.h"
#include "Heaven.pb.h"
#include "HeavenGate.pb.h"
#include "HeavenRushTower.pb.h"
#include "HotUpdate.pb.h"
#include "InAppPurchase.pb.h"
#include "Lottery.pb.h"
#include "Mail.pb.h"
#include "Network.pb.h"
#include "Notice.pb.h"
#include "Pet.pb.h"
#include "Player.pb.h"
#include "PublicMethod.pb.h"
#include "Quest.pb.h"
#include "Skill.pb.h"
#include "Star.pb.h"
#include "Store.pb.h"
#include "User.pb.h"
#include "WorldBoss.pb.h"
#include "rules/Entry.hpp"

// The game server's operations: what each is asked and answers, and under which path. The client
// sends through this table, the stand-in server answers through it.
namespace api {

// Start-up and log-in
inline constexpr Entry<pb::HotUpdateRequest, pb::HotUpdateResponse> HotUpdate{
    "HotUpdate", "/hotupdate/hotUpdate.php", Cover::no, Repeat::yes};
// CommonRequest is shared by many entries of this table, so a field added to it for notices would
// turn up in all of them.
inline constexpr Entry<pb::CommonRequest, pb::GetNoticeResponse> Notice{
    "Notice", "/player/notice.php", Cover::no, Repeat::yes};
// The path says networkLogin and not SnsLogin. Name and path are separate texts, and one can't be
// worked out from the other.
inline constexpr Entry<pb::NetworkLoginRequest, pb::NetworkLoginResponse> SnsLogin{
    "SnsLogin", "/network/networkLogin.php", Cover::yes, Repeat::yes};
// Another path that differs from its name: the words are turned round, as in the message types.
inline constexpr Entry<pb::ServerListRequest, pb::ServerListResponse> ListServer{
    "ListServer", "/network/serverList.php", Cover::yes, Repeat::yes};
// Answers with a UserLoginResponse, the type of a log-in, though the request is a registration.
// Repeat is left out, unlike at the entries before and after it, because this one creates an
// account.
inline constexpr Entry<pb::UserRegisterRequest, pb::UserLoginResponse> UserRegister{
    "UserRegister", "/user/userRegister.php", Cover::yes};
// The only path whose file name begins with a capital. Where the server's file system tells
// capitals from small letters, a tidied spelling would not be found.
inline constexpr Entry<pb::UserRegisterTokenRequest, pb::CommonResponse> UserRegisterToken{
    "UserRegisterToken", "/user/UserRegisterToken.php", Cover::yes, Repeat::yes};
// This and the next three entries are under /unetwork/, while the log-in above is under /network/.
// The two differ by one letter and are easily mixed up when a line is copied.
inline constexpr Entry<pb::NetworkBindRequest, pb::CommonResponse> BindAccount{
    "BindAccount", "/unetwork/networkBind.php", Cover::yes};
inline constexpr Entry<pb::BindCellphoneNumRequest, pb::BindCellphoneNumResponse> BindCellphoneNum{
    "BindCellphoneNum", "/unetwork/bindCellphoneNum.php", Cover::yes};
// Asks for the number that BindCellphoneNum sets. Only the question is marked Repeat::yes, not the
// binding.
inline constexpr Entry<pb::GetBindCellphoneNumRequest, pb::GetBindCellphoneNumResponse>
    GetBindCellphoneNum{"GetBindCellphoneNum", "/unetwork/getBindCellphoneNum.php", Cover::yes,
                        Repeat::yes};
// Carries Repeat::yes though it changes something, so that flag alone doesn't prove that an entry
// is a mere lookup.
inline constexpr Entry<pb::ChangePasswordRequest, pb::ChangePasswordResponse> ChangePassword{
    "ChangePassword", "/unetwork/changePassword.php", Cover::yes, Repeat::yes};
// What the names here call a role is a player in the paths and messages. This holds for the next
// two entries as well.
inline constexpr Entry<pb::PlayerListRequest, pb::PlayerListResponse> ListRole{
    "ListRole", "/player/playerList.php", Cover::no, Repeat::yes};
inline constexpr Entry<pb::PlayerLoginRequest, pb::PlayerLoginResponse> LoginRole{
    "LoginRole", "/player/playerLogin.php", Cover::yes, Repeat::yes};
// Answers with the same PlayerLoginResponse as LoginRole, so a caller can treat a new role like
// one that has just logged in. Only LoginRole is marked Repeat::yes.
inline constexpr Entry<pb::PlayerRegisterRequest, pb::PlayerLoginResponse> RegisterRole{
    "RegisterRole", "/player/playerRegister.php", Cover::yes};

// The player
inline constexpr Entry<pb::CommonRequest, pb::PlayerInfoResponse> PlayerInfo{
    "PlayerInfo", "/player/playerInfo.php", Cover::no, Repeat::yes};
// Its response type is separate from that of PlayerInfo. A field that is added to one of them
// doesn't appear in the other.
inline constexpr Entry<pb::CommonRequest, pb::PlayerInfoExtResponse> PlayerInfoExt{
    "PlayerInfoExt", "/player/playerInfoExt.php", Cover::no, Repeat::yes};
// Like its neighbours it sends a CommonRequest, so only the path tells the server what is wanted.
// Protobuf data doesn't name its own type: with a wrong path here the answer might even be parsed,
// into the wrong fields.
inline constexpr Entry<pb::CommonRequest, pb::PlayerBagInfoResponse> PlayerBagInfo{
    "PlayerBagInfo", "/player/playerBagInfo.php", Cover::no, Repeat::yes};
inline constexpr Entry<pb::CommonRequest, pb::PlayerChapterInfoResponse> PlayerChapterInfo{
    "PlayerChapterInfo", "/player/playerChapterInfo.php", Cover::no, Repeat::yes};
inline constexpr Entry<pb::PlayerCityPlayerRequest, pb::PlayerCityPlayerResponse> PlayerCityPlayer{
    "PlayerCityPlayer", "/player/playerCityPlayer.php", Cover::no, Repeat::yes};
// Not a second name for PlayerTutorial: the two have different messages and paths.
inline constexpr Entry<pb::PlayerGuideRequest, pb::PlayerGuideResponse> PlayerGuide{
    "PlayerGuide", "/player/playerGuide.php", Cover::no, Repeat::yes};
inline constexpr Entry<pb::PlayerTutorialRequest, pb::PlayerTutorialResponse> PlayerTutorial{
    "PlayerTutorial", "/player/playerTutorial.php", Cover::no, Repeat::yes};
// The capital C in the middle is part of the path too.
inline constexpr Entry<pb::CommonRequest, pb::BroadCastResponse> BroadCast{
    "BroadCast", "/player/broadCast.php", Cover::no, Repeat::yes};

// Campaign
inline constexpr Entry<pb::SectionListRequest, pb::SectionListResponse> ListStages{
    "ListStages", "/player/listStages.php", Cover::yes, Repeat::yes};
// What ListStages calls a stage is a section in the messages and in this name.
inline constexpr Entry<pb::SectionDetailRequest, pb::SectionDetailResponse> GetSectionDetail{
    "GetSectionDetail", "/player/getSectionDetail.php", Cover::yes, Repeat::yes};
// Opens what EndFight closes. All six starts of a fight in this table leave Repeat out, since a
// start is no lookup.
inline constexpr Entry<pb::StartFightRequest, pb::StartFightResponse> StartFight{
    "StartFight", "/player/startFight.php", Cover::yes};
// Repeat::first stands at the six endings of fights and nowhere else. A new kind of fight with a
// start and an end should follow the same pattern.
inline constexpr Entry<pb::EndFightRequest, pb::EndFightResponse> EndFight{
    "EndFight", "/player/endFight.php", Cover::yes, Repeat::first};
// One entry does the whole sweep, without a start and an end, so Repeat::first has no place here.
inline constexpr Entry<pb::SectionSweepRequest, pb::SectionSweepResponse> SectionSweep{
    "SectionSweep", "/player/sectionSweep.php", Cover::yes};
// Answers with the CommonResponse that several entries share, so there is no type to which an
// answer for this entry alone could be added.
inline constexpr Entry<pb::CommonRequest, pb::CommonResponse> EnergyLack{
    "EnergyLack", "/player/energyLack.php", Cover::no, Repeat::yes};

// Hell dungeon
inline constexpr Entry<pb::CityListRequest, pb::CityListResponse> CityList{
    "CityList", "/player/cityList.php", Cover::no, Repeat::yes};
// The one change among the lists of this group, and the one entry in it without Repeat::yes.
inline constexpr Entry<pb::UnlockCityRequest, pb::UnlockCityResponse> UnlockCity{
    "UnlockCity", "/player/unlockCity.php", Cover::yes};
// Cover and Repeat are chosen independently of each other: this list has Cover::yes and CityList
// has Cover::no, while both have Repeat::yes.
inline constexpr Entry<pb::FloorListRequest, pb::FloorListResponse> FloorList{
    "FloorList", "/player/floorList.php", Cover::yes, Repeat::yes};
inline constexpr Entry<pb::SlaveListRequest, pb::SlaveListResponse> SlaveList{
    "SlaveList", "/player/slaveList.php", Cover::yes, Repeat::yes};

// Endless challenge
inline constexpr Entry<pb::HeavenEndlessRequest, pb::HeavenEndlessResponse> HeavenEndless{
    "HeavenEndless", "/player/heavenEndless.php", Cover::yes, Repeat::yes};
// The endless challenge has its own messages for start and end. The types of StartFight don't fit
// here, and the compiler refuses a mix-up.
inline constexpr Entry<pb::HeavenEndlessStartFightRequest, pb::HeavenEndlessStartFightResponse>
    HeavenEndlessStartFight{"HeavenEndlessStartFight", "/player/heavenEndlessStartFight.php",
                            Cover::yes};
inline constexpr Entry<pb::HeavenEndlessEndFightRequest, pb::HeavenEndlessEndFightResponse>
    HeavenEndlessEndFight{"HeavenEndlessEndFight", "/player/heavenEndlessEndFight.php", Cover::yes,
                          Repeat::first};
// No other kind of fight in this table has an entry for reviving.
inline constexpr Entry<pb::HeavenEndlessReviveRequest, pb::HeavenEndlessReviveResponse>
    HeavenEndlessRevive{"HeavenEndlessRevive", "/player/heavenEndlessRevive.php", Cover::yes};
// A purchase, and without Repeat::yes like the other purchases of this table.
inline constexpr Entry<pb::HeavenEndlessBuyChallengeTimeRequest,
                       pb::HeavenEndlessBuyChallengeTimeResponse>
    HeavenEndlessBuyChallengeTime{"HeavenEndlessBuyChallengeTime",
                                  "/player/heavenEndlessBuyChallengeTime.php", Cover::yes};
// Sends the same HeavenEndlessRequest as the lookup at the head of this group. A field added for
// one of them goes out with both, and only the lookup is marked Repeat::yes.
inline constexpr Entry<pb::HeavenEndlessRequest, pb::HeavenEndlessRewardResponse>
    HeavenEndlessReward{"HeavenEndlessReward", "/player/heavenEndlessReward.php", Cover::yes};

// Heroes
inline constexpr Entry<pb::CardStarListRequest, pb::CardStarListResponse> CardStarList{
    "CardStarList", "/player/cardStarList.php", Cover::yes, Repeat::yes};
// Heroes are cards in most names and messages of this group, and slaves in the type that TroupList
// sends.
inline constexpr Entry<pb::CardStarUpgradeRequest, pb::CardStarUpgradeResponse> CardStarUpgrade{
    "CardStarUpgrade", "/player/cardStarUpgrade.php", Cover::yes};
inline constexpr Entry<pb::SoulComposeRequest, pb::SoulComposeResponse> CardSoulCompose{
    "CardSoulCompose", "/player/cardSoulCompose.php", Cover::yes};
inline constexpr Entry<pb::CommonRequest, pb::CardSkillListResponse> CardSkillList{
    "CardSkillList", "/player/cardSkillList.php", Cover::yes, Repeat::yes};
// Has a request type of its own, whereas CardSkillList makes do with CommonRequest.
inline constexpr Entry<pb::CardSkillDetailRequest, pb::CardSkillDetailResponse> CardSkillDetail{
    "CardSkillDetail", "/player/cardSkillDetail.php", Cover::yes, Repeat::yes};
inline constexpr Entry<pb::SkillUnlockRequest, pb::SkillUnlockResponse> SkillUnlock{
    "SkillUnlock", "/player/skillUnlock.php", Cover::yes};
inline constexpr Entry<pb::SkillUpgradeRequest, pb::SkillUpgradeResponse> SkillUpgrade{
    "SkillUpgrade", "/player/skillUpgrade.php", Cover::yes};
// Has no response type of its own, unlike the two skill changes above it.
inline constexpr Entry<pb::ExperienceUseRequest, pb::CommonResponse> ExperienceUse{
    "ExperienceUse", "/player/experienceUse.php", Cover::yes};
// "Troup" is spelled alike in name and path. The path has to match the server, so a correction on
// one side only would cut the connection between them.
inline constexpr Entry<pb::SlaveFormationRequest, pb::SlaveFormationResponse> TroupList{
    "TroupList", "/player/troupList.php", Cover::yes, Repeat::yes};

// Bag and equipment
inline constexpr Entry<pb::BagCardListRequest, pb::BagCardListResponse> CardRequest{
    "CardRequest", "/player/cardRequest.php", Cover::yes, Repeat::yes};
// The ending "Request" belongs to the operation's name here. The message that is sent is the pb
// type, BagEquipListRequest.
inline constexpr Entry<pb::BagEquipListRequest, pb::BagEquipListResponse> EqpRequest{
    "EqpRequest", "/player/eqpRequest.php", Cover::yes, Repeat::yes};
inline constexpr Entry<pb::BagItemListRequest, pb::BagItemListResponse> ItemRequest{
    "ItemRequest", "/player/itemRequest.php", Cover::yes, Repeat::yes};
// Lists the skill books in the bag, as its types show. The skills of heroes come from
// CardSkillList.
inline constexpr Entry<pb::BagSkillbookListRequest, pb::BagSkillbookListResponse> SkillRequest{
    "SkillRequest", "/player/skillRequest.php", Cover::yes, Repeat::yes};
// Named like the lists above it but a sale, hence no Repeat::yes. Don't copy the flags of its
// neighbours.
inline constexpr Entry<pb::SellBagItemRequest, pb::SellBagItemResponse> SellItemRequest{
    "SellItemRequest", "/player/sellItemRequest.php", Cover::yes};
inline constexpr Entry<pb::BagItemUseRequest, pb::BagItemUseResponse> UseItemRequest{
    "UseItemRequest", "/player/useItemRequest.php", Cover::yes};
// A lookup in spite of its name: the types are those of a list, and it has Repeat::yes. The
// strengthening is done by EqpStren and EqpAutoStren.
inline constexpr Entry<pb::CardEquipListRequest, pb::CardEquipListResponse> EqpIntensify{
    "EqpIntensify", "/player/eqpIntensify.php", Cover::yes, Repeat::yes};
// "Detaile" is spelled so in the path as well, and again at PetDetaile.
inline constexpr Entry<pb::CardEquipDetailRequest, pb::CardEquipDetailResponse> EqpDetaile{
    "EqpDetaile", "/player/eqpDetaile.php", Cover::yes, Repeat::yes};
inline constexpr Entry<pb::EquipStrengthenRequest, pb::EquipStrengthenResponse> EqpStren{
    "EqpStren", "/player/eqpStren.php", Cover::yes};
// Has exactly the types of EqpStren, so the two constants can be swapped without an error from the
// compiler. Only name and path differ.
inline constexpr Entry<pb::EquipStrengthenRequest, pb::EquipStrengthenResponse> EqpAutoStren{
    "EqpAutoStren", "/player/eqpAutoStren.php", Cover::yes};
// Written "Equip" in full, where the other entries for equipment in this group have "Eqp".
inline constexpr Entry<pb::EquipWearRequest, pb::EquipWearResponse> EquipWear{
    "EquipWear", "/player/equipWear.php", Cover::yes};

// Quests
inline constexpr Entry<pb::QuestListRequest, pb::QuestListResponse> QuestList{
    "QuestList", "/player/questList.php", Cover::no, Repeat::yes};
inline constexpr Entry<pb::QuestDetailRequest, pb::QuestDetailResponse> QuestDetail{
    "QuestDetail", "/player/questDetail.php", Cover::no, Repeat::yes};
inline constexpr Entry<pb::AcceptQuestRequest, pb::AcceptQuestResponse> AcceptQuest{
    "AcceptQuest", "/player/acceptQuest.php", Cover::yes};
// The only entry that has Cover::no and still leaves Repeat out. All others with Cover::no are
// marked Repeat::yes.
inline constexpr Entry<pb::DoTaskRequest, pb::DoTaskResponse> DoTask{"DoTask", "/player/doTask.php",
                                                                     Cover::no};
// Easily taken for DoTask, but it has its own messages and Cover::yes.
inline constexpr Entry<pb::DoQuestRequest, pb::DoQuestResponse> DoQuest{
    "DoQuest", "/player/doQuest.php", Cover::yes};
// "Quset" stands in name and path alike, while the messages say Quest. A search for "RewardQuest"
// finds the types but not this constant.
inline constexpr Entry<pb::RewardQuestRequest, pb::RewardQuestResponse> RewardQuset{
    "RewardQuset", "/player/rewardQuset.php", Cover::yes};
inline constexpr Entry<pb::QuestUnlockRequest, pb::QuestUnlockResponse> QuestUnlock{
    "QuestUnlock", "/player/questUnlock.php", Cover::yes};
inline constexpr Entry<pb::QuitQuestRequest, pb::QuitQuestResponse> QuitQuest{
    "QuitQuest", "/player/quitQuest.php", Cover::yes};

// Arena
inline constexpr Entry<pb::CommonRequest, pb::ArenaPlayerListResponse> ArenaPlayerList{
    "ArenaPlayerList", "/player/arenaPlayerList.php", Cover::yes, Repeat::yes};
// Takes the same CommonRequest as ArenaPlayerList, and the answers are different types.
inline constexpr Entry<pb::CommonRequest, pb::ArenaRankListResponse> ArenaRankList{
    "ArenaRankList", "/player/arenaRankList.php", Cover::yes, Repeat::yes};
inline constexpr Entry<pb::ArenaStartFightRequest, pb::ArenaStartFightResponse> ArenaStartFight{
    "ArenaStartFight", "/player/arenaStartFight.php", Cover::yes};
// Ends what ArenaStartFight began, with Repeat::first as at the campaign's EndFight.
inline constexpr Entry<pb::ArenaEndFightRequest, pb::ArenaEndFightResponse> ArenaEndFight{
    "ArenaEndFight", "/player/arenaEndFight.php", Cover::yes, Repeat::first};
inline constexpr Entry<pb::ArenaResetTimeRequest, pb::ArenaResetTimeResponse> ArenaResetTime{
    "ArenaResetTime", "/player/arenaResetTime.php", Cover::yes};
// Lists what ArenaBuyScoreItem can buy. The messages of both speak of redeeming, not of score
// items.
inline constexpr Entry<pb::CommonRequest, pb::ArenaRedeemListResponse> ArenaScoreItemList{
    "ArenaScoreItemList", "/player/arenaScoreItemList.php", Cover::yes, Repeat::yes};
inline constexpr Entry<pb::ScoreRedeemRequest, pb::ScoreRedeemResponse> ArenaBuyScoreItem{
    "ArenaBuyScoreItem", "/player/arenaBuyScoreItem.php", Cover::yes};

// World boss
inline constexpr Entry<pb::CommonRequest, pb::WorldBossListResponse> WorldBossList{
    "WorldBossList", "/player/worldBossList.php", Cover::no, Repeat::yes};
// The messages call this ranking ExploitRankList, which is the name to look for in the protobuf
// types.
inline constexpr Entry<pb::ExploitRankListRequest, pb::ExploitRankListResponse> WorldBossRankList{
    "WorldBossRankList", "/player/worldBossRankList.php", Cover::no, Repeat::yes};
// Start and end of this fight have Cover::yes, while the two lists of the world boss have
// Cover::no.
inline constexpr Entry<pb::WorldBossStartFightRequest, pb::WorldBossStartFightResponse>
    WorldBossStartFight{"WorldBossStartFight", "/player/worldBossStartFight.php", Cover::yes};
inline constexpr Entry<pb::WorldBossEndFightRequest, pb::WorldBossEndFightResponse>
    WorldBossEndFight{"WorldBossEndFight", "/player/worldBossEndFight.php", Cover::yes,
                      Repeat::first};

// Camp battle
inline constexpr Entry<pb::CommonRequest, pb::HeavenGateIsHaveCampResponse> HeavenGateIsHaveCamp{
    "HeavenGateIsHaveCamp", "/player/heavenGateIsHaveCamp.php", Cover::yes, Repeat::yes};
// The camp battle goes by the name HeavenGate in constants, paths and messages. Signing up changes
// something and so lacks the Repeat::yes of the question before it.
inline constexpr Entry<pb::HeavenGateSignUpRequest, pb::HeavenGateSignUpResponse> HeavenGateSignUp{
    "HeavenGateSignUp", "/player/heavenGateSignUp.php", Cover::yes};
// Marked Repeat::yes like a lookup, although the name speaks of preparing. The fight itself begins
// with HeavenGateStartFight.
inline constexpr Entry<pb::HeavenGateFightPrepareRequest, pb::HeavenGateFightPrepareResponse>
    HeavenGateFightPrepare{"HeavenGateFightPrepare", "/player/heavenGateFightPrepare.php",
                           Cover::yes, Repeat::yes};
inline constexpr Entry<pb::HeavenGatePersonalRankingListRequest,
                       pb::HeavenGatePersonalRankingListResponse>
    HeavenGatePersonalRankingList{"HeavenGatePersonalRankingList",
                                  "/player/heavenGatePersonalRankingList.php", Cover::yes,
                                  Repeat::yes};
inline constexpr Entry<pb::HeavenGateAutoRequest, pb::HeavenGateAutoResponse> HeavenGateAuto{
    "HeavenGateAuto", "/player/heavenGateAuto.php", Cover::yes};
inline constexpr Entry<pb::HeavenGateSpeedUpRequest, pb::HeavenGateSpeedUpResponse>
    HeavenGateSpeedUp{"HeavenGateSpeedUp", "/player/heavenGateSpeedUp.php", Cover::yes};
inline constexpr Entry<pb::HeavenGateStartFightRequest, pb::HeavenGateStartFightResponse>
    HeavenGateStartFight{"HeavenGateStartFight", "/player/heavenGateStartFight.php", Cover::yes};
inline constexpr Entry<pb::HeavenGateEndFightRequest, pb::HeavenGateEndFightResponse>
    HeavenGateEndFight{"HeavenGateEndFight", "/player/heavenGateEndFight.php", Cover::yes,
                       Repeat::first};

// Tower ladder
inline constexpr Entry<pb::HeavenRushTowerRankListRequest, pb::HeavenRushTowerRankListResponse>
    HeavenRushTowerRankList{"HeavenRushTowerRankList", "/player/heavenRushTowerRankList.php",
                            Cover::yes, Repeat::yes};
// Borrows the messages of HeavenRushTowerMatch, so a change to the opponent list affects the
// history too.
inline constexpr Entry<pb::HeavenRushTowerGetOpponentListRequest,
                       pb::HeavenRushTowerGetOpponentListResponse>
    HeavenRushTowerBattleHistory{"HeavenRushTowerBattleHistory",
                                 "/player/heavenRushTowerBattleHistory.php", Cover::yes,
                                 Repeat::yes};
// Same types as the history above, but without Repeat::yes. Mixing up the two constants would
// compile.
inline constexpr Entry<pb::HeavenRushTowerGetOpponentListRequest,
                       pb::HeavenRushTowerGetOpponentListResponse>
    HeavenRushTowerMatch{"HeavenRushTowerMatch", "/player/heavenRushTowerMatch.php", Cover::yes};
inline constexpr Entry<pb::HeavenRushTowerStartFightRequest, pb::HeavenRushTowerStartFightResponse>
    HeavenRushTowerStartFight{"HeavenRushTowerStartFight", "/player/heavenRushTowerStartFight.php",
                              Cover::yes};
inline constexpr Entry<pb::HeavenRushTowerEndFightRequest, pb::HeavenRushTowerEndFightResponse>
    HeavenRushTowerEndFight{"HeavenRushTowerEndFight", "/player/heavenRushTowerEndFight.php",
                            Cover::yes, Repeat::first};
// A purchase within the tower ladder, with its own messages. The shop's FastBuy is a different
// operation.
inline constexpr Entry<pb::HeavenRushTowerQuickPurchaseRequest,
                       pb::HeavenRushTowerQuickPurchaseResponse>
    HeavenRushTowerQuickPurchase{"HeavenRushTowerQuickPurchase",
                                 "/player/heavenRushTowerQuickPurchase.php", Cover::yes};
inline constexpr Entry<pb::CommonRequest, pb::HeavenRushTowerGetHonorShopGoodsListResponse>
    HeavenRushTowerGetHonorShopGoodsList{"HeavenRushTowerGetHonorShopGoodsList",
                                         "/player/heavenRushTowerGetHonorShopGoodsList.php",
                                         Cover::yes, Repeat::yes};
// The counterpart of the list above: that one shows the goods and may be repeated, this one trades
// for them and isn't marked so.
inline constexpr Entry<pb::HeavenRushTowerExchangeHonorShopGoodsRequest,
                       pb::HeavenRushTowerExchangeHonorShopGoodsResponse>
    HeavenRushTowerExchangeHonorShopGoods{"HeavenRushTowerExchangeHonorShopGoods",
                                          "/player/heavenRushTowerExchangeHonorShopGoods.php",
                                          Cover::yes};

// Goddesses and runes
inline constexpr Entry<pb::CommonRequest, pb::GoddessListResponse> GoddessList{
    "GoddessList", "/player/goddessList.php", Cover::yes, Repeat::yes};
// GoddessSummon and GoddessForm use the same two message types. This is the only lookup of the
// three and the only one with Repeat::yes.
inline constexpr Entry<pb::GoddessInfoRequest, pb::GoddessInfoResponse> GoddessInfo{
    "GoddessInfo", "/player/goddessInfo.php", Cover::yes, Repeat::yes};
// Since the request type is that of GoddessInfo, nothing but the path turns the question into a
// summoning.
inline constexpr Entry<pb::GoddessInfoRequest, pb::GoddessInfoResponse> GoddessSummon{
    "GoddessSummon", "/player/goddessSummon.php", Cover::yes};
inline constexpr Entry<pb::GoddessAutoRequest, pb::GoddessAutoResponse> GoddessAuto{
    "GoddessAuto", "/player/goddessAuto.php", Cover::yes};
// The third user of the GoddessInfo messages. A field needed only here would show up in the other
// two as well.
inline constexpr Entry<pb::GoddessInfoRequest, pb::GoddessInfoResponse> GoddessForm{
    "GoddessForm", "/player/goddessForm.php", Cover::yes};
inline constexpr Entry<pb::CommonRequest, pb::GoddessLoveListResponse> GoddessLoveList{
    "GoddessLoveList", "/player/goddessLoveList.php", Cover::yes, Repeat::yes};
inline constexpr Entry<pb::GoddessLoveRequest, pb::GoddessLoveResponse> GoddessLove{
    "GoddessLove", "/player/goddessLove.php", Cover::yes};
inline constexpr Entry<pb::CommonRequest, pb::RuneListResponse> RuneList{
    "RuneList", "/player/runeList.php", Cover::yes, Repeat::yes};
// Answers with a mere CommonResponse, while RuneAutoWear has a response type of its own. The two
// answers can't be handled by the same code.
inline constexpr Entry<pb::RuneWearRequest, pb::CommonResponse> RuneWear{
    "RuneWear", "/player/runeWear.php", Cover::yes};
inline constexpr Entry<pb::RuneAutoWearRequest, pb::RuneAutoWearResponse> RuneAutoWear{
    "RuneAutoWear", "/player/runeAutoWear.php", Cover::yes};
inline constexpr Entry<pb::RuneRequest, pb::RuneResponse> RuneUpgrade{
    "RuneUpgrade", "/player/runeUpgrade.php", Cover::yes};
// Shares both message types with RuneUpgrade. The compiler can't tell them apart, so check the
// constant with care wherever a rune is sent.
inline constexpr Entry<pb::RuneRequest, pb::RuneResponse> RuneResolve{
    "RuneResolve", "/player/runeResolve.php", Cover::yes};
inline constexpr Entry<pb::PieceAutoRequest, pb::PieceAutoResponse> PieceAuto{
    "PieceAuto", "/player/pieceAuto.php", Cover::yes};

// Pets
inline constexpr Entry<pb::CommonRequest, pb::PetListResponse> PetAndItemList{
    "PetAndItemList", "/player/petAndItemList.php", Cover::yes, Repeat::yes};
// The answer is a list type, and the request is the common one with no type of its own for a
// single pet.
inline constexpr Entry<pb::CommonRequest, pb::PetDetailListResponse> PetDetaile{
    "PetDetaile", "/player/petDetaile.php", Cover::yes, Repeat::yes};
inline constexpr Entry<pb::PetFeedRequest, pb::PetFeedResponse> PetFeed{
    "PetFeed", "/player/petFeed.php", Cover::yes};
// Has the flags of a lookup, Cover::no and Repeat::yes, unlike feeding, summoning and upgrading in
// this group.
inline constexpr Entry<pb::PetMoodRecoveryRequest, pb::PetMoodRecoveryResponse> PetMoodRecovery{
    "PetMoodRecovery", "/player/petMoodRecovery.php", Cover::no, Repeat::yes};
inline constexpr Entry<pb::PetSummonRequest, pb::PetSummonResponse> PetSummon{
    "PetSummon", "/player/petSummon.php", Cover::yes};
// According to its messages this upgrades a pet's skill, not the pet. The capital G is in the path
// too.
inline constexpr Entry<pb::PetSkillUpgradeRequest, pb::PetSkillUpgradeResponse> PetUpGrade{
    "PetUpGrade", "/player/petUpGrade.php", Cover::yes};

// Shop and recharge
inline constexpr Entry<pb::CommonRequest, pb::StorePromotionListResponse> ShopPromotionList{
    "ShopPromotionList", "/player/shopPromotionList.php", Cover::yes, Repeat::yes};
inline constexpr Entry<pb::CommonRequest, pb::StoreEquipListResponse> ShopEquipList{
    "ShopEquipList", "/player/shopEquipList.php", Cover::yes, Repeat::yes};
inline constexpr Entry<pb::CommonRequest, pb::StoreItemListResponse> ShopItemList{
    "ShopItemList", "/player/shopItemList.php", Cover::yes, Repeat::yes};
// "Book" has a capital in name and path but not in the response type.
inline constexpr Entry<pb::CommonRequest, pb::StoreSkillbookListResponse> ShopSkillBookList{
    "ShopSkillBookList", "/player/shopSkillBookList.php", Cover::yes, Repeat::yes};
inline constexpr Entry<pb::CommonRequest, pb::StoreVipGiftListResponse> ShopVIPGiftList{
    "ShopVIPGiftList", "/player/shopVIPGiftList.php", Cover::yes, Repeat::yes};
// The five lists above have one entry each, but buying from the shop has only this one.
inline constexpr Entry<pb::StorePurchaseRequest, pb::StorePurchaseResponse> ShopPurchase{
    "ShopPurchase", "/player/shopPurchase.php", Cover::yes};
// Lists offers and buys nothing, as the types and Repeat::yes show.
inline constexpr Entry<pb::QuickPurchaseListRequest, pb::QuickPurchaseListResponse> FastBuy{
    "FastBuy", "/player/fastBuy.php", Cover::yes, Repeat::yes};
// Also a lookup in spite of its name: it answers with the products. The purchase begins with
// PurchaseDiamond.
inline constexpr Entry<pb::CommonRequest, pb::ProductListResponse> RechargeDiamond{
    "RechargeDiamond", "/player/rechargeDiamond.php", Cover::yes, Repeat::yes};
inline constexpr Entry<pb::ProductPurchaseRequest, pb::ProductPurchaseResponse> PurchaseDiamond{
    "PurchaseDiamond", "/player/purchaseDiamond.php", Cover::yes};
// A step of its own beside PurchaseDiamond, with a different request and only a CommonResponse as
// the answer.
inline constexpr Entry<pb::ValidatePurchaseRequest, pb::CommonResponse> PurchaseValidate{
    "PurchaseValidate", "/player/purchaseValidate.php", Cover::yes};

// Lottery, activities, mail
inline constexpr Entry<pb::CommonRequest, pb::LotteryListResponse> LotListQuest{
    "LotListQuest", "/player/lotListQuest.php", Cover::yes, Repeat::yes};
// Draws from the lottery, as its messages say, and has nothing to do with the quests above. The
// matching lookup is LotListQuest.
inline constexpr Entry<pb::DrawLotteryRequest, pb::DrawLotteryResponse> LotteryQuest{
    "LotteryQuest", "/player/lotteryQuest.php", Cover::yes};
// What can be asked for is numbered in rules/Activities.hpp, where untilOnlineGift is 1.
inline constexpr Entry<pb::ActivityInfoRequest, pb::ActivityInfoResponse> ActivityInfo{
    "ActivityInfo", "/player/activityInfo.php", Cover::no, Repeat::yes};
// The messages are those of a login reward, which the name doesn't tell.
inline constexpr Entry<pb::RewardLoginRequest, pb::RewardLoginResponse> ActivityPB{
    "ActivityPB", "/player/activityPB.php", Cover::yes};
inline constexpr Entry<pb::CommonRequest, pb::ShowMailResponse> ShowMail{
    "ShowMail", "/player/showMail.php", Cover::yes, Repeat::yes};
inline constexpr Entry<pb::HandleMailRequest, pb::CommonResponse> HandleMail{
    "HandleMail", "/player/handleMail.php", Cover::yes};
inline constexpr Entry<pb::RewardRequest, pb::RewardResponse> GetReward{
    "GetReward", "/player/getReward.php", Cover::yes};
// The two message types begin with a small letter, unlike the others in this table.
inline constexpr Entry<pb::cdkeyRequest, pb::cdkeyResponse> Cdkey{"Cdkey", "/player/cdkey.php",
                                                                  Cover::yes};

// Every operation of this table.
// clang-format off
inline constexpr const Operation* all[] = {
    &HotUpdate, &Notice, &SnsLogin, &ListServer, &UserRegister, &UserRegisterToken,
    &BindAccount, &BindCellphoneNum, &GetBindCellphoneNum, &ChangePassword, &ListRole,
    &LoginRole, &RegisterRole, &PlayerInfo, &PlayerInfoExt, &PlayerBagInfo, &PlayerChapterInfo,
    &PlayerCityPlayer, &PlayerGuide, &PlayerTutorial, &BroadCast, &ListStages,
    &GetSectionDetail, &StartFight, &EndFight, &SectionSweep, &EnergyLack, &CityList,
    &UnlockCity, &FloorList, &SlaveList, &HeavenEndless, &HeavenEndlessStartFight,
    &HeavenEndlessEndFight, &HeavenEndlessRevive, &HeavenEndlessBuyChallengeTime,
    &HeavenEndlessReward, &CardStarList, &CardStarUpgrade, &CardSoulCompose, &CardSkillList,
    &CardSkillDetail, &SkillUnlock, &SkillUpgrade, &ExperienceUse, &TroupList, &CardRequest,
    &EqpRequest, &ItemRequest, &SkillRequest, &SellItemRequest, &UseItemRequest, &EqpIntensify,
    &EqpDetaile, &EqpStren, &EqpAutoStren, &EquipWear, &QuestList, &QuestDetail, &AcceptQuest,
    &DoTask, &DoQuest, &RewardQuset, &QuestUnlock, &QuitQuest, &ArenaPlayerList, &ArenaRankList,
    &ArenaStartFight, &ArenaEndFight, &ArenaResetTime, &ArenaScoreItemList, &ArenaBuyScoreItem,
    &WorldBossList, &WorldBossRankList, &WorldBossStartFight, &WorldBossEndFight,
    &HeavenGateIsHaveCamp, &HeavenGateSignUp, &HeavenGateFightPrepare,
    &HeavenGatePersonalRankingList, &HeavenGateAuto, &HeavenGateSpeedUp, &HeavenGateStartFight,
    &HeavenGateEndFight, &HeavenRushTowerRankList, &HeavenRushTowerBattleHistory,
    &HeavenRushTowerMatch, &HeavenRushTowerStartFight, &HeavenRushTowerEndFight,
    &HeavenRushTowerQuickPurchase, &HeavenRushTowerGetHonorShopGoodsList,
    &HeavenRushTowerExchangeHonorShopGoods, &GoddessList, &GoddessInfo, &GoddessSummon,
    &GoddessAuto, &GoddessForm, &GoddessLoveList, &GoddessLove, &RuneList, &RuneWear,
    &RuneAutoWear, &RuneUpgrade, &RuneResolve, &PieceAuto, &PetAndItemList, &PetDetaile,
    &PetFeed, &PetMoodRecovery, &PetSummon, &PetUpGrade, &ShopPromotionList, &ShopEquipList,
    &ShopItemList, &ShopSkillBookList, &ShopVIPGiftList, &ShopPurchase, &FastBuy,
    &RechargeDiamond, &PurchaseDiamond, &PurchaseValidate, &LotListQuest, &LotteryQuest,
    &ActivityInfo, &ActivityPB, &ShowMail, &HandleMail, &GetReward, &Cdkey,
};
// clang-format on

} // namespace api
