/*
 * Lists ways to reach the bag and UIEquipIntensify, each as a name and a function that drives a
 * Client. bagScreens builds the list with two factories, and nothing is played until an entry's
 * function runs. That function enters the city as a plain or a rich player, opens the screen, lets
 * some time pass and then taps where a control was named.
 */
#include "game/bag/UIBag.hpp"
#include "game/bag/UIEquipIntensify.hpp"
#include "rehearsal/screens/Features.hpp"

#include <string>

// Somebody who has it all: every hero and two hundred kinds of goods.
static SamplePlayer collector(const Definitions& rules)
{
    SamplePlayer rich = player().withLevel(40).withCoins(128400).withDiamonds(2350);
    int stacks = 0;
    // The product is taken before the remainder, so stack n holds 7 + (13 * n) % 90 pieces, from 7
    // to 96: 7, 20, 33 and so on, and n = 7 wraps round to 8.
    for (const auto& [key, item] : rules.items) rich.withItem(item.item_id, 7 + 13 * stacks++ % 90);
    // The count goes on from the items, so equipment only fills what they left below 200; after
    // 199 items none is added.
    for (const auto& [key, equip] : rules.equips)
        if (++stacks < 200) rich.withEquipment(equip.equip_id, 1 + stacks % 9);
    // Card type 1033 passes 1 + 3 = 4 and 5 + 13 = 18 to withHero.
    for (const auto& [key, card] : rules.cards)
        if (card.star == 1 && card.card_type > 1000 && card.card_type < 2000)
            rich.withHero(card.card_type, 1 + card.card_type % 5, 5 + card.card_type % 30);
    return rich;
}

static ScreenPath bagPage(const std::string& name, bool rich, const std::string& entry,
                          const std::string& then = {})
{
    // The arguments are captured by value because this runs after bagPage has returned.
    return {name, [=](Client& client) {
                client.enterCity(rich ? collector(client.server().rules) : player());
                client.open<UIBag>();
                client.pass(0.5);
                if (!entry.empty()) client.tap(entry);
                client.pass(1);
                if (!then.empty()) client.tap(then);
            }};
}

static ScreenPath equipment(const std::string& name, bool rich, const std::string& slot = {})
{
    return {name, [=](Client& client) {
                client.enterCity(
                    rich ? collector(client.server().rules).withWorn(1102, 3).withItem(50001, 40)
                         : player());
                auto& screen = client.open<UIEquipIntensify>();
                client.pass(0.5);
                if (!slot.empty()) client.tap(screen.get(slot).get("Image_add"));
            }};
}

std::vector<ScreenPath> bagScreens()
{
    return {
        bagPage("UIBag", false, ""),
        bagPage("UIBagNewItems", false, "Button_item"),
        bagPage("UIBagNewEquipment", false, "Button_eqp"),
        bagPage("UIBagNewHeroes", false, "Button_hero"),
        bagPage("UIBagItems", true, "Button_item"),
        bagPage("UIBagEquipment", true, "Button_eqp"),
        bagPage("UIBagBooks", true, "Button_skill"),
        bagPage("UIBagHeroes", true, "Button_hero"),
        bagPage("UIBagTurned", true, "Button_eqp", "Image_status"),
        bagPage("UIBagSell", true, "Button_eqp", "Image_item_base"),
        bagPage("UIBagExp", true, "Button_item", "Image_item_base"),
        equipment("UIEquipIntensifyNew", false),
        equipment("UIEquipIntensify", true),
        equipment("UIEquipWear", true, "slot_3"),
    };
}
