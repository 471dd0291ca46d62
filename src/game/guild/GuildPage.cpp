/*
 * Builds any of the guild pages from its name and two tables, one for buttons and one for sample
 * texts. The constructor loads the layout of that name, then picks the rows that carry it, so a
 * new button or text is a new row and no new code. Pages stack: open lays another GuildPage over
 * this one, and back and returnToGuild walk down the stack through pageBelow, closing as they go.
 */
#include "game/guild/GuildPage.hpp"

#include "engine/Button.hpp"
#include "game/pieces/Help.hpp"
#include "game/scenes/Opening.hpp"
#include "game/scenes/UIRichText.hpp"

#include <fmt/format.h>

#include <cstdio>

// What a tap can lead to. Each value needs its case in the switch of bindButtons, where a tap
// without one would do nothing.
enum Does
{
    opens,
    exits,
    closesAll,
    returnsToList,
    helps,
    turns,
    searches
};

// One button of one page, with page and button spelled as in the layouts. Only opens reads next,
// which names the page to lay on top.
struct PageButton
{
    std::string_view page;
    const char* button;
    Does does;
    const char* next = "";
};
static constexpr PageButton buttons[]{
    {"UIGuild", "back_btn", exits},
    {"UIGuild", "mes_btn", helps},
    {"UIGuild", "find_btn", opens, "UIGuildSearch"},
    {"UIGuild", "creat_btn", opens, "UIGuildManager"},
    {"UIGuild", "join_btn_1", opens, "UIGuildManager"},
    {"UIGuild", "join_btn_2", opens, "UIGuildManager"},
    {"UIGuild", "join_btn_3", opens, "UIGuildManager"},
    {"UIGuild", "join_btn_4", opens, "UIGuildManager"},
    {"UIGuildSearch", "back_btn", closesAll},
    {"UIGuildSearch", "return_btn", exits},
    {"UIGuildSearch", "guild_search", searches},
    {"UIGuildSearch", "button_battleinfo", opens, "UIGuildBattle"},
    {"UIGuildManager", "back_btn", closesAll},
    {"UIGuildManager", "mes_btn", helps},
    {"UIGuildManager", "button_change", turns},
    {"UIGuildManager", "button_detail", opens, "UIGuildDetail"},
    {"UIGuildManager", "button_battle", opens, "UIGuildBattle"},
    {"UIGuildManager", "button_guildlist", opens, "UIGuildSearch"},
    {"UIGuildDetail", "back_btn", closesAll},
    {"UIGuildDetail", "return_btn", exits},
    {"UIGuildDetail", "button_exit", returnsToList},
    {"UIGuildDetail", "button_event", opens, "UIGuildBattle"},
    {"UIGuildBattle", "back_btn", closesAll},
    {"UIGuildBattle", "return_btn", exits},
};

static constexpr const char* wars = "<white>共进行</><guildorange>30</><white>场帮战</>";
static constexpr const char* wins = "<white>总胜率</><guildorange>456%</><white>（17胜13败）</>";
static constexpr const char* welcome =
    "<white>-恭喜新成员</><battleyellow>xxxxx</><white>加入公会</>";

// A text in rich text markup and its place on the page. Rows with the same page and text are
// meant: they fill a list with samples.
struct PageText
{
    std::string_view page;
    const char* text;
    float x, y;
};
static constexpr PageText texts[]{
    {"UIGuildSearch", wars, 1040, 310},
    {"UIGuildSearch", wins, 1040, 280},
    {"UIGuildDetail", welcome, 980, 440},
    {"UIGuildDetail", welcome, 980, 418},
    {"UIGuildDetail", welcome, 980, 396},
    {"UIGuildDetail", welcome, 980, 374},
    {"UIGuildDetail", welcome, 980, 352},
    {"UIGuildBattle", wars, 1020, 510},
    {"UIGuildBattle", wins, 1020, 480},
    {"UIGuildBattle", wars, 1020, 350},
    {"UIGuildBattle", wins, 1020, 320},
    {"UIGuildBattle", "<white>周三20:00-待公布</>", 1020, 190},
    {"UIGuildBattle", "<white>周三21:00-待公布</>", 1020, 170},
    {"UIGuildBattle", "<white>周四20:00-待公布</>", 1020, 150},
};

// The base class gets the layout first, because bindButtons looks up its buttons by name.
// "UIGuild" stands for "UIGuild.ExportJson".
GuildPage::GuildPage(const std::string& name) : Screen(name + ".ExportJson")
{
    std::printf("create %s\n", name.c_str());
    bindButtons(name);
    addTexts(name);
}

void GuildPage::bindButtons(const std::string& name)
{
    for (const PageButton& row : buttons) {
        if (row.page != name) continue;
        // The row is captured by reference, which holds as long as the page does because the table
        // is static.
        get<Button>(row.button).onTap([this, &row] {
            switch (row.does) {
            case opens: return open(row.next);
            case exits: return exit();
            case closesAll: return back();
            case returnsToList: return returnToGuild();
            case helps: return openHelp(*this, "guild");
            case turns: return turnList();
            case searches: std::puts("搜索搜索");
            }
        });
    }
}

void GuildPage::addTexts(const std::string& name)
{
    for (const PageText& row : texts)
        if (row.page == name)
            add(make<UIRichText>(row.text, 16, Size{260, 20})).setPosition(row.x, row.y);
}

void GuildPage::open(const std::string& name)
{
    openOver(*this, make<GuildPage>(name));
}

void GuildPage::back()
{
    // Asked before exit, while this page still stands on its opener. From a battle page over a
    // detail page over the list, the calls close battle, detail and list in turn, and stop where
    // the opener is no GuildPage.
    GuildPage* const below = pageBelow();
    exit();
    if (below) below->back();
}

void GuildPage::returnToGuild()
{
    GuildPage* const below = pageBelow();
    // The lowest guild page has none below it and returns before exit, so it is the one that
    // stays. With battle over detail over the list, two pages close.
    if (!below) return;
    exit();
    below->returnToGuild();
}

// One list lies behind the other.
void GuildPage::turnList()
{
    get("button_change").setRotation(get("button_change").rotation() + 180);
    // Both flags are flipped, so one list is in view only if the layout starts with one shown and
    // one hidden. The button makes a half turn each time to match.
    for (const char* const list : {"list_1", "list_2"}) get(list).setVisible(!get(list).visible());
}
