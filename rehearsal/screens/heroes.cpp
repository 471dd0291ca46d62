/*
 * Reaches the line-up, the hero pages, the star list and the skills with players of different
 * wealth. The sample players are built from the server's rules inside each path, so they follow
 * the card tables. The four factories then enter the city, open their screen and go as far as
 * their optional arguments say: a hero, a list of taps or a slot.
 */
#include "engine/ScrollView.hpp"
#include "game/heroes/UISkill.hpp"
#include "game/heroes/UISkillAtt.hpp"
#include "game/heroes/UISlaveMsg.hpp"
#include "game/heroes/UISlaveStar.hpp"
#include "game/heroes/UITroupe.hpp"
#include "rehearsal/screens/Features.hpp"

#include <string>

// Somebody who has won every hero there is.
static SamplePlayer captain(const Definitions& rules)
{
    SamplePlayer sample = player().withLevel(40);
    // Only cards of star 1 with a type from 1001 to 1999 count, so a hero is not added again for
    // his higher stars. Type 1003 passes 1 + 3 = 4 and 5 + 13 = 18 to withHero.
    for (const auto& [key, card] : rules.cards)
        if (card.star == 1 && card.card_type > 1000 && card.card_type < 2000)
            sample.withHero(card.card_type, 1 + card.card_type % 5, 5 + card.card_type % 30);
    // The line-up names heroes and a pet that must have been given before: 1003, 1005 and 1008
    // come from the loop, 9001 from this chain.
    return sample.withPet(9001, 2).withPet(9002).withLineUp({1003, 1005, 1008}, 9001);
}

static ScreenPath lineUp(const char* name, bool rich, const Errand& errand = {})
{
    // The errand comes by reference but is captured as a copy, so a temporary from the list below
    // is still valid when the path runs.
    return {name, [=](Client& client) {
                client.enterCity(rich ? captain(client.server().rules) : player());
                client.open<UITroupe>(errand);
                client.pass(0.5);
            }};
}

// Somebody who has half of them, and souls of everybody.
static SamplePlayer gatherer(const Definitions& rules)
{
    SamplePlayer sample = player().withLevel(40).withCoins(128400).withDiamonds(2350);
    sample.withItem(10001, 12).withItem(10002, 3).withWorn(1102, 8);
    for (int hero = 1001; hero <= 1033; ++hero) {
        // The soul item is read from the hero's card of star 1. Each id from 1001 to 1033
        // therefore needs such a card with a decompose setting.
        const int soul = rules.cards.get(define::Card::id(1, hero)).decompose_setting->item_id;
        // Odd ids are owned and even ones are not. The paths below rely on it: 1033 is a hero to
        // raise, 1006 one who is missing.
        if (hero % 2) sample.withHero(hero, 1 + hero % 5, 5 + hero % 30);
        // Souls are given for missing heroes too, 4 + (hero * 7) % 23 of them, from 4 to 26: 1033
        // has 13 and 1006 has 8.
        sample.withItem(soul, 4 + hero * 7 % 23);
    }
    return sample;
}

// Takes the rules without using them, so that it fits the same function pointer as gatherer and
// captain.
static SamplePlayer newcomer(const Definitions&)
{
    return player();
}

static ScreenPath heroPage(const char* name, int hero)
{
    return {name, [=](Client& client) {
                client.enterCity(gatherer(client.server().rules));
                // Opens the page directly for the target, without a tap in a list, so it also
                // works for a hero the player does not own, such as 1006.
                client.open<UISlaveMsg>({.target = hero});
                client.pass(0.5);
            }};
}

// The list of stars, then the page of one of its heroes, and from there on by these taps.
static ScreenPath stars(const char* name, SamplePlayer (*who)(const Definitions&), int hero = 0,
                        const std::vector<std::string>& taps = {})
{
    return {name, [=](Client& client) {
                client.enterCity(who(client.server().rules));
                auto& view = client.open<UISlaveStar>().get<ScrollView>("ScrollView_11");
                client.pass(1);
                // With hero 0 the path stays on the list, and the taps below are then controls of
                // the list itself, as with man_jiesuo.
                if (hero) {
                    // Rows carry the hero's id as their tag. The result is dereferenced at once,
                    // so the hero must have a row in the list.
                    const Node& row = *view.content().childByTag(hero);
                    // The row may lie outside the visible part, so the list is moved to it before
                    // the tap.
                    view.setOffset(view.offsetToShow(row));
                    client.tap(row);
                    client.pass(1);
                }
                for (const std::string& tap : taps) {
                    client.tap(tap);
                    // The wait follows each tap, so that a window opened by one name is there for
                    // the next: btn_slave_debri_add must have opened before slave_debri_del is
                    // looked for.
                    client.pass(1);
                }
            }};
}

// With a slot, that skill of the main hero as well.
static ScreenPath skills(const char* name, bool rich, const char* slot = nullptr)
{
    return {name, [=](Client& client) {
                // The skills are spread from 0 to 10, so that the slots show different states; the
                // player in the other branch has none of this.
                client.enterCity(rich ? captain(client.server().rules)
                                            .withCoins(128400)
                                            .withDiamonds(2350)
                                            .withSkill(1, 7)
                                            .withSkill(2, 3)
                                            .withSkill(3, 10)
                                            .withSkill(5, 0)
                                            .withItem(80101, 9)
                                      : player());
                auto& screen = client.open<UISkill>();
                client.pass(1);
                // Without a slot the path ends on the skill screen; this keeps a null pointer from
                // reaching the lookup below.
                if (!slot) return;
                client.tap(screen.get(slot));
                // Waits for the skill's own window, so a slot that does not open it will not pass
                // as a finished path.
                client.awaitScreen<UISkillAtt>();
            }};
}

std::vector<ScreenPath> heroScreens()
{
    // Entries that share a hero build on one another: for 1033 the page comes first, then souls,
    // the rise in stars and experience, each with its own further taps. UISlaveStarAll and
    // UISlaveStarNew differ only in the function that makes the player.
    return {
        lineUp("UITroupe", true),
        lineUp("UITroupeArena", true, {.page = "PVP"}),
        lineUp("UITroupeNew", false),
        heroPage("UISlaveMsg", 1),
        heroPage("UISlaveMsgMercenary", 1033),
        heroPage("UISlaveMsgUnknown", 1006),
        stars("UISlaveStar", gatherer),
        stars("UISlaveStarAll", captain),
        stars("UISlaveStarNew", newcomer),
        stars("UISlaveStarJoined", gatherer, 0, {"man_jiesuo"}),
        stars("UISlaveUpStar", gatherer, 1033),
        stars("UISlaveUpStarMain", gatherer, 0, {"hero_msg"}),
        stars("UISlaveUpStarMissing", gatherer, 1006),
        stars("UISlaveUpStarSouls", gatherer, 1033,
              {"btn_slave_debri_add", "slave_debri_del", "Button_584"}),
        stars("UISlaveUpStarRisen", gatherer, 1033, {"btn_slave_debri_add", "upstar_cash"}),
        stars("UISlaveUpExp", gatherer, 1033, {"button_upexp"}),
        skills("UISkill", true),
        skills("UISkillNew", false),
        skills("UISkillAtt", true, "slot_1"),
        skills("UISkillAttNew", false, "slot_2"),
        skills("UISkillAttHighest", true, "slot_3"),
    };
}
