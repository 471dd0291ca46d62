/*
 * Shows one skill with the price of its next step and sends the request to learn it.
 * updateSecondGradeSkillUI copies the step into step_, and the prices, the refusals and the
 * request all work from that copy. It therefore has to run before a button can be used. After a
 * successful step the panel asks for the new prices through refresh_, then draws itself again, or
 * closes if there is no further step. The lock in the SkillManager keeps a second touch from
 * paying twice.
 */
#include "game/heroes/UISkillAtt.hpp"

#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/guide/Guides.hpp"
#include "game/heroes/HeroRequests.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Gates.hpp"
#include "game/pieces/Looks.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/pieces/SkillCell.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/SkillManager.hpp"
#include "game/player/SlaveManager.hpp"

#include <fmt/format.h>

#include <algorithm>

static constexpr const char* coinButton = "jiesuo_jb";
static constexpr const char* diamondButton = "jiesuo_zs";
static constexpr const char* booksMissing = "材料不足";

static SkillManager& skills()
{
    return app.GameSession->getSkillManager();
}

// Two quests lead through here, and the first use of the feature.
static void guide(int step, Screen& panel)
{
    // The feature's own guide counts one behind the quests: their step 4 is its step 3.
    QuestGuideDo(121, step, panel);
    QuestGuideDo(106, step, panel);
    toGuide("main_skill_icon", step - 1, {.Layer = &panel});
}

UISkillAtt::UISkillAtt(int card_type, int index, Refresh refresh)
    : Screen("UISkill_Att.ExportJson"),
      card_type_(card_type),
      index_(index),
      refresh_(std::move(refresh)),
      books_(*this)
{
    get<Button>("att_close").onTap([this] { exit(); });
    get<Button>(coinButton).onTap([this] { study("coin"); });
    get<Button>(diamondButton).onTap([this] { study("cash"); });
    for (const char* const button : {"att_close", coinButton, diamondButton})
        get<Button>(button).onPress([this](Press press, const Touch&) {
            if (press == Press::began) QuestGuideDo(*this);
        });
}

const SkillDetail* UISkillAtt::nextStep(int card_type, int index)
{
    // Null if the hero, the slot or its step isn't known. The pointer leads into the
    // SkillManager's own data, so take a copy of what has to last.
    SkillManager::Skills* const known = skills().getSkillDetail(card_type);
    const SkillManager::Slot* const slot = known ? known->slot(index) : nullptr;
    return slot && slot->define ? &*slot->define : nullptr;
}

void UISkillAtt::exit()
{
    // The opener is fetched while this screen is still open; the guide then goes on in the list
    // with step 5.
    Screen* const list = opener();
    Screen::exit();
    if (list) guide(5, *list);
}

// --- What is seen

void UISkillAtt::updateSecondGradeSkillUI()
{
    // Indexes run through all kinds: 1 to 4 are active, 5 and 6 automatic, and those above
    // passive.
    const SkillKind kind = index_ <= 4   ? SkillKind::active
                           : index_ <= 6 ? SkillKind::automatic
                                         : SkillKind::passive;
    showSkill(get<Widget>("skill_di"), kind,
              *app.SlaveManager->cardList.at(card_type_).skill.slot(index_));
    parseDetailData();
}

void UISkillAtt::parseDetailData()
{
    // Nothing is checked here. The caller must know from a yes of the refresh that the slot and
    // its next step exist.
    const SkillData& skill = *skills().getSkillDetail(card_type_)->slot(index_)->info;
    get<Label>("att_skill_ms").setText(skill.getSKillDescription());
    get<Label>("att_skill_ms_next").setText(skill.getSKillNextDescription());

    // The order matters: showPrice asks refusal, which needs both step_ and the books from this
    // call. Otherwise the buttons would be coloured by the step before.
    step_ = *nextStep(card_type_, index_);
    books_.show(step_->books);
    const std::string action = step_->is_unlocked ? "升级" : "解锁";
    get<Label>("layer_name").setText(action + "技能");
    showPrice(coinButton, action, step_->coin, "coin");
    showPrice(diamondButton, "快速" + action, step_->cash, "cash");
}

// What can't be paid is grey, and says why when it is pressed.
void UISkillAtt::showPrice(const char* button, const std::string& action, int price,
                           const std::string& payType)
{
    auto& view = get<Button>(button);
    view.get<Label>("name").setText(action);
    view.get<Label>("price").setText(getnumformat(price));
    view.setLook(refusal(payType).empty() ? Look::plain : Look::grey);
    if (step_->level >= highestSkillLevel) PublicApi::hidePrice(view, "name");
}

// --- Learning

// Why the next step can't be paid this way, as the player is told; nothing if it can.
std::string UISkillAtt::refusal(const std::string& payType) const
{
    // The stricter of the two levels counts: with an unlock_level of 10 and an upgrade_level of 0
    // the hero must have reached 10.
    const int level = std::max(step_->unlock_level, step_->upgrade_level);
    if (app.player().cardOf(card_type_)->level < level)
        return PublicApi::levelMessage(level, (step_->is_unlocked ? "下一级" : "") +
                                                  app.SlaveManager->getSkillName(step_->skill_id));
    // The first reason found is the one told. Who lacks both coins and books hears of the coins,
    // and books are not asked for when paying with diamonds.
    if (payType == "cash" && app.player().cash < step_->cash) return "钻石不足";
    if (payType == "coin" && app.player().coin < step_->coin) return "金币不足";
    if (payType == "coin" && !books_.enough()) return booksMissing;
    if (step_->level >= highestSkillLevel) return "已达到等级上限";
    return {};
}

void UISkillAtt::study(const std::string& payType)
{
    // Returns while an earlier request still holds the lock.
    if (!skills().getCanSkillUnlock()) return fmt::print("点击太快了\n");
    if (const std::string why = refusal(payType); !why.empty()) {
        PublicApi::setErrorNoticeMessage(why);
        // Compares the text itself, so refusal has to give booksMissing unchanged. The books have
        // a missing one to point at only in this case.
        if (why == booksMissing) books_.pointAtMissing();
        return;
    }
    const Gate& gate = step_->is_unlocked ? gates::skillUpgrade : gates::skillUnlock;
    if (!gate.passes()) return;

    // Set only when nothing can turn the touch down any more, since the returns above don't lift
    // it. UISkill::sendSkillDetail does so when it has its answer.
    skills().setCanSkillUnlock(false);
    // The cost is the one the player was shown, in the currency of the button. It has to match the
    // server's, which takes another price as a no.
    const PublicApi::SkillStep step{payType,    app.player().cardOf(card_type_)->id,
                                    card_type_, step_->skill_id,
                                    index_,     payType == "coin" ? step_->coin : step_->cash};
    const Then<bool> then{this, [this](bool yes) {
                              if (yes) studied();
                          }};
    if (step_->is_unlocked)
        PublicApi::Send_Skill_Upgrade(step, step_->level, then);
    else
        PublicApi::Send_Skill_Unlock(step, then);
}

void UISkillAtt::studied()
{
    // step_ is still the step that was paid for, so a locked one here means that the skill has
    // just been unlocked.
    const bool unlocked = !step_->is_unlocked;
    PublicApi::setErrorNoticeMessage(unlocked ? "解锁成功" : "升级成功", "#WHEAT");
    if (unlocked) guide(4, *this);
    // On a yes step_ is replaced by the next step; on a no there is nothing left to show.
    refresh_({this, [this](bool yes) {
                  if (yes)
                      updateSecondGradeSkillUI();
                  else
                      exit();
              }});
}
