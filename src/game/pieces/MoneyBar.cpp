/*
 * Shows the player's coins, cash and energy and follows them frame by frame. The two members hold
 * the amounts on display, which start at the real ones and then chase them; energy is read
 * directly and jumps.
 */
#include "game/pieces/MoneyBar.hpp"

#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/player/PlayerInfo.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <string>

MoneyBar::MoneyBar()
    : Screen("MoneyBar.ExportJson"),
      coin_(app.player().coin),
      cash_(app.player().cash)
{
    for (const char* const button : {"coin_add", "cash_add", "energy_add"})
        get(button).setVisible(false);
    write();
    everyFrame([this] { update(); });
}

void MoneyBar::showAdd(const char* button, std::function<void()> handler)
{
    get(button).setVisible(true);
    get<Button>(button).onTap(std::move(handler));
}

// A fifth of the way in every frame, and at least one.
static int nearer(int shown, int amount)
{
    const int way = amount - shown;
    // Division drops the remainder, so the extra one closes the last steps: from 100 towards 112
    // it shows 103, then 105. It works alike downwards and never overshoots.
    return shown + way / 5 + (way > 0) - (way < 0);
}

void MoneyBar::update()
{
    coin_ = nearer(coin_, app.player().coin);
    cash_ = nearer(cash_, app.player().cash);
    write();
}

// Between the coin and the end of its bar, or the plus there.
static void fit(Label& number, bool beforePlus)
{
    const float room = beforePlus ? 106 : 130;
    // Long numbers shrink to the room, short ones are not enlarged: a width of 212 beside a plus
    // is halved.
    number.setScale(std::min(1.f, room / number.size().width));
}

void MoneyBar::write()
{
    get<Label>("coin_num").setText(addStringSpace(coin_));
    get<Label>("cash_num").setText(addStringSpace(cash_));
    get<Label>("energy_num")
        .setText(fmt::format("{}/{}", app.player().energy, app.player().default_max_energy));
    // Comes after the texts, whose widths decide the scale.
    for (const std::string kind : {"coin", "cash", "energy"})
        fit(get<Label>(kind + "_num"), get(kind + "_add").visible());
}
