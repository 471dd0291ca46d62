/*
 * Reads a help text, turns it line by line into rich-text markup and opens it over the calling
 * screen, which stays visible.
 */
#include "game/pieces/Help.hpp"

#include "engine/Guard.hpp"
#include "engine/Loop.hpp"
#include "game/scenes/Opening.hpp"
#include "game/scenes/networkconnections.hpp"

#include <fmt/format.h>

#include <sstream>

void openHelp(Screen& opener, const std::string& topic)
{
    const auto file = loop().files.read("help/" + topic + ".txt");
    if (!file) throw Error("there is no help about " + topic);
    std::istringstream lines(*file);
    std::string title, line, markup;
    std::getline(lines, title);
    while (std::getline(lines, line)) {
        // Breaks go between lines. An empty line still becomes "<white></>", so blank lines
        // survive, even a leading one.
        if (!markup.empty()) markup += "<newline/>";
        markup += line.starts_with('<') ? line : fmt::format("<white>{}</>", line);
    }
    openOver(opener, networkconnections::information(title, markup), {.hidesOpener = false});
}
