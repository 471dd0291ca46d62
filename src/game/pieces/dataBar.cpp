/*
 * The setters store a value and leave all drawing of numbers and bar to update(), so they may be
 * called in any order. The constructor draws once as well, with 0 of 0, which shows a full bar
 * until numbers arrive.
 */
#include "game/pieces/dataBar.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/ProgressBar.hpp"
#include "game/pieces/NumberText.hpp"

// Where the middle of the current number lies while the bar shows; leftEdge is where its left side
// begins when the bar is hidden.
static constexpr float besideBar = 152;
static constexpr float leftEdge = 155;

std::shared_ptr<dataBar> dataBar::create(const std::string& icon, const std::string& bar,
                                         std::function<void()> add)
{
    return make<dataBar>(icon, bar, std::move(add));
}

dataBar::dataBar(const std::string& icon, const std::string& bar, std::function<void()> add)
    : Screen("dataBar.ExportJson")
{
    get<Image>("icon").setPicture(loop().pictures.frame(icon));
    get<ProgressBar>("pb").setPicture(loop().pictures.frame(bar));
    get<Button>("add").onTap(std::move(add));
    update();
}

void dataBar::setAddEnable(bool enabled)
{
    auto& button = get<Button>("add");
    button.setEnabled(enabled);
    if (!enabled) button.setPictures(loop().pictures.frame("common_anniu-add3.png"));
}

void dataBar::setBtnVisible(bool visible)
{
    get("add").setVisible(visible);
}

void dataBar::setPBVisible(bool visible)
{
    showsBar_ = visible;
    for (const char* const part : {"max_num", "pb_back", "pb", "Image_9"})
        get(part).setVisible(visible);
    // The place of the current number depends on showsBar_, so it has to be worked out again.
    update();
}

void dataBar::setNowNumber(int value)
{
    // Not held to max_ or to 0; the text shows the number as it is.
    now_ = value;
    update();
}

void dataBar::setMaxNumber(int value)
{
    max_ = value;
    update();
}

void dataBar::update()
{
    auto& now = get<Label>("now_num");
    now.setText(addStringSpace(now_));
    get<Label>("max_num").setText(addStringSpace(max_));
    // Of nothing at all there is as much as can be.
    if (max_ > 0)
        get<ProgressBar>("pb").setPercent(now_, max_);
    else
        get<ProgressBar>("pb").setPercent(100);
    // Comes after setText(), because the width belongs to the new text. Without the bar, a number
    // 40 wide has its middle at 155 + 20 = 175 and so keeps its left side in place.
    now.setPosition(showsBar_ ? besideBar : leftEdge + now.size().width / 2, now.y());
}
