/*
 * Fills the bag's page of heroes: a separate card for the main hero, and a grid that lists owned
 * heroes first and the others after them. show redraws the card, takes both sorted lists from the
 * player and lets the grid ask for its cells by index. Whichever way a cell is filled, openPage
 * gives it a tap that leads to that hero's own page.
 */
#include "game/bag/BagHeroes.hpp"

#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/pieces/Bars.hpp"
#include "game/pieces/HeroCard.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/Paging.hpp"
#include "game/player/PlayerInfo.hpp"

static constexpr int heroRows = 2;
static constexpr Size heroStep{222, 260};

BagHeroes::BagHeroes(Screen& bag)
    : bag_(bag),
      grid_(bag.get<ScrollView>("ScrollView_hero"),
            std::static_pointer_cast<Widget>(bag.get("Image_hero_base").remove()), heroRows,
            heroStep)
{
    grid_.leavePlaces(heroRows); // the player's own card fills the first column
    addScrollArrows(bag.get<ScrollView>("ScrollView_hero"), bag.get<Widget>("hero_left"),
                    bag.get<Widget>("hero_right"));
}

void BagHeroes::show()
{
    showMain();
    const auto own = app.player().getSlaveListSort();
    const auto missing = app.player().getNilCardListSort();
    // One index runs over both lists. With 3 owned and 5 missing heroes there are 8 cells: 0 to 2
    // read own, 3 to 7 read missing at 0 to 4. The lists are captured by value, so the builder
    // doesn't depend on the locals of show.
    grid_.build(static_cast<int>(own.size() + missing.size()), [=, this](Widget& cell, int index) {
        const auto place = static_cast<std::size_t>(index);
        if (place < own.size())
            showOwn(cell, *own[place]);
        else
            showMissing(cell, missing[place - own.size()]);
    });
}

void BagHeroes::openPage(Widget& cell, int role)
{
    cell.onTap([this, role] { openWay(bag_, doors::hero, {.page = {}, .target = role}); });
}

void BagHeroes::showMain()
{
    const CardInfo& hero = app.player().getMainCard();
    auto& card = bag_.get<Widget>("Image_hero_main");
    showHeroCard(card, hero);
    openPage(card, hero.getID());
}

void BagHeroes::showOwn(Widget& cell, const CardInfo& hero)
{
    showHero(cell.get<Widget>("hero"), hero.getID(), hero.level);
    ExperienceBar(cell.get<Widget>("bar_back")).show(hero.getID(), hero.level, hero.exp);
    openPage(cell, hero.getID());
}

// Its souls are counted instead, and its portrait is still pale.
void BagHeroes::showMissing(Widget& cell, const MissingHero& hero)
{
    // Who hasn't joined has no level yet, so 0 is passed.
    showHero(cell.get<Widget>("hero"), hero.id(), 0);
    cell.get<Widget>("hero_icon").setLook(Look::grey);
    showBar(cell.get<Widget>("bar_back"), hero.progressText(), hero.progress());
    openPage(cell, hero.id());
}
