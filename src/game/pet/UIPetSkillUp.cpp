/*
 * Draws a page with a panel for each place of a pet's skills and the details of the chosen one,
 * and sends the request that raises its level. Only the ids of the pet and of the chosen skill are
 * kept; the skill itself is looked up in the session again for each use, so a new record shows at
 * the next draw. The constructor wires the taps but draws nothing: initSkillPromote does that.
 * After a successful levelUp, celebrate asks for the pet's details, and their arrival draws the
 * page again and calls trained_.
 */
#include "game/pet/UIPetSkillUp.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/guide/Guides.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pet/PetRequests.hpp"
#include "game/pet/Pets.hpp"
#include "game/pieces/Looks.hpp"
#include "game/pieces/SkillCell.hpp"
#include "game/player/PetInfo.hpp"
#include "game/scenes/UIRichText.hpp"

#include <fmt/format.h>

#include <utility>

// Places count from 1. The result is null when the session has no such pet.
const SkillData* UIPetSkillUp::skillAt(int place) const
{
    const PlayerPetInfo* const pet = app.GameSession->getPetInfo().getPet(pet_id_);
    return pet ? petSkill(*pet, place) : nullptr;
}

// Searches by id, so it gives null when none of the pet's places holds the kept skill_id_.
const SkillData* UIPetSkillUp::chosen() const
{
    for (int place = 1; place <= petSkills; ++place)
        if (const SkillData* const skill = skillAt(place); skill && skill->skill_id == skill_id_)
            return skill;
    return nullptr;
}

UIPetSkillUp::UIPetSkillUp(int pet_id, std::string skill_id, std::function<void()> trained)
    : Screen("Uipet_skill_up.ExportJson"),
      pet_id_(pet_id),
      skill_id_(std::move(skill_id)),
      trained_(std::move(trained))
{
    for (int place = 1; place <= petSkills; ++place)
        get<Widget>(fmt::format("Panel_skill_{}", place)).onTap([this, place] {
            // Looked up at the moment of the tap, since the pet's record may have changed after
            // the page was built.
            const SkillData* const skill = skillAt(place);
            // A tap on an empty or locked place leaves the choice as it was.
            if (!skill || skill->is_unlocked != 1) return;
            skill_id_ = skill->skill_id;
            initSkillPromote();
        });
    get<Button>("Button_level_up").onTap([this] { levelUp(); });
    get<Button>("Button_close").onTap([this] { exit(); });
    for (const char* const button : {"Button_level_up", "Button_close"})
        get<Button>(button).onPress([this](Press press, const Touch&) {
            if (press == Press::began) QuestGuideDo(*this);
        });
}

void UIPetSkillUp::exit()
{
    // The opener is fetched while this screen is still open, because the guide's step 6 runs on
    // that screen after this one has been left.
    Screen* const pages = opener();
    Screen::exit();
    if (pages) QuestGuideDo(trainGuide, 6, *pages);
}

// Draws all panels and, through showChosen, the details. If no place holds skill_id_, no panel is
// marked and the details keep their last contents.
void UIPetSkillUp::initSkillPromote()
{
    for (int place = 1; place <= petSkills; ++place) {
        const SkillData* const skill = skillAt(place);
        const bool chosen = skill && skill->skill_id == skill_id_;
        auto& panel = get<Widget>(fmt::format("Panel_skill_{}", place));
        panel.get("Image_selected").setVisible(chosen);
        // A locked skill is passed as null, so showSlot treats it like an empty place.
        showSlot(panel, skill && skill->is_unlocked == 1 ? skill : nullptr);
        if (chosen) showChosen(*skill);
    }
}

// One that is yet to come keeps its secret.
void UIPetSkillUp::showSlot(Widget& panel, const SkillData* skill)
{
    panel.get("Image_lock").setVisible(!skill);
    // The arrow is switched on here with the other parts, and set again below once it is known
    // whether the skill can grow.
    for (const char* const part : {"Image_icon", "Image_level", "Image_arrow"})
        panel.get(part).setVisible(skill);
    panel.get<Label>("Label_name").setText(skill ? skill->getSkillName() : "?");
    if (!skill) return;
    const bool grows = skill->can_upgrade_by_coin == 1;
    auto& icon = panel.get<Image>("Image_icon");
    icon.setPicture(loop().pictures.frame(skill->skillIconPath()));
    // Grey means that the skill can't be raised now but has levels left. One at the highest level
    // keeps its colours, although it can't be raised either.
    PublicApi::makeImageGray(icon, !grows && skill->level < highestSkillLevel);
    panel.get("Image_arrow").setVisible(grows);
    panel.get<Label>("Label_level").setText(std::to_string(skill->level));
}

void UIPetSkillUp::showChosen(const SkillData& skill)
{
    // At the highest level there is no next description, cost or required pet level, so the
    // present description stands on both sides and the cost disappears.
    const bool complete = skill.level >= highestSkillLevel;
    PublicApi::setButtonState(get<Button>("Button_level_up"), skill.can_upgrade_by_coin == 1);
    get<Label>("Label_description_before").setText(skill.getSKillDescription());
    get<Label>("Label_description_after")
        .setText(complete ? skill.getSKillDescription() : skill.getSKillNextDescription());
    get<Label>("Label_level_number").setText(std::to_string(skill.level));
    get<Label>("Label_cost_number").setText(complete ? "" : std::to_string(skill.upgrade_coin));
    get("cost_icon").setVisible(!complete);

    const Size area = get("Panel_level_up_condition").size();
    // Every draw adds a new text, so the old one has to go first or they would lie on top of each
    // other.
    get<Widget>("Panel_level_up_condition").removeAllChildren();
    const std::string condition =
        complete
            ? "<blue>升级条件：</>"
            : fmt::format("<blue>升级条件：宠物等级达到</><yellow>{}</><blue>，可升级该技能。</>",
                          skill.upgrade_level);
    auto& text = get("Panel_level_up_condition")
                     .add(make<UIRichText>(condition, 25, Size{area.width, area.height - 14}));
    // Moves the text right by half of what its line leaves free. In an area 400 wide with a line
    // that ends at 300, x is 400 - 150 = 250, which is 50 right of the middle.
    text.setPosition(area.width - text.end().x / 2, area.height / 2);
}

void UIPetSkillUp::levelUp()
{
    const SkillData* const skill = chosen();
    if (!skill) return;
    // Switched off until the answer comes, so that a second tap can't send the request again. The
    // redraw in the answer sets the button anew, after a refusal too.
    PublicApi::setButtonState(get<Button>("Button_level_up"), false);
    PublicApi::upgradePetSkill(pet_id_, *skill, {this, [this](bool trained) {
                                                     if (trained) celebrate();
                                                     initSkillPromote();
                                                 }});
}

// What the next lesson takes, the server alone can tell.
void UIPetSkillUp::celebrate()
{
    // The level decides only the wording: fully trained, or raised by one more step.
    const bool complete = chosen()->level >= highestSkillLevel;
    PublicApi::setErrorNoticeMessage(complete ? "技能等级已经升满" : "升级成功", "#WHEAT");
    QuestGuideDo(trainGuide, 5, *this);
    // The answer's flag is ignored: the page is drawn and trained_ is called either way. levelUp
    // has already drawn once by then, without waiting for these details.
    PublicApi::Send_Quest_PetDetail({this, [this](bool) {
                                         initSkillPromote();
                                         if (trained_) trained_();
                                     }});
}
