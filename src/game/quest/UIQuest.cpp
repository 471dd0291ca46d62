/*
 * Shows one quest, or a person's muttered line, as a dialogue that taps carry forward.
 * updateQuestUIData asks for the quest, then sets nowQuestID, questStateMark, stringDialog and
 * dialogJS, from which the speaker, the text and the buttons are drawn. Accepting, paying and
 * claiming send their requests with an answer made by redrawAfter; after the first two the quest
 * is asked for and drawn again, while a claim ends in celebrate, which closes the panel and tells
 * the city. wanted names the quest asked for last, so that a late answer for another one is
 * dropped.
 */
#include "game/quest/UIQuest.hpp"

#include "engine/Armature.hpp"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/common/PublicApi.hpp"
#include "game/guide/Guides.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Goods.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/Portraits.hpp"
#include "game/player/SlaveManager.hpp"
#include "game/quest/QuestManager.hpp"
#include "game/quest/QuestRequests.hpp"
#include "game/scenes/UIRichText.hpp"
#include "rules/definitions/SceneNpc.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <map>

using Type = pb::DefineQuestItem;

static constexpr int rewardPlaces = 5;
static constexpr float betweenRewards = 92;
static constexpr int lastWithoutPay = 7; // quests of higher levels can be finished for diamonds

namespace {
struct StateLook
{
    const char* text;
    Color color;
    QuestStep step;
};
} // namespace
// A state without an entry, such as NOTEXECUT, is one with which nothing can be done:
// updateQuestUIData closes the panel for it and updateTAsk does nothing. updateQuestUI relies on
// that check, since its at() would throw.
static const std::map<QuestState, StateLook> looks{
    {QuestState::ISUNLOCK, {"未解锁", {149, 149, 149}, QuestStep::fresh}},
    {QuestState::CANACCEPT, {"新任务", {255, 253, 106}, QuestStep::fresh}},
    {QuestState::INPROCESS, {"进行ing", {106, 222, 255}, QuestStep::inProgress}},
    {QuestState::CANREWARD, {"完成", {100, 219, 51}, QuestStep::done}},
};
// Read with at(), so a quest of a type that has no entry here throws when it is drawn.
static const std::map<int, const char*> types{{Type::TYPE_THROWAWAY, "剧情任务"},
                                              {Type::TYPE_DAILY, "每日任务"},
                                              {Type::TYPE_PERIOD, "活动任务"}};

UIQuest::UIQuest(City city) : Screen("UIQuest.ExportJson"), city_(std::move(city))
{
    // Hidden until somebody opens it; goOn later takes visible() as a sign that the panel is in
    // use again.
    hide();
    get<Image>("hero_tx").setPicture(loop().pictures.file(
        getHeroIconPath(app.SlaveManager->getHeroModelID(), heroIconType::half)));
    get<Widget>("Panel_65").onTap([this] { _Exit(); });
    get<Button>("c_btn_quest").onTap([this] { accept(); });
    get<Button>("cash_btn_quest").onTap([this] { pay(); });
    get<Button>("reward_btn_quest").onTap([this] { claim(); });
}

// --- Drawing

void UIQuest::updateQuestUIData(int quest, Then<> drawn)
{
    // Set before the request goes out. If quest 5 is asked for and then quest 7, the answer for 5
    // finds 7 here and leaves the panel alone; its drawn is not called.
    wanted = quest;
    PublicApi::Send_Quest_Detail(quest, {this, [this, quest, drawn](bool) {
                                             if (wanted != quest) return; // another has the word
                                             // Changed only with the answer, so until then the
                                             // buttons still act on the quest that is in view. The
                                             // answer's bool is ignored: after a refusal the quest
                                             // is drawn from what is already known of it.
                                             nowQuestID = quest;
                                             questStateMark = app.quests().getQuestState(quest);
                                             if (looks.contains(questStateMark)) {
                                                 updateQuestUI();
                                                 return drawn();
                                             }
                                             TOGUIDEBYTOUCH(GuidePhase::tapped);
                                             city_.exitScene();
                                             PublicApi::setErrorNoticeMessage("任务失效");
                                         }});
}

void UIQuest::updateQuestUI()
{
    const StateLook& look = looks.at(questStateMark);
    const int type = app.quests().getQuestType(nowQuestID).value_or(Type::TYPE_THROWAWAY);
    get<Label>("quest_name").setText(app.quests().getQuestName(nowQuestID));
    get<Label>("quest_type").setText(types.at(type));
    get<Label>("quest_state").setText(look.text);
    get<Label>("quest_state").setColor(look.color);
    get<Label>("cash_num").setText(std::to_string(app.quests().getQuestCash(nowQuestID)));
    get("Image_7").setVisible(true);
    showRewards(app.quests().getQuestRewardList(nowQuestID));
    showSpeaker(app.quests().getSceneNPCIcon(nowQuestID),
                app.quests().getSceneNPCModel(nowQuestID));

    // Of one that has been accepted, only the end is told again.
    stringDialog = app.quests().getDialog(nowQuestID);
    // With 4 lines it starts at index 2, so the last two are told. The size is checked first
    // because size() - 2 is unsigned and would wrap round for a single line.
    const bool known = questStateMark == QuestState::INPROCESS && stringDialog.size() > 1;
    dialogJS = known ? stringDialog.size() - 2 : 0;
    updateQuestString();
}

void UIQuest::showRewards(const std::vector<define::Reward>& rewards)
{
    const int count = std::min(rewardPlaces, static_cast<int>(rewards.size()));
    const float middle = get("Image_7").size().width / 2;
    for (int i = 0; i < rewardPlaces; ++i) {
        auto& cell = get<Widget>(fmt::format("kuang_{}", i + 1));
        cell.setVisible(i < count);
        if (i >= count) continue;
        const define::Reward& reward = rewards[static_cast<std::size_t>(i)];
        showGoods(cell, Goods::reward(reward.type, reward.id, reward.num));
        // Centres the row whatever its length: 3 rewards stand at -92, 0 and 92 from the middle, 2
        // at -46 and 46. Rewards beyond the fifth are not shown.
        const float fromMiddle = static_cast<float>(i) - static_cast<float>(count - 1) / 2;
        cell.setPosition(middle + fromMiddle * betweenRewards, cell.y());
    }
}

// Some are drawn off their middle.
void UIQuest::showSpeaker(const std::string& picture, const std::string& model)
{
    static const std::map<std::string, float> places{
        {"hero_003", 344.f}, {"hero_005", 330.f}, {"hero_027", 330.f}};
    const auto place = places.find(model);
    auto& portrait = get<Image>("npc_tx");
    // Without a picture the portrait of the previous speaker stays.
    if (!picture.empty()) portrait.setPicture(loop().pictures.file(picture));
    portrait.setPosition(place == places.end() ? 314.f : place->second, portrait.y());
}

// Draws the line at dialogJS, which must lie within stringDialog, or at() throws. The buttons
// follow each time, because some depend on whether this is the last line.
void UIQuest::updateQuestString()
{
    const bool heroSpeaks = dialogJS % 2 == 1;
    get("hero_tx").setVisible(heroSpeaks);
    get("npc_tx").setVisible(!heroSpeaks);

    auto& place = get("dialog");
    place.removeAllChildren();
    constexpr int letters = 26;
    constexpr float lineGap = 18;
    auto& text =
        place.add(make<UIRichText>(stringDialog.at(dialogJS), letters, place.size(), lineGap));
    text.setPosition(place.size().width / 2, place.size().height / 2);
    updateBtnStates();
}

void UIQuest::updateBtnStates()
{
    const QuestInfo* const quest = app.quests().getQuestDataByID(nowQuestID);
    const bool last = dialogJS + 1 == stringDialog.size();
    const bool inProcess = questStateMark == QuestState::INPROCESS;
    const bool forSale = last && quest && quest->define.accept_lv > lastWithoutPay;
    const bool story = app.quests().getQuestType(nowQuestID) == Type::TYPE_THROWAWAY;
    const bool unlocks = questStateMark == QuestState::ISUNLOCK && !story;
    // Level 8, in process, 4 lines: the panel opens at index 2 with btn_iknow alone; a tap leads
    // to index 3, the last, where the pay button and btn_go take its place. At level 7 btn_iknow
    // stays. A dialogue of one line never offers payment, as dialogJS is 0 there. Quests of the
    // story can be finished for diamonds but not unlocked.
    const bool pays = forSale && dialogJS > 0 && (inProcess || unlocks);
    get("c_btn_quest").setVisible(questStateMark == QuestState::CANACCEPT);
    get("reward_btn_quest").setVisible(questStateMark == QuestState::CANREWARD);
    get("cash_btn_quest").setVisible(pays);
    get("btn_go").setVisible(forSale && inProcess);
    get("btn_iknow").setVisible(inProcess && !pays);
    get<Label>("btn_iknow").setText(last ? "知道了" : "点击继续");
    if (pays && inProcess && nowQuestID == app.quests().getCurrentMainQuestID())
        toGuide("Quest", 1, {.Layer = this});
}

void UIQuest::updateNormalQuestUI(const define::SceneNpc& person)
{
    constexpr int lines = 3;
    static int chatter = 1; // they take turns, whoever it is
    chatter = chatter % lines + 1;
    // Clearing wanted makes a late answer for an earlier quest fall through, so it cannot
    // overwrite the muttering. With NOTEXECUT none of the quest buttons is shown.
    nowQuestID = wanted = 0;
    questStateMark = QuestState::NOTEXECUT;
    const std::string* const line = person.dialog.find(chatter);
    // A missing line becomes an empty one, so that there is still something at index 0 to draw.
    stringDialog = {line ? *line : ""};
    dialogJS = 0;
    get<Label>("quest_name").setText(person.name);
    get<Label>("quest_type").setText("");
    get<Label>("quest_state").setText("");
    get("Image_7").setVisible(false);
    // The prefix is cut by its length: "hero_003" gives "003". A model shorter than the prefix
    // makes substr throw.
    showSpeaker(
        getHeroIconPath(person.model.substr(std::string_view("hero_").size()), heroIconType::half),
        person.model);
    updateQuestString();
}

void UIQuest::updateTAsk() const
{
    if (const auto look = looks.find(questStateMark); look != looks.end())
        ::updateTAsk(nowQuestID, look->second.step);
}

// --- Touches

// On to the next line. One who has only been asked hears no more until he accepts.
void UIQuest::_Exit()
{
    TOGUIDEBYTOUCH(GuidePhase::tapped);
    const bool asked = questStateMark == QuestState::CANACCEPT;
    if (!asked && dialogJS + 1 < stringDialog.size()) {
        ++dialogJS;
        updateQuestString();
        return TOGUIDEBYTOUCH(GuidePhase::arrived);
    }
    // Must leave this panel alive, as its state and quest are read right after.
    city_.exitScene();
    if (questStateMark != QuestState::INPROCESS) return;
    constexpr int shownByTutorial[]{10003, 10005, 10006};
    // During the tutorial the guide leads on with these quests by itself, so updateTAsk is left
    // out.
    if (isDoNowHand() && std::ranges::count(shownByTutorial, nowQuestID))
        TOGUIDEBYTOUCH(GuidePhase::arrived);
    else
        updateTAsk();
}

// A button goes when it is pressed, and comes back if the server refuses.
Then<bool> UIQuest::redrawAfter(const char* button, std::function<void()> agreed)
{
    get(button).setVisible(false);
    // Keeps the quest for which the button was pressed, as another may be in view when the answer
    // comes. When the server agrees, showing the right buttons again is left to agreed.
    return {this, [this, agreed, quest = nowQuestID](bool yes) {
                if (yes) return agreed();
                updateBtnStates();
                lookAgain(quest);
            }};
}

// Perhaps there is something else to be done with it by now, since another day has begun.
void UIQuest::lookAgain(int quest)
{
    const int type = app.quests().getQuestType(quest).value_or(Type::TYPE_THROWAWAY);
    PublicApi::Send_Quest_List(type, {this, [this, quest](bool) {
                                          // Draws again only if the same quest is still wanted and
                                          // its state is no longer the one in view; otherwise the
                                          // buttons just restored are right.
                                          if (wanted == quest &&
                                              app.quests().getQuestState(quest) != questStateMark)
                                              updateQuestUIData(quest);
                                      }});
}

void UIQuest::accept()
{
    TOGUIDEBYTOUCH(GuidePhase::tapped);
    PublicApi::Send_Quest_Accept(
        nowQuestID, redrawAfter("c_btn_quest", [this, quest = nowQuestID] {
            // The guide goes on only when the accepted quest has been drawn, not as soon as the
            // server agrees.
            updateQuestUIData(quest, {this, [] { TOGUIDEBYTOUCH(GuidePhase::arrived); }});
        }));
}

void UIQuest::pay()
{
    const int price = app.quests().getQuestCash(nowQuestID);
    // Checked before redrawAfter hides the button, so it stays for another try. Exactly the price
    // is enough.
    if (price > app.GameSession->getPlayerInfo().cash)
        return PublicApi::setErrorNoticeMessage("钻石不足");
    const auto then =
        redrawAfter("cash_btn_quest", [this, quest = nowQuestID] { updateQuestUIData(quest); });
    // The button shows for locked quests and for those in process, so the other branch finishes
    // one at once.
    if (questStateMark == QuestState::ISUNLOCK)
        PublicApi::Send_Quest_Unlock(nowQuestID, price, then);
    else
        PublicApi::Send_Quest_Do(nowQuestID, price, then);
}

void UIQuest::claim()
{
    TOGUIDEBYTOUCH(GuidePhase::tapped);
    PublicApi::Send_Quest_Reward(
        nowQuestID,
        redrawAfter("reward_btn_quest", [this, quest = nowQuestID] { celebrate(quest); }));
}

void UIQuest::celebrate(int quest)
{
    questStateMark = QuestState::NOTEXECUT; // whoever listens on finds nothing more to claim
    const int type = app.quests().getQuestType(quest).value_or(0);
    if (type == Type::TYPE_THROWAWAY) return goOn(quest);
    const auto close = [this, quest](bool) {
        questRewardCallBack(quest);
        // What it was worth may have opened the next one of the story.
        if (const auto story = app.quests().getCurrentMainQuestID())
            PublicApi::Send_Quest_Detail(*story, {});
    };
    // Quests of a period have their list fetched before the panel closes, and it closes even if
    // that fails. Others close at once.
    if (type == Type::TYPE_PERIOD)
        PublicApi::Send_Quest_List(type, {this, close});
    else
        close(true);
}

// Quests of the story end with fireworks and lead to the next one.
void UIQuest::goOn(int quest)
{
    constexpr double seconds = 0.5;
    loop().armatures.load("effect/shengli/shengli.ExportJson");
    auto& fireworks = add(make<Armature>("shengli"), 100);
    fireworks.setPosition(300, 300);
    fireworks.setScale(2);
    fireworks.play("yanhua");
    fireworks.run(sequence(delay(seconds), removeSelf()));
    // Runs after the reward messages. Without a next quest nothing matches and nobody is led on.
    const auto leadOn = [this] {
        const auto next = app.quests().getCurrentMainQuestID();
        constexpr int shownByTutorial[]{10003, 10008};
        if (isDoNowHand() && std::ranges::count(shownByTutorial, next))
            TOGUIDEBYTOUCH(GuidePhase::arrived);
        else if (next && !visible()) // else he has touched somebody meanwhile
            city_.progressQuest(*next);
    };
    // As long as the fireworks last, so the panel closes when they end.
    after(seconds, [this, quest, leadOn] {
        questRewardCallBack(quest);
        PublicApi::afterRewardMessage({this, leadOn});
    });
}

// Takes the quest as an argument because nowQuestID may have moved on while an answer or the
// fireworks were awaited.
void UIQuest::questRewardCallBack(int quest)
{
    city_.exitScene();
    city_.rewardSpScene(quest);
}
