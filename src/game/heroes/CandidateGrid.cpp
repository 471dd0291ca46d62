/*
 * Fills a paged grid of cards with the heroes and pets that a line-up doesn't have yet. addPages
 * builds the cards once and ties their taps to an index, not to a candidate. showAllBut then
 * replaces candidates_ and refills each card, so the same index may mean somebody else afterwards.
 * Taps look the index up in candidates_ and hand the candidate to the handlers, which belong to
 * the owner of the grid.
 */
#include "game/heroes/CandidateGrid.hpp"

#include "game/App.hpp"
#include "game/guide/Guides.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/player/CardInfo.hpp"
#include "game/player/LineUp.hpp"
#include "game/player/PetInfo.hpp"

#include <fmt/format.h>

#include <tuple>

static constexpr int pageCards = 12;
static constexpr float dotSpacing = 30;

// Pets first, then the best.
static std::vector<Candidate> listAllBut(const LineUp& lineUp)
{
    std::vector<Candidate> all;
    // A line-up without a pet has an empty pet_id, which equals no id, so all pets are listed.
    for (const auto& [id, pet] : app.GameSession->getPetInfo().getPetList())
        if (lineUp.pet_id != id) all.push_back({true, id, pet.star, pet.level, pet.getPetType()});
    for (const auto& [type, hero] : app.GameSession->getSlaves())
        if (!lineUp.slave_type.contains(type))
            all.push_back({false, type, hero.star, hero.level, hero.define.role_type});
    // Ascending order with negated values puts high stars and levels first: five stars at level 10
    // come before four stars at level 60. The id settles ties, so that equal candidates don't
    // change places between calls.
    std::ranges::sort(all, {}, [](const Candidate& one) {
        return std::tuple(!one.isPet, -one.star, -one.level, one.job, one.id);
    });
    return all;
}

CandidateGrid::CandidateGrid(Screen& screen, Handlers handlers)
    : screen_(screen),
      handlers_(std::move(handlers)),
      pages_(screen.get<PageView>("candidates")),
      paging_(pages_, screen.get<Widget>("paging"), dotSpacing)
{
    addPages();
}

void CandidateGrid::addPages()
{
    // The panel is taken out of the screen and serves only as the pattern for the pages, each of
    // which is a copy.
    const auto page = std::static_pointer_cast<Widget>(screen_.get("Panel_60").remove());
    const auto owned = static_cast<int>(app.GameSession->getSlaves().size() +
                                        app.GameSession->getPetInfo().getPetList().size());
    // Up to 12 fit on one page, 13 need two and 30 need three. This is counted once, so the grid
    // doesn't grow with heroes gained later.
    const int count = owned <= pageCards ? 1 : owned / pageCards + 1;
    for (int i = 0; i < count; ++i) pages_.push(copy(*page));
    paging_.update();
    for (int i = 0; i < count * pageCards; ++i) {
        Widget& one = card(i);
        one.onTap([this, i] { choose(i); });
        one.onPress([&one](Press press, const Touch&) {
            one.get("Image_select").setVisible(press == Press::began || press == Press::moved);
        });
        one.get<Widget>("btn_att").onTap(
            [this, i] { handlers_.asked(candidates_.at(static_cast<std::size_t>(i))); });
    }
}

Widget& CandidateGrid::card(int index) const
{
    // Index 13 is card_2 on the second page: pages count from 0, the names of the cards from 1.
    return pages_.item(index / pageCards)
        .get<Widget>(fmt::format("card_{}", index % pageCards + 1));
}

void CandidateGrid::showAllBut(const LineUp& lineUp)
{
    candidates_ = listAllBut(lineUp);
    for (int i = 0; i < pages_.count() * pageCards; ++i) fill(i);
    // Pets are sorted to the front, so the first entry that isn't one is the best hero, and the
    // guide points at its card.
    const auto hero = std::ranges::find(candidates_, false, &Candidate::isPet);
    if (hero != candidates_.end()) {
        const Widget& first = card(static_cast<int>(hero - candidates_.begin()));
        toGuide("Arena", 2, {.Layer = &screen_, .pos = first.toScreen({4, 7})});
    }
    QuestGuideDo(screen_);
}

void CandidateGrid::showFirstPage()
{
    pages_.setPage(0);
    paging_.update();
}

void CandidateGrid::fill(int index)
{
    Widget& one = card(index);
    const bool there = index < static_cast<int>(candidates_.size());
    auto& portrait = one.get<Widget>("portrait");
    portrait.setVisible(there);
    one.get("btn_att").setVisible(there);
    one.get("nobody").setVisible(!there);
    if (!there) return;
    const Candidate& who = candidates_[static_cast<std::size_t>(index)];
    if (who.isPet)
        showPet(portrait, who.star, who.id, who.level);
    else
        showHero(portrait, define::Card::id(who.star, who.id), who.level);
}

void CandidateGrid::choose(int index)
{
    // Reported before the check for an empty card, so the guide hears of that tap too.
    TOGUIDEBYTOUCH(GuidePhase::tapped);
    if (index >= static_cast<int>(candidates_.size())) return;
    // A copy, because the handler may call showAllBut, which replaces candidates_ while the
    // candidate is still in use.
    const Candidate who = candidates_[static_cast<std::size_t>(index)];
    handlers_.chosen(who);
    TOGUIDEBYTOUCH(GuidePhase::arrived);
    if (index == 0) QuestGuideDo(lineUpGuide, 3, screen_);
    toGuide("Arena", 3, {.Layer = &screen_});
}
