/*
 * Each conversation starts in creat_logUI(), which replaces the configuration, goes back to the
 * first page and shows the dialog. The button "likai" then turns pages and hides the dialog after
 * the last; showPage() works out text, titles and offer from page_ and the type. The screen is
 * only hidden, so it can serve the next conversation.
 */
#include "game/pieces/dialog.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"

static constexpr float margin = 30;

dialog::dialog() : Screen("ui/TaskDialog/TaskDialog_1.json")
{
    setVisible(false);
    get<Button>("likai").onTap([this] { turn(); });
    get<Button>("queding").onTap([this] {
        hide();
        if (configuration_.callback) configuration_.callback();
    });
}

void dialog::creat_logUI(Configuration configuration)
{
    configuration_ = std::move(configuration);
    page_ = 0;
    const auto& info = configuration_.info;
    auto& panel = get("tx");
    // Clears the portrait of the conversation before; without a file the panel stays empty.
    panel.removeAllChildren();
    if (!info.tx.empty()) {
        auto& portrait = panel.add(make<Image>(loop().pictures.file(info.tx)));
        portrait.setSize(panel.size());
        portrait.setPosition(panel.size().width / 2, panel.size().height / 2);
    }
    get<Label>("name").setText(info.name);
    showPage();
    Enter();
}

void dialog::showPage()
{
    const auto& pages = configuration_.content;
    const Type type = configuration_.info.type;
    auto& content = get<Label>("content");
    // Without any pages the text is empty, and an errand or reward makes its offer at once.
    content.setText(page_ < pages.size() ? pages[page_] : "");
    // Keeps the left side at the margin, for which the new text must be set first: 200 wide puts
    // the middle at 130.
    if (type != Type::talk) content.setPosition(content.size().width / 2 + margin, content.y());
    const bool offers = type != Type::talk && page_ + 1 >= pages.size();
    get("queding").setVisible(offers);
    get<Button>("queding").setTitle(type == Type::errand ? "现在就去" : "领取奖励");
    get<Button>("likai").setTitle(!offers                ? "点击继续"
                                  : type == Type::errand ? "等会再去"
                                                         : "等会再说");
}

void dialog::turn()
{
    if (++page_ < configuration_.content.size())
        showPage();
    else
        hide();
}
