/*
 * Lists the rounds of a sweep with a row of sums at the end, and scrolls down through them by
 * timer. The constructor builds all rows from the reply, wires the two buttons and starts the
 * scrolling last. "Back" returns to the screen below and carries on its sweep guide; "again"
 * closes the box and calls the caller, unless there is a reason against it, which is shown
 * instead.
 */
#include "game/campaign/UISweepResult.hpp"

#include "Fight.pb.h"
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "engine/Slider.hpp"
#include "game/App.hpp"
#include "game/campaign/Sweep.hpp"
#include "game/guide/Guides.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/NumberText.hpp"
#include "rules/definitions/Card.hpp"

#include <fmt/format.h>

#include <algorithm>

static constexpr int heroPlaces = 5;
// The pet takes the cell after the five heroes, so it uses member_6 and exp_6.
static constexpr int petPlace = 6;
static constexpr int rewardPlaces = 6;

UISweepResult::UISweepResult(const pb::SectionSweepResponse& reply, const std::string& whyNotAgain,
                             std::function<void()> again)
    : Screen("SweepResult.ExportJson"),
      list_(get<ListView>("ScrollView")),
      round_(takeTemplate<Widget>("round"))
{
    for (const pb::SectionSweepItem& round : reply.sweep_list()) addRound(round);
    setCoinAndExp(reply);
    get<Button>("btn_back").onTap([this] {
        // Asked for before exit(), since the guide goes on in that screen once this one has
        // closed.
        Screen* const below = opener();
        exit();
        if (below) QuestGuideDo(sweepGuide, 4, *below);
    });
    auto& button = get<Button>("btn_again");
    button.setLook(whyNotAgain.empty() ? Look::plain : Look::grey);
    // A grey button still takes taps, so that it can say why a repeat isn't possible.
    button.onTap([this, whyNotAgain, again = std::move(again)] {
        if (!whyNotAgain.empty()) return PublicApi::setErrorNoticeMessage(whyNotAgain);
        const auto next = again;
        exit();
        next();
    });
    scrollIn(reply.sweep_list_size());
}

// The main hero has the lowest card type of all.
static std::vector<pb::FightCardPB> inOrder(const pb::SectionSweepItem& round)
{
    std::vector<pb::FightCardPB> cards(round.join_cards().begin(), round.join_cards().end());
    std::ranges::sort(cards, {}, &pb::FightCardPB::card_type);
    return cards;
}

static std::string gained(int exp)
{
    return "+" + addStringSpace(exp);
}

void UISweepResult::addRound(const pb::SectionSweepItem& round)
{
    auto& row = list_.push(copy(*round_));
    row.get<Label>("round_title").setText(fmt::format("第 {} 战", round.index()));
    // Finds a cell by kind and number, counted from 1, and makes it visible. Cells that nobody
    // asks for stay as the template has them.
    const auto place = [&row](const char* kind, int number) -> Widget& {
        auto& cell = row.get<Widget>(fmt::format("{}_{}", kind, number));
        cell.setVisible(true);
        return cell;
    };
    const auto heroes = inOrder(round);
    // Heroes beyond the fifth are left out; with fewer, the remaining cells aren't touched.
    for (int i = 0; i < std::min<int>(heroPlaces, static_cast<int>(heroes.size())); ++i) {
        const pb::FightCardPB& card = heroes[static_cast<std::size_t>(i)];
        showHero(place("member", i + 1), define::Card::id(card.star(), card.card_type()),
                 card.level());
        row.get<Label>(fmt::format("exp_{}", i + 1)).setText(gained(card.delta_xp()));
    }
    // A message without a pet reads as one with pet_id 0, the protobuf default, and is skipped.
    if (const pb::PetPB& pet = round.join_pet(); pet.pet_id()) {
        showPet(place("member", petPlace), pet.star(), pet.pet_id(), pet.level());
        row.get<Label>(fmt::format("exp_{}", petPlace)).setText(gained(pet.delta_xp()));
    }
    for (int i = 0; i < std::min(rewardPlaces, round.reward_list_size()); ++i) {
        const pb::DefineRewardItem& loot = round.reward_list(i);
        const Goods goods = Goods::reward(loot.type(), std::atoi(loot.id().c_str()), loot.num());
        showGoods(place("loot", i + 1), goods);
        row.get<Label>(fmt::format("lootname_{}", i + 1)).setText(goods.name);
    }
}

// Only the main hero's experience is summed, not that of the whole team. Two rounds with 100 coins
// each, in which the main hero gains 30 and the others 20, give +200 coins and +60 experience. It
// must run after the rounds are added, as its row is pushed to the end of the list.
void UISweepResult::setCoinAndExp(const pb::SectionSweepResponse& reply)
{
    int coins = 0, exp = 0;
    for (const pb::SectionSweepItem& round : reply.sweep_list()) {
        coins += round.coinreward();
        if (const auto heroes = inOrder(round); !heroes.empty()) exp += heroes.front().delta_xp();
    }
    const auto sum = takeTemplate<Widget>("sum");
    sum->get<Label>("gold_label").setText(gained(coins));
    sum->get<Label>("exp_label").setText(gained(exp));
    list_.push(sum);
}

// Scrolls once a second, each time for 0.4 seconds, so one move ends before the next begins. For
// three rounds that is at 1, 2 and 3 seconds; touch and the slider handle are held back until the
// third.
void UISweepResult::scrollIn(int rounds)
{
    constexpr double pace = 1;
    constexpr double move = 0.4;
    list_.setTouchEnabled(false);
    auto& handle = get<Widget>("slidertop");
    handle.parent()->setVisible(false);
    after(pace * rounds, [this, &handle] {
        list_.setTouchEnabled(true);
        joinHandle(list_, handle);
    });
    for (int i = 1; i <= rounds; ++i)
        after(pace * i, [this, i] { list_.scrollTo(list_.offsetToShow(list_.item(i)), move); });
}
