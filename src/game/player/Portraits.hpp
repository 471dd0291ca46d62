#pragma once

#include <string>

namespace define {
struct Card;
}

// The kinds of pictures that there are of every hero and monster: the whole figure on a card and on
// a narrow one, the figure alone, and the head in a frame.
enum class heroIconType
{
    vertical,
    tall,
    half,
    small
};

// The picture's file for a role, or for a figure by its three digits.
std::string getHeroIconPath(int role, heroIconType kind);
std::string getHeroIconPath(const std::string& model, heroIconType kind);

// The three digits that a role's figure has in the names of its files.
std::string modelOf(const define::Card& role);
// Its portrait in lists of heroes: 's', 'm' or 'l'.
std::string thumbnailOf(const define::Card& role, char size);
// And on a medal, for bars over a fight.
std::string roundIconOf(const define::Card& role);
