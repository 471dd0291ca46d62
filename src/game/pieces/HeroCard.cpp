/*
 * Fills a hero's large card, whether the player owns the hero or is still collecting its souls.
 * Both overloads pass through one helper for figure, badge, stars and texts, then set the bar
 * themselves: experience for an owned hero, progress in souls for a missing one.
 */
#include "game/pieces/HeroCard.hpp"

#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/pieces/Bars.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/Portraits.hpp"

#include <fmt/format.h>

using namespace engine;

static void show(Widget& card, const define::Card& row, const std::string& name,
                 const std::string& level, Look look)
{
    auto& picture = card.get<Image>("card_picture");
    // The shape of the layout's picture picks the artwork: 60 by 100 is below 65 and takes the
    // tall one, 70 by 100 the vertical one.
    const bool narrow = picture.size().width < picture.size().height * 0.65f;
    const auto kind = narrow ? heroIconType::tall : heroIconType::vertical;
    picture.setPicture(loop().pictures.file(getHeroIconPath(modelOf(row), kind)));
    picture.setLook(look);
    showJob(card.get<Image>("card_job"), row.role_type);
    showStars(card, row.star);
    card.get<Label>("card_name").setText(name);
    card.get<Label>("card_level").setText(level);
}

void showHeroCard(Widget& card, const CardInfo& hero)
{
    const std::string& name =
        hero.isMain() ? app.GameSession->getPlayerInfo().nickname : hero.define.card_name;
    show(card, hero.define, name, fmt::format("Lv.{}", hero.level), Look::plain);
    ExperienceBar(card.get<Widget>("card_bar")).show(hero.getID(), hero.level, hero.exp);
}

void showHeroCard(Widget& card, const MissingHero& hero)
{
    // The row must be set, as it is dereferenced here. A fixed word stands where the level would
    // be.
    show(card, *hero.row, hero.row->card_name, "魂魄", Look::grey);
    showBar(card.get<Widget>("card_bar"), hero.progressText(), hero.progress());
}
