/*
 * Lays out the books that a skill step takes on pages copied from one template, and tells whether
 * the player has enough of them. show keeps the list, and the later questions go through that
 * copy. The numbers held are read from the player's book list at each call, so enough can change
 * its answer without another show, while the labels keep what they showed.
 */
#include "game/heroes/SkillBooks.hpp"

#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/common/Find.hpp"
#include "game/guide/Guides.hpp"
#include "game/pieces/Goods.hpp"
#include "game/player/PlayerInfo.hpp"

#include <fmt/format.h>

#include <algorithm>

static constexpr std::size_t booksOnPage = 8;
static constexpr float bookWidth = 100;
static constexpr Color enoughColor{107, 61, 28, 255};
static constexpr Color missingColor{255, 0, 0, 255};

static int held(int book)
{
    const auto* const stack = findIn(app.GameSession->getPlayerInfo().getSkillBookList(), book);
    return stack ? stack->num : 0;
}

SkillBooks::SkillBooks(Screen& screen)
    : screen_(screen),
      pages_(screen.get<PageView>("skillbook_list")),
      page_(std::static_pointer_cast<Widget>(screen.get<Widget>("book_page").remove())),
      paging_(pages_, screen.get<Widget>("paging"))
{}

void SkillBooks::show(const std::vector<SkillDetail::Books>& books)
{
    books_ = books;
    pages_.clear();
    for (std::size_t i = 0; i < books.size(); i += booksOnPage) {
        // A page that isn't full is shifted by half of its free width, so that its books stand in
        // the middle. Of 10 books the second page has 2, which leaves 6 free and moves it by 300.
        const auto free = static_cast<float>(booksOnPage - std::min(booksOnPage, books.size() - i));
        pages_.push(copy(*page_)).get("books").setPosition(free * bookWidth / 2, 0);
    }
    paging_.update();
    // Goes over whole pages, since each copy brings all eight cells: with 10 books there are 16,
    // and the last 6 are hidden.
    for (std::size_t i = 0; i < static_cast<std::size_t>(pages_.count()) * booksOnPage; ++i) {
        slot(i).setVisible(i < books.size());
        if (i < books.size()) showBook(slot(i), books[i]);
    }
}

Widget& SkillBooks::slot(std::size_t index) const
{
    // Pages count from 0 and the cells' names from 1: index 10 is item_3 on page 1.
    return pages_.item(static_cast<int>(index / booksOnPage))
        .get<Widget>(fmt::format("item_{}", index % booksOnPage + 1));
}

void SkillBooks::showBook(Widget& slot, const SkillDetail::Books& book)
{
    const int num = held(book.item_id);
    const Goods goods = Goods::item(book.item_id);
    showGoods(slot.get<Widget>("book"), goods);
    slot.get<Widget>("book").setLook(num > 0 ? Look::plain : Look::grey);
    slot.get<Label>("text_name").setText(goods.name);
    slot.get<Label>("text_num").setText(std::to_string(num));
    slot.get<Label>("text_num").setColor(num < book.total ? missingColor : enoughColor);
    slot.get<Label>("text_total").setText(fmt::format("/{}", book.total));
    // The id is captured by value, as book belongs to the caller's list and may be gone by the
    // time of the touch.
    slot.onTap([this, id = book.item_id] { openWay(screen_, doors::navigator, {.target = id}); });
}

std::size_t SkillBooks::firstMissing() const
{
    // Gives books_.size() if nothing is missing, which is what enough looks for. An empty list is
    // therefore enough.
    const auto missing = std::ranges::find_if(
        books_, [](const auto& book) { return held(book.item_id) < book.total; });
    return static_cast<std::size_t>(missing - books_.begin());
}

bool SkillBooks::enough() const
{
    return firstMissing() == books_.size();
}

void SkillBooks::pointAtMissing()
{
    // Call it only while enough is false; otherwise the index lies past the last book and there is
    // no cell to point at.
    const std::size_t missing = firstMissing();
    pages_.setPage(static_cast<int>(missing / booksOnPage));
    paging_.update();
    constexpr int above = 2;
    TOQUESTGUIDE(slot(missing), screen_, above);
}
