/*
 * Fills a sampler page with the pieces of hero and fight screens, taking cards and skills from the
 * game data and making up the other figures. The constructor fills one group of widgets after
 * another; from then on the number chooser drives the clock and each frame drives the skill slots.
 */
#include "game/tools/PieceSamples.hpp"

#include "game/App.hpp"
#include "game/pieces/Attributes.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/LineUpGroup.hpp"
#include "game/pieces/SkillCell.hpp"
#include "game/pieces/TimeText.hpp"
#include "game/player/CardInfo.hpp"
#include "game/player/GameData.hpp"
#include "game/player/Portraits.hpp"

#include <fmt/format.h>

using namespace engine;

static constexpr int mage = 40001;
static constexpr int heroes[]{40001, 61005, 21012, 31023, 51030, 21008, 31016};

PieceSamples::PieceSamples(Widget& page) : page_(page), count_(page.get<Widget>("hero_count"))
{
    showHero();
    showSkills();
    showGroups();
    setUpSlots();
    count_.setRange(1, 20);
    auto& clock = page.get<Label>("hero_clock");
    const auto show = [&clock](int number) { clock.setText("剩余 " + hoursText(number * 2750)); };
    count_.onChange(show);
    // Called once by hand, so the clock has a text before the first change.
    show(count_.number());
}

void PieceSamples::showHero()
{
    const CardInfo card = CardInfo::newByMonster(app.GameData->cards.get(mage), 42);
    showAttributes(page_.get<Widget>("hero_attributes"), ownAttributes(card),
                   {.hp = 12650, .atk = 384, .def = 1200.5, .crt = 150, .avo = 200});
}

void PieceSamples::showSkills()
{
    static constexpr SkillKind kinds[]{SkillKind::active, SkillKind::automatic,
                                       SkillKind::automatic};
    int place = 0;
    for (const auto& [id, levels] : app.GameData->skills) {
        const SkillData skill(id, 1);
        if (place == 3) break;
        SkillView view;
        // Gives 7, 4 and 0 for the three places.
        view.level = 7 - 3 * place - (place == 2);
        view.name = skill.getSkillName();
        view.icon = skill.skillIconPath();
        const SkillKind kind = kinds[place];
        showSkill(page_.get<Widget>(fmt::format("hero_skill_{}", ++place)), kind, view);
    }
    showLockedSkill(page_.get<Widget>("hero_skill_4"));
}

void PieceSamples::showGroups()
{
    auto& group = page_.get<Widget>("hero_line_up");
    // Each number serves twice, as a place in the group and as an index into heroes, so place 4
    // shows 51030.
    for (const int place : {1, 2, 4})
        showMember(group, place, thumbnailOf(app.GameData->cards.get(heroes[place]), 'm'));
    onPlaceTap(
        group, [](int) {}, true);

    auto& pages = page_.get<PageView>("hero_cards");
    // Seven heroes need card_1 to card_7 on the page, and the last argument runs from 12 to 18.
    for (int place = 0; const int hero : heroes) {
        ::showHero(pages.get<Widget>(fmt::format("card_{}", place + 1)), hero, 12 + place);
        ++place;
    }
    paging_.emplace(pages, page_.get<Widget>("hero_paging"));
}

// Ready, half-way, nearly there, and one that has to be learnt.
void PieceSamples::setUpSlots()
{
    int place = 0;
    for (const auto& [id, levels] : app.GameData->skills) {
        if (place == 4) break;
        SkillSlot& slot = slots_.emplace_back(page_.get<Widget>(fmt::format("cast_{}", ++place)));
        slot.setSkill(SkillData(id, 1).skillIconPath(), 6, place < 4);
        slot.onCast([] { return true; });
        // place is already counted up here, so it matches the widget's number. Both slots start to
        // cool down, and the update below moves the third on by 2.5 seconds.
        if (place == 2 || place == 3) slot.startCoolDown();
        slot.update(place == 3 ? 2.5 : 0);
    }
    // Holds this, so the object must stay at its address for as long as the page runs its frames.
    page_.everyFrame([this](double seconds) {
        for (SkillSlot& slot : slots_) slot.update(seconds);
    });
}
