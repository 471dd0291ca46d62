#pragma once

#include "game/pieces/Paging.hpp"
#include "game/player/SkillDetail.hpp"
#include "game/scenes/Screen.hpp"

#include <memory>
#include <vector>

// The skill books that a step takes, eight to a page, each with how many of them the player holds.
// A touch on one leads to where it can be won.
class SkillBooks
{
public:
    explicit SkillBooks(Screen& screen);

    void show(const std::vector<SkillDetail::Books>& books);
    bool enough() const;
    // Lets a quest's pointer stand over the first that there are too few of.
    void pointAtMissing();

private:
    std::size_t firstMissing() const;
    Widget& slot(std::size_t index) const;
    void showBook(Widget& slot, const SkillDetail::Books& book);

    Screen& screen_;
    PageView& pages_;
    std::shared_ptr<Widget> page_;
    Paging paging_;
    std::vector<SkillDetail::Books> books_;
};
