/*
 * Fills the congratulations with the hero's picture, name, job and stars, and plays the effect
 * when shown. Closing it runs the continuation that the opener gave.
 */
#include "game/heroes/UISlaveStarCongratulations.hpp"

#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/pieces/Congratulations.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/player/CardInfo.hpp"
#include "game/player/Portraits.hpp"

#include <fmt/format.h>

UISlaveStarCongratulations::UISlaveStarCongratulations(const CardInfo& hero, Feat feat,
                                                       Then<> closed)
    : Screen("UISlaveStarCongratulations.ExportJson"),
      closed_(std::move(closed))
{
    get<Widget>("UISlaveStarCongratulations").onTap([this] { exit(); });
    get<Image>("tx_img").setPicture(
        loop().pictures.file(getHeroIconPath(hero.getID(), heroIconType::half)));
    showJob(get<Image>("type"), hero.define.role_type);
    get<Label>("name").setText(hero.define.card_name);
    showStars(*this, hero.star);
    get("shine").setTint(shineOf(hero.star));
    auto& level = get<Label>("slave_level");
    level.setText(fmt::format("Lv.{}", hero.level));
    // The level is shown only for a hero that has risen by a star, not for one that has just
    // joined.
    level.setVisible(feat == Feat::risen);
}

void UISlaveStarCongratulations::show()
{
    Screen::show();
    congratulate(get("guangliang"), get("Image_289_0"));
}

void UISlaveStarCongratulations::exit()
{
    // Copied to the stack first, because leaving the screen may release this object and closed_
    // with it. The continuation runs last, when this screen has already left.
    const Then<> closed = closed_;
    Screen::exit();
    closed();
}
