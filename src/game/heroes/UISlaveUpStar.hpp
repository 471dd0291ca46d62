#pragma once

#include "game/heroes/SoulPicker.hpp"
#include "game/scenes/Screen.hpp"

#include <functional>

class CardInfo;
struct MissingHero;

// What the player gives to have a hero of his own: souls, and coins or diamonds.
struct Activation
{
    int item_id = 0;
    StarManager::PayType pay = StarManager::Coin;
    int total = 0;
    int spend = 0;
};

// One hero and what its next star takes. The player puts souls of any heroes into the open slots:
// full ones and coins give a chance, diamonds make it certain. One that isn't his yet can be had
// for diamonds at once.
class UISlaveUpStar : public Screen
{
public:
    struct Handlers
    {
        std::function<void()> changed; // the hero, or the souls
        std::function<void(const Activation&, Then<> joined)> activate;
    };
    UISlaveUpStar(int card_type, Handlers handlers);

private:
    void updateUpStarAtt();
    void showOwn(const CardInfo& hero);
    void showProgress(const CardInfo& hero);
    void showMissing(const MissingHero& hero);
    void leadToSouls(int item);
    void drinkPotions();

    void bindSlot(int slot);
    void showPicker(bool shown);
    void choose(const PlacedSouls::Soul& soul);
    void showSlots();

    const char* whyNot(StarManager::PayType pay) const;
    void sendCardStarUpgrade(StarManager::PayType pay);
    void judge();

    int activationPrice() const;
    void activate();

    int card_type_;
    Handlers handlers_;
    PlacedSouls souls_;
    SoulPicker picker_;
};
