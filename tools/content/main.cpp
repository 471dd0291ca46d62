/*
 * Runs the makers in a fixed order over one shared Content and saves only after the last of them,
 * so an exception on the way ends the program with 1 before anything reaches save.
 */
#include "Content.hpp"

#include <cstdio>
#include <exception>

int main(int count, char** arguments)
{
    if (count != 3) {
        std::fprintf(stderr, "usage: make-content SOURCES TARGET\n");
        return 2;
    }
    try {
        Content content(arguments[1], arguments[2]);
        makeHeroes(content);
        makeGoods(content);
        makeShop(content);
        makeEvents(content);
        makeCampaign(content);
        makeHell(content);
        makePaths(content);
        makeQuests(content);
        content.save();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "make-content: %s\n", error.what());
        return 1;
    }
}
