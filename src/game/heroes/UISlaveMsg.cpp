/*
 * Shows one hero's page, with his values, text and skills. The constructor turns the hero's id
 * into a card type and looks for it among the player's own; that decides between updateUI, with
 * real values, and updateNullUI, with what is known of a hero the player lacks. Both fill the same
 * widgets, and makeRoomForText gives the place of the active skills to a text wherever those
 * aren't shown.
 */
#include "game/heroes/UISlaveMsg.hpp"

#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/pieces/Attributes.hpp"
#include "game/pieces/HeroCard.hpp"
#include "game/pieces/SkillCell.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/SlaveManager.hpp"
#include "game/scenes/Opening.hpp"

#include <fmt/format.h>

// Automatic and passive skills share pan_skill_2: the automatic ones take places 1 and 2, the
// passive ones start at 1 + 2 = 3 and end at 4.
static constexpr int activePlaces = 4;
static constexpr int autoPlaces = 2;
static constexpr int passivePlaces = 2;

UISlaveMsg::UISlaveMsg(int hero) : Screen("UISlaveMessage.ExportJson")
{
    get<Button>("back").onTap([this] { exit(); });
    get<Button>("close_all").onTap([this] { exitAll(); });
    // The errand brings a hero's id, but the player's cards are found by type.
    const int card_type = app.SlaveManager->getCardType(hero);
    if (const CardInfo* const own = app.GameSession->getPlayerInfo().cardOf(card_type))
        updateUI(*own);
    else
        updateNullUI(app.GameSession->getPlayerInfo().getNilCard(card_type));
}

void UISlaveMsg::updateUI(const CardInfo& hero)
{
    auto& page = get<Widget>("Image_411");
    page.get("Image_wenhao").setVisible(false);
    showHeroCard(page, hero);
    showAttributes(page, ownAttributes(hero), wornAttributes(hero));
    get<Label>("content").setText(hero.define.description);

    const SkillSlots<SkillView>& skills = app.SlaveManager->getMSG(hero.card_type)->skill;
    auto& others = get<Widget>("pan_skill_2");
    showSkills(others, SkillKind::automatic, 1, autoPlaces, skills.auto_skills);
    showSkills(others, SkillKind::passive, 1 + autoPlaces, passivePlaces, skills.passive_skills);
    // The active skills have a panel of their own, which is filled for the main hero alone.
    if (hero.isMain())
        showSkills(get<Widget>("pan_skill_1"), SkillKind::active, 1, activePlaces,
                   skills.active_skills);
    else
        makeRoomForText();
}

void UISlaveMsg::updateNullUI(const MissingHero& hero)
{
    auto& page = get<Widget>("Image_411");
    showHeroCard(page, hero);
    showUnknownAttributes(page);

    const CardView view = app.SlaveManager->getNullMSG(hero.id());
    get<Label>("content").setText(view.description);
    auto& skills = get<Widget>("pan_skill_2");
    // The automatic skills come from the general view of the hero, as there is no card of the
    // player's to read. The passive places get an empty list.
    showSkills(skills, SkillKind::automatic, 1, autoPlaces, view.skill.auto_skills, false);
    showSkills(skills, SkillKind::passive, 1 + autoPlaces, passivePlaces, {});
    // Without a condition here: a hero whom the player lacks can't be the main one.
    makeRoomForText();
}

// Only the main hero casts skills itself. Of all others there is something to tell instead.
void UISlaveMsg::makeRoomForText()
{
    get("pan_skill_2").setPosition(get("pan_skill_1").position());
    get("pan_skill_1").setVisible(false);
    get("pan_text_der").setVisible(true);
}

// errand.target has to be a hero's id here, not a card type as UISkill's own rows use for their
// tags.
void openSlaveMsg(Screen& opener, const Errand& errand)
{
    openOver(opener, make<UISlaveMsg>(errand.target));
}
