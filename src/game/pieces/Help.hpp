#pragma once

#include <string>

class Screen;

// Opens the box that explains a screen. Each text is a file of its own, resource/ui/help/TOPIC.txt:
// the title in the first line, the text below it. A line is white, or in the mark-up of UIRichText
// if it begins with a tag.
void openHelp(Screen& opener, const std::string& topic);
