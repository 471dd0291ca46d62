/*
 * Makes the game's boxes out of exported layouts. Each of the builders creates a Screen, fills in
 * widgets that it finds by name, wires the taps and hands the box to its caller, who has to show
 * it. setText and closeOn are the steps they share, while addText lays a scrolling UIRichText into
 * a panel for serverNotice and information. A changed name in a layout has to be changed here too.
 */
#include "game/scenes/networkconnections.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/ScrollView.hpp"
#include "game/scenes/UIRichText.hpp"

#include <fmt/format.h>

#include <algorithm>

namespace networkconnections {

static constexpr int textOrder = 200;
static constexpr Vec2 textMargin{15, 10};
static constexpr float lineGap = 8;
static const std::string inMaintenance = "很抱歉，服务器正在临时维护中，请在20分钟后重试。";

static void setText(Screen& box, const char* label, const std::string& text)
{
    box.get<Label>(label).setText(text);
}

// The handler sits on a widget of the box itself, so the reference it holds is to its own owner.
static void closeOn(Screen& box, const char* widget)
{
    box.get<Widget>(widget).onTap([&box] { box.exit(); });
}

// A text in a place of its own, where it scrolls if it is longer.
static ScrollView& addText(Node& panel, Rect place, int fontSize, const std::string& markup,
                           float innerHeight = 0)
{
    const Size view{place.width, place.height};
    auto& scroll = panel.add(make<ScrollView>(ScrollView::Direction::vertical, view), textOrder);
    scroll.setAnchor({});
    scroll.setPosition(place.x, place.y);
    // The margin is taken off both sides: a place 496 wide leaves 466 for the text.
    const Size size{view.width - 2 * textMargin.x, view.height};
    auto& text = scroll.add(make<UIRichText>(markup, fontSize, size, lineGap));
    // UIRichText keeps its size however long its text is, so the scrolled height comes from
    // textHeight. A text of 300 in a view of 156 scrolls over 320.
    scroll.setInnerSize({view.width, std::max(innerHeight, text.textHeight() + 2 * textMargin.y)});
    // The text hangs by its upper left corner. Heights count upwards, so this needs the inner
    // height set just before: at 320 its top stands at 310.
    text.setAnchor({0, 1});
    text.setPosition(textMargin.x, scroll.innerSize().height - textMargin.y);
    return scroll;
}

std::shared_ptr<Screen> noConnection()
{
    return make<Screen>("NetConnectionsTips_2.ExportJson");
}

std::shared_ptr<Screen> connectedAgain()
{
    return make<Screen>("ConnectedAgain.ExportJson");
}

std::shared_ptr<Screen> maintenance()
{
    auto box = make<Screen>("NetConnectionsTips_2.ExportJson");
    setText(*box, "Label_title", "系统维护中");
    // The layout is the one noConnection uses, so its own description gives way to the second
    // label.
    box->get<Label>("Label_des").setVisible(false);
    auto& text = box->get<Label>("Label_des2");
    text.setText(inMaintenance);
    text.setVisible(true);
    return box;
}

std::shared_ptr<Screen> serverNotice(const std::string& markup)
{
    auto box = make<Screen>("NetConnectionsTips_1.ExportJson");
    constexpr Rect place{27, 56, 496, 156};
    // Without the tag around it the sentence would stay invisible, since UIRichText skips what
    // stands outside of tags.
    auto& text = addText(box->get<Widget>("ne_bg"), place, 20,
                         markup.empty() ? "<white>" + inMaintenance + "</>" : markup);
    // The log-in lies below it.
    text.onTap([&box = *box] { box.exit(); });
    closeOn(*box, "ne_bg");
    return box;
}

std::shared_ptr<Screen> information(const std::string& title, const std::string& markup,
                                    float innerHeight)
{
    auto box = make<Screen>("stageTips.ExportJson");
    setText(*box, "typeIntroLabel", title);
    constexpr Rect place{410, 282, 510, 220};
    // With an innerHeight of 0 the text alone decides how far it scrolls.
    addText(*box, place, 25, markup, innerHeight);
    closeOn(*box, "stageTips"); // beside the panel, which takes the touches on it
    closeOn(*box, "typeIntroBtn");
    return box;
}

std::shared_ptr<Screen> tips(const std::string& title, const std::string& text)
{
    auto box = make<Screen>("Tips.ExportJson");
    setText(*box, "Label_22", title);
    setText(*box, "Label_des", text);
    closeOn(*box, "Panel_36");
    return box;
}

std::shared_ptr<Screen> itemTip(const std::string& name, const std::string& description,
                                std::function<void()> confirm, Confirm button)
{
    auto box = make<Screen>("itemTips.ExportJson");
    setText(*box, "Label_208", name);
    setText(*box, "Description", description);
    const bool collect = button == Confirm::collect;
    box->get<Image>("Image_129")
        .setPicture(loop().pictures.frame(collect ? "ui_net_lq.png" : "common_sure.png"));
    closeOn(*box, "exitBtn");
    closeOn(*box, "Panel_154");
    box->get<Button>("confirmBtn").onTap([&box = *box, confirm = std::move(confirm)] {
        // No action is needed here, so an empty function is passed over and the box just closes.
        if (confirm) confirm();
        box.exit();
    });
    return box;
}

// The action is called unchecked, unlike that of itemTip, so the caller has to pass one.
std::shared_ptr<Screen> cost(std::function<void()> confirm, const std::string& description,
                             int diamonds)
{
    auto box = make<Screen>("NetConnectionsTips_6.ExportJson");
    // An empty description leaves the question in Label_208 standing; otherwise that label makes
    // room for the given one.
    if (!description.empty()) {
        setText(*box, "des", description);
        box->get<Label>("Label_208").setVisible(false);
    }
    setText(*box, "cash_num", fmt::format("x{}", diamonds));
    closeOn(*box, "NetConnectionsTips_6");
    closeOn(*box, "exitBtn");
    box->get<Button>("confirmBtn").onTap([&box = *box, confirm = std::move(confirm)] {
        box.exit();
        confirm();
    });
    return box;
}

} // namespace networkconnections
