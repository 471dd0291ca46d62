/*
 * Lets the player take from the reward pool while it is open. Both claim buttons end in
 * openPool(), which has updateButtons() read the hour again, so a screen that was left standing
 * doesn't act on an old answer. The VIP button first turns away players below level 1.
 */
#include "game/activity/UIFtuePool.hpp"

#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/activity/UIFtueLB.hpp"
#include "game/activity/VipOnly.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Looks.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"

#include <fmt/format.h>

namespace Active = Consts::ActiveDefineType;

static int vip()
{
    return app.GameSession->getPlayerInfo().vip;
}

UIFtuePool::UIFtuePool() : Screen("UIFtue_pool.ExportJson")
{
    get<Button>("Button_exit").onTap([this] { exit(); });
    get<Button>("Button_vip").onTap([this] { openWay(*this, doors::vip); });
    get<Button>("Button_get").onTap([this] {
        fmt::print("领取奖励\n");
        openPool(Active::JodePool);
    });
    get<Button>("Button_SVIP").onTap([this] {
        if (vip() < 1)
            askForVip(*this);
        else
            openPool(Active::JodeVipPool);
    });
    updateButtons();
}

void UIFtuePool::show()
{
    get<Label>("Label_33").setText(std::to_string(vip()));
    Screen::show();
}

bool UIFtuePool::updateButtons()
{
    const int hour = app.GameSession->serverDate().hour;
    // Open from 9:00 to 9:59 and from 21:00 to 21:59, by the server's clock.
    const bool open = hour == 9 || hour == 21;
    for (const auto& [name, color] : {std::pair{"Button_get", "zi"}, {"Button_SVIP", "h"}}) {
        auto& button = get<Button>(name);
        const auto picture = [&, color = color](int state) {
            return loop().pictures.frame(fmt::format("common_btn_{}_{}.png", color, state));
        };
        // A closed pool gets picture 3 in both states. The tap handler stays in place, and
        // openPool() answers it with a notice.
        button.setPictures(picture(open ? 1 : 3), picture(open ? 2 : 3));
        PublicApi::makeImageGray(button.get<Widget>("Image_78"), !open);
    }
    return open;
}

void UIFtuePool::openPool(int activity)
{
    if (updateButtons())
        openOver(*this, UIFtueLB::ofPool(activity), {.hidesOpener = false});
    else
        PublicApi::setErrorNoticeMessage("不在活动时间内");
}
