#pragma once

#include "engine/PageView.hpp"
#include "game/pieces/Paging.hpp"
#include "game/scenes/Screen.hpp"

#include <functional>
#include <vector>

struct LineUp;

inline constexpr int lineUpGuide = 124; // of questGuides.json

// Somebody who could join a line-up.
struct Candidate
{
    bool isPet = false;
    int id = 0; // a card type, or a pet
    int star = 0;
    int level = 0;
    int job = 0; // an occupation, or a pet's kind
};

// The pages of all heroes and pets that are not in a line-up yet, twelve to a page. There are
// always as many pages as everybody together would need, so that none comes or goes while heroes
// do.
class CandidateGrid
{
public:
    struct Handlers
    {
        std::function<void(const Candidate&)> chosen;
        std::function<void(const Candidate&)> asked; // what this one is able to
    };
    CandidateGrid(Screen& screen, Handlers handlers);

    // Stays on its page.
    void showAllBut(const LineUp& lineUp);
    void showFirstPage();
    engine::Widget& card(int index) const;

private:
    void addPages();
    void fill(int index);
    void choose(int index);

    Screen& screen_;
    Handlers handlers_;
    engine::PageView& pages_;
    Paging paging_;
    std::vector<Candidate> candidates_;
};
