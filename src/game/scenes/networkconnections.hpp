#pragma once

#include "game/scenes/Screen.hpp"

#include <functional>
#include <memory>
#include <string>

// The game's small boxes. Three that the transport puts up by itself and takes away again, and five
// that screens open, which close themselves.
namespace networkconnections {

// Their tags on the running scene.
inline constexpr int noConnectionTag = 2;
inline constexpr int serverNoticeTag = 3;
inline constexpr int maintenanceTag = 4;

// Lies over the log-in of who has been led back there, and takes no touches.
std::shared_ptr<Screen> connectedAgain();
std::shared_ptr<Screen> noConnection();
// A server without a text of its own is in maintenance.
std::shared_ptr<Screen> serverNotice(const std::string& markup);
std::shared_ptr<Screen> maintenance();

// A title and a text in the mark-up of UIRichText, which scrolls if it is long: over the given
// height at least.
std::shared_ptr<Screen> information(const std::string& title, const std::string& markup,
                                    float innerHeight = 0);

// A title and a plain text; any touch closes it.
std::shared_ptr<Screen> tips(const std::string& title, const std::string& text);

// What an item is, with a button that may do something before the box closes.
enum class Confirm
{
    collect,
    agree
};
std::shared_ptr<Screen> itemTip(const std::string& name, const std::string& description,
                                std::function<void()> confirm = {},
                                Confirm button = Confirm::agree);

// Asks before diamonds are spent. What it confirms runs once the box has gone. Without a
// description the box asks whether to buy another try.
std::shared_ptr<Screen> cost(std::function<void()> confirm, const std::string& description,
                             int diamonds);

} // namespace networkconnections
