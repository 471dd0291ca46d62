/*
 * Fills a scroll view with copies of one cell, spread over frames, and keeps them in order when
 * one is taken out. build sizes the view for all cells at once and then lets addCell run each
 * frame until next_ reaches total_. Places are worked out from a cell's index in cells_, while
 * fill gets the number from next_; the two part ways once a cell has been removed during building.
 */
#include "game/pieces/CellGrid.hpp"

#include "engine/Actions.hpp"
#include "engine/Layout.hpp"
#include "engine/Loop.hpp"

#include <algorithm>

using namespace engine;

static constexpr double closeUpSeconds = 0.15;

CellGrid::CellGrid(ScrollView& view, std::shared_ptr<Widget> cell, int across, Size step)
    : view_(view),
      template_(std::move(cell)),
      across_(across),
      step_(step)
{
    // The pattern leaves the page, and template_ keeps it alive. It is made visible so that its
    // copies are too.
    template_->remove();
    template_->setVisible(true);
}

void CellGrid::sayWhenEmpty(const std::string& text)
{
    constexpr Size margin{60, 30};
    if (empty_) empty_->remove();
    empty_ = &view_.add(make<Image>(loop().pictures.frame("row.png")));
    auto& words = empty_->add(make<Label>(text, loop().layouts.style("heading")));
    // The plate is fitted to the words, with 60 more in width and 30 in height.
    empty_->setSize({words.size().width + margin.width, words.size().height + margin.height});
    words.setPosition(empty_->size().width / 2, empty_->size().height / 2);
    showEmpty();
}

void CellGrid::showEmpty()
{
    if (!empty_) return;
    empty_->setVisible(planned_ == 0);
    empty_->setPosition(view_.innerSize().width / 2, view_.innerSize().height / 2);
}

void CellGrid::build(int count, Fill fill, std::function<void()> built)
{
    // An unfinished earlier build has to end before its cells and counters are replaced.
    stop();
    for (Widget* const cell : cells_) cell->remove();
    cells_.clear();
    planned_ = total_ = count;
    next_ = 0;
    fill_ = std::move(fill);
    built_ = std::move(built);
    makeRoom();
    showEmpty();
    // Heights are counted from the bottom, so the beginning of a vertical list is at view height
    // minus inner height: 400 - 1000 = -600.
    view_.setOffset(view_.direction() == ScrollView::Direction::vertical
                        ? Vec2{0, view_.size().height - view_.innerSize().height}
                        : Vec2{});
    // The timer is set before the first cell is added, because addCell cancels it when nothing is
    // left to build, as with a count of 0 or 1.
    work_ = view_.everyFrame([this] { addCell(); });
    addCell();
}

void CellGrid::addCell()
{
    if (next_ < total_) {
        auto& cell = view_.add(copy(*template_));
        cell.setPosition(place(count()));
        cells_.push_back(&cell);
        fill_(cell, next_++);
    }
    if (next_ < total_) return;
    stop();
    // Emptied before it is called, so it runs once and may itself start another build.
    if (built_) std::exchange(built_, {})();
}

void CellGrid::remove(const Widget& cell)
{
    const auto gone = std::ranges::find(cells_, &cell);
    if (gone == cells_.end()) return;
    (*gone)->remove();
    const auto first = static_cast<int>(gone - cells_.begin());
    cells_.erase(gone);
    --planned_;
    makeRoom();
    showEmpty();
    for (int i = first; i < count(); ++i) {
        // A cell may still be moving after an earlier removal, and that move would carry it to an
        // outdated place.
        this->cell(i).stopActions();
        this->cell(i).run(moveTo(closeUpSeconds, place(i)));
    }
}

void CellGrid::makeRoom()
{
    // Rounds up to full lines: 1 place left free, 7 cells and 3 across give (1 + 7 + 2) / 3 = 3.
    const auto lines = static_cast<float>((left_ + planned_ + across_ - 1) / across_);
    const float height = view_.innerSize().height;
    if (view_.direction() == ScrollView::Direction::vertical)
        view_.setInnerSize({view_.size().width, lines * step_.height});
    else
        view_.setInnerSize({lines * step_.width, view_.size().height});
    // The rows hang from the top, which has moved.
    const float grown = view_.innerSize().height - height;
    for (Widget* const cell : cells_) cell->setPosition(cell->x(), cell->y() + grown);
}

// The middle of a cell's place.
Vec2 CellGrid::place(int index) const
{
    // With 3 across in rows, index 4 is column 1 and row 1. The last terms below shift the point
    // for a cell whose anchor isn't its middle.
    index += left_;
    const bool rows = view_.direction() == ScrollView::Direction::vertical;
    const int column = rows ? index % across_ : index / across_;
    const int row = rows ? index / across_ : index % across_;
    const Vec2 anchor = template_->anchor();
    const Size size = template_->size();
    return {(static_cast<float>(column) + 0.5f) * step_.width + (anchor.x - 0.5f) * size.width,
            view_.innerSize().height - (static_cast<float>(row) + 0.5f) * step_.height +
                (anchor.y - 0.5f) * size.height};
}
