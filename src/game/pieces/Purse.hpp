#pragma once

#include <string>

// What something costs.
struct Price
{
    enum class Money
    {
        coins,
        diamonds
    };
    Money money = Money::diamonds;
    int amount = 0;
};
inline Price coins(int amount)
{
    return {Price::Money::coins, amount};
}
inline Price diamonds(int amount)
{
    return {Price::Money::diamonds, amount};
}

// Whether the player can pay that. If not, a toast says what is missing, in the words of the screen
// that asks.
bool affords(Price price, const std::string& missing);
