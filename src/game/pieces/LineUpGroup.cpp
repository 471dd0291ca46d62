/*
 * Shows and edits a line-up: up to four mercenaries, kept as pairs of type and place, and an
 * optional pet kept apart by its id. The drawing functions write to the numbered nodes of a group,
 * while freePlace and takeOut work on the data alone. After changing the data a screen has to call
 * showLineUp again to see it.
 */
#include "game/pieces/LineUpGroup.hpp"

#include "engine/Image.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/player/FightPower.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"

#include <fmt/format.h>

#include <algorithm>

using namespace engine;

static constexpr int places = 5;
static constexpr int petPlace = 5;

void showMember(Widget& group, int place, const std::string& portrait)
{
    auto& member = group.get<Image>(fmt::format("member_{}", place));
    member.setPicture(loop().pictures.file(portrait));
    member.setVisible(true);
}

void showLineUp(Widget& group, const LineUp& lineUp)
{
    // Every portrait is hidden first, since showMember only ever reveals; without this, somebody
    // taken out would remain visible.
    for (int place = 1; place <= places; ++place)
        group.get(fmt::format("member_{}", place)).setVisible(false);
    // A type that yields no card is skipped, which leaves its place hidden.
    for (const auto& [type, place] : lineUp.slave_type)
        if (const CardInfo* const card = app.GameSession->getPlayerInfo().getSlaveCard(type))
            showMember(group, place, card->getThumbnailM());
    PlayerPetInfo* const pet =
        lineUp.pet_id ? app.GameSession->getPetInfo().getPet(*lineUp.pet_id) : nullptr;
    if (pet) showMember(group, petPlace, "pet/icon/" + pet->getIcon());
}

void onPlaceTap(Widget& group, std::function<void(int place)> tapped, bool takesOut)
{
    for (int place = 1; place <= places; ++place) {
        group.get<Widget>(fmt::format("place_{}", place)).onTap([tapped, place] { tapped(place); });
        group.get(fmt::format("take_out_{}", place)).setVisible(takesOut);
    }
}

int freePlace(const LineUp& lineUp)
{
    // Stops before the pet's place and gives the lowest gap: with 1 and 3 taken the answer is 2.
    for (int place = 1; place < petPlace; ++place)
        if (std::ranges::none_of(lineUp.slave_type,
                                 [place](const auto& member) { return member.second == place; }))
            return place;
    return 0;
}

void takeOut(LineUp& lineUp, int place)
{
    if (place == petPlace) lineUp.pet_id.reset();
    // Mercenaries are keyed by type, so the place has to be searched for among the values.
    std::erase_if(lineUp.slave_type,
                  [place](const auto& member) { return member.second == place; });
}

std::int64_t lineUpPower(const LineUp& lineUp)
{
    double power = getfightPower(app.GameSession->getMainRole());
    for (const auto& [type, place] : lineUp.slave_type)
        power += getfightPower(app.GameSession->getSlaves().at(type));
    if (lineUp.pet_id)
        power += getfightPower(*app.GameSession->getPetInfo().getPet(*lineUp.pet_id));
    // The sum stays a double until here, so any fractions add up before they are cut off.
    return static_cast<std::int64_t>(power);
}
