/*
 * Builds a panel with a column of tabs, each with a page and the layer it draws on. The table of
 * kinds says which tabs there are, in which order and when. The constructor makes all the listed
 * pages at once, and choose() then has one of them refresh itself before its layer is shown. Pages
 * call back into the panel to close it or to have the red points set again.
 */
#include "game/activity/UIFtue.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/ListView.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/activity/Activities.hpp"
#include "game/activity/LadderPage.hpp"
#include "game/activity/LoginPage.hpp"
#include "game/activity/RechargePages.hpp"
#include "game/activity/ScrollArrows.hpp"
#include "game/activity/StayPage.hpp"

#include <fmt/format.h>

#include <algorithm>

static constexpr float tabHeight = 106;
static constexpr int tabsInView = 5;

static bool everywhere(int /*activity*/)
{
    return true;
}
static bool sellsFirstRecharge(int activity)
{
    return app.PlatformType != Consts::PlatformType::Rilv && !isOver(activity);
}
static bool sellsPack(int activity)
{
    using namespace Consts::PlatformType;
    const bool partner =
        app.PlatformType == Kesh || app.PlatformType == Tumo || app.PlatformType == Rilv;
    return !partner && !isOver(activity);
}

template <class Page>
static std::unique_ptr<ActivityPage> makePage(UIFtue& panel, Widget& layer, int activity)
{
    // Pages that serve several activities take the number as a third argument, as LadderPage does.
    // For the others it is dropped, so that all fit the same function pointer in the table.
    if constexpr (std::is_constructible_v<Page, UIFtue&, Widget&, int>)
        return std::make_unique<Page>(panel, layer, activity);
    else
        return std::make_unique<Page>(panel, layer);
}

static constexpr struct
{
    // The name does double duty: it is what the constructor looks a tab up by, and "Panel_" with
    // it is the layer, as Panel_dl for "dl".
    const char* name;
    const char* icon;
    const char* caption;
    int activity;
    bool (*isListed)(int activity);
    std::unique_ptr<ActivityPage> (*make)(UIFtue&, Widget&, int);
} kinds[]{
    {"dl", "ui_ftue_icon_dla.png", "登录", 1, everywhere, makePage<LoginPage>},
    {"tj", "ui_ftue_icon_tja.png", "福利", 7, everywhere, makePage<StayPage>},
    {"sc", "ui_ftue_icon_sca.png", "首充", 9, sellsFirstRecharge, makePage<FirstRechargePage>},
    {"yy", "ui_ftue_icon_yya.png", "特惠", 10, sellsPack, makePage<SmallPackPage>},
    {"ljcz", "ui_ljcz_icon.png", "累计充值", 11, LadderPage::runs, makePage<LadderPage>},
    {"ljxh", "ui_ljxh_icon.png", "累计消费", 12, LadderPage::runs, makePage<LadderPage>},
    {"dbcz", "ui_dbcz_icon.png", "单笔充值", 13, LadderPage::runs, makePage<LadderPage>}};

UIFtue::UIFtue(std::string_view tab)
    : Screen("UIFtue_yy.ExportJson"),
      column_(get<ListView>("Panel_3"))
{
    get<Button>("Button_exit").onTap([this] { exit(); });
    initXs(*this, get<Widget>("Panel_xs"));
    addTabs();
    // The tabs have to be in the column by now, since joinArrows() measures it. A tap on an arrow
    // moves it by up to 5 * 106 = 530.
    joinArrows(column_, get<Widget>("Button_pro"), get<Widget>("Button_next"),
               tabsInView * tabHeight);
    const auto wanted = std::ranges::find(title_array, tab, &Tab::name);
    // An unknown name, or one whose tab isn't listed now, leads to the first tab. There is always
    // one, as "dl" and "tj" are listed everywhere.
    choose(wanted == title_array.end() ? title_array.front() : *wanted);
    updateRedPoint();
}

void UIFtue::addTabs()
{
    const auto button = takeTemplate<Widget>("title_btn");
    for (const auto& kind : kinds) {
        // Asked only while the panel is built. A tab whose offer ends later stays until the panel
        // is made anew.
        if (!kind.isListed(kind.activity)) continue;
        Widget& tab = column_.push(copy(*button));
        tab.get<Image>("tab_icon").setPicture(loop().pictures.frame(kind.icon));
        tab.get<Label>("tab_name").setText(kind.caption);
        tab.get("Image_16").run(repeatForever(rotateBy(2, 360)));
        auto& layer = get<Widget>(fmt::format("Panel_{}", kind.name));
        title_array.push_back({kind.name, &tab, &layer, kind.make(*this, layer, kind.activity)});
    }
    // The taps keep references into title_array, and so does chosen_ later. They are taken after
    // the last push_back(), which could have moved the elements, and the array must not grow
    // afterwards.
    for (const Tab& tab : title_array) tab.button->onTap([this, &tab] { choose(tab); });
}

// A page that asks the server first comes only if the player hasn't gone on to another meanwhile.
void UIFtue::choose(const Tab& chosen)
{
    chosen_ = &chosen;
    for (const Tab& tab : title_array) {
        tab.button->get("Image_16").setVisible(&tab == chosen_);
        // The other layers go at once, while the chosen one waits for the page to call reveal. A
        // page that never calls it stays hidden.
        if (&tab != chosen_) tab.layer->setVisible(false);
    }
    chosen.page->updateLayer([this, &chosen] {
        if (chosen_ == &chosen) chosen.layer->setVisible(true);
        // Done even if the player has gone on, because the answer may have changed what waits on
        // that page.
        updateRedPoint();
    });
}

void UIFtue::updateRedPoint()
{
    for (const Tab& tab : title_array) tab.button->get("red_point").setVisible(tab.page->waits());
}
