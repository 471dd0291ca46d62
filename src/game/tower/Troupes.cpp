/*
 * Fills the cells that show a ladder player's hero, companions and pet, and places the popup for
 * the companions beside a portrait. TroupeDetail loads its layout once and starts hidden. Each
 * showBeside refills it through updateSlaveAndPetDetail, then sizes, scales and places it, and
 * shows it last. It keeps no player between showings.
 */
#include "game/tower/Troupes.hpp"

#include "HeavenRushTowerRecords.pb.h"
#include "engine/Layout.hpp"
#include "engine/Loop.hpp"
#include "game/pieces/HeroCell.hpp"
#include "rules/definitions/Card.hpp"

#include <fmt/format.h>

#include <algorithm>

void updateHeroDetail(Widget& cell, const pb::HeavenRushTowerPlayerPB& player)
{
    showHero(cell, define::Card::id(player.star(), player.card_type()), player.level());
}

void updateSlaveAndPetDetail(Widget& group, const pb::HeavenRushTowerPlayerPB& player)
{
    constexpr int places = 4;
    for (int place = 0; place < places; ++place) {
        auto& cell = group.get<Widget>(fmt::format("slave_{}", place + 1));
        // Set both ways, because the same group is refilled for one player after another. With two
        // cards, places 0 and 1 show and 2 and 3 are hidden.
        cell.setVisible(place < player.join_cards_size());
        if (!cell.visible()) continue;
        const pb::FightCardPB& card = player.join_cards(place);
        showHero(cell, define::Card::id(card.star(), card.card_type()), card.level());
    }
    const pb::PetPB& pet = player.join_pet();
    auto& cell = group.get<Widget>("pet");
    cell.setVisible(pet.pet_id() != 0);
    if (cell.visible()) showPet(cell, pet.star(), pet.pet_id(), pet.level());
}

TroupeDetail::TroupeDetail()
{
    const auto panel = loop().layouts.load("HeavenRushTowerTroupeDetail.ExportJson");
    setSize(panel->size());
    panel->setPosition(size().width / 2, size().height / 2);
    add(panel);
    setVisible(false);
    // Stays registered while the popup is hidden. The touch that closes it isn't claimed.
    loop().touches.listenFirst(this, 0, {.began = [this](const Touch& touch) {
                                   if (!covers(touch.at)) setVisible(false);
                                   return Claim::no;
                               }});
}

void TroupeDetail::showBeside(const Node& portrait, const pb::HeavenRushTowerPlayerPB& player)
{
    constexpr float gap = 12;
    constexpr float edge = 1230;     // of the windows that portraits lie in
    constexpr float smallest = 0.8f; // that it may shrink to so as not to reach over it
    updateSlaveAndPetDetail(*this, player);
    // Without a pet there is nothing at its end.
    auto& panel = get<Widget>("HeavenRushTowerTroupeDetail");
    const float petPlace = player.join_pet().pet_id() ? 0 : 126;
    panel.setSize({size().width - petPlace, size().height});
    panel.setPosition(panel.size().width / 2, size().height / 2);
    const Vec2 left = portrait.toScreen({0, portrait.size().height / 2});
    const Vec2 right = portrait.toScreen({portrait.size().width, portrait.size().height / 2});
    // The scale at which the panel would just reach the edge. With a portrait ending at x = 700
    // and a panel 600 wide, (1230 - 700 - 12) / 600 is about 0.86: it stays on the right, shrunk.
    // Ending at 800 gives about 0.70, so it goes to the left at full size.
    const float room = (edge - right.x - gap) / panel.size().width;
    const bool fits = room >= smallest;
    setScale(fits ? std::min(room, 1.f) : 1);
    // Measured after setScale, since the place depends on the scaled size.
    const float width = panel.size().width * scaleX(), height = panel.size().height * scaleY();
    setPosition(fits ? right.x + gap : left.x - gap - width,
                std::clamp(left.y - height / 2, 0.f, design.height - height));
    setVisible(true);
}
