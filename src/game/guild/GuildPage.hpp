#pragma once

#include "game/scenes/Screen.hpp"

#include <string>

// The guilds that are to come. Five pages with sample rows lead to each other and ask nothing of
// the server; players can't reach them yet. Each has the name of its layout: "UIGuild" lists all
// guilds, and "UIGuildSearch", "UIGuildManager", "UIGuildDetail" and "UIGuildBattle" open from it.
class GuildPage : public Screen
{
public:
    explicit GuildPage(const std::string& name);

    void back();          // closes all of them
    void returnToGuild(); // closes all but the list

private:
    void bindButtons(const std::string& name);
    void addTexts(const std::string& name);
    void open(const std::string& name);
    void turnList();
    GuildPage* pageBelow() const { return dynamic_cast<GuildPage*>(opener()); }
};
