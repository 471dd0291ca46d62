/*
 * Walks through the goddess, palace and rune screens by tapping from control to control. One
 * template does nearly everything: it enters as a rich or a plain player, opens the screen T and
 * taps a list of names with a second before each. Two paths need a last tap that a name alone does
 * not describe, and they wrap the function the template made.
 */
#include "game/goddess/UIBagRune.hpp"
#include "game/goddess/UIGoddess.hpp"
#include "game/goddess/UIGoddessInfo.hpp"
#include "game/goddess/UIGoddessPalace.hpp"
#include "game/goddess/UIGoddessRunes.hpp"
#include "game/goddess/UIGoddessWake.hpp"
#include "rehearsal/screens/Features.hpp"

#include <fmt/format.h>

#include <vector>

// Somebody whom five goddesses have come to, with toys, presents and runes.
static SamplePlayer friendOfAll()
{
    // The goddesses differ in their values on purpose, since the paths pick them by number:
    // goddess_1, goddess_3 and goddess_8 lead to different states of the same windows.
    SamplePlayer one = player().withLevel(40).withCoins(128400).withDiamonds(2350);
    one.withGoddess(1, 15, 100)
        .withGoddess(3, 5, 62)
        .withGoddess(5, 2, 20)
        .withGoddess(7)
        .withGoddess(8, 9, 45);
    for (int toy = 160001; toy <= 160012; ++toy) one.withItem(toy, 9);
    for (int gift = 170001; gift <= 170004; ++gift) one.withItem(gift, 3);
    // The second value is 1 + (rune * 7) % 5, from 1 to 5, and the third runs from 0 to 5. Rune 1
    // gets 3 and 1, rune 5 gets 1 and 5, rune 12 gets 5 and 0.
    for (int rune = 1; rune <= 12; ++rune) one.withRune(rune, 1 + rune * 7 % 5, rune % 6);
    return one;
}

// Opens the screen and taps on, from one control to the next.
template <class T>
static ScreenPath goddess(const char* name, bool rich, std::vector<const char*> taps = {})
{
    // Copies the list of taps, but only the pointers in it, so the names must outlive the path;
    // string literals do.
    return {name, [=](Client& client) {
                client.enterCity(rich ? friendOfAll() : player().withLevel(20));
                client.open<T>();
                for (const char* const control : taps) {
                    // The wait comes before the tap, so the screen has a second to open before the
                    // first one, and the last tap is not followed by a wait here.
                    client.pass(1);
                    client.tap(control);
                }
            }};
}

// What another form takes.
static ScreenPath unlocking()
{
    ScreenPath path = goddess<UIGoddess>("UIGoddessUnlock", true, {"image_item", "button_summon"});
    // The old function is copied into the lambda before path.open is overwritten. Calling
    // path.open from inside instead would make it call itself without end.
    path.open = [open = path.open](Client& client) {
        open(client);
        client.pass(2);
        // Takes the second child of the list, counted from 0, so the list must hold at least two
        // forms by now; the two seconds above give the window time to open.
        client.tap(*client.get<ScrollView>("listview_form").content().children().at(1));
    };
    return path;
}

// And what she brings.
static ScreenPath waking()
{
    // The last name, btnAddEnergy, is tapped while the automatic wake is open; the tap that wakes
    // her follows below.
    ScreenPath path = goddess<UIGoddessPalace>(
        "UIGoddessWoken", true, {"goddess_3", "button_wake", "button_auto", "btnAddEnergy"});
    path.open = [open = path.open](Client& client) {
        open(client);
        client.pass(1);
        // The button is looked up in UIGoddessWake itself, because button_wake is also the name of
        // the control that led there from the screen before.
        client.tap(client.shown<UIGoddessWake>()->get("button_wake"));
    };
    return path;
}

std::vector<ScreenPath> goddessScreens()
{
    // Many entries are one way cut off at different points: goddess_3, button_wake and button_auto
    // give UIGoddessInfo, UIGoddessWake and UIGoddessAuto after one, two and three taps. A control
    // that is renamed therefore breaks each path that goes through it.
    return {
        goddess<UIGoddess>("UIGoddessNew", false),
        goddess<UIGoddess>("UIGoddess", true),
        goddess<UIGoddess>("UIGoddessMsg", true, {"image_item"}),
        goddess<UIGoddess>("UIGoddessMsgCalled", true, {"image_item", "button_summon"}),
        unlocking(),
        goddess<UIGoddess>("UIGoddessMsgNew", false, {"image_item"}),
        goddess<UIGoddessPalace>("UIGoddessPalaceNew", false),
        goddess<UIGoddessPalace>("UIGoddessPalace", true),
        goddess<UIGoddessPalace>("UIGoddessInfo", true, {"goddess_3"}),
        goddess<UIGoddessPalace>("UIGoddessLove", true, {"goddess_3", "button_gift"}),
        goddess<UIGoddessPalace>("UIGoddessRing", true, {"goddess_1", "button_love"}),
        goddess<UIGoddessPalace>("UIGoddessWake", true, {"goddess_3", "button_wake"}),
        goddess<UIGoddessPalace>("UIGoddessAuto", true,
                                 {"goddess_3", "button_wake", "button_auto"}),
        waking(),
        goddess<UIGoddessPalace>("UIGoddessWakeHighest", true, {"goddess_1", "button_wake"}),
        goddess<UIGoddessPalace>("UIGoddessRune", true,
                                 {"goddess_8", "button_rune", "button_auto"}),
        goddess<UIGoddessPalace>("UIBagRuneWorn", true,
                                 {"goddess_8", "button_rune", "button_auto", "button_slot"}),
        goddess<UIGoddessPalace>("UIGoddessRunesToWear", true,
                                 {"goddess_8", "button_rune", "button_slot"}),
        goddess<UIGoddessRunes>("UIGoddessRunesNew", false),
        goddess<UIGoddessRunes>("UIGoddessRunes", true),
        goddess<UIGoddessRunes>("UIBagRune", true, {"image_rune_bg"}),
        {"UIBagRunePlain",
         [](Client& client) {
             // A single rune, given without the third value, so that the tap on image_rune_bg can
             // only meet this one.
             client.enterCity(player().withLevel(20).withRune(3, 2));
             client.open<UIGoddessRunes>();
             client.pass(1);
             client.tap("image_rune_bg");
         }},
        goddess<UIGoddessRunes>("UIRuneAuto", true, {"image_rune_bg", "button_upgrade"}),
        goddess<UIGoddessRunes>(
            "UIRuneUpgrade", true,
            {"image_rune_bg", "button_upgrade", "button_confirm", "button_upgrade"}),
        goddess<UIGoddessRunes>("UIRuneResolve", true, {"image_rune_bg", "button_resolve"}),
    };
}
