/*
 * Builds made-up players complete enough to stand among real ones. usualAt turns a level into a
 * Progress, and oneOfTheHouse turns a number and a Progress into a Player with a main hero,
 * mercenaries, a pet and one line-up stored twice. It draws no random numbers itself: who appears
 * follows from the number by remainders.
 */
#include "server/house.hpp"

#include "rules/Pet.hpp"
#include "server/heroes.hpp"
#include "server/pet.hpp"

#include <algorithm>
#include <array>

namespace server {

constexpr int firstOfTheHouse = 900'000'000;
constexpr int mercenaries = 30;

Progress usualAt(int level)
{
    // A new star every 14 levels: level 28 gives star 3, clothes 19, wardrobe 7 and, as 1 + 7 is
    // cut to the limit, 4 companions.
    constexpr int levelsPerStar = 14;
    return {.level = level,
            .star = 1 + level / levelsPerStar,
            .clothes = level * 7 / 10,
            .wardrobe = level / 4,
            .companions = std::clamp(1 + level / 4, 1, 4)};
}

// A hero in all that somebody has for it.
static void fitOut(const Definitions& rules, Player& player, pb::CardPB& hero, int strength,
                   bool jewels)
{
    constexpr std::array best{5005, 6005}; // ring and necklace
    dress(rules, player, hero, strength);
    if (jewels)
        for (const int jewel : best) putOn(rules, player, hero, jewel, strength);
}

Player oneOfTheHouse(const Definitions& rules, int number, const Progress& progress)
{
    Player player;
    auto& info = *player.mutable_info();
    info.set_player_id(firstOfTheHouse + number);
    info.set_level(progress.level);
    auto& main = *info.mutable_maincard()->mutable_cardinfo();
    main = newHero(rules, mainHeroes[static_cast<std::size_t>(number) % mainHeroes.size()],
                   progress.star, "1");
    train(rules, main, progress.level);
    fitOut(rules, player, main, progress.clothes, progress.jewels);

    pb::FormationPB lineUp;
    for (int friends = 0; friends < progress.companions; ++friends) {
        // Steps of 5 within 30 keep up to six companions apart, so nobody is hired twice. Number 3
        // gets 1022, 1027, 1002 and 1007.
        const int card_type = firstMercenary + (number * 7 + friends * 5) % mercenaries;
        auto& mate = addHero(rules, player, card_type, progress.star);
        train(rules, mate, progress.level);
        fitOut(rules, player, mate, progress.wardrobe, progress.jewels);
        auto& place = *lineUp.add_formation();
        place.set_position(friends + 1);
        place.set_id(std::to_string(card_type));
    }
    auto& pet = addPet(rules, player, pet::first + number % pet::all, progress.star, 0);
    pet.set_level(progress.level);
    lineUp.set_pet_id(pet.pet_id());
    info.set_normal_def_pet_id(pet.pet_id());
    *player.mutable_formation()->mutable_normal() = lineUp;
    *player.mutable_formation()->mutable_arena() = lineUp;

    // Needs at least one entry in slavelist, so companions must not be 0.
    const auto& fan = info.slavelist(0).cardinfo();
    info.set_nickname(rules.cards.get(define::Card::id(fan.star(), fan.card_type())).card_name +
                      "迷");
    return player;
}

} // namespace server
