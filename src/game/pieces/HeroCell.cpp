/*
 * Fills the small list cells of heroes and pets. Both look up their definition and share one
 * helper for portrait, stars and level, then set the badge, which differs in its pictures.
 */
#include "game/pieces/HeroCell.hpp"

#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/player/GameData.hpp"
#include "game/player/Portraits.hpp"

#include <fmt/format.h>

using namespace engine;

// The name must contain "#", where it is cut to insert the number. Star nodes are numbered without
// gaps, since the first one not found ends the loop: with five nodes and 3 stars, 1 to 3 show, 4
// and 5 hide, and 6 stops it.
void showStars(Node& row, int stars, std::string_view name)
{
    const std::size_t gap = name.find('#');
    for (int i = 1;; ++i) {
        Node* const star =
            row.find(fmt::format("{}{}{}", name.substr(0, gap), i, name.substr(gap + 1)));
        if (!star) return;
        star->setVisible(i <= stars);
    }
}

void showJob(Image& badge, int role_type)
{
    badge.setPicture(loop().pictures.frame(fmt::format("common_job_type{}.png", role_type)));
}
void showPetType(Image& badge, int pet_type)
{
    badge.setPicture(loop().pictures.frame(fmt::format("common_pet_{}.png", pet_type)));
}

static void show(Widget& cell, const std::string& portrait, int stars, int level)
{
    cell.get<Image>("hero_icon").setPicture(loop().pictures.file(portrait));
    showStars(cell, stars, "hero_star_#");
    auto& label = cell.get<Label>("hero_level");
    label.setText(std::to_string(level));
    label.setVisible(level > 0);
}

void showHero(Widget& cell, int role, int level)
{
    const define::Card* const card = app.GameData->cards.find(role);
    // An unknown role shows no stars, and its badge stays as it was.
    show(cell, getHeroIconPath(role, heroIconType::small), card ? card->star : 0, level);
    if (card) showJob(cell.get<Image>("hero_job"), card->role_type);
}

void showPet(Widget& cell, int star, int pet, int level)
{
    const define::Pet* const row = app.GameData->pets.find(define::Pet::key(star, pet));
    // An unknown pet leaves the whole cell untouched.
    if (!row) return;
    show(cell, "pet/icon/" + row->pet_icon, star, level);
    showPetType(cell.get<Image>("hero_job"), row->pet_type);
}
