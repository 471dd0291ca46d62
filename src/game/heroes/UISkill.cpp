/*
 * Lists the heroes with their skills and opens a panel for the skill that is touched. The
 * constructor fixes the order of the rows and binds them through fillRow; showRow only draws, so
 * show can repeat it when another screen has closed. Opening a skill first makes sure that the
 * server has told the hero's prices on this visit, which asked_ remembers. The panel gets
 * sendSkillDetail as its way to ask again after a skill has been learnt. Quests are led from the
 * list to the skill and on into the panel.
 */
#include "game/heroes/UISkill.hpp"

#include "engine/Button.hpp"
#include "engine/Slider.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/bag/BagRequests.hpp"
#include "game/guide/Guides.hpp"
#include "game/heroes/HeroRequests.hpp"
#include "game/heroes/UISkillAtt.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Help.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/SkillCell.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/SkillManager.hpp"
#include "game/player/SlaveManager.hpp"
#include "game/quest/QuestManager.hpp"
#include "game/scenes/Opening.hpp"
#include "rules/Tasks.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <tuple>

static constexpr Size rowStep{1254, 170};
static constexpr int slots = 8;
static constexpr int passiveSlots = 2; // no hero has learnt anything for them yet
static constexpr int trainGuide = 106;
static constexpr int learnGuide = 121;

// The card types of all heroes, row by row.
static std::vector<int> heroListID()
{
    const FormationData& lineUps = app.GameSession->getFormationData();
    std::vector<int> rest;
    // Entries without a card type are left out.
    for (const auto& [card_type, hero] : app.player().getSlaveList())
        if (hero.card_type) rest.push_back(card_type);
    // Negated values put the highest star and level first. The card type comes last, so that no
    // two heroes tie and the order is the same each time.
    std::ranges::sort(rest, {}, [](int card_type) {
        const CardInfo& hero = *app.player().cardOf(card_type);
        return std::tuple(-hero.star, -hero.level, hero.define.role_type, card_type);
    });

    std::vector<int> heroes{app.player().getMainCard().card_type};
    // Takes a hero over only if he is still in rest. One who stands in both line-ups thus gets a
    // single row, at his place in the normal one, and an entry that isn't in rest is skipped.
    const auto move = [&](const std::vector<int>& from) {
        for (const int card_type : from)
            if (std::erase(rest, card_type) > 0) heroes.push_back(card_type);
    };
    move(lineUps.getNormalFormation().inOrder());
    move(lineUps.getArenaFormation().inOrder());
    // Needs a copy, because move erases from rest while it walks through the list it is given.
    move(std::vector(rest));
    return heroes;
}

// The main hero's slot with something that he can learn by now or, where a quest asks for it, train
// further. Where there is nothing it is the first.
static int slotToStudy()
{
    // With a training quest only unlocked skills count, and without one only locked ones.
    const auto running = app.GameSession->getQuest().getRunningQuestTask();
    const bool trains =
        std::ranges::count(running, task::train, &QuestManager::RunningTask::task) > 0;
    const CardInfo& hero = app.player().getMainCard();
    const auto& skills = app.SlaveManager->cardList.at(hero.card_type).skill;
    for (const auto* const kind : {&skills.active_skills, &skills.auto_skills})
        for (const SkillView& skill : *kind) {
            if ((skill.is_unlocked != 0) != trains) continue;
            // The row of the level to be reached: a skill at level 4 looks for row 5, a locked one
            // for row 1. If there is no such row, or it asks for a higher level than the hero has,
            // the search goes on. Active skills come before automatic ones.
            const auto* const next =
                app.GameData->skills.get(skill.skill_id).find(trains ? skill.level + 1 : 1);
            if (next && next->player_level <= hero.level) return skill.index;
        }
    return 1;
}

void openSkills(Screen& opener, const Errand&)
{
    const auto screen = make<UISkill>();
    openOver(opener, screen, {.shown = [&skills = *screen] { skills.guide(); }});
}

// guide_skill_id has to be set before the rows are built, as showRow compares each skill with it.
UISkill::UISkill()
    : Screen("UISkill.ExportJson"),
      guide_skill_id(targetOfGuide(trainGuide)),
      rows_(get<ScrollView>("ScrollView_7"), takeTemplate<Widget>("skill_bg"), 1, rowStep)
{
    get<Button>("close").onTap([this] { exitAll(); });
    get<Button>("Button_12").onTap([this] { openHelp(*this, "skills"); });

    // The books were fetched at the log-in. If there were none, there may be some by now.
    if (app.player().getSkillBookList().empty()) PublicApi::Send_skill_Bag({});

    const std::vector<int> heroes = heroListID();
    rows_.build(static_cast<int>(heroes.size()), [this, heroes](Widget& row, int index) {
        fillRow(row, heroes[static_cast<std::size_t>(index)]);
    });
    joinHandle(get<ScrollView>("ScrollView_7"), get<Widget>("slid_fg"));
}

// Heroes may have grown on the screen that was open over this one.
void UISkill::show()
{
    // Calls showRow and not fillRow: the touches stay bound, and the list doesn't jump back to the
    // quest's skill. The order of the rows stays as it was, even if a hero has overtaken another.
    Screen::show();
    for (int i = 0; i < rows_.count(); ++i) showRow(rows_.cell(i));
}

// --- Rows

void UISkill::fillRow(Widget& row, int card_type)
{
    // showRow reads the hero back from the tag, so it has to be set before the first call.
    row.setTag(card_type);
    row.get<Widget>("slave_msg").onTap([this, card_type] {
        openWay(*this, doors::hero, {.target = card_type});
    });
    for (int i = 1; i <= slots; ++i)
        row.get<Widget>(fmt::format("slot_{}", i)).onPress([this](Press press, const Touch&) {
            if (press == Press::began) QuestGuideDo(*this);
        });
    if (const Widget* const guided = showRow(row)) pointAt(row, *guided);
}

Widget* UISkill::showRow(Widget& row)
{
    const int card_type = row.tag();
    const CardInfo& hero = *app.player().cardOf(card_type);
    row.get<Label>("name").setText(hero.isMain() ? app.player().nickname : hero.define.card_name);
    showHero(row.get<Widget>("hero_tx"), hero.getID(), hero.level);

    Widget* guided = nullptr;
    int shown = 0;
    // Counts up as it hands out slots, so the row has no gaps. With 3 active and 2 automatic
    // skills, 1 to 5 show skills, 6 and 7 are locked and 8 is hidden. The two lists together may
    // hold six at most, or the names run past slot_8.
    const auto nextSlot = [&]() -> Widget& {
        return row.get<Widget>(fmt::format("slot_{}", ++shown));
    };
    const auto show = [&](SkillKind kind, const std::vector<SkillView>& skills) {
        for (const SkillView& skill : skills) {
            Widget& slot = nextSlot();
            showSkill(slot, kind, skill);
            // The panel is opened by the skill's own index, not by the number of the slot it is
            // drawn in.
            slot.onTap([this, card_type, index = skill.index] { openSkill(card_type, index); });
            if (skill.skill_id == guide_skill_id) guided = &slot;
        }
    };
    const auto& skills = app.SlaveManager->cardList.at(card_type).skill;
    show(SkillKind::active, skills.active_skills);
    show(SkillKind::automatic, skills.auto_skills);
    for (int i = 0; i < passiveSlots; ++i) {
        Widget& slot = nextSlot();
        showLockedSkill(slot);
        slot.onTap([] { PublicApi::setErrorNoticeMessage("被动技：暂未开放"); });
    }
    while (shown < slots) nextSlot().setVisible(false);
    return guided;
}

void UISkill::pointAt(const Widget& row, const Widget& slot)
{
    auto& view = get<ScrollView>("ScrollView_7");
    // Scroll first: placeOn is to measure the slot where it stands afterwards.
    view.setOffset(view.offsetToShow(row));
    QuestGuideDo(trainGuide, 2, *this, placeOn(*this, slot));
}

// --- One skill

void UISkill::openSkill(int card_type, int index)
{
    // Two ways to get the prices. refresh goes to the server each time, for use after a skill has
    // changed; request is for opening and is content with what is known. Since asked_ holds heroes
    // and not skills, a second skill of the same hero opens without asking, provided that its next
    // step is there.
    const auto refresh = [this, card_type, index](const Then<bool>& then) {
        sendSkillDetail(card_type, index, then);
    };
    const auto request = [this, card_type, index, refresh](const Then<bool>& then) {
        if (asked_.contains(card_type) && UISkillAtt::nextStep(card_type, index))
            then(true);
        else
            refresh(then);
    };
    const auto panel = make<UISkillAtt>(card_type, index, refresh);
    // The panel reads the next step without checking for it, so it must not be filled before
    // request has answered yes.
    openOver(
        *this, panel, request, &UISkillAtt::updateSecondGradeSkillUI,
        {.shown = [this, card_type, index, &skill = *panel] { guide(skill, card_type, index); }});
}

void UISkill::guide()
{
    // Row 0 is the main hero's, as heroListID puts him first. The index from slotToStudy is used
    // as the number of the slot in that row.
    const auto placeOf = [this](int slot) {
        return placeOn(*this, rows_.cell(0).get(fmt::format("slot_{}", slot)));
    };
    constexpr Vec2 first{207, 536};
    const Rect place = placeOf(slotToStudy());
    // `first` is the position for slot 1, and the distance between the slots' middles is added to
    // it. For a slot 200 to the right of slot 1 the position is {407, 536}.
    const Vec2 further = place.middle() - placeOf(1).middle();
    QuestGuideDo(learnGuide, 2, *this, place);
    toGuide("main_skill_icon", 1, {.Layer = this, .pos = first + further});
}

void UISkill::guide(UISkillAtt& panel, int card_type, int index)
{
    const SkillView* const skill = app.SlaveManager->cardList.at(card_type).skill.slot(index);
    if (skill && skill->skill_id == guide_skill_id) QuestGuideDo(trainGuide, 3, panel);
    // The steps for learning go on only in the panel that the list pointed to; other heroes and
    // slots end here.
    if (card_type != app.player().getMainCard().card_type || index != slotToStudy()) return;
    QuestGuideDo(learnGuide, 3, panel);
    if (panel.lacksBooks()) toGuide("main_skill_icon", 2, {.Layer = &panel});
}

// The server may do without a skill that was there a moment ago.
void UISkill::sendSkillDetail(int card_type, int index, const Then<bool>& then)
{
    // The lock that UISkillAtt::study sets is lifted on a no as well, or the buttons would stay
    // dead. A no also forgets the hero, so that the next touch asks again.
    const auto answered = [this, card_type, index, then](bool yes) {
        app.GameSession->getSkillManager().setCanSkillUnlock(true);
        if (yes)
            asked_.insert(card_type);
        else
            asked_.erase(card_type);
        // A yes is passed on only if the skill still has a next step; callers may then use
        // nextStep without a check.
        then(yes && UISkillAtt::nextStep(card_type, index));
    };
    PublicApi::Send_Skill_Detail(app.player().cardOf(card_type)->id, card_type, {this, answered});
}
