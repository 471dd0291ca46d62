/*
 * Walks through the guild pages by their buttons and checks which layout is on top after each way
 * back. One button closes a single page, another goes down to the list, and a third leaves the
 * city alone.
 */
#include "game/city/MainScene.hpp"
#include "game/guild/GuildPage.hpp"
#include "game/scenes/Opening.hpp"
#include "rehearsal/Client.hpp"

#include <gtest/gtest.h>

// The pages lead to each other, and out again on three ways.
TEST(Guild, PagesCloseOneByOneDownToTheListOrAllAtOnce)
{
    Client client(player().withLevel(40));
    // Looks each button up on the page that is on top at that moment, so one list can lead through
    // several pages.
    const auto follow = [&](std::initializer_list<const char*> buttons) {
        for (const char* const button : buttons) {
            client.pass(0.2);
            client.tap(client.shown<GuildPage>()->get(button));
        }
        client.pass(0.2);
    };
    const auto shows = [&](const char* page) {
        // No page may be left at all, so the pointer is tested before its source is read.
        return client.shown<GuildPage>() &&
               client.shown<GuildPage>()->source() == std::string(page) + ".ExportJson";
    };
    openOver(*client.shown<MainScene>(), make<GuildPage>("UIGuild"));
    follow({"join_btn_2", "button_detail", "button_event"});
    EXPECT_TRUE(shows("UIGuildBattle"));
    follow({"return_btn"});
    EXPECT_TRUE(shows("UIGuildDetail"));
    follow({"button_exit"});
    EXPECT_TRUE(shows("UIGuild"));
    follow({"join_btn_2", "button_detail", "button_event", "back_btn"});
    EXPECT_FALSE(client.shown<GuildPage>());
    EXPECT_TRUE(client.shown<MainScene>());
}
