#pragma once

#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/ScrollView.hpp"

#include <functional>
#include <memory>
#include <string>
#include <vector>

// Copies of one cell in a scroll view, built one a frame, so that opening a long list never stalls
// the game. A view that scrolls upwards gets rows, one that scrolls sideways gets columns.
class CellGrid
{
public:
    using Fill = std::function<void(engine::Widget& cell, int index)>;

    // `across` cells stand beside each other across the way that the view scrolls; `step` is how
    // far they are apart. The view outlives the grid.
    CellGrid(engine::ScrollView& view, std::shared_ptr<engine::Widget> cell, int across,
             engine::Size step);
    ~CellGrid() { stop(); }
    CellGrid(const CellGrid&) = delete;

    // Leaves the first places to something that the page has there by itself.
    void leavePlaces(int places) { left_ = places; }
    // What the view says while it has no cell.
    void sayWhenEmpty(const std::string& text);

    // Shows other cells from the beginning. The first is there at once. What is taken out meanwhile
    // doesn't change the numbers that `fill` gets for the others.
    void build(int count, Fill fill, std::function<void()> built = {});
    // Stops building. To be called when a page is left before all its cells are there.
    void stop() { work_.cancel(); }

    int count() const { return static_cast<int>(cells_.size()); } // of those that are built
    engine::Widget& cell(int index) const { return *cells_.at(static_cast<std::size_t>(index)); }
    // Takes a cell out; those behind it close up.
    void remove(const engine::Widget& cell);

private:
    void addCell();
    void makeRoom();
    engine::Vec2 place(int index) const;
    void showEmpty();

    engine::ScrollView& view_;
    std::shared_ptr<engine::Widget> template_;
    int across_;
    engine::Size step_;
    std::vector<engine::Widget*> cells_;
    engine::Image* empty_ = nullptr; // a plate with the words
    int left_ = 0;
    int total_ = 0;   // that were asked for
    int next_ = 0;    // of those
    int planned_ = 0; // that there will be, without those that were taken out
    Fill fill_;
    std::function<void()> built_;
    engine::TimerHandle work_;
};
