#pragma once

#include <string>
#include <vector>

// What every screen may ask for: the requests to the server, which also keep the player's records,
// and the small things that screens share. Declared here as a whole; each feature defines its own
// part in its own folder.
class PublicApi
{
public:
    // One line that floats over the screen for two seconds: a text, or the code of an error. "#RED"
    // is for what went wrong, any other colour for good news.
    void setErrorNoticeMessage(const std::string& text, const std::string& color = "#RED",
                               bool isCode = false);
    void hiddenErrorNoticeMessage();
};
