#pragma once

#include "game/heroes/PlacedSouls.hpp"
#include "game/pieces/Paging.hpp"
#include "game/scenes/Screen.hpp"

#include <functional>
#include <vector>

// Fills a copy of the fragment "soul". `most` is how many there could be in its place.
void showSoul(engine::Widget& cell, const PlacedSouls::Soul& soul, int most);

// The souls that the player can put in, nine to a page.
class SoulPicker
{
public:
    SoulPicker(Screen& screen, std::function<void(const PlacedSouls::Soul&)> chosen);

    void show(std::vector<PlacedSouls::Soul> souls);
    engine::Widget& cell(int index) const;

private:
    void bind(int page);

    engine::PageView& pages_;
    Paging paging_;
    std::function<void(const PlacedSouls::Soul&)> chosen_;
    std::vector<PlacedSouls::Soul> souls_;
};
